using static TOWN.KZMBuildStoreSort;

namespace TOWN;

public enum KZMBuildStoreSort
{
    NONE, LOW_LEVEL, HIGH_LEVEL, LOW_GOLD, HIGH_GOLD, LOW_CASH, HIGH_CASH,
    LOW_DECO_SCORE, HIGH_DECO_SCORE, LOW_SIZE, HIGH_SIZE,
}

/// <summary>
/// The order of a list of the shop. What cannot be had goes behind the rest, whichever way the list runs.
/// </summary>
public class UIPopupShopSort
{
    const int ByTownRank = 1_000_000;

    public KZMBuildStoreSort type = LOW_LEVEL;
    /// <summary>The older list of decorations minds neither limits nor that cash buys what is locked.</summary>
    public bool plain;

    public static bool Rises(KZMBuildStoreSort key) => (int)key % 2 == 1;

    /// <summary>By level; what a town rank opens follows.</summary>
    public static int GetNormalValue(BuildingData data) =>
        (data.level < 1 ? ByTownRank : data.level) + Math.Max(data.tier, 0);

    /// <summary>Of a gold or cash order: prices in that currency come first.</summary>
    public static int GetPriceValue(KZMBuildStoreSort key, CostData price) =>
        Sign(key) * price.count + CurrencyValue(key, price.type);

    static int CurrencyValue(KZMBuildStoreSort key, KZMType currency) => currency switch
    {
        KZMType.Clover => 20_000_000,
        KZMType.Heart => 30_000_000,
        KZMType.BlueStone when key is LOW_GOLD or HIGH_GOLD => 510_000_000,
        KZMType.Gold when key is LOW_CASH or HIGH_CASH => 10_000_000,
        _ => 0,
    };

    public int GetValue(ShopOffer offer)
    {
        var (data, price) = (offer.Data, offer.Price);
        int sign = Sign(type);
        bool cash = price.type == KZMType.BlueStone, closed = !offer.Unlocked && (plain || !cash);
        return type switch
        {
            LOW_LEVEL or HIGH_LEVEL => When(!plain && offer.Count >= offer.Last, 100_000_000)
                + When(!offer.LevelReached, 200_000_000) + When(cash, 50_000_000)
                + When(data.tier >= 0, 20_000_000 + sign * data.tier) + sign * data.level,
            LOW_GOLD or HIGH_GOLD or LOW_CASH or HIGH_CASH => When(closed, 100_000_000) + GetPriceValue(type, price),
            LOW_DECO_SCORE or HIGH_DECO_SCORE => When(closed, 100_000) + When(cash, 500_000_000) + sign * data.town_exp,
            LOW_SIZE or HIGH_SIZE => When(closed, 100_000) + When(cash, 500_000_000) + sign * (data.x + data.y),
            _ => 0,
        };
    }

    static int Sign(KZMBuildStoreSort key) => Rises(key) ? 1 : -1;
    static int When(bool holds, int weight) => holds ? weight : 0;
}
