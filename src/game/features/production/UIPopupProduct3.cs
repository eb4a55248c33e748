using System.Collections;
using System.Numerics;
using Engine;
using Job = TOWN.ECS.Product.Item;

namespace TOWN;

/// <summary>
/// A workshop's recipes, its queue and its shelf. Cards, boxes and places are named by their numbers.
/// </summary>
public partial class UIPopupProduct3() : UIPopupFactoryBase(levels => levels.distinct_product)
{
    public const string Layout = "town_product";

    const float AdvanceSeconds = 1;
    const float BobSeconds = 1.5f, BobRest = 2, BobStagger = .2f, BobHeight = 35;

    public LIST list = new();
    public INFO info = new();
    public WORK work = new();
    public COMPLETE complete = new();
    public NPC npc = new();

    readonly List<Engine.Sequence> sequences = [];
    BuildingWorkProduct4 building = null!;
    /// <summary>The touch that has opened the popup is still held.</summary>
    bool skip_collect;
    long _secondShown;

    protected override BuildingWorkFactoryBase Shown => building;
    protected override RecipeList Recipes => list;
    protected override List<BuildingBase> Kin => MembersOf(SceneTownGroup.Instance.product);
    protected override SceneObject? FirstFinished => complete.GetItem(building.complete_list.FindIndex(id => id > 0));

    bool IsRunning => building.entitys.Count > 0 && !building.bAnimationWait;

    public void Open(BuildingWorkProduct4 workshop)
    {
        building = workshop;
        skip_collect = Input.AnyHeld;
        list.Build(workshop.recipes);
        info.Build(workshop.recipes[Math.Max(0, list.Marked)], workshop);
        BeginShowing();
        ShowQueue();
        complete.Build(workshop);
        StartCompleteTween();
        npc.init();
        OnSelectRecipe(list.list[Math.Max(0, list.Marked)]);
    }

    protected override void ShowNewRecipes()
    {
        int chosen = list.SelectIndex;
        building.SetList();
        base.ShowNewRecipes();
        list.Select(chosen);
    }

    protected override void OnDisable() => SequenceClear();

    protected override void Update()
    {
        skip_collect &= Input.AnyHeld;
        if (building != null && !IsTutorial && Now != _secondShown) ShowTime();
    }

    void ShowTime()
    {
        _secondShown = Now;
        if (!IsRunning) return;
        var job = building.list[0];
        work.SetWorkingAuto(job);
        if (work_info.main.Active) work_info.Setting(job, building.GetDuration(job.data, job.duration, Now));
    }

    protected override IEnumerator _Unlock()
    {
        // Goods that are collected meanwhile may bring a level, which has a list of its own.
        var opened = list.unlockable_list;
        yield return base._Unlock();
        foreach (int id in opened) list.SetNew(list.list[list.GetItemIndex(id)]);
        OnSelectRecipe(list.list[list.Marked >= 0 ? list.Marked : list.GetItemIndex(opened[0])]);
    }

    /// <summary>Shows the queue at rest, cutting an advance short.</summary>
    public void ShowQueue()
    {
        StopRoutine(nameof(_WorkPlay));
        building.bAnimationWait = false;
        if (building.entitys.Count == 0) work_info.Close();
        work.Build(building);
    }

    /// <summary>The head has begun: it slides from the first box into the machine, and the others follow.</summary>
    public void ShowStart()
    {
        work_info.Close();
        building.bAnimationWait = true;
        StopRoutine(nameof(_WorkPlay));
        StartRoutine(nameof(_WorkPlay));
    }

    IEnumerator _WorkPlay()
    {
        work.PlayAnim(building);
        yield return AdvanceSeconds;
        ShowQueue();
    }

    public void ShowOrdered(Job job)
    {
        int box = building.list.Count - (IsRunning ? 2 : 1);
        if (building.bAnimationWait) work.SetReservation(box, job.id);
        else ShowQueue();
        work.SetIconPunchScale(box);
        anim.AddProduct(job.id, list.list[list.GetItemIndex(job.id)], work.list[box]);
        RefreshCounts();
    }

    public override void RefreshCounts()
    {
        list.RefreshCount();
        info.Build(info.recipe!, building);
    }

    public void ShowShelf()
    {
        complete.Build(building);
        ResetCompleteTween();
    }

    /// <summary>Puts what has just been finished on the shelf, if anything has.</summary>
    public void ShowArrival()
    {
        if (!complete.is_need_update) return;
        complete.is_need_update = false;
        complete.SetComplete(complete.update_index, complete.update_recipe_id);
        complete.SetIconPunchScale(complete.update_index);
        anim.AddProduct(complete.update_recipe_id, work.working_item, complete.list[complete.update_index]);
        npc.complete();
        ResetCompleteTween();
    }

