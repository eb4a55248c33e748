using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// The treasure cave. It keeps the expedition that is under way; the popup starts it and rolls what it finds.
/// </summary>
public class BuildingWorkTreasureCave : BuildingWorkFeature
{
    public enum STATE { WAIT, PLAY, REWARD }

    /// <param name="time">Epoch milliseconds.</param>
    public readonly record struct LAST_GOLD_TIME(int id, long time);

    [Runtime] public int area_id, send_count;
    /// <summary>Epoch seconds: the end of the expedition, and the last start.</summary>
    [Runtime] public long time, last_start_time;
    [Runtime] public STATE state;
    /// <summary>When each area was last paid with gold.</summary>
    public readonly List<LAST_GOLD_TIME> last_gold_times = [];

    bool initialize;

    static SyncTimeControl Clock => SyncTimeControl.Instance;

    public TreasureCaveAreaData? GetAreaData() =>
        GameDatabase.Instance.treasure_cave_areas.Find(area => area.id == area_id);

    public bool IsGoldUsed(int area) => last_gold_times.Exists(last =>
        last.id == area && last.time / TimeControl.echoTickPerDay == DayCount.UtcDay);

    public override bool IsSerialize() => true;

    public override void Load()
    {
        base.Load();
        initialize = true;
        UpdateWidget();
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(_ => UpdateWidget()).AddTo(this);
    }

    public override void Save(IData stream) => stream
        .AddNumber("area_id", area_id).AddNumber("time", time).AddNumber("state", (int)state)
        .AddNumber("last_start_time", last_start_time).AddNumber("send_count", send_count)
        .AddDataList("last_gold_times",
            [.. last_gold_times.Select(last =>
                new GameSparksData().AddNumber("id", last.id).AddNumber("time", last.time))]);

    public override void Load(IData stream)
    {
        area_id = stream.GetInt("area_id") ?? 0;
        time = stream.GetLong("time") ?? 0;
        state = (STATE)(stream.GetInt("state") ?? 0);
        last_start_time = stream.GetLong("last_start_time") ?? 0;
        send_count = stream.GetInt("send_count") ?? 0;
        foreach (var last in stream.GetDataList("last_gold_times") ?? [])
            last_gold_times.Add(new(last.GetInt("id") ?? 0, last.GetLong("time") ?? 0));
        SendCountCheck();
    }

    public override SceneObject? OpenPopup()
    {
        if (HasCompletedWork()) return Announce();
        SendCountCheck();
        return UIPopupRoot.Instance.Open("town_cave", this);
    }

    public void SendCountCheck()
    {
        if (last_start_time < 1 || Clock.CompareEpochSeconds(last_start_time, SyncTimeControl.Calendar.EpochSeconds) == 0) return;
        last_start_time = send_count = 0;
        Save(false);
    }

    /// <summary>
    /// Saves at once, so that the state and what was paid or found for it reach the back end together.
    /// </summary>
    public void Enter(STATE next)
    {
        state = next;
        Save(true);
        UpdateWidget();
    }

    protected override void Update()
    {
        if (initialize && state == STATE.PLAY && Clock.EpochSeconds >= time) Enter(STATE.REWARD);
    }

    public void UpdateWidget()
    {
        SceneTownWidget.Instance.Remove(Object);
        if (state == STATE.PLAY || HasCompletedWork()) return;
        SceneTownWidget.Instance.Add(state == STATE.WAIT ? "building_cave" : "building_reward", Object, mark,
            _ => SceneTown.Instance.BuildingSelect(building, false, false),
            bubble =>
            {
                if (bubble is NPCWidgetReward gift) gift.Set(0);
            });
    }
}
