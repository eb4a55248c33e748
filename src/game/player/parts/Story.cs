namespace USER;

/// <summary>How far each chapter of the story has run.</summary>
public class Chapter() : ISaveable("USER_Chapter")
{
    const int StepsInChapter = 10000;

    [Saved] public int index;
    /// <summary>Steps written for a later version are not run for this player.</summary>
    [Saved(Missing = 1)] public int version = 2;
    [Saved] public List<ITEM> list = [];

    public class ITEM
    {
        /// <summary>Of the chapter's first step.</summary>
        [Saved] public int id;
        /// <summary>So many steps have run.</summary>
        [Saved] public int index;
    }

    public bool Exists(int id) => Find(id) != null;
    public int GetIndex(int id) => Find(id)?.index ?? 0;
    public void Next() => Change(ref index, index + 1);

    public void SetIndex(int id, int index)
    {
        (Find(id) ?? Append(list, new() { id = id })).index = index;
        isChanged = true;
    }

    /// <summary>Whether the step with this id has run.</summary>
    public bool IsCompleted(int id) =>
        list.Find(item => item.id / StepsInChapter == id / StepsInChapter) is { } chapter && id < chapter.id + chapter.index;

    ITEM? Find(int id) => list.Find(item => item.id == id);
}

/// <summary>What the player has been taught and shown.</summary>
public class Tutorial() : ISaveable("USER_Tutorial")
{
    /// <summary>The step reached in the main tutorial and in those of single features.</summary>
    [Saved] public int index, service, bungalow, airport, heliport;
    /// <summary>A bit for each that has been shown.</summary>
    [Saved] public long trigger, guide;
    [Saved] public List<int> complete_builds = [], unlock_recipes = [];
    [Saved] public bool nudge;

    public int Index { get => index; set => Change(ref index, value); }
    public int Service { get => service; set => Change(ref service, value); }
    public int Bungalow { get => bungalow; set => Change(ref bungalow, value); }
    public int Airport { get => airport; set => Change(ref airport, value); }
    public int Heliport { get => heliport; set => Change(ref heliport, value); }
    public long Trigger { get => trigger; set => Change(ref trigger, value); }
    public long Guide { get => guide; set => Change(ref guide, value); }
    public List<int> Complete_builds { get => complete_builds; set => Change(ref complete_builds, value); }
    public List<int> Unlock_recipes { get => unlock_recipes; set => Change(ref unlock_recipes, value); }

    public bool HasCompleteBuild(int id) => complete_builds.Contains(id);
    public void AddComplete(int id) => Include(complete_builds, id);
    public bool HasUnlockRecipe(int id) => unlock_recipes.Contains(id);
    public void AddUnlockRecipe(int id) => Include(unlock_recipes, id);
    public bool CheckGuide(long value) => (guide & value) == value;
    public void SetNudge(bool value) => (nudge, isChanged) = (value, true);
}

/// <summary>The widgets of the HUD and the categories of the shop that the story has unlocked.</summary>
public class Widget() : ISaveable("USER_Widget")
{
    [Saved] public List<int> list = [];

    public void Add(int id) => Include(list, id);
    public bool Exists(int id) => list.Contains(id);
}

/// <summary>The conditions that the player has met, on which pictures and furnishings unlock. One of them everybody has.</summary>
public class Record : ISaveable
{
    [Saved] public List<ITEM> items = [];

    public class ITEM(IData? record = null) : IElement(record)
    {
        public GameEvent.BEHAVIOUR behaviour { get => (GameEvent.BEHAVIOUR)Int(); set => Put((int)value); }
        public int target { get => Int(); set => Put(value); }
        public int count { get => Int(); set => Put(value); }
    }

    public Record() : base("USER_Record") => Seed();

    public override void Load(IData stream)
    {
        base.Load(stream);
        Seed();
    }

    void Seed()
    {
        Add(GameEvent.BEHAVIOUR.NONE, 0, 1);
        isChanged = false;
    }

    public ITEM? Find(GameEvent.BEHAVIOUR behaviour, int target, int count) =>
        items.Find(item => item.behaviour == behaviour && item.target == target && item.count == count);

    public bool Contains(GameEvent.BEHAVIOUR behaviour, int target, int count) => Find(behaviour, target, count) != null;
    public bool Contains(MissionData.SUBJECT subject) => Contains(subject.behaviour, subject.target, subject.count);

    public void Add(GameEvent.BEHAVIOUR behaviour, int target, int count)
    {
        if (!Contains(behaviour, target, count)) Append(items, new() { behaviour = behaviour, target = target, count = count });
    }
}
