namespace TOWN;

/// <summary>A service building that is upgraded step by step.</summary>
public class BuildingWorkServiceBuilding : BuildingWorkServiceOrder
{
    public enum STATE { CLOSE, OPEN, UPGRADE, UPGRADE_COMPLETE }

    public STATE state = STATE.OPEN;
    /// <summary>The step at which it stands.</summary>
    public BuildingServiceUpgradeData? upgrade_data;

    /// <summary>Nothing is sold yet, so nothing is earned and no step reached.</summary>
    public bool HasReward() => false;
    public bool CanUpgrade() => false;
}
