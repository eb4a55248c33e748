using USER;
using static TOWN.BuildingWorkUpgradableBuilding.STATE;

namespace TOWN;

/// <summary>
/// The event square of Sunmere, as the player's record has it. Events come and go wherever the player is: whoever asks about them asks here,
/// and not the building, which is there only while Sunmere is shown.
/// </summary>
public static class EventSquare
{
    /// <summary>The instance of whatever stands on it.</summary>
    public const long Index = 48;
    public const string RunKey = "run";
    const int Empty = 50030, Complete = 3, KeptRuns = 3;

    static IData? Record => User.me.work.Get(Index);

    /// <summary>Null until something has been put there for the first time.</summary>
    public static BuildingData? Building => GameDatabaseSearch.Building(UserHelper.GetTown(Maps.Sunmere).FindBuildingServiceId(Index));
    public static bool IsEmpty => Building is null or { id: Empty };

    /// <summary>The stage that comes next; null on the empty square.</summary>
    public static EventUpgradableBuildingData? Stage => IsEmpty ? null
        : IslandStages.Find(Record?.GetInt("eventBuildingData_Id") ?? 0) ?? IslandStages.FirstOf(Building!.id);

    /// <summary>When the event began to which the progress belongs, in epoch milliseconds; 0 until it is known.</summary>
    public static long Run => Record?.GetLong(RunKey) ?? 0;

    /// <summary>The back end has nothing more to hand out for this run.</summary>
    public static bool IsSettled => Record?.GetBoolean("IsRewarded") ?? false;

    /// <summary>No stage is left.</summary>
    public static bool IsComplete => Record?.GetInt("state") == Complete;

    /// <summary>What the stage pays whose work has begun and has not been collected; null where stages take no time.</summary>
    public static Item? BegunPrize => Stage is { } stage && BuildingModels.KindOf(Building!).Get<BuildingWorkUpgradableBuilding>() != null
        && (BuildingWorkUpgradableBuilding.STATE?)Record?.GetInt("state") is MIDDLE_UPGRADE or MIDDLE_UPGRADE_COMPLETE ? stage.reward : null;

    /// <summary>Its event is over, and the player has still to see what is left of it.</summary>
    public static bool IsOver => Stage is { } stage && HasEnded(stage, Run);

    /// <summary>The event is back, and the back end's answers about its present run say nothing about this one.</summary>
    public static bool IsLate => Stage is { } stage && RunningEvent(stage) is { } running && IsOfAnotherRun(running, Run);

    /// <summary>A run that lies ahead belongs to a date that stands wrong, or stood so: it waits until the square is needed.</summary>
    public static bool HasEnded(EventUpgradableBuildingData stage, long run) =>
        (RunningEvent(stage) is not { } running || IsOfAnotherRun(running, run))
            && (run <= SyncTimeControl.Calendar.Epoch || EventManager.Instace.GetUpgradableEventId() > 0);

    public static EventManager.EVENT? RunningEvent(EventUpgradableBuildingData stage) => EventManager.Instace.GetEvent(stage.event_id) is { } found
        && found.Runs(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank()) ? found : null;

    static bool IsOfAnotherRun(EventManager.EVENT running, long run) => run != 0 && run != running.Run;

    /// <summary>
    /// The building with which an event begins takes the empty square. If a date that stood wrong has ended this run before, it goes on.
    /// </summary>
    public static void Begin(EventUpgradableBuildingData first)
    {
        if (!IsEmpty) return;
        Become(first.event_building, RunningEvent(first)?.Run ?? 0);
        // A town that opens has asked before which buttons there are.
        GameEvent.Publish(GameEvent.BEHAVIOUR.CENTER_EVENT_WIDGET_ACTIVE);
    }

    public static void Clear()
    {
        if (BegunPrize != null) Record!.AddNumber("state", (int)OPEN);      // it has been paid
        Archive.Instance.WorkPutAway(Index, Building!.id);
        foreach (var old in User.me.work.list.FindAll(static item => item.data.GetLong(RunKey) > 0).SkipLast(KeptRuns)) Archive.Instance.WorkRemove(old.id);
        Become(Empty, 0);
    }

    static void Become(int id, long run)
    {
        var shown = SceneTown.owner ? SceneTown.Instance.FindBuilding(Index) : null;
        if (shown != null && shown.goWork != null) shown.goWork.OnDemolish();
        Archive.Instance.WorkRemove(Index);
        if (run != 0) id = Archive.Instance.WorkTakeOut(Index, record => record.GetLong(RunKey) == run) ?? id;
        if (shown != null)
        {
            shown.Init(id, true);
            shown.Save();
            return;
        }
        Archive.Instance.Town2Become(Maps.Sunmere, Index, id);
        if (run == 0 || Record != null) return;
        User.me.work.Add(Index);
        Record!.AddNumber(RunKey, run);
        Archive.Instance.WorkUpdate(Index);
    }
}
