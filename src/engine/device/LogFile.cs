using System.Text;

namespace Engine;

/// <summary>The log of this run and of the last one, among the player's files. Neither grows beyond a megabyte.</summary>
public static class LogFile
{
    public const string Name = "log.txt", Previous = "log-previous.txt";
    const int Largest = 1 << 20, LongestEntry = 8 << 10;

    static readonly Lock Turn = new();
    static FileStream? _file;

    /// <summary>Null while none is written.</summary>
    public static string? Place { get; private set; }

    /// <exception cref="IOException">The folder takes no file.</exception>
    public static void Open()
    {
        if (Storage.Root == "" || Place != null) return;
        string file = Storage.PathOf(Name);
        if (File.Exists(file)) File.Move(file, Storage.PathOf(Previous), overwrite: true);
        _file = new(file, FileMode.Create, FileAccess.Write, FileShare.Read, bufferSize: 0);
        Place = file;
        Write(LogKind.Info, $"Version {Device.Version} on {Device.SystemName}", "");
        Log.Written += Write;
        AppDomain.CurrentDomain.UnhandledException += (_, crash) => Write(LogKind.Error, $"{crash.ExceptionObject}", "");
    }

    static void Write(LogKind kind, string text, string stack)
    {
        string entry = $"{DateTime.Now:yyyy-MM-dd HH:mm:ss} {kind}: {text}\n{stack}".TrimEnd();
        lock (Turn)
        {
            if (_file == null) return;
            bool isLast = _file.Position > Largest - 4 * LongestEntry;
            string line = isLast ? "The log is full." : entry[..Math.Min(entry.Length, LongestEntry)];
            // A full disk may have room again for the next entry.
            try { _file.Write(Encoding.UTF8.GetBytes(line + Environment.NewLine)); }
            catch (IOException) { }
            if (isLast) _file = null;
        }
    }
}
