namespace TOWN;

/// <summary>When an open page is next due to ask what others have done meanwhile: they see each other's deeds within half a minute.</summary>
public sealed class NextLook
{
    const int SecondsBetween = 20;

    /// <summary>Epoch seconds.</summary>
    long _time;

    static long Now => SyncTimeControl.Instance.EpochSeconds;

    public bool IsDue => Now >= _time;

    /// <summary>Whether the page asks now, which is noted: so it is the last of its conditions.</summary>
    /// <param name="service">Busy with something else, it would drop the question.</param>
    public bool TakeTurn(GameSparksItem? service = null)
    {
        if (!IsDue || service != null && !service.IsWait()) return false;
        Note();
        return true;
    }

    /// <summary>The page shows how things are now, or has just asked.</summary>
    public void Note() => _time = Now + SecondsBetween;

    /// <summary>Something has been done that the page does not show yet.</summary>
    public void Hurry() => _time = 0;
}
