using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using ITEM = USER.Achievement.ITEM;

namespace TOWN;

/// <summary>
/// Keeps the player's achievements in step with their table and counts them, whichever town is shown.
/// </summary>
public class Achievement : Component
{
    /// <summary>The types of achievements that belong to an event.</summary>
    const int Announced = 102, Remote = 103, Anniversary = 104, Returning = 106, Theme = 107;
    const int SingleAccess = 1, RowsPerGroup = 100, MostKept = 100;

    int MISSION_ACHIEVEMENT_COMPLETED;

    static USER.Achievement Record => User.me.achievement;
    static List<AchievementData> Rows => GameDatabase.Instance.achievements;
    static EventManager Calendar => EventManager.Instace;

    public static int GroupOf(int id) => id / RowsPerGroup;

    protected override void Start() => StartRoutine(Begin());

    IEnumerator Begin()
    {
        MISSION_ACHIEVEMENT_COMPLETED = TownState.Instance.GetHandle(TownStateID.MISSION_ACHIEVEMENT_COMPLETED);
        GameEvent.Receive(ACHIEVEMENT_COMPLETE, ACHIEVEMENT_REWARD, ACHIEVEMENT_REWARD_ALL, LOAD_COMPLETE).Subscribe(_ => MoveOn()).AddTo(this);
        while (!SceneTown.done) yield return null;
        MissionHelper.EventsOf(Rows.SelectMany(row => row.subjects)).Subscribe(e =>
        {
            if (e.behaviour == LOAD_COMPLETE) MeasureAll();
            else Count(e);
        }).AddTo(this);
        GameEvent.Receive(DAY_REFRESH_UTC, RANK_UP).Subscribe(_ => FollowCalendar()).AddTo(this);
        ResetReturning();
        FollowCalendar();
        MeasureAll();
        ChangeState();
    }

    /// <summary>Takes the missions of events that are over off the list, and puts those of new ones on it.</summary>
    public static void FollowCalendar()
    {
        PutEndedAway();
        TakeBack();
        AddMissing();
    }

    static void AddMissing()
    {
        foreach (var row in Rows)
        {
            if (Calendar.list.Count > 0 && HasEnded(row)) continue;
            bool held = Record.data.Exists(item =>
                row.access_type == SingleAccess ? item.id == row.id : GroupOf(item.id) == GroupOf(row.id));
            if (held || row.type == Announced && !Calendar.CheckRemoveEvent(GroupOf(row.id))) continue;
            if (!Archive.Instance.AchievementAddLocal(row.id)) continue;
            if (EventMissionGroups.RunOf(GroupOf(row.id)) is > 0 and var run) Record.Find(row.id)!.run = run;
            Record.isChanged = true;
        }
    }

    static void ResetReturning()
    {
        if (!Record.return_reset) return;
        // It is said until the back end has heard it, perhaps at several starts.
        GameSparksContents.Instance.save.OnReturnInfoUpdate(false);
        if (Record.returned == Record.return_time) return;
        foreach (var item in Record.data.Where(item => item.GetData()?.type == Returning))
        {
            item.reward = false;
            item.value = 0;
        }
        Record.returned = Record.return_time;
        Record.isChanged = true;
    }

    static void PutEndedAway()
    {
        // A calendar that has not arrived is no reason to throw progress away.
        if (Calendar.list.Count == 0) return;
        Calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        var ended = Rows.Where(HasEnded).Select(row => GroupOf(row.id)).ToHashSet();
        var over = Record.data.FindAll(item =>
            ended.Contains(GroupOf(item.id)) || item.run != EventMissionGroups.RunOf(GroupOf(item.id)));
        if (over.Count == 0) return;
        Record.data.RemoveAll(over.Contains);
        Record.over = [.. Record.over.Concat(over.FindAll(item => item.run > 0)).TakeLast(MostKept)];
        Record.isChanged = true;
    }

    static void TakeBack()
    {
        if (Calendar.list.Count == 0) return;
        var back = Record.over.FindAll(item => item.run == EventMissionGroups.RunOf(GroupOf(item.id)) && item.GetData() is { } row && !HasEnded(row));
        if (back.Count == 0) return;
        Record.over.RemoveAll(back.Contains);
        Record.data.AddRange(back.FindAll(item => Record.Find(item.id) == null));
        Record.isChanged = true;
    }

    static bool HasEnded(AchievementData row) => row.type switch
    {
        Announced or Remote => !Calendar.CheckRemoveEvent(GroupOf(row.id)),
        Anniversary => SyncTimeControl.Calendar.epoch_now < Calendar.anniversary_3rd_start
            || SyncTimeControl.Calendar.epoch_now > Calendar.anniversary_3rd_end,
        Theme => Calendar.GetThemeAchievementEvent(1) is not { } running
            || GameDatabase.Instance.theme_achievements.Find(theme => theme.id == running.id) is { } theme
            && theme.group_id != GroupOf(row.id),
        _ => false,
    };

    void Count(GameEvent e) => Update((goal, value) => goal.Matches(e) ? AchievementMeasure.After(goal, value, e) : value);

    /// <summary>Makes up for what was reached while the game could not tell of it, as when it was closed before a level was celebrated.</summary>
    void MeasureAll()
    {
        if (SceneTown.owner) Update((goal, value) => goal.IsMeasured() && value < goal.count ? Math.Max(value, AchievementMeasure.Of(goal)) : value);
    }

    void Update(Func<MissionData.SUBJECT, int, int> valueOf)
    {
        bool changed = false;
        var items = Record.data;
        for (int i = 0; i < items.Count; i++)
        {
            var item = items[i];
            if ((item.data ?? item.GetData()) is not { subjects: [var goal, ..] } || item.reward) continue;
            int before = item.value, after = valueOf(goal, before);
            if (after == before) continue;
            Archive.Instance.AchievementValue(item, after);
            if (before < goal.count == item.value < goal.count) continue;
            changed = true;
            GameEvent.Publish(ACHIEVEMENT_COMPLETE, item.id);
        }
        if (!changed) return;
        GameEvent.Publish(ACHIEVEMENT_NOTIFY, count: 1);
        ChangeState();
    }

    void MoveOn()
    {
        foreach (var item in Record.data.FindAll(item => item.reward && item.IsComplete()))
            Archive.Instance.AchievementNext(item.id);
        GameEvent.Publish(DAILY_MISSION_NOTIFY, count: 1);
        ChangeState();
    }

    public void ChangeState() => TownState.Instance.SetValue(MISSION_ACHIEVEMENT_COMPLETED,
        Record.data.Exists(item => item.GetData() is { view: true } && CanCollect(item)));

    public static bool CanCollect(ITEM item) => !item.reward && item.IsComplete();

    /// <summary>Marks a tier as collected and goes on to the next.</summary>
    /// <returns>The tier that is to be paid.</returns>
    public static AchievementData Collect(ITEM item)
    {
        var tier = item.GetData()!;
        Archive.Instance.AchievementReward(tier.id, true);
        Archive.Instance.AchievementNext(tier.id);
        return tier;
    }
}
