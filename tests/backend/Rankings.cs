using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

/// <summary>Posts, the league and the month, among forty neighbours.</summary>
public class Rankings : Host
{
    const string Week = "LOAD_LIKE_RANKING3", Take = "LIKE_RANKING_REMOVE_REWARD";

    public Rankings()
    {
        var neighbours = Enumerable.Range(1, 41).Select(id => $"{id} N{id} {id} 0 1 0 beach 0 0 0\n");
        Table("neighbours/neighbours.tsv", "Int32 String Int32 Int32 Int32 Int32 String Int32 Int32 Int32\n"
            + "ID Name Level Photo Town_Rank Town_Rank2 Town Clan Town_Exp Town_Exp2\n" + string.Concat(neighbours));
        Table("tables/sentense.tsv", "Int32 Int32\nID Script\n1000 932000");
        Table("tables/star_challenges.tsv", "Int32 String String\nID Ranking Reward\n0 1,100 [10001,50]\n"
            + string.Concat(Enumerable.Range(100, 5).Select(tier => $"{tier} 1,3 [10001,7]\n{tier} 4,30 [10002,1]\n")));
        Write("remote/promotion.json", Json("""
            {'start': {'cool_time': 300, 'free_refresh_day': 1, 'price': [{'id': 100, 'count': 5}]},
             'list': {'time': {'next': 180, 'end': 1440, 'refresh': 1380}, 'view_count': 5}}
            """));
        AddSetting("""
            <popular_resort_reward><item id='100' max='15'><rewards>
              <item value='.3'><list><item id='10004' count='2'/></list></item>
              <item value='9'><list><item id='10001' count='5'/></list></item>
            </rewards></item></popular_resort_reward>
            """);
        Now = new(2027, 3, 1, 1, 0, 0, DateTimeKind.Utc);
    }

    void Table(string file, string text) => Write(file, text.Replace(' ', '\t'));

    static int Post(WirePlayer player, bool free, string message = "Come") =>
        (int)player.Ask("PR_SEND", new { message, isFree = free ? 1 : 0, count = 99 })["rejectcode"]!;

    static JsonNode Posts(WirePlayer player, string @operator) => player.Ask("LOAD_PR_LIST", new { @operator });

    /// <summary>What has been granted and never receipted, as the next start brings it.</summary>
    static IEnumerable<string> Owed(WirePlayer player)
    {
        player.Part("USER_Info");
        return player.Mailbox().Select(mail => $"{mail!["value"]} of {mail["itemID"]}");
    }

    [Fact]
    public void A_post_is_answered_in_two_hours_and_keeps_its_pauses()
    {
        var mia = Player();
        Assert.Equal((0, 1), (Post(mia, free: true), Post(mia, free: false)));
        Now = Now.AddHours(1);
        mia.Ask("PR_END");
        Assert.Equal(3, (int)mia.Ask("PR_UPDATE")["count"]!);

        Now = Now.AddHours(1);
        var visitors = mia.Ask("PR_END")["list"]!.AsArray().Select(answer => (string?)answer!["playerID"]);
        Assert.Equal(5, visitors.Distinct().Count());
        Assert.Equal(1, Post(mia, free: false));
        Now = Now.AddHours(3);
        Assert.Equal("malformed", mia.Error("PR_SEND", new { message = "  ", isFree = 0 }));
        Assert.Equal((1, 0), (Post(mia, free: true), Post(mia, free: false)));
    }

    [Fact]
    public void A_real_post_is_listed_first_and_no_list_comes_early()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Post(ben, free: true, "[FF0000]Hello");
        var first = Posts(mia, "reset");
        Assert.Equal((ben.Id, 5), ((string?)first["list"]![0]!["playerId"], first["list"]!.AsArray().Count));
        Assert.DoesNotContain("[", (string?)first["list"]![0]!["message"]);

