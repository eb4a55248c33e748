using System.Collections;
using System.Numerics;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>A member of the staff. It strolls through the town, and has earnings to collect after each shift.</summary>
public class NPCStaff : Selectable
{
    const int StrollScript = 300;
    const float Near = .3f, GroundReach = 15;
    const float ShortestPause = 1, LongestPause = 5, SoonestWord = .1f, LatestWord = 4;

    /// <summary>Where its bubbles stand.</summary>
    public SceneObject ui = null!;
    [Runtime] public SceneObject? model;
    [Runtime] public CrewData? data;
    /// <summary>From the player's own record, also in a friend's town.</summary>
    [Runtime] public Staff.ITEM? property;
    /// <summary>The coin over its head.</summary>
    [Runtime] public NPCWidget? widget;
    /// <summary>Its shift is over.</summary>
    public readonly R3.ReactiveProperty<bool> reward = new(false);

    NavAgent Agent => Get<NavAgent>()!;
    Animator Motion => model!.Get<Animator>()!;

    protected override void Start() => Add(Attribute.ONCELANDED | Attribute.LANDED | Attribute.LANDABLE);

    protected override void Update()
    {
        if (SceneTown.done && property != null) SetReward(RemainTime() < 1);
    }

    protected override void OnDestroy() => BuildingBase.RemoveWidgets(Object);

    public void Init(int _id)
    {
        data = GameDatabase.findCrew(_id);
        if (data == null || !ModelShape.Exists("model_" + data.resource)) return;
        ID = _id;
        model = Model.Make("model_" + data.resource, Object).Object;
        model.Add(new NPCStaffItem { items = [.. model.Get<Model>()!.Nodes.Where(node => node.Name == "TOOL")] });
        model.Add(new Animator { Definition = "staff" });
        model.Add<FaceIdle>();
        property = User.me.staff.Find(_id);
        Sequnece();
    }

    static long Now => SyncTimeControl.Instance.date_time_now;

    /// <summary>Ticks until its shift is over.</summary>
    public long RemainTime() => data!.play_time * TimeSpan.TicksPerMinute + property!.time_stamp - Now;

    public void Sequnece()
    {
        Stop();
        SetScript(StrollScript, Dice.Range(SoonestWord, LatestWord));
        StartRoutine(nameof(_Partrol), GuestHelper.Somewhere());
    }

    public void Restart() => Sequnece();

    public void Stop()
    {
        StopRoutines();
        Agent.Enabled = false;
        Get<Rigidbody>()!.Sleep();
    }

    /// <summary>The staff has no lines.</summary>
    public string GetScript(int id) => "";

    public void SetScript(int id, float delay)
    {
        if (SceneTownWidget.Instance.Contains(Object) || GetScript(id) is not { Length: > 0 } text) return;
        if (SceneTownWidget.Instance.Add("script", Object, ui) is NPCScript bubble) bubble.Set(text, 0, false, delay);
    }

    /// <summary>Collects the earnings of a shift that is over, and begins the next.</summary>
    public void OnSelect()
    {
        if (property == null || RemainTime() >= 1) return;
        List<RewardData> earnings =
            [data!.Pay(property.level, UserHelper.GetRank()), .. data.bonus.Where(bonus => Dice.Range(1, 101) <= bonus.rate)];
        var from = UITools.GetPosition(ui);
        foreach (var earned in earnings) GameEvent.Obtain(earned.id, earned.count, from);
        GameEvent.Publish(STAFF_REWARD, ID, 1);
        var staff = User.me.staff;
        staff.EndShift(property, Now, next: Now);
        SetReward(false);
        if (!property.rental || property.remain_time >= 0) return;
        property.remain_time = 0;
        staff.SetSlot(staff.GetSlotIndex(ID), 0);
        GameEvent.Publish(STAFF_WORK_END, ID, 1);
    }

    void SetReward(bool ready)
    {
        if (reward.Value == ready) return;
        reward.Value = ready;
        SceneTownWidget.Instance.Dispose(ref widget);
        if (!ready || !SceneTown.owner) return;
        widget = SceneTownWidget.Instance.Add("building_reward", Object, ui, _ => OnSelect());
        (widget as NPCWidgetReward)?.Set(data!.reward[property!.level - 1].id);
    }

    IEnumerator _Partrol(Vector3 destination)
    {
        yield return StartRoutine(nameof(_Move), destination);
        yield return StartRoutine(nameof(_Idle));
        Sequnece();
    }

    IEnumerator _Move(Vector3 destination)
    {
        Motion.Play(AnimatorHash.walk);
        var agent = Agent;
        agent.Enabled = true;
        // Something may have been built where it paused.
        if (Navigation.Nearest(Object.WorldPosition, GroundReach, out var ground)) agent.Warp(ground);
        agent.Destination = destination;
        while (agent.RemainingDistance > Near) yield return null;
        agent.Enabled = false;
    }

    IEnumerator _Idle()
    {
        Motion.Play(AnimatorHash.idle);
        yield return Dice.Range(ShortestPause, LongestPause);
    }
}
