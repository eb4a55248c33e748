namespace TOWN;

/// <summary>A building has come into storage and was not looked at.</summary>
[BadgeLeaf("store_storage", "store_storage_normal")]
public class BadgeStoreStorage(string name) : BadgeFlag(name)
{
    protected override bool IsSet => UIWidgetBuilding.AccentStorages.Count > 0;
}
