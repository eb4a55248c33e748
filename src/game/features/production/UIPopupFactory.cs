using Engine;
using Job = TOWN.ECS.Product.Item;

namespace TOWN;

/// <summary>A factory's recipes over its slots. A card is named by its recipe, a slot by its number.</summary>
public class UIPopupFactory() : UIPopupFactoryBase(levels => levels.distinct_factory)
{
    public const string Layout = "town_factory";

    public LIST list = new();
    public WORK work = new();
    public PRESS press = new();

    BuildingWorkFactory building = null!;
    long _secondShown;

    protected override BuildingWorkFactoryBase Shown => building;
    protected override RecipeList Recipes => list;
    protected override List<BuildingBase> Kin => MembersOf(SceneTownGroup.Instance.factory);

    protected override SceneObject? FirstFinished =>
        building.Slots.Where(building.HasComplete).Select(work.GetItem).FirstOrDefault();

    public void Open(BuildingWorkFactory factory)
    {
        building = list.work = factory;
        list.Build(factory.recipes);
        work.Build(factory);
        BeginShowing();
    }

    public override void Close()
    {
        if (!IsTutorial) base.Close();
    }

    protected override void Update()
    {
        if (press.Repeats()) StepAmount(press.item!, press.isUp);
        if (building != null && Now != _secondShown) ShowTimes();
    }

    void ShowTimes()
    {
        _secondShown = Now;
        foreach (int slot in building.Slots.Where(building.HasWork)) work.SetWorkingTime(slot, building.GetItem(slot));
        // The tutorial ends the job for nothing, and shows that price.
        if (!IsTutorial && building.HasWork(work_info.SelectIndex)) FillWorkInfo(work_info.SelectIndex);
    }

    void FillWorkInfo(int slot) =>
        work_info.Setting(building.GetItem(slot), building.GetDuration(building.GetItem(slot).data));

    public void ShowFinished(int slot)
    {
        work.SetComplete(slot, building.GetItem(slot));
        work.SetIconPunchScale(slot);
        if (work_info.SelectIndex == slot) work_info.Close();
    }

    public override void RefreshCounts() => list.RefreshCount();

    public void OnRegister(SceneObject entry)
    {
        var recipe = list.RecipeOf(entry);
        list.Unmark(entry);
        int slot = building.Register(recipe);
        if (slot < 0) return;
        work.SetWorking(slot, building.GetItem(slot));
        work.SetIconPunchScale(slot);
        anim.AddProduct(recipe.id, entry, work.GetItem(slot)!);
    }

    public void OnCollect(SceneObject slot)
    {
        if (IsLockCollect || upgrade_info.main.Active) return;
        if (!building.Collect(StringUtility.GetID(slot.Name), FlightStart(slot))) return;
        RefreshCounts();
        Collected();
    }

    public void OnWorkInfo(SceneObject slot)
    {
        int index = StringUtility.GetID(slot.Name);
        if (!building.HasWork(index)) return;
        if (work_info.SelectIndex == index)
        {
            work_info.Close();
            return;
        }
        FillWorkInfo(index);
        work_info.Open(slot.WorldPosition, index);
    }

    public void OnCollectByCash()
    {
        building.CollectByCash(work_info.SelectIndex);
        work_info.Close();
    }

    public void OnSandglass() => building.UseSandglass(work_info.SelectIndex, () =>
    {
        toast.Add(work.GetItem(work_info.SelectIndex)!);
        ShowTimes();
    });

    public void OnAddSlot()
    {
        if (!IsTutorial) building.AddSlot();
    }

    public void OnLockedSlot(SceneObject slot)
    {
        if (slot.SiblingIndex < building.capacity.count) return;
        if (building.NextSlotPrice < 0) UIToast.Message(Localization.Format("production.next_basket", building.NextSlotRank));
        else OnLockedPlace();
    }

    public void OnToolTip(SceneObject entry)
    {
        list.SelectIndex = list.list.IndexOf(entry);
        if (RecipeList.IsLocked(list.RecipeOf(entry))) OnToolTipForLock(entry);
        else building.OnToolTip(list.RecipeOf(entry).id);
    }

    public void OnPlusBuyAmount(SceneObject entry) => StepAmount(entry, up: true);
    public void OnMinusBuyAmount(SceneObject entry) => StepAmount(entry, up: false);

    void StepAmount(SceneObject entry, bool up)
    {
        if (press.item == null) press.Run(up, entry);
        building.SetBuyAmount(list.list.IndexOf(entry), up);
    }

    [Record]
    public class LIST : RecipeList
    {
        const float AmountPunch = .25f;

        [Runtime] public BuildingWorkFactory work = null!;

        public SceneObject? GetSelectItem() => list.Get(SelectIndex);

