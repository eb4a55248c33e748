namespace USER;

/// <summary>The grade reached in each line of achievements. Changes that are to be saved go through <see cref="Archive"/>.</summary>
public class Achievement() : ISaveable("USER_Achievement")
{
    /// <summary>From this version on "data" is a record by id; before, it was a list.</summary>
    public const int DATA_VERSION = 2;

    public List<ITEM> data = [];
    /// <summary>Progress in events that are over. It counts again should the same run turn out not to be: a machine's date can stand wrong.</summary>
    public List<ITEM> over = [];
    [Saved] public int version = DATA_VERSION;
    /// <summary>The <see cref="return_time"/> for which the missions of a player who has come back have begun anew.</summary>
    [Saved] public long returned;

    // What the login says about a player who has come back after a long time.
    public long return_time;
    public int return_rank;
    public bool return_reset;

    public class ITEM(IData? record = null) : IElement(record)
    {
        public AchievementData? data;

        public int id { get => Int(); set => Put(value); }
        public int value { get => Int(); set => Put(value); }
        public bool reward { get => @base.GetBoolean("reward") ?? false; set => Put(value); }

        /// <summary>
        /// The run of its event in which the progress was made: the epoch milliseconds of its beginning. The events of a year come back.
        /// </summary>
        public long run { get => @base.GetNumber("run") ?? 0; set => Put(value); }

        public AchievementData? GetData() => data?.id == id ? data : data = Row(id);

        /// <summary>1 at the target, and more beyond it.</summary>
        public float GetAmount() => GetData()?.subjects is [{ count: > 0 } first, ..] ? (float)value / first.count : 0;
        public bool IsComplete() => GetAmount() >= 1;
        public int GetSortValue() => reward ? 1000 : IsComplete() ? -1000 : 0;
    }

    internal static AchievementData? Row(int id) => GameDatabase.Instance.achievements.Find(row => row.id == id);

    public override void Save(IData stream, IDataCreator creator)
    {
        base.Save(stream, creator);
        var byId = creator.AddInstance();
        foreach (var item in data) byId.AddData($"{item.id}", item.Base);
        stream.AddData("data", byId);
        // What has been taken back must not be found there again at the next start.
        if (over.Count > 0) stream.AddDataList("over", over.ConvertAll(item => item.Base));
        else stream.BaseData.Remove("over");
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        var records = stream.GetData("data") is { } byId
            ? byId.BaseData.Keys.Select(byId.GetData).OfType<IData>()
            : stream.GetDataList("data") ?? [];
        data = [.. records.Select(record => new ITEM(record))];
        over = [.. (stream.GetDataList("over") ?? []).Select(record => new ITEM(record))];
        if (version >= DATA_VERSION) return;
        data.RemoveAll(item => item.GetData() == null);
        version = DATA_VERSION;
        isChanged = true;
    }

    public ITEM? Find(int id) => data.Find(item => item.id == id);

    public void Next(int id)
    {
        if (Find(id) is not { } item || Row(id + 1) is not { } next) return;
        // The record has room for one of each id.
        data.RemoveAll(other => other.id == next.id);
        item.id = next.id;
        item.data = next;
        item.reward = false;
    }

    public void Reward(int id, bool value) => Find(id)?.reward = value;
    public void Value(int id, int value) => Find(id)?.value = value;

    /// <summary>Those with a reward to take first, those done last.</summary>
    public void Sort() => data.Sort((a, b) => (a.GetSortValue(), a.id).CompareTo((b.GetSortValue(), b.id)));

    /// <summary>There is a reward to take.</summary>
    public bool IsComplete() =>
        data.Exists(item => item.GetData() is { type: AchievementData.TYPE_ACHIEVEMENT, view: true } && !item.reward && item.IsComplete());

    /// <summary>The progress in a line, which is an id without its last two digits.</summary>
    public int GetValue(int key) => data.Find(item => item.id / 100 == key)?.value ?? 0;

    public int GetCompletedCount() =>
        data.Sum(item => item.GetData() is { type: AchievementData.TYPE_ACHIEVEMENT } row ? row.grade + (item.reward ? 1 : 0) : 0);
}
