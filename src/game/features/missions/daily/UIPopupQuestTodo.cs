using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The page of the day's goals. Each pays by itself, and enough of them pay once more.</summary>
public class UIPopupQuestTodo : UIPopupGameEvents.UIItem
{
    [Record]
    public class LIST
    {
        const int RewardSlots = 2;

        public UIRepeater grid = null!;

        List<SceneObject> list = [];

        public SceneObject? FindItem(int index) => list.Find(row => row.Id() == index);
        public void PlayClearEffect(SceneObject row) => row.GetWidgetHelper().SetActive("img_clear_ani", true);

        public void Build()
        {
            var goals = (Goals.GetData()?.subjects ?? []).Index()
                .OrderBy(goal => GetSortValue(goal.Item, goal.Index)).ThenBy(goal => goal.Item.id);
            list = grid.Show(goals, goal => goal.Index, (row, goal) => FillData(row, goal.Item, goal.Index));
            grid.Rewind();
        }

        /// <summary>What can be collected comes first, then what has come furthest; what was collected last.</summary>
        public float GetSortValue(MissionData.SUBJECT subject, int index) =>
            Goals.IsComplete(index) ? 1 : -MathF.Min(1, Goals.values.Get(index) / (float)subject.count);

        static void FillData(UIWidgetHelper row, MissionData.SUBJECT subject, int index)
        {
            int value = Math.Min(Goals.values.Get(index), subject.count);
            bool reached = value == subject.count, collected = Goals.IsComplete(index);
            row.SetAtlasImage("img_item", subject.icon).SetText("txt_title", subject.title)
                .SetText("txt_gauge", $"{value:N0}/{subject.count:N0}")
                .SetSlider("img_gauge_back", value, subject.count)
                .SetActive("img_obtain", reached && !collected).SetActive("img_shortcuts", !reached)
                .SetActive("img_clear", collected).SetActive("img_clear_ani", false);
            for (int slot = 0; slot < RewardSlots; slot++)
            {
                row.SetActive("wdg_reward_", slot, slot < subject.reward.Count);
                if (subject.reward.Get(slot) is not { } reward) continue;
                row.SetAtlasImage("img_reward_", slot, AssetHelper.GetResource(reward.id))
                    .SetText("txt_reward_", slot, reward.count);
            }
        }
    }

    [Record]
    public class REWARD
    {
        /// <summary>What is shown before the day's reward is taken, and after.</summary>
        public SceneObject main = null!, clear = null!;
        public SceneObject btn_obtain = null!, clear_effect = null!;

        public void Build()
        {
            clear_effect.Active = false;
            if (Goals.GetData() is not { } row) return;
            int collected = Enumerable.Range(0, row.subjects.Count).Count(Goals.IsComplete);
            main.Active = !Goals.reward;
            clear.Active = Goals.reward;
            btn_obtain.Active = !Goals.reward && Goals.IsComplete();
            main.GetWidgetHelper().SetImageFill("img_fill", MathF.Min(1, collected / (float)row.complete))
                .SetText("txt_count", $"{Math.Min(collected, row.complete)} / {row.complete}");
        }
    }

    public LIST list = new();
    public REWARD reward = new();

    /// <summary>When the page was opened, in epoch seconds.</summary>
    long time;

    static DailyMission Goals => User.me.daily_mission;

    public override void Open(SceneObject root)
    {
        base.Open(root);
        time = SyncTimeControl.Instance.EpochSeconds;
        Build();
    }

    public override void Close() => time = 0;
    public void OnClose() => Close();

    void Build()
    {
        list.Build();
        reward.Build();
    }

    /// <summary>Tells the player why not.</summary>
    bool Refuses(bool taken, bool earned, string unearned)
    {
        string? why = GameSparksContents.Instance.utility.IsDifferentDay(time) ? "897 A new day has begun. Open..."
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

        var boxes = subject.reward.FindAll(one => one.id.Is(KZMType.Gacha));
        MissionRewards.Pay([.. subject.reward.Except(boxes)], row, paid => MissionRewards.Log("일일 목표 보상", paid, this));
        if (boxes.SelectMany(MissionRewards.Unpack).ToList() is { Count: > 0 } contents)
            UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(contents).SetSave(false).Open(false);
        Goals.SetReward(index);
        Build();
        list.PlayClearEffect(list.FindItem(index)!);
        Announce();
    }

    public void OnClearReward()
    {
        if (Goals.GetData() is not { } day || Refuses(Goals.reward, Goals.IsComplete(), "899 Collect more goals first.")) return;
        int cash = day.rewards.Where(one => MissionRewards.IsCash(one.id)).Sum(one => one.count);
        UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(day.rewards.AsItems())
            .SetComplete(cash > 0 ? () => MissionRewards.LogCash("일일 목표 최종보상", cash, this) : null).Open(false);
        Goals.Reward(true);
        reward.Build();
        reward.clear_effect.Active = true;
        Announce();
    }

    void Announce()
    {
        GameEvent.Publish(DAILY_MISSION_REWARD, count: 1);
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
        if (Goals.GetData() is not { } day) return;
        UIWidgetToggleViewer.Instance.Open(target, default);
        UIWidgetToggleViewer.Instance.view_simple_reward(day.rewards.AsItems());
        root.Send("RefreshBedges");
    }

    public void OnViewSubjectTootip(SceneObject target)
    {
        if (Goals.GetData()?.subjects.Get(target.Id())?.reward is [var first, ..])
            MissionRewards.ShowName(first.id, target);
    }
}
