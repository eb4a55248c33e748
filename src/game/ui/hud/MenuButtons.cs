using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The mark of the side menu's button: "N" for something new, "!" while a mail is about to run out.</summary>
public class UIWidgetSideMenu : Component
{
    const long Soon = 3 * TimeControl.echoTickPerDay;

    public SceneObject notify = null!;

    public static bool MailRunsOutSoon => GameSparksContents.Instance.mails.list
        .Exists(static mail => mail.IsWaiting && mail.expiry_time - SyncTimeControl.Calendar.Epoch < Soon);

    protected override void Start() => GameEvent
        .Receive(MAIL_NEW, MAIL_RECEIVE, MAIL_ALL_RECEIVE, CHECK_EXTERNAL_IDS, ACHIEVEMENT_NOTIFY, DAILY_MISSION_NOTIFY).Select(_ => 0)
        .Merge(GameEvent.onPostLoadComplete).Subscribe(_ => Check()).AddTo(this);

    protected override void OnEnable() => Check();

    void Check()
    {
        if (!SceneTown.done) return;
        notify.Active = BadgeBuilder.Check("side_menu");
        notify.GetWidgetHelper().SetText("txt_badge", MailRunsOutSoon ? "!" : "N");
    }

    /// <summary>Whether a gift of the day waits. The menu's entry is marked accordingly.</summary>
    public static bool CheckAttendance() =>
        Mark(GameSparksContents.Instance.attendance.HasCheckableNotCheck(), static (menu, waits) => menu.SetNoticeAttendance(waits));

    /// <summary>The same for the mailbox.</summary>
    public static bool CheckMail() => Mark(BadgeBuilder.Check("mail"), static (menu, waits) => menu.SetNoticeMail(waits));

    static bool Mark(bool waits, Action<UIPopupSideMenu, bool> mark)
    {
        if (UserHelper.GetRank() < UIPopupSideMenu.EntryLevel) return false;
        if (UIPopupRoot.Instance.Find("town_side_menu")?.Get<UIPopupSideMenu>() is { } menu) mark(menu, waits);
        return waits;
    }
}

/// <summary>The mark of the missions' button.</summary>
public class UIWidgetQuestMenu : Component
{
    const int Quiet = 400;

    public SceneObject notify = null!;

    protected override void Awake() => GameEvent.Receive(ACHIEVEMENT_NOTIFY, DAILY_MISSION_NOTIFY).Bursts(Quiet).Select(_ => 0)
        .Merge(GameEvent.onLoadComplete).Where(_ => SceneTown.done).Subscribe(_ => Check()).AddTo(this);

    void Check() => notify.Active = UIPopupMissionList.HasNews;
}

/// <summary>Keeps a menu's button from a player below its level.</summary>
public class UIWidgetMainMenu : Component
{
    public int open_level = 2;
    public SceneObject main = null!, mark = null!;

    protected override void Start() => (main.Active, mark.Active) = (UserHelper.GetRank() >= open_level, false);
}
