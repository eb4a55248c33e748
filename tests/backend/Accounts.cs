using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Accounts : Host
{
    /// <summary>The requests of a start in their order, each with the members that the game reads of its reply.</summary>
    static readonly (string Key, string Attributes, string Read)[] Chain =
    [
        ("TIME_SYNC", "{}", "time"),
        ("ACCOUNT_DETAIL", "{'createNewPlayer':0,'externalIDs':{'PF':''}}",
            "playerID externalIds event_reward privatepolicy private_tag server_ver segments versions platform power_options.options global"),
        ("AUTHENTIC_COMPLETE", "{}", "sns_notice"),
        ("BuyVirtualGoodResponse", "{}", "result"),
        ("AUTHENTIC_UPDATE", "{'externalIDs':{'PF':'A1'}}", "externalIDs.PF"),
        ("LOAD_USER_3", "{'Data':{'list':[{'key':'USER_Barn','value':{}}]}}", "result"),
        ("CLAN_EVENTS", "{'handler':'LOAD_ClanInfo'}", "return_code cooltime.LEAVE request_goods has_new_message assist_count task_config"),
        ("CLAN_TASK_EVENTS", "{'handler':'LOAD_CLAN_BOX_STORAGE'}", "list temp_list chance.count cap"),
        ("CLAN_TASK_EVENTS", "{'handler':'LOAD_CLAN_QUEST'}", "list cancelers config.mission_cancel clan_slot_lock_data task_time purpose_score"),
        ("LOAD_ATTENDANCE", "{}", "data.list"),
        ("LOAD_TAKE", "{}", "data.list"),
        ("FRIEND_EVENTS", "{'handler':'LOAD_FRIEND'}", "return_code list"),
        ("MARKET_EVENTS", "{'handler':'LOAD_MARKET_DATA'}", "list"),
        ("MARKET_EVENTS", "{'handler':'LOAD_Market','_auth_token':'ME'}", "return_code Market.items Market.capacity Market_Private.items"),
        ("REWARD_GET_ALL_FROM_QUEUE", "{}", "items"),
        ("HELP_EVENTS", "{'handler':'LOAD_Help'}", "_list"),
        ("FRIEND_EVENTS", "{'handler':'LOAD_FRIENDSHIP'}", "send_list receive_list"),
        ("LOAD_Like", "{}", "likes likes_data"),
        ("LOAD_VISITOR", "{}", "list"),
        ("HELP_EVENTS", "{'handler':'LOAD_HELPER'}", "list"),
        ("SHOP_OPERATE", "{'handler':'LOAD_PURCHASE_LOG'}", ""),
        ("LOAD_REMOTE_CONFIG", "{'type':0,'version':2}", "config.global_events.events"),
        ("LOAD_LIKE_RANKING3", "{}", "result tier isDeep list finishTime"),
        ("LOAD_LIKE_WEELKY_SCORE", "{}", "lastScore receivedScore score end"),
        ("GUEST_BOOK_EVENTS", "{'handler':'GUEST_BOOK_GET','playerID':'ME'}", "list isLast"),
        ("LOAD_PR", "{}", "mine.history mine.freeTs"),
        ("CLAN_TASK_EVENTS", "{'handler':'LOAD_CLAN_QUEST_LEAGUE'}", "return_code tier isDeep list finishTime"),
        ("FOLLOWER", "{'operator':'load'}", "result list followerCount"),
        ("WORK_CENTER", "{'operator':'load'}", "data.version data.list"),
        ("ITEM_BOOK2", "{'operator':'load'}", "result"),
        ("ITEM_BOOK2", "{'operator':'set','data':[52001]}", ""),
        ("BUILDING_SHARD", "{'operator':'load'}", "result list"),
        ("TOWN_RANKING_UPDATE", "{'map_id':1,'score':0}", ""),
        ("RETURN_PLAYER_INFO", "{'op':'set','value':{'begin':1,'rank':8,'reset':false}}", "returnPlayerInfo.begin"),
        ("LOAD_PR_LIST", "{'operator':'load'}", "list ts"),
        ("LOAD_LIKE_RANKING", "{'VER':0,'GROUP':2}", "result"),
        ("MESSAGE_SYNC", "{'count':10,'lastSyncTime':1,'__logStack':[]}", "messageList interval"),
        ("AUTHENTIC_INFO_DETAIL", "{}", "event_reward sns_notice deviceUniqueIdentifier"),
    ];

    [Fact]
    public void Devices_that_never_become_players_leave_no_heap_of_sessions()
    {
        var player = Player();
        for (int i = 0; i < 300; i++) Stranger("x").Ask("AUTHENTIC_CHECK", new { deviceUniqueIdentifier = $"an installation, number {i}" });
        Server.Dispose();
        using (var store = Store.AsItIs(Database)) Assert.InRange(store.Number("SELECT count(*) FROM session"), 200, 251);
        Restart();
        Assert.Null(player.Error("MESSAGE_SYNC", new { lastSyncTime = 0 }));
    }

    [Fact]
    public void A_start_gets_all_it_reads_on_an_empty_database_and_after_a_restart()
    {
        var ids = new HashSet<string>();
        for (int start = 0; start < 2; start++, Restart())
        {
            var player = Player();
            ids.Add(player.Id);
            foreach (var (key, attributes, read) in Chain)
            {
                var reply = player.Ask(key, Json(attributes.Replace("'ME'", $"'{player.Id}'")));
                foreach (var path in read.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                    Assert.True(path.Split('.').Aggregate((JsonNode?)reply, (at, name) => at?[name]) != null, $"{key} lacks {path}");
            }
        }
        Assert.Matches("^[0-9a-f]{24}$", Assert.Single(ids));
    }

    [Fact]
    public void A_new_player_has_the_starting_record_and_the_games_own_defaults_for_the_rest()
    {
        var player = Player();
        const string Offer = """
            {'Data':{'list':[{'key':'USER_Info','value':{'rank':1}},{'key':'USER_Barn','value':{'n':N}}]}}
            """;
        player.Ask("LOAD_USER_3", Json(Offer.Replace("N", "1")));
        var parts = player.Ask("LOAD_USER_3", Json(Offer.Replace("N", "2")))["result"]!;
        Same($"{{'PlayerId':'{player.Id}','Key':'USER_Info','Data':{{'rank':8,'cash':250,'player_id':'{player.Id}','create_time':{Epoch / 1000}}}}}",
            parts[0]);
        Same("{'n':1}", parts[1]!["Data"]);
        Assert.Equal("malformed", player.Error("LOAD_USER_3", Json(Offer.Replace("N", "3").Replace("USER_Barn", "USER_OfANewerGame"))));
    }

    [Fact]
    public void Only_the_token_says_who_is_asking()
    {
        var (mia, thief) = (Player(), Stranger("thief"));
        Assert.Equal("denied", thief.Error("LOAD_TAKE", new { playerID = mia.Id }));
        var check = thief.Reply("AUTHENTIC_CHECK", thief.Body("AUTHENTIC_CHECK", new { deviceUniqueIdentifier = thief.Secret, playerID = mia.Id }));
        Assert.Equal("", (string?)check["scriptData"]!["playerID"]);
        thief.Token = (string?)check["__accessToken"];
        Assert.Equal("denied", thief.Error("ACCOUNT_DETAIL", new { playerID = mia.Id, createNewPlayer = 0 }));
        thief.SignIn().Ask("USER_SET", new { playerID = mia.Id, Data = new { list = new[] { WirePlayer.Whole("USER_Info", new { cash = 0 }) } } });
        Assert.Equal(250, (int)mia.Part("USER_Info")["cash"]!);
    }

    [Fact]
    public void A_second_game_of_one_installation_ends_the_session_of_the_first_and_no_secret_is_stored()
    {
        var (first, second) = (Player(), Player());
        Assert.Equal(("denied", null), (first.Error("LOAD_TAKE"), second.Error("LOAD_TAKE")));
        Server.Dispose();
        var stored = File.ReadAllText(Database);
        Assert.Equal((true, false, false), (stored.Contains(second.Id), stored.Contains(second.Secret), stored.Contains(second.Token!)));
    }

    [Fact]
    public void A_deleted_account_leaves_nothing_and_its_device_begins_anew()
    {
        var player = Player();
        player.SendMail(5);
        player.Ask("ACCOUNT_DELETE");
        Assert.NotEqual(player.Id, player.SignIn().Id);
        Assert.Empty(player.Mailbox());
    }

    [Fact]
    public void What_is_not_built_gets_an_error_that_the_game_can_match()
    {
        Assert.Equal("unknown_request", Player().Error("CLAN_EVENTS", new { handler = "CLAN_Dance" }));
        Same("{'@class':'.GetPropertyResponse','requestId':'1_2','error':{'error':'unknown_request'}}",
            JsonNode.Parse(Server.Answer("", Json("{'@class':'.GetPropertyRequest','requestId':'1_2'}"))));
    }

    [Fact]
    public void The_week_ends_on_Monday() =>
        Assert.Equal(DateTimeOffset.Parse("2027-03-15T00:00Z").ToUnixTimeMilliseconds(), (long)Player().Ask("LOAD_LIKE_WEELKY_SCORE")["end"]!);

    [Fact]
    public void A_player_can_make_up_neither_an_absence_nor_a_return()
    {
        var player = Player();
        var value = new { begin = Epoch, rank = 8, time = 1 };
        Assert.Equal("unknown_request", player.Error("RETURN_PLAYER_INFO", new { op = "set_lastseen", value }));
        foreach (string op in (string[])["set", "reset"])
            Assert.Equal(0, (long)player.Ask("RETURN_PLAYER_INFO", new { op, value })["returnPlayerInfo"]!["begin"]!);
    }
}
