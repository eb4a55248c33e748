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

    double Period => time * TimeSpan.TicksPerMinute;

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
        GameEvent.onLoadComplete.Where(_ => Record.GetTime(SceneTown.map_id) < 1).Subscribe(_ => Settle((0, 0))).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(_ => Rise()).AddTo(this);
    }

    protected override void OnDestroy()
    {
        buildings?.UnsubscribeOnComponentAddedToEntity(this);
        buildings?.UnsubscribeOnComponentRemovedFromEntity(this);
    }

    public ComponentArray<Earner> GetBuildings() => buildings ??= SceneTownGroup.Instance.service_order.GetComponent<Earner>();

    public int GetValue(BuildingWorkServiceOrder? except) => Count(except).Gold;

    /// <summary>The gold in the box, and what the buildings have earned of their next coins.</summary>
    (int Gold, double Parts) Count(BuildingWorkServiceOrder? except)
    {
        double share = Math.Clamp((Now - Record.GetTime(SceneTown.map_id)) / Period, 0, 1), parts = 0;
        int value = Record.GetValue(SceneTown.map_id);
        foreach (var member in GetBuildings())
        {
            if (member.work == null || member.work == except) continue;
            double earned = share * member.work.Fee;
            value += (int)earned;
            parts += earned - (int)earned;
        }
        return (Math.Min(value, Limit(UserHelper.GetRank())), parts);
    }

    /// <summary>For what is about to change or to go: what it has earned stays in the box.</summary>
    public void Settle() => Settle(Count(null));

    /// <summary>
    /// The player has taken the gold. The next coins are as far as they were, but the first still takes its last tenth: he sees the box empty.
    /// </summary>
    public void Empty()
    {
        int dearest = 1;
        foreach (var member in GetBuildings()) dearest = Math.Max(dearest, member.work != null ? member.work.Fee : 0);
        Begin((0, Math.Min(Count(null).Parts, Daily * .9 / dearest)));
    }

    public void OnEntityAdded(object sender, Entity entity, Earner component) => Settle(Count(component.work));
    public void OnEntityRemoved(object sender, Entity entity) => Settle();

    static int Limit(int level) => UserHelper.GetRankData(Math.Max(1, level)).bonus_limit;

    /// <summary>A box that was full at the level before has not earned more by the rise.</summary>
    void Rise()
    {
        var (gold, parts) = Count(null);
        Settle((Math.Min(gold, Limit(UserHelper.GetRank() - 1)), parts));
    }

    void Settle((int Gold, double Parts) box)
    {
        if (SceneTown.done && SceneTown.owner) Begin(box);
    }

    /// <summary>
    /// A new day of fees begins, and as much earlier as the parts of coins took: whoever builds every few minutes would never earn a whole one.
    /// </summary>
    void Begin((int Gold, double Parts) box)
    {
        long ahead = Daily > 0 ? (long)(box.Parts / Daily * Period) : 0;
        Record.SetTime(Now - ahead, SceneTown.map_id);
        Record.SetValue(box.Gold, SceneTown.map_id);
    }
}
