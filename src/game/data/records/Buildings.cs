using Common;
using Engine;

/// <summary>The kind that a building's id encodes: (id mod 100000) / 1000.</summary>
public enum KZMBuilding : byte { BASE = 50, PRODUCT, SERVICE, SERVICE2, DECO, DECO2, RESERVED_1, RESERVED_2, OBSTACLE, SPECIAL }

/// <summary>Kinds of ground.</summary>
[Flags]
public enum KZMArea : byte { NONE = 0, SAND = 1, GRASS = 2, LODGE = 4, WATER = 8, BEACH = 16, BEACH2 = 32, UNKNOWN = 64 }

[Flags]
public enum KZMTime : byte { DAY = 1, EVENING = 2, NIGHT = 4, ALL = 7 }

/// <summary>A building that can stand in a town, of any kind. Each level of it is a record with an id of its own.</summary>
[Table("ID", Then = nameof(Complete))]
public class BuildingData
{
    [Column("ID")] public int id;
    [Column("Name"), Localized(nameof(id))] public string name = "";
    [Column("Type")] public int type;
    [Column("Grade")] public int grade;
    /// <summary>The player level that allows it, or 0: then the town rank of <see cref="tier"/> does.</summary>
    [Column("Level")] public int level;
    [Column("Tier")] public int tier;
    /// <summary>0 feature, 1 production, 2 service, 3 blueprint, 4 decoration, 5 facility, 7 landmark, 8 trash.</summary>
    [Column("Category")] public int category;
    [Column("Sub_Category")] public int sub_category;
    /// <summary>The <see cref="KZMArea"/> that it may stand on; the cell has a 1 or 0 for grass,sand,beach,beach2,lodge,water,other.</summary>
    [Column("Area", Read = nameof(Areas))] public int area;
    /// <summary>A bit for each facing: NORTH 1, EAST 2, SOUTH 4, WEST 8; the cell has a 1 or 0 for east,west,south,north.</summary>
    [Column("Direction", Read = nameof(Directions))] public int direction;
    [Column("Resource"), Icon, Model("building/")] public string resource = "";
    /// <summary>Tiles.</summary>
    [Column("X")] public int x;
    [Column("Y")] public int y;
    public int pivot_x, pivot_y;
    /// <summary>Seconds of building.</summary>
    [Column("Time")] public int time;
    [Column("View")] public bool view;
    /// <summary><see cref="KZMTime"/>; the cell names them: "day,evening".</summary>
    [Column("Day", Read = nameof(Times))] public byte day;
    [Column("Gold", "Cash", "Heart", "Tip", "Reform_Cost", Read = nameof(Price))] public CostData cost = new();
    /// <summary>Whether the next one is offered right after one was placed.</summary>
    [Column("Continuous")] public bool continuous;
    public bool restrict_move;
    public List<long> attributes = [];
    public int quality = 5;
    public int order_limit;
    /// <summary>In tips.</summary>
    [Column("Sell", Read = nameof(Tips))] public CostData sell = new();
    /// <summary>Buildings of one category, sub-category and bundle count as one kind. 0 means a kind of its own.</summary>
    [Column("Bundle")] public int bundle;
    [Column("Color_Order")] public int color_order;
    [Column("Color_Value")] public string color_value = "";
    /// <summary>What it adds to the town's rank.</summary>
    [Column("Score")] public int town_exp;
    [Column("Install_Exp")] public int install_exp;
    [Column("Edge", Read = nameof(OnGrid))] public bool grid_mode;
    public int material_index;
    [Column("Store_Category")] public int store_category;
    [Column("Store_Sub_Category")] public int store_sub_category;
    /// <summary>How many fit one storage slot.</summary>
    public int inventory_unit_count = 99;
    [Column("My_Shop_Cash")] public int my_shop_cash;
    /// <summary>A bit for each map on which it can stand.</summary>
    [Column("Map", Read = nameof(Maps))] public int map;
    /// <summary>Which of the ways to get it apply; null when no way is known.</summary>
    [Join("building_source", "ID"), Column("Values")] public List<bool>? sources;
    public List<int> events = [];
    public int first, last;
    /// <summary>What it is reformed into.</summary>
    [Column("Next"), Id(nameof(GameDatabaseImpl.buildings))] public int next;
    [Column("Next_Cost")] public List<CostData> next_costs = [];
    [Column("Strengthen")] public int strengthen;

    /// <summary>The ids of the lowest and the highest step of the building.</summary>
    public virtual int First => first;
    public virtual int Last => last;

    public KZMBuilding Type => (KZMBuilding)(id % 100_000 / 1_000) switch
    {
        KZMBuilding.SERVICE2 => KZMBuilding.SERVICE,
        KZMBuilding.DECO2 => KZMBuilding.DECO,
        var kind => kind,
    };

    /// <summary>The number of the remodelled form, 0 for the original.</summary>
    public int Reform => id > 999_999 ? id / 1_000_000 % 10 : 0;
    public bool IsReform => Reform > 0;

    public int DescriptionId => 1_000_000 + id;
    public string Description => GameDatabase.Instance.language.GetValueOrDefault(DescriptionId, "");

