/// <summary>
/// The begin or the end of a wait, as a record holds it. If it is later than that of a wait which begins now, a clock that ran ahead has noted it:
/// the wait begins anew. Who reads it saves that, or it would do so at every start.
/// </summary>
public static class SavedTime
{
    /// <param name="latest">What it would be if the wait began now.</param>
    /// <returns>Whether there is something to save.</returns>
    public static bool PutRight(ref long time, long latest)
    {
        if (time <= latest) return false;
        time = latest;
        return true;
    }
}
