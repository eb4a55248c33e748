using AzureClient;
using Engine;
using R3;

/// <summary>The ranking of the month. It is first loaded with the town, so that a reward is marked.</summary>
public class GameSparksMonthResort : PeriodService
{
    [Runtime] public List<RankedTown> members = [];
    [Runtime] public RankedTown? me;
    /// <summary>The month whose reward has not been taken.</summary>
    [Runtime] public PeriodResult? reward;
    /// <summary>Stars that the month's page should announce. The week's gauge does that, so no load sets any.</summary>
    [Runtime] public int score_notice_value;

    long ver = -1;

    /// <summary>A month that is not known yet is asked for, too.</summary>
    protected override bool IsOver => Now >= finishTime;

    public override void Load() => RefreshReset();

    /// <summary>The game signs in anew. If the answer to its claim was lost, a reward has come by mail.</summary>
    public override void Init()
    {
        base.Init();
        Forget();
        finishTime = 0;
    }

    protected override void Start()
    {
        base.Start();
        GameEvent.Receive(GameEvent.BEHAVIOUR.SWITCH_USER).Subscribe(_ => Forget()).AddTo(this);
    }

    public void LOAD_MONTH_RESORT(int load_table, Action? callback, Action? failed = null) =>
        Load(GameSparksHelpers.Request("LOAD_LIKE_RANKING2")
            .SetEventAttribute("ver", ver).SetEventAttribute("loadTable", load_table), callback, Read, failed);

    void Read(AZData reply)
    {
        if (!reply.GetBooleanOrDefault("result")) return;
        bool isNewMonth = finishTime != Seconds(reply, "finishTime");
        members = RankedTown.ReadAll(reply, "list");
        me = RankedTown.Read(reply.GetGSData("mine"));
        ver = reply.GetLongOrDefault("ver");
        finishTime = Seconds(reply, "finishTime");
        reward = PeriodResult.Read(reply.GetGSData("reward")) ?? reward;
        score_notice_value = 0;
        if (isNewMonth) GameEvent.Publish(GameEvent.BEHAVIOUR.REFRESH_MONTH_RESORT);
    }

    public void LIKE_RANKING_REMOVE_REWARD(Action grant) => Claim("month", reward!, grant);
    public void LIKE_RANKING_CLEAR_VIEW_SCORE() =>
        Fetch(GameSparksHelpers.Request("LIKE_CLEAR_RECEIVED_SCORE"), _ => { });

    void Forget()
    {
        ver = -1;
        reward = null;
        score_notice_value = 0;
    }

    public void RefreshReset()
    {
        Forget();
        LOAD_MONTH_RESORT(load_table: 1, null);
    }
}

/// <summary>The best of the past months.</summary>
public class GameSparksHallOfFame : ScoreService
{
    public sealed record MONTH(string id, string title);

    /// <summary>The latest first.</summary>
    [Runtime] public List<MONTH> months = [];
    [Runtime] public List<RankedTown> member = [];
    /// <summary>The month of that list; empty asks for the latest.</summary>
    [Runtime] public string id = "";

    bool need_refresh = true;

    public override void DayRefreshUtc()
    {
        need_refresh = true;
        id = "";
    }

    public void LOAD_HALL_OF_FAME_INDEX(Action callback, Action failed)
    {
        if (!need_refresh) callback();
        else Load(new LogEventRequest().SetEventKey("LOAD_HALL_OF_FAME_INDEX"), callback, reply =>
        {
            months = [.. (reply.GetGSDataList("list") ?? [])
                .Select(month => new MONTH(month.GetString("id") ?? "", month.GetString("title") ?? ""))
                .OrderByDescending(month => month.id, StringComparer.Ordinal)];
            need_refresh = false;
        }, failed);
    }

    public void LOAD_HALL_OF_FAME_LIST(string month, Action callback, Action failed) =>
        Load(new LogEventRequest().SetEventKey("LOAD_HALL_OF_FAME").SetEventAttribute("id", month), callback, reply =>
        {
            if (reply.GetGSData("ranking") is not { } ranking) return;
            id = ranking.GetString("id") ?? "";
            member = [.. RankedTown.ReadAll(ranking, "detail").OrderBy(town => town.rank)];
        }, failed);
}
