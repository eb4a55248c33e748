using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>The rule by which missions, daily goals and achievements count what happens.</summary>
public static class MissionHelper
{
    /// <summary>What the hundred thousands of a mission's id say.</summary>
    public const int MainFamily = 1, ClanFamily = 4, BingoFamily = 6;
    const int IdsPerFamily = 100_000;

    static SceneTown Town => SceneTown.Instance;

    public static int Family(int id) => id / IdsPerFamily;
    public static bool IsBingo(int id) => Family(id) == BingoFamily;

    /// <summary>Whether an event only tells of a mission's own progress, which no mission counts.</summary>
    public static bool IsMissionNews(GameEvent.BEHAVIOUR kind) => kind is >= MISSION_UPDATE and <= MISSION_NEW;

    public static bool Matches(this MissionData.SUBJECT s, GameEvent e) =>
        s.behaviour == e.behaviour && (s.target < 1 || s.@operator switch
        {
            MissionData.OPERFATOR.EQUAL => e.id == s.target,
            MissionData.OPERFATOR.GRATER_EQUAL => e.id >= s.target,
            _ => false,
        });

    /// <summary>The events that any of the subjects could count, the end of a load, and further kinds.</summary>
    public static R3.Observable<GameEvent> EventsOf(IEnumerable<MissionData.SUBJECT> subjects,
        params GameEvent.BEHAVIOUR[] further) =>
        GameEvent.Receive([LOAD_COMPLETE, .. further, .. subjects.Select(subject => subject.behaviour)]);

    public static bool IsMeasured(this MissionData.SUBJECT s) => s.reference == MissionData.REFERENCE.REFERENCE;

    /// <summary>The progress after an event that the subject matches. It may pass the goal.</summary>
    public static int After(this MissionData.SUBJECT s, int value, GameEvent e) =>
        s.IsMeasured() ? Measure(s) : (int)Math.Min((long)value + e.count, int.MaxValue);

    /// <summary>A town rank counts on its own map only.</summary>
    public static bool LimitMap(MissionData.SUBJECT s) =>
        s.behaviour == TOWNRANK_UP && s.map != UIWidgetMission.AnyMap && s.map != SceneTown.map_id;

    /// <summary>Counts an event towards one of the player's missions, and tells of each subject it touches.</summary>
    /// <returns>Whether that has completed the mission.</returns>
    public static bool Count(USER.Mission.ITEM item, MissionData data, GameEvent e,
        Action<MissionData.SUBJECT>? reached = null)
    {
        bool touched = false;
        for (int i = 0; i < data.subjects.Count; i++)
        {
            var subject = data.subjects[i];
            int value = item.values.Get(i);
            if (!subject.Matches(e) || LimitMap(subject) || value >= subject.count) continue;
            touched = true;
            value = subject.After(value, e);
            User.me.mission.Value(item.id, i, value);
            if (value >= subject.count)
            {
                reached?.Invoke(subject);
                GameEvent.Publish(MISSION_SUBJECT_COMPLETE, item.id, 1);
            }
            GameEvent.Publish(MISSION_UPDATE, item.id, 1);
        }
        if (!touched || !item.IsComplete()) return false;
        GameEvent.Publish(MISSION_COMPLETE, item.id, 1);
        return true;
    }

    /// <summary>How far one of the player's missions has come, 0 to 1.</summary>
    public static float Gauge(int id) => User.me.mission.Find(id)?.GetAchieve() ?? 0;
    public static string Percent(float gauge) => $"{(int)(gauge * 100)}%";

    /// <summary>The missions beside the main one: the finished first, then the story's, then the furthest.</summary>
    public static List<USER.Mission.ITEM> Ordinary()
    {
        return [.. User.me.mission.list.Where(IsOrdinary).OrderByDescending(Score).ThenBy(item => item.id)];

        static bool IsOrdinary(USER.Mission.ITEM item) => !item.reward && item.id != UIWidgetMission.MAIN_MISSION_ID
            && item.GetData() is { type: not (MissionData.TYPE.CLAN or MissionData.TYPE.BINGO) };

        static float Score(USER.Mission.ITEM item) => (item.IsComplete() ? 100_000_000f : 0)
            + (item.GetData()!.type == MissionData.TYPE.EVENT ? 90_000_000f : 0) + 100 * item.GetAchieve();
    }

