using System.Text.Json.Nodes;
using AzureClient;
using Engine;
using USER;

namespace Game.Tests;

public class CloudSave : OnlineFixture
{
    static string UnsentFile => GameSparksSave.UnsentFileOf(GameSparksHelpers.GetPlayerID());

    public static TheoryData<int> Seeds => [.. Enumerable.Range(0, 25)];

    [Theory, MemberData(nameof(Seeds))]
    public void Any_play_over_a_bad_line_ends_in_the_same_record(int seed)
    {
        var (random, weather) = (new Random(seed), new Random(~seed));
        List<(string Key, string Body)> strays = [];
        List<HttpAnswer> answers = [];
        Line = (key, body) =>
        {
            // A request from long ago arrives, for the first time or again.
            if (strays.Count > 0 && weather.Next(3) == 0)
            {
                var stray = strays[weather.Next(strays.Count)];
                answers.Add(Deliver(stray.Key, stray.Body));
            }
            strays.Add((key, body));
            if (weather.Next(5) == 0) return Lost;
            answers.Add(Deliver(key, body));
            return weather.Next(5) switch
            {
                0 => Lost,
                1 => answers[weather.Next(answers.Count)],
                _ => answers[^1],
            };
        };
        Action[] plays = [.. Plays(Archive.Instance, random), () => Frames(40), () => Frames(40), () => Frames(8, seconds: 2)];

        for (int n = 0; n < 600; n++) plays[random.Next(plays.Length)]();
        Archive.Instance.Run = true;
        Save.SaveNow();
        Until(() => Save.queue.Count == 0 && !Archive.Instance.HasChanged);

        Line = Deliver;
        foreach (var (key, body) in strays) Deliver(key, body);
        AssertAllStored();
    }

    /// <summary>The next start puts the file over the record. Each deed here pays a coin, and is noted in a building's work or as a coconut.</summary>
    [Theory, MemberData(nameof(Seeds))]
    public void Killed_at_any_moment_the_game_finds_each_deed_whole(int seed)
    {
        const int Building = 7, Coconut = 33018;
        var (random, weather) = (new Random(seed), new Random(~seed));
        int worked = 0, kept = 0, latest = 0;
        Me.info.Coin = Me.barn.GetCount(Coconut);
        Do(works: true);
        Until(() => Save.queue.Count == 0 && !Archive.Instance.HasChanged);
        Line = (key, body) => weather.Next(3) == 0 ? Lost : Deliver(key, body) is var answer && weather.Next(2) == 0 ? Lost : answer;
        Http.Delay = .3;
        for (int deed = 0; deed < 60; deed++)
        {
            Do(works: random.Next(2) == 0);
            for (int left = random.Next(60); left > 0; left--)
            {
                Frames(1);
                var (coins, deeds) = AfterAKill();
                Assert.Equal(coins, deeds);
                Assert.InRange(coins, latest, Me.info.Coin);
                latest = coins;
            }
        }
        Assert.True(kept > 0);

        void Do(bool works)
        {
            Me.info.Coin++;
            if (!works)
            {
                Me.barn.AddCount(Coconut, 1);
                return;
            }
            Me.work.Add(Building);
            Me.work.Get(Building)!.AddNumber("end", ++worked);
            Archive.Instance.WorkUpdate(Building);
        }

        (int Coins, int Deeds) AfterAKill()
        {
            var file = Storage.Load(UnsentFile);
            var list = new[] { Me.info.key, Me.work.key, Me.barn.key }.Select(key => new { key, value = new { } });
            var record = Server.ActAs(GameSparksHelpers.GetPlayerID(), "LOAD_USER_3", new { Data = new { list } })["result"]!.AsArray()
                .ToDictionary(part => (string)part!["Key"]!, part => part!["Data"]!.AsObject());
            if (file != null) kept++;
            foreach (var packet in file == null ? [] : JsonNode.Parse(file)!["list"]!.AsArray())
                if (record.TryGetValue((string)packet!["Key"]!, out var part)) Common.ChangePackets.Apply(part, packet.AsObject());
            int Noted(string key, string list, int id, Func<JsonNode, JsonNode?> count) =>
                record[key][list]!.AsArray().FirstOrDefault(item => (int)item!["id"]! == id) is { } item ? (int)count(item)! : 0;
            return ((int)record[Me.info.key]["coin"]!,
                Noted(Me.work.key, "list", Building, item => item["data"]!["end"]) + Noted(Me.barn.key, "data", Coconut, item => item["count"]));
        }
    }

    /// <summary>The back end tells a repeated removal by its memory of the last hundred packets.</summary>
    [Fact]
    public void A_huge_batch_whose_answer_is_lost_does_no_harm()
    {
        var archive = Archive.Instance;
        for (int guest = 1; guest <= 300; guest++) archive.GuestUpdate(guest, 1);
        Until(() => Save.queue.Count == 0 && !archive.HasChanged);
        for (int guest = 1; guest <= 120; guest++)
        {
            archive.GuestRemove(guest);
            archive.Scan();
        }
        Line = (key, body) =>
        {
            (Line = Deliver)(key, body);
            return Lost;
        };
        Until(() => Save.queue.Count == 0 && !Archive.Instance.HasChanged);
        AssertAllStored();
    }

    [Fact]
    public void A_slow_answer_is_no_outage_and_a_lost_one_is()
    {
        Http.Delay = 6;
        Me.info.Coin++;
        Until(() => Save.IsTroubled || Save.queue.Count == 0 && !Archive.Instance.HasChanged);
        Assert.False(Save.IsTroubled);
        Http.Delay = 0;
        int lost = 0;
        Line = (_, _) =>
        {
            lost++;
            return Lost;
        };
        Me.info.Coin++;
        Until(() => Save.IsTroubled);
        Assert.Equal(1, lost);
    }

