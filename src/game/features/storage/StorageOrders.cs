namespace TOWN;

public enum KZMBuildSpecialStorageSort
{
    LOW_LEVEL, HIGH_LEVEL, LOW_GRADE, HIGH_GRADE, LOW_DECO_SCORE, HIGH_DECO_SCORE, LOW_SIZE, HIGH_SIZE,
}

public enum KZMShardStorageSort { HIGH_COUNT, LOW_COUNT, EVENT_ITEM, NONE_EVENT_ITEM }

/// <summary>The lists that an order can belong to.</summary>
public record UIPopupShopStorageSort(UIPopupShopStorageSort.TYPE type)
{
    public enum TYPE { BUILDING, SHARD, SPECIAL, COLLECTION, REFORM }
}

/// <summary>The values by which the lists of the storage are sorted, the lowest first.</summary>
public static class StorageOrders
{
    const long NewlyStored = -500_000_000, TakenOut = -400_000_000, Placeable = -300_000_000;
    const long NewShard = -1_000_000_000, NoEvent = 100_000_000, SpecialShard = -10_000_000, EndedEvent = 1_000_000;

    /// <summary>What is new comes first, then what can stand on this map.</summary>
    public static long GetValue(KZMBuildStoreSort type, BuildingData data)
    {
        int sign = UIPopupShopSort.Rises(type) ? 1 : -1;
        long weight = When(UIWidgetBuilding.AccentStorages.Contains(data.id), NewlyStored)
            + When(UIPopupShopStorage.SpecialStorageTakeOutIds.Contains(data.id), TakenOut)
            + When(data.EnableCurrentMap, Placeable);
        return type switch
        {
            KZMBuildStoreSort.LOW_LEVEL or KZMBuildStoreSort.HIGH_LEVEL =>
                weight + sign * (data.level + Math.Max(data.tier, 0)),
            KZMBuildStoreSort.LOW_DECO_SCORE or KZMBuildStoreSort.HIGH_DECO_SCORE => weight + sign * data.town_exp,
            KZMBuildStoreSort.LOW_SIZE or KZMBuildStoreSort.HIGH_SIZE => weight + sign * data.x * data.y,
            KZMBuildStoreSort.NONE => UIPopupShopSort.GetNormalValue(data),
            _ => weight + UIPopupShopSort.GetPriceValue(type, NextPrice(data)),
        };
    }

    public static long GetValue(KZMBuildSpecialStorageSort type, BuildingData data) => type switch
    {
        KZMBuildSpecialStorageSort.LOW_LEVEL => data.level,
        KZMBuildSpecialStorageSort.HIGH_LEVEL => -data.level,
        KZMBuildSpecialStorageSort.LOW_GRADE => data.grade,
        KZMBuildSpecialStorageSort.HIGH_GRADE => -data.grade,
        KZMBuildSpecialStorageSort.LOW_DECO_SCORE => data.town_exp,
        KZMBuildSpecialStorageSort.HIGH_DECO_SCORE => -data.town_exp,
        KZMBuildSpecialStorageSort.LOW_SIZE => data.x * data.y,
        _ => -data.x * data.y,
    };

    /// <summary>New shards come first in every order.</summary>
    public static long GetValue(KZMShardStorageSort type, BuildingShardData shard, int count, bool isNew) =>
        When(isNew, NewShard) + type switch
        {
            KZMShardStorageSort.HIGH_COUNT => -count,
            KZMShardStorageSort.LOW_COUNT => count,
            KZMShardStorageSort.EVENT_ITEM => EventValue(shard),
            _ => -EventValue(shard),
        };

    static long EventValue(BuildingShardData shard) => shard.building
        + When(!EventManager.Instace.CheckShard(shard), EndedEvent)
        + When(shard.event_id < 1, NoEvent)
        + When(shard.event_id == 0 && BuildingHelper.IsSpecial(shard.building), SpecialShard);

    static CostData NextPrice(BuildingData data) =>
        BuildingHelper.GetBuildCost(data, BuildingHelper.GetBuildCount(data.id, true), true) ?? data.cost;

    static long When(bool holds, long weight) => holds ? weight : 0;
}
