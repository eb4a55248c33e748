using System.Numerics;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about building and moving. Places are those of <see cref="TownSteps"/>.</summary>
static class BuildingSteps
{
    static readonly string[] Sides = ["west", "north", "east", "south"];

    /// <summary>"west east" for the middle of a row, "none" for a piece alone.</summary>
    [Step("expect joints _ at _")]
    static void ExpectJoints(string sides, Vector2 place) => Journey.Until(() => JointsAt(place) == sides, () => $"they are {JointsAt(place)}");

    [Step("expect it fits")]
    static void ExpectFits() => Journey.Until(() => SceneTown.objectSelected.Value is Building { Landed: false, Landable: true }, "it does not");

    [Step("expect it does not fit")]
    static void ExpectBlocked() => Journey.Until(() => SceneTown.objectSelected.Value is Building { Landed: false, Landable: false }, "it does");

    // Read from the nodes that are shown, in the world, so that a look turned the wrong way is found.
    static string JointsAt(Vector2 place)
    {
        var grid = SceneTown.Instance.grid;
        var piece = grid.GetBuilding(0, place - grid.TransformPoint2);
        if (piece == null) return "of no piece";
        var shown = piece.Object.GetAllBelow<Engine.Model>().Where(model => model.Enabled).SelectMany(model => model.Nodes)
            .Where(node => node is { Active: true, Name: "LEFT" or "RIGHT" })
            .Select(node => -node.Right).Select(way => way.X < -.5f ? 0 : way.Z > .5f ? 1 : way.X > .5f ? 2 : 3).Order().ToList();
        return shown.Count == 0 ? "none" : string.Join(' ', shown.Select(side => Sides[side]));
    }
}
