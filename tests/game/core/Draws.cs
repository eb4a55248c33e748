using Engine;

namespace Game.Tests;

public class Draws
{
    static Chances<string> Table(params ReadOnlySpan<int> weights)
    {
        var table = new Chances<string>();
        for (int n = 0; n < weights.Length; n++) table.Push(weights[n], "abcdef"[n].ToString());
        return table;
    }

    /// <summary>The weights, read back through the numbers that lead to each entry.</summary>
    static string Weights(Chances<string> table) =>
        string.Join(' ', Enumerable.Range(1, table.Total).GroupBy(n => table.Get(n)).Select(g => (g.Key ?? "-") + g.Count()));

    [Fact]
    public void Weighted_tables()
    {
        var table = Table(30, 0, -5, 70);
        Cases.Hold(
            (table.Get(0), "a"), (table.Get(30), "a"), (table.Get(31), "d"), (table.Get(100), "d"), (table.Get(101), null), (Table().Get(), null));
        Assert.Equal((2, 100), (table.Count, table.Total));

        var rare = Table(10, 30, 60);
        rare.Inverse();
        var even = Table(5, 5);
        even.Inverse();
        var single = Table(7);
        single.Inverse();
        var (short60, full) = (Table(60), Table(120));
        short60.PushFail();
        full.PushFail();
        Cases.Hold((Weights(rare), "a51 b31 c1"), (Weights(even), "a1 b1"), (Weights(single), "a7"), (Weights(short60), "a60 -40"), (Weights(full), "a120"));
    }

    [Fact]
    public void The_first_entry_wins_one_draw_more()
    {
        World.Reset();
        Time.Clock = () => new(2024, 5, 1);
        var table = Table(1, 1);
        int first = Enumerable.Range(0, 30000).Count(_ => table.Get() == "a");
        Assert.InRange(first, 19500, 20500);
    }

    [Fact]
    public void Generators_follow_their_published_sequences()
    {
        var twister = new MersenneTwister([0x123, 0x234, 0x345, 0x456]);
        Assert.Equal([1067595299u, 955945823, 477289528, 4107218783, 4228976476], Enumerable.Range(0, 5).Select(_ => twister.Next()));
        var seeded = new MersenneTwister(5489);
        Assert.Equal(4123659995u, Enumerable.Range(0, 10000).Select(_ => seeded.Next()).ToArray()[^1]);
    }

    [Fact]
    public void Chance_can_be_held()
    {
        World.Reset();
        Dice.Seed(7);
        int before = Dice.Range(0, 1000), same = RandomUtility.Range(42, 0, 1000);
        int after = Dice.Range(0, 1000);
        Dice.Seed(7);
        Assert.Equal((before, after), (Dice.Range(0, 1000), Dice.Range(0, 1000)));
        Assert.Equal(same, RandomUtility.Range(42, 0, 1000));

        var drawn = Enumerable.Range(0, 5000).Select(_ => Dice.Range(-2, 3)).ToArray();
        Assert.Equal([-2, -1, 0, 1, 2], drawn.Distinct().Order());
        Assert.All(Enumerable.Range(0, 1000), _ => Assert.InRange(RandomUtility.GetValue(2, 4), 2, 4));
        Assert.Equal(3, Dice.Range(3, 3));
    }

    [Fact]
    public void A_shuffle_brings_anything_to_any_place()
    {
        World.Reset();
        const int Size = 10, Shuffles = 10_000;
        int[,] seen = new int[Size, Size];
        for (int n = 0; n < Shuffles; n++)
        {
            int[] list = [.. Enumerable.Range(0, Size)];
            list.Shuffle();
            for (int place = 0; place < Size; place++) seen[list[place], place]++;
        }
        Assert.All(seen.Cast<int>(), times => Assert.InRange(times, Shuffles / Size / 2, Shuffles / Size * 2));
    }

    [Fact]
    public void Every_named_chance_succeeds_for_the_draws_up_to_its_value()
    {
        World.Reset();
        var chances = RandomBundle.Instance;
        Func<int, int, int, bool>[] checks =
        [
            chances.Check, chances.CheckCritical, chances.CheckBigFish, chances.CheckSushiDrop, chances.CheckSushiDouble,
            chances.CheckMaterialDouble, chances.CheckTokenDrop, chances.CheckCloverDrop,
        ];
        Assert.All(checks, check => Assert.InRange(Enumerable.Range(0, 10_000).Count(_ => check(30, 0, 100)), 2800, 3400));
        Assert.Equal([-1, 0, 1], Enumerable.Range(0, 100).Select(_ => chances.CheckMaterialDrop(-1, 2)).Distinct().Order());
    }
}
