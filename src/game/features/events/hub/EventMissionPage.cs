using Engine;
using R3;
using USER;
using ITEM = USER.Achievement.ITEM;

namespace TOWN;

/// <summary>A page with the missions of one event, and the prize for finishing most of them.</summary>
public abstract class EventMissionPage : UIPopupGameEvents.UIPageItem
{
    [Record]
    public class LIST
    {
        const int RewardSlots = 2, Taken = 100;

        public UIRepeater scroll = null!;

        List<SceneObject> list = [];
        List<(int Index, ITEM Item)> order = [];

        /// <summary>What can be collected comes first, then what has come furthest; what was collected last.</summary>
        public static float GetSortValue(ITEM item)
        {
            float part = MathF.Min(1, item.GetAmount());
            return item.reward ? Taken : part < 1 ? -part : -part - Taken;
        }

        public void Build(EventMissionPage page)
        {
            scroll.Rewind();
            order = [.. page.data_list.Index().Where(entry => !EventMissionGroups.IsFinal(entry.Item.id))
                .OrderBy(entry => GetSortValue(entry.Item)).ThenBy(entry => entry.Item.id)];
            Refresh(page);
        }

        /// <summary>The order stays, so that no row slips away from under the pointer.</summary>
        public void Refresh(EventMissionPage page) =>
            list = scroll.Show(order, entry => $"item_{entry.Index}", (row, entry) => FillData(page, row, entry.Item));

        static void FillData(EventMissionPage page, UIWidgetHelper row, ITEM item)
        {
            var data = item.GetData()!;
            var subject = data.subjects[0];
            row.SetActive("img_clear_ani", false).SetAtlasImage("img_item", subject.icon)
                .SetText("txt_title", page.TitleOf(subject)).SetText("txt_gauge", Figures.Progress(item.value, subject.count))
                .SetSlider("img_gauge_back", Math.Min(item.value, subject.count), subject.count)
                .SetActive("img_obtain", !item.reward && item.IsComplete())
                .SetActive("img_shortcuts", !item.reward && !item.IsComplete()).SetActive("img_clear", item.reward);
            var rewards = data.rewards.FindAll(reward => reward.id != 0);
            for (int slot = 0; slot < RewardSlots; slot++)
            {
                var reward = rewards.ElementAtOrDefault(slot);
                row.SetActive("wdg_reward_", slot, reward != null);
                if (reward == null) continue;
                row.SetAtlasImage("img_reward_", slot, AssetHelper.GetResource(reward.id)).SetText("txt_reward_", slot, Figures.Number(reward.count))
                    .SetActive("img_shard_bg_", slot, page.ShowsShards && reward.id.Is(KZMType.Shard));
            }
        }

        public void PlayClearEffect(string row) =>
            list.Find(one => one.Name == row)?.GetWidgetHelper().SetActive("img_clear_ani", true);
    }

    [Record]
    public class REWARD
    {
        /// <summary>What is shown before the prize is taken, and after.</summary>
        public SceneObject main = null!, clear = null!;
        public SceneObject btn_obtain = null!, clear_effect = null!;

        public void Build(EventMissionPage page)
        {
            clear_effect.Active = false;
            var prize = page.Prize;
            main.Active = prize is { reward: false };
            clear.Active = prize is { reward: true };
            if (prize is not { reward: false }) return;
            int goal = prize.GetData()!.subjects[0].count, finished = page.Finished;
            main.GetWidgetHelper().SetImageFill("img_fill", Math.Clamp(finished / (float)goal, 0, 1))
                .SetText("txt_count", Figures.Progress(finished, goal));
            btn_obtain.Active = finished >= goal;
        }
    }

    public int mission_group_id;
    public LIST list = new();
    public REWARD reward = new();
    /// <summary>Something that the layout shows until the event has been set up.</summary>
    public SceneObject? event_item;

    [Runtime] public List<ITEM> data_list = [];

