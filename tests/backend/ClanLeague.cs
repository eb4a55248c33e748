using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

/// <summary>The clans' league, among ten clans of the neighbours.</summary>
public class ClanLeague : Host
{
    const string Tasks = "CLAN_TASK_EVENTS";
    const int Running = 0, NoClan = 3, JoinedTooLate = 4;

    public ClanLeague()
    {
        Table("neighbours/neighbours.tsv", "Int32 String Int32 Int32 Int32 Int32 String Int32 Int32 Int32\n"
            + "ID Name Level Photo Town_Rank Town_Rank2 Town Clan Town_Exp Town_Exp2\n"
            + string.Concat(Enumerable.Range(1, 11).Select(id => $"{id} N{id} {id} 0 1 0 beach {id - 1} 0 0\n")));
        Table("neighbours/clans.tsv", "Int32 String String Int32 Int32 Int32 String String\n"
            + "ID Name Words Language Open_Type Limit_Level Icon Post\n"
            + string.Concat(Enumerable.Range(1, 10).Select(id => $"{id} C{id} Hello 1 0 1 1,1,1,0\n")));
        Table("tables/club_challenges.tsv", "Int32 String String\nID Ranking Reward\n"
            + string.Concat(Enumerable.Range(1, 4).Select(tier => $"{tier} 1,10 [10010,{tier}]\n")));
        AddSetting("<clan member_limit='30' rejoin_cooltime='0'/>");
        Restart();
        Now = new(2027, 3, 2, 10, 0, 0, DateTimeKind.Utc);
    }

    void Table(string file, string text) => Write(file, text.Replace(' ', '\t'));

    static JsonNode League(WirePlayer player) => player.Ask(Tasks, new { handler = "LOAD_CLAN_QUEST_LEAGUE" });
    static object Taking(long period) => new { handler = "CLAN_QUEST_LEAGUE_REMOVE_REWARD", period };

    /// <summary>The keenest of the neighbours' clans, as the hall of fame knows it.</summary>
    static string Best(WirePlayer player) => (string)HallOfFame(player)[0]!["id"]!;

    static JsonArray HallOfFame(WirePlayer player) =>
        player.Ask(Tasks, new { handler = "LOAD_CLAN_HALL_OF_FAME" })["ranking"]!["detail"]!.AsArray();

    static void Join(WirePlayer player, string clan) =>
        Assert.Equal(0, (int)player.Ask("CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = clan, _open_type = 0 })["return_code"]!);

    static IEnumerable<string> Mailed(WirePlayer player) => player.Mailbox().Select(mail => $"{mail!["value"]} of {mail["itemID"]}");

    [Fact]
    public void A_season_ends_once_and_pays_each_member_who_was_there_in_time()
    {
        var (mia, ben, kim) = (Player(), Player("Ben"), Player("Kim"));
        Assert.Equal(NoClan, (int)League(mia)["return_code"]!);
        string clan = Best(mia);
        Now = Now.AddDays(4);
        Join(mia, clan);
        Join(kim, clan);
        var running = League(mia);
        Assert.Equal((Running, 10), ((int)running["return_code"]!, running["list"]!.AsArray().Count));
        Now = Now.AddDays(1);
        Join(ben, clan);
        Assert.Equal(JoinedTooLate, (int)League(ben)["return_code"]!);

        Now = Now.AddDays(16);
        // Who is sent away before anybody has looked finds his prize in the mailbox.
        var members = mia.Ask("CLAN_EVENTS", new { handler = "LOAD_ClanInfo" })["data"]!["members"]!.AsArray();
        string master = (string)members.MaxBy(member => (int)member!["grade"]!)!["id"]!;
        Server.ActAs(master, "CLAN_EVENTS", new { handler = "CLAN_KICK_OFF", memberId = kim.Id });
        Assert.Equal(["1 of 10010"], Mailed(kim));
        var ended = League(mia);
        long period = (long)ended["reward"]!["period"]!;
        Assert.Equal((clan, 1), ((string)ended["reward"]!["mine"]!["id"]!, (int)ended["reward"]!["tier"]!));
        Assert.Null(League(ben)["reward"]);
        Assert.Equal("gone", ben.Error(Tasks, Taking(period)));

        // The first reply is lost.
        mia.Ask(Tasks, Taking(period));
        mia.Ask(Tasks, Taking(period));
        mia.Part("USER_Info");
        Assert.Equal(["1 of 10010"], Mailed(mia));
        Assert.Equal("gone", mia.Error(Tasks, Taking(period)));
        Assert.Null(League(mia)["reward"]);

        // The next season, a tier higher, ends alike in the league and in the hall of fame.
        Now = Now.AddDays(7);
        var result = League(mia)["reward"]!;
        Assert.Equal(2, (int)result["tier"]!);
        Assert.Equal("gone", mia.Error(Tasks, Taking(period)));     // the last one's, not this one's
        Assert.Equal(result["rankers"]!.AsArray().Select(Line), HallOfFame(mia).Take(3).Select(Line));

        static string Line(JsonNode? place) => $"{place!["rank"]} {place["id"]} {place["score"]}";
    }

    [Fact]
    public void A_clan_that_does_nothing_is_last_and_gets_nothing()
    {
        var mia = Player();
        mia.Ask("CLAN_EVENTS", new
        {
            handler = "CLAN_Create",
            DATAS = new { _name = "Idlers", _desc = "", _open_type = 1, _limit_level = 1, _language = 1, _icon = new[] { 1, 1, 1, 0 } },
        });
        Assert.Equal(10, (int)League(mia)["list"]!.AsArray().Single(clan => (string?)clan!["name"] == "Idlers")!["rank"]!);
        Now = Now.AddDays(7);
        var next = League(mia);
        Assert.Equal((1, null), ((int)next["tier"]!, next["reward"]));
    }

    [Fact]
    public void Nobody_moves_in_a_group_of_five()
    {
        // All of the neighbours' clans have players by now, and five of those share a group.
        var tags = HallOfFame(Player()).Select(clan => (string)clan!["id"]!).ToList();
        var players = tags.ConvertAll(tag => Player(tag));
        foreach (var (player, tag) in players.Zip(tags))
        {
            Join(player, tag);
            League(player);
        }
        Assert.All(players, player => Assert.Equal(5, League(player)["list"]!.AsArray().Count));
        Now = Now.AddDays(7);
        Assert.All(players, player => Assert.Equal(1, (int)League(player)["tier"]!));
    }
}
