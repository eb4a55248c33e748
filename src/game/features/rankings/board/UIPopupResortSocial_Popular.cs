using System.Collections;
using Engine;
using R3;
using static TOWN.BuildingWorkResortSocial;
using GAUGE = TOWN.TownGlobalSetting.POPULAR_RESORT_REWARD;

namespace TOWN;

/// <summary>The gauge of the week's stars. New ones fly into it; showing it pays last week's steps.</summary>
public class UIPopupResortSocial_Popular : UIPopupResortSocial.MENU
{
    const float SecondsToFill = 1.5f;

    public UIScoreNotice score_notice = null!;
    public UIRepeater steps = null!;
    public SceneObject gauge = null!, reward = null!;

    static GameSparksPopularResort Popular => Services.popular_resort;
    static GAUGE Row => GetLikeWeeklyReward();

    public override string? Badge =>
        Popular.reward_value > 0 || Services.promotion.IsFinished || Services.promotion.CanPost ? "N" : null;

    /// <summary>The answer to the opening has come, and another one since, which is not shown yet.</summary>
    bool _isLoaded, _hasNews;

    protected override void Awake() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.REFRESH_POPULAR_RESORT).Subscribe(_ => _hasNews = _isLoaded).AddTo(this);

    /// <summary>The week ends while the player looks. What flies or pays just then goes first.</summary>
    protected override void Update()
    {
        if (_hasNews && Esc()) ShowLoaded();
    }

    public override void Open()
    {
        base.Open();
        _isLoaded = _hasNews = false;
        ShowWeek();
        Popular.LOAD_POPULAR_RESORT(() =>
        {
            if (!Object.ActiveInTree) return;
            _isLoaded = true;
            ShowLoaded();
        });
    }

    void ShowLoaded()
    {
        _hasNews = false;
        ShowWeek();
        // They would cover what a lesson points at; they wait for the next visit.
        if (Chapter.Instance.isPlay) return;
        if (Popular.wait_value > 0) score_notice.Open(Popular.wait_value, ObtainWaitScore);
        else PayLastWeek();
    }

    public override void Close()
    {
        StopRoutines();
        score_notice.Close();
        base.Close();
    }

    public override bool Esc() => !score_notice.IsShown && !reward.Active;

    void ShowWeek()
    {
        reward.Active = false;
        Widgets.SetActive("wdg_week", true);
        ShowTimeLeft(Popular.finishTime, "903 Ends in");
        ShowGauge(Row, Math.Max(0, Popular.current_value - Popular.wait_value));
    }

    void ShowGauge(GAUGE row, int stars)
    {
        Widgets.SetSlider("slider_stars", Math.Min(1, stars / (float)row.max))
            .SetText("txt_stars", Figures.Progress(stars, row.max));
        steps.Show(row.rewards, (marker, step) =>
        {
            float fromMiddle = (step.value - .5f) * gauge.Get<Widget>()!.Width;
            marker.Object.Position = marker.Object.Position with { X = fromMiddle };
            marker.SetText("txt_star", Threshold(row, step)).SetActive("img_check", stars >= Threshold(row, step))
                .SetRewards("wdg_rewards", step.list.Select(item => new Item(item.id, item.count)));
        });
    }

    void ObtainWaitScore()
    {
        Popular.POPULAR_OBTAIN_SCORE();
        int shown = Popular.current_value - Popular.wait_value;
        score_notice.Fly(Popular.wait_value, gauge, stars => ShowGauge(Row, shown += stars), PayLastWeek);
        Popular.wait_value = 0;
    }

    /// <summary>The rewards are booked before they are shown, so that closing the window loses nothing.</summary>
    void PayLastWeek()
    {
        if (!CheckLikeWeeklyReward()) return;
        int stars = Popular.reward_score;
        var row = LastWeeksGauge;
        var rewards = Item.Merge([.. LastWeeksSteps().SelectMany(step => step.list)
            .Select(item => new Item(AssetHelper.SelectID(UserHelper.GetRank(), item.id), item.count))]);
        Popular.POPULAR_REMOVE_REWARD(() =>
        {
            var from = UIPosition.Instance.GetLocalPosition(gauge);
            foreach (var item in rewards) GameEvent.Obtain(item.id, item.count, from);
            BoardLog.Rewards(rewards, "홍보 솔로 보상", this);
            GameEvent.Publish(GameEvent.BEHAVIOUR.GET_WEEKLY_POPULAR_REWARD);
            if (Object.ActiveInTree) StartRoutine(_REWARD(row, stars, rewards));
        });
    }

    IEnumerator _REWARD(GAUGE row, int stars, List<Item> rewards)
    {
        Widgets.SetActive("wdg_week", false);
        reward.Active = true;
        var view = reward.GetWidgetHelper().SetRewards("wdg_rewards", []).SetActive("btn_next", false);
        yield return UI.Progress.Over(SecondsToFill, share => ShowGauge(row, (int)(share * stars)));
        ShowGauge(row, stars);
        view.SetRewards("wdg_rewards", rewards).SetActive("btn_next", true);
    }

    public void OnRewardNext() => ShowWeek();
}

/// <summary>Tells of new stars, and lets them fly to where they count (the template ScoreNotice).</summary>
public class UIScoreNotice : Component
{
    const int MostPieces = 20;
    const float Speed = 640, Pause = .06f;

    public SceneObject main = null!, piece = null!;

    readonly List<SceneObject> use_earn = [];
    Action? collect;

    /// <summary>It covers the page until the last star has landed.</summary>
    public bool IsShown => Object.Active;

    public void Open(int stars, Action onCollect)
    {
        collect = onCollect;
        Object.Active = main.Active = true;
        main.GetWidgetHelper().SetText("txt_score", Figures.Gain(stars));
    }

    public void OnCollect()
    {
        main.Active = false;
        collect!();
    }

    public void Close()
    {
        StopRoutines();
        foreach (var star in use_earn) star.Destroy();
        use_earn.Clear();
        Object.Active = false;
    }

    /// <param name="landed">Hears how many stars each piece carries.</param>
    public void Fly(int stars, SceneObject target, Action<int>? landed = null, Action? done = null) =>
        StartRoutine(Flight(stars, target, landed, done));

    IEnumerator Flight(int stars, SceneObject target, Action<int>? landed, Action? done)
    {
        int each = (stars + MostPieces - 1) / MostPieces;
        for (int sent = 0; sent < stars; sent += each)
        {
            int carried = Math.Min(each, stars - sent);
            var star = piece.Copy(Object);
            star.Active = true;
            use_earn.Add(star);
            star.MoveLocalAtSpeed(Object.ToLocal(target.WorldPosition), Speed).OnFinished(() =>
            {
                use_earn.Remove(star);
                star.Destroy();
                landed?.Invoke(carried);
            });
            yield return Pause;
        }
        while (use_earn.Count > 0) yield return null;
        Close();
        done?.Invoke();
    }
}
