namespace TOWN;

/// <summary>A building has come into storage and was not looked at.</summary>
[BadgeLeaf("store_storage", "store_storage_normal")]
public class BadgeStoreStorage(string name) : BadgeFlag(name)
{
    protected override bool IsSet =>
        UIWidgetBuilding.AccentStorages.Exists(static id => USER.User.me.building.GetCount(id) > 0);
}

/// <summary>A building has come back from the special storage and was not looked at.</summary>
[BadgeLeaf("store_storage", "store_storage_special")]
public class BadgeStoreSpecialStorage(string name) : BadgeFlag(name)
{
    protected override bool IsSet => UIPopupShopStorage.SpecialStorageTakeOutIds.Count > 0;
}

/// <summary>Shards have been won and were not looked at.</summary>
[BadgeLeaf("store", "store_storage_shard")]
public class BadgeStoreShardStorage(string name) : BadgeFlag(name)
{
    public const int FromLevel = 10;

    protected override bool IsSet => Level >= FromLevel && Services.building_shard.HasNew();
}
