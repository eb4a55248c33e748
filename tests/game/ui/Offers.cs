using TOWN;
using static TOWN.KZMBuildStoreSort;

namespace Game.Tests;

public sealed class Offers : SmallTown
{
    static BuildingData Deco(int id, int level, KZMType currency, int price, int side = 1) =>
        new() { id = id, level = level, tier = -1, cost = new(currency, price), x = side, y = side };

    [Theory]
    [InlineData(LOW_LEVEL, "1 4 2 3 5")]
    [InlineData(HIGH_LEVEL, "2 1 4 3 5")]
    [InlineData(LOW_GOLD, "1 4 2 5 3")]
    [InlineData(HIGH_GOLD, "2 1 4 5 3")]
    [InlineData(LOW_CASH, "3 1 4 2 5")]
    [InlineData(HIGH_SIZE, "4 1 2 5 3")]
    public void What_is_locked_or_costs_cash_goes_behind_whichever_way_a_list_runs(KZMBuildStoreSort key, string order)
    {
        Me.info.Rank = 5;
        BuildingData[] decos =
        [
            Deco(54005, 9, KZMType.Gold, 1, side: 9), Deco(54004, 1, KZMType.Gold, 10, side: 2), Deco(54003, 2, KZMType.BlueStone, 5),
            Deco(54002, 4, KZMType.Gold, 90), Deco(54001, 1, KZMType.Gold, 10),
        ];
        Offer(decos);
        var sort = new UIPopupShopSort { type = key };
        var sorted = decos.Select(data => new ShopOffer(data, 0)).OrderBy(sort.GetValue).ThenBy(offer => offer.Data.id);
        Assert.Equal(order, string.Join(' ', sorted.Select(offer => offer.Data.id % 10)));
    }

    [Theory]
    [InlineData(1, 1, true, true, KZMType.Gold)]
    [InlineData(1, 2, true, false, KZMType.Gold)]
    [InlineData(3, 2, false, true, KZMType.Gold)]
    [InlineData(3, 4, false, false, KZMType.Gold)]
    [InlineData(3, 4, true, true, KZMType.BlueStone)]
    public void Cash_lifts_only_the_last_limit_of_a_service(int town_rank, int owned, bool buyable, bool allowed, KZMType currency)
    {
        var stand = new BuildingServiceData { id = 52001, category = 2, sub_category = 1, cost = new(KZMType.Gold, 100), limit_buyable = buyable };
        Offer(stand);
        Tables.building_counts_all = [new() { id = 52001, list = [new() { rank = 1, count = 2 }, new() { rank = 3, count = 4 }] }];
        UserHelper.SetTownRank(town_rank);
        var offer = new ShopOffer(stand, owned);
        Assert.Equal((allowed, allowed, currency), (offer.Refusal == null, offer.Obstacle == null, offer.Price.type));
    }
}
