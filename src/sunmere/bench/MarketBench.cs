using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json.Nodes;
using Backend;
using Engine;

namespace Sunmere;

/// <summary>
/// What the market promises: nothing is sold or paid twice, browsing is quick, and selling on is no trade.
/// </summary>
static class MarketBench
{
    const string Family = "MARKET_EVENTS";
    const int Traders = 50, Slots = 4, Coconut = 33018, FairPrice = 20;

    /// <summary>share=0.1 runs a tenth of the kills.</summary>
    [Bench("market")]
    static void Run(Arguments arguments)
    {
        var folder = Directory.CreateTempSubdirectory("sunmere-");
        try
        {
            Trade(folder.FullName, Math.Max(1, (int)(10 * arguments.Number("share", 1))));
            Browse(Path.Combine(folder.FullName, "crowd.db"), stalls: 10_000);
            Resell();
        }
        finally { folder.Delete(recursive: true); }
    }

    static void Trade(string home, int kills)
    {
        var told = new Acknowledged();
        var traders = Enumerable.Range(0, Traders).Select(i => new Trader($"trader {i}", told)).ToList();
        for (int left = kills; left >= 0; left--)
        {
            using var host = new ServingHost(home);
            traders.ForEach(trader => trader.Join(host.Post));
            if (left == 0) traders.ForEach(trader => trader.CollectAll());
            else TradeUntilKilled(traders, host.Process);
        }

        // Nobody has sent a receipt, so all that the back end has ever handed out is still owed, beside what was paid and offered for it.
        using var store =
            Backend.Store.AsItIs(Directory.GetFiles(home, "backend.db", SearchOption.AllDirectories).Single());
        var owed = store.All("SELECT player, name, reward ->> 'itemID' FROM claim WHERE reward ->> 'value' > 0", row =>
            (Player: row.GetString(0), Name: row.GetString(1), Item: row.GetInt32(2)));
        int sold = owed.Count(claim => claim.Item == Coconut), collected = owed.Count - sold;
        var names = owed.Select(claim => claim.Name).ToHashSet();
        Bench.Report("market.kills", kills, "times");
        Bench.Report("market.sold", sold, "slots", atLeast: kills);
        // Who asks again is told the same name again, and books it once.
        Bench.Report("market.twice", owed.Count - owed.Distinct().Count(), "claims", atMost: 0);
        Bench.Report("market.uncollected", Math.Abs(sold - collected), "sales", atMost: 0);
        Bench.Report("market.lost", told.Claims.Count(claim => !names.Contains(claim)), "claims", atMost: 0);
        Bench.Report("market.false-prices", told.Cheats.Count, "taken", atMost: 0);
    }

    static void TradeUntilKilled(List<Trader> traders, Process host)
    {
        var busy = traders.ConvertAll(trader =>
            Task.Factory.StartNew(trader.TradeUntilTheHostIsGone, TaskCreationOptions.LongRunning));
        Thread.Sleep(Random.Shared.Next(1500, 3000));
        host.Kill();
        Task.WaitAll(busy);
    }

    /// <summary>What the back end has said yes to.</summary>
    sealed class Acknowledged
    {
        public ConcurrentBag<string> Claims { get; } = [];
        public ConcurrentBag<string> Cheats { get; } = [];
    }

    /// <summary>Tries a false price first, and sends everything twice.</summary>
    sealed class Trader(string name, Acknowledged told)
    {
        WirePlayer _wire = null!;

        public void Join(Func<string, string, string> post) =>
            (_wire ??= new WirePlayer(name, post).SignIn()).Post = post;

        public void TradeUntilTheHostIsGone()
        {
            try
            {
                for (; ; )
                {
                    Sell(Random.Shared.Next(Slots));
                    Buy();
                    Twice(new { handler = "MARKET_Receive", _index = Random.Shared.Next(Slots) });
                }
            }
            catch (HttpRequestException e) when (e.StatusCode == null) { }
        }

        public void CollectAll()
        {
            foreach (var sale in _wire.Ask(Family, new { handler = "MARKET_Receive_All" })["_list"]!.AsArray())
                told.Claims.Add((string)sale!["claim"]!);
        }

