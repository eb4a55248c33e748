using System.Collections;
using System.Reflection;
using TOWN;

/// <summary>Every material that a shop sells or a prize holds is also asked for somewhere.</summary>
public sealed class Uses(GameDatabaseImpl all)
{
    /// <summary>The fields of the tables that hold what a player pays; elsewhere he is given it.</summary>
    static readonly string[] Costs =
    [
        "building_systems.materials", "building_service_upgrades.materials", "building_upgrade_ranks.materials", "building_lobby_unlocks.materials",
        "lobby_upgrades.material", "lands.material", "land_open.material", "barn_storage.material", "silo_storage.material",
        "fireworks_shop.cost", "fireworks_shop.ticket_id", "treasure_cave_areas.price",
    ];

    /// <summary>Crystals, and what lies in the mine: there to be sold.</summary>
    static readonly int[] Treasures = [40304, 40305, 40306, 40307, 40401, 40402, 40403];

    static readonly FieldFinder<AssetAttribute> Assets = new(field => field.GetCustomAttribute<AssetAttribute>());

    public IEnumerable<string> Faults()
    {
        var named = Named().ToList();
        HashSet<int> used = [.. named.Where(one => Costs.Contains(one.Field)).Select(one => one.Id), .. Treasures, .. MineGame.ITEM_IDS, .. Ingots];
        return from one in named
               where !used.Contains(one.Id)
               group one.Field by one.Id into useless
               select $"{GameDatabaseSearch.Item(useless.Key)!.name} ({useless.Key}) has no use, and the player gets it from {string.Join(", ", useless.Distinct())}.";
    }

    static IEnumerable<int> Ingots => TownGlobalSetting.Instance.alchemy.ingots.Select(ingot => ingot.id);

    IEnumerable<(int Id, string Field)> Named() =>
        from list in typeof(GameDatabaseImpl).GetFields()
        where list.Name != nameof(all.materials) && list.GetValue(all) is IList
        from object record in (IList)list.GetValue(all)!
        from found in Assets.In(record)
        where found.Value is int id && id.Is(KZMType.Material)
        select ((int)found.Value!, $"{list.Name}.{found.Outer.Name}");
}
