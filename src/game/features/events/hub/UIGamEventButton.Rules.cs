using static KZMEvent;

namespace TOWN;

// The rules that a button names by their id.
public partial class UIGamEventButton
{
    static readonly List<ButtonActivator> button_activators =
    [
        new RemoveAchievementActivator(948, 948), new RemoveAchievementActivator(949, 949),
        new PhotoEventActivator(200, 0, 200), new PhotoEventActivator(201, 1, 201),
    ];

    static readonly List<ButtonDeactivator> button_deactivators =
    [
        new AttendanceNewDeactivator(1000), new AttendanceAnniversaryDeactivator(200),
        new DeventDeactivator(EventMissionGroups.Anniversary), new DeventDeactivator(EventMissionGroups.NewPlayer),
        new DeventDeactivator(EventMissionGroups.ReturnLow), new DeventDeactivator(EventMissionGroups.FirstTheme),
    ];

    static EventManager Calendar => EventManager.Instace;
    static GameSparksAttendance Attendance => GameSparksContents.Instance.attendance;
    static SyncTimeControl Clock => SyncTimeControl.Calendar;

    public abstract class ButtonActivator(int id)
    {
        public int GetID() => id;
        public abstract bool IsActive();
    }

    /// <summary>A group of missions that the calendar opens.</summary>
    public class RemoveAchievementActivator(int id, int group_id) : ButtonActivator(id)
    {
        public override bool IsActive() => Calendar.CheckRemoveEvent(group_id);
    }

    /// <param name="remote_event">The group of the calendar that must be open too; negative for none.</param>
    public class PhotoEventActivator(int id, int data_container_index, int remote_event) : ButtonActivator(id)
    {
        public override bool IsActive() => (remote_event < 0 || Calendar.CheckRemoveEvent(remote_event))
            && GameSparksContents.Instance.photo_event.GetActivedEventForIndex(data_container_index) != null;
    }

    public abstract class ButtonDeactivator(int id)
    {
        public int GetID() => id;
        public abstract bool IsDective();
    }

    public class AttendanceNewDeactivator(int id) : ButtonDeactivator(id)
    {
        public override bool IsDective() =>
            !Attendance.IsPlayingNew() || Attendance.GetEndNew() < 0 || Attendance.AllObtainReward(NEWBE);
    }

    public class AttendanceAnniversaryDeactivator(int id) : ButtonDeactivator(id)
    {
        const long Week = 7 * TimeSpan.MillisecondsPerDay;

        public override bool IsDective() => Clock.epoch_now < Calendar.anniversary_3rd_start
            || Calendar.anniversary_3rd_start + Week < Clock.epoch_now || Attendance.AllObtainReward(ANNIVERSARY_ATTENDANCE);
    }

    /// <summary>The missions of a group that is over, or has nothing left to collect.</summary>
    public class DeventDeactivator(int id) : ButtonDeactivator(id)
    {
        public override bool IsDective()
        {
            int group = EventMissionGroups.Resolve(GetID());
            return EventMissionGroups.IsEmptied(group) || !EventMissionGroups.IsOpen(group);
        }

        public int SetGroupId() => EventMissionGroups.OfReturn();
    }
}
