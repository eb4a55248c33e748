using Engine;
using USER;

namespace TOWN;

// What the rest of the game asks about the buildings of the town. Every question walks them all: do not ask in every frame.
public partial class SceneTown
{
    /// <summary>The row of the town's rank.</summary>
    [Runtime] public DecoScoreData? deco_score_data;

    // A deleted building has lost its parent before it is destroyed.
    public static IEnumerable<BuildingBase> Buildings => SceneTownGroup.Instance.building.GetComponent<ECS.Building>()
        .Select(member => member.script).Where(building => building != null && building.Object.Parent != null);

    IEnumerable<Building> BuildingObjects => build.Children.Select(child => child.Get<Building>()).OfType<Building>();
    List<Deco> Decos => deco.GetAllBelow<Deco>();

    public BuildingBase? FindBuilding(int id) => Buildings.FirstOrDefault(building => building.ID == id);
    public BuildingBase? FindBuilding(int[] ids) => ids.Select(id => FindBuilding(id)).FirstOrDefault(building => building != null);
    public BuildingBase? FindBuilding(long index) => Buildings.FirstOrDefault(building => building.Index == index);
    public int FindBuildingIndex(int id) => FindBuilding(id) is { } building ? (int)building.Index : -1;

    /// <summary>The damaged building that a repair turns into this one.</summary>
    public BuildingBase? FindRepairBuilding(int complete_id) =>
        Buildings.FirstOrDefault(building => building.data is BuildingSystemData data && data.products.Contains(complete_id));

    public Deco? FindDeco(int id) => Decos.Find(one => one.ID == id);
    public Deco? FindDecoIndex(long index) => Decos.Find(one => one.Index == index);
    public Land? FindLand(int id) => land.GetAllBelow<Land>().Find(parcel => parcel.ID == id);

    public Land? FindGround(int id) => SceneTownGroup.Instance.land.GetComponent<ECS.Land>()
        .Select(member => member.land).FirstOrDefault(parcel => parcel != null && parcel.ID == id);

    public List<int> CollectBuilding() => [.. BuildingObjects.Select(building => building.ID).Where(id => id != 0)];
    public List<Building> GetBuildingsById(int[] ids) => [.. BuildingObjects.Where(building => ids.Contains(building.ID))];

    /// <summary>The behaviour of a building of which there is one; null while it is missing, damaged or being built.</summary>
    public T? FindBuildingWork<T>(int id) where T : BuildingWork => FindBuilding(id)?.goWork as T;

    public BuildingWorkAirport2? FindBuildingWorkAirport() => FindBuildingWork<BuildingWorkAirport2>(BuildingIds.Airport);
    public BuildingWorkCruise? FindBuildingWorkCruise() => FindBuildingWork<BuildingWorkCruise>(BuildingIds.Cruise);
    public BuildingWorkFishing? FindBuildingWorkFishing() => FindBuildingWork<BuildingWorkFishing>(BuildingIds.FishingPort);
    public BuildingWorkFireworks? FindBuildingWorkFireworks() => FindBuildingWork<BuildingWorkFireworks>(BuildingIds.FireworksTower);
    public BuildingWorkResort? FindBuildingWorkResort() => FindBuildingWork<BuildingWorkResort>(map_id == 1 ? BuildingIds.HillLobby : BuildingIds.Lobby);
    public BuildingWorkRoulette? FindBuildingWorkRoulette() => FindBuildingWork<BuildingWorkRoulette>(BuildingIds.PrizeWheel);
    public BuildingWorkClubShop? FindBuildingWorkClubShop() => FindBuildingWork<BuildingWorkClubShop>(BuildingIds.ClanShop);
    public BuildingWorkClan? FindBuildingWorkClan() => FindBuildingWork<BuildingWorkClan>(BuildingIds.ClanHouse);
    public BuildingWorkClanQuest? FindBuildingWorkClanQuest() => FindBuildingWork<BuildingWorkClanQuest>(BuildingIds.ClanTaskBoard);
    public BuildingWorkDaily? FindBuildingWorkDaily() => FindBuildingWork<BuildingWorkDaily>(BuildingIds.Bingo);
    public BuildingWorkAlchemy? FindBuildingWorkAlchemy() => FindBuildingWork<BuildingWorkAlchemy>(BuildingIds.AlchemyTent);
    public BuildingWorkMine? FindBuildingWorkMine() => SceneTownGroup.Instance.GetMine();

