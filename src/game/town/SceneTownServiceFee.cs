using ECS;
using Engine;
using R3;
using USER;
using Earner = TOWN.ECS.BuildingWorkServiceOrder;

namespace TOWN;

/// <summary>The fee box of the town that is shown. It is settled whenever its rate or its limit changes, so that the past counts as it was.</summary>
public class SceneTownServiceFee : Component, IComponentAddedToEntityEventListener<Earner>, IComponentRemovedFromEntityEventListener<Earner>
{
    /// <summary>Equals null while no town is loaded.</summary>
    public static SceneTownServiceFee Instance { get; private set; } = null!;

    /// <summary>The minutes in which each building earns its whole fee.</summary>
    public int time = 1440;

    /// <summary>The share of a full box below which it stays shut.</summary>
    const float LeastCollected = .05f;

    ComponentArray<Earner>? buildings;

    public int Value => GetValue(null);

    /// <summary>What all buildings earn in a day.</summary>
    public int Daily
    {
        get
        {
            int sum = 0;
            foreach (var member in GetBuildings()) sum += member.work != null ? member.work.Fee : 0;
            return sum;
        }
    }

    /// <summary>Fees gather for one day only, so the box of a small town is full below the level's limit.</summary>
    public int Full => Math.Min(Limit(UserHelper.GetRank()), Daily);

    /// <summary>What the box comes to if it is left alone: a day's fees, and those that lay in it before its buildings changed.</summary>
    public int Expected => Math.Min(Limit(UserHelper.GetRank()), Record.GetValue(SceneTown.map_id) + Daily);

    /// <summary>The gold from which the box can be emptied.</summary>
    public int Least => Math.Max(1, (int)MathF.Ceiling(Full * LeastCollected));

    public bool Collectable => Value >= Least;

    static ServiceFee Record => User.me.service_fee;
    static long Now => SyncTimeControl.Instance.date_time_now;

    protected override void Awake() => Instance = this;

    protected override void Start()
    {
        GetBuildings().SubscribeOnComponentAddedToEntity(this);
        GetBuildings().SubscribeOnComponentRemovedFromEntity(this);
        GameEvent.onLoadComplete.Where(_ => Record.GetTime(SceneTown.map_id) < 1).Subscribe(_ => Settle(0)).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(_ => Settle(Math.Min(Value, Limit(UserHelper.GetRank() - 1)))).AddTo(this);
    }

    protected override void OnDestroy()
    {
        buildings?.UnsubscribeOnComponentAddedToEntity(this);
        buildings?.UnsubscribeOnComponentRemovedFromEntity(this);
    }

    public ComponentArray<Earner> GetBuildings() => buildings ??= SceneTownGroup.Instance.service_order.GetComponent<Earner>();

    public int GetValue(BuildingWorkServiceOrder? except)
    {
        double share = Math.Clamp((double)(Now - Record.GetTime(SceneTown.map_id)) / (time * TimeSpan.TicksPerMinute), 0, 1);
        int value = Record.GetValue(SceneTown.map_id);
        foreach (var member in GetBuildings())
            if (member.work != null && member.work != except) value += (int)(share * member.work.Fee);
        return Math.Min(value, Limit(UserHelper.GetRank()));
    }

    /// <summary>For what is about to change or to go: what it has earned stays in the box.</summary>
    public void Settle() => Settle(Value);

    public void OnEntityAdded(object sender, Entity entity, Earner component) => Settle(GetValue(component.work));
    public void OnEntityRemoved(object sender, Entity entity) => Settle();

    static int Limit(int level) => UserHelper.GetRankData(Math.Max(1, level)).bonus_limit;

    static void Settle(int value)
    {
        if (!SceneTown.done || !SceneTown.owner) return;
        Record.SetTime(Now, SceneTown.map_id);
        Record.SetValue(value, SceneTown.map_id);
    }
}
