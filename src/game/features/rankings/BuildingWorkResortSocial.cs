using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using GAUGE = TOWN.TownGlobalSetting.POPULAR_RESORT_REWARD;

namespace TOWN;

/// <summary>The score board. The cup of its owner's league stands beside it.</summary>
public class BuildingWorkResortSocial : BuildingWorkFeature
{
    const int BadgeLevel = 10, PostReminder = 14;

    Model? model;

    static GameSparksContents Services => GameSparksContents.Instance;

    static GAUGE GaugeOf(int tier) => TownGlobalSetting.Instance.popular_resort_reward.Last(row => row.id <= tier);

    public static GAUGE GetLikeWeeklyReward() => GaugeOf(Services.promotion_league.GetTier());

    /// <summary>A player who has moved up since keeps the steps that he had reached.</summary>
    public static GAUGE LastWeeksGauge => GaugeOf(Services.popular_resort.reward_tier);

    public static int Threshold(GAUGE row, GAUGE.REWARD step) => (int)MathF.Floor(step.value * row.max);

    /// <summary>The steps of the gauge that last week's stars reach and that have not been paid.</summary>
    public static IEnumerable<GAUGE.REWARD> LastWeeksSteps()
    {
        var popular = Services.popular_resort;
        var row = LastWeeksGauge;
        return row.rewards.Where(step => Threshold(row, step) > popular.paid_score && Threshold(row, step) <= popular.reward_score);
    }

    /// <summary>Whether there are any; the service is told how many.</summary>
    public static bool CheckLikeWeeklyReward()
    {
        Services.popular_resort.reward_value = LastWeeksSteps().Count();
        return Services.popular_resort.reward_value > 0;
    }

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        if (!SceneTown.owner) return;
        GameEvent.Receive(GET_LIKE_RANKING_REWARD, GET_WEEKLY_POPULAR_REWARD, REFRESH_POPULAR_RESORT,
            REFRESH_PROMOTION_LEAGUE, REFRESH_MONTH_RESORT, PROMOTION_NOTICE_CHECK, RANK_UP)
            .Subscribe(_ => CheckBadge()).AddTo(this);
        GameEvent.onLoadComplete.Subscribe(_ => CheckBadge()).AddTo(this);
        GameEvent.Receive(UPDATE_RESORT_SOCIAL_MODEL).Subscribe(_ =>
        {
            UpdateModel();
            if (Services.promotion_league.rank_change?.state == GameSparksPromotionLeague.RANK_CHANGE_STATE.UP)
                UpdateEffect();
        }).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        UpdateModel();
    }

    public override void Visit() => Load();

    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_resort_social");

    public void UpdateModel()
    {
        if (model != null) model.Object.Destroy();
        int tier = SceneTown.owner ? Services.promotion_league.GetTier() : GameSparksVisit.score_board_tier;
        model = Model.Make($"score_board_{Leagues.Towns.Of(tier).id}", Object);
        model.Object.Layer = Object.Layer;
    }

    void UpdateEffect()
    {
        const float Seconds = 4;
        Particles.Make("confetti", mark).Object.Destroy(delay: Seconds);
    }

    static string? Badge()
    {
        var promotion = Services.promotion;
        bool hasPrize = Services.promotion_league.reward != null || Services.month_resort.reward != null;
        if (hasPrize || CheckLikeWeeklyReward()) return "score_board_reward";
        if (promotion.IsFinished) return "score_board_finished";
        if (promotion.CanPost && promotion.AvailableFree) return "score_board_free";
        return promotion.IsNewListDue || promotion.HasTownsToScore ? "score_board_posts" : null;
    }

    public void CheckBadge()
    {
        SceneTownWidget.Instance.Remove(Object);
        if (SceneTown.owner && UserHelper.GetRank() >= BadgeLevel && Badge() is { } bubble)
            SceneTownWidget.Instance.Add(bubble, Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }

    public override void SetNotification()
    {
        if (!HasCompletedWork()) Remind();
    }

    public override void SetNotification(IData record) => Remind();

    static void Remind()
    {
        var promotion = Services.promotion;
        if (promotion.AvailablePromotion) return;
        int seconds = (int)(promotion.refresh_time - SyncTimeControl.Instance.EpochSeconds);
        Remind(PostReminder, SyncTimeControl.Instance.AddSecond(seconds));
    }
}
