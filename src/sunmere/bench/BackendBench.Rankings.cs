using System.Text.Json.Nodes;
using Backend;
using Engine;

namespace Sunmere;

static partial class BackendBench
{
    static readonly (string Key, object Attributes)[] Lists =
    [
        ("LOAD_LIKE_RANKING3", new { }),
        ("LOAD_LIKE_RANKING2", new { }),
        ("LOAD_HALL_OF_FAME", new { id = "" }),
        ("LOAD_TRENDING_UP2", new { count = 5 }),
        ("LOAD_PR_LIST", new { @operator = "reset" }),
        ("LOAD_TOWN_RANKING2", new { map = 0 }),
        ("LOAD_LIKE_RANKING", new { GROUP = 1 }),
    ];

    static void Rankings(string database, int players)
    {
        var now = DateTime.UtcNow;
        using var server = new Server(database, Resources.Root) { Clock = () => now, HasOneOwner = false };
        var player = new WirePlayer("rival", server.Answer).SignIn();
        var crowd = Enumerable.Range(0, players).Select(number => $"f{number:x23}").ToList();
        Settle(database, crowd);
        // Every town is scored in this month and in the last.
        foreach (var moment in new[] { now.AddMonths(-1), now })
        {
            now = moment;
            foreach (var (number, id) in crowd.Index())
                server.ActAs(crowd[(number + 1) % players], "LIKE_SEND2",
                    new JsonObject { ["receiverID"] = id, ["score"] = 1 + number % 5 });
        }
        foreach (var (key, attributes) in Lists)
            Bench.Report($"backend.rankings.{key}", Bench.Time(100, () => player.Ask(key, attributes)).Median, "ms", atMost: 10);
    }

    static void Settle(string database, List<string> crowd)
    {
        using var store = Store.AsItIs(database);
        store.Transact(() => crowd.Index().Sum(town =>
        {
            store.Run("INSERT INTO player VALUES (?1, ?1, ?1, 0)", town.Item);
            return store.Run("INSERT INTO part VALUES (?1, 'USER_Info', ?2, '')", town.Item,
                $$"""{"name": "Rival", "rank": 9, "town_rank": {{1 + town.Index % 13}}, "town_exp": {{town.Index}}}""");
        }));
    }
}
