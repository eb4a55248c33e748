using System.Numerics;
using ECS;
using Engine;
using R3;
using TOWN.ECS.Product;
using USER;
using static GameEvent.BEHAVIOUR;
using Job = TOWN.ECS.Product.Item;

namespace TOWN;

/// <summary>
/// A factory: its slots work side by side, for gold alone. Each is an entity for as long as the building.
/// </summary>
public class BuildingWorkFactory : BuildingWorkFactoryBase,
    IComponentAddedToEntityEventListener<Complete>, IComponentRemovedFromEntityEventListener<Complete>
{
    /// <summary>The goods of one slot, without a bonus.</summary>
    public const int Yield = 2;

    /// <summary>The amount that was chosen for each place of the recipe list.</summary>
    [Record]
    public class BUY
    {
        public int min_amount = 1, max_amount = 5;
        [Runtime] public Dictionary<int, int> amount = [];

        public void Set(int position, int count) => amount[position] = count;
        public int GetCount(int position) => amount[position] = amount.GetValueOrDefault(position, min_amount);
    }

    public CAPACITY capacity = new();
    public BUY buy = new();
    [Runtime] public UIPopupFactory? ui_popup;
    [Runtime] public List<Entity> list = [];

    int BUILDING_FACTORY_IDLE, BUILDING_FACTORY_COMPLETED;

    public override bool HasFinishedGoods => Slots.Any(HasComplete);
    /// <summary>-1 when the next slot only comes with <see cref="NextSlotRank"/>.</summary>
    public int NextSlotPrice => GameDatabase.FindMarketAddSlotCash(Data.id, capacity.count);
    public int NextSlotRank => GameDatabase.FindMarketSlotOpenLevel(Data.id, capacity.count);
    public IEnumerable<int> Slots => Enumerable.Range(0, list.Count);

    public Job GetItem(int slot) => entity_manager.GetComponent<Job>(list[slot]);
    public bool HasWork(int slot) => Has<Working>(slot);
    public bool HasComplete(int slot) => Has<Complete>(slot);
    public bool IsWorkingOrComplete() => Slots.Any(slot => HasWork(slot) || HasComplete(slot));
    public int GetEmptyIndex() => Slots.FirstOrDefault(slot => !HasWork(slot) && !HasComplete(slot), -1);
    public long GetAllFinishTime() => Slots.Select(slot => GetItem(slot).time).DefaultIfEmpty().Max();
    public void SettingRecipes() => recipes = [.. Data.ListedRecipes];
    public override void Unselect() => ui_popup = null;
    public override void Visit() => JoinGroup();

    public long GetDuration(RecipeData? recipe) =>
        Reduced(recipe, BuffHelper.ReduceTimeInFactory(User.me, Data.id, TicksOf(Now)));

    bool Has<T>(int slot) where T : IComponent =>
        slot >= 0 && slot < list.Count && entity_manager.HasComponent<T>(list[slot]);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        BUILDING_FACTORY_IDLE = HandleOf(TownStateID.BUILDING_FACTORY_IDLE);
        BUILDING_FACTORY_COMPLETED = HandleOf(TownStateID.BUILDING_FACTORY_COMPLETED);
        ChangeState();
    }

    public override void Load()
    {
        SettingRecipes();
        capacity.total = GameDatabase.FindMarketSlotTotalCount(Data.id);
        GrowTo(GameDatabase.FindMarketSlotCount(Data.id, UserHelper.GetRank()));
        GameEvent.Receive(RANK_UP).Subscribe(rankUp => OnRankUp(rankUp.id)).AddTo(this);
        JoinGroup();
        base.Load();
    }

    void JoinGroup() => building.Carry(new ECS.BuildingWorkFactory(this)
    {
        BUILDING_FACTORY_IDLE = BUILDING_FACTORY_IDLE,
        BUILDING_FACTORY_COMPLETED = BUILDING_FACTORY_COMPLETED,
    });

    protected override void OnDestroy()
    {
        foreach (var entity in list)
        {
            entity_manager.UnsubscribeOnComponentAddedToEntity(entity, this);
            entity_manager.UnsubscribeOnComponentRemovedFromEntity(entity, this);
            entity_manager.DestroyEntity(entity);
        }
        list.Clear();
    }

    void OnRankUp(int rank)
    {
        int free = GameDatabase.FindMarketSlotCount(Data.id, rank);
        if (free <= capacity.count) return;
        GrowTo(free);
        Save(false);
    }

    void GrowTo(int count)
    {
        while (list.Count < count) AddEntity();
        capacity.count = list.Count;
        if (ui_popup != null) ui_popup.work.Build(this);
    }

    void AddEntity()
    {
        var entity = entity_manager.CreateEntity();
        entity_manager.AddComponent(entity, new Job());
        entity_manager.SubscribeOnComponentAddedToEntity(entity, this);
        entity_manager.SubscribeOnComponentRemovedFromEntity(entity, this);
        list.Add(entity);
    }

    public override void Save(IData stream) => stream
        .AddNumber("Count", capacity.count)
        .AddDataList("items", [.. Slots.Select(GetItem).Select(job => NewRecord()
            .AddNumber("ID", job.id)
            .AddNumber("Count", job.count)
            .AddNumber("Time", job.time))])
        .AddDataList("buys", [.. buy.amount.Select(chosen => NewRecord()
            .AddNumber("Index", chosen.Key)
            .AddNumber("Count", chosen.Value))]);

    public override void Load(IData stream)
    {
        var jobs = stream.GetDataList("items")?.ConvertAll(ReadJob) ?? [];
        GrowTo(Math.Max(stream.GetInt("Count") ?? 0, jobs.Count));
        foreach (var (slot, job) in jobs.Index().Where(one => one.Item.id > 0))
        {
            GetItem(slot).Set(job);
            if (job.time > Now) entity_manager.AddComponent(list[slot], new Working());
            else entity_manager.AddComponent(list[slot], new Complete());
        }
        foreach (var chosen in stream.GetDataList("buys") ?? [])
            buy.Set(chosen.GetInt("Index") ?? 0, chosen.GetInt("Count") ?? buy.min_amount);
    }

    public override SceneObject? OpenPopup()
    {
        SettingRecipes();
        // A popup that closes for it may unselect the building.
        var popup = ui_popup = UIPopupRoot.Activate<UIPopupFactory>(UIPopupFactory.Layout)!;
        popup.Open(this);
        return popup.Object;
    }

    /// <summary>
    /// Starts a recipe in the first empty slot and answers that slot; -1 when the player was told why not.
    /// </summary>
    public int Register(RecipeData recipe)
    {
        int slot = GetEmptyIndex();
        if (slot < 0)
        {
            UIToast.Message(Localization.Get("285 No basket is free. Collect..."));
            return -1;
        }
        if (!AssetHelper.CheckCurrency(KZMType.Gold, recipe.make_gold)) return -1;
        long end = Now + GetDuration(recipe);
        GetItem(slot).Set(new() { id = recipe.id, count = 1, time = end, data = recipe });
        entity_manager.AddComponent(list[slot], new Working());
        GameEvent.Publish(GOLD_USE, count: recipe.make_gold);
        GameEvent.Publish(GOODS_ORDER, recipe.id, 1);
        GameEvent.Publish(FACTORY_REGISTER, Data.id);
        Save(false);
        ChangeState();
        return slot;
    }

    public virtual void OnEntityAdded(object sender, Entity entity, Complete component)
    {
        int slot = list.IndexOf(entity);
        if (ui_popup != null) ui_popup.ShowFinished(slot);
        if (CompleteWidget != null) CompleteWidget.Add(GetItem(slot).id);
        ChangeState();
        TellWorkCenter();
    }

    /// <summary>Sends the goods of a finished slot to the barn. False when there are none, or no room.</summary>
    public bool Collect(int slot, Vector3 from)
    {
        if (!HasComplete(slot) || !AssetHelper.CheckBarn()) return false;
        int id = GetItem(slot).id;
        int exp = AssetHelper.GetRewardEXP(id) * GetItem(slot).count;
        bool bonus = Lucky(BuffHelper.BonusObtainInFactory(User.me, Data.id, TicksOf(Now)));
        SetCompleteClear(slot);
        Save(false);
        GameEvent.Publish(GOODS_OBTAIN, id, bonus ? Yield + 1 : Yield, from);
        GameEvent.Publish(EXP_OBTAIN, 0, exp, from);
        GameEvent.Publish(GOOD_OBTAIN_IN_FACTORY, count: 1);
        TellWorkCenter();
        return true;
    }

    // At once, or a second tap in the same frame would be paid again.
    public void SetCompleteClear(int slot) => entity_manager.RemoveComponentImmediate<Complete>(list[slot]);

    public virtual void OnEntityRemoved(object sender, Entity entity)
    {
        int slot = list.IndexOf(entity);
        if (ui_popup != null) ui_popup.work.SetEmpty(slot);
        if (CompleteWidget != null) CompleteWidget.Remove(GetItem(slot).id);
        GetItem(slot).Clear();
        ChangeState();
    }

    public void CollectByCash(int slot)
    {
        if (!HasWork(slot)) return;
        var job = GetItem(slot);
        long asked = Now;
        int price = PriceToFinish(job);
        if (UIPopupBase.IsTutorial) Finish();
        else Cash.AskToFinish(price, Finish);

        void Finish()
        {
            // It may have finished by itself while the question stood.
            if (!HasWork(slot)) return;
            job.time = asked;
            Cash.Spend(price, "마켓 상품 즉시완료", job.id, this);
            Save(false);
        }
    }

    public void UseSandglass(int slot, Action? used)
    {
        if (!HasWork(slot) || !SpendSandglass()) return;
        GetItem(slot).time -= SandglassSeconds;
        Save(false);
        used?.Invoke();
    }

    public void AddSlot()
    {
        int price = NextSlotPrice, before = capacity.count;
        if (before >= capacity.total || price < 0) return;
        Cash.AskToAddSlot(price, () =>
        {
            // A new level may have brought the slot while the question stood.
            if (capacity.count != before) return;
            GrowTo(before + 1);
            GameEvent.Publish(CASH_USE, count: price);
            GameEvent.Publish(FACTORY_MAKE_SLOT_ADD, Data.id, 1);
            Cash.Record(price, "마켓 슬롯 확장", this).AddNumber("index", capacity.count).AddID(Data.id)
                .Send(immediate: true);
            Save(false);
        });
    }

    public override void ShortenForUpgrade()
    {
        foreach (var job in Slots.Where(HasWork).Select(GetItem)) job.time -= GetDurationForUpgradeTimeRemove(job.data);
        Save(false);
    }

    public override void ChangeState()
    {
        TownState.Instance.SetValue(BUILDING_FACTORY_IDLE, !IsWorkingOrComplete());
        TownState.Instance.SetValue(BUILDING_FACTORY_COMPLETED, HasFinishedGoods);
        UpdateParticle();
    }

    public void UpdateParticle() =>
        Execute(!SceneTown.owner ? action.@default : IsWorkingOrComplete() ? action.play : action.idle);

    public void SetBuyAmount(int position, bool up)
    {
        int amount = buy.GetCount(position) + (up ? 1 : -1);
        if (amount < buy.min_amount || amount > buy.max_amount) return;
        buy.Set(position, amount);
        if (ui_popup == null) return;
        ui_popup.list.ChangeAmount(position, amount, amount <= buy.min_amount, amount >= buy.max_amount);
    }

    public void OnToolTip(int id)
    {
        if (ui_popup == null || GameDatabaseSearch.Recipe(id) is not { } recipe) return;
        if (ui_popup.list.GetSelectItem() is not { } entry) return;
        UIPopupFactoryBase.BeginTooltip(recipe, (int)GetDuration(recipe), factory: true)
            .End().Show(entry, UIPopupFactoryBase.TooltipOffset);
    }
}
