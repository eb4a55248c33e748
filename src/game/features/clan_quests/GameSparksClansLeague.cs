using AzureClient;
using Engine;
using TOWN;
using static GameEvent.BEHAVIOUR;

/// <summary>The clan's group of this season, and what the last one has brought.</summary>
public class GameSparksClansLeague : PeriodService
{
    const int PlainStyle = 1, LeastLeft = 1;

    public enum LEAGUE_STATE { NONE, PROCEEDING, WAIT_START, EXIT, IMPOSSIBLE }
    public enum RANK_CHANGE_STATE { EQUAL, UP, DOWN }

    /// <param name="icons">The four numbers of its mark.</param>
    public sealed record CLAN(string tag, string name, int rank, long score, IReadOnlyList<int> icons)
        : RankedPlace(tag, name, rank, score)
    {
        public override bool IsMine => tag == GameSparksHelpers.GetClanTag();

        public static CLAN Read(AZData? record) => new(record?.GetString("id") ?? "", record?.GetString("name") ?? "",
            record.GetIntOrDefault("rank"), record.GetLongOrDefault("score"), record?.GetIntList("icon") ?? []);

        public static List<CLAN> ReadAll(AZData? record, string key) =>
            record?.GetGSDataList(key)?.ConvertAll(Read) ?? [];

        public CLAN Refresh(AZData record) =>
            this with { rank = record.GetIntOrDefault("rank"), score = record.GetLongOrDefault("score") };
    }

    /// <param name="tier">0 while it is not known.</param>
    public sealed record LEAGUE(int tier, List<CLAN> clans);

    public sealed record REWARD(int tier, long period, IReadOnlyList<RankedPlace> rankers, RankedPlace mine)
        : PeriodResult(tier, period, rankers, mine)
    {
        public static new REWARD? Read(AZData? record) => record == null ? null : new(record.GetIntOrDefault("tier"),
            record.GetLongOrDefault("period"), CLAN.ReadAll(record, "rankers"), CLAN.Read(record.GetGSData("mine")));
    }

    public sealed record RANK_CHANGE(int from, int tier) : TierChange(from, tier)
    {
        public RANK_CHANGE_STATE state => Direction switch
        {
            0 => RANK_CHANGE_STATE.EQUAL,
            > 0 => RANK_CHANGE_STATE.UP,
            _ => RANK_CHANGE_STATE.DOWN,
        };
    }

    /// <summary>How often a clan came first, second or third, by tier.</summary>
    public sealed record LOGS(string tag, List<LOG> log, int current_tier);

    public sealed record LOG(int id, List<LOG.COUNT> counts)
    {
        public sealed record COUNT(int rank, int count);

        public static LOG Read(AZData record) => new(record.GetIntOrDefault("id"),
            record.GetGSDataList("count")?.ConvertAll(one =>
                new COUNT(one.GetIntOrDefault("rank"), one.GetIntOrDefault("count"))) ?? []);
    }

    /// <summary>A style of the clan's mark that a better league has opened.</summary>
    public class NEWS
    {
        public bool IsClubMarkStyleNew;

        public bool IsNewIcon() => IsClubMarkStyleNew;

        public void ReleaseNewIcon() => Tell(false);

        public void Tell(bool isNew)
        {
            IsClubMarkStyleNew = isNew;
            GameEvent.Publish(CLUB_MARK_OBTAIN_NOTICE, count: 1);
        }
    }

    [Runtime] public LEAGUE league = new(0, []);
    [Runtime] public LEAGUE_STATE league_state;
    /// <summary>Of the last season, until it is taken.</summary>
    [Runtime] public REWARD? reward;
    /// <summary>Where the last season has led, until the player has seen it.</summary>
    [Runtime] public RANK_CHANGE? rank_change;
    /// <summary>What was asked about the past of clans.</summary>
    [Runtime] public List<LOGS> logs = [];
    [Runtime] public NEWS news = new();

    int temp_tier = LeagueRules.LowestClanTier;

    public GameSparksClansLeague() => finishTime = long.MaxValue;

    static GameSparksClans Clans => Services.clans;

