using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Visits : Neighbourhood
{
    const string Book = "GUEST_BOOK_EVENTS";

    static string Sign(WirePlayer writer, WirePlayer owner, string message = "Hello") =>
        (string)writer.Ask(Book, new { handler = "GUEST_BOOK_ADD", receiverId = owner.Id, message })["result"]!["id"]!;

    static JsonNode Answer(WirePlayer writer, WirePlayer owner, string itemId, string message = "Yes") =>
        writer.Ask(Book, new { handler = "GUEST_BOOK_REPLY_ADD", receiverId = owner.Id, itemId, message });

    static JsonNode Page(WirePlayer reader, WirePlayer owner, string after = "") =>
        reader.Ask(Book, new { handler = "GUEST_BOOK_GET", playerID = owner.Id, count = 10, itemID = after });

    static List<string> Texts(JsonNode page) =>
        [.. page["list"]!.AsArray().Select(entry => (string)entry!["message"]!)];

    [Fact]
    public void A_visitor_sees_the_town_and_nothing_else_and_changes_nothing()
    {
        var (mia, ben, eve) = (Player(), Player("Ben"), Player("Eve"));
        var parts = new[] { "USER_Town2", "USER_Barn" }.Select(key => new { key, value = new { version = 1 } });
        mia.Ask("LOAD_USER_3", new { Data = new { list = parts } });
        Befriend(mia, ben);
        var before = Server.Fingerprint();
        var wishes = new
        {
            visitTargetID = mia.Id,
            _town_index = 1,
            _load_work_center = 1,
            _key = new { keys = "USER_Barn" }
        };
        var (toStranger, toFriend) = (eve.Ask("VISIT_TOWN_5", wishes), ben.Ask("VISIT_TOWN_5", wishes));

        Same("[{'key':'USER_Town2','data':{'version':1}}]", toStranger["info"]!["_datas"]);
        Assert.DoesNotContain("cash", toFriend.ToJsonString());
        Assert.Equal(0, (int)toFriend["info"]!["_town_index"]!);
        Assert.All(["work_center", "market", "market_private"],
            (string part) => Assert.True(toStranger[part] == null && toFriend[part] != null));
        Assert.Equal(before, Server.Fingerprint());
    }

    [Fact]
    public void A_gift_comes_from_a_friend_once_a_day()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        int Take(params string[] list) => (int)mia.Ask("TAKE_TOWN_ITEM", new { _data = new { list } })["return_code"]!;

        Assert.Equal([0, -1, -1], new[] { Take(Rich), Take(Rich), Take(Rich, ben.Id) });
        Befriend(mia, ben);
        Assert.Equal(0, Take(Rich, ben.Id));
        Now = Now.Date.AddHours(15);
        Same("{'list':[]}", mia.Ask("LOAD_TAKE")["data"]);
        Assert.Equal(0, Take(Rich));
    }

    [Fact]
    public void A_score_counts_once_a_day_and_a_visitor_has_one_vote()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        string? Score(int score) => ben.Error("LIKE_SEND2", new { receiverID = mia.Id, score });
        JsonNode Seen() => ben.Ask("VISIT_LOAD_LIKE2", new { ownerId = mia.Id });

        Assert.Equal([null, "repeated"], new[] { Score(4), Score(5) });
        Same("[0,1,0,0,0]", Seen()["likes_data"]);
        JsonArray Favourites() => ben.Ask("LOAD_LIKE_LIST")["list"]!.AsArray();
        Assert.Empty(Favourites());
        ben.Ask("LIKE_SEND", new { _receiver = mia.Id, _index = 0 });
        Assert.Equal(mia.Id, (string?)Assert.Single(Favourites())!["info"]!["player_id"]);
        Now = Now.AddDays(1);
        Assert.False((bool)Seen()["giveScore"]!);
        Assert.Null(Score(3));
        Same("{'giveScore':true,'score':7,'likes':[1,0,0,0,0],'likes_data':[1,0,0,0,0],'my_like':0,'followerCount':0}", Seen());
        Now = Now.AddDays(7);
        Assert.Equal(0, (int)Seen()["score"]!);
    }

    [Theory]
    [InlineData("GUEST_BOOK_MODIFY", "Ben", null)]
    [InlineData("GUEST_BOOK_MODIFY", "Mia", "gone")]
    [InlineData("GUEST_BOOK_REMOVE", "Ben", null)]
    [InlineData("GUEST_BOOK_REMOVE", "Mia", null)]
    [InlineData("GUEST_BOOK_REMOVE", "Eve", "gone")]
    public void A_line_is_changed_by_its_writer_and_removed_by_him_or_the_owner(string handler, string who,
        string? error)
    {
        var players = new[] { "Mia", "Ben", "Eve" }.ToDictionary(name => name, name => Player(name));
        var owner = players["Mia"];
        string itemID = Sign(players["Ben"], owner);
        Assert.Equal(error, players[who].Error(Book,
            new { handler, playerID = owner.Id, itemID, message = "Changed" }));
        Assert.Equal(error != null, Texts(Page(owner, owner)).Contains("Hello"));
    }

    [Fact]
    public void Pages_follow_each_other_and_only_the_owner_hears_of_news()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        var ids = Enumerable.Range(0, 12).Select(n => Sign(ben, mia, $"{n}")).ToList();
        mia.Ask(Book, new { handler = "GUEST_BOOK_CLEAR_NEW", itemID = "", oldest = ids[2] });
        Assert.True((bool)Page(mia, mia)["newOnBottom"]!);
        mia.Ask(Book, new { handler = "GUEST_BOOK_CLEAR_NEW", itemID = "", oldest = ids[0] });
        Assert.False((bool)Page(mia, mia)["newOnBottom"]!);
        Answer(ben, mia, ids[0]);

        Assert.True((bool)Page(mia, mia)["newOnBottom"]!);
        var (last, toVisitor) = (Page(mia, mia, after: ids[2]), Page(ben, mia, after: ids[2]));
        Assert.Equal(["1", "0"], Texts(last));
        Assert.True((bool)last["isLast"]! && (bool)last["list"]![1]!["hasNewReply"]!);
        Assert.False((bool)toVisitor["list"]![1]!["hasNewReply"]!);
    }

    [Fact]
    public void A_line_that_is_sent_again_after_a_lost_answer_stands_there_once()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        string first = Sign(ben, mia);
        Assert.Equal(first, Sign(ben, mia));
        Assert.Equal((string?)Answer(ben, mia, first)["item"]!["id"], (string?)Answer(ben, mia, first)["item"]!["id"]);
        ben.Ask(Book, new { handler = "GUEST_BOOK_REMOVE", playerID = mia.Id, itemID = first });
        string second = Sign(ben, mia);
        Now = Now.AddMinutes(1);
        Assert.Equal(3, new HashSet<string> { first, second, Sign(ben, mia) }.Count);
        Assert.Equal(["Hello", "Hello"], Texts(Page(mia, mia)));
    }

    [Fact]
    public void Nobody_floods_an_entry_or_pushes_others_out_of_a_book()
    {
        var (mia, ben, eve) = (Player(), Player("Ben"), Player("Eve"));
        string first = Sign(ben, mia, "Ben was here"), second = Sign(eve, mia);
        for (int i = 0; i < 199; i++) Sign(eve, mia, $"{i}");
        Assert.Equal(["Ben was here"], Texts(Page(mia, mia, after: $"{long.Parse(second) + 1}")));
        Assert.Equal(20, Enumerable.Range(0, 21).Count(i => Answer(eve, mia, first, $"{i}")["item"] != null));
    }

    [Fact]
    public void Neighbours_come_every_day_and_some_leave_stars_and_words()
    {
        Write("tables/sentense.tsv", "Int32\tInt32\nID\tScript\n2000\t1\n3000\t2");
        var mia = Player();
        mia.Ask("LOAD_VISITOR");
        for (int day = 0; day < 20; day++)
        {
            Now = Now.AddDays(1);
            Told(mia);
        }
        Assert.NotEmpty(mia.Ask("LOAD_VISITOR")["list"]!.AsArray());
        var votes = mia.Ask("LOAD_Like")["likes_data"]!.AsArray().Select(count => (int)count!).ToList();
        Assert.True(votes[..3].Sum() > 0 && votes[3..].Sum() == 0);
        var entries = Page(mia, mia)["list"]!.AsArray();
        Assert.InRange(entries.Count, 9, 10);
        Assert.All(entries, entry => Assert.Equal(2000, (int)entry!["messageId"]!));

        // What a friend writes while she is away is older than what she finds above it.
        var ben = Player("Ben");
        for (int day = 0; day < 2; day++)
        {
            Now = Now.AddDays(1);
            Sign(ben, mia, $"{day}");
            Told(mia);
        }
        var times = Page(mia, mia)["list"]!.AsArray().Select(entry => (long)entry!["ts"]!).ToList();
        Assert.Equal(times.OrderDescending(), times);
    }
}