    /// <summary>The copies that stand on the grid now.</summary>
    public int GetBuildingCount(int id) => Buildings.Count(building => building.Landed && building.ID == id);

    public int GetBuildingCount(int main, int sub) =>
        Buildings.Count(building => building.Landed && building.data?.category == main && building.data.sub_category == sub);

    public int GetBuildingMakeCompleteCount(int id) => Counted(false).Count(data => data.id == id);

    /// <param name="install">Whether those under construction count.</param>
    public int GetBuildingCategoryCount(int category, bool install) =>
        Counted(install).Count(data => data.category == category && data.sub_category > 0);

    public int GetBuildingCategoryCount(int category, int sub_category, bool install) =>
        Counted(install).Count(data => (data.category, data.sub_category) == (category, sub_category));

    public int GetBuildingCategoryCount(int category, int sub_category, int bundle, bool install) =>
        Counted(install).Count(data => (data.category, data.sub_category, data.bundle) == (category, sub_category, bundle));

    public int GetBuildingUpgradeGroupCount(int group, bool install) => Counted(install).Count(data => BuildingHelper.GetUpgradeGroup(data) == group);
    public int GetLandMarkStepCount(int step) => Landmarks.Count(landmark => landmark.Step == step);
    public int GetLandMarkCompleteCount() => Landmarks.Count(landmark => landmark.CompleteUpgrade);

    public bool HasRentalBuilding() =>
        BuildingObjects.Any(building => building.goWork is BuildingWorkRentalService && building.data is { category: 2, sub_category: 2 });

    static IEnumerable<BuildingWorkLandMark> Landmarks => Buildings.Select(building => building.goWork).OfType<BuildingWorkLandMark>()
        .Where(landmark => landmark.state.Value != BuildingWorkLandMark.STATE.READY);

    static bool IsBuilt(BuildingBase building) => User.me.construct.IsComplete(building.Index);

    static int ScoreOf(BuildingBase building) =>
        building.goWork is BuildingWorkServiceBuilding { state: >= BuildingWorkServiceBuilding.STATE.UPGRADE } upgrading
            ? upgrading.ScoreBefore : building.data?.town_exp ?? 0;

    static IEnumerable<BuildingData> Counted(bool install) =>
        Buildings.Where(building => install || IsBuilt(building)).Select(building => building.data).OfType<BuildingData>();

    public int GetBuildingScore() => Buildings.Where(building => building.OnceLanded && IsBuilt(building)).Sum(ScoreOf);

    /// <summary>Counts the town's score anew and raises its rank; the rank never falls. A visit changes nothing in the visitor's record.</summary>
    public void CalcScore()
    {
        if (owner)
        {
            UserHelper.SetTownExp(GetBuildingScore());
            GameEventReceive.RaiseTownRank();
        }
        deco_score_data = GameDatabase.Instance.deco_scores.FindLast(row => row.rank <= UserHelper.GetTownRank(User.current));
    }

    /// <summary>Tells missions how many finished buildings of a category, a sub-category and a kind there are.</summary>
    public void SendEventBuildCount(int main, int sub, int bundle)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_MAIN_COUNT, main, GetBuildingCategoryCount(main, false));
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_MAIN_SUB_COUNT, IDHelper.GetBuildingCategory(main, sub),
            GetBuildingCategoryCount(main, sub, false));
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_MAIN_SUB_BUNDLE_COUNT, IDHelper.GetBuildingCategoryBundle(main, sub, bundle),
            GetBuildingCategoryCount(main, sub, bundle, false));
    }
}