        protected override void FillData(SceneObject card, RecipeData recipe, int index)
        {
            base.FillData(card, recipe, index);
            card.Name = $"{recipe.id}";
            card.GetWidgetHelper().SetWidgetVisible("wdg_working", !IsLocked(recipe))
                .SetText("txt_cost", PriceOf(recipe, 1));
            if (unlockable_list.Contains(recipe.id)) SetNew(card);
            ShowCount(card);
        }

        public void RefreshCount() => list.ForEach(ShowCount);

        void ShowCount(SceneObject card)
        {
            var recipe = RecipeOf(card);
            card.GetWidgetHelper().SetWidgetVisible("img_stock", !IsLocked(recipe))
                .SetText("txt_stock", Figures.Number(AssetHelper.GetCount(recipe.id)))
                .SetText("txt_time", StringUtility.toTime((int)work.GetDuration(recipe)));
        }

        static string PriceOf(RecipeData recipe, int amount) =>
            recipe.make_gold < 1 ? Localization.Get("23 Free") : $"{recipe.make_gold * amount:N0}";

        public void ChangeAmount(int position, int amount, bool least, bool most)
        {
            if (list.Get(position) is not { } card) return;
            card.GetWidgetHelper().SetText("txt_count", amount).SetText("txt_cost", PriceOf(RecipeOf(card), amount))
                .SetImageGray("img_left_button", least).SetImageGray("img_right_button", most);
            Punch(card, AmountPunch);
        }
    }

    [Record]
    public class WORK
    {
        const float IconPunch = .4f;
        /// <summary>A slot of this rank never comes for nothing.</summary>
        const int NoRank = 99;

        static readonly string[] Parts = ["img_box", "wdg_product_fx", "img_icon", "img_plus", "img_gauge", "img_lock"];

        /// <summary>Its children are the slots.</summary>
        public SceneObject grid = null!;

        public SceneObject? GetItem(int slot) => slot >= 0 && slot < grid.Children.Count ? grid.Children[slot] : null;
        public void SetIconPunchScale(int slot) => Punch(grid.Children[slot], IconPunch);

        /// <summary>The player's slots, the one that he can get next, and a hint of the one after.</summary>
        public void Build(BuildingWorkFactory factory)
        {
            int count = factory.capacity.count;
            foreach (var (i, slot) in grid.Children.Index())
            {
                slot.Active = i < Math.Min(count + 2, factory.capacity.total);
                if (factory.HasWork(i)) SetWorking(i, factory.GetItem(i));
                else if (factory.HasComplete(i)) SetComplete(i, factory.GetItem(i));
                else if (i < count) SetEmpty(i);
                else if (i > count) SetUnavailable(i);
                else if (factory.NextSlotPrice < 0) SetLevelLock(i, factory.NextSlotRank);
                else SetAddable(i, factory.NextSlotPrice, factory.NextSlotRank);
            }
        }

        UIWidgetHelper Show(int slot, params ReadOnlySpan<string> shown) => ShowOnly(grid.Children[slot], Parts, shown);

        public void SetEmpty(int slot) => Show(slot, "img_box");
        public void SetUnavailable(int slot) => Show(slot, "img_lock").SetText("txt_lv", "");
        public void SetLevelLock(int slot, int rank) => Show(slot, "img_lock").SetText("txt_lv", Figures.Level(rank));

        public void SetAddable(int slot, int price, int rank) => Show(slot, "img_plus").SetText("txt_cash", Figures.Number(price))
            .SetWidgetVisible("img_plus_bg", rank < NoRank)
            .SetText("txt_free_at", Localization.Format("production.free_at", rank));

        public void SetComplete(int slot, Job job) => Show(slot, "img_box", "wdg_product_fx", "img_icon")
            .SetAtlasImage("img_icon", AssetHelper.GetResource(job.id));

        public void SetWorking(int slot, Job job)
        {
            Show(slot, "img_box", "img_icon", "img_gauge").SetAtlasImage("img_icon", AssetHelper.GetResource(job.id));
            SetWorkingTime(slot, job);
        }

        public void SetWorkingTime(int slot, Job job) =>
            grid.Children[slot].GetWidgetHelper().SetText("txt_time", TimeLeft(job))
                .SetImageFill("img_fill", Done(job));
    }

    /// <summary>An amount button that is held steps again and again.</summary>
    [Record]
    public class PRESS
    {
        public float start_delay = .4f, interval = .15f;
        [Runtime] public bool isUp;
        /// <summary>The card whose button is held.</summary>
        [Runtime] public SceneObject? item;

        float timer;

        public void Run(bool up, SceneObject entry)
        {
            isUp = up;
            item = entry;
            timer = start_delay;
        }

        public void Stop() => item = null;

        /// <summary>Asked in every frame: whether the next step is due.</summary>
        public bool Repeats()
        {
            if (!Input.AnyHeld) Stop();
            if (item == null || (timer -= Time.Delta) > 0) return false;
            timer = interval;
            return true;
        }
    }
}
