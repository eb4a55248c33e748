/// <summary>
/// The way to the design tables: <see cref="Instance"/> has the lists, the rest finds a row by walking one. What is asked for often and by
/// id is found faster by <see cref="GameDatabaseSearch"/>.
/// </summary>
public static class GameDatabase
{
    public static GameDatabaseImpl Instance => GameDatabaseImpl.Instance;

    // From the login.
    public static ServerData server_data = new();
    public static PlatformData platformInfos = new();
    public static List<PowerOptionsData> power_options = [];

    public static RecipeData? findRecipe2(int id) => Instance.recipes.Find(recipe => recipe.id == id);
    public static RecipeData? findRecipeByLevel(int level) => Instance.recipes.Find(recipe => recipe.player_rank == level);
    public static CrewData? findCrew(int id) => Instance.crews.Find(crew => crew.id == id);
    public static MaterialData? findItem2(int id) => Instance.materials.Find(material => material.id == id);
    public static PointData findPoint(int id) => Instance.points.Find(point => point.id == id) ?? PointData.Null();
    public static ShipData? findShip(int id) => Instance.ships.Find(ship => ship.id == id);
    public static GemData? findGem(int id) => Instance.gems.Find(gem => gem.id == id);
    public static TrapData? findTrap(int id) => Instance.traps.Find(trap => trap.id == id);
    public static BuffData? findBuff(int id) => Instance.buffs.Find(buff => buff.id == id);
    public static Linear2FuncData? findFuncData(int id) => Instance.funcDatas.Find(function => function.id == id);
    public static MissionData? findMission(int id) => Instance.missions.Find(mission => mission.id == id);
    public static TaskData? findTask(int id) => Instance.tasks.Find(task => task.id == id);
    public static ScriptData? findScript(int id) => Instance.scripts.Find(script => script.id == id);
    public static ExhibitionData? findExhibition(int id) => Instance.exhibitions.Find(exhibition => exhibition.id == id);
    public static EffectData? FindEffect(int id) => Instance.effects.Find(effect => effect.id == id);
    public static DecoBuffData? FindBungalowDecoBuff(int id) => Instance.deco_buff.Find(buff => buff.id == id);
    public static NPCData? FindNpc(int id) => Instance.npcs.Find(npc => npc.id == id);
    public static BuildingData? findBuilding2(int id) => Instance.buildings.Find(building => building.id == id);

    /// <summary>The visible goods of a kind that a player level has reached.</summary>
    public static List<RecipeData> findRecipes(int rank, KZMType type) => Instance.recipes.FindAll(recipe =>
        (type is not (KZMType.Recipe or KZMType.Crop) || recipe.id.Is(type)) && recipe.view && recipe.player_rank <= rank);

    /// <summary>Those of these goods that a player level has reached.</summary>
    public static List<RecipeData> findRecipes(List<int> ids, int rank) =>
        [.. from id in ids let recipe = GameDatabaseSearch.Recipe(id) where recipe != null && recipe.player_rank <= rank select recipe];

    /// <summary>The first row of a player level; above the last level, the last row.</summary>
    public static PlayerLevelData? findPlayerLevel(int level)
    {
        int wanted = Math.Max(1, level);
        return Instance.playerLevels.Find(row => row.level == wanted) ?? (Instance.playerLevels is [.., var last] && last.level <= wanted ? last : null);
    }

    public static int findLevelMaxStamina(int level) => 0;

    /// <summary>The sum of what the levels up to this one allow of a building.</summary>
    public static int findBuildingTotalCount(int level, int id) =>
        Instance.playerLevels.TakeWhile(row => row.level <= level).Where(row => row.building == id).Sum(row => row.count);

    public static PlayerRankData? findPlayerRankData(int rank) => Instance.player_ranks.Find(row => row.rank == rank) ?? Instance.player_ranks.LastOrDefault();
    public static int findLevelExp(int level) => Instance.player_ranks.Find(row => row.rank == level)?.exp ?? 0;
    public static int findLevelNextExp(int level) => findLevelExp(level + 1);

    /// <summary>The player level that so much experience reaches.</summary>
    public static int findPlayerRank(int exp) => Instance.player_ranks.TakeWhile(row => row.exp <= exp).LastOrDefault()?.rank ?? 0;

    /// <summary>How far experience has come from its level to the next, 0 to 1; 0 at the last level.</summary>
    public static float findExpAmount(int exp)
    {
        var ranks = Instance.player_ranks;
        int reached = ranks.FindLastIndex(row => row.exp <= exp);
        if (reached < 0 || reached == ranks.Count - 1) return 0;
        return Math.Clamp((float)(exp - ranks[reached].exp) / (ranks[reached + 1].exp - ranks[reached].exp), 0, 1);
    }

    /// <summary>The experience of the highest level up to this one.</summary>
    public static int FindExp(int rank) => Instance.player_ranks.FindLast(row => row.rank <= rank)?.exp ?? 0;

    public static BuildingData? findBuildingUpgradeGroupFirstData(int group) => Instance.buildings.Find(building => building switch
    {
        BuildingBluePrintData { category: 3, step: 1 } plan => plan.group == group,
        BuildingLandMarkData { category: 7, step: 1 } landmark => landmark.group == group,
        _ => false,
    });

    public static StorageData? FindSiloNext(int capacity) => Next(Instance.silo_storage, capacity);
    public static StorageData? FindBarnNext(int capacity) => Next(Instance.barn_storage, capacity);

    // The level after the one of this capacity, or the last.
    static StorageData? Next(List<StorageData> levels, int capacity) =>
        levels.Count == 0 ? null : levels.FindIndex(level => level.capacity == capacity) is >= 0 and var now ? levels.GetElementOrLast(now + 1) : levels[0];

    static IEnumerable<MarketInfoData.SLOT> Slots(int id) => Instance.market_info_data.Find(market => market.id == id)?.slot ?? [];

    /// <summary>The slots of a market building that come before the first that is still to be paid for at a player level.</summary>
    public static int FindMarketSlotCount(int id, int rank) => Slots(id).TakeWhile(slot => slot.rank <= rank || slot.cash is <= 0 and not -1).Count();
    public static int FindMarketSlotTotalCount(int id) => Slots(id).Count();
    public static int FindMarketAddSlotCash(int id, int index) => Slots(id).FirstOrDefault(slot => slot.num == index)?.cash ?? 0;
    public static int FindMarketSlotOpenLevel(int id, int index) => Slots(id).FirstOrDefault(slot => slot.num == index)?.rank ?? 0;

    public static int FindStaffLevel(int exp) => Instance.staff_exp.FindLast(level => level.exp <= exp)?.rank ?? 1;
}
