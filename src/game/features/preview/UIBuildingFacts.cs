using Engine;

namespace TOWN;

/// <summary>The template BuildingFacts: a building's level, size, style and earnings, and where it can be had.</summary>
public class UIBuildingFacts : Component
{
    static readonly Dictionary<string, string> TooltipKeys = new()
    {
        ["size"] = "146 Size",
        ["style"] = "147 Style",
        ["servicebonus"] = "148 Order bonus",
        ["servicetip"] = "149 Tip chance",
        ["dailygold"] = "150 Daily gold",
        ["upgrade"] = "47 Upgrade",
    };

    int _id;

    /// <summary>With a shard, the routes are those of the shard.</summary>
    public void Show(BuildingData data, BuildingShardData? shard = null)
    {
        _id = data.id;
        var service = data as BuildingServiceData;
        var widgets = Object.GetWidgetHelper();
        widgets.SetActive("wdg_level", data.level > 0).SetText("txt_start_level", data.level)
            .SetLevelBadge(data.level, "img_start_level")
            .SetText("txt_size", $"{data.x}x{data.y}")
            .SetActive("wdg_style", data.town_exp > 0).SetText("txt_style", Figures.Gain(data.town_exp))
            .SetActive("wdg_servicebonus", service != null).SetText("txt_service_bonus", $"{service?.bonus_gold}%")
            .SetActive("wdg_servicetip", service != null)
            .SetText("txt_service_tip", $"{service?.order_bonus_reward.Get(0)}%")
            .SetActive("wdg_dailygold", service != null).SetText("txt_daily_gold", $"{service?.fee:N0}")
            .SetActive("wdg_upgrade", service is { upgrades.Count: > 1 });

        List<RecipeData> goods = [.. (data as BuildingProductData)?.ListedRecipes ?? []];
        widgets.SetActive("wdg_goods", goods.Count > 0).Get<UIRepeater>("grid_goods").Show(goods, (cell, good) =>
        {
            cell.Name = $"{good.id}";
            // What comes with a later level is still pale.
            cell.SetAtlasImage("img_good", good.resource).SetImageGray("img_good", good.player_rank > UserHelper.GetRank());
        });

        int source = shard?.id ?? data.First;
        bool sold = shard == null && GameDatabaseSearch.Building(data.First) is { view: true };
        BuildingHelper.SetRoute(source, widgets);
        widgets.SetActive("wdg_route_build", sold)
            .SetActive("wdg_routes", sold || BuildingHelper.GetSource(source).Contains(true));
    }

    public void OpenTooltip(SceneObject row)
    {
        if (TooltipKeys.TryGetValue(row.Name[(row.Name.LastIndexOf('_') + 1)..], out string? key))
            ShowTitle(Localization.Get(key), row);
    }

    public void OnRouteTooltipOpen(SceneObject route) =>
        ShowTitle(BuildingHelper.GetRouteName(StringUtility.GetIndex(route.Name)), route);

    public void OnGoodTooltip(SceneObject good) => ShowTitle(AssetHelper.GetName(StringUtility.GetID(good.Name)), good);

    public void OnServiceUpgradeView() => UIPopupRoot.Instance.Open("town_service_upgrade_view", _id);

    static void ShowTitle(string title, SceneObject over) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(title).End().Show(over, new(0, 40, 0));
}
