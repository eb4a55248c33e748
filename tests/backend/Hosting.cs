using System.Text.Json.Nodes;

namespace Backend.Tests;

/// <summary>What the host of a shared back end can do, from another process too.</summary>
public sealed class Hosting : Host
{
    [Fact]
    public void A_player_who_is_shut_out_comes_back_when_the_time_is_over()
    {
        var mia = Player();
        string code = (string)mia.Ask("ACCOUNT_DETAIL")["private_tag"]!;
        using (var another = new Server(Database, PathOf("")) { Clock = () => Now })
        {
            Assert.Null(new HostDesk(another).Block("nobody", 2));
            // What is taken back at once throws nobody out.
            new HostDesk(another).Close();
            new HostDesk(another).Open();
            new HostDesk(another).Block(code, 2);
            new HostDesk(another).Unblock(code);
            Assert.Empty(mia.Ask("MESSAGE_SYNC", new { lastSyncTime = 0 })["messageList"]!.AsArray());
            new HostDesk(another).Block(code, 2);
        }
        // Nor does a new island in place of this one let him in.
        Assert.Equal(("denied", "denied"), (mia.Error("REWARD_GET_ALL_FROM_QUEUE"), mia.Error("ACCOUNT_DELETE")));
        Assert.NotNull(mia.Reply("ACCOUNT_DETAIL", mia.Body("ACCOUNT_DETAIL"))["error"]!["BLOCKED"]);
        Now = Now.AddDays(2);
        mia.Mailbox();
    }

    [Fact]
    public void A_banned_name_goes_from_open_chats_too_and_takes_nothing_else_along()
    {
        AddSetting("<clan member_limit='9' rejoin_cooltime='10'/>");
        var (mia, ben) = (Player(), Player("Ben"));
        // Entries of the chat have a member of this name.
        mia.Ask("USER_CHANGE_NAME", new { name = "data" });
        var DATAS = new { _name = "Sandbank", _desc = "", _open_type = 0, _limit_level = 1, _language = 1, _icon = new[] { 1, 1, 1, 0 } };
        string tag = (string)mia.Ask("CLAN_EVENTS", new { handler = "CLAN_Create", DATAS })["clan"]!["tag"]!;
        ben.Ask("CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = tag, _open_type = 0 });
        mia.Ask("USER_CHANGE_NAME", new { name = "message" });
        var heard = Hear(since: null);
        new HostDesk(Server).BanName((string)mia.Ask("ACCOUNT_DETAIL")["private_tag"]!);
        var created = Hear((long?)heard["seq"])["changes"]![0]!;
        Assert.Equal("changed", (string?)created["kind"]);
        Assert.Equal(("?", "Sandbank"), ((string?)created["value"]!["user_name"], (string?)created["value"]!["data"]!["name"]));

        JsonNode Hear(long? since) => ben.Ask("TREE", new { handler = "watch", list = new[] { new { path = $"team_chat/{tag}/default", since } } });
    }

    [Fact]
    public void Who_takes_another_name_before_the_order_reaches_him_need_not_take_one_more()
    {
        var mia = Player();
        new HostDesk(Server).BanName((string)mia.Ask("ACCOUNT_DETAIL")["private_tag"]!);
        mia.Ask("USER_CHANGE_NAME", new { name = "Marlow", cash = 200 });
        Assert.Empty(mia.Ask("MESSAGE_SYNC", new { lastSyncTime = 0 })["messageList"]!.AsArray());
    }

    [Fact]
    public void The_host_reads_whom_players_have_reported_and_what_they_quote()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        ben.Ask("USER_CHANGE_NAME", new { name = "Ben" });
        mia.Ask("REPORT", new { TARGET_ID = ben.Id, DATA = new { reason = 0, messages = new[] { "Rude \u001b[2J words" } } });
        string report = Assert.Single(new HostDesk(Server).Reports(9));
        Assert.Contains($"{ben.Ask("ACCOUNT_DETAIL")["private_tag"]} Ben: bad language", report);
        Assert.Contains("\"Rude 2J words\"", report);
    }

