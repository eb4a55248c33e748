using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// An islander's shop whose offers are drawn on the device, saved with the building and renewed every few hours.
/// </summary>
public abstract class BuildingWorkRenewingShop : BuildingWorkFeature
{
    public int refresh_hour;

    /// <summary>The next renewal, in ticks of the server's clock; 0 before the first.</summary>
    [Runtime] public long time;
    [Runtime] public List<ITEM> list = [];
    [Runtime] public int slot_count;
    /// <summary>There are offers that the player has not seen.</summary>
    [Runtime] public bool isNew;

    NPCWidget? notice;
    int _dueFlag;

    public class ITEM : ShelfOffer
    {
        public bool sold_out;
        public KZMType currency;

        public override int Currency => (int)currency;
        public override bool IsSoldOut => sold_out;
        public bool IsEmpty => id < 1;
    }

    /// <param name="Mark">The bubble that tells of offers not yet seen.</param>
    /// <param name="Opened">What the popup publishes when it opens.</param>
    /// <param name="Due">Set while a renewal is due.</param>
    public record Terms(KZMType Currency, string Popup, string Mark, GameEvent.BEHAVIOUR Opened, TownStateID Due);

    public abstract Terms Shop { get; }
    public long TicksLeft => time - Now;

    protected static long Now => SyncTimeControl.Instance.date_time_now;
    protected static EventManager Calendar => EventManager.Instace;
    protected virtual bool IsTrading => SceneTown.owner;
    bool IsSelected => SceneTown.objectSelected.Value == building;

    public abstract int GetStartSlot();

    /// <returns>Whether any slot was filled.</returns>
    protected abstract bool FillSlots();

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        slot_count = GetStartSlot();
        _dueFlag = TownState.Instance.GetHandle(Shop.Due);
        GameEvent.onLoadComplete.Subscribe(_ => SelectRecipe()).AddTo(this);
        GameEvent.Receive(Shop.Opened).Subscribe(_ => MarkSeen()).AddTo(this);
        Observable.Interval(TimeSpan.FromMinutes(1))
            .Where(_ => time > 0 && TicksLeft < 1 && SceneTown.done && !IsSelected)
            .Subscribe(_ => SelectRecipe()).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        SelectRecipe();
        ChangState();
    }

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddBoolean("IsNew", isNew).AddNumber("Time", time).AddNumber("SlotCount", slot_count)
            .AddString("List", Write(list));
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        SetNew(stream.GetBoolean("IsNew") ?? false);
        time = stream.GetLong("Time") ?? 0;
        slot_count = stream.GetInt("SlotCount") ?? GetStartSlot();
        list = Read(stream.GetString("List"));
    }

    protected static string Write(List<ITEM> offers) =>
        string.Concat(offers.Select(offer => $"[{offer.id},{offer.count},{offer.price},{offer.sold_out}],"));

    /// <summary>Offers whose time is over are not read.</summary>
    protected List<ITEM> Read(string text) => TicksLeft < 1 ? [] : StringUtility.Deserialize(text, fields => new ITEM
    {
        id = int.Parse(fields[0]),
        count = int.Parse(fields[1]),
        price = int.Parse(fields[2]),
        sold_out = bool.Parse(fields[3]),
        currency = Shop.Currency,
    });

    /// <summary>Adds slots and fills them.</summary>
    public void GrowTo(int slots)
    {
        slot_count = slots;
        SelectRecipe();
    }

    /// <summary>Renews the offers when that is due, and fills the empty slots.</summary>
    public void SelectRecipe()
    {
        if (!IsTrading) return;
        if (TicksLeft < 1) BeginPeriod();
        while (list.Count < slot_count) list.Add(new());
        if (FillSlots()) Save(false);
        ChangState();
    }

    protected virtual void BeginPeriod()
    {
        long period = refresh_hour * TimeSpan.TicksPerHour;
        if (time > 0 && !IsSelected && !UIPopupRoot.Instance.IsOpen(Shop.Popup)) SetNew(true);
        // Renewals keep the rhythm of the first, however long the player was away.
        time = time < 1 ? Now + period : time + period * ((Now - time) / period + 1);
        list = [];
    }

    public void ChangState() => TownState.Instance.SetValue(_dueFlag, IsTrading && TicksLeft < 1);

    protected ITEM Offer(int id, int count, int unitPrice) =>
        new() { id = id, count = count, price = unitPrice * count, currency = Shop.Currency };

    /// <summary>All that stands on the shelves.</summary>
    protected virtual IEnumerable<ITEM> Offered => list;
    bool IsOffered(int id) => Offered.Any(slot => slot.id == id);

    /// <summary>
    /// What is not on a shelf yet, if the table has it. A copy, since a short table has to serve several slots. An empty one leaves the slot empty.
    /// </summary>
    protected ITEM Draw(Chances<ITEM>? table) =>
        table?.Get(entry => !IsOffered(entry.id)) is { } drawn
            ? new() { id = drawn.id, count = drawn.count, price = drawn.price, currency = drawn.currency }
            : new();

    /// <summary>The rows of a shop's table that are in season, by whether they belong to a running event.</summary>
    protected static ILookup<bool, T> InSeason<T>(IEnumerable<T> rows) where T : SpecialShopData
    {
        Calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        return rows.Where(row => row.building != null && Calendar.CheckBuilding(row.building))
            .ToLookup(row => row.building!.events.Exists(Calendar.CheckActive));
    }

    /// <summary>
    /// A draw of a grade, which gives the draw of that grade's offers. What is on a shelf already is left out: some grades hold one thing only.
    /// </summary>
    protected Chances<Chances<ITEM>> ByGrade<T>(
        IEnumerable<T> rows, List<Item> weights, Func<IEnumerable<T>, Chances<ITEM>> tableOf) where T : SpecialShopData
    {
        var tables = rows.Where(row => !IsOffered(row.id)).GroupBy(row => row.grade).ToDictionary(grade => grade.Key, grade => tableOf(grade));
        var grades = new Chances<Chances<ITEM>>();
        foreach (var grade in weights)
            if (tables.TryGetValue(grade.id, out var table)) grades.Push(grade.count, table);
        return grades;
    }

    /// <summary>The goods that the player knows, shuffled; those that are on a shelf already come last.</summary>
    protected List<RecipeData> KnownGoods()
    {
        const int Shuffles = 5;
        var recipes = GameDatabase.Instance.recipes
            .FindAll(recipe => recipe.view && recipe.player_rank <= UserHelper.GetRank());
        for (int i = 0; i < Shuffles; i++) recipes.Shuffle();
        return [.. recipes.OrderBy(recipe => list.FindLastIndex(slot => slot.id == recipe.id))];
    }

    void MarkSeen()
    {
        if (!isNew) return;
        SetNew(false);
        Save(false);
    }

    void SetNew(bool unseen)
    {
        isNew = unseen;
        if (!unseen || HasCompletedWork()) SceneTownWidget.Instance.Dispose(ref notice);
        else notice = SceneTownWidget.Instance.Add(Shop.Mark, building.Object, mark, _ =>
            SceneTown.Instance.BuildingSelect(building));
    }
}