        void Sell(int slot)
        {
            if ((int)_wire.Ask(Family, Offer(1_000_000))["result"]! == 0) told.Cheats.Add(name);
            Twice(Offer(FairPrice));

            object Offer(int cost) => new
            {
                handler = "MARKET_Register",
                _index = slot,
                _id = Coconut,
                _count = 1,
                _cost = cost,
                _publish = 1
            };
        }

        // Everybody takes the first offer that he sees, so that many reach for the same one.
        void Buy()
        {
            var (seller, slot) = (from stall in Stalls(_wire)
                                  let owner = (string)stall!["PlayerId"]!
                                  from offer in stall["items"]!.AsArray().Index()
                                  where !IsNeighbour(owner)
                                      && (int)offer.Item!["id"]! == Coconut && (string?)offer.Item["buy"] == ""
                                  select (owner, offer.Index)).FirstOrDefault();
            if (seller == null) return;
            if ((int)_wire.Ask(Family, Purchase(1))["return_code"]! == 0) told.Cheats.Add(name);
            Twice(Purchase(FairPrice));

            object Purchase(int cost) =>
                new
                {
                    handler = "MARKET_Buy",
                    _market_id = seller,
                    _item_index = slot,
                    _item_id = Coconut,
                    _item_count = 1,
                    _item_cost = cost
                };
        }

        void Twice(object request)
        {
            string body = _wire.Body(Family, request);
            for (int i = 0; i < 2; i++)
                if ((string?)_wire.Reply(Family, body)["scriptData"]?["claim"] is { } claim) told.Claims.Add(claim);
        }
    }

    static bool IsNeighbour(string player) => player.StartsWith("0000000000000000", StringComparison.Ordinal);

    static JsonArray Stalls(WirePlayer player) =>
        player.Ask(Family, new { handler = "LOAD_Market", _auth_token = "", _count = 30 })["Market"]!.AsArray();

    static void Browse(string database, int stalls)
    {
        Crowd(database, stalls);
        using var server = new Server(database, Resources.Root);
        var player = new WirePlayer("browser", server.Answer).SignIn();
        Bench.Report("market.browse.stalls", Stalls(player).Count, "stalls", atLeast: 10);
        Bench.Report("market.browse.median", Bench.Time(500, () => Stalls(player)).Median, "ms", atMost: 5);
    }

    /// <summary>Written in one transaction: signing so many in would take minutes.</summary>
    static void Crowd(string database, int stalls)
    {
        using var store = Backend.Store.Open(database);
        long now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        store.Transact(() => Enumerable.Range(0, stalls).Sum(number =>
        {
            string id = $"f{number:x23}";
            store.Run("INSERT INTO player VALUES (?1, ?1, ?1, 0)", id);
            store.Run("INSERT INTO part VALUES (?1, 'USER_Info', ?2, '')", id, """{"name": "Seller", "rank": 9}""");
            return Enumerable.Range(0, Slots).Sum(place => store.Run(
                "INSERT INTO stall_slot VALUES (NULL, ?1, 0, ?2, ?3, 1, ?4, ?5, 1, 1, 0)",
                id, place, Coconut, FairPrice, now - Random.Shared.Next((int)TimeSpan.MillisecondsPerDay / 2)));
        }));
    }

    /// <summary>
    /// A slot of the stall earns less with goods that were bought, even from the rich friend, than with goods that were
    /// made.
    /// </summary>
    static void Resell()
    {
        GameDatabase.Instance.Initialize();
        var goods = GameDatabase.Instance.recipes.FindAll(recipe => recipe.view);
        Bench.Report("market.resale-over-making",
            goods.Max(recipe => Gain(recipe, recipe.trade_min) / Gain(recipe, CostOf(recipe))), "x", atMost: 1);

        static double Gain(RecipeData recipe, double cost) => recipe.trade_max * .9 - cost;

        static double CostOf(RecipeData recipe) =>
            (recipe.make_gold + recipe.materials.Sum(part => part.count * CostOfPart(part.id)))
            / Math.Max(1, recipe.reward_count);

        static double CostOfPart(int id) => GameDatabaseSearch.Recipe(id) is { } made ? CostOf(made) : 0;
    }
}
