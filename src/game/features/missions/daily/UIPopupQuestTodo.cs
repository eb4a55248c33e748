using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The goals of a day or a week. Each pays by itself, and enough of them pay once more.</summary>
public abstract class UIPopupGoals : UIPopupGameEvents.UIItem
{
    [Record]
    public class LIST
    {
        const int RewardSlots = 2;

        public UIRepeater grid = null!;

        List<SceneObject> list = [];
        List<(int Index, MissionData.SUBJECT Item)> order = [];

        public SceneObject? FindItem(int index) => list.Find(row => row.Id() == index);
        public void PlayClearEffect(SceneObject row) => row.GetWidgetHelper().SetActive("img_clear_ani", true);

        public void Build(PeriodMission goals)
        {
            order = [.. (goals.GetData()?.subjects ?? []).Index()
                .OrderBy(goal => GetSortValue(goals, goal.Item, goal.Index)).ThenBy(goal => goal.Item.id)];
            Refresh(goals);
            grid.Rewind();
        }

        /// <summary>The order stays, so that no row slips away from under the pointer.</summary>
        public void Refresh(PeriodMission goals) =>
            list = grid.Show(order, goal => goal.Index, (row, goal) => FillData(row, goals, goal.Item, goal.Index));

        /// <summary>What can be collected comes first, then what has come furthest; what was collected last.</summary>
        static float GetSortValue(PeriodMission goals, MissionData.SUBJECT subject, int index) =>
            goals.IsComplete(index) ? 1 : -MathF.Min(1, goals.values.Get(index) / (float)subject.count);

        static void FillData(UIWidgetHelper row, PeriodMission goals, MissionData.SUBJECT subject, int index)
        {
            int value = Math.Min(goals.values.Get(index), subject.count);
            bool reached = value == subject.count, collected = goals.IsComplete(index);
            row.SetAtlasImage("img_item", subject.icon).SetText("txt_title", subject.title)
                .SetText("txt_gauge", Figures.Progress(value, subject.count))
                .SetSlider("img_gauge_back", value, subject.count)
                .SetActive("img_obtain", reached && !collected).SetActive("img_shortcuts", !reached)
                .SetActive("img_clear", collected).SetActive("img_clear_ani", false);
            for (int slot = 0; slot < RewardSlots; slot++)
            {
                row.SetActive("wdg_reward_", slot, slot < subject.reward.Count);
                if (subject.reward.Get(slot) is not { } reward) continue;
                row.SetAtlasImage("img_reward_", slot, AssetHelper.GetResource(reward.id))
                    .SetText("txt_reward_", slot, Figures.Number(reward.count));
            }
        }
    }

    [Record]
    public class REWARD
    {
        /// <summary>What is shown before the reward of the whole is taken, and after.</summary>
        public SceneObject main = null!, clear = null!;
        public SceneObject btn_obtain = null!, clear_effect = null!;

        public void Build(PeriodMission goals)
        {
            clear_effect.Active = false;
            if (goals.GetData() is not { } row) return;
            int collected = Enumerable.Range(0, row.subjects.Count).Count(goals.IsComplete);
            main.Active = !goals.reward;
            clear.Active = goals.reward;
            btn_obtain.Active = !goals.reward && goals.IsComplete();
            main.GetWidgetHelper().SetImageFill("img_fill", MathF.Min(1, collected / (float)row.complete))
                .SetText("txt_count", Figures.Progress(collected, row.complete));
        }
    }

    public LIST list = new();
    public REWARD reward = new();

    /// <summary>The day or week in which the page was opened. In the next there are new goals.</summary>
    long _opened;
    /// <summary>The one whose goals are shown.</summary>
    long _shown;

    protected abstract PeriodMission Goals { get; }
    /// <summary>When new ones take their place. What has not been collected by then is gone.</summary>
    protected abstract Deadline End { get; }
    protected abstract GameEvent.BEHAVIOUR Collected { get; }
    /// <summary>The names of the rewards in the logs.</summary>
    protected abstract string GoalLog { get; }
    protected abstract string WholeLog { get; }

