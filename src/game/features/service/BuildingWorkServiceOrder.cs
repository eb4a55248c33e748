namespace TOWN;

/// <summary>A service building whose guests order goods.</summary>
public class BuildingWorkServiceOrder : BuildingWorkServiceBase
{
    /// <summary>What it earns for the fee box in a day.</summary>
    public int Fee => (building.data as BuildingServiceData)?.fee ?? 0;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        b.Carry(new ECS.BuildingWorkServiceOrder(this));
    }
}
