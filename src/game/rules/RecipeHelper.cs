using Engine;
using TOWN;
using USER;

/// <summary>
/// The goods that the player is asked for and lacks, the recipes open at a level, and the stall of the rich friend. Each list of requests is
/// refilled by the next call.
/// </summary>
public static class RecipeHelper
{
    const int Offers = 4, MostPerOffer = 3, TicksBetweenOffers = 1000;

    static readonly List<int> all_requests = [], guest_requests = [], airport_requests = [], cruise_requests = [];
    static RANK_RECIPE? rank_recipe;

    static RecipeHelper() => World.Emptied += static () => rank_recipe = null;

    public static List<int> GetGuestOrder()
    {
        var orders = ActionGuestRequest.Instance != null ? ActionGuestRequest.Instance.doing : [];
        return Lacking(guest_requests, orders.SelectMany(one => one.order).Select(line => (line.id, line.count)));
    }

    public static List<int> GetAirportRequest()
    {
        var airport = SceneTown.Instance != null ? SceneTown.Instance.FindBuildingWorkAirport() : null;
        var boxes = airport != null && airport.state == BuildingWorkAirport2.STATE.READY ? airport.boxs : [];
        return Lacking(airport_requests, boxes.Select(box => (box.recipe.id, box.recipe.total - box.recipe.count)));
    }

    public static List<int> GetCruiseRequest()
    {
        var cruise = SceneTown.Instance != null ? SceneTown.Instance.FindBuildingWorkCruise() : null;
        var boxes = cruise != null && cruise.state == BuildingWorkCruise.STATE.WAIT ? cruise.boxs : [];
        return Lacking(cruise_requests, boxes.Select(box => (box.item.id, box.item.total - box.item.count)));
    }

    public static List<int> GetAllRequest() => Refill(all_requests, [.. GetGuestOrder(), .. GetAirportRequest(), .. GetCruiseRequest()]);

    static List<int> Lacking(List<int> list, IEnumerable<(int Id, int Count)> wanted) =>
        Refill(list, wanted.Where(goods => AssetHelper.GetCount(goods.Id) < goods.Count).Select(goods => goods.Id));

    static List<int> Refill(List<int> list, IEnumerable<int> ids)
    {
        list.Clear();
        list.AddRange(ids.Distinct());
        return list;
    }

    public static List<RecipeData> GetRankRecipes(int rank, bool is_only_view)
    {
        if (rank_recipe?.rank != rank || rank_recipe.tables != GameDatabase.Instance) rank_recipe = new(rank);
        return rank_recipe.GetList(is_only_view);
    }

    /// <summary>Renews the rich friend's stall when its time is up: first with what the player lacks, then with any open recipe.</summary>
    public static void SetRichFriendsMarketList()
    {
        long now = SyncTimeControl.Instance.date_time_now;
        var friend = User.me.rich_friend;
        if (now < friend.market.time) return;
        friend.market.items = [.. OfferedGoods().Take(Offers).Select(Offer)];
        friend.market.time = now + TownGlobalSetting.Instance.market.rich_refresh_time * TimeSpan.TicksPerMinute;
        friend.isChanged = true;
        GameSparksContents.Instance.market.LoadRichTrade();

        RichFriend.MARKET.ITEM Offer(int id, int place)
        {
            int count = Dice.Range(1, MostPerOffer + 1);
            // Before the market has told its prices, the table's hold: nothing is given away.
            int price = GameDatabaseSearch.MarketPrice(id)?.min ?? GameDatabaseSearch.Item(id)?.trade_min ?? 0;
            return new() { id = id, count = count, cost = price * count, time = now + TicksBetweenOffers * place, buy = "" };
        }
    }

    static IEnumerable<int> OfferedGoods()
    {
        // What a friend's plane and ship ask for is not asked of the player.
        List<int> requests = SceneTown.owner ? GetAllRequest() : [];
        requests.Shuffle();
        foreach (int id in requests) yield return id;
        List<RecipeData> recipes = [.. GetRankRecipes(User.me.info.Rank, is_only_view: true)];
        while (recipes.Count > 0)
        {
            recipes.Shuffle();
            foreach (var recipe in recipes) yield return recipe.id;
        }
    }

    /// <summary>The recipes that a player level has opened.</summary>
    public class RANK_RECIPE(int rank)
    {
        public readonly int rank = rank;
        /// <summary>The host may offer newer ones while the game runs.</summary>
        public readonly GameDatabaseImpl tables = GameDatabase.Instance;
        public readonly List<RecipeData> view_list = Open(rank, view: true), not_view_list = Open(rank, view: false);

        /// <summary>The list of the visible ones is shared; that of all is new.</summary>
        public List<RecipeData> GetList(bool is_only_view) => is_only_view ? view_list : [.. view_list, .. not_view_list];

        static List<RecipeData> Open(int rank, bool view) =>
            GameDatabase.Instance.recipes.FindAll(recipe => recipe.player_rank <= rank && recipe.view == view);
    }
}