    public bool EnableCurrentMap => CanStandOn(TOWN.SceneTown.map_id);
    public bool CanStandOn(int map_id) => (map & 1 << map_id) != 0;

    /// <summary>Nothing is placed in another's town, and the second map has no open beach, for what stands nowhere else.</summary>
    public bool IsAreaInstallable() =>
        TOWN.SceneTown.owner && (TOWN.SceneTown.map_id != 1 || (area & ~(int)KZMArea.WATER) != (int)KZMArea.BEACH);

    public string GetCategoryName() => category switch
    {
        1 => Texts.Get("27 Production"),
        2 => Texts.Get("119 Services"),
        4 => Texts.Get("120 Decorations"),
        5 => Texts.Get("445 Facilities"),
        6 => Texts.Get("category.room_service"),
        _ => "",
    };

    static readonly KZMArea[] AreaOrder = [KZMArea.GRASS, KZMArea.SAND, KZMArea.BEACH, KZMArea.BEACH2, KZMArea.LODGE, KZMArea.WATER, KZMArea.UNKNOWN];
    static readonly int[] DirectionOrder = [2, 8, 4, 1];

    static int Areas(string cell) => cell.Split(',').Zip(AreaOrder).Where(one => one.First == "1").Sum(one => (int)one.Second);

    static int Directions(string cell) =>
        cell.Split(',').Select((piece, i) => piece == "1" ? DirectionOrder[Math.Min(i, 3)] : 0).Aggregate(0, (all, one) => all | one);

    static byte Times(string cell) =>
        (byte)cell.Split(',').Aggregate(0, (all, word) => Enum.TryParse(word, ignoreCase: true, out KZMTime time) ? all | (int)time : all);

    public static int Maps(string cell) =>
        cell.Split(',').Aggregate(0, (all, piece) => int.TryParse(piece, out int map) ? all | 1 << map : all);

    static CostData Price(Row row)
    {
        if (row.GetInt("Tip") is > 0 and var tip) return new(KZMType.Clover, tip);
        if (StringUtility.ConvertToIntArray(row["Reform_Cost"]) is [var type, var count, ..]) return new((KZMType)type, count);
        if (row.GetInt("Heart") is > 0 and var heart) return new(KZMType.Heart, heart);
        if (row.GetInt("Cash") is > 0 and var cash) return new(KZMType.BlueStone, cash);
        return new(KZMType.Gold, Math.Max(0, row.GetInt("Gold")));
    }

    static CostData Tips(Row row) => new(KZMType.Clover, row.GetInt("Sell"));
    static bool OnGrid(Row row) => row.GetInt("Edge") == 0;

    public static void Complete(IEnumerable<BuildingData> buildings)
    {
        foreach (var building in buildings)
        {
            var area = (KZMArea)building.area;
            building.first = building.last = building.id;
            if (building.bundle == 0) building.bundle = building.id;
            building.restrict_move = area.HasFlag(KZMArea.BEACH);
            // What floats reaches from the waterline out to sea.
            if (building.category == 2 && area.HasFlag(KZMArea.WATER)) building.y = 16;
        }
    }

    /// <summary>"3&amp;5,12" as one set of flags for each piece; empty ones are left out.</summary>
    public static List<long> FlagSets(string cell) =>
        [.. cell.Split(',').Where(piece => piece is not ("" or "0")).Select(piece => CommonUtility.Hash(piece.Split('&'))).Where(mask => mask != 0)];
}

/// <summary>An older kind of building that no town holds.</summary>
[Column("Attribute", Field = nameof(attributes), Read = nameof(FlagSets)), Column("Quality", Field = nameof(quality))]
public class BuildingFacilityData : BuildingData
{
    [Column("PlayTime")] public int play_time;
    [Column("Line")] public List<LINE> lines = [];

    public class LINE
    {
        public int rank, recipe;
        public float reward_const, time_const;
    }
}

public class BuildingBungalowData : BuildingData;
public class BuildingSpecialData : BuildingData;

[Column("Event", Field = nameof(events))]
public class BuildingDecoData : BuildingData
{
    /// <summary>The price in cash of having it at once.</summary>
    [Column("MakeCash", Read = nameof(Cash))] public CostData make_cost = new();

    static CostData Cash(Row row) => new(KZMType.BlueStone, row.GetInt("MakeCash"));
}

/// <summary>Makes goods: a workshop, the factory, a tree or a garden bed.</summary>
public class BuildingProductData : BuildingData
{
    [Column("Pre_ID")] public int pre_building_id;
    [Column("Product"), Id(nameof(GameDatabaseImpl.recipes))] public List<int> products = [];
    [Column("SlotStart")] public int slot_start;
    [Column("SlotMax")] public int slot_total;
    /// <summary>The prices in cash of the second copy, the third and so on.</summary>
    [Column("Extend", Read = nameof(Copies))] public List<CostData> extend_costs = [];

    /// <summary>Every listed recipe of it, the earliest first.</summary>
    public IEnumerable<RecipeData> ListedRecipes => products
        .Select(GameDatabaseSearch.Recipe).OfType<RecipeData>()
        .Where(recipe => recipe.view).OrderBy(recipe => recipe.player_rank);

