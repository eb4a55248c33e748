using Engine;

namespace TOWN;

/// <summary>What guests say. They do not repeat a line that was heard lately while their script has another.</summary>
public static class GuestLines
{
    /// <summary>The rows of what any guest says by the way.</summary>
    public const int Thanks = 1, Cheers = 2;

    const float StaleSeconds = 600;

    /// <summary>When each text was last said.</summary>
    static readonly Dictionary<string, float> Heard = [];

    static GuestLines() => World.Emptied += Heard.Clear;

    public static GuestActionData? Choose(GuestScriptData? script) =>
        script == null ? null : Choose(script.values, static action => action.script);

    public static string? ByTheWay(int row) =>
        GameDatabase.Instance.guest_etc_scripts.Find(lines => lines.id == row) is { } found
            ? Choose(found.scripts, static line => line)
            : null;

    public static void NoteHeard(string line) => Heard[line] = Time.Now;

    static T? Choose<T>(List<T> lines, Func<T, string> textOf) where T : class
    {
        var fresh = lines.FindAll(line => Age(line) >= StaleSeconds);
        return fresh.Count > 0 ? fresh.GetRandom() : lines.MaxBy(Age);

        float Age(T line) => Heard.TryGetValue(textOf(line), out float time) ? Time.Now - time : StaleSeconds;
    }
}
