using System.Numerics;
using ECS;
using Engine;
using USER;

namespace TOWN;

/// <summary>A placed thing: one row of the building table, one instance of the player's town, one model with its behaviour, one entity.</summary>
public class BuildingBase : Selectable
{
    public enum STATE { INSTALL, COMPLETE, DONE }

    const float BounceSeconds = 2;

    /// <summary>The instance number in the town's record; -1 for a decoration.</summary>
    public long Index;
    public bool bounce_on_select = true;
    /// <summary>The model.</summary>
    public SceneObject? goCenter;
    /// <summary>The scene has put the model inside already.</summary>
    public bool do_not_load_model;
    /// <summary>The id under which the town's record knows it.</summary>
    [Runtime] public int ID_Last = -1;
    [Runtime] public BuildingData? data;
    /// <summary>The entry of its construction, as <see cref="GetState"/> last found it.</summary>
    [Runtime] public Construct.ITEM? construct;
    [InjectDependency, Runtime] public ECS.EntityManager entity_manager = null!;
    [Runtime] public BuildingWork? goWork;

    double selected_time;

    public Entity entity { get; private set; }
    public SceneObject? goTransform => goCenter;
    /// <summary>The place as the record keeps it: index * 10 + direction.</summary>
    public virtual int xyz => 0;
    public float y => goCenter != null ? goCenter.Position.Y : 0;
    public bool IsOwner => SceneTown.owner;

    protected TownGlobalSetting.BUILDING_DATA.ITEM Display => TownGlobalSetting.Instance.building_data.Get(data!.material_index);

    protected override void Awake() => InitEntityManager();

    protected override void OnDestroy()
    {
        if (entity_manager != null) entity_manager.DestroyEntity(entity);
    }

    public void InitEntityManager()
    {
        if (entity_manager != null) return;
        InjectionManager.ResolveDependency(this);
        entity = entity_manager!.CreateEntity();
        entity_manager.AddComponent(entity, new ECS.Building(this));
    }

    public virtual void Init(int data_id, bool landed)
    {
        (ID, data) = (data_id, GameDatabaseSearch.Building(data_id));
        if (ID_Last < 0) ID_Last = ID;
        if (!do_not_load_model) RemoveWidgets(Object);
        SetComponent();
        ChangeSate();
    }

    public virtual void Save() { }
    public virtual void Load(int id, long index, int xy, int z) { }
    public virtual void ChangeSate() { }

    /// <summary>Marks the entity with the category of the id.</summary>
    public void SetComponent()
    {
        switch (BuildingHelper.GetCategory(ID))
        {
            case KZMBuilding.PRODUCT: Carry(new ECS.BuildingProduct(this)); break;
            case KZMBuilding.SERVICE: Carry(new ECS.BuildingService(this)); break;
            case KZMBuilding.DECO: Carry(new ECS.BuildingDeco(this)); break;
            case KZMBuilding.OBSTACLE: Carry(new ECS.BuildingObstacle(this)); break;
            case KZMBuilding.SPECIAL: Carry(new ECS.BuildingSpecial(this)); break;
        }
    }

    /// <summary>Gives the entity a component, in place of one of the same type.</summary>
    public void Carry<T>(T component) where T : IComponent
    {
        if (entity_manager == null) return;
        if (entity_manager.HasComponent<T>(entity)) entity_manager.SetComponent(entity, component);
        else entity_manager.AddComponent(entity, component);
    }

    public STATE GetState()
    {
        if (!OnceLanded) return STATE.DONE;
        construct = IsOwner ? User.me.construct.Find(Index) : null;
        if (construct == null || !construct.repair && data is not { time: > 0 }) return STATE.DONE;
        return SyncTimeControl.Instance.date_time_now >= construct.time ? STATE.COMPLETE : STATE.INSTALL;
    }

    public override SceneObject? OpenPopup() => goWork != null ? goWork.OpenPopup() : null;

