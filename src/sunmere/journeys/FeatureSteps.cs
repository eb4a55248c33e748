using System.Numerics;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>The lines of a journey about buildings that have a life of their own.</summary>
static class FeatureSteps
{
    /// <summary>It stands there finished, as if it had been bought long ago; where the place is taken, on the next free one.</summary>
    [Step("have building _ at _")]
    public static void HaveBuilding(int id, Vector2 place)
    {
        var building = SceneTown.Instance.MakeBuilding(Archive.Instance.TownAddInstanceID());
        var tile = place - SceneTown.Instance.grid.TransformPoint2;
        building.Load(id, building.Index, SceneTown.Instance.grid.GetIndex((int)tile.X, (int)tile.Y), (int)Building.DIRECTION.SOUTH);
        building.xyzOld = -1;       // what the record has there is another's
        building.Init(id, false);
        if (!building.Landable && !building.Placement.MoveToVacantTilePos(building)) throw new Refusal("there is no room for it");
        building.Placement.CheckLandable(building).Land(building, true, false);
        building.Save();
        building.Construct(false);
    }

    /// <summary>Gives a building of the town a behaviour that no row of the tables has; it is the one that the town knows first by that id.</summary>
    static void Recast(int id, BuildingWork work)
    {
        var building = SceneTown.Instance.FindBuilding(id) ?? throw new Refusal($"no {id} stands in the town");
        SceneTownWidget.Instance.Remove(building.Object);
        var model = building.goWork!.Object;
        building.goWork.Destroy();
        building.goWork = model.Add(work);
        work.Init(building);
        work.Load();
    }

    [Step("have the island at stage _")]
    static void HaveIslandAt(int id)
    {
        var square = SceneTown.Instance.FindBuilding(EventSquare.Index)!.goWork!;
        if (square is BuildingWorkUpgradableBuilding2 island) island.data_id = id;
        else ((BuildingWorkUpgradableBuilding)square).UpgradableBuildingData = GameDatabase.Instance.event_upgradablebuildings.Find(row => row.id == id);
        square.Save(true);
    }

    /// <summary>So that a journey does not depend on who else has thrown the dice before.</summary>
    [Step("let obstacle _ only hold _")]
    static void Rig(int id, int reward) =>
        ((BuildingObstacleData)GameDatabaseSearch.Building(id)!).reward = [new() { id = reward, count = 1, rate = 1 }];

    [Step("let _ be a research building")]
    static void Research(int id) => Recast(id, new BuildingWorkRecipeResearch());

    [Step("let _ be a laboratory")]
    static void Laboratory(int id) => Recast(id, new BuildingWorkLaboratory());

    [Step("let _ be a tip shop")]
    static void TipShop(int id) => Recast(id, new BuildingWorkCloverShop());

    [Step("let _ be a trading post")]
    static void TradingPost(int id) => Recast(id, new BuildingWorkTrade());

    [Step("let _ be a market hall")]
    static void MarketHall(int id) => Recast(id, new BuildingWorkMarket());

    [Step("let _ be an older workshop")]
    static void OlderWorkshop(int id) => Recast(id, new BuildingWorkProductCore());

    /// <summary>By the name of its class. It keeps its seats, and its guests leave.</summary>
    [Step("let _ be a service of the kind _")]
    static void ServiceOfKind(int id, string kind)
    {
        var before = SceneTown.Instance.FindBuildingWork<BuildingWorkServiceBase>(id)!;
        var type = before.GetType().Assembly.GetType($"TOWN.{kind}") ?? throw new Refusal("there is no such kind");
        var work = (BuildingWorkServiceBase)Activator.CreateInstance(type)!;
        before.SendGuestsAway();
        work.slots = before.slots;
        work.action = before.action;
        Recast(id, work);
    }

    [Step("skip the sales of _")]
    static void SkipSales(int id) =>
        SceneTown.Instance.FindBuildingWork<BuildingWorkServiceBuilding>(id)!.QuickUpgradeReady();

    [Step("expect between _ and _ of _")]
    static void ExpectDrawn(int least, int most, int id) => Journey.Until(
        () => AssetHelper.GetCount(id) >= least && AssetHelper.GetCount(id) <= most,
        () => $"there are {AssetHelper.GetCount(id)}");

    /// <summary>As a tutorial does.</summary>
    [Step("allow only building _")]
    static void AllowOnly(int id) => SceneTown.Instance.tutorialSelectId = id;

    [Step("expect fact _"), Step("expect fact _ is _")]
    static void ExpectFact(TownStateID fact, string truth = "true") =>
        Journey.Until(() => TownState.Instance.GetValue((int)fact, 0) == (truth == "true"), "it is not");

    [Step("retire buff _")]
    static void Retire(int id) => BuffHelper.Find(id)!.view = false;

    [Step("expect _ buffs")]
    static void ExpectBuffs(int count) => Journey.Until(() => User.me.buff.active.Count == count, () => $"there are {User.me.buff.active.Count}");

    [Step("expect rockets"), Step("expect _ rockets")]
    static void ExpectRockets(string none = "") => Journey.Until(
        () => SceneTown.Instance.FindBuildingWorkFireworks()!.Object.Find("fireworks") == null == (none == "no"), "the sky says otherwise");
}
