using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The clan's goal of the week. When one has ended with a reward, its score rises before the player's eyes, and the steps
/// that it has reached open.
/// </summary>
public class UIPopupClans_Quest_Purpose : UIPopupClans_Quest.PANEL
{
    const int RunningGoal = 1, Retry = 30;
    const float Seconds = 5;

    public UIGoalBoard locale = null!;
    public SceneObject wait = null!, lock_object = null!;

    [Runtime] public bool IsRewardPlay;
    /// <summary>Epoch seconds before which the goal is not asked for again.</summary>
    [Runtime] public long refresh_time;

    public override void Open()
    {
        base.Open();
        lock_object.Active = false;
        if (Clans.purpose is null or { IsNeedReload: true }) Clans.LOAD_CLAN_PURPOSE(ShowLoaded);
        if (Clans.purpose is { IsNeedReload: false }) OpenSetting();
    }

    public override bool Esc() => !IsRewardPlay && Clans.IsWait();

    public override void Build()
    {
        bool runs = Clans.purpose is { IsPlay: true };
        locale.Object.Active = runs;
        wait.Active = !runs;
        if (runs) locale.Show(RunningGoal, Clans.purpose!.score, isOver: false);
        else wait.GetWidgetHelper().SetCountdown("txt_next_goal", Deadline.EpochMilliseconds(Clans.purpose?.time ?? 0, null));
    }

    public void OpenSetting()
    {
        if (IsRewardPlay) return;
        if (Clans.purpose?.reward is { } reward) ClaimReward(reward);
        else Build();
        Root.bottom.PurposeRefresh();
    }

    void ClaimReward(GameSparksClans.PURPOSE.REWARD reward)
    {
        var items = GetReward(reward);
        IsRewardPlay = true;
        lock_object.Active = true;
        Clans.REMOVE_PURPOSE_REWARD(items, () =>
        {
            foreach (var item in items) GameEvent.Obtain(item.id, item.count);
            LogRewards(items);
            PlayReward(reward, items);
        }, () =>
        {
            EndPlay();
            Build();
        });
    }

    /// <summary>One item for each step reached. Boxes are opened here.</summary>
    static List<Item> GetReward(GameSparksClans.PURPOSE.REWARD reward)
    {
        int steps = GameSparksClans.GoalOf(reward.league_id) is { } goal ? GameSparksClans.StepsReached(goal, reward.score) : 0;
        return Item.Merge([.. UIGoalBoard.Rewards().Take(steps).SelectMany(item =>
            item.id.IsIDType(KZMType.Gacha) ? GachaHelper.MakeList(item.id, item.count) : [item])]);
    }

    void LogRewards(List<Item> items)
    {
        int cash = items.Where(item => item.id.IsCurrency(KZMType.BlueStone)).Sum(item => item.count);
        if (cash > 0) Cash.Gain(cash, "클랜 목표 보상", this).Send(immediate: true);
        LogEventHelper.Rewards(items, this).Send(immediate: false);
    }

    void PlayReward(GameSparksClans.PURPOSE.REWARD reward, List<Item> items)
    {
        var town = SceneTown.done ? SceneTown.Instance : null;
        locale.Object.Active = true;
        wait.Active = false;
        Tweens.Number(0, reward.score, Seconds, score => locale.Show(reward.league_id, (int)score, isOver: true)).OnFinished(() =>
        {
            // The counters of a town that has been loaded since the booking show it already.
            UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(items)
                .SetGameEventPublish(SceneTown.done && SceneTown.Instance == town).SetComplete(() =>
                {
                    EndPlay();
                    if (IsOpen) Build();
                }).Open(true);
        });
        // What has been paid is gone also if the player never sees the end of the show.
        Clans.purpose?.reward = null;
        GameEvent.Publish(GameEvent.BEHAVIOUR.CLUB_PURPOSE_REWARD_REMOVE, count: 1);
    }

    void EndPlay() => (IsRewardPlay, lock_object.Active) = (false, false);

    protected override void Update()
    {
        if (IsRewardPlay || !Clans.IsWait()) return;
        long now = SyncTimeControl.Instance.EpochSeconds;
        if (!(Clans.purpose is { IsNeedReload: true } ? now >= refresh_time : Clans.IsJoinClan() && others.IsDue)) return;
        refresh_time = now + Retry;
        others.Note();
        Clans.RENEW_CLAN_PURPOSE(ShowLoaded);
    }

    /// <summary>The player may have left before the answer. A reward then waits for him.</summary>
    void ShowLoaded()
    {
        if (IsOpen) OpenSetting();
    }

    public void OnViewRewardDetail(SceneObject reward) => UIWidgetToolTip.Instance.Begin()
        .AddTitleOnCenter(AssetHelper.GetName(StringUtility.GetID(reward.Name))).End().Show(reward, new(0, 50, 0));
}

/// <summary>The way to a goal: chests stand where its steps are, and the clan's mark where its score is.</summary>
public class UIGoalBoard : Component
{
    // The way of the picture goal_beach: how long it is, how far it bends, and how high its middle and the foot of a chest lie.
    const float Width = 800, Bends = 3, BendHeight = 22, Level = -46, ChestFoot = 72;

    public SceneObject current = null!, stops = null!;
    public Sprite gauge = null!;
    public Label gauge_label = null!;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    /// <summary>What the steps give at the player's level.</summary>
    public static List<Item> Rewards() =>
        GameDatabase.Instance.club_purpose_rewards.FindLast(row => row.rank <= UserHelper.GetRank())?.rewards ?? [];

    /// <param name="isOver">The goal has ended and pays. While it runs, its reached steps shine.</param>
    public void Show(int league_id, int score, bool isOver)
    {
        if (GameSparksClans.GoalOf(league_id) is not { } goal) return;
        float part = Math.Min(1, score / (float)goal.max);
        Object.GetWidgetHelper().SetClanMark("wdg_mark", Clans.clan_info.icon)
            .SetText("txt_title", Localization.Get(isOver ? "quest.goal_over" : "quest.goal_title"));
        gauge.Amount = .5f + PlaceOn(part).X / gauge.Size.X;
        gauge_label.Text = Figures.Progress(score, goal.max);
        current.Position = PlaceOn(part);
        stops.Get<UIRepeater>()!.Show(goal.step_values.Zip(Rewards()), (stop, step) =>
        {
            var (value, item) = step;
            bool isReached = value * goal.max <= score;
            stop.Object.Name = $"{item.id}";
            stop.Object.Position = PlaceOn(value) + Vector3.UnitY * ChestFoot;
            stop.SetAtlasImage("img_icon", AssetHelper.GetResource(item.id)).SetText("txt_count", Figures.Count(item.count))
                .SetAtlasImage("img_chest", isReached ? "goal_chest_open" : "goal_chest")
                .SetActive("img_complete", isReached).SetText("txt_score", Figures.Number((long)(value * goal.max)))
                .SetActive("img_flag", !isOver && isReached);
        });
    }

    static Vector3 PlaceOn(float part) => new((part - .5f) * Width, Level + BendHeight * MathF.Sin(part * Bends * MathF.PI), 0);
}
