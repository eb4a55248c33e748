using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// Where holidaymakers can be: on paved ways, on the lawn around buildings, on the beach, in the water before it and on seats that
/// no guest wants, as far as the land is open and nothing is built there.
/// </summary>
public sealed class HolidayPlaces
{
    /// <summary>By a lamp it is a path or a lawn.</summary>
    public enum Kind { Path, Lawn, Beach, Water, Lamp }

    const int LongestWay = 26, ShortestWay = 5, Tries = 4;
    /// <summary>In tiles: they bathe so close to the beach, and keep so close to what is built.</summary>
    const int Shallow = 3, Company = 3;

    readonly Ground _ground;
    readonly Map _map;
    readonly Grid? _built;
    readonly bool[] _lively;
    readonly List<(int X, int Z)>[] _tiles = [[], [], [], [], []];
    /// <summary>Those on which no holidaymaker rests. A guest may sit there, who gets up again.</summary>
    readonly List<HolidaySeat> _seats = [];
    /// <summary>Where somebody lies on the beach, and where others come by: nobody walks over a sunbather.</summary>
    readonly HashSet<(int X, int Z)> _lain = [], _walked = [];

    /// <param name="built">Null where nobody bathes, and no paths were laid.</param>
    public HolidayPlaces(Ground ground, Grid? built)
    {
        (_ground, _map, _built) = (ground, ground.Map!, built);
        _lively = new bool[_map.Width * _map.Depth];
        for (int z = 0; z < _map.Depth; z++)
            for (int x = 0; x < _map.Width; x++)
                if (IsBuilt(x, z)) Enliven(x, z);
        for (int z = 0; z < _map.Depth; z++)
            for (int x = 0; x < _map.Width; x++)
                for (var kind = Kind.Path; kind <= Kind.Water; kind++)
                    if (_lively[x + z * _map.Width] && Is(kind, (x, z))) _tiles[(int)kind].Add((x, z));
        foreach (var model in World.FindAll<Model>())
        {
            if (model.Shape is { Shines: true, IsFigure: false } && model.Tiles == Vector2.One) AddLamp(_map.TileAt(model.Object.WorldPosition));
            // The benches of a service building are the seats of its guests.
            if (model.Get<BuildingWorkServiceBase>() != null) continue;
            foreach (var spot in model.Spots)
                if (spot.Name is "sit" or "lie") _seats.Add(new(spot, Lies: spot.Name == "lie", Undressed: spot.Name == "lie", Slot: null));
        }
        foreach (var work in World.FindAll<BuildingWorkServiceBase>())
            for (int i = 0; work.CheckOrderable() && i < work.slots.Length; i++)
                if (HolidaySeat.Of(work, i) is { } seat) _seats.Add(seat);
        _seats.RemoveAll(seat => !IsOpen(seat.Spot.WorldPosition));
    }

    void AddLamp((int X, int Z) at)
    {
        foreach (var (x, z) in NavGrid.Directions)
            if (Is(Kind.Lamp, (at.X + x, at.Z + z))) _tiles[(int)Kind.Lamp].Add((at.X + x, at.Z + z));
    }

    bool IsBuilt(int x, int z) =>
        _map[x, z] is { Walkable: true } tile && !_ground.IsWild(tile.Parcel) && !Navigation.Grid[x, z].Walkable || _map[x, z].Cover == Cover.Blocked;

    void Enliven(int x, int z)
    {
        for (int j = Math.Max(0, z - Company); j <= Math.Min(_map.Depth - 1, z + Company); j++)
            for (int i = Math.Max(0, x - Company); i <= Math.Min(_map.Width - 1, x + Company); i++) _lively[i + j * _map.Width] = true;
    }

    /// <summary>How many tiles there are on land.</summary>
    public int Room => _tiles[(int)Kind.Path].Count + _tiles[(int)Kind.Lawn].Count + _tiles[(int)Kind.Beach].Count;

