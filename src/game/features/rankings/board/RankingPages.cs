using System.Collections;
using Engine;
using R3;
using static GameSparksPromotionLeague;
using GRADE = StarChallengeData.GRADE;

namespace TOWN;

/// <summary>A ranking that ends with a reward (the template PrizeRanking). A waiting one hides the list.</summary>
public abstract class UIPrizeRanking : UITabPage
{
    /// <summary>Of the text that says how often the ranking is renewed.</summary>
    const int HoursBetweenUpdates = 3;

    public UIBandedRanking list = null!;
    public UIPodium reward = null!;
    public SceneObject me = null!, frame_reward = null!;

    /// <summary>What the claim will give, with the boxes among it drawn.</summary>
    List<Item> reserved = [];
    GRADE? _ownBand;

    /// <summary>Stands beside the heading.</summary>
    protected virtual string Remark => Figures.UpdatedEvery(HoursBetweenUpdates);
    protected abstract PeriodResult? Prize { get; }
    protected abstract long FinishTime { get; }
    /// <summary>Tells that the service has loaded the ranking, as it does by itself when a period is over.</summary>
    protected abstract GameEvent.BEHAVIOUR Loaded { get; }
    public override string? Badge => Prize == null ? null : "N";

    protected abstract void Load(Action answered, Action failed);
    protected abstract StarChallengeData TableOf(PeriodResult result);
    protected abstract GRADE? BandOf(StarChallengeData table, int rank);
    protected abstract void ShowRanking();
    protected abstract void Claim(List<Item> rewards);

    protected override void Awake() => GameEvent.Receive(Loaded).Where(_ => IsRankingShown || HasFailed).Subscribe(_ =>
    {
        if (Prize == null && !HasFailed) ShowRanking();
        else Reload();
    }).AddTo(this);

    public override void Open()
    {
        base.Open();
        list.onBand = band => ShowContents(Leagues.Text(band.title), Item.Merge(band.rewards));
        Widgets.SetText("txt_updates", Remark);
        Reload();
    }

    protected virtual void HideViews()
    {
        StopRoutines();
        HideRanking();
        Widgets.SetActive("txt_offline", false);
        reward.Object.Active = frame_reward.Active = false;
    }

    protected void Reload()
    {
        HideViews();
        Load(() =>
        {
            if (!Object.ActiveInTree) return;
            if (Prize is { } prize) StartRoutine(_REWARD(prize));
            else ShowRanking();
        }, () => Widgets.SetActive("txt_offline", true));
    }

    /// <summary>The ranking is before the player's eyes, and no reward or news.</summary>
    bool IsRankingShown => Object.ActiveInTree && Widgets.GetObject("wdg_ranking")!.Active;

    /// <summary>Nothing is before them, for want of an answer.</summary>
    protected bool HasFailed => Object.ActiveInTree && Widgets.GetObject("txt_offline")!.Active;

    protected void HideRanking() => Widgets.SetActive("wdg_ranking", false);

    protected void ShowList(IReadOnlyList<RankedPlace> towns, RankedPlace? own, StarChallengeData table)
    {
        bool isRenewed = IsRankingShown;
        Widgets.SetActive("wdg_ranking", true);
        ShowTimeLeft(FinishTime, "903 Ends in");
        list.Show(towns, table.grades, isRenewed);
        me.Active = own != null;
        if (own == null) return;
        // A period without a star pays nothing, whatever the place.
        _ownBand = own.score > 0 ? BandOf(table, own.rank) : null;
        list.Paint(me.GetWidgetHelper(), own).SetRewards("wdg_rewards", Item.Merge(_ownBand?.rewards ?? []));
    }

    IEnumerator _REWARD(PeriodResult prize)
    {
        var table = TableOf(prize);
        reserved = (BandOf(table, prize.mine.rank)?.rewards ?? [])
            .ConvertAll(item => new Item(AssetHelper.SelectID(UserHelper.GetRankMax(), item.id), item.count));
        reward.Object.Active = true;
        reward.Show(prize, table);
        var view = reward.Object.GetWidgetHelper().SetRewards("wdg_rewards", reserved).SetActive("btn_reward", false);
        yield return reward.Reveal();
        view.SetActive("btn_reward", true);
    }

