using USER;

/// <summary>
/// The story's steps grouped into chapters, and the moves of the player's progress through them. A chapter goes by its first
/// step's id.
/// </summary>
public static class ChapterHelper
{
    const int IdsPerChapter = 10_000, BeyondEveryStep = 100_000;

    /// <summary>The steps of each chapter, ascending.</summary>
    public static readonly SortedDictionary<int, List<ChapterData>> list = [];
    /// <summary>The chapter that unlocks a building.</summary>
    public static readonly Dictionary<int, int> buildings = [];

    public static void Build()
    {
        list.Clear();
        buildings.Clear();
        foreach (var steps in Chapters()) list[steps[0].id] = steps;
        foreach (var step in GameDatabase.Instance.chapter)
            if (step.behaviour is CHAPTER_BEHAVIOUR.BUILDING_REPAIR or CHAPTER_BEHAVIOUR.BUILDING_SELECTABLE)
                buildings.TryAdd(step.target, list.Keys.First(first => first / IdsPerChapter == step.id / IdsPerChapter));
    }

    static IEnumerable<List<ChapterData>> Chapters() =>
        GameDatabase.Instance.chapter.GroupBy(step => step.id / IdsPerChapter).Select(steps => steps.OrderBy(step => step.id).ToList());

    /// <summary>Finishes every chapter.</summary>
    public static void Abort()
    {
        foreach (var steps in Chapters()) User.me.chapter.SetIndex(steps[0].id, BeyondEveryStep);
    }

    /// <summary>Counts the step with this id, and all before it in its chapter, as done.</summary>
    public static void Next(int chapter_id)
    {
        foreach (var (chapter, steps) in list)
            if (steps.FindIndex(step => step.id == chapter_id) is >= 0 and var index) User.me.chapter.SetIndex(chapter, index + 1);
    }

    public static void CompleteMission(int mission_id)
    {
        var waiting = GameDatabase.Instance.chapter.Find(step => step.behaviour == CHAPTER_BEHAVIOUR.MISSION && step.target == mission_id);
        if (waiting != null && !User.me.chapter.IsCompleted(waiting.id)) Next(waiting.id);
    }

    /// <summary>Finishes the chapter that an event sets off.</summary>
    public static void FinishEventChapter(int event_id)
    {
        var steps = list.Values.FirstOrDefault(steps => steps[0].behaviour == CHAPTER_BEHAVIOUR.EVENT_TRIGGER && steps[0].target == event_id);
        if (steps != null) User.me.chapter.SetIndex(steps[0].id, steps.Count);
    }

    /// <summary>Whether the owner of the town that is shown has reached the step that unlocks a building.</summary>
    public static bool CheckBuilding(int id)
    {
        var progress = User.current.chapter;
        return buildings.TryGetValue(id, out int chapter) && progress.Exists(chapter)
            && progress.GetIndex(chapter) >= list[chapter].FindIndex(step => step.target == id);
    }
}
