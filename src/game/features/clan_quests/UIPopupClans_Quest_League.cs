using Engine;
using static GameEvent.BEHAVIOUR;
using static GameSparksClansLeague;

namespace TOWN;

/// <summary>Clans by their rank, with their marks. The button of a row leads to the clan's page.</summary>
public class UIClanRanking : UIBandedRanking
{
    public override UIWidgetHelper Paint(UIWidgetHelper row, RankedPlace clan) =>
        base.Paint(row, clan).SetClanMark("wdg_clan_mark", ((CLAN)clan).icons);

    protected override bool CanVisit(RankedPlace clan) => true;

    /// <summary>The clan's popup stands in for that of the quests, and leads back to it.</summary>
    protected override void Visit(RankedPlace clan)
    {
        UIPopupClans.IsOnlyInfoView = true;
        Object.GetInParents<UIPopupClans_Quest>()!.Object.Active = false;
        var townUI = World.FindAny<SceneTownUI>()!;
        var house = SceneTown.Instance.FindBuildingWorkClan();
        if (house != null) SceneTown.objectSelected.Value = house.building;
        var info = UIPopupRoot.Instance.Open(UIPopupClans.Layout)!;
        if (house != null)
        {
            townUI.SetCurrent(info);
            townUI.SetObject(house.building);
        }
        info.Send("ShortcutsViewInfo", clan.id);
    }
}

/// <summary>The clan's group of this season. Between two seasons it says how long to wait.</summary>
public class UIPopupClans_Quest_League : UILeagueRanking
{
    const int RetrySeconds = 30;

    public SceneObject wait = null!;

    /// <summary>Epoch seconds before which a season that should be over is not asked for again.</summary>
    [Runtime] public long refresh_time;
    readonly NextLook _others = new();

    static GameSparksClansLeague cl => Services.clans_league;
    static long Now => SyncTimeControl.Instance.EpochSeconds;

    protected override LeagueTable Table => Leagues.Clans;
    protected override TierChange? Change => cl.rank_change;
    protected override PeriodResult? Prize => cl.reward;
    protected override long FinishTime => cl.finishTime;
    protected override GameEvent.BEHAVIOUR Loaded => REFRESH_CLUB_LEAGUE;
    protected override string Remark => Localization.Get("league.how");

    protected override void Load(Action answered, Action failed) => cl.LOAD_CLAN_QUEST_LEAGUE(answered, failed);

    protected override void HideViews()
    {
        base.HideViews();
        wait.Active = false;
    }

    protected override void ShowRanking()
    {
        if (cl.league_state != LEAGUE_STATE.PROCEEDING)
        {
            HideRanking();
            ShowWait();
            return;
        }
        var (tier, clans) = (Table.Of(cl.GetTier()), cl.league.clans);
        Widgets.SetText("txt_heading", Leagues.Text(tier.challenge_title));
        list.markMove = (row, clan) => MarkMove(row, clan.rank, clans.Count, tier.id);
        ShowList(clans, clans.Find(clan => clan.IsMine), tier);
    }

    /// <summary>In a small group of the top tier, a place can be both safe and in danger.</summary>
    void MarkMove(UIWidgetHelper row, int rank, int count, int tier)
    {
        bool top = tier == Table.Top, moves = count >= LeagueRules.FewestToMove;
        bool up = moves && !top && rank <= LeagueRules.Moving;
        bool down = moves && tier != Table.Lowest && rank > count - (top ? LeagueRules.ClansFallingFromTop : LeagueRules.Moving);
        row.SetActive("img_up", up).SetActive("img_down", down)
            .SetActive("wdg_equal", !up && !down || top && rank <= LeagueRules.ClansFallingFromTop);
    }

    void ShowWait()
    {
        wait.Active = true;
        string? reason = cl.league_state switch
        {
            LEAGUE_STATE.WAIT_START => "1309 The season starts soon.",
            LEAGUE_STATE.EXIT => "1310 The season is being closed.",
            LEAGUE_STATE.IMPOSSIBLE => "1367 Joined too late for this...",
            _ => null,
        };
        bool isClosing = cl.league_state == LEAGUE_STATE.EXIT;
        wait.GetWidgetHelper().SetText("txt_wait", Localization.Get(reason ?? "league.none"))
            .SetActive("wdg_wait_time", reason != null && Now < cl.finishTime)
            .SetCountdown("txt_wait_time", Deadline.EpochSeconds(cl.finishTime, null))
            .SetActive("btn_wait", reason != null)
            .SetText("txt_wait_button", Localization.Get(isClosing ? "808 League rules" : "league.to_tasks"));
    }

    /// <summary>While the season is being closed there is time for the rules, else for the quests.</summary>
    public void OnWaitEvent()
    {
        if (cl.league_state == LEAGUE_STATE.EXIT) OnInfoOpen();
        else Object.GetInParents<UIPopupClans_Quest>()!.SelectTab(0);
    }