    public bool Is(Kind kind, (int X, int Z) at)
    {
        if (kind == Kind.Lamp) return Is(Kind.Path, at) || Is(Kind.Lawn, at);
        var tile = _map[at.X, at.Z];
        if (kind == Kind.Water) return _built != null && _built.Sea[at.X, at.Z].Walkable && IsShallow(at);
        if (!Navigation.Grid[at.X, at.Z].Walkable || _ground.IsWild(tile.Parcel)) return false;
        return kind switch
        {
            Kind.Path => tile.Stairs || tile.Cover is Cover.Paving or Cover.Planks || IsLaid(at),
            Kind.Lawn => tile is { Lawn: true, Cover: Cover.None },
            _ => tile is { Lawn: false, Terrace: 0, Cover: Cover.None } && !IsAtWater(at) && !IsLaid(at),
        };
    }

    // The waves come up there.
    bool IsAtWater((int X, int Z) at)
    {
        foreach (var (x, z) in NavGrid.Directions)
            if (_map[at.X + x, at.Z + z].Water) return true;
        return false;
    }

    // What stands there and is walked over is a path or a floor.
    bool IsLaid((int X, int Z) at)
    {
        for (int layer = 0; _built != null && layer < Grid.LayerCount; layer++)
            if (_built.GetBuilding(layer, _built.GetIndex(at.X, at.Z)) != null) return true;
        return false;
    }

    bool IsShallow((int X, int Z) at)
    {
        for (int z = -Shallow; z <= Shallow; z++)
            for (int x = -Shallow; x <= Shallow; x++)
                if (Is(Kind.Beach, (at.X + x, at.Z + z))) return true;
        return false;
    }

    bool IsOpen(Vector3 place) => _map.TileAt(place) is var (x, z) && !_ground.IsWild(_map[x, z].Parcel);

    public void SitOn(HolidaySeat seat) => _seats.Remove(seat);
    public void GetUpFrom(HolidaySeat seat) => _seats.Add(seat);
    public void LieOn((int X, int Z) tile) => _lain.Add(tile);
    public void WalkOn(Stroll way) => _walked.UnionWith(way.Tiles);
    public bool IsTaken((int X, int Z) tile) => _lain.Contains(tile) || _walked.Contains(tile);

    public Vector3 Middle((int X, int Z) tile) => _map.Middle(tile.X, tile.Z);

    /// <summary>A tile away from the others; null when there is none of this kind.</summary>
    public (int X, int Z)? Draw(Kind kind, int seed, List<Vector3> others)
    {
        var tiles = _tiles[(int)kind];
        if (tiles.Count == 0) return null;
        return Enumerable.Range(0, Tries).Select(draw => tiles[(int)(Scatter.Of(seed, draw, 5) * tiles.Count)])
            .MaxBy(tile => Loneliness(Middle(tile), others));
    }

    /// <summary>A seat away from the others; null when none is free.</summary>
    public HolidaySeat? DrawSeat(int seed, List<Vector3> others)
    {
        var free = _seats.FindAll(seat => seat.Free);
        if (free.Count == 0) return null;
        return Enumerable.Range(0, Tries).Select(draw => free[(int)(Scatter.Of(seed, draw, 6) * free.Count)])
            .MaxBy(seat => Loneliness(seat.Spot.WorldPosition, others));
    }

    static float Loneliness(Vector3 place, List<Vector3> others) => others.Count == 0 ? 0 : others.Min(other => Vector3.DistanceSquared(other, place));

    /// <summary>A way that begins on a tile, rather straight, over tiles of one kind; null where there is no room for one.</summary>
    public Stroll? WayFrom((int X, int Z) start, Kind kind, int seed)
    {
        if (_lain.Contains(start)) return null;
        List<(int X, int Z)> tiles = [start];
        int first = (int)(Scatter.Of(start.X, start.Z, seed) * 4), heading = first;
        bool turned = false;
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
                if (!Is(kind, next) || _lain.Contains(next) || tiles.Contains(next)) continue;
                if (!Navigation.Grid.IsClear(Navigation.Grid.Middle(x, z), Navigation.Grid.Middle(next.X, next.Z))) continue;
                tiles.Add(next);
                heading = (heading + turn) % 4;
                goesOn = true;
                break;
            }
            if (goesOn) continue;
            // Where it ends, it grows at its beginning.
            if (turned) break;
            turned = true;
            tiles.Reverse();
            heading = (first + 2) % 4;
        }
        return tiles.Count < ShortestWay ? null : new(tiles, Navigation.Grid, .1f + .16f * Scatter.Of(start.Z, start.X, seed));
    }
}