    [Fact]
    public void What_was_left_unsent_is_dropped_when_another_machine_has_played_since()
    {
        Storage.Save(UnsentFile, """{"list": [{"Key": "USER_Info", "Type": 1, "Data": {"name": "Stale"}}]}"""u8.ToArray());
        Save.RemoveAllLocalStorage();
        Save.Drain(1).MoveNext();
        Assert.Empty(Save.queue);
        Assert.Null(Storage.Load(UnsentFile));
    }

    [Fact]
    public void After_a_clean_quit_nothing_waits_on_the_disk()
    {
        TOWN.SceneTown.done = true;
        Assert.False(Window.Closing!());
        Frames(120);
        World.Quit();
        TOWN.SceneTown.done = false;
        Assert.Null(Storage.Load(UnsentFile));
    }

    [Fact]
    public void A_new_players_main_map_is_open_once_the_record_is_loaded()
    {
        Me.map_state.map_states.Clear();
        new SceneObject("loader").Add<GameSparksPostLoadUser>().Load();
        Assert.True(Me.map_state.IsOpen(0));
    }

    static void AssertAllStored()
    {
        var offers = Me.GetList().Select(part => new AZRequestData().AddString("key", part.key).AddObject("value", new()));
        var reply = Ask(new LogEventRequest().SetEventKey("LOAD_USER_3")
            .SetEventAttribute("Data", new AZRequestData().AddObjectList("list", [.. offers])));
        var stored = JsonNode.Parse(reply.JSON)!["result"]!.AsArray();
        foreach (var (part, entry) in Me.GetList().Zip(stored)) AssertStored(part, entry!["Data"]!.AsObject());
    }

    [Fact]
    public void A_receipt_never_travels_without_the_reward_that_it_is_for()
    {
        Post(5);
        List<string> withReceipt = [];
        Line = (key, body) =>
        {
            if (body.Contains(Common.ChangePackets.ReceiptKey)) withReceipt.Add(body);
            return Deliver(key, body);
        };
        Archive.Instance.Run = false;
        Services.mails.AllReceive(rewards => Me.info.Cash += rewards.Single().count);
        Frames(120);
        Assert.Empty(Services.mails.list);
        Assert.Empty(withReceipt);

        Archive.Instance.Run = true;
        Frames(120);
        Assert.Contains(Me.info.key, Assert.Single(withReceipt));
    }

    /// <summary>Killed when only one of the two had arrived, the game would be paid twice or never.</summary>
    [Fact]
    public void After_an_outage_a_receipt_and_its_reward_still_arrive_together()
    {
        for (int waiting = 5; waiting < 15; waiting++)
        {
            foreach (int building in Enumerable.Range(1, waiting)) Archive.Instance.WorkUpdate(building);
            Me.info.Cash += 5;
            Save.Receipt(["mail 1"]);
            Line = (_, _) => Lost;
            Until(() => !Save.IsWorking() && Save.IsTroubled);
            var (hasReward, hasReceipt, apart) = (false, false, false);
            Line = (key, body) =>
            {
                hasReward |= body.Contains(Me.info.key);
                hasReceipt |= body.Contains(Common.ChangePackets.ReceiptKey);
                apart |= hasReward != hasReceipt;
                return Deliver(key, body);
            };
            Until(() => Save.queue.Count == 0 && !Archive.Instance.HasChanged);
            Assert.Equal((true, false), (hasReceipt, apart));
        }
    }

    [Fact]
    public void A_batch_waits_for_the_finger_and_loses_only_what_is_acknowledged()
    {
        List<int> sizes = [];
        Line = (key, body) =>
        {
            sizes.Add(JsonNode.Parse(body)!["Data"]!["list"]!.AsArray().Count);
            var reply = JsonNode.Parse(Deliver(key, body).Text)!;
            if (sizes.Count == 1) reply["scriptData"]!["results"]![1]!["code"] = 1;
            return new(200, reply.ToJsonString());
        };
        Input.Feed(new(InputKind.Down, new(5, 6)));
        Frames(1);
        foreach (int building in Enumerable.Range(1, 25).Concat([3, 4])) Archive.Instance.WorkUpdate(building);
        Frames(120);
        Assert.Empty(sizes);
        Input.Feed(new(InputKind.Up, new(5, 6)));
        Frames(240);
        Assert.Equal([25, 1], sizes);
    }

    /// <summary>Killed when only one of the two had arrived, the player would lose a reward or have it twice.</summary>
    [Fact]
    public void What_one_frame_has_changed_is_stored_together()
    {
        List<bool> apart = [];
        Line = (key, body) =>
        {
            apart.Add(body.Contains(Me.info.key) != body.Contains(Me.work.key));
            return Deliver(key, body);
        };
        // While a finger is down or a level's page is open, only what asks for it is saved.
        Input.Feed(new(InputKind.Down, new(5, 6)));
        Frames(1);
        for (int deed = 1; deed <= 20; deed++)
        {
            if (deed % 2 == 0) Me.info.Coin += deed;
            else Archive.Instance.WorkUpdate(deed);
            Archive.Instance.Flush();
            if (deed % 2 == 0) Archive.Instance.WorkUpdate(deed);
            else Me.info.Coin += deed;
            Archive.Instance.Run = deed % 5 != 0;
            Frames(20);
            Archive.Instance.Run = true;
        }
        Assert.True(apart.Count > 9);
        Assert.DoesNotContain(true, apart);
    }
}