    [Fact]
    public void The_hosts_settings_count_as_soon_as_they_can_be_read()
    {
        Server.SettingsFolder = PathOf("operator");
        var mia = Player();
        Write("operator/market.json", """{"fee": 7}""");
        Assert.Equal(7, Fee());
        Write("operator/market.json", "{");
        Assert.Equal(7, Fee());
        Assert.Contains("The host's settings stay as they were.", Assert.Single(Reports));
        Reports.Clear();
        // One that was prepared long ago, and is copied into the place of the present one, keeps its date.
        Write("operator/market.json", """{"fee": 6}""");
        Write("operator/addresses.json", "{}");
        Assert.Equal(6, Fee());
        Write("operator/market.json", """{"fee": 7}""");
        File.SetLastWriteTimeUtc(PathOf("operator/market.json"), new(2026, 1, 1));
        Assert.Equal(7, Fee());
        File.Delete(PathOf("operator/addresses.json"));
        // A spreadsheet holds what it has saved until it is closed.
        Write("operator/market.json", """{"fee": 8}""");
        using (File.Open(PathOf("operator/market.json"), FileMode.Open, FileAccess.ReadWrite, FileShare.None)) Assert.Equal((7, 7), (Fee(), Fee()));
        Assert.Equal(8, Fee());
        Assert.Single(Reports);
        Reports.Clear();
        File.Delete(PathOf("operator/market.json"));
        mia.Ask("LOAD_REMOTE_CONFIG");
        const string Head = "String\tString\tString\tString\nKind\tID\tFrom\tUntil\n";
        Refuse("calendar.tsv", Head + "island\t5x\t07-01\t08-01");
        Refuse("calendar.tsv", Head + "theme\t5\t1301\t02-01");
        Refuse("calendar.tsv", Head + "theme\t5\tMonday, Tuesday\t02-01");
        Refuse("calendar.tsv", Head + "theme\t5,6\t01-01\t02-01");
        Refuse("calendar.tsv", Head + "missions\t5,6\tMonday\tMonday");
        Refuse("calendar.tsv", "Text\nKind");
        Refuse("server_check.json", """{"begin": "tomorrow"}""");
        Refuse("server_check.json", """{"begin": 5}""");
        Refuse("offers.json", "[]");
        Refuse("offers.json", """{"9001": {"bundles": [{"product_id": "sunmere.tier03", "items": []}]}}""");
        // A sale that was copied for the next one, and kept its id.
        Write("operator/calendar.tsv", Head + "sale\t9001\t03-01\t04-01");
        Refuse("offers.json", """{"9001": {"type": 0}, "9001": {"type": 1}}""");
        // One that has no offers yet is not announced.
        Assert.Empty(mia.Ask("LOAD_REMOTE_CONFIG")["config"]!["remote_events"]!["list"]!.AsArray());
        File.Delete(PathOf("operator/calendar.tsv"));

        // What he does not write is the game's own.
        Write("remote/operator/server_check.json", """{"begin": "", "alert": {"messages": {"English": "Soon"}}, "last_messages": {"English": "Now"}}""");
        Write("operator/server_check.json", """{"begin": "2027-03-10 14:00", "last_messages": {"Korean": "점검"}}""");
        var plan = mia.Ask("LOAD_REMOTE_CONFIG")["config"]!["server_check"]!;
        Assert.Equal(("Soon", "점검"), ((string)plan["alert"]!["messages"]!["English"]!, (string)plan["last_messages"]!["English"]!));

        // After a restart there are none that could stay.
        Write("operator/offers.json", """{"9001": null}""");
        Restart();
        Server.SettingsFolder = PathOf("operator");
        mia.SignIn().Ask("LOAD_REMOTE_CONFIG");
        Assert.Contains("The game's own settings serve. offers.json", Assert.Single(Reports));
        Reports.Clear();

        // Whoever starts his game meanwhile must not be kept out.
        void Refuse(string file, string text)
        {
            Write("operator/" + file, text);
            mia.Ask("LOAD_REMOTE_CONFIG");
            Assert.Matches($"^The host's settings stay as they were.*{file}:", Assert.Single(Reports));
            Reports.Clear();
            File.Delete(PathOf("operator/" + file));
            mia.Ask("LOAD_REMOTE_CONFIG");
        }

        int Fee() => (int)mia.Ask("LOAD_REMOTE_SETTINGS")["groups"]!["market"]!["fee"]!;
    }
}
