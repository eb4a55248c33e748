using Engine;
using TOWN;

namespace Sunmere;

/// <summary>What the pages of a new level and of a new town rank announce is for sale.</summary>
static class NoveltyCheck
{
    static GameDatabaseImpl Tables => GameDatabase.Instance;

    [Check("novelties")]
    static IEnumerable<object> Run()
    {
        Layouts.Open();
        Tables.Initialize();
        var panels = Layouts.Screens.First(screen => screen.Name == "town_shop").GetAllBelow<UIPopupShopBuildingShopPanel>(inactive: true);
        var maps = TownMap.Instance!.items;
        var sold = maps.Select(map =>
        {
            SceneTown.map_id = map.id;
            return panels.SelectMany(panel => panel.Catalogue).ToHashSet();
        }).ToList();

        List<string> faults = [];
        foreach (int level in Tables.player_ranks.Select(row => row.rank).Where(level => level > 1))
            foreach (var building in UIPopupRankup2.REWARD.Novelties(level))
                if (!maps.Exists(map => map.limit_level <= level && sold[map.id].Contains(building)))
                    faults.Add($"Level {level} announces {building.name} ({building.id}), which no shop sells then.");
        foreach (var map in maps)
        {
            SceneTown.map_id = map.id;
            foreach (int rank in Tables.map_deco_scores[map.id].Select(row => row.rank))
                foreach (var (building, _) in UIPopupResortStyleReward.Raised(rank))
                    if (!sold[map.id].Contains(building))
                        faults.Add($"Town rank {rank} of {TownMap.NameOf(map.id)} announces {building.name} ({building.id}), which its shop does not sell.");
        }
        SceneTown.map_id = 0;
        return faults;
    }
}
