using Engine;

namespace TOWN;

/// <summary>The clan house, which leads to the clan's popup.</summary>
public class BuildingWorkClan : BuildingWorkFeature
{
    public override SceneObject? OpenPopup() => UserHelper.GetRank() >= building.data!.level
        ? UIPopupRoot.Instance.Open(UIPopupClans.Layout)
        : Announce();
}
