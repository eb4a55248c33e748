namespace USER;

/// <summary>
/// How far each product building has been improved in gold, experience, time and bonus output (<see cref="BuildingUpgradeBuff"/>).
/// </summary>
public class BuildingUpgrade() : ISaveable("USER_BuildingUpgrade")
{
    [Saved] public List<UPGRADE> list = [];

    public class UPGRADE
    {
        [Saved] public int id;
        /// <summary>The level of each option.</summary>
        [Saved] public List<int> option_list = [];

        public BuildingUpgradeRankData? RANK_DATA => GameDatabase.Instance.building_upgrade_ranks.Find(row => row.id == id);

        public int GetIndex() => option_list.Sum();
        public int GetLevel() => GetIndex() + 1;
    }

    static List<BuildingUpgradeData> Ladder => GameDatabase.Instance.building_upgrades;

    public override void Load(IData stream)
    {
        base.Load(stream);
        foreach (var building in GameDatabase.Instance.building_products)
            if (GetUpgrade(building.id) == null) Append(list, new() { id = building.id, option_list = [0, 0, 0, 0] });
    }

    public UPGRADE? GetUpgrade(int id) => list.Find(upgrade => upgrade.id == id);

    public void Upgrade(int id, int index)
    {
        var levels = (GetUpgrade(id) ?? throw new ArgumentException($"{id} is no product building.")).option_list;
        Change(levels, index, levels.Get(index) + 1);
    }

    /// <summary>The highest level that an option may have at the building's present level; -1 below the ladder.</summary>
    public int GetUpgradeLastCount(UPGRADE upgrade, int index) => Ladder.FindLast(row => row.rank <= upgrade.GetLevel())?.max_values[index] ?? -1;
    public bool GetUpgradable(int id, int index) =>
        GetUpgrade(id) is { } upgrade && upgrade.option_list.Get(index) < GetUpgradeLastCount(upgrade, index);
    public bool IsLastUpgrade(int index, int count) => count >= Ladder[^1].max_values[index];

    /// <summary>The building's level from which the option can rise again.</summary>
    public int GetNextUpgradeLevel(int id, int index) =>
        GetUpgrade(id) is { } upgrade && Ladder.Find(row => row.max_values[index] > upgrade.option_list.Get(index)) is { } next
            ? next.rank : int.MaxValue;

    /// <summary>What one level of an option brings.</summary>
    public int GetUpgradeIndexValue(UPGRADE upgrade, int index) => upgrade.RANK_DATA?.values.Get(index) ?? 0;
    public int GetUpgradeValue(BuildingUpgradeBuff type, int id) => Bonus(type, id, 0);
    public int GetPrevUpgradeValue(BuildingUpgradeBuff type, int id) => Bonus(type, id, 1);

    /// <summary>Percent, from the building that makes the recipe.</summary>
    public int GetBonusGold(int recipe) => GetUpgradeValue(BuildingUpgradeBuff.GOLD_ADD, Maker(recipe));
    public int GetBonusExp(int recipe) => GetUpgradeValue(BuildingUpgradeBuff.EXP_ADD, Maker(recipe));
    public float GetBonusGoldFloat(int recipe) => GetBonusGold(recipe) * .01f;
    public float GetBonusExpFloat(int recipe) => GetBonusExp(recipe) * .01f;

    int Bonus(BuildingUpgradeBuff type, int id, int levelsBack) =>
        GetUpgrade(id) is { } upgrade ? Math.Max(0, upgrade.option_list.Get((int)type) - levelsBack) * GetUpgradeIndexValue(upgrade, (int)type) : 0;

    static int Maker(int recipe) => GameDatabaseSearch.Maker(recipe)?.id ?? 0;
}
