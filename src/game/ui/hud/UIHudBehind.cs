using Engine;

namespace TOWN;

/// <summary>A row of the HUD that is gone while the card of a group lies over it. Else halves of its buttons would look out from behind the card.</summary>
public class UIHudBehind : Component
{
    public UIHudGroup group = null!;
    public Widget row = null!;

    protected override void LateUpdate() => row.Alpha = group.Covers(row) ? 0 : 1;
}

/// <summary>A widget of the HUD over which the chat's edge would lie: it is gone while the chat is there.</summary>
public class UIChatBehind : Component
{
    // An open chat rests while the player edits his town.
    protected override void LateUpdate() => Get<Widget>()!.Alpha = UIPageChat.open && UIPageManager.Instance.chat!.Active ? 0 : 1;
}
