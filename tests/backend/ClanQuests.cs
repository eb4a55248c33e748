using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

/// <summary>The board of a clan of two, and what hangs on it.</summary>
public class ClanQuests : Host
{
    const string Family = "CLAN_TASK_EVENTS", Task = "CLAN_TASK", Storage = "CLAN_TASK_USER";
    const int Scroll = 99001, Better = 99002;

    readonly WirePlayer mia, ben;
    readonly string clan;

    public ClanQuests()
    {
        Table("tables/club_scrolls.tsv", """
            Int32 Int32 Int32 String Int32 Int32 Int32 Int32
            ID Mission_Group Mission_Count Resource Score Upgrade_Id Upgrade_Cost End_Minute
            99001 1 2 s 30 99002 10 2880
            99002 1 2 s 50 0 0 2880
            """);
        Table("tables/club_scroll_missions.tsv", "Int32 Int32 String\nID Rank Mission\n1 1 400100,400101,400102,400103\n");
        Table("tables/missions.tsv", "Int32 Int32 String\nEventID ClubActivity Reward\n400100 3 [10010,4]\n400103 3 [10010,6]\n");
        Table("tables/club_purpose_rewards.tsv", "Int32 String\nRank Reward\n1 [10002,500][10005,2]\n");
        AddSetting("<clan mission_give_up_cooltime='60' task_give_up_cooltime='60'"
            + " box_storage_max_count='3' member_limit='30' rejoin_cooltime='10'>"
            + "<task_counts><item tier='1' count='2' interval_minute='60'/></task_counts><purpose><item id='1' max='60' step_values='0.5 1'/></purpose></clan>");
        Now = new(2027, 3, 10, 10, 0, 0, DateTimeKind.Utc);
        (mia, ben) = (Player(), Player("Ben"));
        clan = Found(mia, "Gulls");
        Join(ben);
    }

    static string Found(WirePlayer player, string name) => (string)player.Ask("CLAN_EVENTS", new
    {
        handler = "CLAN_Create",
        DATAS = new { _name = name, _desc = "", _open_type = 0, _limit_level = 1, _language = 0, _icon = new[] { 1, 1, 1, 0 } },
    })["clan"]!["tag"]!;

