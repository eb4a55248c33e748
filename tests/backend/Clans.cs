using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Clans : Neighbourhood
{
    const int Open = 0, Closed = 1, OnRequest = 2, Member = 10, Elder = 20, Deputy = 30, Master = 40;

    /// <summary>In the order of their rights. The stranger is in no clan.</summary>
    readonly Dictionary<string, WirePlayer> _people = [];
    string _tag = "";

    public Clans() => AddSetting("<clan member_limit='9' change_name_cost='50' notice_cooltime='12' rejoin_cooltime='10'><promotion duration='60'/></clan>");

    static JsonNode Ask(WirePlayer who, object request) => who.Ask("CLAN_EVENTS", request);

    static string Found(WirePlayer master, string name, int entrance = Open)
    {
        var DATAS = new { _name = name, _desc = "", _open_type = entrance, _limit_level = 1, _language = 1, _icon = new[] { 1, 1, 1, 0 } };
        return (string)Ask(master, new { handler = "CLAN_Create", DATAS })["clan"]!["tag"]!;
    }

    static int Join(WirePlayer who, string tag, int entrance = Open) =>
        (int)Ask(who, new { handler = "CLAN_Join", _clan_id = tag, _open_type = entrance })["return_code"]!;

    static int Grade(WirePlayer by, WirePlayer member, int grade) =>
        (int)Ask(by, new { handler = "CLAN_CHANGE_GRADE", memberId = member.Id, targetGrade = grade })["return_code"]!;

    static JsonNode? ClanOf(WirePlayer who) => Ask(who, new { handler = "LOAD_ClanInfo" })["data"];
    static string Seen(WirePlayer by, string tag) => Ask(by, new { handler = "LOAD_ClanInfo", CLANID = tag })["data"]!.ToJsonString();

    void Gather()
    {
        foreach (string name in (string[])["stranger", "member", "elder", "deputy", "master"]) _people[name] = Player(name);
        _tag = Found(_people["master"], "Sandbank");
        foreach (string name in (string[])["member", "elder", "deputy"]) Assert.Equal(0, Join(_people[name], _tag));
        Assert.Equal((0, 0), (Grade(_people["master"], _people["elder"], Elder), Grade(_people["master"], _people["deputy"], Deputy)));
    }

    WirePlayer Recruit(string name)
    {
        var recruit = Player(name);
        Assert.Equal(0, Join(recruit, _tag));
        return recruit;
    }

    static object Form(object changes) => new { handler = "CLAN_Update", DATAS = changes };

    /// <summary>Every request that only some may make, with the lowest grade that may. Each caller gets a fresh player to try it on.</summary>
    Dictionary<string, (int Least, Func<string, object> Request)> Deeds => new()
    {
        ["edit"] = (Deputy, by => Form(new { _desc = by, _open_type = Open, _limit_level = 2, _language = 0, _icon = new[] { 1, 2, 3, 4 } })),
        ["mark"] = (Deputy, by => Form(new { _icon_mode = true, _icon = new[] { 1, by.Length, 1, 1 } })),
        ["rename"] = (Master, by => Form(new { _name_mode = true, _name = "Gulls", ID = _tag, _cost = 0 })),
        ["notice"] = (Deputy, by => new { handler = "CLAN_MESSAGE_ADD", type = 0, message = by }),
        ["invite"] = (Elder, by => new { handler = "CLAN_MESSAGE_ADD", type = 4, receiverIdList = new[] { Player("guest of " + by).Id } }),
        ["look for"] = (Elder, by => new { handler = "CLAN_FIND_USER", guest_tag = (string)Player("guest of " + by).Ask("ACCOUNT_DETAIL")["private_tag"]! }),
        ["promote"] = (Deputy, by => new { handler = "CLAN_PR", @operator = "add", data = new { message = by, message_id = 0, time = 9999 } }),
        ["remove"] = (Deputy, by => new { handler = "CLAN_KICK_OFF", memberId = Recruit("victim of " + by).Id, clanId = _tag }),
        ["make elder"] = (Deputy, by => Raise(by, Elder)),
        ["make deputy"] = (Master, by => Raise(by, Deputy)),
        ["hand over"] = (Master, by => Raise(by, Master)),
        ["take in"] = (Deputy, by => new { handler = "CLAN_Join", _operator = "accept_request", _clan_id = _tag, _member_id = Asking("guest of " + by).Id }),
    };

    object Raise(string by, int grade) =>
        new { handler = "CLAN_CHANGE_GRADE", memberId = Recruit("friend of " + by).Id, targetGrade = grade, clanId = _tag };

    WirePlayer Asking(string name)
    {
        var asking = Player(name);
        Ask(_people["master"], Form(new { _desc = "", _open_type = OnRequest, _limit_level = 1, _language = 1, _icon = new[] { 1, 1, 1, 0 } }));
        Assert.Equal(0, Join(asking, _tag, OnRequest));
        return asking;
    }

    [Theory]
    [InlineData("edit"), InlineData("mark"), InlineData("rename"), InlineData("notice"), InlineData("invite"), InlineData("look for")]
    [InlineData("promote"), InlineData("remove"), InlineData("make elder"), InlineData("make deputy"), InlineData("hand over"), InlineData("take in")]
    public void Only_those_of_the_grade_may(string deed)
    {
        Gather();
        var (least, request) = Deeds[deed];
        int grade = 0;
        foreach (var (name, who) in _people)
        {
            var asked = request(name);
            string before = Seen(who, _tag);
            var reply = JsonNode.Parse(Server.Answer("CLAN_EVENTS", who.Body("CLAN_EVENTS", asked)))!;
            var data = reply["scriptData"];
            bool done = reply["error"] == null && (int?)data!["return_code"] is null or 0;
            Assert.True(done == grade >= least, $"{name}: {reply}");
            if (!done) Assert.Equal(before, Seen(who, _tag));
            grade += 10;
            Now = Now.AddHours(2);
        }
    }

    [Fact]
    public void A_deputy_manages_only_those_below_him_and_a_master_first_hands_over()
    {
        Gather();
        var (master, deputy) = (_people["master"], _people["deputy"]);
        Assert.Equal((1, 1), (Grade(deputy, master, Member), (int)Ask(deputy, new { handler = "CLAN_KICK_OFF", memberId = master.Id })["return_code"]!));
        // Nor does he take in anybody who has not asked.
        var taking = new { handler = "CLAN_Join", _operator = "accept_request", _clan_id = _tag, _member_id = _people["stranger"].Id };
        Assert.Equal(1, (int)Ask(deputy, taking)["return_code"]!);
        var rival = _people["stranger"];
        Found(rival, "Elsewhere");
        Assert.Equal((2, 2), (Grade(rival, deputy, Member), (int)Ask(rival, new { handler = "CLAN_KICK_OFF", memberId = deputy.Id, clanId = _tag })["return_code"]!));
        Assert.Equal(1, (int)Ask(master, new { handler = "CLAN_Leave" })["return_code"]!);
        Assert.Equal(0, Grade(master, deputy, Master));
        Assert.Equal(0, (int)Ask(master, new { handler = "CLAN_Leave" })["return_code"]!);
        Assert.Null(ClanOf(master));
        Assert.Equal(1, Join(master, _tag));                                    // he rests first
        Now = Now.AddMinutes(10);
        Assert.Equal(0, Join(master, _tag));
        // A clan whose master deletes his account passes on.
        deputy.Ask("ACCOUNT_DELETE");
        Assert.Equal(Master, (int)ClanOf(_people["elder"])!["members"]!.AsArray().Single(one => (string?)one!["id"] == _people["elder"].Id)!["grade"]!);
        Assert.DoesNotContain(deputy.Id, $"{_people["elder"].Ask("TREE", new { @operator = "query", path = $"team_chat/{_tag}/default" })}");
    }

    [Fact]
    public void Of_two_who_take_the_last_place_one_gets_it()
    {
        Gather();
        for (int more = 0; more < 4; more++) Recruit($"{more}");
        var both = new[] { Player("quick"), Player("quicker") };
        var codes = both.AsParallel().Select(who => Join(who, _tag)).Order().ToList();
        Assert.Equal([0, 1], codes);
        Assert.Single(both, who => ClanOf(who) != null);
    }

    [Fact]
    public void An_invitation_opens_a_closed_clan_once()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        string tag = Found(mia, "Quiet", Closed);
        int Accept() => (int)Ask(ben, new { handler = "CLAN_Join", _operator = "accept", _clan_id = tag, _member_id = ben.Id })["return_code"]!;
        Assert.Equal((3, 1, 1), (Join(ben, tag), Join(ben, tag, Closed), Accept()));
        var invite = new { handler = "CLAN_MESSAGE_ADD", type = 4, receiverIdList = new[] { ben.Id } };
        var states = new[] { mia, mia }.Select(who => (int)Ask(who, invite)["invitation_result"]![0]!["state"]!);
        Assert.Equal([0, 3], states);
        // Whoever asks again has not heard the answer.
        Assert.Equal((0, 0), (Accept(), Accept()));
        Ask(mia, new { handler = "CLAN_KICK_OFF", memberId = ben.Id });
        Assert.Equal(1, Accept());
        Assert.Contains("CLAN_KICK_OFF", Told(ben));
        // In his next clan he must not hear it any more.
        Assert.Equal(0, Join(ben, Found(Player("Zoe"), "Loud")));
        Assert.DoesNotContain("CLAN_KICK_OFF", Told(ben));
    }

    [Fact]
    public void A_rename_is_paid_once_and_names_the_balance_also_when_refused()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Found(ben, "Gulls");
        Found(mia, "Sandbank");
        (int, int) Rename(string _name)
        {
            var reply = Ask(mia, Form(new { _name_mode = true, _name, _cost = 1 }));
            return ((int)reply["return_code"]!, (int)reply["cash"]!);
        }
        Assert.Equal([(3, 250), (-1, 250), (0, 200), (3, 200), (0, 150)], [Rename("gulls"), Rename("[b]"), Rename("terns"), Rename("terns"), Rename("Terns")]);
        Assert.Equal([(10001, -50), (10001, -50)], mia.Unpaid());
    }

    [Fact]
    public void Neighbours_join_a_players_clan_and_their_own_take_him_in()
    {
        Write("neighbours/clans.tsv", """
            Int32|String|String|Int32|Int32|Int32|String|String
            ID|Name|Words|Language|Open_Type|Limit_Level|Icon|Post
            1|Tide Pool||1|2|1|1,1,1,0|
            """.Replace('|', '\t'));
        Restart();
        var (mia, ben) = (Player(), Player("Ben"));
        var found = Ask(mia, new { handler = "LOAD_CLAN_LIST", type = "NAME", language = 1, searchID = "pool" })["list"]![0]!;
        Assert.Equal(3, (int)found["member_count"]!);
        Assert.Equal(0, Join(mia, (string)found["tag"]!, OnRequest));
        Found(ben, "Sandbank");
        Befriend(mia, ben);
        var ofFriends = Ask(mia, new { handler = "LOAD_CLAN_LIST", type = "FRIEND" })["list"]!.AsArray();
        Assert.Equal("Sandbank", (string?)Assert.Single(ofFriends)!["name"]);
        ben.Ask("MESSAGE_SYNC", new { lastSyncTime = 0 });
        Now = Now.AddMinutes(1);
        Assert.Contains("CLAN_JOIN_REQUEST_ACCEPT", Told(mia));
        Assert.Equal(4, ClanOf(mia)!["members"]!.AsArray().Count);
        // The list of the members grants its leader in help what the ranking says.
        var leader = mia.Ask("CLAN_TASK_EVENTS", new { handler = "LOAD_CLAN_SCORE_RANKING" })["ranker"]!.AsArray()[^1]!;
        var listed = ClanOf(mia)!["members"]!.AsArray().Single(one => (string?)one!["id"] == (string?)leader["id"])!;
        Assert.InRange((long)leader["score"]!, 1, (long)listed["help_count"]!);
        Now = Now.AddHours(10);
        ben.Ask("MESSAGE_SYNC", new { lastSyncTime = 0 });
        // Those who share a clan with a real player stay with him.
        Assert.Single(ClanOf(ben)!["members"]!.AsArray());

        // Who plays alone is invited in his language, which the game names only when it starts.
        var kim = Player("Kim");
        foreach (int? language in (int?[])[1, null]) Ask(kim, new { handler = "LOAD_ClanInfo", language });
        string told = "";
        for (int day = 0; day < 9; day++, Now = Now.AddDays(1)) told += Told(kim);
        Assert.Contains("CLAN_INVITED", told);
    }

    [Fact]
    public void One_neighbour_comes_also_to_a_clan_of_many_players()
    {
        Gather();
        Recruit("another");
        void Look() => _people["master"].Ask("MESSAGE_SYNC", new { lastSyncTime = 0 });
        Look();
        Now = Now.AddHours(5);
        Look();
        string[] Members() => [.. ClanOf(_people["master"])!["members"]!.AsArray().Select(member => (string)member!["id"]!)];
        Assert.Equal(6, Members().Length);
        // Where he is sent away, no other follows.
        Ask(_people["master"], new { handler = "CLAN_KICK_OFF", memberId = Members().Single(id => id.StartsWith("00000")), clanId = _tag });
        Now = Now.AddHours(5);
        Look();
        Assert.Equal(5, Members().Length);
    }

    [Fact]
    public void No_neighbour_leaves_his_clan_for_one_that_is_full()
    {
        string own = (string)Server.ActAs(Pia, "CLAN_EVENTS", new JsonObject
        {
            ["handler"] = "CLAN_Create",
            ["DATAS"] = JsonNode.Parse("""{"_name": "Gulls", "_desc": "", "_open_type": 0, "_limit_level": 1, "_language": 1, "_icon": [1, 1, 1, 0]}"""),
        })["clan"]!["tag"]!;
        foreach (string neighbour in (string[])[Rich, $"{3:x24}", $"{4:x24}"])
            Server.ActAs(neighbour, "CLAN_EVENTS", new JsonObject { ["handler"] = "CLAN_Join", ["_clan_id"] = own });
        Gather();
        foreach (int recruit in Enumerable.Range(5, 5)) Recruit($"recruit {recruit}");
        _people["master"].Ask("MESSAGE_SYNC", new { lastSyncTime = 0 });
        Now = Now.AddHours(9);
        _people["master"].Ask("MESSAGE_SYNC", new { lastSyncTime = 0 });
        Assert.Equal(4, Ask(_people["master"], new { handler = "LOAD_ClanInfo", CLANID = own })["data"]!["members"]!.AsArray().Count);

        // To one with room he comes within the hour.
        Found(_people["stranger"], "Terns");
        Told(_people["stranger"]);
        Now = Now.AddHours(1);
        Told(_people["stranger"]);
        Assert.Equal(2, ClanOf(_people["stranger"])!["members"]!.AsArray().Count);
    }

    [Fact]
    public void A_weeks_leaders_are_celebrated_once()
    {
        Gather();
        Now = Now.AddDays(7);
        var (elder, member) = (_people["elder"], _people["member"]);
        JsonNode Board() => member.Ask("CLAN_TASK_EVENTS", new { handler = "LOAD_CLAN_SCORE_RANKING", ranker_time = -1, rank_time = -1 });
        var data = new { building_id = 50013, building_index = 4, request_index = 0, request_id = 30001, request_count = 2 };
        var box = elder.Ask("HELP_EVENTS", new { handler = "HELP_ADD", _help = new { expiry_time = long.MaxValue, data } })["add"]!;
        var help = new { handler = "HELP_ASSIST", _requester = elder.Id, _item_id = (string)box["_id"]!, _activity_point = 7 };
        Assert.Equal(1, (int)member.Ask("HELP_EVENTS", help)["clan_help_count"]!);
        Assert.Equal(7, (int)Board()["rank"]![0]!["list"]![0]!["score"]!);
        Assert.False((bool)Board()["view"]!);
        // On Monday the chat names him. He has not been there since Wednesday.
        string Seen()
        {
            elder.Ask("MESSAGE_SYNC", new { lastSyncTime = 0 });
            return $"{ClanOf(elder)!["members"]!.AsArray().First(one => (string?)one!["id"] == member.Id)!["time"]}";
        }
        string seen = Seen();
        Now = Now.AddDays(5);
        Assert.Equal(seen, Seen());
        Now = Now.AddDays(2);
        Assert.Equal((member.Id, true), ((string?)Board()["ranker"]![0]!["id"], (bool)Board()["view"]!));
        member.Ask("CLAN_SCORE_RANKING_VIEW");
        Assert.False((bool)Board()["view"]!);
    }
}
