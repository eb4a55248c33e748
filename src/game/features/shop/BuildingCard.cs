using Engine;

namespace TOWN;

/// <summary>
/// What the cards of the shop and the storage say of a building (the template CardBoard).
/// </summary>
public static class BuildingCard
{
    const int HighLevel = 45, BaseIds = 100_000;
    /// <summary>How much of a grade's colour the board behind a picture takes.</summary>
    const float Tint = .3f;

    static readonly Color LockedTint = new(.94f, .97f, 1, .6f);

    extension(UIWidgetHelper card)
    {
        /// <summary>Picture, name, grade, level, size, style and step.</summary>
        public UIWidgetHelper SetBuilding(BuildingData data)
        {
            string? step = StepOf(data);
            return card.SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name).SetGrade(data.grade)
                .SetLevel(data.level).SetText("txt_size", $"{data.x}x{data.y}")
                .SetActive("wdg_style", data.town_exp > 0).SetText("txt_style", Figures.Number(data.town_exp))
                .SetActive("img_upgrade", step != null).SetText("txt_upgrade_level", step)
                .SetActive("img_reform_line", data.IsReform);
        }

        public UIWidgetHelper SetGrade(int grade) => card.SetImageColor("img_board", GradeColor(grade));

        public UIWidgetHelper SetLevel(int level) =>
            card.SetActive("wdg_level", level > 0).SetText("txt_level", level).SetLevelBadge(level);

        /// <summary>The star behind a building's level. That of a high one shines.</summary>
        public UIWidgetHelper SetLevelBadge(int level, string star = "img_level", string shine = "wdg_level_ef") =>
            card.SetAtlasImage(star, level < HighLevel ? "icon_rank_s" : "icon_rank2_s").SetActive(shine, level >= HighLevel);

        /// <summary>The mark of the other map, on a building that cannot stand on this one.</summary>
        public UIWidgetHelper SetOtherMap(BuildingData data)
        {
            int other = Maps.Other;
            card.Optional.SetText("txt_map_name", TownMap.NameOf(other));
            return card.SetActive("wdg_map", !data.EnableCurrentMap).SetAtlasImage("img_map", $"icon_map{other}");
        }
    }

    /// <summary>Fills the template BuildingOfferCard.</summary>
    public static void PaintOffer(UIWidgetHelper card, ShopOffer offer)
    {
        var (data, price, obstacle) = (offer.Data, offer.Price, offer.Obstacle);
        bool affordable = offer.Free || AssetHelper.GetCount((int)price.type) >= price.count;
        bool counted = offer.Unlocked && offer.ShownLimit > 0;
        card.SetAtlasImage("img_icon", data.resource)
            .SetImageColor("img_icon", offer.Unlocked ? Color.White : LockedTint)
            .SetGrade(data.grade).SetText("txt_name", data.name).SetText("txt_desc", data.Description)
            .SetText("txt_size", $"{data.x}x{data.y}")
            .SetActive("wdg_style", data.town_exp > 0).SetText("txt_style", Figures.Gain(data.town_exp))
            .SetActive("wdg_time", data.time > 0).SetText("txt_time", StringUtility.toTime(data.time))
            .SetActive("img_start_level", offer.Unlocked && data.level > 0).SetText("txt_start_level", data.level)
            .SetLevelBadge(data.level)
            .SetActive("img_count", counted).SetText("txt_count", $"{offer.Count}/{offer.ShownLimit}")
            .SetActive("img_have_count", offer.Unlocked && !counted && offer.Count > 0)
            .SetText("txt_have_count", Figures.Count(offer.Count))
            .SetActive("wdg_limit", obstacle != null && !offer.Settled).SetText("txt_limit", obstacle)
            .SetActive("img_limit_lock", offer.MissingTownRank == 0).SetTownEmblem("wdg_limit_emblem", offer.MissingTownRank)
            .SetActive("wdg_clear", offer.Settled).SetText("txt_clear", obstacle)
            .SetActive("wdg_price", obstacle == null).SetAtlasImage("wdg_price", affordable ? "btn_green" : "btn_white")
            .SetActive("img_price", !offer.Free).SetAtlasImage("img_price", AssetHelper.GetResource((int)price.type))
            .SetActive("txt_price", affordable)
            .SetText("txt_price", offer.Free ? Localization.Get("23 Free") : $"{price.count:N0}")
            // A lesson asks for the card itself.
            .SetActive("btn_magnify", !UIPopupBase.IsTutorial)
            .SetActive("txt_short", !affordable).SetText("txt_short", $"{price.count:N0}");
        card.Optional.SetActive("img_upgrade", StepOf(data) != null).SetText("txt_upgrade_level", StepOf(data));
    }

    static Color GradeColor(int grade) =>
        Color.Lerp(Color.White, ColorPool.Instance.grade.list.Get(grade - 1, Color.White), Tint);

    /// <summary>The place of a service among its steps, or "MAX"; null for a building without steps.</summary>
    static string? StepOf(BuildingData data)
    {
        int id = data.strengthen < 1 ? data.id : data.id % BaseIds;
        if (GameDatabaseSearch.Building(id) is not BuildingServiceData { upgrades: { Count: > 1 } steps }) return null;
        int place = steps.FindIndex(step => step.id == id) + 1;
        return place == steps.Count ? Localization.Get("218 MAX") : $"{place}";
    }

    /// <summary>Shows in 3D what the card shows, but not while a lesson runs. Its later steps are a button further.</summary>
    public static void Preview(int id)
    {
        if (!UIPopupBase.IsTutorial) UIBuildingModelViewer.Instance.OpenPreviewPopup(id, expect_last: false);
    }

    /// <summary>False when no preview is open.</summary>
    public static bool ClosePreview()
    {
        if (!UIBuildingModelViewer.Instance.GetPreviewPopupActive()) return false;
        UIBuildingModelViewer.Instance.ClosePreviewPopup();
        return true;
    }

    public static void ServiceUpgradeView(int id) => UIPopupRoot.Instance.Open("town_service_upgrade_view", id);
}
