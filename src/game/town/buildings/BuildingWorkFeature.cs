using Engine;

namespace TOWN;

/// <summary>A building of a feature. Below its level a tap only tells what is to come.</summary>
public class BuildingWorkFeature : BuildingWork
{
    public override bool HasCompletedWork() => UserHelper.GetRank() < building.data!.level;
    public override void CompletedWork() => Announce();

    protected SceneObject? Announce() => UIPopupRoot.Instance.Open("town_content_preview", building.ID);
}
