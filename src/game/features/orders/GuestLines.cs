namespace TOWN;

/// <summary>What guests say about their orders and offers.</summary>
public static class GuestLines
{
    public const int Thanks = 1, AdThanks = 3, Order = 4, Ad = 5, Waiting = 6;

    const float PauseBeforeSpeaking = 1;

    /// <summary>Empty when the table has no line of this kind.</summary>
    public static string Pick(int kind) =>
        GameDatabase.Instance.guest_etc_scripts.Find(row => row.id == kind)?.scripts.GetRandom() ?? "";

    /// <summary>The guest, who is busy, says a line in a moment and is free after it.</summary>
    public static void SaySoon(NPCGuest guest, int kind, Action? then = null) =>
        ActionJobQueue.Instance.Add(PauseBeforeSpeaking, () =>
        {
            if (guest == null) return;
            if (Pick(kind) is { Length: > 0 } line) ActionGuestScript.Instance.Add(guest, line);
            else guest.busy = false;
            then?.Invoke();
        });
}