    public void StartCompleteTween() => RestartBobbing(first: true);
    public void ResetCompleteTween() => RestartBobbing(first: false);

    void RestartBobbing(bool first)
    {
        StopRoutine(nameof(_CompleteTween));
        SequenceClear();
        StartRoutine(nameof(_CompleteTween), first);
    }

    public void SequenceClear()
    {
        foreach (var sequence in sequences) sequence.Kill();
        sequences.Clear();
    }

    // Finished goods hop one after the other: at once when the popup opens, after a rest when the shelf has changed.
    IEnumerator _CompleteTween(bool first)
    {
        var holders = complete.list.ConvertAll(place => place.GetWidgetHelper().GetObject("wdg_tween")!);
        foreach (var holder in holders) holder.Position = Vector3.Zero;
        yield return first ? BobStagger : BobRest;
        foreach (var holder in holders.Where((_, place) => building.complete_list.Get(place) > 0))
        {
            var hop = holder.PunchPosition(Vector3.UnitY * BobHeight, BobSeconds, vibrato: 1);
            var sequence = Tweens.Sequence(holder).Append(hop).Wait(BobRest);
            sequence.Loops(-1);
            sequences.Add(sequence);
            yield return BobStagger;
        }
    }

    public void OnSelectRecipe(SceneObject item)
    {
        var recipe = list.RecipeOf(item);
        if (IsLockSelectRecipe || RecipeList.IsLocked(recipe)) return;
        list.Select(list.list.IndexOf(item));
        info.Build(recipe, building);
    }

    public void OnRegister(SceneObject item)
    {
        list.Unmark(item);
        building.Register(list.list.IndexOf(item));
    }

    /// <summary>A recipe's picture was carried somewhere: the queue takes it as an order.</summary>
    public void OnDropRecipe(SceneObject item, UIProductItem carried)
    {
        if (IsLockSelectRecipe || !carried.IsOver(work.working_item.Parent!)) return;
        OnSelectRecipe(item);
        OnRegister(item);
    }

    public void OnCollect(SceneObject item)
    {
        int place = StringUtility.GetID(item.Name);
        if (skip_collect || IsLockCollect || !building.Collect(place, FlightStart(item))) return;
        complete.SetEmpty(place);
        ResetCompleteTween();
        RefreshCounts();
        Collected();
    }

    public void OnAddSlotCapacity()
    {
        if (!IsTutorial) building.AddSlotCapacity();
    }

    public void OnAddCompleteCapacity()
    {
        if (!IsTutorial) building.AddCompleteCapacity();
    }

    public void OnQuickComplete()
    {
        building.QuickComplete();
        work_info.Close();
    }

    public void OnSandglass()
    {
        int state = 0;
        building.UseSandglass(ref state);
        if (state == 0) return;
        toast.Add(work.working_item);
        ShowTime();
    }

    public void OnWorkInfo()
    {
        if (!IsRunning) return;
        if (work_info.main.Active) work_info.Close();
        else work_info.Open(work.working_item.WorldPosition, 0);
        ShowTime();
    }

    public void OnToolTip(SceneObject item)
    {
        var recipe = list.RecipeOf(item);
        var tooltip = BeginTooltip(recipe, building.GetDurationInt(recipe, 0, Now), factory: false);
        if (!RecipeList.IsLocked(recipe))
            tooltip.AddLine().AddSource(
                recipe.materials.ConvertAll(part => AssetHelper.GetResource(part.id)),
                recipe.materials.ConvertAll(part => AssetHelper.GetCount(part.id)),
                recipe.materials.ConvertAll(part => part.count));
        tooltip.End().Show(item, TooltipOffset);
    }

    public void OnMaterialTooltip(SceneObject item)
    {
        if (Lacking(item) == null) building.OnMaterialToolTip(Array.IndexOf(info.items, item));
    }

    /// <summary>A material that is missing leads to where it is made.</summary>
    public void OnMaterialDetail(SceneObject item)
    {
        if (!IsTutorial && Lacking(item) is { } need) UIPopupItemDetail.Show(need, RefreshCounts);
    }

    Item? Lacking(SceneObject item)
    {
        var part = info.recipe!.materials[Array.IndexOf(info.items, item)];
        return AssetHelper.GetCount(part.id) < part.count ? new(part.id, part.count) : null;
    }
}
