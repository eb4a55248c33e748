using System.Text;
using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

/// <summary>The photo contest of a theme that runs from March to May; it is the 10th of March.</summary>
public sealed class PhotoContest : Host
{
    const int Theme = 9;

    readonly WirePlayer _mia, _ben;

    public PhotoContest()
    {
        Write("remote/operator/calendar.tsv",
            "String\tString\tString\tInt32\tInt32\tString\tString\nKind\tID\tName\tIndex\tRank\tFrom\tUntil\ntheme\t9\tBlossom\t3\t10\t03-01\t05-01\n");
        Write("tables/event_themeshare_tags.tsv", "Int32\tInt32\tInt32\tInt32\nID\tType\tStringID\tEvent\n1\t1\t1\t0\n2\t1\t1\t9\n3\t1\t1\t8\n");
        AddSetting("<photo_event photo_register_interval='1440' photo_change_interval='1440'>"
            + "<event_join_reward type='BlueStone' count='50'/><like_reward type='BlueStone' count='20'/></photo_event>");
        Restart();
        (_mia, _ben) = (Player(), Player("Ben"));
    }

    static object Wish(string what, object? data = null, int index = 0) =>
        new { @operator = what, index, event_id = Theme, event_index = 3, data = data ?? new { allow_load_count = 10 } };

    JsonNode Ask(WirePlayer player, string what, object? data = null) => player.Ask("PHOTOGRAPHY_EVENT", Wish(what, data));
    JsonNode Enter(WirePlayer player) => Ask(player, "register", new { tags = new[] { 2, 1 } });

    static object Place(WirePlayer owner) => new { uploadData = new { path = $"events/{Theme}/{Common.ScreenShot.NameOf(owner.Id)}.png" } };

    /// <summary>Puts a picture where that of an entry belongs.</summary>
    void Store(WirePlayer player)
    {
        var place = player.Reply("FILE_UPLOAD", player.Body("FILE_UPLOAD", Place(player)));
        byte[] form = [.. Encoding.UTF8.GetBytes("--b\r\nContent-Disposition: form-data; name=\"file\"; filename=\"a.png\"\r\n\r\n"), .. Picture(), .. "\r\n--b--\r\n"u8];
        Assert.Equal(200, Server.Transfer(((string)place["url"]!)[Server.FilesPrefix.Length..], form, "multipart/form-data; boundary=b").Status);
    }

    IEnumerable<int> Owed(WirePlayer player)
    {
        player.Part("USER_Info");
        return player.Mailbox().Select(mail => (int)mail!["value"]!);
    }

    [Fact]
    public void An_entry_needs_its_picture_and_pays_once_in_a_run_of_the_theme()
    {
        Assert.Equal("gone", _mia.Error("PHOTOGRAPHY_EVENT", Wish("register", new { tags = new[] { 1 } })));
        Assert.Equal("denied", _ben.Error("FILE_UPLOAD", Place(_mia)));
        Store(_mia);
        Assert.Equal("malformed", _mia.Error("PHOTOGRAPHY_EVENT", Wish("register", new { tags = new[] { 3 } })));       // of another theme
        Assert.Equal("malformed", _mia.Error("PHOTOGRAPHY_EVENT", Wish("load", index: 1)));
        Same("[2, 1]", Enter(_mia)["data"]!["tags"]);
        Assert.False((bool)Enter(_mia)["result"]!);
        Now = Now.AddHours(25);
        Assert.True((bool)Enter(_mia)["result"]!);
        Assert.Equal([50], Owed(_mia));

        Now = Now.AddMonths(3);
        Assert.Equal("gone", _mia.Error("PHOTOGRAPHY_EVENT", Wish("load")));
        Now = Now.AddMonths(9);
        Assert.Null(Ask(_mia, "load")["data"]!["photo_data"]);

        // It was not the next year: the date stood ahead, and is right again.
        Lead = TimeSpan.FromDays(365);
        Same("[2, 1]", Ask(_mia, "load")["data"]!["photo_data"]!["tags"]);
        Assert.True((bool)Enter(_mia)["result"]!);
        Now = Now.AddDays(365);
        Assert.Null(Ask(_mia, "load")["data"]!["photo_data"]);
    }

