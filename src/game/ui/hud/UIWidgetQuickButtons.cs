using Engine;

namespace TOWN;

/// <summary>The HUD's strip of shortcuts, which remembers the upgrade notices that the player has seen.</summary>
public class UIWidgetQuickButtons : Component
{
    public static readonly List<string> building_upgrade_notice_list = [];

    public static bool HasBuildingUpgradeNotice(string value) => building_upgrade_notice_list.Contains(value);

    public static string GetFactoryBuildingSaveValue(BuildingData data) => $"{data.id}_{USER.User.me.building_upgrade.GetUpgrade(data.id)?.GetIndex()}";

    public static string GetServiceBuildingSaveValue(BuildingWorkServiceBuilding work) =>
        $"{work.building.Index}_{work.upgrade_data?.step}_{(int)work.state - 1}";
}
