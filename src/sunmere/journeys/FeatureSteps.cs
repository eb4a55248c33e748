using System.Numerics;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>The lines of a journey about buildings that have a life of their own.</summary>
static class FeatureSteps
{
    /// <summary>It stands there finished, as if it had been bought long ago; where the place is taken, on the next free one.</summary>
    [Step("have building _ at _")]
    static void HaveBuilding(int id, Vector2 place)
    {
        var building = SceneTown.Instance.MakeBuilding(Archive.Instance.TownAddInstanceID());
        var tile = place - SceneTown.Instance.grid.TransformPoint2;
        building.Load(id, building.Index, SceneTown.Instance.grid.GetIndex((int)tile.X, (int)tile.Y), (int)Building.DIRECTION.SOUTH);
        building.Init(id, false);
        if (!building.Landable && !building.Placement.MoveToVacantTilePos(building)) throw new Refusal("there is no room for it");
        building.Placement.CheckLandable(building).Land(building, true, false);
        building.Save();
        building.Construct(false);
    }

    [Step("retire buff _")]
    static void Retire(int id) => BuffHelper.Find(id)!.view = false;

    [Step("expect _ buffs")]
    static void ExpectBuffs(int count) => Journey.Until(() => User.me.buff.active.Count == count, () => $"there are {User.me.buff.active.Count}");

    [Step("expect rockets"), Step("expect _ rockets")]
    static void ExpectRockets(string none = "") => Journey.Until(
        () => SceneTown.Instance.FindBuildingWorkFireworks()!.Object.Find("fireworks") == null == (none == "no"), "the sky says otherwise");
}
