using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// How far the player has come in what is measured instead of counted. Achievements belong to the player, and so do missions that name no map:
/// what his other town has counts as well.
/// </summary>
public static class AchievementMeasure
{
    public static int Of(MissionData.SUBJECT goal)
    {
        int shown = MissionHelper.Reference(goal);
        foreach (int map in Maps.Elsewhere)
            shown = IsRecord(goal.behaviour) ? Math.Max(shown, OfMap(map, goal)) : shown + OfMap(map, goal);
        return shown;
    }

    /// <summary>The progress after an event. What has been reached stays, whatever is taken down before the reward is collected.</summary>
    public static int After(MissionData.SUBJECT goal, int value, GameEvent e) =>
        !goal.IsMeasured() ? goal.After(value, e) : value >= goal.count ? Math.Max(value, Of(goal)) : Of(goal);

    /// <summary>The better of the two towns counts, not both together.</summary>
    static bool IsRecord(GameEvent.BEHAVIOUR kind) => kind is TOWNRANK_UP or MINE_DISTANCE;

    static int OfMap(int map, MissionData.SUBJECT goal) => goal.behaviour switch
    {
        TOWNRANK_UP => UserHelper.GetTownRank(map) >= goal.target ? 1 : 0,
        LAND_OPEN_COUNT => MissionHelper.OpenedParcels(map),
        MINE_DISTANCE => Maps.Buildings(map).Where(place => place.Does<BuildingWorkMine>()).Sum(place => BuildingWorkMine.DepthInRecord(place.Index)),
        EVENT_DECO_SCORE => EventManager.Instace.GetThemeAchievementEvent(1) is { } theme ? (int)BuildingHelper.GetTownEventScore(theme.id, map) : 0,
        _ => Maps.Buildings(map).Count(place => place.IsBuilt && Counts(place, goal)),
    };

    static bool Counts(Maps.Place place, MissionData.SUBJECT goal)
    {
        var data = place.Data;
        return goal.behaviour switch
        {
            BUILDING_COUNT => data.id == goal.target,
            // Workshops are counted in both towns as it is.
            BUILDING_BUILD => BuildingHelper.GetCopyIds(data).Contains(goal.target) && data is not BuildingProductData,
            BUILDING_MAIN_COUNT => data.category == goal.target && data.sub_category > 0,
            BUILDING_MAIN_SUB_COUNT => data.category == goal.target / 10_000 && data.sub_category == goal.target % 10_000,
            SERVICE_BUILDING_COUNT => data is BuildingServiceData service && service.upgrades.Exists(step => step.id == data.id
                && step.step - (BuildingWorkServiceBuilding.IsOpenInRecord(place.Index) ? 0 : 1) >= goal.target),
            LANDMARK_COMPLETE_COUNT => data is BuildingLandMarkData landmark && BuildingWorkLandMark.StepsOf(landmark).Count() == landmark.step,
            _ => false,
        };
    }
}
