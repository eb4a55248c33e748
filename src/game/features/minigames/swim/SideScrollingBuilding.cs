using Engine;
using TOWN;

namespace MiniGame.SideScrolling;

/// <summary>Ted's diving tower, from which the swim starts.</summary>
public class SideScrollingBuilding : BuildingSlot
{
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_minigame_scrolling", 1);
    public override void Select(bool long_press) { }
}
