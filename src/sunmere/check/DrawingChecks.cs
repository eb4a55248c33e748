using Engine;

namespace Sunmere;

static class DrawingChecks
{
    [Check("models")]
    static IEnumerable<object> Models() => ModelChecker.Check();

    [Check("maps")]
    static IEnumerable<object> Maps() => [.. Map.Names.SelectMany(name => Map.Find(name)?.Faults ?? []), .. LandOutOfView()];

    /// <summary>A building is carried with the view, so land beyond the camera's reach could be bought and never built on.</summary>
    static IEnumerable<string> LandOutOfView() =>
        from town in TOWN.TownMap.Instance!.items
        let map = Map.Find(town.scene.map)
        from parcel in map.Parcels
        where map.TilesOf(parcel).Select(tile => map.Middle(tile.X, tile.Z)).Any(tile => !town.camera_clamp.Contains(tile))
        select $"system/TownMap.xml: the camera of map {town.id} does not reach all of parcel {parcel}";
}