    static List<CostData> Copies(string cell) => [.. StringUtility.ConvertToIntArray(cell).Select(cash => new CostData(KZMType.BlueStone, cash))];
}

/// <summary>Something in the way that the player clears.</summary>
public class BuildingObstacleData : BuildingData
{
    [Column("Reward", Pieces = "id,rate,count")] public List<RewardData> reward = [];
}

/// <summary>Guests take a slot for a while and pay.</summary>
[Column("pivot_X", Field = nameof(pivot_x)), Column("pivot_Y", Field = nameof(pivot_y)), Column("Quality", Field = nameof(quality))]
[Column("Order_Limit", Field = nameof(order_limit))]
[Column("Attribute", Field = nameof(attributes), Read = nameof(Masks)), Column("Event", Field = nameof(events))]
public class BuildingServiceData : BuildingData
{
    [Column("SlotMax")] public int slot_start;
    [Column("SlotMax")] public int slot_total;
    [Column("GoldBonus")] public int bonus_gold;
    [Column("ExpBonus")] public int bonus_exp;
    /// <summary>A chance in percent, the smallest and the largest bonus.</summary>
    [Column("Oder+")] public int[] order_bonus_reward = [];
    [Column("Fee+", Pieces = "id,count,rate")] public RewardData fee_bonus_reward = new();
    [Column("Bonus_Coin")] public int fee;
    /// <summary>A guest here orders goods that have all flags of one of these sets.</summary>
    [Column("RecipeAttribute", Read = nameof(Wishes))] public List<Bits> recipe_attributes = [];
    /// <summary>Seconds that a guest stays.</summary>
    [Column("PlayTime")] public int play_time;
    [Column("Upgrade_Cash")] public int upgrade_cash;
    [Link] public List<BuildingServiceUpgradeData> upgrades = [];
    [Column("Limit_Cash")] public int limit_cash;
    [Column("Unlimit")] public bool limit_buyable;

    public override int First => upgrades is [var lowest, ..] ? lowest.id : first;
    public override int Last => upgrades is [.., var highest] ? highest.id : last;

    static List<Bits> Wishes(string cell) =>
        [.. cell.Split(',').Where(piece => piece is not ("" or "0")).Select(piece => new Bits(piece.Split('&').Select(int.Parse)))];

    // This table has the finished masks.
    static List<long> Masks(string cell) => [.. cell.Split(',').Where(piece => piece != "").Select(long.Parse).Where(mask => mask != 0)];
}

/// <summary>The fixed buildings of a town. A damaged one names in its products what it is repaired to.</summary>
public class BuildingSystemData : BuildingData
{
    [Column("SlotStart")] public int slot_start;
    [Column("SlotMax")] public int slot_total;
    [Column("Product", Read = nameof(Present)), Id(nameof(GameDatabaseImpl.recipes), nameof(GameDatabaseImpl.buildings))] public List<int> products = [];
    [Column("Fix_Material")] public List<Item> materials = [];

    static List<int> Present(string cell) => [.. StringUtility.ConvertToIntArray(cell).Where(id => id > 0)];
}

/// <summary>One step of a building that grows within its group.</summary>
[Column("Attribute", Field = nameof(attributes), Read = nameof(FlagSets)), Column("Quality", Field = nameof(quality))]
public class BuildingBluePrintData : BuildingData
{
    [Column("Set")] public int group;
    [Column("Step")] public int step;
    [Column("Reward")] public List<Item> rewards = [];
    [Column("Ugr_Exp")] public int next_exp;
    public int fee;
    [Column("Slot")] public int slot;
    [Column("SaleTime")] public int hot_time;
    [Column("Ugr_Material")] public List<Item> materials = [];
}

/// <summary>One step of a landmark.</summary>
[Column("Attribute", Field = nameof(attributes), Read = nameof(FlagSets))]
public class BuildingLandMarkData : BuildingData
{
    [Column("Set")] public int group;
    [Column("Step")] public int step;
    [Column("State")] public int status;
    [Column("StateCount")] public int count;
    [Column("Reward")] public List<Item> rewards = [];
}

/// <summary>A building of the older event halls; a building may have several rows.</summary>
[Table("ID", Every = true), Column("Rank", Pieces = "player_rank_min,player_rank_max", Loose = true)]
public class SpecialBuildingData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.buildings))] public int id;
    [Column("Time")] public int time;
    public int player_rank_min, player_rank_max;
    [Column("NpcCount")] public int npc_count;
    [Column("BonusRate")] public int bonus_rate;
    [Column("Material", Pieces = "id,min")] public ITEM material = new();
    [Column("Common")] public List<ITEM> common = [];
    [Column("Rare")] public List<ITEM> rare = [];
    [Column("Bonus")] public List<ITEM> bonus = [];

    public class ITEM
    {
        [Asset] public int id;
        public int min, max, rate;
    }
}

/// <summary>The buildings of one event, as a page of the item book.</summary>
public class ItemBookData
{
    public int event_id;
    public List<int> items = [];

    public bool Contains(int id) => items.Contains(id);
}
