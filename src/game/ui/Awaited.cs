using Engine;

/// <summary>
/// The screens, bubbles and badges that code asks for but that are not built yet: content/awaited.txt. Any other name
/// that finds nothing is misspelt.
/// </summary>
public static class Awaited
{
    public const string FileName = "awaited.txt";

    public static IEnumerable<string> Names => Resources.File("awaited", ".txt") is { } file
        ? File.ReadLines(file).Select(line => line.Trim()).Where(line => line != "" && line[0] != '#')
        : [];

    /// <summary>Logs that nothing has this name: as an error, unless it is awaited.</summary>
    public static void Missing(string kind, string name)
    {
        if (Names.Contains(name)) Log.Warning($"The {kind} '{name}' is not built yet");
        else Log.Error($"There is no {kind} '{name}'");
    }
}