    /// <summary>All clans earn points while the player looks, until the season is over. What he has won stays before his eyes.</summary>
    protected override void Update()
    {
        if (cl.league_state == LEAGUE_STATE.NONE && !HasFailed || !cl.IsWait() || reward.Object.Active || rank_change.Active) return;
        bool isOver = Now >= cl.finishTime;
        if (isOver ? Now < refresh_time : !_others.IsDue) return;
        cl.Expire();
        _others.Note();
        if (!isOver) cl.LOAD_CLAN_QUEST_LEAGUE(null);
        else
        {
            refresh_time = Now + RetrySeconds;
            Reload();
        }
    }

    /// <summary>The clan has earned points.</summary>
    public void Renew() => _others.Hurry();

    protected override void Claim(List<Item> rewards) => cl.REMOVE_REWARD(() =>
    {
        Grant(rewards);
        BoardLog.Rewards(rewards, "클랜 리그 보상", this);
        cl.reward = null;
        cl.Expire();
        GameEvent.Publish(GET_CLUB_LEAGUE_REWARD, count: 1);
        GoOn();
    });

    /// <summary>The window closes, as it was opened at the clan's board. Opened elsewhere it goes on with the new season.</summary>
    public override void OnRankChangeNext()
    {
        EndSeason();
        Reload();
        SceneTown.BuildingLandUnselect();
    }

    /// <summary>The back key and the other tabs lead away from the news, too. Another season's prize may be waiting behind this one.</summary>
    public override void Close()
    {
        if (rank_change.Active)
        {
            EndSeason();
            cl.LOAD_CLAN_QUEST_LEAGUE(null);
        }
        base.Close();
    }

    void EndSeason()
    {
        rank_change.Active = false;
        cl.rank_change = null;
        GameEvent.Publish(UPDATE_CLUB_LEAGUE_MODEL, count: 1);
    }

    public void OnInfoOpen() => Object.GetInParents<UIPopupClans_Quest>()!.league_info.Open();

    /// <summary>Once the reward is revealed, the player may also leave it for later.</summary>
    public override bool Esc()
    {
        bool showsContents = frame_reward.Active;
        return base.Esc() || !showsContents && reward.Object.GetWidgetHelper().GetObject("btn_reward")!.Active;
    }
}

/// <summary>The best clans of all tiers.</summary>
public class UIPopupClans_Quest_HallOfFame : UITabPage
{
    public UIClanRanking ranker = null!;

    static GameSparksClansHallOfFame Hall => Services.clans_hall_of_fame;

    public override void Open()
    {
        base.Open();
        Hall.LOAD_CLAN_HALL_OF_FAME(() => ranker.Show(Hall.ranker), ranker.Fail);
    }

    public void OnInfoOpen() => Object.GetInParents<UIPopupClans_Quest>()!.league_info.Open();
}

/// <summary>The rules of the clans' league, over any page.</summary>
public class UIPopupClans_Quest_League_Info : UILeagueGuide
{
    protected override LeagueTable Table => Leagues.Clans;
    protected override int? OwnTier => Services.clans.IsJoinClan() ? Services.clans_league.GetTier() : null;

    public override void Open() => Open(Services.clans_league.GetTier());

    public override void Open(int tier)
    {
        base.Open(tier);
        Widgets.SetText("txt_desc", Localization.Get(tier == Table.Top ? "1313 Top league" : "1316 The best move up."));
    }

    public void OnClose() => Close();
}

/// <summary>How often a clan stood on the podium of each tier.</summary>
public class UIPopupClans_Quest_League_Log : UIPopupBase
{
    const int Places = 3;

    public UIRepeater list = null!;

    static GameSparksClansLeague cl => GameSparksContents.Instance.clans_league;

    public void Open(string tag) => cl.LOAD_CLAN_QUEST_LEAGUE_LOG(tag, () => Build(tag));

    public void Build(string tag)
    {
        if (cl.logs.Find(known => known.tag == tag) is not { } past) return;
        list.Show(Leagues.Clans.Tiers.Reverse(), (row, tier) =>
            PaintItem(row.SetAtlasImage("img_icon", tier.resource), tier.id, past.log.Find(log => log.id == tier.id), past.current_tier));
        Begin();
    }

    static void PaintItem(UIWidgetHelper row, int tier, LOG? log, int current_tier)
    {
        row.SetText("txt_name", cl.GetTierName(tier)).SetActive("img_now", tier == current_tier);
        for (int rank = 1; rank <= Places; rank++)
            row.SetText($"txt_score_{rank}", Figures.Number(log?.counts.Find(place => place.rank == rank)?.count ?? 0));
    }

    public override void Esc() => OnClose();
    public void OnClose() => Close();
    public void Close() => End(true);
}
