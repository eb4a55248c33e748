using System.Diagnostics;
using Backend;
using Engine;

namespace Sunmere;

static partial class BackendBench
{
    const int Company = 50, LongestList = 5000, ManyNumbers = 1000, Rounds = 3;

    /// <summary>
    /// How long another player waits at most while one sends the worst that is accepted. All his friends have the largest profile, and he has
    /// the largest record.
    /// </summary>
    static void Stalls(string database)
    {
        var now = DateTime.UtcNow;
        using var server = new Server(database, Resources.Root) { Clock = () => now, HasOneOwner = false };
        var (pest, victim) = (new WirePlayer("pest", server.Answer).SignIn(), new WirePlayer("victim", server.Answer).SignIn());
        var company = Enumerable.Range(0, Company).Select(number => new WirePlayer($"friend {number}", server.Answer).SignIn()).ToList();
        foreach (var friend in company.Append(pest)) SaveTheMost(friend, "USER_Info", members => Profile(friend.Id, members));
        Befriend(database, pest, company);
        FillBoard(pest);
        foreach (string part in Common.ChangePackets.Keys.Except(["USER_Info"])) SaveTheMost(pest, part, LongLists);
        var waits = new List<(string Key, double Waited)>();
        for (int round = 0; round < Rounds; round++, now = now.AddHours(1))
            foreach (var (key, attributes) in Worst(pest))
                waits.Add((key, WaitDuring(victim, () => pest.Reply(key, pest.Body(key, attributes)))));
        // The machine may be busy with something else: what is slow is slow each time.
        int kinds = waits.Count / Rounds;
        var (worst, longest) = Enumerable.Range(0, kinds)
            .Select(kind => (waits[kind].Key, Waited: waits.Where((_, place) => place % kinds == kind).Min(wait => wait.Waited))).MaxBy(wait => wait.Waited);
        Bench.Report("backend.stall", longest, $"ms ({worst})", atMost: 100);
    }

    /// <summary>What the back end takes up while players with the largest record load it, all at once.</summary>
    static void Memory(string home)
    {
        const int Players = 8, Loads = 5;
        using var host = new ServingHost(home);
        var players = Enumerable.Range(0, Players).Select(number => new WirePlayer($"heavy {number}", host.Post).SignIn()).ToList();
        Together(Players, i =>
        {
            foreach (string part in Common.ChangePackets.Keys.Except(["USER_Info"])) SaveTheMost(players[i], part, LongLists);
            for (int load = 0; load < Loads; load++) players[i].Ask("LOAD_USER_3", WholeRecord);
        });
        Bench.Report("backend.memory", host.PeakMegabytes, "MB", atMost: 500);
    }

    static object WholeRecord => new { Data = new { list = Common.ChangePackets.Keys.Select(key => new { key, value = new { } }) } };

