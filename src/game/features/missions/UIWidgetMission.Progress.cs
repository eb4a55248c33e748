namespace TOWN;

// How events advance the player's missions.
public partial class UIWidgetMission
{
    const int BingoLevel = 5;

    readonly Dictionary<int, int> mission_ranks = [];

    public void CheckMission(GameEvent e)
    {
        bool completed = false;
        // By index: whoever hears of the progress may give the player another mission.
        var held = Missions.list;
        for (int i = 0; i < held.Count; i++)
        {
            var item = held[i];
            if (item.GetData() is not { } data || !Listens(data, e.behaviour) || !IsRunning(item, data)) continue;
            if (UserHelper.GetRank() < GetMissionRank(item.id) || !HasMap(data.map, e.map ?? SceneTown.map_id)) continue;
            if (!MissionHelper.Count(item, data, e)) continue;
            UIPanelNotification.Instance.RegisterSuccess(Localization.Get("101 Completed!"), data.title);
            completed = true;
        }
        if (completed) SoundManager2.Instance.Play("good_1");
        Wait(e.behaviour);
    }

    /// <param name="maps">A bit for each map.</param>
    public static bool HasMap(int maps, int map_id) => (maps >> map_id & 1) != 0;

    static bool Listens(MissionData data, GameEvent.BEHAVIOUR kind)
    {
        foreach (var subject in data.subjects)
            if (subject.behaviour == kind) return true;
        return false;
    }

    static bool IsRunning(USER.Mission.ITEM item, MissionData data) =>
        !item.reward && !(data.type == MissionData.TYPE.CLAN && HasFailed(item));

    static bool HasFailed(USER.Mission.ITEM item) =>
        item.isFailed || SyncTimeControl.Instance.epoch_now >= item.expiry_time;

    public bool LimitMap(MissionData.SUBJECT s) => MissionHelper.LimitMap(s);

    /// <summary>The player level from which a mission counts: that of the story's step that gives it.</summary>
    public int GetMissionRank(int id)
    {
        if (!mission_ranks.TryGetValue(id, out int level)) mission_ranks[id] = level = FindRank(id);
        return level;
    }

    static int FindRank(int id) =>
        GameDatabase.Instance.chapter.Find(step =>
            step.behaviour == CHAPTER_BEHAVIOUR.MISSION && step.target == id)?.rank
        ?? (MissionHelper.IsBingo(id) ? BingoLevel : 0);

    /// <summary>Takes the measured subjects from the town that has been loaded. That is worth no save.</summary>
    void MeasureAll()
    {
        bool changed = Missions.isChanged;
        foreach (var item in Missions.list)
        {
            if (item.GetData() is not { } data || !IsRunning(item, data)) continue;
            foreach (var (i, subject) in data.subjects.Index())
                if (subject.IsMeasured() && IsOfThisMap(subject) && item.values.Get(i) < subject.count)
                    Missions.Value(item.id, i, MissionHelper.Measure(subject));
        }
        Missions.isChanged = changed;
    }

    // The parcels and buildings of the other map, or of a neighbour, say nothing about a subject that names its map.
    static bool IsOfThisMap(MissionData.SUBJECT s) => s.map == AnyMap || SceneTown.owner && s.map == SceneTown.map_id;
}
