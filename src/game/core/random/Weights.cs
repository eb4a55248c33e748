using Engine;

public static class Weights
{
    /// <summary>The place of one of some weights; 0 when none is above 0.</summary>
    public static int Draw(IEnumerable<int> weights)
    {
        var chances = new Chances<int>();
        foreach (var (place, weight) in weights.Index()) chances.Push(weight, place);
        return chances.Total > 0 ? chances.Get(Dice.Range(1, chances.Total + 1)) : 0;
    }
}
