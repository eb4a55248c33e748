/// <summary>
/// Records by id, by halving lists that ascend. An absent id gives null; its index is where it would stand, never a negative number.
/// </summary>
public static class GameDatabaseSearch
{
    /// <summary>
    /// The comparer passed here must match the order of its list: halving finds a record only while
    /// the list ascends by the same id that the comparer reads.
    /// </summary>
    public static BuildingData? Building(int id) => Find(GameDatabase.Instance.buildings, id, GameDatabaseCompare.Building);
    public static BuildingShardData? BuildingShard(int id) => Find(GameDatabase.Instance.building_shards, id, GameDatabaseCompare.BuildingShard);
    /// <summary>
    /// These entries are bare numbers, so an absent id gives 0 here, not null.
    /// </summary>
    public static int BuildingSpecial(int id) => Find(GameDatabase.Instance.building_specials, id, GameDatabaseCompare.BuildingSpecial);
    public static ItemData? Item(int id) => Find(GameDatabase.Instance.items, id, GameDatabaseCompare.Item);
    public static RecipeData? Recipe(int id) => Find(GameDatabase.Instance.recipes, id, GameDatabaseCompare.Recipe);
    /// <summary>
    /// Looks only in the list of materials, so an item that Item finds can still give null here.
    /// </summary>
    public static ItemData? Material(int id) => Find(GameDatabase.Instance.materials, id, GameDatabaseCompare.Material);
    public static BuffData? Buff(int id) => Find(GameDatabase.Instance.buffs, id, GameDatabaseCompare.Buff);
    public static MissionData? Mission(int id) => Find(GameDatabase.Instance.missions, id, GameDatabaseCompare.Mission);
    public static GuestData? Guest(int id) => Find(GameDatabase.Instance.guests, id, GameDatabaseCompare.Guest);
    public static FireworksShopItem? FireworksShop(int id) => Find(GameDatabase.Instance.fireworks_shop, id, GameDatabaseCompare.Fireworks);

    /// <summary>The workshop that makes these goods.</summary>
    public static BuildingProductData? Maker(int goods) => GameDatabase.Instance.building_products.Find(maker => maker.products.Contains(goods));

    /// <summary>
    /// The prices come from GameSparksContents, not from the game's tables, and their list must
    /// ascend by id as well.
    /// </summary>
    public static GameSparksMarket.PRICE? MarketPrice(int id) =>
        Find(GameSparksContents.Instance.market.prices, id, static (id, price) => id.CompareTo(price.id));

    /// <summary>
    /// The index alone does not tell whether the id is there. Check that it is below the count,
    /// then compare the id of the record at that place.
    /// </summary>
    public static int BuildingIndex(int id) => FindIndex(GameDatabase.Instance.buildings, id, GameDatabaseCompare.Building);
    public static int BuildingShardIndex(int id) => FindIndex(GameDatabase.Instance.building_shards, id, GameDatabaseCompare.BuildingShard);
    public static int BuildingSpecialIndex(int id) => FindIndex(GameDatabase.Instance.building_specials, id, GameDatabaseCompare.BuildingSpecial);
    public static int ItemIndex(int id) => FindIndex(GameDatabase.Instance.items, id, GameDatabaseCompare.Item);
    public static int RecipeIndex(int id) => FindIndex(GameDatabase.Instance.recipes, id, GameDatabaseCompare.Recipe);
    public static int MaterialIndex(int id) => FindIndex(GameDatabase.Instance.materials, id, GameDatabaseCompare.Material);
    public static int BuffIndex(int id) => FindIndex(GameDatabase.Instance.buffs, id, GameDatabaseCompare.Buff);
    public static int MissionIndex(int id) => FindIndex(GameDatabase.Instance.missions, id, GameDatabaseCompare.Mission);
    public static int GuestIndex(int id) => FindIndex(GameDatabase.Instance.guests, id, GameDatabaseCompare.Guest);

    /// <summary>
    /// An absent id gives the default of T: null for a class, but 0 for a list of numbers.
    /// </summary>
    public static T? Find<T>(List<T> list, int id, Func<int, T, int> onCompare)
    {
        int index = CommonUtility.BinarySearch(list, id, onCompare);
        return index < 0 ? default : list[index];
    }

    /// <summary>
    /// A miss comes back from the search as the complement of the place where the id would stand.
    /// With ids 10, 20 and 30, looking for 25 gives ~2, which is -3, and this turns it back into 2.
    /// An id of 40 gives 3, one past the last record, so the result is not always a valid index.
    /// </summary>
    public static int FindIndex<T>(List<T> list, int id, Func<int, T, int> onCompare)
    {
        int index = CommonUtility.BinarySearch(list, id, onCompare);
        return index < 0 ? ~index : index;
    }
}

/// <summary>The order of an id and a record.</summary>
public static class GameDatabaseCompare
{
    /// <summary>
    /// The id comes first and the record second, so a negative result means that the id stands
    /// before the record. CompareTo is used because a subtraction could overflow with ids far apart
    /// and turn the sign round.
    /// </summary>
    public static int Building(int id, BuildingData building) => id.CompareTo(building.id);
    public static int BuildingShard(int id, BuildingShardData shard) => id.CompareTo(shard.id);
    public static int BuildingSpecial(int id, int other) => id.CompareTo(other);
    public static int Item(int id, ItemData item) => id.CompareTo(item.id);
    public static int Recipe(int id, RecipeData recipe) => id.CompareTo(recipe.id);
    public static int Material(int id, ItemData material) => id.CompareTo(material.id);
    public static int Buff(int id, BuffData buff) => id.CompareTo(buff.id);
    public static int Mission(int id, MissionData mission) => id.CompareTo(mission.id);
    public static int Guest(int id, GuestData guest) => id.CompareTo(guest.id);
    /// <summary>
    /// Takes the base class, so it also serves a list of a derived type such as FireworksShopItem.
    /// </summary>
    public static int Fireworks(int id, FireworksBase fireworks) => id.CompareTo(fireworks.id);
}