        Now = Now.AddMinutes(1);
        var score = new { receiverID = ben.Id, score = 5 };
        Assert.Equal([null, "repeated"], new[] { mia.Error("LIKE_SEND2", score), mia.Error("LIKE_SEND2", score) });
        Assert.NotNull(ben.Error("LIKE_SEND2", score));
        Assert.Equal(4, (int)ben.Ask("PR_UPDATE")["count"]!);
        Assert.All(new[] { "clear", "reset" }, early => Assert.Equal((long)first["ts"]!, (long)Posts(mia, early)["ts"]!));
    }

    /// <summary>Days on each of which the player posts so often.</summary>
    void Post(WirePlayer player, int days, int postsADay)
    {
        for (int day = 0; day < days; day++, Now = Now.Date.AddHours(25))
            for (int post = 0; post < postsADay; post++, Now = Now.AddHours(5))
            {
                player.Ask("PR_END");
                Assert.Equal(0, Post(player, free: post == 0));
            }
    }

    /// <summary>A week, after which the player takes what it has brought.</summary>
    JsonNode Play(WirePlayer player, int postsADay)
    {
        Post(player, days: 7, postsADay);
        var league = player.Ask(Week);
        Assert.Equal(2, Post(player, free: true));
        player.Ask(Take, new { ranking = "league", period = (long)league["reward"]!["period"]! });
        return league;
    }

    [Fact]
    public void An_eager_player_climbs_to_the_top_and_wins_the_month_and_an_idle_one_falls()
    {
        var mia = Player();
        var tiers = Enumerable.Range(0, 5).Select(_ => (int)Play(mia, postsADay: 4)["tier"]!).ToList();
        Assert.Equal([101, 102, 103, 104, 104], tiers);
        Assert.Equal(1, (int)mia.Ask("LOAD_LIKE_RANKING2")["reward"]!["mine"]!["rank"]!);
        Assert.Equal(mia.Id, (string?)mia.Ask("LOAD_HALL_OF_FAME")["ranking"]!["detail"]![0]!["id"]);

        // The rich friend is in no ranking, whatever she is given: Ben stands behind Mia and the forty.
        var ben = Player("Ben");
        foreach (string receiverID in new[] { mia.Id, $"{1:x24}" }) ben.Ask("LIKE_SEND2", new { receiverID, score = 1 });
        Assert.Equal(42, (int)ben.Ask("LOAD_LIKE_RANKING2")["mine"]!["rank"]!);
        Now = Now.AddDays(30);
        Same("{'from':104,'to':103}", mia.Ask(Week)["tierChange"]);
    }

    [Fact]
    public void Each_reward_is_granted_once_also_long_after_its_week()
    {
        var mia = Player();
        Post(mia, free: true);
        Now = Now.AddDays(45);
        var week = new { ranking = "league", period = (long)mia.Ask(Week)["reward"]!["period"]! };
        var month = new { ranking = "month", period = (long)mia.Ask("LOAD_LIKE_RANKING2")["reward"]!["period"]! };
        Assert.InRange((int)mia.Ask("LOAD_LIKE_WEELKY_SCORE")["lastScore"]!, 15, 25);
        Assert.Equal("gone", Player("Ben").Error(Take, week));

        // The first replies are lost.
        for (int i = 0; i < 2; i++)
        {
            mia.Ask(Take, week);
            mia.Ask(Take, month);
            mia.Ask("LIKE_WEEKLY_CLEAR_LAST_SCORE");
        }
        Assert.Equal(["1 of 10002", "2 of 10004", "50 of 10001"], Owed(mia).Order());
        Assert.Equal(["gone", "gone", "gone"],
            new[] { mia.Error(Take, week), mia.Error(Take, month), mia.Error("LIKE_WEEKLY_CLEAR_LAST_SCORE") });
        Assert.Null(mia.Ask(Week)["reward"]);
    }

    [Fact]
    public void A_week_that_a_wrong_date_has_ended_goes_on_and_pays_only_what_is_new()
    {
        var mia = Player();
        void Take()
        {
            mia.Ask(Rankings.Take, new { ranking = "league", period = (long)mia.Ask(Week)["reward"]!["period"]! });
            mia.Ask("LIKE_WEEKLY_CLEAR_LAST_SCORE");
        }
        Play(mia, postsADay: 4);
        mia.Ask("LIKE_WEEKLY_CLEAR_LAST_SCORE");
        Assert.Equal(["2 of 10004", "5 of 10001", "7 of 10001"], Owed(mia).Order());
        Post(mia, days: 1, postsADay: 1);

        // The date stands two weeks ahead. The week seems to be over, and a few stars are all that she had.
        Now = Now.AddDays(14);
        Same("{'from':101,'to':101}", mia.Ask(Week)["tierChange"]);
        Take();
        Assert.Equal(["1 of 10002", "2 of 10004"], Owed(mia).Order().Except(["5 of 10001", "7 of 10001"]));

        Lead = TimeSpan.FromDays(14);
        Assert.Equal((101, null), ((int)mia.Ask(Week)["tier"]!, mia.Ask(Week)["reward"]));
        Post(mia, days: 6, postsADay: 4);
        Assert.Equal((102, null), ((int)mia.Ask(Week)["tier"]!, mia.Ask(Week)["reward"]));
        mia.Ask("LIKE_WEEKLY_CLEAR_LAST_SCORE");
        Assert.Equal(2, Owed(mia).Count(reward => reward == "7 of 10001"));
        Assert.Equal(2, Owed(mia).Count(reward => reward == "5 of 10001"));
        Assert.Equal(2, Owed(mia).Count(reward => reward == "2 of 10004"));

        // Nor does it pay again when the date stands back for a while.
        Lead += TimeSpan.FromDays(14);
        Assert.Equal(0, (int)mia.Ask("LOAD_LIKE_WEELKY_SCORE")["lastScore"]!);
        Lead -= TimeSpan.FromDays(14);
        Assert.Equal("gone", mia.Error("LIKE_WEEKLY_CLEAR_LAST_SCORE"));
        Assert.Equal(102, (int)mia.Ask(Week)["tier"]!);
    }

    [Fact]
    public void A_competition_ends_with_its_day()
    {
        var mia = Player();
        int Code(string key) => (int)mia.Ask(key, new { _score = 900_000 })["return_code"]!;
        Assert.Equal(1, Code("COMPETITION_REWARD"));
        mia.Ask("LOAD_Competition");
        Assert.Equal((0, 2), (Code("COMPETITION_ADD_SCORE"), Code("COMPETITION_REWARD")));
        Now = Now.AddDays(1);
        Assert.Equal(1, Code("COMPETITION_ADD_SCORE"));
        Same("{'return_code':0,'Rank':1}", mia.Ask("COMPETITION_REWARD"));
    }
}
