using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class ClanChat : Neighbourhood
{
    const int Juice = 30001;

    readonly WirePlayer _mia, _ben, _stranger;
    readonly string _clan;

    public ClanChat()
    {
        AddSetting("<clan member_limit='9' rejoin_cooltime='10' recipe_request_cooltime='240' assist_reward_count='3' notice_cooltime='10'/>");
        Write("tables/recipes.tsv", "Int32\tInt32\tInt32\tInt32\tInt32\nID\tRank\tView\tClubRequest\tClubActivity\n30001\t4\t1\t3\t1");
        Write("neighbours/clans.tsv", """
            Int32 String String Int32 Int32 Int32 String String
            ID Name Words Language Open_Type Limit_Level Icon Post
            1 Driftwood Tea 1 0 1 1,1,1,0
            """.Replace(' ', '\t'));
        Write("neighbours/lines.tsv", "Int32\tString\tString\nID\tEnglish\tKorean\n0\tNo idea.\t몰라요.\n"
            + string.Concat(Enumerable.Range(1, 30).Select(line => $"{line}\tline {line}\t줄 {line}\n")));
        Write("neighbours/notices.tsv", "Int32\tString\tString\nID\tEnglish\tKorean\n0\tWelcome.\t환영해요.\n1\tHello.\t안녕.");
        Lead = TimeSpan.FromHours(5);
        Restart();
        (_mia, _ben, _stranger) = (Player(), Player("Ben"), Player("stranger"));
        var DATAS = new { _name = "Teapots", _desc = "", _open_type = 0, _limit_level = 1, _language = 1, _icon = new[] { 1, 1, 1, 0 } };
        _clan = (string)_ben.Ask("CLAN_EVENTS", new { handler = "CLAN_Create", DATAS })["clan"]!["tag"]!;
        Join(_mia, _clan);
    }

    static void Join(WirePlayer who, string clan) =>
        Assert.Equal(0, (int)who.Ask("CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = clan, _open_type = 0 })["return_code"]!);

    string Node(string name, string? clan = null) => $"team_chat/{clan ?? _clan}/{name}";

    static object Post(string path, object value) => new { @operator = "push", path, value };
    object Saying(string words) => Post(Node("default"), new { type = 0, user_id = "someone else", data = new { message = words } });

    static List<JsonNode> Read(WirePlayer who, string path) =>
        [.. who.Ask("TREE", new { @operator = "query", path })["list"]!.AsArray().Select(entry => entry!["value"]!)];

    static IEnumerable<string> Words(WirePlayer who, string path) =>
        Read(who, path).Select(entry => (string?)entry["data"]!["message"]).OfType<string>();

    static JsonNode Watch(WirePlayer who, string path, long? since) => who.Ask("TREE", new { @operator = "watch", list = new[] { new { path, since } } });

    static object Goods(string handler, object? target = null, long id = Juice) =>
        new { handler = "CLAN_" + handler, id, target_id = target, id_list = new[] { id } };
    static JsonNode Ask(WirePlayer who, object request) => who.Ask("CLAN_ASSIST_GOODS_EVENTS", request);

    [Fact]
    public void However_much_one_member_says_the_others_words_stay()
    {
        _mia.Ask("TREE", Saying("The kettle is on"));
        for (int i = 0; i < 250; i++) _ben.Ask("TREE", Saying("line"));
        Assert.Equal(("The kettle is on", 200), (Words(_mia, Node("default")).First(), Read(_mia, Node("default")).Count));
    }

    [Fact]
    public void Members_write_as_themselves_and_nobody_else_reads_or_writes()
    {
        _mia.Ask("TREE", Saying("차 [b]한 잔[/b]?"));
        var post = Read(_ben, Node("default"))[^1];
        Assert.Equal((_mia.Id, "차 [b]한 잔[/b]?"), ((string?)post["user_id"], (string?)post["data"]!["message"]));

        var news = new { type = 2, data = new { message_id = "1010", name = "Ben" } };
        object[] refused =
            [Saying(" "), Post(Node("1"), post), Post($"private_log/7/{_ben.Id}", post), Post(Node("default"), news)];
        Assert.All(refused, request => Assert.NotNull(_mia.Error("TREE", request)));
        Assert.Equal("denied", _stranger.Error("TREE", Saying("Hello")));
        Assert.Equal("denied", _stranger.Error("TREE", new { @operator = "query", path = Node("default") }));
        Assert.Empty(Watch(_stranger, Node("default"), 0)["changes"]!.AsArray());
        Assert.Equal("denied", _mia.Error("TREE", new { @operator = "query", path = $"private_log/7/{_ben.Id}" }));
    }

    [Fact]
    public void Whoever_watches_hears_of_each_change_once_and_in_order()
    {
        long since = (long)Watch(_ben, Node("default"), null)["seq"]!;
        for (int i = 0; i < 3; i++) _mia.Ask("TREE", Saying($"{i}"));
        var heard = Watch(_ben, Node("default"), since);
        Assert.Equal(["0", "1", "2"], heard["changes"]!.AsArray().Select(change => (string?)change!["value"]!["data"]!["message"]));
        Assert.Equal(3, heard["changes"]!.AsArray().Select(change => (long)change!["value"]!["timestamp"]!).Distinct().Count());

        // Its author and the clan's leaders take a post back.
        string id = (string)heard["changes"]![0]!["key"]!;
        var kim = Player("Kim");
        Join(kim, _clan);
        object removal = new { id, type = 0 };
        Assert.Equal(("denied", "denied"), (kim.Error("live_call_remove_chat", removal), _stranger.Error("live_call_remove_chat", removal)));
        since = (long)Watch(_ben, Node("default"), since)["seq"]!;
        _ben.Ask("live_call_remove_chat", removal);
        Assert.Equal("removed", (string?)Assert.Single(Watch(_mia, Node("default"), since)["changes"]!.AsArray())!["kind"]);
        Assert.DoesNotContain("0", Words(_mia, Node("default")));
    }

    [Fact]
    public void Goods_are_asked_for_once_in_a_while_given_up_to_their_number_and_fetched_once()
    {
        Ask(_mia, Goods("REQUEST_GOODS"));
        Assert.Equal("denied", _mia.Error("CLAN_ASSIST_GOODS_EVENTS", Goods("REQUEST_GOODS")));
        long ts = (long)Assert.Single(Read(_ben, Node("1")))["data"]!["ts"]!;
        // Not even the clan's master takes away what a member still waits for.
        string key = (string)_ben.Ask("TREE", new { @operator = "query", path = Node("1") })["list"]![0]!["key"]!;
        Assert.Equal("denied", _ben.Error("live_call_remove_chat", new { id = key, type = 1 }));
        var giving = Goods("ASSIST_GOODS", _mia.Id, ts);
        Assert.All([_mia, _stranger], who => Assert.Equal("denied", who.Error("CLAN_ASSIST_GOODS_EVENTS", giving)));
        List<JsonNode> Fetched() => [.. Ask(_mia, Goods("RECEIVE_GOODS", id: ts))["result_list"]!.AsArray().Select(one => one!)];
        List<JsonNode> given = [Ask(_ben, giving)];
        Assert.Equal(1, (int)Assert.Single(Fetched())["count"]!);
        given.AddRange(Enumerable.Range(0, 3).Select(_ => Ask(_ben, giving)));
        Assert.Equal([(1, 0), (1, 0), (1, 1), (0, 0)], given.Select(reply => ((int)reply["result_code"]!, (int)reply["point_reward"]!)));
        Assert.Equal(3, (int)Read(_mia, Node("1"))[0]["data"]!["count"]!);

        // They wait for her, even if she asks anew before she has looked.
        Now = Now.AddDays(2);
        Ask(_mia, Goods("REQUEST_GOODS"));
        var rest = Assert.Single(Fetched());
        Assert.Equal((2, 2), ((int)rest["count"]!, rest["assistor"]!.AsArray().Count));
        Assert.Empty(Fetched());
    }

    [Fact]
    public void Neighbours_talk_without_repeating_themselves_give_goods_and_are_understood()
    {
        string theirs = (string)_stranger.Ask("CLAN_EVENTS", new { handler = "LOAD_CLAN_LIST", type = "NAME", searchID = "Driftwood", language = 1, count = 9, offset = 0 })
            ["list"]![0]!["tag"]!;
        Join(_stranger, theirs);
        void Look() => _stranger.Ask("MESSAGE_SYNC", new { lastSyncTime = Epoch });
        Look();
        // By the clock of the waits, which may lead the date by which he has joined.
        Now = Now.AddMinutes(30);
        Look();
        Assert.Equal("Welcome.", (string?)Assert.Single(_stranger.Ask("CLAN_EVENTS", new { handler = "LOAD_CLAN_MESSAGE" })["list"]!.AsArray())!["message"]);
        Ask(_stranger, Goods("REQUEST_GOODS"));
        for (int day = 0; day < 7; day++)
        {
            Now = Now.AddDays(1);
            Look();
        }
        var said = Words(_stranger, Node("default", theirs)).ToList();
        Assert.InRange(said.Count, 7 * 3, 10 * 3 + 1);
        Assert.Equal(said.Distinct(), said);
        var info = _stranger.Ask("CLAN_EVENTS", new { handler = "LOAD_ClanInfo" });
        Assert.Equal(3, (int)info["request_goods"]![0]!["assist"]!);
        // Nobody has been away since before he spoke.
        var last = Read(_stranger, Node("default", theirs)).Where(entry => entry["data"]!["message"] != null).MaxBy(entry => (long)entry["timestamp"]!)!;
        var speaker = info["data"]!["members"]!.AsArray().Single(one => (string?)one!["id"] == (string?)last["user_id"])!;
        Assert.True((long)speaker["time"]! > (long)last["timestamp"]! - 60_000);

        Assert.InRange(Read(_stranger, Node("1", theirs)).Count(entry => (string?)entry["user_id"] != _stranger.Id), 6, 7);

        string Translated(string value)
        {
            _stranger.Ask("live_translate_text", new { value, language = "ko", message_id = "7" });
            return (string)Read(_stranger, $"users/{_stranger.Id}")[0]["translated"]!;
        }
        Assert.Equal(("줄 5", "몰라요."), (Translated("line 5"), Translated("Bonjour")));

        // One whose turn comes late on a day and early on the next may not ask again yet, and does not try.
        for (int day = 0; day < 60; day++)
        {
            Now = Now.AddDays(1);
            Look();
        }
        Assert.Empty(Reports);
    }
}
