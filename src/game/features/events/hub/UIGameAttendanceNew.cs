using System.Collections;
using Engine;
using static KZMEvent;

namespace TOWN;

/// <summary>The seven days of new players, or those of the anniversary. Opening the page checks the day.</summary>
public class UIGameAttendanceNew : UIPopupGameEvents.UIPageItem
{
    const long Week = AttendanceRules.DaysOfAnniversary * TimeSpan.MillisecondsPerDay;

    public bool is_newbe = true;
    public AttendanceBoard list = new();
    public Label title = null!, desc = null!;

    [Runtime] public bool IsRewardPlaying, IsPlayingViewReward;

    /// <summary>The board shows the day's gift as taken.</summary>
    bool _isChecked;
    /// <summary>Another board's day was on its way when this one opened.</summary>
    bool _isPostponed;

    static GameSparksAttendance Attendance => GameSparksContents.Instance.attendance;

    public virtual KZMEvent EventType => is_newbe ? NEWBE : ANNIVERSARY_ATTENDANCE;
    public virtual List<AttendanceData> Table =>
        is_newbe ? GameDatabase.Instance.attendance_new : GameDatabase.Instance.attendance_anniversary;

    /// <summary>The last day of the anniversary pays cash as well.</summary>
    int Extra => !is_newbe && Attendance.GetCount(EventType) == AttendanceRules.DaysOfAnniversary ? AttendanceRules.LastAnniversaryCash : 0;

    public virtual void ScriptSetting()
    {
        title.Text = Localization.Get(is_newbe ? "184 Welcome gifts" : "1989 Anniversary gifts");
        desc.Text = Localization.Get("185 Gifts not reached in time...");
    }

    public override void Open(SceneObject root)
    {
        base.Open(root);
        IsRewardPlaying = false;
        _isChecked = Attendance.GetCheck(EventType);
        list.Build(EventType, Table);
        ScriptSetting();
        RefreshTime();
        OnReward();
    }

    public override void RefreshTime()
    {
        base.RefreshTime();
        if (is_newbe) event_end!.SetByEndTimeString(false, Attendance.GetLeftTime(), Localization.Get("903 Ends in"));
        else event_end!.SetByEndEpochTime(false, EventManager.Instace.anniversary_3rd_start + Week, Localization.Get("903 Ends in"));
        if (UntilNext is { } wait)
            desc.Text = $"{Localization.Get("185 Gifts not reached in time...")} {Localization.Get("attendance.next")} {StringUtility.toTime(wait.Ticks)}";
    }

    /// <summary>Null while a gift waits, and when the board ends before another day.</summary>
    TimeSpan? UntilNext
    {
        get
        {
            if (!Attendance.GetCheck(EventType) || Attendance.GetCount(EventType) >= AttendanceRules.DaysOfAnniversary) return null;
            var left = is_newbe ? new(SyncTimeControl.Calendar.LeftOfDay) : Deadline.EndOfUtcDay.Left;
            bool goesOn = is_newbe ? Attendance.GetEndNew() > 0 || left < Deadline.EndOfUtcDay.Left
                : SyncTimeControl.Calendar.epoch_now + left.TotalMilliseconds < EventManager.Instace.anniversary_3rd_start + Week;
            return goesOn ? left : null;
        }
    }

    /// <summary>Another day has begun, and its gift waits.</summary>
    public override bool IsReplaced => _isChecked && !Attendance.GetCheck(EventType);

    public override void OnUpdated()
    {
        if (_isPostponed && Attendance.IsWait()) OnReward();
    }

    void OnReward()
    {
        _isPostponed = !Attendance.IsWait();
        if (Attendance.GetCount(EventType) >= AttendanceRules.DaysOfAnniversary || Attendance.GetCheck(EventType) || _isPostponed || IsRewardPlaying) return;
        IsRewardPlaying = true;
        if (is_newbe) Attendance.OnReward(EventType, OnRewardEvent, OnRewardFailEvent);
        else Attendance.OnAnniversaryUpdate(EventType, OnRewardEvent, OnRewardFailEvent);
    }

    void OnRewardEvent()
    {
        _isChecked = true;
        list.Pay(this, Extra);
        if (is_newbe) GameEvent.Publish(GameEvent.BEHAVIOUR.ATTENDANCE_CHECK_NEW, count: 1);
        RefreshBadge();
        if (Object.ActiveInTree) StartRoutine(ViewReward());
        else OnDisable();
    }

    public void OnRewardFailEvent()
    {
        IsRewardPlaying = false;
        RefreshBadge();
    }

    IEnumerator ViewReward()
    {
        IsPlayingViewReward = true;
        yield return 1f;
        list.Build(EventType, Table);
        list.ObtainSequence();
        yield return list.View(Object, Extra);
        IsRewardPlaying = IsPlayingViewReward = false;
    }

    // A routine ends with its page.
    protected override void OnDisable()
    {
        IsRewardPlaying = IsPlayingViewReward = false;
        list.RaiseCounters();
    }

    public void OnViewPreview(SceneObject cell)
    {
        int id = list.RewardAt(cell);
        if (id.Is(KZMType.Building) || id.Is(KZMType.Shard)) BuildingCard.Preview(id);
    }

    public void OnViewBack(SceneObject cell) => OnViewPreview(cell);

    public void OnClose()
    {
        if (!IsRewardPlaying) Close();
    }
}
