using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>Something that a tap clears away for good.</summary>
public abstract class BuildingWorkClearable : BuildingWork
{
    /// <summary>Lower instance numbers belong to the scenes.</summary>
    const int FirstPlacedIndex = 1100;

    // A scene brings its pieces with every load. One that was cleared has left a work record behind.
    bool OfTheScene => building.Index is >= 0 and < FirstPlacedIndex;

    protected bool IsGone { get; private set; }

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        b.Remove(Selectable.Attribute.LONGPRESS | Selectable.Attribute.TRANSFER);
        IsGone = b.OnceLanded && OfTheScene && User.current.work.Exists(b.Index);
        if (IsGone) SceneTown.Instance.BuildingDelete(b, false, false, false);
    }

    public override bool HasCompletedWork() => true;

    protected void ClearAway(string sound)
    {
        building.Puff();
        if (OfTheScene) Archive.Instance.WorkUpdate(building.Index);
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
        if (!IsGone) b.Carry(new ECS.BuildingWorkObstacle(this));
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
        UI.BaseObjectMovement.Reset(1);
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