    public void OnReward()
    {
        if (Prize == null) return;
        if (SyncTimeControl.Instance.EpochSeconds >= FinishTime) Reload();
        else Claim(Item.Merge(reserved));
    }

    protected void Grant(List<Item> rewards)
    {
        var from = UIPosition.Instance.GetLocalPosition(Object);
        foreach (var item in rewards) GameEvent.Obtain(item.id, item.count, from);
    }

    void ShowContents(string title, List<Item> items)
    {
        frame_reward.Active = true;
        frame_reward.GetWidgetHelper().SetText("txt_title", title).Get<UIRepeater>("wdg_contents")!.Show(items,
            (cell, item) => cell.SetItem("wdg_item", item).SetText("txt_name", AssetHelper.GetName(item.id)));
    }

    public void OnRewardNoticeOpen() => ShowContents(Localization.Get("board.your_reward"), reserved);
    public void OnRewardViewClose() => frame_reward.Active = false;

    public void OnRewardViewMine()
    {
        if (_ownBand != null) list.onBand!(_ownBand);
    }

    public override bool Esc()
    {
        if (!frame_reward.Active) return !reward.Object.Active;
        OnRewardViewClose();
        return false;
    }
}

/// <summary>The logs of what the score board pays.</summary>
static class BoardLog
{
    /// <summary>For rewards that have been booked.</summary>
    public static void Rewards(List<Item> rewards, string sourceOfCash, object giver)
    {
        if (rewards.Find(item => item.id.IsCurrency(KZMType.BlueStone)) is { } cash)
            Cash.Gain(cash.count, sourceOfCash, giver).Send(immediate: true);
        LogEventHelper.Rewards(rewards, giver).AddTimeStamp().Send(immediate: false);
    }
}

/// <summary>The group of a league. After the reward it shows to which tier the group's own member has moved.</summary>
public abstract class UILeagueRanking : UIPrizeRanking
{
    public SceneObject rank_change = null!;

    protected abstract LeagueTable Table { get; }
    protected abstract TierChange? Change { get; }

    protected override StarChallengeData TableOf(PeriodResult result) => Table.Of(result.tier);
    protected override GRADE BandOf(StarChallengeData table, int rank) =>
        Leagues.GradeOf(table, rank) ?? table.grades[^1];

    protected override void HideViews()
    {
        base.HideViews();
        rank_change.Active = false;
    }

    /// <summary>The reward has been taken.</summary>
    protected void GoOn()
    {
        HideViews();
        if (Change is { } change) StartRoutine(_CHANGE_RANK(change));
        else OnRankChangeNext();
    }

    IEnumerator _CHANGE_RANK(TierChange change)
    {
        var tier = Table.Of(change.tier);
        bool up = change.Direction > 0, down = change.Direction < 0;
        rank_change.Active = true;
        var view = rank_change.GetWidgetHelper().SetAtlasImage("img_icon", tier.resource).SetActive("btn_next", false)
            .SetText("txt_tier", Leagues.Text(tier.challenge_title))
            .SetText("txt_desc", Localization.Get(up ? "805 You moved up!" : down ? "807 You moved down." : "806 You stay in this league."))
            .SetActive("img_up", up).SetActive("img_down", down).SetActive("wdg_light", up);
        yield return 1f;
        view.SetActive("btn_next", true);
    }

    public abstract void OnRankChangeNext();
}

/// <summary>The player's group of this week.</summary>
public class UIPopupResortSocial_PromotionLeague : UILeagueRanking
{
    static GameSparksPromotionLeague League => Services.promotion_league;

    protected override LeagueTable Table => Leagues.Towns;
    protected override TierChange? Change => League.rank_change;
    protected override PeriodResult? Prize => League.reward;
    protected override long FinishTime => League.finishTime;
    protected override GameEvent.BEHAVIOUR Loaded => GameEvent.BEHAVIOUR.REFRESH_PROMOTION_LEAGUE;