    public override void Load()
    {
        Expire();
        LOAD_CLAN_QUEST_LEAGUE(null);
    }

    /// <summary>A running season is not asked for again within a minute.</summary>
    public void LOAD_CLAN_QUEST_LEAGUE(Action? callback, Action? failed = null)
    {
        if (league_state == LEAGUE_STATE.PROCEEDING && Now < Math.Min(wait_time, finishTime)) callback?.Invoke();
        else Load(TaskRequest("LOAD_CLAN_QUEST_LEAGUE"), callback, Read, failed);
    }

    static LogEventRequest TaskRequest(string handler) =>
        GameSparksHelpers.Request("CLAN_TASK_EVENTS").SetEventAttribute("handler", handler);

    void Read(AZData reply)
    {
        wait_time = Now + RetryAfter;
        temp_tier = reply.GetIntOrDefault("tier", LeagueRules.LowestClanTier);
        int code = reply.GetIntOrDefault("return_code", ClanLeagueAnswer.NoClan);
        LEAGUE_STATE? told = code switch
        {
            ClanLeagueAnswer.Running => LEAGUE_STATE.PROCEEDING,
            ClanLeagueAnswer.NotBegun => LEAGUE_STATE.WAIT_START,
            ClanLeagueAnswer.Ended => LEAGUE_STATE.EXIT,
            ClanLeagueAnswer.NoClan => LEAGUE_STATE.NONE,
            ClanLeagueAnswer.JoinedTooLate => LEAGUE_STATE.IMPOSSIBLE,
            _ => null,
        };
        league_state = told ?? league_state;
        league = new(told == null ? 0 : temp_tier, told == LEAGUE_STATE.PROCEEDING ? ClansOf(reply) : []);
        reward = REWARD.Read(reply.GetGSData("reward"));
        var known = rank_change;
        rank_change = reply.GetGSData("tierChange") is { } change
            ? new(change.GetIntOrDefault("from"), change.GetIntOrDefault("to"))
            : null;
        // It is told until the prize has been taken, and the player may have seen the styles before that.
        if (rank_change != known && rank_change?.state == RANK_CHANGE_STATE.UP && Clans.ClanEditable(Clans.clan_info.MyGrade())) news.Tell(true);
        long season = finishTime;
        finishTime = Seconds(reply, "finishTime") is >= LeastLeft and var end ? end : long.MaxValue;
        // The season that is over belongs to every clan's past now.
        if (finishTime != season) logs.Clear();
        // First, for the clan house shows the mark anew with the league.
        CorrectMark();
        GameEvent.Publish(REFRESH_CLUB_LEAGUE, count: 1);
    }

    /// <summary>A reply that is not deep tells only the news of the clans that are known.</summary>
    List<CLAN> ClansOf(AZData reply)
    {
        if (reply.GetBooleanOrDefault("isDeep")) return CLAN.ReadAll(reply, "list");
        var news = reply.GetGSDataList("list") ?? [];
        return [.. league.clans.Select(clan => news.Find(one => one.GetString("id") == clan.tag) is { } changed
            ? clan.Refresh(changed)
            : clan).OrderBy(clan => clan.rank)];
    }

    /// <summary>A clan that has moved down may have to give up the style of its mark.</summary>
    void CorrectMark()
    {
        if (!Clans.IsJoinClan() || Clans.clan_info.icon is not [var style, ..] || IsStyleAbleCheck(style)) return;
        Clans.clan_info.icon[0] = PlainStyle;
        SET_CLAN_ICON();
    }

    /// <summary>Nobody waits for the answer: a mark that is not stored is corrected again at the next load.</summary>
    public void SET_CLAN_ICON()
    {
        var info = Clans.clan_info;
        var mark = new AZRequestData().AddString("ID", info.tag).AddBoolean("_icon_mode", true).AddNumberList("_icon", info.icon);
        new LogEventRequest().SetEventKey("CLAN_EVENTS").SetEventAttribute("handler", "CLAN_Update")
            .SetEventAttribute("DATAS", mark).SetEventAttribute("PLAYER_ID", Me).Send(_ => { });
    }

