using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>Something that a tap clears away for good.</summary>
public abstract class BuildingWorkClearable : BuildingWork
{
    public override void Init(BuildingBase b)
    {
        base.Init(b);
        Fix();
    }

    public override bool HasCompletedWork() => true;

    protected void ClearAway(string sound)
    {
        building.Puff();
        SceneTown.Instance.BuildingDelete(building, true, true, false);
        SoundManager2.Instance.Play(sound);
    }
}

/// <summary>Something that lies in the way, with a reward under it.</summary>
public class BuildingWorkObstacle : BuildingWorkClearable
{
    NPCWidget? widget;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        b.Carry(new ECS.BuildingWorkObstacle(this));
    }

    public override void Load()
    {
        base.Load();
        if (building.Landed) AttachWidget();
    }

    public override void CompletedWork()
    {
        if (widget != null) widget.OnClick();
    }

    public void AttachWidget() => widget = SceneTownWidget.Instance.Add("building_obstacle", building.Object, mark, _ => Clear());

    void Clear()
    {
        building.entity_manager.RemoveComponentImmediate<ECS.BuildingWorkObstacle>(building.entity);
        if (building.data is BuildingObstacleData data) Reward(data);
        ClearAway("kill_1");
    }

    void Reward(BuildingObstacleData data)
    {
        var chances = new Chances<RewardData>();
        foreach (var row in data.reward.Where(row => row.rate > 0)) chances.Push(row.rate, row);
        if (chances.Get() is { } won)
        {
            GameEvent.Obtain(won.id, won.count, UITools.GetPosition(building.Object));
            if (won.id.IsCurrency(KZMType.BlueStone)) Cash.Gain(won.count, "동물 채집 보상", this).Send(immediate: true);
        }
        GameEvent.Publish(OBSTACLE_REMOVE, data.id, 1);
        GameEvent.Publish(GUIDE_ANIMAL, 0, 1);
    }
}

/// <summary>Litter that a tap sweeps away, for nothing.</summary>
public class BuildingWorkGarbage : BuildingWorkClearable
{
    public override void CompletedWork() =>
        SceneTownWidget.Instance.Press("service_clean", building.Object, mark, () => ClearAway("upgrade_1"));
}
