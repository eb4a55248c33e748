namespace TOWN;

/// <summary>The building of the event island.</summary>
public class BuildingWorkUpgradableBuilding2 : BuildingWork
{
    /// <summary>The stage at which it stands.</summary>
    public EventUpgradableBuildingData? Data => GameDatabase.Instance.event_upgradablebuildings.Find(stage => stage.id == building.ID);
}
