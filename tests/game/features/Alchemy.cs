using Engine;
using TOWN;
using TOWN.ALCHEMY;

namespace Game.Tests;

/// <summary>The odds of the tent, the pot and the shop, with the tables that the game ships with.</summary>
public class Alchemy
{
    const int Rolls = 10_000;
    const double Margin = .02;

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    public Alchemy()
    {
        World.Reset();
        Tables.Initialize();
        EventManager.Instace.actives.Clear();
        Dice.Seed(7);
    }

    static List<AlchemyRoll> Roll(int points, bool perfect = false, float ingot = 0)
    {
        int noSurePrize = 0;
        List<AlchemyRoll> rolls = [];
        while (rolls.Count < Rolls) rolls.Add(AlchemyRoll.Draw(points, perfect, ingot, ref noSurePrize));
        return rolls;
    }

    /// <summary>Each prize of a row with its chance: a group, then a tier of it, then any item of that.</summary>
    static Dictionary<(int Id, int Count), double> Odds(AlchemyData row) => (
        from offered in row.rewards
        let prizes = Tables.alchemy_rewards.Single(one => one.id == offered.id)
        from tier in prizes.rate.Index()
        let items = prizes.rewards[tier.Index].list
        from item in items
        let ofGroup = (double)offered.count / row.rewards.Sum(one => one.count)
        let chance = ofGroup * tier.Item / prizes.rate.Sum() / items.Count
        group chance by (item.id, item.count)).ToDictionary(prize => prize.Key, prize => prize.Sum());

    [Fact]
    public void Rolls_keep_to_the_rates_of_the_tables()
    {
        foreach (var row in Tables.alchemy)
        {
            var rolls = Roll(row.point);
            var drawn = rolls.CountBy(roll => (roll.Prize.id, roll.Prize.count)).ToDictionary();
            var odds = Odds(row);
            Assert.Equal(odds.Keys.Order(), drawn.Keys.Order());
            Assert.All(odds, prize => Assert.Equal(prize.Value, (double)drawn[prize.Key] / Rolls, Margin));
        }
    }

    [Theory]
    [InlineData(1, false, 0, 1, 1)]
    [InlineData(1, false, .25f, 2, 2)]
    [InlineData(400, false, 0, 63, 137)]
    [InlineData(400, true, 0, 100, 137)]
    [InlineData(400, false, .5f, 94, 205)]
    public void Coins_fill_their_range(int points, bool perfect, float ingot, int fewest, int most)
    {
        var coins = Roll(points, perfect, ingot).ConvertAll(roll => roll.Coins);
        Assert.Equal((fewest, most), (coins.Min(), coins.Max()));
        if (!perfect) Assert.Equal((fewest, most), AlchemyRoll.CoinsFor(points, ingot));
    }

    [Fact]
    public void Only_rich_brews_count_down_to_the_sure_prize()
    {
        int left = 2, rich = Tables.alchemy.Find(row => row.chance)!.point;
        AlchemyRoll.Draw(1, false, 0, ref left);
        AlchemyRoll.Draw(rich, false, 0, ref left);
        Assert.Equal(1, left);

        var roll = AlchemyRoll.Draw(rich, false, 0, ref left);
        var sure = Tables.alchemy_rewards.Single(one => one.id == roll.Row.rewards[^1].id);
        Assert.Contains(roll.Prize, sure.rewards.SelectMany(tier => tier.list));
        Assert.Equal(0, left);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Without_an_event_that_has_shards_the_pot_gives_coins(bool anotherRuns)
    {
        if (anotherRuns) EventManager.Instace.actives[int.MaxValue] = true;
        foreach (var card in Tables.alchemy_cards)
            for (int roll = 0; roll < Rolls; roll++)
            {
                var prize = Assert.Single(PotRoll.Draw(card.point, special: card.type == 1));
                Assert.Equal((int)KZMType.DailyCoin, prize.id);
                Assert.InRange(prize.count, card.star[0], card.star[1]);
            }
    }

    [Fact]
    public void During_an_event_the_pot_gives_its_shards_at_the_cards_rate()
    {
        int running = Tables.event_items[0].event_id;
        EventManager.Instace.actives[running] = true;
        foreach (var card in Tables.alchemy_cards)
        {
            var draws = Enumerable.Range(0, Rolls).Select(_ => PotRoll.Draw(card.point, special: card.type == 1));
            var ofShards = draws.Where(prizes => prizes[0].id != (int)KZMType.DailyCoin).ToList();
            Assert.Equal((double)card.rate[1] / card.rate.Sum(), (double)ofShards.Count / Rolls, Margin);
            Assert.All(ofShards, prizes => Assert.Equal(card.count, prizes.Sum(prize => prize.count)));
            Assert.All(ofShards.SelectMany(prizes => prizes),
                prize => Assert.Equal(running, GameDatabaseSearch.BuildingShard(prize.id)!.event_id));
        }
    }

    sealed class Shop : BuildingWorkAlchemyShop
    {
        public int FirstGoods => KnownGoods()[0].id;
    }

    [Fact]
    public void No_goods_are_on_offer_every_time()
    {
        USER.User.me.info.Rank = 30;
        var shop = new Shop();
        var offers = Enumerable.Range(0, 1000).CountBy(_ => shop.FirstGoods).ToList();
        Assert.InRange(offers.Max(goods => goods.Value), 1, 50);
    }

    [Fact]
    public void Buying_decorations_to_melt_them_does_not_pay()
    {
        double goldOfPoint = Tables.building_decos.Where(deco => deco.view && deco.cost.type == KZMType.Gold)
            .Min(deco => (double)deco.cost.count / AlchemyRoll.GetBuildingExp(deco.id, 1));
        // What the coins buy in Mao's shop goes to the stall at the highest price.
        double goldOfCoin = Math.Max(
            Tables.recipes.Where(recipe => recipe.view).Max(recipe => (double)recipe.trade_max / recipe.star),
            BuildingWorkAlchemyShop.Crystals.Max(crystal => (double)HighestPrice(crystal.Id) / crystal.UnitPrice));
        int fee = Tables.alchemy_ranks[0].currency.count;

        // A prize is sold if it can be, and else goes back into the brew.
        double Worth(Item prize) => prize.id.IsIDType(KZMType.Building)
            ? goldOfPoint * AlchemyRoll.GetBuildingExp(prize.id, prize.count)
            : prize.count * HighestPrice(prize.id);

        static int HighestPrice(int id) => GameDatabaseSearch.Material(id)?.trade_max ?? 0;

        foreach (int points in Tables.alchemy.Select(row => row.point).Append(Tables.alchemy[^1].point * 10))
        {
            double back = Roll(points, perfect: true).Average(roll => roll.Coins * goldOfCoin + Worth(roll.Prize));
            double paid = points * goldOfPoint + fee;
            Assert.True(back < paid, $"{points} points cost {paid:N0} gold and bring {back:N0}");
        }
    }
}
