using Engine;

namespace Sunmere;

/// <summary>
/// Has the machine fetch the content's files before the game asks for one after another. A disk that turns, or a virus scanner, takes some
/// ten milliseconds for each, and the first town wants a thousand of them within a few pictures.
/// </summary>
static class ReadAhead
{
    /// <summary>In the order in which a start needs them.</summary>
    static readonly string[] Folders =
        ["texts", "layouts/lib", "frames", "sounds", "tables", "layouts", "ui", "town", "clips", "animators", "building", "hud", "models"];

    public static void Begin()
    {
        string[] files = [.. Folders.SelectMany(static folder => Resources.FilesIn(folder, ""))];
        new Thread(() => Read(files)) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "read ahead" }.Start();
    }

    static void Read(string[] files)
    {
        foreach (string file in files)
        {
            try
            {
                using var content = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
                content.CopyTo(Stream.Null);
            }
            // Whoever needs the file says so.
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        }
    }
}
