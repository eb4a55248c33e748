using System.Numerics;
using ECS;
using Engine;
using R3;
using TOWN.ECS.Product;
using USER;
using static GameEvent.BEHAVIOUR;
using Job = TOWN.ECS.Product.Item;
using Need = Item;

namespace TOWN;

/// <summary>
/// A workshop. It works the head of its queue, and puts what is finished on a shelf; while the shelf is full, the queue
/// waits. Only the head has an entity, which carries a copy of it.
/// </summary>
public partial class BuildingWorkProduct4 : BuildingWorkFactoryBase, IComponentAddedToEntityEventListener<Complete>
{
    const int ShelfPlaces = 6;

    /// <summary>The looks of a place in the queue or on the shelf.</summary>
    public enum STATE { EMPTY, RESERVATION, WORKING, COMPLETE }

    public int level;
    public CAPACITY complete_capacity = new(), slot_capacity = new();
    /// <summary>The queue, head first.</summary>
    [Runtime] public List<Job> list = [];
    /// <summary>The shelf: a recipe for each place, 0 where it is empty.</summary>
    [Runtime] public List<int> complete_list = [];
    /// <summary>The popup is still sliding the queue forward.</summary>
    [Runtime] public bool bAnimationWait;
    [Runtime] public UIPopupProduct3? ui_popup;
    /// <summary>The entity that times the head, while there is one.</summary>
    [Runtime] public List<Entity> entitys = [];

    protected int BUILDING_PRODUCT_IDLE, BUILDING_PRODUCT_COMPLETED;

    public int complete_count => complete_capacity.count;
    public override bool HasFinishedGoods => !IsCompleteEmpty();

    public bool IsMaxComplete() => !complete_list.Contains(0);
    public bool IsCompleteEmpty() => complete_list.TrueForAll(id => id == 0);
    public bool HasComplete() => IsMaxComplete() && complete_list.Count != complete_capacity.count;
    public int GetEmptyCompleteIndex() => complete_list.IndexOf(0);
    public Job GetItem(int index) => entity_manager.GetComponent<Job>(entitys[index]);
    public long GetAllFinishTime() => IsMaxComplete() || list.Count == 0 ? 0 : list.Max(job => job.time);
    public override bool CanStorage() => false;
    public override void Unselect() => ui_popup = null;
    public override void Visit() => JoinGroup();

