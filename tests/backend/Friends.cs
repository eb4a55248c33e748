using Sunmere;

namespace Backend.Tests;

public class Friends : Neighbourhood
{
    static string TagOf(WirePlayer player) => (string)player.Ask("ACCOUNT_DETAIL")["private_tag"]!;

    [Theory]
    [InlineData("ACCEPT", 0, 0)]
    [InlineData("REFUSAL", -2, null)]
    public void Only_the_one_who_was_asked_answers_a_request(string answer, int? asker, int? asked)
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Assert.Equal(
            (0, 1, 3), (Make(mia, "REQUEST", ben.Id), Make(mia, "REQUEST", ben.Id), Make(ben, "REQUEST", mia.Id)));
        Assert.Equal((1, 0, 1), (Make(mia, answer, ben.Id), Make(ben, answer, mia.Id), Make(ben, answer, mia.Id)));
        Assert.Equal((asker, asked), (StateOf(mia, ben.Id), StateOf(ben, mia.Id)));
        // What he has answered is no news to him.
        Assert.Equal(("FRIEND_" + answer, ""), (Told(mia), Told(ben)));
    }

    [Fact]
    public void A_pest_delays_nobody_elses_message_and_what_he_withdraws_is_not_told()
    {
        var (mia, pest, ben) = (Player(), Player("pest"), Player("Ben"));
        for (int i = 0; i < 30; i++)
        {
            Make(pest, "REQUEST", mia.Id);
            Make(pest, "REQUEST_CANCEL", mia.Id);
            pest.Ask("GUEST_BOOK_EVENTS", new { handler = "GUEST_BOOK_ADD", receiverId = mia.Id, message = $"{i}" });
        }
        Make(ben, "REQUEST", mia.Id);
        Assert.Equal(string.Join(' ', ["FRIEND_REQUEST", .. Enumerable.Repeat("GUEST_BOOK_UPDATE", 9)]),
            string.Join(' ', Told(mia).Split(' ').Order()));
    }

    [Fact]
    public void Nobody_gets_more_friends_than_the_list_holds()
    {
        var (mia, late, later) = (Player(), Player("late"), Player("later"));
        Make(late, "REQUEST", mia.Id);
        Befriend(mia, Player("a"), Player("b"), Player("c"));
        Assert.Equal(
            (3, 8, 5), (Make(mia, "ACCEPT", late.Id), Make(mia, "REQUEST", later.Id), Make(later, "REQUEST", mia.Id)));
        Assert.Equal(2, (int)later.Ask("FRIEND_INVITE", new { _target = TagOf(mia) })["return_code"]!);
    }

    [Fact]
    public void A_code_finds_the_public_part_of_a_profile_and_makes_friends_once()
    {
        var (mia, ben, kim) = (Player(), Player("Ben"), Player("Kim"));
        ben.Save(WirePlayer.Whole("USER_Info", new { name = "[b]Ben", cash = 777, photo_url = "https://example.org/spy.png" }));
        var found = mia.Ask(
            "FRIEND_EVENTS", new { handler = "LOAD_FRIEND_SEARCH", ID = TagOf(ben) })["RESULT"]!["info"]!;
        Assert.Equal(("bBen", "", null), ((string?)found["name"], (string?)found["photo_url"], found["cash"]));
        var codes = new[] { mia, ben, ben, kim }.Select(other =>
            (int)mia.Ask("FRIEND_INVITE", new { _target = TagOf(other) })["return_code"]!);
        Assert.Equal([6, 0, 3, 4], codes);
        Assert.Equal(0, StateOf(ben, mia.Id));
    }

    [Fact]
    public void Real_players_are_recommended_before_neighbours_and_nobody_who_is_listed()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        ben.Ask("USER_CHANGE_NAME", new { name = "Ben" });
        // Who has only just begun has no name yet.
        Now = Now.AddMinutes(2);
        Player("newcomer");
        Make(mia, "REQUEST", Pia);
        var list = mia.Ask("FRIEND_EVENTS", new { handler = "LOAD_Friend_Recommend", _level = 8 })["list"]!.AsArray();
        Assert.Equal(ben.Id, (string?)list[0]!["info"]!["player_id"]);
        Assert.Equal(["Tomas", "Noor"], list.Skip(1).Select(entry => (string?)entry!["info"]!["name"]));
    }

    [Fact]
    public void A_neighbour_accepts_within_a_minute_and_one_asks_each_day_however_often_the_player_looks()
    {
        Now = Now.Date;
        var mia = Player();
        Friends(mia);
        Make(mia, "REQUEST", Pia);
        Now = Now.AddSeconds(19);
        Assert.Equal(1, StateOf(mia, Pia));
        Now = Now.AddSeconds(41);
        Assert.Equal(0, StateOf(mia, Pia));
        for (int hour = 1; hour < 24; hour++, Now = Now.AddHours(1)) Friends(mia);
        Now = Now.Date.AddDays(1).AddMilliseconds(-1);
        Assert.Single(Friends(mia), entry => (int)entry!["state"]! == 2);
    }

    [Fact]
    public void A_present_goes_once_a_day_to_a_friend_and_is_paid_once_to_him()
    {
        var (mia, ben, kim) = (Player(), Player("Ben"), Player("Kim"));
        Befriend(mia, ben);
        var send = new { handler = "FRIENDSHIP_SEND", _receiver = ben.Id };
        int Send() => (int)mia.Ask("FRIEND_EVENTS", send)["return_code"]!;
        Assert.Equal(("denied", 0, 2), (kim.Error("FRIEND_EVENTS", send), Send(), Send()));
        Now = Now.AddHours(5);
        Assert.Equal(0, Send());

        var waiting = ben.Ask("FRIEND_EVENTS", new { handler = "LOAD_FRIENDSHIP" })["receive_list"]!.AsArray();
        var list = waiting.Concat(waiting).Select(present => (string?)present!["id"]);
        var take = new { handler = "FRIENDSHIP_RECEIVE_LIST", list };
        // The first reply may be lost.
        Assert.Equal([0, 2, 2], new[] { kim, ben, ben }.Select(who => (int)who.Ask("FRIEND_EVENTS", take)["count"]!));
        Assert.Equal(2, Send());
        // His game ended before it had booked them.
        ben.Part("USER_Info");
        Assert.Equal(2, (int)Assert.Single(ben.Mailbox())!["value"]!);
    }

    [Fact]
    public void Presents_that_nobody_comes_for_leave_one_message_of_each_friend()
    {
        var (mia, ben, kim) = (Player(), Player("Ben"), Player("Kim"));
        Befriend(mia, ben, kim);
        for (int day = 0; day < 3; day++, Now = Now.AddDays(1))
            foreach (var friend in new[] { ben, kim }) friend.Ask("FRIEND_EVENTS", new { handler = "FRIENDSHIP_SEND", _receiver = mia.Id });
        Assert.Equal(2, Told(mia).Split("HELPER_ADD").Length - 1);
    }

    [Fact]
    public void Letters_are_written_in_ones_own_name_and_collected_once()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Befriend(mia, ben);
        string? Send(string from, string to, int _count) =>
            mia.Error("HEART_SEND", new { _auth_token = from, _target_token = to, _count });
        Assert.Equal(
            ("denied", "denied", "denied"), (Send(ben.Id, mia.Id, 3), Send(Rich, ben.Id, 3), Send(mia.Id, mia.Id, 3)));
        Assert.Equal(("malformed", null), (Send(mia.Id, ben.Id, 11), Send(mia.Id, ben.Id, 3)));
        var collect = new { _list = new { list = new[] { (long)ben.Ask("LOAD_HEART")["hearts"]![0]!["id"]! } } };
        int? Collect(WirePlayer who) => (int?)who.Ask("HEART_COLLECT", collect)["count"];
        // The first reply may be lost.
        Assert.Equal([null, 3, 3], new[] { mia, ben, ben }.Select(Collect));
        ben.Save(new { Key = Common.ChangePackets.ReceiptKey, Data = $"letters {collect._list.list[0]}" });
        Assert.Null(Collect(ben));
    }

    [Fact]
    public void A_pass_names_the_friends_who_have_one_too_and_the_favourite_towns()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Befriend(mia, ben, Player("Ida"));
        var pass = ben.Ask("PASS_SIGN_IN", new { provider = "FB", name = "Ben", password = "seven blue parasols", create = 1 });
        ben.Ask("PASS_CONNECT", new { accessToken = (string?)pass["token"] });
        mia.Ask("LIKE_SEND", new { _receiver = ben.Id, _index = 0 });
        Assert.Equal((string?)pass["id"], (string?)Assert.Single(mia.Ask("PASS_FRIENDS")["data"]!.AsArray())!["id"]);
        Assert.Equal(ben.Id, (string?)Assert.Single(mia.Ask("PASS_LIKES")["data"]!.AsArray())!["id"]);
    }

    [Fact]
    public void Friends_and_guests_hear_how_a_player_is_now_and_only_friends_of_his_boxes()
    {
        var (mia, ben, guest, stranger) = (Player(), Player("Ben"), Player("guest"), Player("stranger"));
        Befriend(mia, ben);
        guest.Ask("VISIT_REGISTER_VISITER", new { ID = mia.Id });
        var box = new { building_id = 50013, building_index = 4, request_index = 0, request_id = 30001, request_count = 1 };
        mia.Ask("HELP_EVENTS", new { handler = "HELP_ADD", _help = new { expiry_time = -1, data = box } });
        mia.Ask("USER_CHANGE_NAME", new { name = "Maja" });
        mia.Save(WirePlayer.Whole("USER_Info", new { name = "Maja", cash = 5 }));
        Assert.Equal((("Maja", true), ("Maja", false), ""), (News(ben), News(guest), Told(stranger)));

        static (string?, bool) News(WirePlayer player)
        {
            var news = Assert.Single(player.Ask("MESSAGE_SYNC", new { lastSyncTime = 0 })["messageList"]!.AsArray(),
                message => (string?)message!["extCode"] == "PLAYER_CHANGED")!["data"]!;
            return ((string?)news["present"]!["info"]!["name"], (bool)news["has_help"]!);
        }
    }

    [Fact]
    public void The_last_town_that_one_may_follow_can_be_told_again_after_a_lost_answer()
    {
        var mia = Player();
        var towns = Enumerable.Range(1, 31).Select(number => Player($"town {number}")).ToList();
        Assert.All(towns.Take(30).Append(towns[29]), town => Assert.True(Follow(town)));
        Assert.False(Follow(towns[30]));

        bool Follow(WirePlayer town) => (bool)mia.Ask("FOLLOWER", new { @operator = "add", targetID = town.Id })["result"]!;
    }
}
