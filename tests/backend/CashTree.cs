using Sunmere;

namespace Backend.Tests;

public class CashTree : Host
{
    readonly WirePlayer _player;

    public CashTree()
    {
        Write("tables/subscribe_packages.tsv",
            "Int32\tString\tString\tString\nID\tValue\tFruit_Value\tDescription\n290001\t[50046,1]\t10001,10\t1,2\n");
        _player = Player();
        Stand("USER_Town2");
        Plant();
    }

    void Stand(string town) =>
        Save(town, new { data = new Dictionary<string, object> { ["50046"] = new Dictionary<string, int> { ["7"] = 0 } } });

    void Save(string Key, object Data) => _player.Ask("USER_SET", new { Data = new { list = new[] { new { Type = 1, Key, Data } } } });
    void Plant() =>
        Save("USER_Work", new { list = new[] { 7, 8 }.Select(id => new { id, data = new { start_time = Epoch / 1000, obtain_time = 0 } }) });

    /// <summary>The new balance; null when it is refused.</summary>
    int? Pick(int cash = 10, int index = 7) => (int?)_player.Ask("CASH_OBTAIN", new { cash, key = "CURRENCY_TREE", data = new { index } })["cash"];

    [Fact]
    public void A_tree_pays_once_a_day_even_when_the_game_forgets_it()
    {
        Assert.Equal([260, null], [Pick(), Pick()]);
        Plant();
        Assert.Null(Pick());
        Now = Now.Date.AddDays(1);
        // It bears on the other map, too.
        Save("USER_Town2", new { });
        Assert.Null(Pick());
        Stand("USER_Town3");
        Assert.Equal(260, Pick());
        _player.Part("USER_Info");
        Assert.Equal([10, 10], _player.Mailbox().Select(mail => (int)mail!["value"]!));
    }

    [Fact]
    public void The_fruit_of_the_thirtieth_day_is_the_last()
    {
        Now = Now.AddDays(29);
        Assert.Equal(260, Pick());
        Now = Now.AddDays(1);
        Assert.Null(Pick());
    }

    [Theory]
    [InlineData(5000, 7)]
    [InlineData(10, 8)]
    [InlineData(10, 9)]
    public void Another_amount_or_another_building_gets_nothing(int cash, int index) => Assert.Null(Pick(cash, index));
}
