using Engine;

namespace TOWN;

/// <summary>
/// Pays for the blocks that are broken in the mine in a day.
/// </summary>
public class UIGameEventMine : UIPopupGameEvents.UIItem
{
    /// <summary>The cash of a goal: what a goal of the day pays, too. An hour's free fuel is enough for two.</summary>
    const int Prize = 1;

    static readonly int[] Goals = [10, 20, 30, 40];

    public UIRepeater ui_root = null!;
    public Label current_score = null!;
    public UIWidgetEventEnd event_end = null!;

    [Runtime] public List<int> goal = [.. Goals];

    /// <summary>The one that is shown.</summary>
    long _day;

    // Until the record had it, the day stood in the preferences.
    static bool IsCollected(int index) =>
        USER.User.me.play_time.mine_goals.Get(index) == DayCount.Day || Preferences.Long($"event_mine_{index}") == DayCount.Day;

    static int Broken =>
        GameSparksContents.Instance.game_events.FindData(GameEvent.BEHAVIOUR.MINE_BLOCK_BREAK)?.count ?? 0;

    /// <summary>A goal is reached, and its cash not collected.</summary>
    public static bool HasReward
    {
        get
        {
            int broken = Broken;
            for (int i = 0; i < Goals.Length; i++) if (broken >= Goals[i] && !IsCollected(i)) return true;
            return false;
        }
    }

    public override void Open(SceneObject root)
    {
        base.Open(root);
        Refresh();
    }

    /// <summary>The next day may begin while the page is open.</summary>
    protected override void Update()
    {
        if (_day != DayCount.Day) Refresh();
    }

    void Refresh()
    {
        _day = DayCount.Day;
        event_end.SetByEndTimeString(true, "", Localization.Get("904 Renews in"));
        event_end.Object.GetWidgetHelper().SetCountdown("txt_time", Deadline.EndOfDay);
        current_score.Text = Localization.Format("events.mined", Broken);
        ui_root.Show(goal.Index(), one => one.Index, (row, one) => row
            .SetText("txt_desc", Localization.Format("events.mine_goal", one.Item)).SetText("txt_reward", Prize)
            .SetSlider("img_gauge_back", Math.Min(Broken, one.Item), one.Item)
            .SetActive("wdg_complete", Broken >= one.Item && !IsCollected(one.Index))
            .SetActive("wdg_receive", IsCollected(one.Index)));
    }

    public void Receive(SceneObject row)
    {
        int index = row.Id();
        if (IsCollected(index) || goal.Get(index, int.MaxValue) > Broken) return;
        USER.User.me.play_time.SetMineGoal(index);
        GameEvent.Obtain(KZMType.BlueStone, Prize, MissionRewards.PlaceOf(row));
        Refresh();
        RefreshBadge();
    }
}

public class UIGameEventButtonMine : UIGamEventButton
{
    public override bool IsActive() => Maps.Has<BuildingWorkMine>();
}

/// <summary>Cash for the blocks of the day waits.</summary>
[BadgeLeaf("game_event", "mine_goals")]
public class BadgeMineGoals(string name) : BadgeFlag(name)
{
    protected override bool IsSet => UIGameEventMine.HasReward && Maps.Has<BuildingWorkMine>();
}
