namespace Sunmere;

static class EconomyCheck
{
    [Check("goods")]
    static IEnumerable<object> Goods()
    {
        GameDatabase.Instance.Initialize();
        return new Economy(GameDatabase.Instance).Unmakeable();
    }

    [Check("economy", ByName = true)]
    static IEnumerable<object> Run()
    {
        GameDatabase.Instance.Initialize();
        var economy = new Economy(GameDatabase.Instance);
        const string Columns = "{0,5} {1,5:0.0} {2,6} {3,9:N0} {4,8:N0} {5,7:N0} {6,8:N0} {7,8:N0} {8,9:N0}  {9}";
        Console.WriteLine("Gold of a player who follows the missions: an hour at first, then three times ten minutes a day, no cash.");
        Console.WriteLine("Needed is one of each new building, the repairs, and the land and town rank that missions ask for; spare adds up.");
        Console.WriteLine(Columns, "level", "day", "orders", "by orders", "by gifts", "by fees", "earned", "needed", "spare", "new");
        foreach (var level in economy.Levels())
            Console.WriteLine(Columns, level.Number, level.Day, level.Orders, level.FromOrders, level.FromGifts, level.FromFees, level.Earned,
                level.Needed, level.Spare, string.Join(", ", level.News));
        return economy.Faults();
    }
}
