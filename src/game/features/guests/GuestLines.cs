using Engine;

namespace TOWN;

/// <summary>What guests say. They do not repeat a line that was heard lately while their script has another.</summary>
public static class GuestLines
{
    /// <summary>The rows of what any guest says by the way.</summary>
    public const int Thanks = 1, Cheers = 2, AdThanks = 3, Order = 4, Ad = 5, Waiting = 6;

    const float StaleSeconds = 600, PauseBeforeSpeaking = 1;

    /// <summary>When each text was last said.</summary>
    static readonly Dictionary<string, double> Heard = [];

    static GuestLines() => World.Emptied += Heard.Clear;

    public static GuestActionData? Choose(GuestScriptData? script) =>
        script == null ? null : Choose(script.values, static action => action.script);

    /// <summary>Empty when the table has no line of this kind.</summary>
    public static string Pick(int kind)
    {
        var lines = GameDatabase.Instance.guest_etc_scripts.Find(row => row.id == kind)?.scripts ?? [];
        return Choose(lines, static line => line) ?? "";
    }

    /// <summary>The guest, who is busy, says a line in a moment and is free after it.</summary>
    public static void SaySoon(NPCGuest guest, int kind) =>
        ActionJobQueue.Instance.Add(PauseBeforeSpeaking, () =>
        {
            if (guest == null) return;
            if (Pick(kind) is { Length: > 0 } line) ActionGuestScript.Instance.Add(guest, line);
            else guest.busy = false;
        });

    public static void NoteHeard(string line) => Heard[line] = Time.Now;

    static T? Choose<T>(List<T> lines, Func<T, string> textOf) where T : class
    {
        var fresh = lines.FindAll(line => Age(line) >= StaleSeconds);
        return fresh.Count > 0 ? fresh.GetRandom() : lines.MaxBy(Age);

        double Age(T line) => Heard.TryGetValue(textOf(line), out double time) ? Time.Now - time : StaleSeconds;
    }
}
