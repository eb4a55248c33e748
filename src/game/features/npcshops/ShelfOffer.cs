using Engine;

namespace TOWN;

/// <summary>Something on a shelf of an islander's shop.</summary>
public abstract class ShelfOffer : Item
{
    /// <summary>Of the whole offer.</summary>
    public int price;

    public abstract int Currency { get; }
    public abstract bool IsSoldOut { get; }

    /// <summary>A count that a row of a shop's table allows.</summary>
    public static int DrawCount(SpecialShopData row) => Between(row.min_count, row.max_count);

    public static int Between(int least, int most) => Dice.Range(least, most + 1);
}
