using Engine;

namespace TOWN.ALCHEMY;

/// <summary>So many of a building or a shard, chosen as material.</summary>
/// <param name="key">The storage in which the buildings lie; empty for shards.</param>
public readonly record struct DATA(int id, int count, string key = "");

/// <summary>What one roll of the tent has brought. Drawing it changes only the counter of the sure prize.</summary>
/// <param name="Luck">Where the coins lie between the fewest and the most, from 0 to 1.</param>
public sealed record AlchemyRoll(int Points, AlchemyData Row, int Coins, float Luck, Item Prize)
{
    const int minRewardPointForTextEffect = 104;

    /// <summary>The decorations that are laid by the dozen, by their sub-category.</summary>
    public const int Floors = 3, Paths = 6, Props = 10;
    public const int Decoration = 4;

    public sealed record REWARD_TIER(float tier, int textCode)
    {
        public const int NO_TEXT = -1;

        public static readonly REWARD_TIER[] All =
            [new(0, NO_TEXT), new(.4f, 931001), new(.6f, 931002), new(.8f, 931003)];

        public static int GetIndex(float ratio) => Math.Max(0, Array.FindLastIndex(All, one => one.tier <= ratio));

        public static string GetText(float ratio) =>
            Tables.language.GetValueOrDefault(All[GetIndex(ratio)].textCode, "");
    }

    public bool IsPerfect => REWARD_TIER.GetIndex(Luck) == REWARD_TIER.All.Length - 1;
    /// <summary>A small brew gets no praise.</summary>
    public string Praise => Row.point > minRewardPointForTextEffect ? REWARD_TIER.GetText(Luck) : "";

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    /// <summary>The points of so many copies. What is laid by the dozen counts less than its style.</summary>
    public static int GetBuildingExp(int id, int count)
    {
        if (GameDatabaseSearch.Building(id) is not { } data) return 0;
        int divisor = data.category != Decoration ? 1
            : data.sub_category switch { Props => 5, Paths => 2, Floors => 3, _ => 1 };
        int listed = TownGlobalSetting.Instance.alchmey_data.GetScore(id);
        return count * Math.Max(1, listed >= 1 ? listed : data.town_exp / divisor);
    }

    /// <summary>The daily coins for so many points; the most is never reached without an ingot.</summary>
    public static (int Min, int Mid, int Max) GetPointRange(int points)
    {
        int mid = Math.Max((int)MathF.Ceiling(points * .25f), 1);
        int min = (int)MathF.Ceiling(mid * .625f);
        return (min, mid, Math.Max((int)MathF.Ceiling(mid * 1.375f), min + 1));
    }

    static int Raised(int coins, float ingot) => ingot > 0 ? coins + Math.Max(1, (int)(ingot * coins)) : coins;

    /// <summary>The fewest and the most coins that a roll can bring.</summary>
    public static (int Fewest, int Most) CoinsFor(int points, float ingot)
    {
        var (min, _, max) = GetPointRange(points);
        return (Raised(min, ingot), Raised(max - 1, ingot));
    }

    public static AlchemyData RowOf(int points) =>
        Tables.alchemy.FindLast(row => row.point <= points) ?? Tables.alchemy[0];

    /// <param name="force_perpect">The coins come from the upper half.</param>
    /// <param name="ingot">The share of coins that comes on top, at least one.</param>
    public static AlchemyRoll Draw(int points, bool force_perpect, float ingot, ref int special_limit)
    {
        var row = RowOf(points);
        var (min, mid, max) = GetPointRange(points);
        int coins = Raised(Dice.Range(force_perpect ? mid : min, max), ingot);
        bool special = special_limit >= 1 && row.chance && --special_limit < 1;
        var group = special ? row.rewards[^1] : row.rewards[Weights.Draw(row.rewards.Select(one => one.count))];
        var prizes = Tables.alchemy_rewards.FindLast(one => one.id == group.id)!;
        var prize = prizes.rewards[Weights.Draw(prizes.rate)].list.GetRandom()!;
        return new(points, row, coins, Math.Clamp((coins - min) / (float)(max - min), 0, 1), prize);
    }
}

/// <summary>What the pot makes of shards: daily coins or, while an event runs, shards of that event.</summary>
public static class PotRoll
{
    public const int Mileage = 40602;

    const int ShardResult = 1, CaveItem = 6;

    /// <summary>The types of event items whose shards it gives.</summary>
    public static readonly int[] DrawnTypes = [1, 2, 4, 5, CaveItem];

    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static TownGlobalSetting.SHARD Setting => TownGlobalSetting.Instance.shard;

    public static int GetShardExp(int id, int count) => count * (GameDatabaseSearch.BuildingShard(id)?.point ?? 0);

    /// <summary>Counts once for an entry, however many shards it holds.</summary>
    public static int GetTypeScore(int id) => GameDatabaseSearch.BuildingShard(id) is not { } shard ? 0
        : shard.event_id < 1 ? Setting.normal_shard_point
        : Setting.event_shard_point;

    public static bool IsSpecial(IEnumerable<DATA> material) =>
        material.Sum(entry => GetTypeScore(entry.id)) >= Setting.pot_special_reward_point;

    public static int MileageFor(int points) => points < 1 ? 0 : (int)MathF.Max(1, Setting.pot_mileage_ratio * points);

    static AlchemyCardData CardFor(int points, bool special)
    {
        var cards = Tables.alchemy_cards.FindAll(row => row.type == (special ? 1 : 0));
        return cards.FindLast(row => row.point <= points) ?? cards[0];
    }

    /// <summary>The fewest and the most coins, if it is not shards that come out.</summary>
    public static (int Fewest, int Most) CoinsFor(int points, bool special)
    {
        var coins = CardFor(points, special).star;
        return (coins[0], coins[1]);
    }

    public static List<Item> Draw(int points, bool special)
    {
        var card = CardFor(points, special);
        var shards = EventManager.Instace.HasActiveEvent() && Weights.Draw(card.rate) == ShardResult
            ? DrawShards(card)
            : [];
        return shards.Count > 0 ? shards : [new(KZMType.DailyCoin, Dice.Range(card.star[0], card.star[1] + 1))];
    }

    /// <summary>A kind that has no shards is not drawn; none when that holds for all.</summary>
    static List<Item> DrawShards(AlchemyCardData card)
    {
        var pools = EventShards(DrawnTypes).ToLookup(one => KindOf(one.Item), one => one.Shard.id);
        var weights = card.rate_reward.Select((weight, kind) => pools.Contains(kind) ? weight : 0).ToList();
        if (weights.Sum() < 1) return [];
        return Item.Merge([.. Enumerable.Range(0, card.count)
            .Select(_ => new Item(pools[Weights.Draw(weights)].ToList().GetRandom(), 1))]);
    }

    /// <summary>Decorations, services, and the same two from the cave.</summary>
    static int KindOf(EventItemData item) => (item.type == CaveItem ? 2 : 0)
        + (BuildingHelper.GetCategory(item.id) == KZMBuilding.SERVICE ? 1 : 0);

    /// <summary>The items of these types that running events have, as far as they have shards.</summary>
    public static IEnumerable<(EventItemData Item, BuildingShardData Shard)> EventShards(params int[] types) =>
        from item in Tables.event_items
        where types.Contains(item.type) && EventManager.Instace.CheckActive(item.event_id)
        let shard = Tables.building_shards.Find(row => row.building == item.id)
        where shard != null
        select (item, shard);
}