    [Fact]
    public void What_was_entered_before_runs_had_their_own_entries_is_in_the_one_in_which_it_came()
    {
        Store(_mia);
        Enter(_mia);
        Ask(_ben, "get_new_photo");
        Ask(_ben, "give_score");
        Server.Dispose();
        using (var store = Backend.Store.AsItIs(Database))
            store.Run("""
                CREATE TABLE photo (event INTEGER, player TEXT REFERENCES player ON DELETE CASCADE, tags TEXT, ts INTEGER, score INTEGER, score_new INTEGER,
                    visit INTEGER, visit_new INTEGER, view INTEGER, view_new INTEGER, PRIMARY KEY (event, player));
                CREATE TABLE photo_seen (event INTEGER, owner TEXT, viewer TEXT, liked INTEGER, visited INTEGER, PRIMARY KEY (event, owner, viewer),
                    FOREIGN KEY (event, owner) REFERENCES photo (event, player) ON DELETE CASCADE);
                INSERT INTO photo SELECT event, player, tags, ts, score, score_new, visit, visit_new, view, view_new FROM photo_entry;
                INSERT INTO photo_seen SELECT event, owner, viewer, liked, visited FROM photo_look;
                DROP TABLE photo_look;
                DROP TABLE photo_entry;
                DELETE FROM migration WHERE name = 'photos 002';
                """);
        Restart();
        Assert.Equal(1, (int)Ask(_mia, "load")["data"]!["photo_data"]!["score"]!);
        Assert.True((bool)Ask(_ben, "load")["data"]!["give_score"]!);
    }

    [Fact]
    public void A_picture_is_liked_and_visited_once_by_each_who_sees_it()
    {
        Store(_mia);
        Enter(_mia);
        var first = Ask(_ben, "load");
        Assert.Equal((true, true), ((bool)first["new_photo"]!, (bool)first["more"]!));
        Assert.Equal("gone", _ben.Error("PHOTOGRAPHY_EVENT", Wish("give_score")));
        Assert.Equal(_mia.Id, (string)Ask(_ben, "get_new_photo")["data"]!["id"]!);
        Ask(_ben, "get_new_photo");         // the first answer was lost
        Ask(_ben, "give_score");
        Ask(_ben, "give_score");
        _ben.Save(new { Key = Common.ChangePackets.ReceiptKey, Data = $"photo like {Theme} {_mia.Id}" });
        Assert.Equal("gone", _ben.Error("PHOTOGRAPHY_EVENT", Wish("give_score")));
        Ask(_ben, "visit");
        Ask(_ben, "visit");
        Assert.True((bool)Ask(_ben, "load")["data"]!["give_score"]!);

        var mine = Ask(_mia, "load")["data"]!["photo_data"]!;
        Assert.Equal((1, 1, 1), ((int)mine["score_new"]!, (int)mine["visit_new"]!, (int)mine["view_new"]!));
        Ask(_mia, "clear_new_count");
        mine = Ask(_mia, "load")["data"]!["photo_data"]!;
        Assert.Equal((1, 0), ((int)mine["score"]!, (int)mine["score_new"]!));
        Now = Now.AddHours(25);
        Assert.False((bool)Ask(_ben, "get_new_photo")["result"]!);      // there is no other picture
        Assert.False((bool)Ask(_ben, "load")["more"]!);
    }

    [Fact]
    public void A_neighbour_enters_a_picture_of_the_pieces_that_a_visitor_finds_in_his_town()
    {
        const string pia = "000000000000000000000002";
        Write("neighbours/neighbours.tsv", "Int32\tString\tInt32\tString\nID\tName\tLevel\tTown\n2\tPia\t5\tcove\n");
        Write("neighbours/towns/cove.json", Json("{'USER_Town2': {'data': {}}, 'festivals': [[12, 22], [32, 42]]}"));
        Write("tables/event_items.tsv", "Int32\tInt32\tInt32\tInt32\nIndex\tID\tType\tEvent\n1\t54308\t1\t9\n2\t54307\t8\t9\n3\t54307\t1\t9\n4\t54310\t8\t11\n");
        Restart();
        var eve = Player("Eve");
        Ask(eve, "load");
        Assert.Equal("cove-9-0", (string?)Ask(eve, "get_new_photo")["data"]!["picture"]);
        Same("{'54307': [12], '54308': [22]}", Standing());
        Now = Now.AddMonths(3);
        Same("{}", Standing());

        JsonNode? Standing() => Player("Ada").Ask("VISIT_TOWN_5", new { visitTargetID = pia })["info"]!["_datas"]!.AsArray()
            .Single(part => (string?)part!["key"] == "USER_Town2")!["data"]!["data"];
    }
}