    static double WaitDuring(WirePlayer victim, Action request)
    {
        var asking = Task.Factory.StartNew(request, TaskCreationOptions.LongRunning);
        double longest = 0;
        do
        {
            long began = Stopwatch.GetTimestamp();
            victim.Ask("TIME_SYNC");
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(began).TotalMilliseconds);
        }
        while (!asking.IsCompleted);
        asking.Wait();
        return longest;
    }

    /// <summary>A part as large as it is accepted.</summary>
    static void SaveTheMost(WirePlayer player, string part, Func<int, object> make)
    {
        for (int size = LongestList; size > 0 && player.Error("USER_SET", WirePlayer.Batch(WirePlayer.Whole(part, make(size)))) != null;)
            size /= 2;
    }

    static object Profile(string player_id, int members) => Enumerable.Range(0, members).Select(number => KeyValuePair.Create($"m{number}", (object)1))
        .Prepend(new("player_id", player_id)).Prepend(new("name", "Heavy")).ToDictionary();

    static object LongLists(int length) =>
        new { list = Enumerable.Range(0, length).Select(id => new { id, n = 1 }), data = Enumerable.Range(0, length).Select(id => new { id, n = 1 }) };

    static void Befriend(string database, WirePlayer pest, List<WirePlayer> company)
    {
        using var store = Store.AsItIs(database);
        store.Transact(() => company.Sum(friend =>
            store.Run("INSERT INTO relation VALUES (?1, ?2, 0, 1, 0), (?2, ?1, 0, 1, 0)", pest.Id, friend.Id)
            + store.Run("INSERT INTO visit VALUES (?1, ?2, 0, 1)", pest.Id, friend.Id)
            + store.Run("INSERT INTO letter VALUES (NULL, ?2, ?1, 1), (NULL, ?2, ?1, 1)", pest.Id, friend.Id)));
        foreach (var friend in company)
            for (int i = 0; i < 4; i++)
            {
                const string Book = "GUEST_BOOK_EVENTS";
                string itemId = (string)friend.Ask(Book, new { handler = "GUEST_BOOK_ADD", receiverId = pest.Id, message = "Hello" })["result"]!["id"]!;
                store.Transact(() => Enumerable.Range(0, 20).Sum(_ => store.Run("""
                    INSERT INTO guestbook (owner, writer, root, text, preset, ts, new) VALUES (?1, ?2, ?3, 'Hello', -1, 1, 1)
                    """, pest.Id, friend.Id, itemId)));
            }
    }

    const int Scroll = 99000, ScrollPlaces = 6;

    /// <param name="empty_indexs">The places that the game believes to be empty.</param>
    static object HangScroll(int[] empty_indexs) => new
    {
        handler = "CLAN_TASK",
        @operator = "add",
        index = 0,
        box_id = Scroll,
        selected_indexs = new[] { 0, 1, 2 },
        data = new { empty_indexs },
    };

    static void FillBoard(WirePlayer player)
    {
        player.Ask("CLAN_TASK_EVENTS", new { handler = "CLAN_TASK_USER", @operator = "change_count", itemID = Scroll, count = ScrollPlaces });
        for (int place = 0; place < ScrollPlaces; place++) player.Ask("CLAN_TASK_EVENTS", HangScroll([]));
    }

    static IEnumerable<(string Key, object Attributes)> Worst(WirePlayer pest)
    {
        int[] numbers = [.. Enumerable.Range(1, ManyNumbers)];
        string[] names = [.. numbers.Select(number => $"{number}")];
        yield return ("LOAD_USER_3", WholeRecord);
        yield return ("VISIT_TOWN_5", new { visitTargetID = pest.Id });
        yield return ("USER_SET", WirePlayer.Batch(new
        {
            Type = 30,
            Key = "USER_Work",
            Time = Stopwatch.GetTimestamp(),
            Data = numbers.Select(id => new { Operator = "update", Property = "list", Index = 0, Value = new { id = 5000 - id, n = 2 } }),
        }));
        yield return ("USER_SET", WirePlayer.Batch([.. numbers.Select(id => (object)new
        {
            Type = 3,
            Key = "USER_Work",
            Time = Stopwatch.GetTimestamp(),
            Hash = 5000 - id,
            Data = new { Operator = "update", Property = "list", Index = 0, Value = new { id = 5000 - id, n = 2 } },
        })]));
        yield return ("FRIEND_EVENTS", new { handler = "LOAD_FRIEND" });
        yield return ("FRIEND_EVENTS", new { handler = "LOAD_Friend_Recommend", _level = 8 });
        yield return ("LOAD_VISITOR", new { });
        yield return ("LOAD_HEART", new { });
        yield return ("GUEST_BOOK_EVENTS", new { handler = "GUEST_BOOK_GET", playerID = pest.Id });
        yield return ("CLAN_TASK_EVENTS", HangScroll(numbers));
        yield return ("RECEIVE_MAIL_ALL", new { _index_list = numbers[..50] });
        yield return ("REWARD_REMOVE_FROM_QUEUE", new { rewardID = names });
        yield return ("REWARD_GET_ALL_FROM_QUEUE", new { });
        yield return ("ITEM_BOOK2", new { @operator = "set", data = numbers });
        yield return ("BUILDING_SHARD", new { @operator = "changeCountList", data = numbers.ToDictionary(id => id, id => id) });
        yield return ("TREE", new { @operator = "watch", list = Enumerable.Repeat(new { path = "private_log/7/" + pest.Id, last = 200 }, 16) });
        yield return ("LOAD_LIKE_RANKING", new { GROUP = 1 });
        yield return ("LOAD_TOWN_RANKING2", new { map = 0 });
        yield return ("LOAD_LIKE_RANKING3", new { });
        yield return ("PASS_SIGN_IN", new { provider = "GY", name = "the pest", password = "a long phrase", create = 1 });
        yield return ("PASS_SIGN_IN", new { provider = "GY", name = "the pest", password = "another phrase" });
    }
}
