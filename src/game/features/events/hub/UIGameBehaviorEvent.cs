using System.Collections;
using Engine;
using USER;

namespace TOWN;

/// <summary>An event in which one deed is counted towards a row of goals. Each goal pays.</summary>
public class UIGameBehaviorEvent : UIPopupGameEvents.UIPageItem
{
    /// <summary>The way to a goal from the one before it. The first is nearer.</summary>
    const int FirstStretch = 100, Stretch = 220;
    /// <summary>So far from the bar's beginning the tag with the player's count is whole.</summary>
    const int TagRoom = 34;

    /// <summary>An achievement of the chain of goals.</summary>
    public int start_mission_id;
    public UIRepeater ui_root = null!;
    public ScrollView scroll = null!;
    /// <summary>Where the page's button leads.</summary>
    public GameEvent.BEHAVIOUR short_cut_behaviour;

    [Runtime] public List<AchievementData> data_list = [];
    [Runtime] public bool is_inited;

    readonly UIPopupGameEvents.MY_DATA my_data = new();

    List<SceneObject> items = [];
    /// <summary>The player's progress in the run that is shown.</summary>
    USER.Achievement.ITEM? _mine;

    static USER.Achievement Record => User.me.achievement;

    static USER.Achievement.ITEM? Of(int group) => Record.data.FindLast(item => TOWN.Achievement.GroupOf(item.id) == group);
    int Group => TOWN.Achievement.GroupOf(start_mission_id);

    public override void Open(SceneObject root)
    {
        base.Open(root);
        TOWN.Achievement.FollowCalendar();
        remote_achievement = EventManager.Instace.GetRemoteAchievement(Group);
        Init();
        Refresh(true);
        RefreshActiveEventEnd();
        RefreshTime();
    }

    public override void Init()
    {
        if (is_inited) return;
        is_inited = true;
        data_list = GameDatabase.Instance.achievements.FindAll(row => TOWN.Achievement.GroupOf(row.id) == Group);
        items = ui_root.Show(data_list.Index(), goal => goal.Index, (row, goal) =>
        {
            var reward = goal.Item.rewards[0];
            row.SetAtlasImage("img_reward", AssetHelper.GetResource(reward.id)).SetText("txt_reward", Figures.Number(reward.count));
        });
        items[0].Get<Engine.Widget>()!.Width = FirstStretch;
        StartRoutine(ScrollLater());
    }

    public override void RefreshTime()
    {
        base.RefreshTime();
        if (_mine != Of(Group)) RenewHub();
    }

    // The first scroll needs the settled layout.
    IEnumerator ScrollLater()
    {
        yield return null;
        Refresh(true);
    }

    void Refresh(bool scrolls)
    {
        var mine = _mine = Of(Group);
        int score = mine?.value ?? 0, previous = 0, target = -1;
        int marked = data_list.FindIndex(goal => goal.subjects[0].count >= score);
        if (marked < 0) marked = data_list.Count - 1;
        foreach (var (index, (goal, cell)) in data_list.Zip(items).Index())
        {
            int count = goal.subjects[0].count;
            bool passed = mine != null && goal.id < mine.id, present = mine != null && goal.id == mine.id;
            bool reached = passed || present && score >= count, collected = passed || present && mine!.reward;
            float fill = Math.Clamp((score - previous) / (float)Math.Max(1, count - previous), 0, 1);
            var row = cell.GetWidgetHelper();
            row.SetActive("wdg_complete", reached && !collected).SetActive("btn_receive", reached && !collected).SetActive("wdg_receive", collected)
                .SetActive("img_complete_point", score >= count).SetText("txt_complete_count", Localization.Format("1668 {0} times", count))
                .SetText("txt_title", goal.subjects[0].title)
                .SetText("txt_count", Figures.Number(score)).SetImageFill("img_progress", fill).SetActive("wdg_infor", index == marked);
            if (index == marked)
            {
                var marker = row.GetObject("wdg_infor")!;
                float left = -(index == 0 ? FirstStretch : Stretch) * (1 - fill);
                marker.Position = marker.Position with { X = index == 0 ? Math.Max(left, TagRoom - FirstStretch) : left };
                if (target < 0) target = index;
            }
            if (reached && !collected) target = index;
            previous = count;
        }
        if (scrolls && target >= 0) ScrollTo(items[target]);
    }

    // The goal stands at the left end of the window, as far as there is room.
    void ScrollTo(SceneObject row)
    {
        scroll.ResetPosition();
        scroll.MoveRelative(new(items[0].Position.X - row.Position.X, 0));
        scroll.RestrictWithinBounds(instant: true);
    }

    /// <summary>Pays a goal, and goes on to the next.</summary>
    public void Receive(SceneObject row)
    {
        if (data_list.ElementAtOrDefault(row.Id()) is not { } goal) return;
        my_data.Init(goal);
        if (my_data.item == null || my_data.IsReward() || !my_data.IsComplete()) return;
        Archive.Instance.AchievementReward(goal.id, true);
        Archive.Instance.AchievementNext(goal.id);
        MissionRewards.Pay([goal.rewards[0]], row.GetWidgetHelper().GetObject("wdg_item_root")!, paid =>
        {
            if (MissionRewards.IsCash(paid.id)) MissionRewards.LogCash(goal.title + " 참여 최종보상", paid.count, this);
        });
        Refresh(false);
        RefreshBadge();
    }

    public void OnShortcut()
    {
        ClosePopup();
        Broker.Publish(new MissionData.SUBJECT { behaviour = short_cut_behaviour, map = 0, use_map_move = true });
    }
}
