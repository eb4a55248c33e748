using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Helps : Neighbourhood
{
    const int Airport = 50013, Cruise = 50023;

    static string Ask(WirePlayer owner, int building_id, int request_index = 0, long expiry_time = long.MaxValue)
    {
        var data = new { building_id, building_index = 4, request_index, request_id = 30001, request_count = 2 };
        return (string)owner.Ask(
            "HELP_EVENTS", new { handler = "HELP_ADD", _help = new { expiry_time, data } })["add"]!["_id"]!;
    }

    static object Filling(string owner, string id) =>
        new { handler = "HELP_ASSIST", _requester = owner, _item_id = id };
    static int? Fill(WirePlayer helper, string owner, string id) =>
        (int?)helper.Ask("HELP_EVENTS", Filling(owner, id))["error_code"];

    static JsonArray Boxes(WirePlayer player, string owner) =>
        player.Ask("HELP_EVENTS", new { handler = "LOAD_Help", _auth_token = owner })["_list"]!.AsArray();

    [Fact]
    public void Of_two_helpers_the_first_fills_the_box_and_no_stranger_touches_it()
    {
        var (mia, ben, kim, stranger) = (Player(), Player("Ben"), Player("Kim"), Player("stranger"));
        Befriend(mia, ben, kim);
        string id = Ask(mia, Airport);
        Assert.Equal("denied", stranger.Error("HELP_EVENTS", new { handler = "LOAD_Help", _auth_token = mia.Id }));
        Assert.All([stranger, mia], who => Assert.Equal("denied", who.Error("HELP_EVENTS", Filling(mia.Id, id))));
        ben.Ask("HELP_EVENTS", new { handler = "HELP_REMOVE", _auth_token = mia.Id, _item_id = id });
        Assert.Equal((null, 1, 1), (Fill(ben, mia.Id, id), Fill(kim, mia.Id, id), Fill(ben, mia.Id, id)));
        Assert.Equal(ben.Id, (string?)Assert.Single(Boxes(mia, mia.Id))!["_helper"]!["player_id"]);
        Assert.EndsWith("FRIEND_ACCEPT HELP_Assist", Told(mia));
        // The owner comes too late to fill it himself, and the friend's goods stay.
        var late = mia.Ask("HELP_EVENTS", new { handler = "HELP_REMOVE", _item_id = id, _withdraw = 1 });
        Assert.Equal((1, ben.Id), ((int)late["error_code"]!, (string?)late["helper_info"]!["player_id"]));
        Assert.Single(Boxes(mia, mia.Id));
    }

    [Fact]
    public void A_filled_box_can_be_collected_until_its_receipt_or_the_next_request()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Befriend(mia, ben);
        int Collect(string id) => (int)mia.Ask("HELP_EVENTS", new { handler = "HELP_REMOVE", _item_id = id })["return_code"]!;
        string[] ids = [Ask(mia, Cruise), Ask(mia, Cruise, 1)];
        Assert.All(ids, id => Assert.Null(Fill(ben, mia.Id, id)));
        Assert.All([.. ids, .. ids], id => Assert.Equal(0, Collect(id)));
        mia.Save(new { Key = Common.ChangePackets.ReceiptKey, Data = "help " + ids[0] });
        Assert.Equal((1, 0), (Collect(ids[0]), Collect(ids[1])));
        Ask(mia, Cruise, 1);
        Assert.Equal(1, Collect(ids[1]));
        Server.Dispose();
        using var store = Store.AsItIs(Database);
        Assert.Equal(0, store.Number("SELECT count(*) FROM claim"));
    }

    [Fact]
    public void A_clan_hears_of_a_new_box_although_nobody_has_seen_the_call_of_the_day_before()
    {
        AddSetting("<clan member_limit='9' rejoin_cooltime='10'/>");
        Restart();
        var mia = Player();
        var DATAS = new { _name = "Gulls", _desc = "", _open_type = 1, _limit_level = 1, _language = 1, _icon = new[] { 1, 1, 1, 0 } };
        string path = $"team_chat/{mia.Ask("CLAN_EVENTS", new { handler = "CLAN_Create", DATAS })["clan"]!["tag"]}/5";
        Ask(mia, Airport);
        Now = Now.AddHours(25);
        Ask(mia, Airport);
        Assert.Equal(Epoch / 1000, (long)Assert.Single(mia.Ask("TREE", new { @operator = "query", path })["list"]!.AsArray())!["value"]!["data"]!["ts"]!);
    }

    [Fact]
    public void A_box_that_was_replaced_or_whose_ship_has_left_is_gone()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Befriend(mia, ben);
        long leaves = Now.AddHours(9 + 1).Ticks;
        string[] ids =
            [Ask(mia, Airport), Ask(mia, Airport, 1), Ask(mia, Cruise, 0, leaves), Ask(mia, Cruise, 1, leaves)];
        Assert.Equal([0, null, null], ids[..3].Select(id => Fill(ben, mia.Id, id)));
        Now = Now.AddHours(1);
        Assert.Equal(0, Fill(ben, mia.Id, ids[3]));
    }

    [Fact]
    public void A_neighbour_fills_a_friends_box_and_asks_every_third_day_for_what_the_friend_can_make()
    {
        var mia = Player();
        Friends(mia);
        Make(mia, "REQUEST", Pia);
        Now = Now.AddMinutes(1);
        Friends(mia);
        Ask(mia, Airport);
        Now = Now.AddMinutes(4);
        Assert.Null(Boxes(mia, mia.Id)[0]!["_helper"]);
        Now = Now.AddMinutes(11);
        Assert.Equal("Pia", (string?)Boxes(mia, mia.Id)[0]!["_helper"]!["name"]);

        List<int> WantedInTwelveDays()
        {
            var wanted = new List<int>();
            for (int day = 0; day < 12; day++, Now = Now.AddDays(1))
                wanted.AddRange(Boxes(mia, Pia).Select(box => (int)box!["_data"]!["request_id"]!));
            return wanted;
        }
        Assert.Equal([30001, 30001, 30001, 30001], WantedInTwelveDays());
        // She has repaired the fishing port.
        mia.Save(WirePlayer.Whole("USER_Work", new { list = new[] { new { id = 13, data = new { botas = Array.Empty<int>() } } } }));
        Assert.Contains(35001, WantedInTwelveDays());
    }

    [Fact]
    public void The_rich_friend_has_a_box_for_each_player()
    {
        var players = new[] { Player(), Player("Kim") };
        int filled = 0;
        for (int day = 0; day < 3; day++, Now = Now.AddDays(1))
            foreach (var player in players)
                filled += Boxes(player, Rich).Count(box => Fill(player, Rich, (string)box!["_id"]!) == null);
        Assert.Equal(players.Length, filled);
    }

    [Fact]
    public void Whoever_has_no_neighbour_among_his_friends_is_helped_by_the_rich_one()
    {
        var mia = Player();
        Befriend(mia, Player("Ben"));
        foreach (int building in (int[])[Airport, Cruise]) Ask(mia, building);
        Assert.All(Boxes(mia, mia.Id), box => Assert.Null(box!["_helper"]));
        Now = Now.AddMinutes(16);
        Assert.Equal(["Odette", null], Boxes(mia, mia.Id).Select(box => (string?)box!["_helper"]?["name"]));
    }

    [Fact]
    public void A_deleted_account_leaves_the_others_lists_whole_and_them_what_he_gave()
    {
        var (mia, ben, kim) = (Player(), Player("Ben"), Player("Kim"));
        Befriend(mia, ben, kim);
        foreach (var helper in new[] { ben, kim })
        {
            mia.Ask("FOLLOWER", new { @operator = "add", targetID = helper.Id });
            helper.Ask("FOLLOWER", new { @operator = "add", targetID = mia.Id });
            helper.Ask("FRIEND_EVENTS", new { handler = "FRIENDSHIP_SEND", _receiver = mia.Id });
            helper.Ask("HEART_SEND", new { _auth_token = helper.Id, _target_token = mia.Id, _count = 1 });
        }
        Fill(ben, mia.Id, Ask(mia, Airport));
        ben.Ask("ACCOUNT_DELETE");

        Assert.Equal((null, 0), (StateOf(mia, ben.Id), StateOf(mia, kim.Id)));
        var follows = mia.Ask("FOLLOWER", new { @operator = "load" });
        Assert.Equal(
            (kim.Id, 1), ((string?)follows["list"]!.AsArray().Single()!["playerId"], (int)follows["followerCount"]!));
        Assert.Equal(kim.Id, (string?)mia.Ask("HELP_EVENTS", new { handler = "LOAD_HELPER" })["list"]!.AsArray()
            .Single()!["p1"]);
        Assert.Equal(2, mia.Ask("FRIEND_EVENTS", new { handler = "LOAD_FRIENDSHIP" })["receive_list"]!.AsArray().Count);
        Assert.Equal(2, mia.Ask("LOAD_HEART")["hearts"]!.AsArray().Count);
        Assert.Equal("Odette", (string?)Boxes(mia, mia.Id)[0]!["_helper"]!["name"]);
        string told = Told(mia);
        Assert.EndsWith("FRIEND_REMOVE", told);
        Assert.DoesNotContain("HELP_Assist", told);
    }

    [Fact]
    public void The_older_airports_box_is_filled_once_and_its_helper_named_once()
    {
        var (mia, ben, kim) = (Player(), Player("Ben"), Player("Kim"));
        Befriend(mia, ben, kim);
        mia.Ask("HELP_Request", new { _type = "airport", _time = 77, _data = new { _line = 1, _box = 2 } });
        var fill = new { _helper = mia.Id, _time = 77 };
        Assert.Equal(
            [0, 1], new[] { ben, kim }.Select(who => (int)who.Ask("HELP_Request_Helper", fill)["return_code"]!));
        Assert.Equal(["", ben.Id, ""],
            new[] { kim, mia, mia }.Select(who => (string?)who.Ask("HELP_Request_Confirm", fill)["helper"]));
    }
}