    List<ITEM> Held => USER.User.me.achievement.data.FindAll(item => Achievement.GroupOf(item.id) == mission_group_id);
    /// <summary>The event has ended, or begun anew, since the page was opened: what it shows is no longer the player's.</summary>
    bool IsOutdated => !data_list.SequenceEqual(Held);

    protected ITEM? Prize => data_list.Find(item => EventMissionGroups.IsFinal(item.id));
    protected int Finished => data_list.Count(item => !EventMissionGroups.IsFinal(item.id) && item.reward);

    protected virtual bool ShowsShards => false;
    protected virtual string TitleOf(MissionData.SUBJECT subject) => subject.title;
    protected abstract void PaySubject(AchievementData mission, SceneObject from);
    protected abstract void LogPrize(int cash);

    // A clan may take the player in while he looks.
    protected override void Start() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.ACHIEVEMENT_NOTIFY).Where(_ => Running).Subscribe(_ => list.Refresh(this)).AddTo(this);

    public override void Open(SceneObject root)
    {
        base.Open(root);
        Init();
        list.Build(this);
        reward.Build(this);
    }

    /// <summary>The list is taken anew each time, since a week's event can have begun again.</summary>
    public override void Init()
    {
        Achievement.FollowCalendar();
        data_list = Held;
        remote_achievement = EventManager.Instace.GetRemoteAchievement(mission_group_id);
    }

    public override void RefreshTime()
    {
        base.RefreshTime();
        if (IsOutdated) RenewHub();
    }

    public void EventSetting()
    {
        if (event_item != null) event_item.Active = false;
    }

    public void OnClose() => base.Close();

    ITEM? ItemOf(SceneObject row) => data_list.ElementAtOrDefault(StringUtility.GetIndex(row.Name));

    static bool Refuses(bool taken, bool earned, string unearned)
    {
        string? why = taken ? "349 Already collected." : earned ? null : unearned;
        if (why != null) UIToast.Message(Localization.Get(why));
        return why != null;
    }

    public void OnSubjectReward(SceneObject row)
    {
        if (IsOutdated || ItemOf(row) is not { } item || Refuses(item.reward, item.IsComplete(), "898 Goal not reached yet.")) return;
        var mission = item.GetData()!;
        PaySubject(mission, row);
        Archive.Instance.AchievementReward(mission.id, true);
        Archive.Instance.AchievementNext(mission.id);
        list.Refresh(this);
        reward.Build(this);
        list.PlayClearEffect(row.Name);
        RefreshBadge();
    }

    public void OnClearReward()
    {
        if (IsOutdated || Prize is not { } prize) return;
        var data = prize.GetData()!;
        if (Refuses(prize.reward, Finished >= data.subjects[0].count, "899 Collect more goals first.")) return;
        var contents = data.rewards.Paid().SelectMany(MissionRewards.Unpack).ToList();
        int cash = contents.Where(one => MissionRewards.IsCash(one.id)).Sum(one => one.count);
        Archive.Instance.AchievementReward(data.id, true);
        UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(contents)
            .SetComplete(cash > 0 ? () => LogPrize(cash) : null).Open(false);
        reward.Build(this);
        reward.clear_effect.Active = true;
        RefreshBadge();
    }

    public void OnViewClearReward(SceneObject target)
    {
        if (Prize?.GetData()?.rewards.Paid().AsItems() is not { Count: > 0 } shown) return;
        UIWidgetToggleViewer.Instance.Open(target, default);
        UIWidgetToggleViewer.Instance.view_simple_reward(shown);
        RefreshBadge();
    }

    public void OnViewSubjectTootip(SceneObject row)
    {
        if (ItemOf(row)?.GetData()?.rewards is [var first, ..]) MissionRewards.ShowName(first.id, row);
    }

    public void OnShortcuts(SceneObject row)
    {
        if (ItemOf(row)?.GetData() is not { } mission) return;
        ClosePopup();
        Broker.Publish<MissionData.SUBJECT>(mission.subjects[0]);
    }
}

