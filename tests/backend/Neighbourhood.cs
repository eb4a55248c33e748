using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

/// <summary>A back end on which three neighbours live, beside the rich friend.</summary>
public abstract class Neighbourhood : Host
{
    protected const string Rich = "000000000000000000000001", Pia = "000000000000000000000002";

    protected Neighbourhood()
    {
        Write("neighbours/neighbours.tsv", """
            Int32 String Int32 Int32 Int32 Int32 String Int32 Int32 Int32
            ID Name Level Photo Town_Rank Town_Rank2 Town Clan Town_Exp Town_Exp2
            1 Odette 60 0 13 0 beach 0
            2 Pia 5 0 2 0 beach 1
            3 Tomas 9 0 4 0 beach 1
            4 Noor 40 0 9 2 beach 1
            """.Replace(' ', '\t'));
        Write("tables/recipes.tsv", "Int32\tInt32\tInt32\nID\tRank\tView\n30001\t4\t1\n30002\t9\t1\n30003\t1\t0\n35001\t1\t1");
    }

    private protected static int Make(WirePlayer player, string handler, string other)
    {
        var request = new { handler = "FRIEND_" + handler, _receiver = other, _requester = other, _friend = other };
        return (int)player.Ask("FRIEND_MAKE_EVENTS", request)["return_code"]!;
    }

    private protected static void Befriend(WirePlayer player, params WirePlayer[] others)
    {
        foreach (var other in others)
            Assert.Equal((0, 0), (Make(player, "REQUEST", other.Id), Make(other, "ACCEPT", player.Id)));
    }

    private protected static JsonArray Friends(WirePlayer player) =>
        player.Ask("FRIEND_EVENTS", new { handler = "LOAD_FRIEND" })["list"]!.AsArray();

    private protected static int? StateOf(WirePlayer player, string other) =>
        (int?)Friends(player).SingleOrDefault(entry => (string?)entry!["info"]!["player_id"] == other)?["state"];

    /// <summary>Everything that he has been told so far.</summary>
    private protected static string Told(WirePlayer player) => string.Join(' ',
        player.Ask("MESSAGE_SYNC", new { lastSyncTime = 0 })["messageList"]!.AsArray()
            .Select(message => message!["extCode"]));
}
