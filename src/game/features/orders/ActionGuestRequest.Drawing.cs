using Engine;
using USER;

namespace TOWN;

// Who orders what.
public partial class ActionGuestRequest
{
    const int FallbackGood = 33018;
    const int Dish = 21, Product = 22, Seafood = 29;
    /// <summary>From this level no two open orders of a map ask for the same good.</summary>
    const int VariedFromLevel = 6;
    /// <summary>From this level a forced order may give way to the simple one.</summary>
    const int BalancedFromLevel = 10;
    /// <summary>Seconds. Drawing goods reads all recipes, so it is not tried again in every frame.</summary>
    const float PauseAfterFailure = 1;

    readonly Dictionary<int, double> _pausedUntil = [];

    /// <summary>The goods that the opening prescribes for the next order; null once it has run out.</summary>
    static List<Item>? Prescribed => TownTutorial.Instance?.service.Get(User.me.tutorial.Service)?.request
        .ConvertAll(good => new Item(good.id, good.count));

    static void CountPrescribedOrder()
    {
        if (Prescribed != null) User.me.tutorial.Service++;
    }

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (!play) return;
        for (int map = 0; map < UserHelper.GetMapCount(); map++)
        {
            if (!TryToOrder(map)) continue;
            CountPrescribedOrder();
            GameEvent.Publish(GameEvent.BEHAVIOUR.GUEST_REQUEST_ADD, map, 1);
            ChangeState();
        }
    }

    bool TryToOrder(int map)
    {
        if (Time.Now < _pausedUntil.GetValueOrDefault(map) || !UserHelper.GetMapStates().IsOpen(map)) return false;
        var guests = UserHelper.GetGuest(map);
        if (map != SceneTown.map_id) ActionGuestKick.EndWaitsInRecord(map);
        if (Control(map) is not { } control || guests.events.Count >= control.max) return false;
        int guest = SelectGuest(guests, map);
        if (guest < 0) return false;
        var goods = SelectRecipes(map);
        if (goods.Count > 0 && AddGuestEvent(map, guest, goods)) return true;
        _pausedUntil[map] = Time.Now + PauseAfterFailure;
        return false;
    }

    /// <summary>Read anew each time: the player's next level may allow another order.</summary>
    static GuestControlData? Control(int map)
    {
        var rows = GameDatabase.Instance.guest_controls;
        for (int i = rows.Count - 1; i >= 0; i--)
            if (rows[i].map == map && rows[i].rank <= UserHelper.GetRank()) return rows[i];
        return null;
    }

    /// <summary>
    /// One of the guests without an event, or -1 when that one cannot order now. It runs in most frames.
    /// </summary>
    int SelectGuest(USER.Guest guests, int map)
    {
        int free = 0;
        foreach (var item in guests.items)
            if (!HasEvent(guests, item.id)) free++;
        if (free == 0) return -1;
        int skipped = Dice.Range(0, free);
        foreach (var item in guests.items)
            if (!HasEvent(guests, item.id) && skipped-- == 0)
                return map != SceneTown.map_id || SeatToOrderFrom(item.id) != null ? item.id : -1;
        return -1;
    }

    static bool HasEvent(USER.Guest guests, int id)
    {
        foreach (var pending in guests.events)
            if (pending.id == id) return true;
        return false;
    }

    /// <summary>The guest's seat, if the guest is at ease there and nobody else in that building has ordered.</summary>
    static ServiceSlotBase? SeatToOrderFrom(int id)
    {
        var guest = SceneTown.Instance.guest.Find(id);
        if (guest == null || guest.busy) return null;
        if (!long.TryParse(guest.GetValue(GuestKey.Building), out long index)) return null;
        if (FindOrderBuilding(index) is not { } work) return null;
        ServiceSlotBase? own = null;
        foreach (var seat in work.slots)
        {
            if (seat.guest == null) continue;
            if (seat.guest.HasValue(GuestKey.Order)) return null;
            if (seat.guest == guest && seat.play) own = seat;
        }
        return own;
    }

    bool AddGuestEvent(int map, int guest, List<Item> goods)
    {
        if (map != SceneTown.map_id)
        {
            if (FreeServiceBuildings(map).GetRandom() is not (> 0 and var index)) return false;
            new GuestOrder(map, guest, index, goods).Save(slot: 0);
            return true;
        }
        if (SeatToOrderFrom(guest) is not { } seat) return false;
        Place(seat.work, seat.GetIndex(), seat.guest!, goods);
        return true;
    }

    /// <summary>The instance indexes of the buildings of a map that is not shown where a guest may order now.</summary>
    static List<long> FreeServiceBuildings(int map) =>
    [
        .. Maps.Buildings(map)
            .Where(place => place.Data is BuildingServiceData && place.IsBuilt && place.Does<BuildingWorkServiceOrder>())
            .Where(place => BuildingWorkServiceBuilding.IsOpenInRecord(place.Index))
            .Select(place => place.Index)
            .Except(GuestOrder.AllOf(map).Select(order => order.BuildingIndex)),
    ];

    /// <summary>The goods that a new order must leave to the open ones, once for each order that wants them.</summary>
    static List<int> Taken(int map) => UserHelper.GetRank() < VariedFromLevel
        ? []
        : [.. GuestOrder.AllOf(map).SelectMany(order => order.Goods).Select(good => good.id)];

    static List<RecipeData> Candidates(List<int> taken)
    {
        int level = UserHelper.GetOrderRank();
        // Nobody can fetch fish before the fishing port stands.
        bool fishes = Maps.Has<BuildingWorkFishing>();
        return GameDatabase.Instance.recipes.FindAll(recipe => recipe.view && recipe.player_rank <= level
            && !taken.Contains(recipe.id)
            && UserHelper.GetMapStates().IsOpen(recipe.map)
            && !(recipe.attribute.Contains(Seafood) && (recipe.attribute.Contains(Dish) || !fishes)));
    }

    /// <summary>The goods of a new order on this map; none when nothing fits.</summary>
    public static List<Item> SelectRecipes(int map) =>
        Prescribed ?? BuildingHelper.DrawOrder(map, UserHelper.GetRank(), Candidates(Taken(map))) ?? [];

    /// <summary>The goods of a forced order.</summary>
    List<Item> GenerateOrder()
    {
        if (Prescribed is { } prescribed) return prescribed;
        var taken = Taken(SceneTown.map_id);
        var candidates = Candidates(taken);
        if (HasEnoughSeafood(taken)) candidates.RemoveAll(recipe => recipe.attribute.Contains(Seafood));
        List<Item> goods = [];
        BuildingHelper.SetServiceRecipeList(UserHelper.GetOrderRank(), candidates, goods.AddRange);
        return UserHelper.GetRank() >= BalancedFromLevel && DrawCommonLength() == goods.Count ? [] : goods;
    }

    bool HasEnoughSeafood(List<int> taken)
    {
        int seafood = taken.Count(id =>
            AssetHelper.CheckAttribute(id, Product) && AssetHelper.CheckAttribute(id, Seafood));
        return seafood > 0 && Control(SceneTown.map_id)?.seafood <= (float)seafood / taken.Distinct().Count();
    }

    /// <summary>A number of goods, the likelier the more running orders have that many.</summary>
    int DrawCommonLength()
    {
        int longest = TownGlobalSetting.Instance.service.recipe_slot_counts.Select(slot => slot.count).Append(1).Max();
        var guest_order_rates = new Chances<int>();
        for (int length = 1; length <= longest; length++)
            guest_order_rates.Push(1 + doing.Count(item => item.order.Count == length), length);
        return guest_order_rates.Get();
    }
}
