using Engine;

namespace TOWN;

/// <summary>The board on which the clan's quests hang.</summary>
public class BuildingWorkClanQuest : BuildingWorkFeature
{
    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open(UIPopupClans_Quest.Popup);
}
