namespace Game.Tests;

public class Lists
{
    [Fact]
    public void Access_outside_gives_the_default()
    {
        List<int> list = [10, 20, 30], none = [];
        List<int>? absent = null;
        Cases.Hold(
            (list.Get(-1), 0), (list.Get(3), 0), (list.Get(3, 7), 7), (list.Get(1), 20), (absent.Get(0, 7), 7),
            (none.FirstOrDefault(), 0), (absent.LastOrDefault(), 0),
            (list.LastOrDefault(), 30), (list.GetElementOrLast(7), 30), (list.GetElementOrLast(-2), 10), (absent.GetRandom(), 0));
        Cases.Hold((list.TryToGet(3, out int _), false), (list.Set(3, 1), false), (absent.Set(0, 1), false),
            (absent.IsNullOrEmpty(), true), (list.TryToGet(2, out int last), true));
        Assert.Equal(30, last);
    }

    [Fact]
    public void Searches()
    {
        static int Find(int key, params List<int> list) => CommonUtility.BinarySearch(list, key, (k, element) => k.CompareTo(element));
        Cases.Hold((Find(20), -1), (Find(20, 10, 20, 30), 1), (Find(5, 10, 20, 30), -1), (Find(25, 10, 20, 30), -3), (Find(35, 10, 20, 30), -4));

        // What the action adds is visited too.
        List<int> list = [1, 2];
        IReadOnlyList<int> seen = list;
        seen.ForEach(n => { if (n < 4) list.Add(n + 2); });
        Assert.Equal([1, 2, 3, 4, 5], list);
        Assert.Equal((-1, 2), (seen.FindIndex(n => n > 9), seen.FindIndex(n => n == 3)));
    }

    [Fact]
    public void Changes()
    {
        List<int> list = [2];
        list.AddOnceRange([1, 1, 2]);
        Assert.Equal([2, 1], list);
        list.Resize(0, () => throw new InvalidOperationException());
        Assert.Empty(list);

        List<string> names = ["a", "b", "c", "d"];
        List<int> scores = [1, 3, 2, 3];
        names.Sort(scores, 0, 3);
        Assert.Equal([3, 3, 2, 1], scores);
        Assert.Equal(["c", "a"], names[2..]);

        names.Shuffle();
        Assert.Equal(["a", "b", "c", "d"], names.Order());

        Dictionary<int, string> map = new() { [1] = "old" };
        map.AddOnce(1, "new");
        Assert.Equal("old", map[1]);
        map.AddOrSet(1, "new");
        map.AddOrOverwrite(2, "more");
        Assert.Equal("new more none", $"{map[1]} {map[2]} {map.GetValueOrDefault(3, "none")}");
    }

    [Fact]
    public void Numbers()
    {
        Cases.Hold((CommonUtility.Hash([1, 3, 65]), 0b1010L), (CommonUtility.Hash(["63"]), long.MinValue), (CommonUtility.Hash(new List<int>()), 0L));
        Cases.Hold((CommonUtility.Round(0, 360, -30), 330f), (CommonUtility.Round(0, 360, 400), 40), (CommonUtility.Round(0, 360, 360), 360));
        Cases.Hold(
            (CommonUtility.CompapreList([1, 2], [2, 1, 5]), true), (CommonUtility.CompapreList([1, 4], [1, 2]), false),
            (CommonUtility.CheckInRange(2.5f, 1, 2), false),
            (52001.Is(KZMType.Building), true), (10002.IsIDType(KZMType.Gold), false));
        Cases.Hold(((-3).ToPositive(), 3), (int.MinValue.ToPositive(), int.MinValue), (CommonUtility.LastStringCode("ab"), 'b'),
            (CommonUtility.LastStringCode(null), 0));
    }
}