    public override void Open(SceneObject root)
    {
        (_opened, _shown) = (Goals.Current, Goals.Period);
        base.Open(root);
        list.Build(Goals);
        reward.Build(Goals);
        foreach (var row in (SceneObject[])[reward.main, reward.clear]) row.GetWidgetHelper().SetCountdown("txt_end", End);
    }

    /// <summary>The next day or week may begin while the page is open.</summary>
    protected override void Update()
    {
        if (_shown != Goals.Period) Open(root);
    }

    public void OnClose() => Close();

    /// <summary>Tells the player why not.</summary>
    bool Refuses(bool taken, bool earned, string unearned)
    {
        string? why = _opened != Goals.Current ? "897 A new day has begun. Open..."
            : taken ? "349 Already collected."
            : earned ? null : unearned;
        if (why != null) UIToast.Message(Localization.Get(why));
        return why != null;
    }

    public void OnSubjectReward(SceneObject row)
    {
        int index = row.Id();
        if (Goals.GetData()?.subjects.Get(index) is not { } subject) return;
        if (Refuses(Goals.IsComplete(index), Goals.values.Get(index) >= subject.count, "898 Goal not reached yet.")) return;

        MissionRewards.Pay(subject.reward, row, paid => MissionRewards.Log(GoalLog, paid, this));
        Goals.SetReward(index);
        list.Refresh(Goals);
        reward.Build(Goals);
        list.PlayClearEffect(list.FindItem(index)!);
        Announce();
    }

    public void OnClearReward()
    {
        if (Goals.GetData() is not { } goals || Refuses(Goals.reward, Goals.IsComplete(), "899 Collect more goals first.")) return;
        var contents = goals.rewards.SelectMany(MissionRewards.Unpack).ToList();
        int cash = contents.Where(one => MissionRewards.IsCash(one.id)).Sum(one => one.count);
        UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(contents)
            .SetComplete(cash > 0 ? () => MissionRewards.LogCash(WholeLog, cash, this) : null).Open(false);
        Goals.Reward(true);
        reward.Build(Goals);
        reward.clear_effect.Active = true;
        Announce();
    }

    void Announce()
    {
        GameEvent.Publish(Collected, count: 1);
        GameEvent.Publish(DAILY_MISSION_NOTIFY, count: 1);
        root.Send("RefreshBedges");
    }

    public void OnShortcuts(SceneObject row)
    {
        if (Goals.GetData()?.subjects.Get(row.Id()) is not { } subject) return;
        root.Send("Close");
        if (subject.map == UIWidgetMission.AnyMap || subject.map == SceneTown.map_id)
            Broker.Publish<MissionData.SUBJECT>(subject);
        else UIWidgetMission.MoveFor(subject, subject.map);
    }

    public void OnViewClearReward(SceneObject target)
    {
        if (Goals.GetData() is not { } goals) return;
        UIWidgetToggleViewer.Instance.Open(target, default);
        UIWidgetToggleViewer.Instance.view_simple_reward(goals.rewards.AsItems());
        root.Send("RefreshBedges");
    }

    public void OnViewSubjectTootip(SceneObject target)
    {
        if (Goals.GetData()?.subjects.Get(target.Id())?.reward is [var first, ..])
            MissionRewards.ShowName(first.id, target);
    }
}

public class UIPopupQuestTodo : UIPopupGoals
{
    protected override PeriodMission Goals => User.me.daily_mission;
    protected override Deadline End => Deadline.EndOfDay;
    protected override GameEvent.BEHAVIOUR Collected => DAILY_MISSION_REWARD;
    protected override string GoalLog => "일일 목표 보상";
    protected override string WholeLog => "일일 목표 최종보상";
}

public class UIPopupWeeklyMission : UIPopupGoals
{
    protected override PeriodMission Goals => User.me.weekly_mission;
    protected override Deadline End => Deadline.ServerTicks(SyncTimeControl.Instance.date_time_now + SyncTimeControl.Calendar.LeftOfWeek, TimeSpan.FromDays(7));
    protected override GameEvent.BEHAVIOUR Collected => WEEKLY_MISSION_REWARD;
    protected override string GoalLog => "주간 목표 보상";
    protected override string WholeLog => "주간 목표 최종보상";
}
