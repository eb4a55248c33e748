using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Mail : Host
{
    static JsonArray Poll(WirePlayer player, long lastSyncTime) =>
        player.Ask("MESSAGE_SYNC", new { count = 10, lastSyncTime })["messageList"]!.AsArray();
    static IEnumerable<int> Counts(JsonArray messages) => messages.Select(message => (int)message!["data"]!["count"]![0]!);
    static long Newest(JsonArray messages) => messages.Max(message => (long)message!["when"]!);

    [Fact]
    public void Messages_come_again_until_a_poll_shows_that_they_arrived()
    {
        var player = Player();
        for (int i = 1; i <= 12; i++) player.SendMail(i);
        // The game's first poll names a moment after all of them, and its reply is lost.
        Poll(player, Epoch + 5000);
        var first = Poll(player, Epoch + 5000);
        var second = Poll(player, Newest(first));
        Assert.Equal(Enumerable.Range(1, 12), [.. Counts(first), .. Counts(second)]);
        Assert.Empty(Poll(player, Newest(second)));
    }

    [Fact]
    public void A_mail_is_told_once_and_paid_once_to_its_owner()
    {
        var (player, other) = (Player(), Player("Ben"));
        player.SendMail(500);
        var claim = new { rewardID = new[] { (string)Assert.Single(player.Mailbox())!["rewardID"]! } };
        Assert.Empty(Poll(player, Epoch));
        Assert.Equal(["gone", null, "gone"], new[] { other, player, player }.Select(who => who.Error("REWARD_REMOVE_FROM_QUEUE", claim)));
    }

    [Fact]
    public void Rewards_that_are_sent_again_after_a_lost_reply_arrive_once()
    {
        var (player, other) = (Player(), Player("Ben"));
        void Send(WirePlayer who, string code) =>
            who.Ask("REWARD_ADD_TO_QUEUE_02", new { rewards = new[] { new { itemID = 10001, value = 3 } }, __once = code });
        Send(player, "pass 1");
        // What others send meanwhile does not make hers forgotten.
        for (int more = 0; more < 100; more++) Send(other, $"pass {more}");
        Send(player, "pass 1");
        Send(player, "pass 2");
        Assert.Equal(2, player.Mailbox().Count);
    }

    [Fact]
    public void A_mail_is_there_from_its_activation_to_its_expiry()
    {
        var player = Player();
        var reward = new { itemID = 10001, value = 3, activationDate = Epoch + 60_000, expiryDate = Epoch + 120_000 };
        player.Ask("REWARD_ADD_TO_QUEUE_02", new { rewards = new[] { reward } });
        Assert.Equal((0, 0), (player.Mailbox().Count, Poll(player, Epoch).Count));
        Now = Now.AddSeconds(90);
        var id = (string)Assert.Single(Poll(player, Epoch))!["data"]!["rewardID"]!;
        Assert.Single(player.Mailbox());
        Now = Now.AddSeconds(90);
        Assert.Equal("gone", player.Error("REWARD_REMOVE_FROM_QUEUE", new { rewardID = new[] { id } }));
        Assert.Empty(player.Mailbox());
    }

    [Fact]
    public void A_mail_that_came_while_the_date_stood_back_waits_its_month_when_that_is_right_again()
    {
        var player = Player();
        Lead = TimeSpan.FromDays(700);
        player.Ask("REWARD_ADD_TO_QUEUE_02", new { rewards = new[] { new { itemID = 10001, value = 3 } } });
        Lead = default;
        Now = Now.AddDays(29);
        var mail = Assert.Single(player.Mailbox())!;
        Assert.Equal(Epoch + 86_400_000, (long)mail["expiryDate"]!);
        Now = Now.AddDays(2);
        Assert.Empty(player.Mailbox());
        Assert.Equal("gone", player.Error("REWARD_REMOVE_FROM_QUEUE", new { rewardID = new[] { (string)mail["rewardID"]! } }));
    }
}
