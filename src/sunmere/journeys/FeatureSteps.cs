using System.Numerics;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>The lines of a journey about buildings that have a life of their own.</summary>
static class FeatureSteps
{
    /// <summary>It stands there finished, as if it had been bought long ago.</summary>
    [Step("have building _ at _")]
    static void HaveBuilding(int id, Vector2 place)
    {
        var building = SceneTown.Instance.MakeBuilding(Archive.Instance.TownAddInstanceID());
        var tile = place - SceneTown.Instance.grid.TransformPoint2;
        building.Load(id, building.Index, SceneTown.Instance.grid.GetIndex((int)tile.X, (int)tile.Y), (int)Building.DIRECTION.SOUTH);
        building.Init(id, true);
        if (!building.Landable) throw new Refusal("it cannot stand there");
        building.Save();
        building.Construct(false);
    }

    [Step("expect _ buffs")]
    static void ExpectBuffs(int count) => Journey.Until(() => User.me.buff.active.Count == count, () => $"there are {User.me.buff.active.Count}");

    [Step("expect rockets"), Step("expect _ rockets")]
    static void ExpectRockets(string none = "") => Journey.Until(
        () => SceneTown.Instance.FindBuildingWorkFireworks()!.Object.Find("fireworks") == null == (none == "no"), "the sky says otherwise");
}