    /// <param name="grant">Books the reward, which is then receipted.</param>
    public void REMOVE_REWARD(Action grant)
    {
        long period = reward!.period;
        Ask(TaskRequest("CLAN_QUEST_LEAGUE_REMOVE_REWARD").SetEventAttribute("period", period), _ =>
        {
            grant();
            Services.save.Receipt([$"clan_league {period}"]);
        }, AfterASecond);
    }

    /// <summary>What is known of a clan's past is not asked for again.</summary>
    public void LOAD_CLAN_QUEST_LEAGUE_LOG(string tag, Action? callback)
    {
        if (tag == "") return;
        if (logs.Exists(known => known.tag == tag)) callback?.Invoke();
        else Ask(new LogEventRequest().SetEventKey("CLAN_TASK_EVENTS")
            .SetEventAttribute("handler", "LOAD_CLAN_QUEST_LEAGUE_LOG").SetEventAttribute("tag", tag), reply =>
        {
            logs.Add(new(tag, reply.GetGSDataList("list")?.ConvertAll(LOG.Read) ?? [],
                reply.GetIntOrDefault("tier", LeagueRules.LowestClanTier)));
            callback?.Invoke();
        }, AfterASecond);
    }

    public int GetTier() => league.tier > 0 ? league.tier : temp_tier;

    static readonly string[] TierNames = ["1304 Bronze", "1305 Silver", "1306 Gold", "1307 Diamond"];

    public string GetTierName(int tier) => TierNames.ElementAtOrDefault(tier - 1) is { } key ? Localization.Get(key) : "";

    /// <summary>How many tasks a member may take before he has to wait.</summary>
    public int GetFreeTaskCount() => TaskCount.count;
    public int GetTaskCountIntervalTime() => TaskCount.interval_minute;

    TownGlobalSetting.CLAN.TASK_COUNT TaskCount
    {
        get
        {
            var counts = TownGlobalSetting.Instance.clan.task_counts;
            int tier = Clans.IsJoinClan() ? GetTier() : LeagueRules.LowestClanTier;
            return counts.Find(row => row.tier == tier) ?? counts.Find(row => row.tier == LeagueRules.LowestClanTier)!;
        }
    }

    /// <summary>Whether the clan's tier allows a style of its mark.</summary>
    public bool IsStyleAbleCheck(int id) =>
        GameDatabase.Instance.club_mark_style.Find(style => style.id == id)?.count <= GetTier();

    /// <summary>The player is in no clan any more.</summary>
    public void LeaveSetting()
    {
        league_state = LEAGUE_STATE.NONE;
        league = new(0, []);
        temp_tier = LeagueRules.LowestClanTier;
        reward = null;
        rank_change = null;
        news.IsClubMarkStyleNew = false;
    }

    /// <summary>
    /// The season ends while the player plays, and the board tells him of its prize. The open window asks by itself. Without a clan he has no
    /// prize, but the hall of fame shows another season from then on.
    /// </summary>
    protected override bool IsOver => base.IsOver && UIPopupRoot.Instance.Find(UIPopupClans_Quest.Popup) is not { ActiveInTree: true };
}

/// <summary>The best clans of all tiers, loaded once in a season.</summary>
public class GameSparksClansHallOfFame : ScoreService
{
    [Runtime] public List<GameSparksClansLeague.CLAN> ranker = [];
    /// <summary>The end of the season in which it was loaded.</summary>
    long _season;

    protected override void Awake()
    {
        base.Awake();
        Load();
    }

    public void LOAD_CLAN_HALL_OF_FAME(Action callback, Action failed)
    {
        long season = Services.clans_league.finishTime;
        if (ranker.Count > 0 && season == _season) callback();
        else Load(new LogEventRequest().SetEventKey("CLAN_TASK_EVENTS").SetEventAttribute("handler", "LOAD_CLAN_HALL_OF_FAME"), callback, reply =>
        {
            ranker = GameSparksClansLeague.CLAN.ReadAll(reply.GetGSData("ranking"), "detail");
            _season = season;
        }, failed);
    }
}
