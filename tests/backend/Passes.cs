using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Passes : Host
{
    const string Phrase = "seven blue parasols";

    static JsonNode SignIn(WirePlayer who, string password = Phrase, bool create = false) =>
        who.Ask("PASS_SIGN_IN", new { provider = "FB", name = "Mia", password, create = create ? 1 : 0, deviceUniqueIdentifier = who.Secret });

    static string Ticket(WirePlayer who, bool create = false) => (string)SignIn(who, create: create)["token"]!;

    static JsonNode Connect(WirePlayer who, string accessToken, bool errorOnSwitch = true) =>
        who.Reply("PASS_CONNECT", who.Body("PASS_CONNECT", new { accessToken, errorOnSwitch }));

    WirePlayer Linked()
    {
        var player = Player();
        Connect(player, Ticket(player, create: true));
        return player;
    }

    [Fact]
    public void Guessing_is_locked_out_for_a_while_and_no_secret_is_stored()
    {
        var player = Player();
        string ticket = Ticket(player, create: true);
        int Try(string phrase, bool create = false) => (int)SignIn(player, phrase, create)["return_code"]!;

        Assert.Equal([3, 4], [Try("somebody else's", create: true), Try("short", create: true)]);
        // The answer to its maker may have been lost.
        Assert.Equal(0, Try(Phrase, create: true));
        Assert.Equal([1, 1, 1, 1, 1, 2], Enumerable.Range(0, 6).Select(n => Try("guess " + n)));
        Assert.Equal(2, Try(Phrase));
        Now += TimeSpan.FromMinutes(61);
        Assert.Equal("gone", player.Error("PASS_CONNECT", new { accessToken = ticket }));
        ticket = Ticket(player);

        Server.Dispose();
        string stored = File.ReadAllText(Database);
        Assert.Equal((false, false), (stored.Contains(Phrase), stored.Contains(ticket)));
    }

    [Fact]
    public void Strangers_guesses_keep_no_owner_out_and_are_bounded_together()
    {
        var (owner, stranger, late) = (Linked(), Player("Ben"), Player("Kim"));
        int Try(WirePlayer who, string phrase = Phrase) => (int)SignIn(who, phrase)["return_code"]!;
        Assert.Equal([1, 1, 1, 1, 1, 2, 0], Enumerable.Range(0, 6).Select(_ => Try(stranger, "a guess")).Append(Try(owner)));

        void Count(string counts)
        {
            using var store = Store.AsItIs(Database);
            store.Run($"UPDATE pass_machine SET {counts}");
        }
        Count("guesses = 50 WHERE NOT known");
        Assert.Equal((2, 0), (Try(late), Try(owner)));
        Count("tries = 20");
        Assert.Equal(2, Try(owner));
        Now += TimeSpan.FromMinutes(6);
        Assert.Equal((0, 0), (Try(late), Try(owner)));
    }

    [Fact]
    public void After_a_switch_neither_game_can_save_into_the_island_until_it_signs_in_anew()
    {
        var (first, second) = (Linked(), Player("Ben"));
        string island = first.Id, ticket = Ticket(second);
        Assert.Equal(island, (string?)Connect(second, ticket)["switchSummary"]!["id"]);
        Assert.Equal(island, (string?)Connect(second, ticket, errorOnSwitch: false)["userId"]);

        var stale = WirePlayer.Batch(WirePlayer.Whole("USER_Info", new { rank = 1 }));
        Assert.Equal(("denied", "denied"), (first.Error("USER_SET", stale), second.Error("USER_SET", stale)));
        Assert.Equal(island, second.SignIn().Id);
        Assert.Equal(8, (int)second.Part("USER_Info")["rank"]!);

        // Nor can the first delete it, or take it for deleted when it asks again.
        Assert.Equal("denied", first.Error("ACCOUNT_DELETE", new { playerID = island }));

        // The island that was left is not handed out in place of a deleted one.
        for (int lost = 0; lost < 2; lost++) second.Ask("ACCOUNT_DELETE", new { playerID = island });
        Server.HasOneOwner = true;
        Assert.Equal("", (string?)second.Ask("AUTHENTIC_CHECK", new { deviceUniqueIdentifier = second.Secret })["playerID"]);

        // Of several that are still played, a lost login finds the latest.
        Server.HasOneOwner = false;
        Player("Kim");
        Now = Now.AddMinutes(1);
        string latest = Player("Ann").Id;
        Server.HasOneOwner = true;
        Assert.Equal(latest, Player("Eve").Id);
    }

    [Fact]
    public void A_transfer_takes_the_pass_from_the_named_island_only_and_each_island_is_rewarded_once()
    {
        var (first, second) = (Linked(), Player("Ben"));
        Assert.Equal([true, false], Enumerable.Range(0, 2).Select(_ => (bool)first.Ask("FACEBOOK_GET_REWARD")["result"]!));
        Assert.Equal("gone", second.Error("FACEBOOK_GET_REWARD"));

        string token = Ticket(second);
        Assert.Equal("gone", second.Error("EXTERNAL_AUTH_TRANSFER", new { token, discconected_player_id = "another" }));
        second.Ask("EXTERNAL_AUTH_TRANSFER", new { token, discconected_player_id = first.Id });
        Assert.Equal([false, true], new[] { first, second }.Select(who => who.Ask("ACCOUNT_DETAIL")["externalIds"]!["FB"] != null));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_deleted_account_and_its_pass_are_in_no_table_and_no_file_and_others_play_on(bool unlinked)
    {
        var player = Linked();
        var other = Player("Ben");
        if (unlinked) player.Ask("PASS_DISCONNECT", new { systemId = "FB" });
        Assert.Equal("denied", other.Error("ACCOUNT_DELETE", new { playerID = player.Id }));
        Server.KeepCopy();
        player.Ask("ACCOUNT_DELETE");
        Assert.False(Server.Mentions(player.Id) || Server.Mentions("mia"));
        Assert.Equal(other.Id, (string?)other.Ask("ACCOUNT_DETAIL")["playerID"]);
        Server.Dispose();
        Assert.DoesNotContain(player.Id, File.ReadAllText(Database));
        Assert.DoesNotContain(player.Id, File.ReadAllText(new DatabaseFile(Database).Copy.Path));
    }
}