    public override void Select(bool long_press)
    {
        if (goWork != null)
        {
            if (long_press) goWork.LongPress();
            else goWork.Select();
            GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_SELECT, ID, 1);
        }
        BounceOnSelect();
    }

    public override void Unselect()
    {
        if (goWork != null) goWork.Unselect();
    }

    public void BounceOnSelect()
    {
        if (!bounce_on_select || !Landed || !OnceLanded || selected_time > Time.Now) return;
        SoundManager2.Instance.Play("select_1");
        Bounce(new(1, .8f, 1));
        selected_time = Time.Now + BounceSeconds + .001f;
    }

    /// <summary>Springs back from being pressed together.</summary>
    protected void Bounce(Vector3 pressed)
    {
        Object.CompleteTweens();
        Object.Scale = Vector3.One;
        Object.ScaleFrom(pressed, BounceSeconds).Eased(Ease.OutElastic);
    }

    public bool HasCompletedWork() => User.current.own && goWork != null && goWork.HasCompletedWork();
    public bool Walkable() => goWork != null && goWork.Walkable();
    public bool IsSerialize() => data is { category: not (4 or 8) };

    public void CompletedWork()
    {
        if (goWork != null) goWork.CompletedWork();
    }

    public void Construct(bool isRebuild)
    {
        if (goWork != null) goWork.OnConstruct(isRebuild);
    }

    public virtual void Demolish(bool save)
    {
        if (save && OnceLanded) Archive.Instance.Town2Remove(Index, ID, xyz);
        if (goWork != null) goWork.OnDemolish();
        RemoveWidgets(Object);
    }

    /// <summary>It waits for a repair, which it shows from beginning to end by itself.</summary>
    protected bool IsDamaged => data is BuildingSystemData { products.Count: > 0 };

    /// <summary>Ground and paths, which are laid tile by tile.</summary>
    protected bool IsPaving => data is { category: 4, sub_category: 3 or 6 };

    /// <summary>What is cleared away leaves dust and a glint behind.</summary>
    public void Puff()
    {
        foreach (var effect in (ReadOnlySpan<string>)["dust", "sparkle"])
        {
            var puff = Particles.Make(effect, Object.Parent).Object;
            puff.WorldPosition = Object.WorldPosition;
            puff.Destroy(delay: 2);
        }
    }

    /// <summary>Tells missions that it has been built, and gives the town its score, less what an earlier step has given.</summary>
    public void AnnounceBuilt(int scored = 0)
    {
        AnnounceBuilding();
        AnnounceScore(scored);
    }

    public void AnnounceBuilding()
    {
        SceneTown.Instance.SendEventBuildCount(data!.category, data.sub_category, data.bundle);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_BUILD, ID, 1);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_COUNT, ID, 1);
    }

    public void AnnounceScore(int scored = 0)
    {
        if (data!.town_exp <= scored) return;
        // Tile after tile of a path would cover the buttons with rosettes.
        var from = IsPaving ? default : UITools.GetPosition(Object);
        GameEvent.Publish(GameEvent.BEHAVIOUR.TOWN_EXP_OBTAIN, 0, data.town_exp - scored, from);
        GameEvent.Publish(GameEvent.BEHAVIOUR.RESORT_SCORE, 0, data.town_exp - scored);
    }

    public void ReplaceLayer() => ReplaceLayer(Landed);

    /// <summary>A building in the hand is drawn over all others.</summary>
    public void ReplaceLayer(bool landed)
    {
        if (goCenter != null) SetLayer(goCenter, landed ? Display.building_layer : Layers.Overlay);
    }

    void SetLayer(SceneObject part, int layer)
    {
        part.Layer = layer;
        foreach (var child in part.Children)
            if (child.Layer is not (Layers.WorldUi or Layers.Guest) && child.Layer != Display.building_flat_layer) SetLayer(child, layer);
    }

    /// <summary>Replaces the model, and with it the behaviour; one that the scene has put inside is only looked up.</summary>
    protected void ShowModel(Func<SceneObject> make)
    {
        if (data is not { resource.Length: > 0 }) return;
        if (do_not_load_model)
        {
            if (goCenter == null) goCenter = Object.GetBelow<BuildingWork>()?.Object;
        }
        else
        {
            if (goCenter != null)
            {
                RemoveWidgets(goCenter);
                goCenter.DestroyNow();
            }
            goCenter = make();
        }
        goWork = goCenter != null ? goCenter.Get<BuildingWork>() : null;
    }

    protected void StartWork(bool wrapped)
    {
        if (goWork == null) return;
        goWork.Init(this);
        if (wrapped && !IsDamaged) goWork.Ready();
        else if (!OnceLanded) goWork.Preview();
        else if (IsOwner) goWork.Load();
        else goWork.Visit();
    }

    /// <summary>Takes the entry of a former id out of the record.</summary>
    protected void ForgetLastId(int position)
    {
        if (ID_Last != ID) Archive.Instance.Town2Remove(Index, ID_Last, position);
        ID_Last = ID;
    }

    internal static void RemoveWidgets(SceneObject target)
    {
        if (SceneTownWidget.Instance != null) SceneTownWidget.Instance.Remove(target);
    }
}
