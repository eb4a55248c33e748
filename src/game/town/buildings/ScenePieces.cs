using USER;

namespace TOWN;

/// <summary>
/// What a scene puts on the grid itself: ruins, litter, a wild tree. It comes back with every load, and the record says what has become of
/// it. One that is mended stands in the town's layout, under its index.
/// </summary>
public static class ScenePieces
{
    public enum STATE { UNTOUCHED, UNDER_REPAIR, GONE }

    /// <summary>Of a piece that the layout does not have.</summary>
    public static STATE StateOf(User user, long index) =>
        user.construct.Find(index) != null ? STATE.UNDER_REPAIR : IsGone(user.work.Get(index)) ? STATE.GONE : STATE.UNTOUCHED;

    /// <summary>It has been cleared away or put away, and must not come back.</summary>
    public static void NoteGone(long index)
    {
        Archive.Instance.WorkRemove(index);
        Archive.Instance.WorkUpdate(index);
    }

    // The record of a ruin that waits for its repair has something in it.
    static bool IsGone(IData? work) => work is { BaseData.Count: 0 };
}
