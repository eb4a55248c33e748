namespace Backend.Tests;

/// <summary>What a request says that the game books for it.</summary>
public class Claims : Host
{
    const int Cash = 10001, Juice = 30001;

    static readonly object[] Trade = [new { id = Cash, count = -5 }, new { id = Juice, count = 2 }];

    [Fact]
    public void What_a_granted_request_books_is_owed_until_its_receipt_and_what_is_refused_is_not()
    {
        var mia = Player();
        Assert.Equal(-1, (int)mia.Ask("CHECK_ATTENDANCE", new { _type = 99, __books = Trade })["return_code"]!);
        Assert.Equal("gone", mia.Error("REWARD_REMOVE_FROM_QUEUE", new { rewardID = new[] { "1" }, __books = Trade }));
        Assert.Equal("malformed", mia.Error("LOAD_VISITOR", new { __books = new object?[] { null } }));
        Assert.Empty(mia.Unpaid());
        Assert.Empty(mia.Mailbox());

        var reply = mia.Reply("LOAD_VISITOR", mia.Body("LOAD_VISITOR", new { __books = Trade }));
        Assert.True((bool)reply["claim"]!);
        Assert.Equal([(Cash, -5)], mia.Unpaid());
        Assert.Equal(2, (int)Assert.Single(mia.Mailbox())!["value"]!);
        Restart();
        Assert.Equal([(Cash, -5)], mia.Unpaid());
        mia.Save(new { Key = Common.ChangePackets.ReceiptKey, Data = reply["requestId"] });
        Assert.Empty(mia.Unpaid());
    }
}
