using Engine;

namespace TOWN;

/// <summary>The rules of the fruit machine: which line a play wins, and what its reels then show.</summary>
public sealed class PayTable(List<SlotMachineData> rows, int[] default_symbols, int balance = 100_000)
{
    public const int Reels = 3, NoWin = -1;
    /// <summary>A strip repeats itself after so many symbols.</summary>
    public const int Round = 9;
    const int Shuffles = 30, MostTries = 1000;

    readonly List<SlotMachineData> data = [.. rows.OrderByDescending(row => row.rate)];

    /// <summary>The first symbol of each line; the defaults fill the places that are left.</summary>
    public int[] recipe_ids { get; } = [.. default_symbols.Select((id, i) => rows.Get(i)?.id[0] ?? id)];

    /// <summary>The outcome of a draw from 0 to 1; 0 is no win.</summary>
    public int GetRewardValue(float value)
    {
        float sum = 0;
        return data.Find(row => (sum += row.rate * (1f / balance)) >= value)?.index ?? 0;
    }

    public int GetRewardMultiple(int outcome) => data.Find(row => row.index == outcome)?.multiple ?? NoWin;

    /// <summary>Every symbol once between a random one, and the first three again at the end.</summary>
    public List<int> MakeStrip()
    {
        List<int> strip = [recipe_ids.GetRandom(), .. recipe_ids];
        for (int i = 0; i < Shuffles; i++)
            strip.Swap(Dice.Range(1, recipe_ids.Length), Dice.Range(1, recipe_ids.Length));
        return [.. strip, .. strip[..Reels]];
    }

    /// <summary>Symbols that win this line and no other; null when the table leaves none.</summary>
    public List<int>? Symbols(int outcome)
    {
        var line = data.Find(row => row.index == outcome)?.id ?? [];
        var others = Array.FindAll(recipe_ids, id => !line.Contains(id));
        for (int tries = 0; tries < MostTries; tries++)
        {
            var shown = Enumerable.Range(0, Reels).Select(reel => reel < line.Count ? line[reel] : others.GetRandom())
                .ToList();
            if (!data.Exists(row => row.index != outcome && row.isSuccess(shown))) return shown;
        }
        return null;
    }

    /// <summary>For each strip, a place that shows its symbol of the outcome.</summary>
    public List<int>? GetStopPosition(IReadOnlyList<List<int>> strips, int outcome)
    {
        var stops = Symbols(outcome)?.Zip(strips, (symbol, strip) =>
            Enumerable.Range(1, strip.Count - 2).Where(place => strip[place] == symbol).ToList().GetRandom()).ToList();
        return stops == null || stops.Contains(0) ? null : stops;
    }
}