    protected override void Load(Action answered, Action failed) => League.LOAD_PROMOTION_LEAGUE(answered, failed);

    protected override void ShowRanking()
    {
        var tier = Table.Of(League.GetTier());
        Widgets.SetActive("txt_not_start", League.league_state == LEAGUE_STATE.WAIT_START)
            .SetActive("txt_cant_start", League.league_state == LEAGUE_STATE.WAIT_EXIT)
            .SetText("txt_heading", Leagues.Text(tier.challenge_title));
        if (League.league_state != LEAGUE_STATE.PROCEEDING)
        {
            HideRanking();
            return;
        }
        list.markMove = (row, town) =>
            UIBandedRanking.ShowMove(row, Table, tier.id, LeagueRules.MoveOf(town.rank, League.members.Count));
        ShowList(League.members, League.members.Find(town => town.IsMine), tier);
    }

    protected override void Claim(List<Item> rewards) => League.REMOVE_REWARD(() =>
    {
        Grant(rewards);
        BoardLog.Rewards(rewards, "주간 휴양지 리그 보상", this);
        League.reward = null;
        League.Expire();
        GameEvent.Publish(GameEvent.BEHAVIOUR.GET_LIKE_RANKING_REWARD, count: 1);
        GoOn();
    });

    /// <summary>The window closes, so that the player sees the new cup at the board.</summary>
    public override void OnRankChangeNext()
    {
        EndWeek();
        Object.GetInParents<UIPopupResortSocial>()!.OnClose();
    }

    /// <summary>The back key and the other tabs lead away from the news, too.</summary>
    public override void Close()
    {
        if (rank_change.Active) EndWeek();
        base.Close();
    }

    void EndWeek()
    {
        rank_change.Active = false;
        GameEvent.Publish(GameEvent.BEHAVIOUR.UPDATE_RESORT_SOCIAL_MODEL, count: 1);
        League.rank_change = null;
        // Another week's reward may be waiting behind this one.
        League.LOAD_PROMOTION_LEAGUE();
    }
}

/// <summary>The best hundred of this month.</summary>
public class UIPopupResortSocial_MonthResort : UIPrizeRanking
{
    const int Listed = 100, FewestListed = 11;

    public UIScoreNotice score_notice = null!;

    static GameSparksMonthResort Month => Services.month_resort;

    protected override PeriodResult? Prize => Month.reward;
    protected override long FinishTime => Month.finishTime;
    protected override GameEvent.BEHAVIOUR Loaded => GameEvent.BEHAVIOUR.REFRESH_MONTH_RESORT;

    protected override void Load(Action answered, Action failed) => Month.LOAD_MONTH_RESORT(load_table: 0, answered, failed);
    protected override StarChallengeData TableOf(PeriodResult result) => Leagues.Monthly;
    protected override GRADE? BandOf(StarChallengeData table, int rank) => Leagues.GradeOf(table, rank);

    protected override void ShowRanking()
    {
        List<RankedTown> towns = [.. Month.members];
        if (Month.me is { rank: <= Listed } own && towns.Count < Listed) towns.Add(own);
        if (towns.Count < FewestListed) towns.Clear();
        Widgets.SetText("txt_heading", Leagues.Text(Leagues.Monthly.challenge_title));
        ShowList([.. towns.OrderBy(town => town.rank).ThenByDescending(town => town.level)], Month.me, Leagues.Monthly);
        if (Month.score_notice_value > 0) score_notice.Open(Month.score_notice_value, OnScoreEarn);
    }

    void OnScoreEarn()
    {
        score_notice.Fly(Month.score_notice_value, me);
        Month.score_notice_value = 0;
        Month.LIKE_RANKING_CLEAR_VIEW_SCORE();
    }

    protected override void Claim(List<Item> rewards) => Month.LIKE_RANKING_REMOVE_REWARD(() =>
    {
        Grant(rewards);
        Month.reward = null;
        Reload();
        GameEvent.Publish(GameEvent.BEHAVIOUR.GET_LIKE_RANKING_REWARD, count: 1);
    });

