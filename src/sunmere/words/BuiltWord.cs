namespace Sunmere;

/// <summary>
/// For play.cmd, as Windows has no quick way to find the newest of many files. Folders count too: one from which a source was deleted is newer.
/// </summary>
static class BuiltWord
{
    static readonly string[] Loose = ["Directory.*", "global.json"];

    [Word("built", "FILE", "whether that file is newer than all that the program is built from")]
    static int Run(Arguments arguments)
    {
        var made = File.GetLastWriteTimeUtc(arguments.TakeFirst() ?? throw new Refusal($"Newer than which file? {Words.Typed("built global.json")}"));
        var sources = new DirectoryInfo(Path.Combine(Session.Project, "src")).EnumerateFileSystemInfos("*", SearchOption.AllDirectories).Where(IsSource)
            .Concat(Loose.SelectMany(new DirectoryInfo(Session.Project).EnumerateFiles));
        return sources.Any(file => file.LastWriteTimeUtc > made) ? 1 : 0;
    }

    static bool IsSource(FileSystemInfo file) =>
        !Path.GetRelativePath(Session.Project, file.FullName).Split(Path.DirectorySeparatorChar).Any(part => part is "bin" or "obj");
}
