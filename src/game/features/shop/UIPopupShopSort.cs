using static TOWN.KZMBuildStoreSort;

namespace TOWN;

public enum KZMBuildStoreSort
{
    NONE, LOW_LEVEL, HIGH_LEVEL, LOW_GOLD, HIGH_GOLD, LOW_CASH, HIGH_CASH, LOW_DECO_SCORE, HIGH_DECO_SCORE, LOW_SIZE, HIGH_SIZE,
}

/// <summary>The order of a list of the shop. What cannot be had goes behind the rest, whichever way the list runs.</summary>
public class UIPopupShopSort
{
    static readonly string[] Titles = ["NONE", "134", "133", "136", "135", "138", "137", "140", "139", "142", "141"];

    public KZMBuildStoreSort type = LOW_LEVEL;

    public static string Title(KZMBuildStoreSort key) => Localization.Get(Titles[(int)key]);
    public static bool Rises(KZMBuildStoreSort key) => (int)key % 2 == 1;

    public List<ShopOffer> Sorted(IEnumerable<ShopOffer> offers) => [.. offers.OrderBy(GetValue).ThenBy(offer => offer.Data.id)];

    public int GetValue(ShopOffer offer)
    {
        var (data, price) = (offer.Data, offer.Price);
        int sign = Rises(type) ? 1 : -1;
        bool cash = price.type == KZMType.BlueStone, closed = !offer.Unlocked && !cash;
        int other = price.type switch { KZMType.Clover => 20_000_000, KZMType.Heart => 30_000_000, _ => 0 };
        return type switch
        {
            LOW_LEVEL or HIGH_LEVEL => When(offer.Count >= offer.Last, 100_000_000) + When(!offer.LevelReached, 200_000_000)
                + When(cash, 50_000_000) + When(data.tier >= 0, 20_000_000 + sign * data.tier) + sign * data.level,
            LOW_GOLD or HIGH_GOLD => When(closed, 100_000_000) + When(cash, 510_000_000) + other + sign * price.count,
            LOW_CASH or HIGH_CASH => When(closed, 100_000_000) + When(price.type == KZMType.Gold, 10_000_000) + other + sign * price.count,
            LOW_DECO_SCORE or HIGH_DECO_SCORE => When(closed, 100_000) + When(cash, 500_000_000) + sign * data.town_exp,
            LOW_SIZE or HIGH_SIZE => When(closed, 100_000) + When(cash, 500_000_000) + sign * (data.x + data.y),
            _ => 0,
        };
    }

    static int When(bool holds, int weight) => holds ? weight : 0;
}