    public override bool Esc() => !score_notice.IsShown && base.Esc();
}

/// <summary>Last week's best. They are loaded once a day.</summary>
public class UIPopupResortSocial_PromotionLeagueResult : UIPopupResortSocial.MENU
{
    public UIBandedRanking ranker = null!;

    long _loadedDay;

    static long Today => SyncTimeControl.Calendar.EpochSeconds / (long)TimeSpan.FromDays(1).TotalSeconds;

    public override void Open()
    {
        base.Open();
        var result = Services.promotion_league_result;
        if (_loadedDay != Today) result.LOAD_LEAGUE_RESULT(() =>
        {
            ranker.Show(result.ranker);
            _loadedDay = Today;
        }, ranker.Fail);
    }
}

/// <summary>The best of the past months, one month at a time.</summary>
public class UIPopupResortSocial_HallOfFame : UIPopupResortSocial.MENU
{
    public UIRepeater month = null!;
    public UIBandedRanking list = null!;

    static GameSparksHallOfFame Hall => Services.hall_of_fame;

    public override void Open()
    {
        base.Open();
        Hall.LOAD_HALL_OF_FAME_INDEX(() => Hall.LOAD_HALL_OF_FAME_LIST(Hall.id, Build, list.Fail), list.Fail);
    }

    void Build()
    {
        list.Show(Hall.member, Leagues.Monthly.grades);
        month.Show(Hall.months, (tab, past) =>
        {
            tab.Object.Name = past.id;
            tab.SetText("txt_month", Localization.Get($"month.{past.title}"))
                .SetActive("wdg_active", past.id == Hall.id);
        });
    }

    public void OnSelectMonth(SceneObject tab)
    {
        if (tab.Name != Hall.id) Hall.LOAD_HALL_OF_FAME_LIST(tab.Name, Build, list.Fail);
    }
}

/// <summary>The towns that everybody is visiting this week.</summary>
public class UIPopupResortSocial_TrendingUp : UIPopupResortSocial.MENU
{
    public UITrendingTowns list = null!;

    public override void Open()
    {
        base.Open();
        list.Load(() => ShowTimeLeft(Services.trending_up.Time, "904 Renews in", OpenAgain));
    }

    public override void UpdateProfile() => list.Setting();
}

/// <summary>The cards of the trending towns (the template TrendingTowns).</summary>
public class UITrendingTowns : Component
{
    public UIRepeater cells = null!;

    static GameSparksContents Services => GameSparksContents.Instance;
    static List<GameSparksTrendingUp.DATA> Towns => Services.trending_up.list;

    public void Load(Action? shown = null) => Services.trending_up.LOAD_TRENDING_UP(() =>
    {
        SayWhyEmpty("board.nobody");
        Setting();
        shown?.Invoke();
    }, () => SayWhyEmpty(SocialService.Unreachable).SetActive("txt_empty", Towns.Count == 0));

    UIWidgetHelper SayWhyEmpty(string key) => Object.GetWidgetHelper().SetTextKey("txt_empty", key);

    public void Setting()
    {
        Object.GetWidgetHelper().SetActive("txt_empty", Towns.Count == 0);
        cells.Show(Towns, (cell, town) => cell.SetPhoto("tex_photo", town.info).SetText("txt_name", town.info.name)
            .SetText("txt_level", town.info.rank).SetTownRank("wdg_town_rank", town.info.town_rank)
            .SetAtlasImage("img_town_map", $"icon_map{town.map}").SetText("txt_value", $"{town.score:N0}")
            .SetActive("img_check", town.IsAlreadyGiveValue));
    }

    public void OnVisitForTrending(SceneObject button)
    {
        var town = Towns[cells.Object.Children.ToList().IndexOf(button.Parent!)];
        Services.visit.VISIT_TOWN5(town.info.player_id, town.map, state: GameSparksVisit.STATE.TRENDING_UP);
    }
}
