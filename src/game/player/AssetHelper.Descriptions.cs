using TOWN;

// What the tables say about an asset. An id without a row has no name and is worth nothing.
public static partial class AssetHelper
{
    /// <summary>The fuel for one stroke in the mine.</summary>
    const int BellCash = 2;

    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static bool IsGoods(int id) => Available(id) || TypeOf(id) == KZMType.Material;
    static RecipeData? Recipe(int id) => Available(id) ? GameDatabaseSearch.Recipe(id) : null;
    static ItemData? Goods(int id) => TypeOf(id) == KZMType.Material ? GameDatabaseSearch.Material(id) : Recipe(id);

    static object? Row(int id) => TypeOf(id) switch
    {
        KZMType.Currency => Tables.currencies.Find(row => row.id == id),
        KZMType.NPC => GameDatabase.FindNpc(id),
        KZMType.Building => GameDatabaseSearch.Building(id),
        KZMType.Gacha => Tables.item_boxs.Find(row => row.id == id),
        KZMType.Buff => GameDatabaseSearch.Buff(id),
        KZMType.Shard => GameDatabaseSearch.BuildingShard(id),
        KZMType.Scroll => Tables.club_scrolls.Find(row => row.id == id),
        _ => Goods(id),
    };

    public static string GetName(int id) => Row(id) switch
    {
        CurrencyData row => row.name,
        NPCData row => row.name,
        ItemData row => row.name,
        BuildingData row => row.name,
        ItemBoxData row => row.name,
        BuildingShardData row => row.name,
        ClubScrollData row => row.name,
        _ => "",
    };

    /// <summary>The name of the icon. Only currencies have a small one.</summary>
    public static string GetResource(int id, int value = 0, bool small = false) => Row(id) switch
    {
        CurrencyData row => small ? row.resource + "_s" : row.resource,
        NPCData row => StringUtility.IconNpc(row.resource, false),
        RecipeData row => StringUtility.IconRecipe(row.resource),
        ItemData row => row.resource,
        BuildingData row => row.resource,
        ItemBoxData row => row.resource,
        BuildingShardData row => GetLastResource(row.building),
        ClubScrollData row => row.resource,
        _ => "",
    };

    /// <summary>The same, but of a building that of its last upgrade.</summary>
    public static string GetLastResource(int id, int value = 0, bool small = false) =>
        Row(id) is BuildingData building ? (GameDatabaseSearch.Building(building.Last) ?? building).resource : GetResource(id, 0, small);

    public static string GetInformation(int id) => Goods(id)?.information ?? "";

    /// <summary>The icon of the building that makes the goods.</summary>
    public static string GetInformationResource(int id) =>
        Goods(id) is { } goods ? GameDatabaseSearch.Building(goods.information_id)?.resource ?? "" : "";

    public static Bits GetAttribute(int id) => Recipe(id)?.attribute ?? new();
    public static bool CheckAttribute(int id, int value) => Recipe(id)?.attribute.Contains(value) ?? false;

    public static int GetID(int id) => id;
    public static int GetCoin(int id) => Goods(id)?.price ?? 0;
    public static int GetSalePrice(int id) => Goods(id)?.SalePrice ?? 0;
    public static int GetStar(int id) => TypeOf(id) == KZMType.Crop ? 0 : Goods(id)?.star ?? 0;
    public static int GetStatus(int id) => Recipe(id)?.status ?? 0;
    public static int GetTime(int id) => Recipe(id)?.play_time ?? 0;
    public static int GetEXP(int id) => Recipe(id)?.exp ?? 0;
    public static int GetBell(int id) => Recipe(id)?.bell ?? 0;
    public static int GetRewardEXP(int id) => Recipe(id)?.reward_exp ?? 0;
    public static int GetTradeMin(int id) => IsGoods(id) ? GameDatabaseSearch.MarketPrice(id)?.min ?? 0 : 0;
    public static int GetTradeMax(int id) => IsGoods(id) ? GameDatabaseSearch.MarketPrice(id)?.max ?? 0 : 0;

    public static int GetEXP(IEnumerable<KeyValuePair<int, int>> items) => items.Sum(item => item.Value * GetEXP(item.Key));
    public static int GetCoin(IEnumerable<KeyValuePair<int, int>> items) => items.Sum(item => item.Value * GetCoin(item.Key));

    /// <summary>What a missing piece costs in cash.</summary>
    public static int GetCash(int id) => (KZMType)id switch
    {
        KZMType.Bell => BellCash,
        KZMType.VipCoin => TownGlobalSetting.Instance.town.cash_per_vipcoin,
        KZMType.ClubMissionPoint => TownGlobalSetting.Instance.clan.limit_task_cost,
        _ => Recipe(id)?.make_cash ?? Goods(id)?.cash ?? 0,
    };

    /// <summary>The player level from which it can be had.</summary>
    public static int GetRank(int id) => Row(id) switch
    {
        RecipeData row => row.player_rank,
        MaterialData row => row.rank,
        BuildingData row => row.level,
        BuffData row => row.rank,
        BuildingShardData row => GetRank(row.building),
        _ => 0,
    };

    public static int GetGrade(int id) => Row(id) switch
    {
        RecipeData row => row.grade,
        BuildingData row => row.grade,
        BuildingShardData row => GetGrade(row.building),
        _ => 1,
    };

    /// <summary>Whether orders and the market can show it.</summary>
    public static bool Valide(int id) => TypeOf(id) switch
    {
        KZMType.Currency => (KZMType)id is >= KZMType.Exp and <= KZMType.Heart or KZMType.VipCoin,
        KZMType.NPC => GameDatabase.findCrew(id) != null,
        KZMType.Building => Row(id) != null,
        _ => Goods(id) != null,
    };

    public static bool Available(int id) => TypeOf(id) is KZMType.Recipe or KZMType.Crop;
    public static bool AvailableRecipe(RecipeData record) => true;
}
