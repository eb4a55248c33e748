using System.Numerics;
using ECS;
using Engine;

namespace TOWN;

/// <summary>An attraction without orders. No guest goes there by itself; a tap fills it.</summary>
public class BuildingWorkServiceDecorator : BuildingWorkServiceBase
{
    public override void CompletedWork() => FillAndBounce();
}

public class BuildingWorkServiceBuildingMaze : BuildingWorkServiceDecorator
{
    /// <summary>What lays out the hedges, for the slots to ask.</summary>
    public MazeGenerator.Generator? generator;
    public float play_time = 600;

    public override float GetPlayTime() => play_time;

    public override void Fit(SceneObject parts)
    {
        base.Fit(parts);
        generator = parts.GetBelow<MazeGenerator.Generator>();
    }
}

public class BuildingWorkServiceBuildingBumperCar : BuildingWorkServiceBuilding
{
    /// <summary>The walls of the arena, which must not push anything while it is carried.</summary>
    public Collider[] colliders = [];
    public SceneObject? collider_root;

    public override void Fit(SceneObject parts)
    {
        base.Fit(parts);
        collider_root = parts.Find("walls");
        SetColliders();
    }

    public override void Visit()
    {
        base.Visit();
        Load();
    }

    public override void OnTransformChanged()
    {
        if (!SceneTown.done || building == null) return;
        foreach (var collider in colliders) collider.Enabled = building.Landed;
        base.OnTransformChanged();
    }

    public void SetColliders()
    {
        if (collider_root != null) colliders = [.. collider_root.GetAllBelow<Collider>()];
    }
}

public class BuildingWorkServiceBungalow : BuildingWorkServiceBuilding
{
    public override void Init(BuildingBase b)
    {
        base.Init(b);
        b.Add(Selectable.Attribute.LONGPRESS);
    }

    public override void Load()
    {
        base.Load();
        building.Carry(new ECS.BuildingWorkBungalow(this));
    }
}

/// <summary>A service on the water, which all its guests board at one place.</summary>
public class BuildingWorkRentalService : BuildingWorkServiceBuilding
{
    /// <summary>Where guests board, and where on the water their craft set out and land.</summary>
    public SceneObject? @in, @out;
    public ACTIVATION[] activations = [];

    /// <summary>A part of the model that is switched on or off on one map.</summary>
    [Record]
    public class ACTIVATION
    {
        public int map_id;
        public SceneObject? @object;
        public bool value;
    }

    /// <summary>It keeps a craft for each spot BERTH_0, BERTH_1... of its model.</summary>
    public override void Fit(SceneObject parts)
    {
        base.Fit(parts);
        @in = Object.FindDeep("DOOR");
        @out = Object.FindDeep("LANDING");
        foreach (var (i, craft) in parts.GetAllBelow<ServiceSlotRental>().Index())
        {
            if (Object.FindDeep($"BERTH_{i}") is { } berth) craft.berth = berth;
            else craft.Object.DestroyNow();
        }
    }

    public override void Load()
    {
        base.Load();
        foreach (var part in activations)
            if (part.map_id == SceneTown.map_id && part.@object != null) part.@object.Active = part.value;
    }

    public override Vector3 GetDestination(int index) => @in != null ? @in.WorldPosition : base.GetDestination(index);
}

public class BuildingWorkRentalServiceKayak : BuildingWorkRentalService;
public class BuildingWorkRentalServiceSnorkeling : BuildingWorkRentalService;

/// <summary>A meeting place without slots. It keeps the row of the player's level at hand.</summary>
public class BuildingWorkTavern : BuildingWork
{
    public static bool run = true;

    public SceneObject point = null!;
    [Runtime] public PlayerRankData? rank_data;

    public Vector3 GetDestination(int slot) => point.WorldPosition;

    protected override void Update()
    {
        if (!SceneTown.done || !run || UIPopupRoot.Instance.IsOpen()) return;
        if (rank_data?.rank != UserHelper.GetRank()) rank_data = UserHelper.GetRankData(UserHelper.GetRank());
    }
}

/// <summary>The kinds of happening at a service building that a model could answer. Nothing makes one.</summary>
public class BuildingWorkServiceEvent : Component
{
    [InjectDependency, Runtime] public ECS.EntityManager entity_manager = null!;

    protected override void Awake() => InjectionManager.ResolveDependency(this);

    public class IEvent : IEntityAddedEventListener
    {
        public ACTION.ActionCollection? onAction;
        public ComponentGroup? group;

        public virtual void OnEntityAdded(object sender, Entity entity) => OnEntityAdded(entity);
        public virtual void Create(ECS.EntityManager entity_manager) => group?.SubscribeOnEntityAdded(this);
        public virtual void Destroy(ECS.EntityManager entity_manager) => group?.UnsubscribeOnEntityAdded(this);
        public virtual void OnEntityAdded(Entity entity) { }
    }

    public class EmptyEvent : IEvent
    {
        public override void Create(ECS.EntityManager entity_manager) { }
    }

    public class IdleEvent : IEvent;
    public class ReadyEvent : IEvent;
    public class PlayEvent : IEvent;
    public class TipEvent : IEvent;
    public class KickEvent : IEvent;
}
