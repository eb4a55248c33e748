namespace TOWN;

/// <summary>When an open page is next due to ask what others have done meanwhile: they see each other's deeds within half a minute.</summary>
public sealed class NextLook
{
    const int SecondsBetween = 20;

    /// <summary>Epoch seconds.</summary>
    long _time;

    static long Now => SyncTimeControl.Instance.EpochSeconds;

    public bool IsDue => Now >= _time;

    /// <summary>The page shows how things are now, or has just asked.</summary>
    public void Note() => _time = Now + SecondsBetween;

    /// <summary>Something has been done that the page does not show yet.</summary>
    public void Hurry() => _time = 0;
}
