using Engine;

/// <summary>
/// The screens, bubbles, badges and deeds that are asked for but not built yet: content/awaited.txt. Any other name
/// that finds nothing is misspelt.
/// </summary>
public static class Awaited
{
    public const string FileName = "awaited.txt";

    public static IEnumerable<string> Names => (Resources.Text("awaited", ".txt") ?? "")
        .Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
        .Where(line => !line.StartsWith('#'));

    /// <summary>Logs that nothing has this name: as an error, unless it is awaited.</summary>
    public static void Missing(string kind, string name)
    {
        if (Names.Contains(name)) Log.Warning($"The {kind} '{name}' is not built yet");
        else Log.Error($"There is no {kind} '{name}'");
    }
}
