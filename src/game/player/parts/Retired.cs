/*
 * Holds small, separate records: help requests, a time stamp, recipes, decoration, town rank,
 * crews and quests. Only TimeStamp and TownRank have fields marked as saved. The quests have the
 * most logic: Add starts one with its progress already checked, Value updates a step, and Next
 * replaces it with the following id.
 */
namespace USER;

// Parts of earlier versions of the game. The server keeps none of them.

public class Help() : ISaveable("USER_Help")
{
    public List<IData> list = [];

    public override void Load(IData stream)
    {
        // The requests go to the shared helps object first, and only then is it flagged as loaded.
        // A missing list counts as empty.
        var helps = GameSparksContents.Instance.helps;
        list = stream.GetDataList("list") ?? [];
        foreach (var request in list) helps.SetData(request);
        helps.IsLoadComplete = true;
        helps.state = GameSparksItem.STATE.WAIT;
    }
}

public class TimeStamp() : ISaveable("USER_TimeStamp")
{
    [Saved] public long value = Engine.Time.UtcNow.Ticks;
}

public class Recipe() : ISaveable("USER_Recipe")
{
    public List<int> data = [];

    public bool Contains(int recipe) => data.Contains(recipe);
    public void Set(int recipe) => Include(data, recipe);

    public void Set(int index, int recipe)
    {
        // Replaces an existing entry only; an index equal to the count does not append.
        if (index < data.Count) Change(data, index, recipe);
    }
}

public class Deco() : ISaveable("USER_Deco")
{
    public string xml = "";
    public int rank = 1, score;

    public void Set(string text) => Change(ref xml, text);
}

public class TownRank() : ISaveable("USER_TownRank")
{
    [Saved] public int rank, exp;

    public void SetRank(int value) => Change(ref rank, value);
    public void AddExp(int value) => Change(ref exp, exp + value);
    public DecoScoreData? GetData() => GameDatabase.Instance.deco_scores.Find(row => row.rank == rank);
}

public class Crew : Asset
{
    public long remain_time, time_stamp;

    public CrewData? GetData() => GameDatabase.findCrew(id);
}

public class Crews() : ISaveable("USER_Crews")
{
    public List<Crew> data = [];

    public Crew? Find(int id) => data.Find(crew => crew.id == id);
    /// <summary>
    /// The index must lie within the list, since it is read before anything is removed.
    /// </summary>
    public void RemoveAt(int index) => isChanged |= data.Remove(data[index]);

    public void Set(int id)
    {
        if (Find(id) == null) Append(data, new() { id = id, count = 1 });
    }

    public void SetRemainTime(int id, long time)
    {
        if (Find(id) is { } crew) Change(ref crew.remain_time, time);
    }

    public void SetTimeStamp(int id, long time)
    {
        if (Find(id) is { } crew) Change(ref crew.time_stamp, time);
    }
}

/// <summary>The quest that each character had given.</summary>
public class Quest() : ISaveable("USER_Quest")
{
    public List<ITEM> list = [];

    public class ITEM
    {
        public int npc, id;
        public bool reward;
        public List<int> values = [0, 0, 0];

        /// <summary>Its steps.</summary>
        public List<QuestData> data => GameDatabase.Instance.quest.FindAll(row => row.npc == npc && row.id == id);

        /// <summary>
        /// At least three steps, as many as values starts with.
        /// </summary>
        public bool IsValide() => data.Count > 2;
        public bool IsComplete(int index) => values.Get(index) >= data[index].subject.count;
        /// <summary>
        /// True for a quest without steps, where GetPercent gives 0, so IsValide tells the two
        /// cases apart.
        /// </summary>
        public bool IsComplete() => Enumerable.Range(0, data.Count).All(IsComplete);
        /// <summary>
        /// A fraction, not a percentage: 2 of 3 steps give about 0.67. The minimum of 1 avoids
        /// dividing by zero.
        /// </summary>
        public float GetPercent() => (float)Enumerable.Range(0, data.Count).Count(IsComplete) / Math.Max(1, data.Count);
    }

    public ITEM? Find(int npc) => list.Find(item => item.npc == npc);
    /// <summary>
    /// Clears nothing: a character that has a quest keeps it, and several rows of one character
    /// start quest 1 once.
    /// </summary>
    public void Reset(List<QuestData> quests) => quests.ForEach(row => Add(row.npc, 1));
    public void Remove(int npc) => Drop(list, item => item.npc == npc);

    public void Add(int npc, int id)
    {
        if (Find(npc) != null) return;
        var quest = Append(list, new() { npc = npc, id = id });
        // The steps are found by npc and id, so both are set before this loop fills in the
        // progress.
        foreach (var (index, step) in quest.data.Index()) quest.values.Set(index, Subject.CheckReference(step.subject));
    }

    public void Next(int npc)
    {
        if (Find(npc) is not { } done) return;
        // Has to come before Add, which returns at once while the character still has a quest.
        // Quest 3 gives way to 4, and the sort puts the new entry back in npc order.
        Remove(npc);
        Add(npc, done.id + 1);
        list.Sort((a, b) => a.npc.CompareTo(b.npc));
    }

    public void Reward(int npc, bool value)
    {
        if (Find(npc) is { } item) Change(ref item.reward, value);
    }

    public void Value(int npc, int index, int value)
    {
        if (Find(npc) is { } item) Change(item.values, index, value);
    }
}
