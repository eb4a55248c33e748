using Sunmere;

namespace Backend.Tests;

/// <summary>What one player saves can neither stall the others nor reach their screens as it is.</summary>
public class SaveLimits : Host
{
    static object Updates(int count, int first = 0) => new
    {
        Type = 30,
        Key = "USER_Work",
        Time = first,
        Data = Enumerable.Range(first, count).Select(id => new { Operator = "update", Property = "list", Index = id, Value = new { id } }),
    };

    [Fact]
    public void Operations_beyond_the_bound_are_put_off_and_an_oversize_packet_is_dropped()
    {
        var player = Player();
        var answered = player.Ask("USER_SET", WirePlayer.Batch(Updates(600), Updates(600, first: 600)))["results"]!.AsArray();
        Assert.Single(answered);
        player.Save(Updates(600, first: 600));
        player.Save(Updates(8000, first: 2000));

        Assert.Equal(1200, player.Part("USER_Work")["list"]!.AsArray().Count);
        Assert.Contains("too many operations", Assert.Single(Reports));
        Reports.Clear();
    }

    [Fact]
    public void A_saved_name_reaches_a_ranking_cut_and_without_markup()
    {
        var player = Player();
        player.Save(WirePlayer.Whole("USER_Info", new { name = "[s]\n\u202eMia" + new string('a', 1000) }));
        Assert.Equal("s Miaaaaaa", (string?)player.Ask("LOAD_LIKE_RANKING3")["list"]![0]!["name"]);
    }
}
