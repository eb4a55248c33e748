using System.Collections;
using Engine;
using CLAN_CHAT = GameSparksClans.CLAN_CHAT;

namespace TOWN;

/// <summary>Entries from the newest down, each in a widget of its own, in a view that scrolls.</summary>
[Record]
public class ChatList
{
    const float MoveStrength = 5, AtStart = 10;

    public ScrollView view = null!;
    /// <summary>The column in which the widgets stand.</summary>
    public SceneObject scroll = null!;

    /// <summary>The oldest first.</summary>
    [Runtime] public List<UIWidgetChatBase> chattings = [];

    /// <summary>The farthest end of the list at which older entries have been asked for.</summary>
    float last_scroll_pos = AtStart;

    public bool IsBuilt { get; private set; }

    float Scrolled => -view.Panel.ClipOffset.Y;
    float End => view.Bounds.Height - view.Panel.ClipRect.Height;

    public void ResetScroll()
    {
        view.StopScroll();
        view.MoveRelative(view.Panel.ClipOffset);
        last_scroll_pos = AtStart;
    }

    public void Clear()
    {
        ResetScroll();
        foreach (var widget in chattings) widget.Object.Destroy();
        chattings.Clear();
    }

    /// <param name="templateOf">The object to copy for an entry.</param>
    public void Build(IEnumerable<CLAN_CHAT> entries, Func<CLAN_CHAT, SceneObject> templateOf, Action<UIWidgetChatBase, CLAN_CHAT> fill)
    {
        Clear();
        IsBuilt = true;
        foreach (var entry in entries) Insert(entry, templateOf(entry), fill);
    }

    public void Insert(CLAN_CHAT entry, SceneObject template, Action<UIWidgetChatBase, CLAN_CHAT> fill)
    {
        // The store tells of it once a frame, and the list may have been built since.
        if (chattings.Exists(widget => widget.data == entry)) return;
        var widget = Widget.AddChild(scroll, template).Get<UIWidgetChatBase>()!;
        fill(widget, entry);
        int index = chattings.FindLastIndex(other => other.data.timestamp <= entry.timestamp) + 1;
        chattings.Insert(index, widget);
        widget.Object.SiblingIndex = chattings.Count - 1 - index;
        view.ForgetBounds();
    }

    public UIWidgetChatBase? Find(CLAN_CHAT entry) => chattings.FindLast(widget => widget.data.timestamp == entry.timestamp);

    public void Remove(long timestamp)
    {
        foreach (var widget in chattings.FindAll(widget => widget.data.timestamp == timestamp)) widget.Object.Destroy();
        chattings.RemoveAll(widget => widget.data.timestamp == timestamp);
        view.ForgetBounds();
        if (view.Object.ActiveInTree) view.StartRoutine(StayWithin());
    }

    /// <summary>Whoever has scrolled down would look at an empty place. The entries that are left move up with the next picture.</summary>
    IEnumerator StayWithin()
    {
        yield return null;
        view.RestrictWithinBounds(instant: true);
        view.UpdateScrollbars();
    }

    public void UpdateTime()
    {
        // One that is too old asks to be removed, but leaves only when the back end says so.
        foreach (var widget in chattings) widget.UpdateTime();
    }

    public void UpdateSimple()
    {
        foreach (var widget in chattings) widget.UpdateSimple();
    }

    /// <summary>Brings the player back to the start for what he has written himself, and for nothing else.</summary>
    public void ScrollToFirstChatting(long timestamp, Action? finished = null)
    {
        if (chattings.Count == 0 || Scrolled < AtStart) return;
        var newest = chattings[^1].data;
        if (newest.timestamp == timestamp && newest.Mine) MoveBy(-Scrolled, finished);
    }

    /// <summary>It stops at the list's ends.</summary>
    public void MoveBy(float way, Action? finished)
    {
        way = Math.Clamp(way, -Scrolled, Math.Max(0, End) - Scrolled);
        view.StopScroll();
        Spring.Begin(view.Object, view.Object.Position + new System.Numerics.Vector3(0, way, 0), MoveStrength).Finished = finished;
    }

    /// <summary>Whether the player has come to an end of the list that he has not been to before.</summary>
    public bool ReachesNewEnd()
    {
        float end = End;
        if (end <= last_scroll_pos || Scrolled < end - 1) return false;
        last_scroll_pos = end;
        return true;
    }

    /// <summary>How far a widget's top lies under the upper edge of what is seen; negative above it.</summary>
    public float DepthOf(UIWidgetChatBase widget)
    {
        float top = widget.Get<Widget>()!.Rect.Y1 + widget.Object.Position.Y + scroll.Position.Y;
        return view.Panel.ClipRect.Y1 - top;
    }
}
