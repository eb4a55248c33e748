namespace TOWN;

/// <summary>A service building whose guests order goods.</summary>
public class BuildingWorkServiceOrder : BuildingWorkServiceBase
{
    public BuildingServiceData Data => (BuildingServiceData)building.data!;

    /// <summary>What it earns for the fee box in a day.</summary>
    public int Fee => (building.data as BuildingServiceData)?.fee ?? 0;

    public override float GetPlayTime() => Data.play_time;

    public override void Load()
    {
        base.Load();
        building.Carry(new ECS.BuildingWorkServiceOrder(this));
    }

    public override void OnDemolish()
    {
        SceneTownServiceFee.Instance.Settle();
        base.OnDemolish();
    }
}

/// <summary>One without sales and steps. It is always open, and a tap fills it.</summary>
public class BuildingWorkService : BuildingWorkServiceOrder
{
    public override void Init(BuildingBase b)
    {
        base.Init(b);
        open = true;
    }

    public override void CompletedWork() => FillAndBounce();
}