    /// <summary>The value of a subject that is measured instead of counted. Without a map of its own, it is about both of the player's towns.</summary>
    public static int Measure(MissionData.SUBJECT s) => s.map == UIWidgetMission.AnyMap ? AchievementMeasure.Of(s) : Reference(s);

    /// <summary>The same in the town that is shown. A neighbour's has nothing of the player's.</summary>
    public static int Reference(MissionData.SUBJECT s) => s.behaviour switch
    {
        RANK => Reached(UserHelper.GetRank(), s),
        STORAGE_UPGRADE => Reached(User.me.info.Barn, s),
        TOWNRANK_UP => Reached(UserHelper.GetTownRank(), s),
        GOODS_COUNT or NPC_BUY => AssetHelper.GetCount(s.target),
        FRIEND_COUNT => GameSparksContents.Instance.friends.me.GetOnlineFriendCount(),
        CLAN_JOIN => GameSparksContents.Instance.clans.IsJoinClan() ? 1 : 0,
        PRODUCT_BUILDING_COUNT => User.me.building_upgrade.list.Count(upgrade => upgrade.GetLevel() >= s.target),
        LAND_OPEN_COUNT when SceneTown.owner => OpenedParcels(SceneTown.map_id),
        LAND_OPEN_SORT_COUNT => GameDatabase.Instance.lands
            .Count(row => row.type == SceneTown.map_id && row.sort == s.target && UserHelper.GetLand().IsOpen(row.id)),
        _ => Town != null && SceneTown.owner ? OfTown(s.behaviour, s.target) : 0,
    };

    /// <summary>Those of a map that the player has opened, beyond the ones with which it begins.</summary>
    public static int OpenedParcels(int map) => UserHelper.GetLand(map).GetOpenCount() - new USER.Land(UserHelper.GetLand(map).key).GetOpenCount();

    static int Reached(int level, MissionData.SUBJECT s) => level >= s.target ? 1 : 0;

    static int OfTown(GameEvent.BEHAVIOUR kind, int target) => kind switch
    {
        BUILDING_BUILD => BuildingHelper.GetBuildCount(target, include_install: false) - UnfinishedWorkshops(target),
        BUILDING_COUNT => Town.GetBuildingMakeCompleteCount(target),
        SERVICE_BUILDING_COUNT => SceneTown.Buildings
            .Count(building => building.goWork is BuildingWorkServiceBuilding work && work.upgrade_data != null && work.StepReached >= target),
        RESORT_SCORE => Town.GetBuildingScore(),
        DECO_COUNT => USER.User.me.deco_slots.GetDecoCount(),
        BUILDING_MAIN_COUNT => Town.GetBuildingCategoryCount(target, install: false),
        BUILDING_MAIN_SUB_COUNT => Town.GetBuildingCategoryCount(target / 10_000, target % 10_000, install: false),
        BUILDING_MAIN_SUB_BUNDLE_COUNT =>
            Town.GetBuildingCategoryCount(target / 1_000_000, target / 1000 % 1000, target % 1000, install: false),
        LANDMARK_LEVEL_COUNT => Town.GetLandMarkStepCount(target),
        LANDMARK_COMPLETE_COUNT => Town.GetLandMarkCompleteCount(),
        MINE_DISTANCE => Town.FindBuildingWorkMine() is { } mine ? mine.GetHighestRecordDistance() : 0,
        PRODUCT_MAKE_SLOT_ADD => Town.GetProductMakeSlotAddCount(target),
        FACTORY_MAKE_SLOT_ADD => Town.GetFactoryMakeSlotAddCount(target),
        EVENT_DECO_SCORE => ThemeScore(),
        _ => 0,
    };

    // Workshops are counted in the layouts of both towns, which know nothing of construction. A mission waits until they are unwrapped.
    static int UnfinishedWorkshops(int id) => BuildingHelper.GetCategory(id) == KZMBuilding.PRODUCT
        ? Maps.Elsewhere.Prepend(SceneTown.map_id).SelectMany(Maps.Buildings).Count(place => place.Data.id == id && !place.IsBuilt) : 0;

    static int ThemeScore()
    {
        if (EventManager.Instace.GetThemeAchievementEvent(1) is not { } theme) return 0;
        List<TOWN.ECS.Building> placed = [];
        BuildingHelper.GetEventBuildings(theme.id, placed);
        return (int)placed.Sum(building => BuildingHelper.GetPhotoEventScore(building.script.data));
    }
}
