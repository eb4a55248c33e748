using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The waterfall with its three boxes. It keeps when each is free again and what lies in it; the popup draws and opens them.</summary>
public class BuildingWorkRandomBox : BuildingWorkFeature
{
    /// <summary>A box's id is its position plus 1.</summary>
    public const int Boxes = 3;
    const int CashBox = 2, CashBoxPush = 17, ManyOpenings = 3;

    /// <summary>Paid openings since the last free one, by position.</summary>
    [Runtime] public int[] open_counts = new int[Boxes];
    /// <summary>In ticks of the server's clock.</summary>
    [Runtime] public long[] free_open_times = new long[Boxes];
    /// <summary>By box id: the prizes in the order in which they come, the three that are shown, and whether it has been opened since.</summary>
    public readonly Dictionary<int, List<RewardData>> reward_list = [];
    public readonly Dictionary<int, List<int>> reward_select_list = [];
    public readonly Dictionary<int, bool> reward_open_list = [];

    bool once_open;

    public static RandomBoxData RowOf(int position) =>
        GameDatabase.Instance.random_boxs.FindLast(row => row.id == position + 1 && row.rank <= UserHelper.GetRank())!;

    public bool IsFree(int position) => SyncTimeControl.Instance.date_time_now >= free_open_times[position];

    public override bool IsSerialize() => true;

    public override void Load()
    {
        base.Load();
        Observable.Interval(TimeSpan.FromMinutes(1)).Subscribe(_ => Check()).AddTo(this);
        Check();
    }

    public override void Save(IData stream) => stream.AddBoolean("once_open", once_open)
        .AddString("open_counts", Groups(open_counts)).AddString("free_open_times", Groups(free_open_times))
        .AddDataList("reward_list", [.. reward_list.Select(box => new GameSparksData().AddNumber("id", box.Key)
            .AddString("value", Groups(box.Value.Select(prize => $"{prize.id},{prize.count},{prize.rate}")))
            .AddString("select", Groups(reward_select_list[box.Key])).AddBoolean("open", reward_open_list[box.Key]))]);

    public override void Load(IData stream)
    {
        once_open = stream.GetBoolean("once_open") ?? false;
        var (counts, times) = (Numbers(stream.GetString("open_counts")), Numbers(stream.GetString("free_open_times")));
        if (counts.Count != Boxes || times.Count != Boxes) BeginWaiting();
        else
        {
            open_counts = [.. counts.Select(count => (int)count)];
            free_open_times = [.. times];
        }
        foreach (var box in stream.GetDataList("reward_list") ?? [])
        {
            int id = box.GetInt("id") ?? 0;
            reward_list[id] = StringUtility.Deserialize(box.GetString("value"), fields =>
                Array.ConvertAll(fields, StringUtility.GetID) is [var item, var count, var rate] ? new RewardData(item, count, rate) : null);
            reward_select_list[id] = Numbers(box.GetString("select")).ConvertAll(item => (int)item);
            reward_open_list[id] = box.GetBoolean("open") ?? false;
        }
    }

    static string Groups<T>(IEnumerable<T> values) => string.Concat(values.Select(value => $"[{value}]"));
    static List<long> Numbers(string groups) => StringUtility.ConvertToStringArray(groups).ConvertAll(StringUtility.GetLongID);

    /// <summary>Only the first box is free at once.</summary>
    void BeginWaiting() =>
        free_open_times = [0, .. Enumerable.Range(1, Boxes - 1).Select(i => SyncTimeControl.Instance.AddSecond(RowOf(i).free_time))];

    public override SceneObject? OpenPopup()
    {
        if (HasCompletedWork()) return Announce();
        if (!once_open) BeginWaiting();
        for (int i = 0; i < Boxes; i++) if (IsFree(i)) open_counts[i] = 0;
        once_open = true;
        return UIPopupRoot.Instance.Open("town_random_box", this);
    }

    public void Check()
    {
        ChangState();
        UpdateWidget();
    }

    public void ChangState()
    {
        for (int i = 0; i < Boxes; i++)
        {
            TownState.Instance.SetValue(TownStateID.BUILDING_GACHA_GOLD_FREE + i, IsFree(i) && !HasCompletedWork());
            TownState.Instance.SetValue(TownStateID.BUILDING_GACHA_GOLD_STAGE_3 + i, open_counts[i] >= ManyOpenings);
        }
    }

    public void UpdateWidget()
    {
        if (HasCompletedWork() || !Enumerable.Range(0, Boxes).Any(IsFree)) SceneTownWidget.Instance.Remove(Object);
        else SceneTownWidget.Instance.Add("building_reward", Object, mark, _ => SceneTown.Instance.BuildingSelect(building, false, false),
            bubble => ((NPCWidgetReward)bubble).Set(0));
    }

    public override void SetNotification() => RemindOf(free_open_times[CashBox]);

    public override void SetNotification(IData record)
    {
        if (Numbers(record.GetString("free_open_times")) is { Count: Boxes } times) RemindOf(times[CashBox]);
    }

    static void RemindOf(long free)
    {
        if (SyncTimeControl.Instance.date_time_now < free) Remind(CashBoxPush, free + 3 * TimeSpan.TicksPerHour);
    }
}
