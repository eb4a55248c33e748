using Engine;
using static KZMEvent;

namespace TOWN;

/// <summary>
/// The menu of the own town: each entry leads to another screen, and is marked while something waits there.
/// </summary>
public class UIPopupSideMenu : UIPopup
{
    public const int EntryLevel = 5;
    const int DailyGifts = 1;

    // Entries. A layout may leave any of them out.
    public SceneObject? info, collections, box_list, events, roulette_mission, attendance, invite_event;
    public SceneObject? day_event, notice, cafe, option, mail, achievement;
    public Tween? mail_tween;

    SceneObject? accent_object;

    public override void Open()
    {
        SetNoticeAchievement(true);
        SetNoticeMail(BadgeBuilder.Check("mail"));
        Show(option, "img_mark", BadgeBuilder.Check("option"));
        Show(notice, "img_mark", BadgeBuilder.Check("social_notice"));
        ShowLock(roulette_mission, WheelLevel);
        ShowLock(attendance, EntryLevel);
        SetNoticeAttendance(UserHelper.GetRank() >= EntryLevel && EventHelper.ReturnGiftWaits);
        if (mail_tween != null)
        {
            mail_tween.Object.Angles = default;
            mail_tween.Enabled = UIWidgetSideMenu.MailRunsOutSoon;
        }
        Begin();
    }

    public override void Close()
    {
        Show(accent_object, "img_accent", false);
        base.Close();
    }

    public void SetNoticeAttendance(bool marked) => Show(attendance, "img_mark", marked);
    public void SetNoticeRoulette(bool marked) => Show(roulette_mission, "img_mark", marked);
    public void SetNoticeMail(bool marked) => Show(mail, "img_mark", marked);

    /// <summary>The badges decide, whatever the caller says.</summary>
    public void SetNoticeAchievement(bool _) => Show(achievement, "img_mark", UIPopupMissionList.HasNews);

    /// <summary>Highlights an entry for a tutorial; an unknown number highlights the last one again.</summary>
    public void SetAccentSetting(int index)
    {
        SceneObject?[] numbered = [info, collections, events, roulette_mission, attendance, notice, day_event, option];
        Show(accent_object, "img_accent", false);
        if (index >= 1 && index <= numbered.Length) accent_object = numbered[index - 1];
        Show(accent_object, "img_accent", true);
    }

    public void OnGoals()
    {
        UIPopupMissionList.OpenAtNews();
        Close();
    }

    public void OnNotice() => OnOpenPopup("town_notice");

    public void OnOpenPopup(string name)
    {
        UIPopupRoot.Instance.Open(name);
        Close();
    }

    public void OnInfo()
    {
        if (SceneTown.Instance.FindBuildingWorkResort() is not { } resort) return;
        resort.OpenMyPage();
        Close();
    }

    public void OnRoulette()
    {
        if (!HasLevel(WheelLevel)) return;
        Close();
        if (SceneTown.Instance.FindBuildingWorkRoulette() is { } wheel) UIPopupRoot.Instance.Open("town_roulette", wheel);
        else Maps.Open(BuildingIds.PrizeWheel);
    }

    public void OnAttendance()
    {
        if (!HasLevel(EntryLevel)) return;
        if (EventHelper.GiftWaits || EventHelper.ReturnGiftWaits)
            GameEvent.onOpenEventPopup.OnNext(new() { types = [EVENT_NOTICE, NEWBE, RETURN, DAILY_RENEW, EVENT_SHOP] });
        else UIPopupRoot.Activate<UIPopupGameEvents>("town_game_events")?.OpenAndSelect(DailyGifts);
        Close();
    }

    /// <summary>The wheel itself may turn later than its entry could open.</summary>
    static int WheelLevel => Math.Max(EntryLevel, GameDatabaseSearch.Building(BuildingIds.PrizeWheel)?.level ?? 0);

    static void ShowLock(SceneObject? entry, int level)
    {
        bool opened = UserHelper.GetRank() >= level;
        Show(entry, "img_lock", !opened);
        Show(entry, "img_way", opened);
    }

    static bool HasLevel(int level)
    {
        if (UserHelper.GetRank() >= level) return true;
        UIToast.Message(Localization.Format("220 Opens at level {0}.", level));
        return false;
    }

    static void Show(SceneObject? entry, string part, bool shown)
    {
        if (entry != null) entry.GetWidgetHelper().SetActive(part, shown);
    }
}