    void Join(WirePlayer player) => player.Ask("CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = clan, _open_type = 0 });

    void Table(string file, string text) => Write(file, text.Replace(' ', '\t'));

    static JsonNode Do(WirePlayer player, string @operator, int task_index = 0, object? data = null) =>
        player.Ask(Family, new { handler = Task, @operator, index = 0, task_index, data = data ?? new { item_id = "1" } });

    static int Code(JsonNode reply) => (int)reply["return_code"]!;

    static JsonNode Win(WirePlayer player, int id, string code) =>
        player.Ask(Family, new { handler = Storage, @operator = "change_count", itemID = id, count = 1, __once = code });

    static JsonNode HangUp(WirePlayer player, int id = Scroll, int index = -1) => player.Ask(Family,
        new { handler = Task, @operator = "add", index, box_id = id, selected_indexs = new[] { 3, 0 } });

    static JsonNode Boxes(WirePlayer player) => player.Ask(Family, new { handler = "LOAD_CLAN_BOX_STORAGE", VIEW = 0 });
    static JsonNode Board(WirePlayer player, int VIEW = 0) => player.Ask(Family, new { handler = "LOAD_CLAN_QUEST", VIEW });

    static string States(WirePlayer player) => string.Join(",", Boxes(player)["list"]!.AsArray().Select(box => box!["state"]));

    [Fact]
    public void A_task_is_held_by_one_and_a_finished_scroll_rewards_all_who_worked_once()
    {
        Win(mia, Scroll, "a");
        Assert.Equal(0, Code(HangUp(mia)));
        Assert.Equal(1, Code(HangUp(mia)));                                     // its only scroll hangs already

        Assert.Equal((0, 1), (Code(Do(mia, "take")), Code(Do(ben, "take"))));
        Assert.Equal(1, Code(Do(mia, "take", 1)));                              // one at a time
        Assert.Equal((0, 1), (Code(Do(ben, "take", 1)), Code(Do(ben, "finish"))));
        Assert.Equal(1, Code(Do(ben, "cancel")));                               // it is Mia's
        Assert.False((bool)Do(mia, "finish")["complete"]!);
        Assert.Equal(0, Code(Do(mia, "finish")));                               // as if the first reply were lost
        Assert.True((bool)Do(ben, "finish", 1)["complete"]!);

        Assert.Equal(("2", "2"), (States(mia), States(ben)));
        Assert.Equal(30, (int)Board(ben)["purpose_score"]!);
        var box_id = (string?)Boxes(ben)["list"]![0]!["box_id"];
        JsonNode Open(WirePlayer player) => player.Ask(Family, new
        {
            handler = Storage,
            @operator = "receive_reward",
            data = new { box_id, rewards = new[] { new { id = 10002, count = 70 } } },
        });
        Assert.Equal((0, 1, 1), ((int)Open(mia)["success"]!, (int)Open(ben)["success"]!, (int)Open(ben)["success"]!));
        // What was never receipted comes by mail, once.
        string Mailed(WirePlayer player)
        {
            player.Part("USER_Info");
            return string.Join(" ", player.Mailbox().Select(mail => $"{mail!["value"]}x{mail["itemID"]}").Order());
        }
        Assert.Equal(("6x10010", "4x10010 70x10002"), (Mailed(mia), Mailed(ben)));
        Assert.Equal((0, 1), ((int)Open(ben)["success"]!, Code(Do(mia, "finish"))));
    }

    [Fact]
    public void Free_takes_run_out_and_one_comes_back_in_each_interval()
    {
        Win(mia, Scroll, "a");
        HangUp(mia);
        foreach (int task in (int[])[0, 1])
            Assert.Equal((0, 0), (Code(Do(mia, "take", task)), Code(Do(mia, "finish", task))));
        Win(mia, Scroll, "b");
        int index = (int)HangUp(mia)["index"]!;
        int Next(string @operator, int task_index, bool is_use_cash = false) => Code(mia.Ask(Family,
            new { handler = Task, @operator, index, task_index, data = new { item_id = "2", is_use_cash } }));
        Assert.Equal((1, 0, 0), (Next("take", 0), Next("take", 0, is_use_cash: true), Next("finish", 0)));
        Now = Now.AddHours(1);
        Assert.Equal(0, Next("take", 1));
    }

    [Fact]
    public void A_repeated_gain_counts_once_and_a_full_storage_uses_its_shelf()
    {
        foreach (string code in (string[])["a", "a", "b"]) Assert.Equal(0, Code(Win(mia, Scroll, code)));
        Assert.Equal(1, Code(Win(mia, Better, "c")));
        long expired_time = (long)Boxes(mia)["temp_list"]![0]!["expired_time"]!;
        int Move(int itemID_to, long time) => Code(mia.Ask(Family,
            new { handler = Storage, @operator = "receive_temp_item", itemID = 0, itemID_to, expired_time = time }));
        Assert.Equal((-1, -1), (Move(-1, expired_time), Move(Scroll, expired_time - 1)));
        Assert.Equal(0, Code(mia.Ask(Family, new { handler = Storage, @operator = "add_cap" })));
        Assert.Equal(1, Code(mia.Ask(Family, new { handler = Storage, @operator = "add_cap" })));
        Assert.Equal(0, Move(-1, expired_time));
        Assert.Equal("0,0,0", States(mia));
        mia.Ask(Family, new { handler = Storage, @operator = "change_type", itemID = Scroll, itemID_to = Better });
        Assert.Equal("malformed", mia.Error(Family, new { handler = Storage, @operator = "change_type", itemID = Better, itemID_to = Scroll }));

        Win(mia, Scroll, "d");
        Now = Now.AddDays(2);
        Assert.Empty(Boxes(mia)["temp_list"]!.AsArray());
    }

    [Fact]
    public void A_full_board_takes_no_scroll_until_a_place_is_cleared_and_paid_free()
    {
        var kim = Player("Kim");
        Join(kim);
        foreach (var (player, code) in new[] { (mia, "a"), (mia, "b"), (ben, "a"), (ben, "b"), (kim, "a"), (kim, "b") })
        {
            Win(player, Scroll, code);
            Assert.Equal(0, Code(HangUp(player)));
        }
        mia.Ask(Family, new { handler = Storage, @operator = "add_cap" });
        Win(mia, Scroll, "c");
        Assert.Equal(-1, (int)HangUp(mia)["index"]!);
        Do(mia, "remove");
        int Free() => Code(mia.Ask(Family, new { handler = Task, @operator = "unlock_slot", index = 0 }));
        Assert.Equal((-1, 0, 1), ((int)HangUp(mia)["index"]!, Free(), Free()));
        Assert.Equal(0, (int)HangUp(mia)["index"]!);
    }

    /// <summary>It names what it repeats in a way of its own, here as it stood on the wire.</summary>
    [Fact]
    public void What_a_game_of_the_version_before_repeats_after_its_host_has_been_updated_counts_once()
    {
        (string Key, string Attributes)[] sent =
        [
            ("BUILDING_SHARD", "{'playerID':'ME','operator':'changeCountList','data':{'84105':3},'batch':'1804672815732-943'}"),
            (Family, "{'handler':'CLAN_TASK_USER','operator':'change_count','itemID':99001,'count':1,'state':0,'code':'1804672819316.101174538'}"),
            ("REWARD_ADD_TO_QUEUE_02", "{'rewards':[{'itemID':10001,'value':3,'npcID':20101,'activationDate':0,'expiryDate':0,'messageID':10010,"
                + "'text':'','playerID':'ME'}],'code':'pass 1804672815732'}"),
        ];
        for (int times = 0; times < 2; times++)
            foreach (var (key, attributes) in sent) mia.Ask(key, Json(attributes).Replace("ME", mia.Id));
        Same("{'result':0,'batch':'1804672815732-943','list':[{'id':84105,'count':3,'isNew':false}]}",
            mia.Ask("BUILDING_SHARD", Json("{'operator':'load'}")));
        Assert.Equal(("0", 1), (States(mia), mia.Mailbox().Count));
    }

    [Fact]
    public void Grades_decide_who_takes_down_and_cancels_and_the_loser_hears_why()
    {
        Win(mia, Scroll, "a");
        HangUp(mia);
        Do(ben, "take");
        Assert.Equal(3, Code(Do(ben, "remove")));
        Assert.Equal(0, Code(Do(mia, "cancel")));
        Assert.Equal(1, Code(Do(ben, "take")));                                 // the task rests
        Do(ben, "take", 1);
        Assert.Equal(0, Code(Do(mia, "remove")));
        Assert.Equal(Scroll, (int)Board(ben, VIEW: 1)["failed_item"]!["id"]!);
        Assert.Null(Board(ben, VIEW: 1)["failed_item"]);
        // The scroll is spent, and leaves its room to the next.
        Assert.Equal((0, 0), (Code(Win(mia, Better, "b")), Code(Win(mia, Better, "c"))));
        Assert.Equal("0,0", States(mia));
        Assert.Equal(Epoch + 3_600_000, (long)Board(mia)["list"]![0]!["deactivate_time"]!);

        JsonNode Configure(WirePlayer player) => player.Ask(Family, new
        {
            handler = "CLAN_TASK_CONFIG_UPDATE",
            config_data = new { required_grade_for_drop = 10, mission_cancel = 40, lock_time_for_last_user = 900, banned_scroll = Better },
        });
        Assert.Equal((false, true), ((bool)Configure(ben)["result"]!, (bool)Configure(mia)["result"]!));
        Win(ben, Scroll, "b");
        Assert.Equal(3, Code(HangUp(ben)));
    }

    [Fact]
    public void A_scroll_that_hangs_follows_its_owner_into_a_clan_and_out_of_it()
    {
        var kim = Player("Kim");
        Win(kim, Scroll, "a");
        HangUp(kim);
        Assert.Equal("1", States(kim));
        Join(kim);
        Assert.Equal("0", States(kim));
        Assert.Equal(0, Code(HangUp(kim)));
        kim.Ask("CLAN_EVENTS", new { handler = "CLAN_Leave" });
        Assert.Equal("0", States(kim));
        Assert.Equal(0, (int)Board(mia)["list"]![0]!["id"]!);

        HangUp(kim);
        kim.Ask("ACCOUNT_DELETE");
        Assert.False(Server.Mentions(kim.Id));
    }

    [Fact]
    public void The_goal_pays_members_of_that_week_once()
    {
        Win(mia, Scroll, "a");
        HangUp(mia);
        for (int task = 0; task < 2; task++)
        {
            Do(mia, "take", task);
            Do(mia, "finish", task);
        }
        JsonNode GoalOf(WirePlayer player) => player.Ask(Family, new { handler = "LOAD_CLAN_QUEST_GOAL" });
        JsonNode Goal() => GoalOf(mia);
        Assert.Null(Goal()["preview"]);
        Now = Now.AddDays(21);                                                  // away for two more weeks
        // Who leaves without having looked has it in his mailbox, and not once more when he comes back.
        ben.Ask("CLAN_EVENTS", new { handler = "CLAN_Leave" });
        Assert.Equal(["500 of 10002"], ben.Mailbox().Select(mail => $"{mail!["value"]} of {mail["itemID"]}"));
        Now = Now.AddHours(1);
        Join(ben);
        Assert.Null(GoalOf(ben)["preview"]);
        Assert.Equal((0, 30), ((int)Goal()["data"]!["score"]!, (int)Goal()["preview"]!["score"]!));
        var claim = new { handler = Storage, @operator = "receive_goal_reward" };
        mia.Ask(Family, claim);
        Assert.Equal("gone", mia.Error(Family, claim));
        Assert.Null(Goal()["preview"]);
    }

    [Fact]
    public void A_season_that_a_wrong_date_has_ended_goes_on_and_pays_what_it_brings()
    {
        Table("tables/club_challenges.tsv", "Int32 String String\nID Ranking Reward\n1 1,2 [10010,60]\n2 1,2 [10010,70]\n");
        Table("neighbours/neighbours.tsv", "Int32 String Int32 Int32 Int32 Int32 String Int32 Int32 Int32\n"
            + "ID Name Level Photo Town_Rank Town_Rank2 Town Clan Town_Exp Town_Exp2\n1 N1 1 0 1 0 beach 1 0 0\n");
        Table("neighbours/clans.tsv", "Int32 String String Int32 Int32 Int32 String String\n"
            + "ID Name Words Language Open_Type Limit_Level Icon Post\n1 C1 Hello 1 0 1 1,1,1,0\n");
        Restart();
        JsonNode SeasonOf(WirePlayer player) => player.Ask(Family, new { handler = "LOAD_CLAN_QUEST_LEAGUE" });
        JsonNode Season() => SeasonOf(mia);
        // In a group of fewer than six nobody rises.
        foreach (string name in (string[])["Ida", "Kim", "Lea", "Zoe"])
        {
            var other = Player(name);
            Found(other, name);
            SeasonOf(other);
        }
        IEnumerable<string> Mailed() => mia.Mailbox().Select(mail => $"{mail!["value"]} of {mail["itemID"]}");
        void Finish(string item_id)
        {
            Win(mia, Scroll, item_id);
            HangUp(mia);
            for (int task = 0; task < 2; task++)
            {
                Do(mia, "take", task, new { item_id });
                Do(mia, "finish", task, new { item_id });
            }
        }
        Season();
        Finish("1");

        // The date stands two weeks ahead: all that is to be had is taken.
        Now = Now.AddDays(14);
        long period = (long)Season()["reward"]!["period"]!;
        mia.Ask(Family, new { handler = "CLAN_QUEST_LEAGUE_REMOVE_REWARD", period });
        mia.Ask(Family, new { handler = Storage, @operator = "receive_goal_reward" });
        Assert.Equal(2, (int)Season()["tier"]!);

        Lead = TimeSpan.FromDays(14);
        Assert.Equal((1, null), ((int)Season()["tier"]!, Season()["reward"]));
        Finish("2");
        Now = Now.AddDays(7);
        Assert.Equal((2, null), ((int)Season()["tier"]!, Season()["reward"]));
        Assert.Null(mia.Ask(Family, new { handler = "LOAD_CLAN_QUEST_GOAL" })["preview"]);
        Assert.Equal(["2 of 10005"], Mailed());
    }

    static int OpenRewards(WirePlayer player)
    {
        var rewarded = Boxes(player)["list"]!.AsArray().Where(box => (int)box!["state"]! == 2).ToList();
        foreach (var box in rewarded)
            player.Ask(Family, new { handler = Storage, @operator = "receive_reward", data = new { box_id = (string?)box!["box_id"] } });
        return rewarded.Count;
    }

    static void DoOneTask(WirePlayer player)
    {
        var slots = Board(player)["list"]!.AsArray();
        int index = slots.Index().Last(slot => (int)slot.Item!["id"]! > 0).Index;
        var item_id = (string?)slots[index]!["item_id"];
        foreach (string @operator in (string[])["take", "finish"])
            player.Ask(Family, new { handler = Task, @operator, index, task_index = 3, data = new { item_id } });
    }

    static bool DoAnyTask(WirePlayer player)
    {
        var scrolls = Board(player)["list"]!.AsArray().Index().Where(slot => (int)slot.Item!["id"]! > 0);
        var tasks = scrolls.SelectMany(slot => Enumerable.Range(0, 4), (slot, task) => (slot.Index, Task: task, Code: (string)slot.Item!["item_id"]!));
        bool Ask(string @operator, (int Index, int Task, string Code) one) => Code(player.Ask(Family,
            new { handler = Task, @operator, index = one.Index, task_index = one.Task, data = new { item_id = one.Code } })) == 0;
        return tasks.Any(one => Ask("take", one) && Ask("finish", one));
    }

    void MoveIn(int neighbours)
    {
        Table("tables/club_scrolls.tsv", """
            Int32 Int32 Int32 String Int32 Int32 Int32 Int32
            ID Mission_Group Mission_Count Resource Score Upgrade_Id Upgrade_Cost End_Minute
            99001 1 4 s 20 99002 10 2880
            99002 1 4 s 35 99003 15 2880
            99003 1 4 s 60 0 0 4320
            """);
        Table("neighbours/neighbours.tsv", "Int32 String Int32 Int32 Int32 Int32 String Int32 Int32 Int32\n"
            + "ID Name Level Photo Town_Rank Town_Rank2 Town Clan Town_Exp Town_Exp2\n"
            + string.Concat(Enumerable.Range(1, 6).Select(id => $"{id} N{id} {id} 0 1 0 beach 0 0 0\n")));
        Restart();
        foreach (var neighbour in Enumerable.Range(2, neighbours).Select(id => $"{id:x24}"))
            Server.ActAs(neighbour, "CLAN_EVENTS", new JsonObject
            {
                ["handler"] = "CLAN_Join",
                ["_clan_id"] = clan,
            });
    }

    [Fact]
    public void Among_neighbours_an_ordinary_week_reaches_a_step_of_the_goal()
    {
        MoveIn(neighbours: 4);
        Now = new(2027, 3, 15, 1, 0, 0, DateTimeKind.Utc);
        int finished = 0;
        for (int day = 0; day < 6; day++)
        {
            finished += OpenRewards(mia);
            Win(mia, Scroll, $"{day}");
            mia.Ask(Family, new { handler = Task, @operator = "add", index = -1, box_id = Scroll, selected_indexs = new[] { 0, 1, 2, 3 } });
            DoOneTask(mia);
            for (int quarter = 0; quarter < 4; quarter++)
            {
                Now = Now.AddHours(6);
                mia.Ask("MESSAGE_SYNC", new { lastSyncTime = Epoch, count = 10 });
            }
        }
        Assert.InRange((int)Board(mia)["purpose_score"]!, 250, 750);
        Assert.InRange(finished, 3, 20);

        // Away for longer than any scroll hangs, she finds finished what she had worked on.
        OpenRewards(mia);
        Now = Now.AddDays(4);
        mia.Ask("MESSAGE_SYNC", new { lastSyncTime = Epoch, count = 10 });
        Assert.Equal(1, OpenRewards(mia));
        // The tables of the other habits are missing here.
        Reports.RemoveAll(report => !report.Contains("WorkOnQuests"));
    }

    [Fact]
    public void A_neighbour_leaves_something_to_do_to_each_of_three_players()
    {
        MoveIn(neighbours: 1);
        var cara = Player("Cara");
        Join(cara);
        Now = new(2027, 3, 15, 10, 0, 0, DateTimeKind.Utc);
        for (int day = 0; day < 7; day++, Now = Now.AddDays(1))
            foreach (var player in (WirePlayer[])[mia, ben, cara])
            {
                player.Ask("MESSAGE_SYNC", new { lastSyncTime = Epoch, count = 10 });
                // At first there hangs what is left of the time before they came.
                Assert.True(DoAnyTask(player) || day < 2);
            }
        Reports.RemoveAll(report => !report.Contains("WorkOnQuests"));
    }
}
