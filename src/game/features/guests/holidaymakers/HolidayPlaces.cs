using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// Where holidaymakers can be: on paved ways, on the beach, in the water before it and on the seats of decorations, as far as the land is
/// open and nothing is built there.
/// </summary>
public sealed class HolidayPlaces
{
    public enum Kind { Path, Beach, Water }

    const string Seat = "sit";
    const int LongestWay = 26, ShortestWay = 5, Tries = 8;
    /// <summary>They bathe so close to the beach, and talk so close to a lamp at night, in tiles.</summary>
    const int Shallow = 2, LampReach = 2;

    readonly Ground _ground;
    readonly Map _map;
    readonly NavGrid? _sea;
    readonly List<(int X, int Z)>[] _tiles = [[], [], []];
    readonly List<SceneObject> _seats = [];

    /// <param name="sea">Null where nobody bathes.</param>
    public HolidayPlaces(Ground ground, NavGrid? sea)
    {
        (_ground, _map, _sea) = (ground, ground.Map!, sea);
        for (int z = 0; z < _map.Depth; z++)
            for (int x = 0; x < _map.Width; x++)
                for (var kind = Kind.Path; kind <= Kind.Water; kind++)
                    if (Is(kind, (x, z))) _tiles[(int)kind].Add((x, z));
        foreach (var model in World.FindAll<Model>())
            foreach (var spot in model.Spots)
                if (spot.Name == Seat && IsOpen(spot.WorldPosition)) _seats.Add(spot);
    }

    /// <summary>How many tiles there are on land.</summary>
    public int Room => _tiles[(int)Kind.Path].Count + _tiles[(int)Kind.Beach].Count;

    public bool Is(Kind kind, (int X, int Z) at)
    {
        var tile = _map[at.X, at.Z];
        if (kind == Kind.Water) return _sea?[at.X, at.Z].Walkable == true && IsShallow(at);
        if (!Navigation.Grid[at.X, at.Z].Walkable || _ground.IsWild(tile.Parcel)) return false;
        return kind == Kind.Path
            ? tile.Stairs || tile.Cover is Cover.Paving or Cover.Planks
            : tile is { Lawn: false, Terrace: 0, Cover: Cover.None };
    }

    bool IsShallow((int X, int Z) at)
    {
        for (int z = -Shallow; z <= Shallow; z++)
            for (int x = -Shallow; x <= Shallow; x++)
                if (Is(Kind.Beach, (at.X + x, at.Z + z))) return true;
        return false;
    }

    bool IsOpen(Vector3 place) => _map.TileAt(place) is var (x, z) && !_ground.IsWild(_map[x, z].Parcel);

    public Vector3 Middle((int X, int Z) tile) => _map.Middle(tile.X, tile.Z);

    /// <summary>A tile away from the others; null when there is none of this kind.</summary>
    public (int X, int Z)? Draw(Kind kind, int seed, List<Vector3> others)
    {
        var tiles = _tiles[(int)kind];
        if (tiles.Count == 0) return null;
        return Enumerable.Range(0, Tries).Select(draw => tiles[(int)(Scatter.Of(seed, draw, 5) * tiles.Count)])
            .MaxBy(tile => Loneliness(Middle(tile), others));
    }

    /// <summary>A seat that nobody has, away from the others.</summary>
    public SceneObject? DrawSeat(List<Vector3> others)
    {
        var seat = _seats.MaxBy(seat => Loneliness(seat.WorldPosition, others));
        if (seat is not null) _seats.Remove(seat);
        return seat;
    }

    static float Loneliness(Vector3 place, List<Vector3> others) => others.Count == 0 ? 0 : others.Min(other => Vector3.DistanceSquared(other, place));

    /// <summary>A way that begins on a tile, rather straight, over tiles of one kind; null where there is no room for one.</summary>
    public Stroll? WayFrom((int X, int Z) start, Kind kind, int seed)
    {
        List<(int X, int Z)> tiles = [start];
        int heading = (int)(Scatter.Of(start.X, start.Z, seed) * 4);
        while (tiles.Count < LongestWay)
        {
            var (x, z) = tiles[^1];
            int side = Scatter.Of(x, z, seed) < .5f ? 1 : 3;
            // Mostly on, now and then round a corner; back only at the start.
            ReadOnlySpan<int> turns = Scatter.Of(z, x, seed) < .12f ? [side, 0, 4 - side, 2] : [0, side, 4 - side, 2];
            bool goesOn = false;
            foreach (int turn in turns)
            {
                var (east, north) = NavGrid.Directions[(heading + turn) % 4];
                (int X, int Z) next = (x + east, z + north);
                if (!Is(kind, next) || tiles.Contains(next) || !Navigation.Grid.IsClear(Navigation.Grid.Middle(x, z), Navigation.Grid.Middle(next.X, next.Z))) continue;
                tiles.Add(next);
                heading = (heading + turn) % 4;
                goesOn = true;
                break;
            }
            if (!goesOn) break;
        }
        return tiles.Count < ShortestWay ? null : new(tiles, Navigation.Grid, .1f + .16f * Scatter.Of(start.Z, start.X, seed));
    }
}
