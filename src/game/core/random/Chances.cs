using Engine;

/// <summary>A table of values with weights, from which one is drawn. The first entry wins one draw more than its weight.</summary>
public class Chances<T>
{
    // One generator for all tables of a kind, seeded when the kind is first drawn from.
    static Well512? random;

    static Chances() => World.Emptied += static () => random = null;

    /// <summary>The sum of the weights up to and including each entry.</summary>
    readonly List<(int Key, T Value)> items = [];
    int total;

    public int Count => items.Count;
    public int Total => total;

    public void Clear()
    {
        items.Clear();
        total = 0;
    }

    /// <summary>Adds a value; a weight of 0 or less leaves it out.</summary>
    public void Push(int rate, T value)
    {
        if (rate > 0) items.Add((total += rate, value));
    }

    /// <summary>Fills the table up to a total of 100 with nothing.</summary>
    public void PushFail() => Push(100 - total, default!);

    public T? Get() => Get((int)((random ??= new(Time.UtcNow.Ticks)).Next() % ((uint)total + 1)));

    /// <summary>Draws again while it may not be, and settles for the last draw: the table may have nothing else.</summary>
    public T? Get(Func<T, bool> may)
    {
        const int Draws = 20;
        var drawn = Get();
        for (int i = 1; i < Draws && drawn != null && !may(drawn); i++) drawn = Get();
        return drawn;
    }

    /// <summary>The first entry whose sum reaches the number.</summary>
    public T? Get(int chance)
    {
        foreach (var (key, value) in items) if (key >= chance) return value;
        return default;
    }

    /// <summary>Makes the rare common and the common rare: the heaviest entry gets weight 1, the others what they are lighter, plus 1.</summary>
    public void Inverse()
    {
        if (items.Count < 2) return;
        var before = items.Select((item, n) => (Weight: item.Key - (n > 0 ? items[n - 1].Key : 0), item.Value)).ToArray();
        int most = before.Max(item => item.Weight) + 1;
        Clear();
        foreach (var (weight, value) in before) Push(most - weight, value);
    }
}
