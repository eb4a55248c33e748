namespace Game.Tests;

public class Values
{
    [Fact]
    public void Items()
    {
        static (int, int) Read(string text) => new Item(text) is var item ? (item.id, item.count) : default;
        Cases.Hold((Read("5"), (0, 0)), (Read("10001,3,9"), (10001, 3)), (Read(" 7 ,-2"), (7, -2)));
        Assert.Throws<FormatException>(() => new Item("a,1"));
        Assert.Equal([10001, 10002, 10004, 10005, 10008], Enumerable.Range(9999, 15).Where(id => new Item(id, 1).IsCurrency));

        List<Item> list = [new(1, 2), new ItemWithPrice(3, 1, 9), new(1, 5)];
        Assert.Equal([(1, 7), (3, 1)], Item.Merge(list).Select(item => (item.id, item.count)));
        Assert.Equal(2, list[0].count);
    }

    [Fact]
    public void Ranges()
    {
        static (int, int) Read(string text) => new Range(text) is var r ? (r.min, r.max) : default;
        static (float, float) ReadSingle(string text) => new RangeSingle(text) is var r ? (r.min, r.max) : default;
        Cases.Hold((Read("4"), (0, 1)), (Read("2,5,9"), (2, 5)));
        Cases.Hold((ReadSingle("1.5"), (0, 0)), (ReadSingle("1,2,3"), (0, 0)), (ReadSingle("0.5,2"), (.5f, 2)));
        Cases.Hold((new Range("2,5").Bound(2), true), (new Range("2,5").Bound(5), true), (new Range("2,5").Bound(6), false));
        Cases.Hold(
            (new RangeSingle(2, 2).GetRatio(5), 1.5f), (new RangeSingle(0, 0).GetRatio(7), 0), (new RangeSingle(0, 10).GetRatio(15), 1.5f),
            (new RangeSingle().Clamp(3), 1), (new RangeSingle(2, 4).GetValueFromRatio(1.5f), 5));
    }

    [Fact]
    public void Flag_sets()
    {
        var none = new Bits();
        Cases.Hold(
            (new Bits(63).Contains(63), true), (new Bits(63).values[1] == 1L << 31, true), (new Bits(64, -1).IsEmpty(), true), (none.Contains(64), false),
            (new Bits(1, 2).Contains(new Bits(2)), true), (new Bits(1, 2).Contains(new Bits(2, 3)), false),
            (new Bits(1).Contains(new Bits(1, 40)), true), (new Bits(1).Contains(none), false), (none.Contains(new Bits(1)), false),
            (new Bits(1, 40).Overlap(new Bits(40)), true), (new Bits(1).Overlap(new Bits(33)), false),
            (new Bits([5, 6]).RemoveRange([5, 6]).IsEmpty(), true));
    }

    enum Berth { [SpecificName("The long pier")] Pier, Buoy }

    [Fact]
    public void Display_names() => Cases.Hold((SpecificName.Get(Berth.Pier), "The long pier"), (SpecificName.Get(Berth.Buoy), ""));
}
