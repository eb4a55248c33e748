using Engine;

namespace TOWN;

/// <summary>What the cards of the shop and the storage say of a building (the templates CardBoard and CardFacts).</summary>
public static class BuildingCard
{
    const int HighLevel = 45, BaseIds = 100_000;
    /// <summary>How much of a grade's colour the board behind a picture takes.</summary>
    const float Tint = .3f;

    extension(UIWidgetHelper card)
    {
        /// <summary>Picture, name, grade, level, size, style and step.</summary>
        public UIWidgetHelper SetBuilding(BuildingData data)
        {
            string? step = StepOf(data);
            return card.SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name).SetGrade(data.grade)
                .SetLevel(data.level).SetText("txt_size", $"{data.x}x{data.y}")
                .SetActive("wdg_style", data.town_exp > 0).SetText("txt_style", data.town_exp)
                .SetActive("img_upgrade", step != null).SetText("txt_upgrade_level", step)
                .SetActive("img_reform_line", data.IsReform);
        }

        public UIWidgetHelper SetGrade(int grade) => card.SetImageColor("img_board", GradeColor(grade));

        public UIWidgetHelper SetLevel(int level) => card.SetActive("wdg_level", level > 0).SetText("txt_level", level)
            .SetAtlasImage("img_level", level < HighLevel ? "icon_rank_s" : "icon_rank2_s")
            .SetActive("wdg_level_ef", level >= HighLevel);

        /// <summary>The mark of the other map, on a building that cannot stand on this one.</summary>
        public UIWidgetHelper SetOtherMap(BuildingData data)
        {
            bool onFirst = SceneTown.map_id == 0;
            card.Optional.SetText("txt_map_name", Localization.Get(onFirst ? "1399" : "1398"));
            return card.SetActive("wdg_map", !data.EnableCurrentMap)
                .SetAtlasImage("img_map", onFirst ? "icon_map1" : "icon_map0");
        }
    }

    static Color GradeColor(int grade) =>
        Color.Lerp(Color.White, ColorPool.Instance.grade.list.Get(grade - 1, Color.White), Tint);

    /// <summary>The place of a service among its steps, or "MAX"; null for a building without steps.</summary>
    static string? StepOf(BuildingData data)
    {
        int id = data.strengthen < 1 ? data.id : data.id % BaseIds;
        if (GameDatabaseSearch.Building(id) is not BuildingServiceData { upgrades: { Count: > 1 } steps }) return null;
        int place = steps.FindIndex(step => step.id == id) + 1;
        return place == steps.Count ? Localization.Get("218") : $"{place}";
    }

    /// <summary>Shows a building in 3D, but not while a lesson runs.</summary>
    public static void Preview(int id, bool last)
    {
        if (!UIPopupBase.IsTutorial) UIBuildingModelViewer.Instance.OpenPreviewPopup(id, last);
    }

    public static void ServiceUpgradeView(int id) => UIPopupRoot.Instance.Open("town_service_upgrade_view", id);
}