    // The record stays: the building may only be moving into the work center, which goes on with it.
    public override void OnDemolish() => BuildingBase.RemoveWidgets(Object);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        BUILDING_PRODUCT_IDLE = HandleOf(TownStateID.BUILDING_PRODUCT_IDLE);
        BUILDING_PRODUCT_COMPLETED = HandleOf(TownStateID.BUILDING_PRODUCT_COMPLETED);
        Execute(action.@default);
        ResetSlots();
    }

    public override void Load()
    {
        SetList();
        complete_capacity = new() { count = ShelfPlaces, total = ShelfPlaces };
        ClearShelf();
        JoinGroup();
        GameEvent.onBuffUpdate.Where(SavesTime).Subscribe(RecalcRecipeTime).AddTo(this);
        base.Load();
    }

    public override void CompletedInstall()
    {
        ResetSlots();
        Save(true);
    }

    protected override void OnDestroy()
    {
        while (entitys.Count > 0) EndEntity();
    }

    protected virtual void JoinGroup() => building.Carry(new ECS.BuildingWorkProduct(this)
    {
        BUILDING_PRODUCT_IDLE = BUILDING_PRODUCT_IDLE,
        BUILDING_PRODUCT_COMPLETED = BUILDING_PRODUCT_COMPLETED,
    });

    void ResetSlots() => slot_capacity = new() { count = Data.slot_start, total = Data.slot_total };

    public void ClearShelf() => complete_list = [.. new int[complete_capacity.count]];

    public override void Save(IData stream) => stream
        .AddNumber("Level", level)
        .AddNumber("SlotCount", slot_capacity.count)
        .AddNumber("SlotTotal", slot_capacity.total)
        .AddNumber("CompleteCount", complete_capacity.count)
        .AddNumber("CompleteTotal", complete_capacity.total)
        .AddString("Complete", string.Join(',', complete_list))
        .AddDataList("Working", list.ConvertAll(WriteJob));

    protected virtual IData WriteJob(Job job) => NewRecord()
        .AddNumber("ID", job.id)
        .AddNumber("Count", job.count)
        .AddNumber("Duration", job.duration)
        .AddNumber("StartTime", job.start_time)
        .AddNumber("Time", job.time);

    protected virtual int MostSlots => Data.slot_total;

    /// <summary>A host's newer tables may give a workshop more places than it was built with.</summary>
    int Places(int? saved, int given) => Math.Min(Math.Max(saved ?? 0, given), MostSlots);

    public override void Load(IData stream)
    {
        level = stream.GetInt("Level") ?? 0;
        slot_capacity.count = Places(stream.GetInt("SlotCount"), Data.slot_start);
        slot_capacity.total = Places(stream.GetInt("SlotTotal"), Data.slot_total);
        complete_capacity.count = stream.GetInt("CompleteCount") ?? ShelfPlaces;
        complete_capacity.total = stream.GetInt("CompleteTotal") ?? ShelfPlaces;
        string shelf = stream.GetString("Complete");
        if (shelf == "") ClearShelf();
        else complete_list = [.. shelf.Split(',').Select(StringUtility.GetID)];
        list = stream.GetDataList("Working")?.ConvertAll(ReadJob) ?? [];
        UpdateProduct();
        ShelfChanged();
    }

    public override SceneObject? OpenPopup()
    {
        SetList();
        // A popup that closes for it may unselect the building.
        var popup = ui_popup = UIPopupRoot.Activate<UIPopupProduct3>(UIPopupProduct3.Layout)!;
        popup.Open(this);
        return popup.Object;
    }

    /// <summary>Offers all that the player can make, and what the next level with a recipe will bring.</summary>
    public void SetList()
    {
        int rank = User.me.info.Rank;
        int next = Data.ListedRecipes.FirstOrDefault(recipe => recipe.player_rank > rank)?.player_rank ?? rank;
        recipes = [.. Data.ListedRecipes.Where(recipe => recipe.player_rank <= next)];
    }

    /// <param name="duration">A time that was fixed when the job was ordered, or 0.</param>
    public int GetDurationInt(RecipeData? recipe, int duration, long now) =>
        duration > 0 ? duration : Reduced(recipe, BuffHelper.ReduceTimeInProduct(User.me, Data.id, TicksOf(now)));

    public long GetDuration(RecipeData? recipe, int duration, long now) => GetDurationInt(recipe, duration, now);

    /// <summary>Orders one of its recipes; what is missing for it is offered for cash.</summary>
    public void Register(int index)
    {
        if (recipes.Get(index) is not { } recipe) return;
        if (list.Count >= slot_capacity.count)
        {
            UIToast.Message(Localization.Get("694 The queue is full."));
            return;
        }
        var job = new Job { id = recipe.id, count = recipe.reward_count, data = recipe };
        if (UIPopupBuyProduct.Check(NeedsOf(job), () => Register(job), RefreshCounts)) Register(job);
    }

    // The job is timed only here: the offer of missing goods may have stood open for long.
    public void Register(Job job)
    {
        foreach (var need in NeedsOf(job)) GameEvent.Publish(GOODS_USE, need.id, need.count);
        int seconds = GetDurationInt(job.data, 0, Now);
        job.duration = FixesDuration ? seconds : 0;
        job.start_time = list.Count > 0 ? list[^1].time : Now;
        job.time = job.start_time + seconds;
        list.Add(job);
        UpdateProduct();
        if (ui_popup != null) ui_popup.ShowOrdered(job);
        GameEvent.Publish(GOODS_ORDER, job.id, job.count);
        Save(false);
        ChangeState();
    }

    /// <summary>An order that is given under a buff keeps its short time when the buff has run out.</summary>
    protected virtual bool FixesDuration =>
        BuffHelper.ReduceTimeWithoutUpgradeInProduct(User.me, Data.id, TicksOf(Now)) > 0;

    static List<Need> NeedsOf(Job job) =>
        job.id == SceneTown.free_object ? [] : job.data!.materials.ConvertAll(part => new Need(part.id, part.count));

    void RefreshCounts()
    {
        if (ui_popup != null) ui_popup.RefreshCounts();
    }

    /// <summary>
    /// Starts the head if it can start, and has the popup show the queue and the shelf as they are now.
    /// </summary>
    public void UpdateProduct()
    {
        bool stands = list.Count == 0 || IsMaxComplete();
        if (!stands && entitys.Count > 0) return;
        if (!stands) StartEntity();
        if (ui_popup == null) return;
        if (stands) ui_popup.ShowQueue();
        else ui_popup.ShowStart();
        ui_popup.ShowArrival();
    }

    void StartEntity()
    {
        var entity = entity_manager.CreateEntity();
        var copy = new Job();
        copy.Set(list[0]);
        entity_manager.SubscribeOnComponentAddedToEntity(entity, this);
        entity_manager.AddComponent(entity, copy);
        entity_manager.AddComponent(entity, new Working());
        entitys.Add(entity);
    }

    void EndEntity()
    {
        entity_manager.UnsubscribeOnComponentAddedToEntity(entitys[0], this);
        entity_manager.RemoveComponentImmediate<Complete>(entitys[0]);
        entity_manager.DestroyEntity(entitys[0]);
        entitys.RemoveAt(0);
    }

    // Nothing is saved here: a record that still has the job finishes it again.
    public virtual void OnEntityAdded(object sender, Entity entity, Complete component)
    {
        if (entitys.Count == 0 || list.Count == 0) return;
        EndEntity();
        int id = list[0].id;
        if (ui_popup != null) ui_popup.complete.Expect(GetEmptyCompleteIndex(), id);
        SetCompleteId(id);
        list.RemoveAt(0);
        UpdateProduct();
        ShelfChanged();
    }

    public void SetCompleteId(int id)
    {
        if (GetEmptyCompleteIndex() is >= 0 and var place) complete_list[place] = id;
    }

    /// <summary>Sends the goods of a place on the shelf to the barn. False when there are none, or no room.</summary>
    public bool Collect(int place, Vector3 from)
    {
        int id = complete_list.Get(place);
        if (id == 0 || !AssetHelper.CheckBarn()) return false;
        if (IsMaxComplete()) Chain(0, Now);
        complete_list[place] = 0;
        UpdateProduct();
        ShelfChanged();
        Save(false);
        bool doubled = Lucky(BuffHelper.BonusObtainInProduct(User.me, Data.id, TicksOf(Now)));
        GameEvent.Publish(GOODS_OBTAIN, id, doubled ? 2 : 1, from);
        GameEvent.Publish(EXP_OBTAIN, 0, AssetHelper.GetRewardEXP(id), from);
        GameEvent.Publish(GOOD_OBTAIN_IN_PRODUCT, count: 1);
        return true;
    }

    void ShelfChanged()
    {
        ChangeState();
        if (CompleteWidget != null) CompleteWidget.Replace(complete_list);
        if (GameSparksContents.Instance.work_center.Exists(building.Index)) TellWorkCenter();
    }

    public override void ChangeState()
    {
        TownState.Instance.SetValue(BUILDING_PRODUCT_IDLE, list.Count == 0 && IsCompleteEmpty());
        TownState.Instance.SetValue(BUILDING_PRODUCT_COMPLETED, !IsCompleteEmpty());
        ExecuteAction();
    }

    void ExecuteAction()
    {
        if (!SceneTown.owner || !building.OnceLanded) Execute(action.@default);
        else if (entitys.Count > 0 || HasComplete() || !building.Landed) Execute(action.play);
        else Execute(action.idle);
    }

    /// <summary>How often the barn's goods would do for a recipe.</summary>
    public static int TimesMakeable(RecipeData recipe) =>
        recipe.materials.Select(part => AssetHelper.GetCount(part.id) / part.count).DefaultIfEmpty(int.MaxValue).Min();

    public bool IsMakeable() => recipes.Exists(recipe => TimesMakeable(recipe) > 0);
    public bool IsRecipeEqual(int index, int id) => recipes.Get(index)?.id == id;
    public int GetRecipeMakeTime(int id) => Math.Max(0, recipes.Find(recipe => recipe.id == id)?.make_time ?? 0);

    /// <summary>What the barn lacks for a recipe.</summary>
    public List<Need> GetBuyList(RecipeData recipe) => recipe.materials
        .ConvertAll(part => new Need(part.id, part.count - AssetHelper.GetCount(part.id)))
        .FindAll(need => need.count > 0);

    public void UpdateProductComplete()
    {
        if (CompleteWidget != null) CompleteWidget.Refresh([.. complete_list.Where(id => id != 0).Distinct()]);
    }

    /// <summary>Tells what a material of the recipe in the popup is.</summary>
    public void OnMaterialToolTip(int index)
    {
        if (ui_popup == null || ui_popup.info.recipe?.materials.Get(index) is not { } part) return;
        if (GameDatabaseSearch.Recipe(part.id) is not { } made) return;
        UIWidgetToolTip.Instance.Begin().AddTitle(made.name, made.player_rank, false).AddLine()
            .AddContents(made.script != "" ? made.script : made.information).End()
            .Show(ui_popup.info.items[index], UIPopupFactoryBase.TooltipOffset);
    }
}
