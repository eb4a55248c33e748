using AzureClient;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace Game.Tests;

public class Services : OnlineFixture
{
    [Fact]
    public void A_reminder_calls_only_a_player_who_is_away()
    {
        const int Mailbox = 35;
        new SceneObject("native").Add<NativeManager>().Object.Add<ResourceManager>();
        NativeManager.Instance.SendLocalPush(Mailbox, 5);
        Frames(6, 1);
        Assert.Null(Window.Call);

        NativeManager.Instance.SendLocalPush(Mailbox, 5);
        World.Focus(false);
        World.Sleep(2);         // the machine wakes, and he is still elsewhere
        Frames(2, 1);
        Assert.Null(Window.Call);
        Frames(2, 1);
        Assert.Equal("Your mailbox: A parcel will soon be gone. Collect it in time.", Window.Call);
        World.Focus(true);
        Assert.Null(Window.Call);
    }

    [Fact]
    public void The_clock_loses_nothing_and_each_day_turns_once()
    {
        List<string> turns = [];
        using var listening = GameEvent.Receive(DAY_REFRESH, DAY_REFRESH_UTC).Select(e => $"{e.behaviour}")
            .Merge(DayCount.onTurn.Select(_ => "device")).Subscribe(turns.Add);
        Frames(3600);
        Assert.InRange(SyncTimeControl.Instance.Epoch - TimeControl.toEchoTime(Time.UtcNow.Ticks), -50, 50);

        // The game's day ends at 15:00 UTC.
        Frames(1, (Time.UtcNow.Date.AddHours(15) - Time.UtcNow).TotalSeconds - 3);
        Frames(120);
        Assert.Empty(turns);
        Frames(180);
        Assert.Equal(["DAY_REFRESH", "device"], turns);

        Frames(1, TimeSpan.SecondsPerDay);
        Frames(180);
        Assert.Equal(["DAY_REFRESH", "device", "DAY_REFRESH", "DAY_REFRESH_UTC", "device"], turns);
    }

    [Fact]
    public void A_scrambled_request_is_carried_out_and_a_damaged_one_refused()
    {
        const string Key = "USER_CHANGE_NAME", Name = "바다별";
        string sent = "";
        Line = (key, body) => Deliver(key, sent = body);
        AzureSettings.SetInstance(new() { apiDomain = AzureSettings.ApiDomain, previewBuild = false, apiSecret = "a:b" });
        Ask(new AzureClient.LogEventRequest().SetEventKey(Key).SetEventAttribute("name", Name));
        Assert.DoesNotContain("name", sent);
        Assert.True(Server.Mentions(Name));
        Assert.Contains("\"malformed\"", Server.Answer(Key, sent[..^1]));
    }

    [Theory, InlineData("lost"), InlineData("unheard"), InlineData("refused")]
    public void Shards_are_stored_once_though_their_first_request_fails(string fate)
    {
        const int Shard = 84105;
        var shards = Services.building_shard;
        shards.Init();
        shards.Load();
        Until(() => shards.IsLoadComplete);
        Line = (key, body) =>
        {
            if (key != "BUILDING_SHARD") return Deliver(key, body);
            Line = Deliver;
            if (fate == "refused") return Deliver("", body);
            if (fate == "unheard") Deliver(key, body);
            return Lost;
        };
        shards.AddCount(Shard, 3);
        Frames(5);
        shards.AddCount(Shard, 2);
        Frames(60 * 60);

        var stored = Ask(GameSparksHelpers.Request("BUILDING_SHARD").SetEventAttribute("operator", "load")).GetGSDataList("list")!.Single();
        Assert.Equal((5, 5), (shards.GetCount(Shard), stored.GetIntOrDefault("count")));
    }

    [Fact]
    public void What_an_earlier_version_left_on_the_machine_waits_for_its_island_though_another_is_opened_first()
    {
        Archive.Instance.Run = false;       // nothing is sent
        Preferences.DeleteAll();
        string ben = SignIn("Ben").GetString("playerID")!, mia = SignIn("Mia").GetString("playerID")!;
        foreach (var (name, value) in new Dictionary<string, string>
        {
            ["azure.playerId"] = mia,
            [$"unsent_shards_{mia}"] = """{"queue":[],"batch":[{"id":84105,"count":3}],"batch_number":"shards"}""",
            [$"unsent_shards_{ben}"] = """{"queue":[{"id":84105,"count":2}],"batch":[],"batch_number":""}""",
            [$"clan_scrolls.{mia}"] = """[{"code":"scroll","id":99001}]""",
            ["pass_rewards_parcel"] = "[10002,250]",
            ["pass_rewards_code"] = "pass",
            ["UIPopupRoulette2:items"] = "73001,73002",
            [GameSparksLike.SAVE_KEY] = """[{"time":5,"id":"Kim"}]""",
        }) Preferences.Set(name, value);
        Me.Reset();

        Assert.Equal((1, 0, 0), Open("Ben"));
        Assert.Equal((3, 2, 5), Open("Mia"));
        Assert.Equal(["shards", "scroll", "pass"], Me.outbox.list.Select(parcel => parcel.Code));
        Assert.Equal((1, 0, 0), Open("Ben"));
        Preferences.DeleteAll();

        static AZData SignIn(string name)
        {
            Ask(GameSparksHelpers.Request("AUTHENTIC_CHECK").SetEventAttribute("deviceUniqueIdentifier", $"the installation of {name}"));
            return Ask(GameSparksHelpers.Request("ACCOUNT_DETAIL").SetEventAttribute("createNewPlayer", 1));
        }

        static (int Waiting, int OnTheWheel, long WaitsForKim) Open(string name)
        {
            NetEventAuthenticCheck.TakePlayerId(SignIn(name));
            foreach (var service in (GameSparksItem[])[Services.users[0], Services.like])
            {
                service.Load();
                Until(() => service.IsLoadComplete);
            }
            return (Me.outbox.list.Count, Me.buff.wheel.items.Count, Services.like.GetCoolTime("Kim"));
        }
    }

    [Fact]
    public void What_a_service_asks_by_itself_waits_its_turn()
    {
        List<int> heard = [];
        Services.follow.Init();
        foreach (int turn in (int[])[1, 2, 3]) Services.follow.LOAD_FOLLOW(() => heard.Add(turn));
        Until(Services.follow.IsWait);
        Assert.Equal([1, 2, 3], heard);
    }

    [Fact]
    public void A_mail_is_paid_once_though_the_answer_to_its_collection_is_lost()
    {
        Post(5);
        var (mails, paid) = (Services.mails, 0);
        string id = mails.list.Single().id;

        Line = (key, body) =>
        {
            (Line = Deliver)(key, body);
            return Lost;
        };
        Collect();
        Assert.Equal(0, paid);
        Reload();
        Collect();
        Collect();
        Reload();
        Assert.Equal((5, 0, 1), (paid, mails.list.Count, mails.Received_local_mails.Count));

        void Reload()
        {
            mails.Load_Mail(null);
            Until(mails.IsWait);
        }

        void Collect()
        {
            mails.Receive(id, reward => paid += reward.count);
            Until(mails.IsWait);
        }
    }
}