/// <summary>The missions of new, returning and celebrating players, of places that have just opened, and of the theme.</summary>
public class UIGameAchievementMission : EventMissionPage
{
    int _group = -1;

    protected override bool ShowsShards => true;

    public override void Init()
    {
        if (_group < 0) _group = mission_group_id;
        mission_group_id = _group is EventMissionGroups.ByReturnRank or EventMissionGroups.ByTheme
            ? EventMissionGroups.Resolve(_group) : _group;
        base.Init();
    }

    public override void Open(SceneObject root)
    {
        base.Open(root);
        SetEndTime();
    }

    public override void RefreshTime()
    {
        base.RefreshTime();
        SetEndTime();
    }

    public void SetEndTime()
    {
        string left = EventMissionGroups.TimeLeft(mission_group_id);
        if (event_end == null) return;
        event_end.Object.Active = left != "";
        event_end.SetByEndTimeString(false, left, Localization.Get("903 Ends in"));
    }

    /// <summary>Some titles have a place for the theme's name.</summary>
    protected override string TitleOf(MissionData.SUBJECT subject) =>
        subject.behaviour == GameEvent.BEHAVIOUR.EVENT_DECO_SCORE && EventManager.Instace.GetThemeAchievementEvent(1) is { } theme
            ? StringUtility.ComplexFormat(subject.title, EventManager.Instace.GetEventName(theme.id)) : subject.title;

    protected override void PaySubject(AchievementData mission, SceneObject from) =>
        MissionRewards.Pay(mission.rewards, from, paid => MissionRewards.Log(GetLogString(), paid, this));

    protected override void LogPrize(int cash) => MissionRewards.LogCash(GetLogString(), cash, this);

    public string GetLogString() => mission_group_id switch
    {
        EventMissionGroups.Anniversary => "3주년 미션 보상",
        EventMissionGroups.NewPlayer => "신규 미션 보상",
        >= EventMissionGroups.ReturnLow and <= EventMissionGroups.ReturnHigh => "복귀 미션 보상",
        _ when EventMissionGroups.IsOfTheme(mission_group_id) => "테마 미션 보상",
        _ => "",
    };
}

/// <summary>The missions of an event that the calendar opens for some days.</summary>
public class UIGameMissionEvent : EventMissionPage
{
    public override void Open(SceneObject root)
    {
        base.Open(root);
        RefreshActiveEventEnd();
        RefreshTime();
    }

    protected override void PaySubject(AchievementData mission, SceneObject from) => MissionRewards.Pay(mission.rewards, from);
    protected override void LogPrize(int cash) => MissionRewards.LogCash("OnClearReward", cash, this);
}

/// <summary>The missions of the newest theme under its banner, which shows the theme's buildings and how many of them are collected.</summary>
public class UIGameThemeMission : UIGameAchievementMission
{
    public override void Open(SceneObject root)
    {
        base.Open(root);
        if (EventManager.Instace.GetThemeAchievementEvent(1) is not { } theme) return;
        var collection = new Collection(theme.id, EventManager.Instace.GetEventName(theme.id), 0);
        var page = Object.GetWidgetHelper();
        page.SetAtlasImage("img_banner", $"banner_{theme.id}").SetText("txt_theme", collection.name)
            .SetSlider("slider_collection", collection.Have, collection.Total).SetText("txt_value", $"{collection.Have}/{collection.Total}");
        page.Get<UIRepeater>("grid_pieces").Show(collection.Items.DistinctBy(item => item.id), item => item.id,
            (piece, item) => UIAtlasManager.Instance.Set(piece.Object.Get<Sprite>(), AssetHelper.GetLastResource(item.id)));
    }

    public void OnViewPiece(SceneObject piece) => MissionRewards.ShowName(piece.Id(), piece);
}
