using System.Collections;
using Engine;
using static KZMEvent;

namespace TOWN;

/// <summary>An attendance board in a window of its own, with a button that checks the day.</summary>
public abstract class UIPopupAttendanceBoard : UIPopupBase
{
    public AttendanceBoard list = new();
    public SceneObject reward_button = null!, close_button = null!;

    /// <summary>A check-in or its presentation is under way.</summary>
    [Runtime] public bool IsRewardPlaying;

    protected static GameSparksAttendance Attendance => GameSparksContents.Instance.attendance;

    public abstract KZMEvent EventType { get; }
    public abstract List<AttendanceData> Table { get; }
    protected abstract int Days { get; }
    protected virtual GameEvent.BEHAVIOUR Checked => GameEvent.BEHAVIOUR.ATTENDANCE_CHECK_NEW;
    protected bool CanCheck => Attendance.GetCount(EventType) < Days && !Attendance.GetCheck(EventType);

    public virtual void Open()
    {
        IsRewardPlaying = false;
        list.Build(EventType, Table);
        ButtonSetting();
        ScriptSetting();
        Begin();
    }

    public virtual void ScriptSetting() { }

    public void ButtonSetting() => (reward_button.Active, close_button.Active) = (CanCheck, !CanCheck);

    public void OnReward()
    {
        if (IsRewardPlaying) return;
        IsRewardPlaying = true;
        Attendance.OnReward(EventType, OnRewardEvent, OnRewardFailEvent);
    }

    public void OnRewardEvent()
    {
        list.Pay(this);
        ButtonSetting();
        list.Build(EventType, Table);
        GameEvent.Publish(Checked, count: 1);
        if (Object.Active) StartRoutine(ViewReward());
        else OnDisable();
    }

    public void OnRewardFailEvent()
    {
        IsRewardPlaying = false;
        ButtonSetting();
    }

    IEnumerator ViewReward()
    {
        list.ObtainSequence();
        yield return list.View(Object);
        IsRewardPlaying = false;
    }

    protected override void OnDisable()
    {
        IsRewardPlaying = false;
        list.RaiseCounters();
    }

    public override void Esc() => OnClose();

    public void OnClose()
    {
        if (!IsRewardPlaying) Close();
    }

    public void Close() => End(true);
}

/// <summary>Ten days, then again from the first. The back key does not dismiss a day that can still be checked.</summary>
public class UIPopupAttendanceCheck : UIPopupAttendanceBoard
{
    public override KZMEvent EventType => DAILY;
    public override List<AttendanceData> Table => GameDatabase.Instance.attendance_daily;
    protected override int Days => 10;
    protected override GameEvent.BEHAVIOUR Checked => GameEvent.BEHAVIOUR.ATTENDANCE_CHECK_DAILY;

    public override void Esc()
    {
        if (!CanCheck) base.Esc();
    }
}

/// <summary>The seven days of new players.</summary>
public class UIPopupAttendanceNew : UIPopupAttendanceBoard
{
    public Label title = null!, desc = null!;
    public UIWidgetEventEnd event_end = null!;

    public override KZMEvent EventType => NEWBE;
    public override List<AttendanceData> Table => GameDatabase.Instance.attendance_new;
    protected override int Days => 7;
    protected virtual string TimeLeft => Attendance.GetLeftTime();
    protected virtual string Title => "184 Welcome gifts";

    public override void ScriptSetting()
    {
        title.Text = Localization.Get(Title);
        desc.Text = Localization.Get("185 Gifts not reached in time...");
        event_end.SetByEndTimeString(false, TimeLeft, Localization.Get("903 Ends in"));
    }
}

/// <summary>The seven days of a player who has come back after weeks; or those of a new one, for whoever asks for them here.</summary>
public class UIPopupAttendanceNewOrReturn : UIPopupAttendanceNew
{
    KZMEvent _kind = RETURN;

    bool IsReturn => _kind == RETURN;

    public override KZMEvent EventType => _kind;
    public override List<AttendanceData> Table => IsReturn ? GameDatabase.Instance.attendance_return : base.Table;
    protected override string Title => IsReturn ? "attendance.return" : base.Title;
    protected override string TimeLeft => IsReturn ? Attendance.GetLeftTimeOfReturn() : base.TimeLeft;
    protected override GameEvent.BEHAVIOUR Checked => IsReturn ? GameEvent.BEHAVIOUR.ATTENDANCE_CHECK_RETURN : base.Checked;

    public void Open(KZMEvent kind)
    {
        _kind = kind;
        Open();
    }
}

/// <summary>The three days of the launch.</summary>
public class UIPopupAttendanceLaunch : UIPopupAttendanceNew
{
    static AttendanceLaunchData Launch => GameDatabase.Instance.attendance_launch;

    public override KZMEvent EventType => EVENT_1;
    public override List<AttendanceData> Table => Launch.list;
    protected override int Days => 3;
    protected override string Title => Launch.title;
    protected override string TimeLeft => StringUtility.toTime(
        (int)Math.Max(0, Launch.day * TimeSpan.SecondsPerDay + USER.User.me.info.create_time - TimeControl.GetUtcDate()));
}

public class UIPopupAttendanceEvent : UIPopup;
public class UIPopupAttendanceRenew : UIPopup;
