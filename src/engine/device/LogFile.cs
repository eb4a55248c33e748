namespace Engine;

/// <summary>The log of this run and of the last one, among the player's files. Neither grows beyond a megabyte.</summary>
public static class LogFile
{
    public const string Name = "log.txt", Previous = "log-previous.txt";
    const int Largest = 1 << 20, LongestEntry = 8 << 10;

    static readonly Lock Turn = new();
    static StreamWriter? _writer;

    /// <summary>Null while none is written.</summary>
    public static string? Place { get; private set; }

    /// <exception cref="IOException">The folder takes no file.</exception>
    public static void Open()
    {
        if (Storage.Root == "" || Place != null) return;
        string file = Storage.PathOf(Name);
        if (File.Exists(file)) File.Move(file, Storage.PathOf(Previous), overwrite: true);
        _writer = new(new FileStream(file, FileMode.Create, FileAccess.Write, FileShare.Read)) { AutoFlush = true };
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
            if (_writer == null) return;
            bool isLast = _writer.BaseStream.Position > Largest - 4 * LongestEntry;
            try { _writer.WriteLine(isLast ? "The log is full." : entry[..Math.Min(entry.Length, LongestEntry)]); }
            catch (IOException e)
            {
                Console.Error.WriteLine($"The log cannot be written: {e.Message}");
                isLast = true;
            }
            if (isLast) _writer = null;
        }
    }
}
