namespace TOWN;

/// <summary>The kinds under which celebrations sum buildings up, by category and sub-category: "2_3".</summary>
static class BuildingGroups
{
    static readonly Dictionary<string, (string Title, string Icon)> All = new()
    {
        ["1_1"] = ("492 Juice bar", "building_51002"),
        ["1_2"] = ("493 Kitchen", "building_51003"),
        ["1_3"] = ("500 Weaving mill", "building_51017"),
        ["1_4"] = ("495 Beauty workshop", "building_51005"),
        ["1_5"] = ("494 Leisure workshop", "building_51004"),
        ["1_6"] = ("497 Barbecue", "building_51012"),
        ["1_7"] = ("501 Ice-cream parlour", "building_51018"),
        ["1_8"] = ("502 Bakery", "building_51019"),
        ["1_9"] = ("505 Toy workshop", "building_51022"),
        ["1_10"] = ("504 Smelter", "building_51020"),
        ["2_1"] = ("440 Rest", "icon_category_service_1"),
        ["2_2"] = ("441 Activity", "icon_category_service_5"),
        ["2_3"] = ("113 Food", "icon_category_service_3"),
        ["2_4"] = ("114 Shops", "icon_category_service_4"),
        ["2_5"] = ("115 Comfort", "icon_category_service_6"),
        ["2_6"] = ("116 Beauty", "icon_category_service_8"),
        ["2_7"] = ("442 Shows", "icon_category_service_10"),
        ["2_8"] = ("443 Rides", "icon_category_service_9"),
        ["2_9"] = ("444 Nature", "icon_category_service_11"),
        ["2_10"] = ("445 Facilities", "icon_category_service_12"),
        ["3_6"] = ("level.attractions", "icon_category_service_7"),
        ["4_1"] = ("125 Statues", "icon_category_deco_4"),
        ["4_2"] = ("129 Fences", "icon_category_deco_6"),
        ["4_3"] = ("132 Ground", "icon_category_deco_8"),
        ["4_4"] = ("124 Plants", "icon_category_deco_3"),
        ["4_6"] = ("131 Paths", "icon_category_deco_7"),
        ["4_7"] = ("122 Furniture", "icon_category_deco_1"),
        ["4_8"] = ("123 Lights", "icon_category_deco_2"),
        ["4_9"] = ("126 Fountains", "icon_category_deco_5"),
        ["4_10"] = ("130 Props", "icon_category_deco_10"),
        ["4_12"] = ("127 Signs", "icon_category_deco_9"),
        ["4_13"] = ("128 Seasonal", "icon_category_deco_11"),
        ["7_5"] = ("level.landmarks", "icon_category_deco_9"),
    };

    public static string KeyOf(BuildingData data) => $"{data.category}_{data.sub_category}";
    public static string Title(string key) => All.TryGetValue(key, out var group) ? Localization.Get(group.Title) : "";
    public static string Icon(string key) => All.TryGetValue(key, out var group) ? group.Icon : "";

    /// <summary>The buildings of which the shown map may have more from a town rank on, and how many more.</summary>
    public static IEnumerable<(BuildingData Data, int Offset)> RaisedAt(int rank)
    {
        foreach (var row in GameDatabase.Instance.building_counts_all.Where(row => row.map_index == SceneTown.map_id))
            if (row.data is { } data && row.list.Find(step => step.rank == rank) is { } step)
                yield return (data, step.offset);
    }
}

/// <summary>The ladder of town ranks.</summary>
static class TownRanks
{
    public static DecoScoreData At(this List<DecoScoreData> ladder, int rank) =>
        ladder.FindLast(row => row.rank <= rank) ?? ladder[0];

    /// <summary>The second layer is named like the first, with "front" for "back".</summary>
    public static UIWidgetHelper SetEmblem(this UIWidgetHelper widgets, string back, DecoScoreData rank) => widgets
        .SetAtlasImage(back, rank.back_resource).SetAtlasImage(back.Replace("_back", "_front"), rank.front_resource);
}
