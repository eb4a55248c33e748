using System.Numerics;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The story's cast: the characters who have a post in the town, and the figures that scripts move about.
/// </summary>
public class SceneTownNpc : Component
{
    public const int LinaId = 20101, GeroldId = 20201, TedId = 20401;

    const int CostumesFromLevel = 10;
    const string RestingMotion = "idle";

    public static SceneTownNpc Instance { get; private set; } = null!;

    public List<NPC> npcs = [];
    /// <summary>Its children are the figures, each named "model_" and the resource of its row of the table.</summary>
    public SceneObject model_parent = null!;
    [Runtime] public List<SceneObject> models = [];

    // Asking for a figure switches it on.
    public SceneObject Lina => Enter("model_lina");
    public SceneObject Gerold => Enter("model_gerold");
    public SceneObject Cyndi => Enter("model_cyndi");
    public SceneObject Mari => Enter("model_mari");
    public SceneObject Ted => Enter("model_ted");
    public SceneObject Guest => Enter("model_guest");
    public SceneObject Guest2 => Enter("model_guest2");
    public SceneObject Guest3 => Enter("model_guest3");
    public SceneObject Guest4 => Enter("model_guest4");
    public SceneObject Guest5 => Enter("model_guest5");
    public SceneObject GuestVip => Enter("model_guest6");
    public SceneObject Shark => Enter("model_shark");
    public SceneObject Aria => Enter("model_aria");
    public SceneObject Popo => Enter("model_popo");
    public SceneObject Mao => Enter("model_mao");
    public SceneObject Raymond => Enter("model_raymond");

    protected override void Awake()
    {
        Instance = this;
        models = [.. model_parent.Children];
    }

    protected override void Start()
    {
        if (SceneTown.owner && UserHelper.GetRank() >= CostumesFromLevel) DressManager();
        GameEvent.onLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => OnLoadComplete()).AddTo(this);
        GameEvent.Receive(CHAPTER_NPC_ORDER_START).Subscribe(_ => npcs.ForEach(npc => npc.UpdateWidget())).AddTo(this);
        OnEventFor(CHAPTER_NPC_ORDER_RESPONSE, npc => npc.RemoveWidget());
        OnEventFor(CHAPTER_NPC_LOCATION_START, npc => npc.Init());
        Init();
    }

    void OnEventFor(GameEvent.BEHAVIOUR kind, Action<NPC> answer) =>
        GameEvent.Receive(kind)
            .Subscribe(happened => npcs.FindAll(npc => npc.ID == happened.id).ForEach(answer)).AddTo(this);

    void OnLoadComplete()
    {
        MissionScript.onScriptBegin.Subscribe(line => SetAnimation(line.npc, line._3d)).AddTo(this);
        MissionScript.onScriptEnd.Where(line => line.return_idle)
            .Subscribe(line => SetAnimation(line.npc, "script_idle")).AddTo(this);
        Init();
    }

    void DressManager()
    {
        EventManager.Instace.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        var manager = npcs.Find(npc => npc.job == KZMJob.MANAGER)!;
        LoadModelFromEvent(EventManager.Instace.GetLatestActiveEvent(), manager, "model_lina");
    }

    /// <summary>Puts a character into the costume of an event: the model "NAME_ID", if there is one.</summary>
    public void LoadModelFromEvent(int event_id, NPC npc, string name)
    {
        string costume = $"{name}_{event_id}";
        npc.model.Get<Model>()!.Src = ModelShape.Exists(costume) ? costume : name;
    }

    /// <summary>Clears the stage, and puts everybody where the record says.</summary>
    public void Init()
    {
        foreach (var model in models)
        {
            model.KillTweens();
            model.Active = false;
        }
        npcs.ForEach(npc => npc.Init());
    }

    public void Stop() => npcs.ForEach(npc => npc.Stop());

    SceneObject? Find(string name) => models.Find(model => model.Name == name);

    public SceneObject? FindAndActiveModel(string name)
    {
        if (Find(name) is not { } model) return null;
        model.Active = true;
        return model;
    }

    SceneObject Enter(string name) =>
        FindAndActiveModel(name) ?? throw new InvalidDataException($"The cast has no '{name}'");

    static NPCData? Data(int id) => GameDatabase.FindNpc(id);

    SceneObject? ShownModel(NPCData? data) =>
        data != null && Find("model_" + data.resource) is { Active: true } model ? model : null;

    // Several people have no job, and none of them stands in for another.
    NPC? Holder(NPCData? data) => data == null ? null
        : npcs.Find(npc => data.job == KZMJob.NONE ? npc.ID == data.id : npc.job == data.job);

    /// <summary>The figure of a row of the table, if it is on the stage.</summary>
    public SceneObject? FindShown(int id)
    {
        if (ShownModel(Data(id)) is { } model) return model;
        return Holder(Data(id)) is { model.Active: true } holder ? holder.model : null;
    }

    /// <summary>Where somebody stands, else the post; zero for one who has neither.</summary>
    public Vector3 GetPosition(int id)
    {
        if (ShownModel(Data(id)) is { } model) return model.WorldPosition;
        return Holder(Data(id)) is { } holder ? holder.pivot.WorldPosition : default;
    }

    public void SetAnimation(int id, string motion)
    {
        if (motion != "" && ShownModel(Data(id)) is { } model) PlayMotion(model, motion);
    }

    public static void PlayMotion(SceneObject model, string motion)
    {
        var animator = model.Get<Animator>()!;
        animator.Play(animator.Has(motion) ? motion : RestingMotion);
    }
}
