using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The frame around the day's goals, the week's and the achievements: a tab and a page for each.</summary>
public class UIPopupMissionList : UIPopup
{
    const int Daily = 0, Weekly = 1, Achievements = 2, QuietMilliseconds = 10;

    /// <summary>What marks the tabs, in their order.</summary>
    static readonly string[] Marks = ["daily_mission", "weekly_mission", "achievement"];

    public UITabs tab = null!;
    public SceneObject[] popups = [];

    SceneObject? current_popup;

    /// <summary>A reward waits on one of the pages.</summary>
    public static bool HasNews => Array.Exists(Marks, BadgeBuilder.Check);

    /// <summary>A beginner has no goals for the week yet.</summary>
    SceneObject WeekTab => tab.Tabs[Weekly].Object;

    protected override void Awake() => tab.onSelect = SelectTab;

    protected override void Start() => GameEvent.Receive(ACHIEVEMENT_NOTIFY, DAILY_MISSION_NOTIFY)
        .Bursts(QuietMilliseconds).Subscribe(_ => OnNotify()).AddTo(this);

    /// <summary>For a button that bears the mark: the page on which a reward waits.</summary>
    public static void OpenAtNews()
    {
        if (UIPopupRoot.Instance.Open("town_mission_list")?.Get<UIPopupMissionList>() is { } list
            && Array.FindIndex(Marks, BadgeBuilder.Check) is > Daily and var page) list.SelectTab(page);
    }

    public override void Open()
    {
        WeekTab.Active = User.me.weekly_mission.GetData() != null;
        int weeklyFrom = User.me.weekly_mission.FirstLevel;
        popups[Daily].GetWidgetHelper().SetActive("txt_more_later", UserHelper.GetRank() < weeklyFrom)
            .SetText("txt_more_later", Localization.Format("weekly.later", weeklyFrom));
        SelectTab(Daily);
        OnNotify();
        Begin();
    }

    public override void Close()
    {
        CurrentPopupClose();
        tab.Show(UITabs.None);
        End(true);
    }

    /// <summary>Counts the tabs from 1.</summary>
    public void ShortcutsTab(int n) => SelectTab(n - 1);

    public void SelectTab(int index)
    {
        tab.Show(index);
        CurrentPopupClose();
        current_popup = popups[index];
        current_popup.Active = true;
        current_popup.Send("Open", Object);
        if (index == Weekly) GameEvent.Publish(POPUP_WEEKLY_MISSION_OPEN, count: 1);
    }

    public void CurrentPopupClose()
    {
        if (current_popup == null) return;
        current_popup.Send("Close");
        current_popup.Active = false;
        current_popup = null;
    }

    public void OnNotify()
    {
        SetNoticeAchievement(BadgeBuilder.Check("achievement"));
        SetNoticeDailyMission(BadgeBuilder.Check("daily_mission"));
        SetNoticeWeeklyMission(BadgeBuilder.Check("weekly_mission"));
    }

    public void RefreshBedges() => OnNotify();
    public void SetNoticeDailyMission(bool marked) => tab.SetMark(Daily, marked);
    public void SetNoticeWeeklyMission(bool marked) => tab.SetMark(Weekly, marked);
    public void SetNoticeAchievement(bool marked) => tab.SetMark(Achievements, marked);
}
