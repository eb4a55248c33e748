using Engine;

namespace TOWN;

/// <summary>A trading post that opens the goods shop from its level on.</summary>
public class BuildingWorkTrade : BuildingWork
{
    public override bool HasCompletedWork() => BuildingWorkNewsStand.IsBelowLevel(building);
    public override void CompletedWork() => BuildingWorkNewsStand.TellLevel(building);
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_market");
}

/// <summary>A market hall that opens the goods shop whenever it is selected.</summary>
public class BuildingWorkMarket : BuildingWork
{
    public override SceneObject? OpenPopup() => null;

    public override void Select()
    {
        base.Select();
        UIPopupRoot.Instance.Open("town_market");
    }
}
