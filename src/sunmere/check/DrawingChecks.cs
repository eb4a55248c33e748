using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

static partial class DrawingChecks
{
    [Check("models")]
    static IEnumerable<object> Models() => ModelChecker.Check();

    [Check("maps")]
    static IEnumerable<object> Maps() => [.. Map.Names.SelectMany(name => Map.Find(name)?.Faults ?? []), .. LandOutOfView(), .. LandForNobody()];

    /// <summary>A building is carried with the view, so land beyond the camera's reach could be bought and never built on.</summary>
    static IEnumerable<string> LandOutOfView() =>
        from town in TOWN.TownMap.Instance!.items
        let map = Map.Find(town.scene.map)
        from parcel in map.Parcels
        where map.TilesOf(parcel).Select(tile => map.Middle(tile.X, tile.Z)).Any(tile => !town.camera_clamp.Contains(tile))
        select $"system/TownMap.xml: the camera of map {town.id} does not reach all of parcel {parcel}";

    [GeneratedRegex("""class="TOWN\.Land" ID="(?<name>\d+)""")]
    private static partial Regex SignPlaced { get; }

    /// <summary>Without its sign or its price a parcel stays closed for good.</summary>
    static IEnumerable<string> LandForNobody()
    {
        var signs = Sources.InLayouts(SignPlaced).ToLookup(sign => Path.GetFileNameWithoutExtension(sign.File), sign => int.Parse(sign.Text));
        foreach (var town in TOWN.TownMap.Instance!.items)
            foreach (int parcel in Map.Find(town.scene.map)!.Parcels)
            {
                if (!signs[town.scene.map].Contains(parcel)) yield return $"scenes/{town.scene.map}.xml: the parcel {parcel} has no sign there";
                if (!GameDatabase.Instance.lands.Exists(row => row.type == town.id && row.id == parcel))
                    yield return $"tables/lands.tsv: there is no row for the parcel {parcel} of map {town.id}";
            }
    }
}
