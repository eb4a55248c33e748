using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What a triangle of the land is made of; the shaders know these numbers.</summary>
enum Stuff { Soil, Wall, Coping, Planks, Steps, Cheek, Cliff, Turf, Paving, Asphalt }

readonly record struct LandVertex(Vector3 Place, Vector3 Normal, float Stuff);

/// <summary>The triangles of a square part of a map, in the world.</summary>
sealed class LandChunk
{
    public const int Size = 8;

    // Plain squares reach a hair over their border, so that no gaps show next to smaller ones.
    const float Hair = .004f, Lip = .035f;

    // Two edges of terraces so near to each other make one cliff.
    const float Ledge = .05f;

    readonly Map _map;
    readonly Relief _relief;

    public List<LandVertex> Vertices { get; } = [];
    /// <summary>Indices of lawn and sand; of what is laid on them; of what stands up and casts a shadow.</summary>
    public List<int> Soil { get; } = [];
    public List<int> Floors { get; } = [];
    public List<int> Masonry { get; } = [];
    public Bounds Bounds { get; private set; } = Bounds.Nothing;

    public LandChunk(Map map, int left, int bottom)
    {
        (_map, _relief) = (map, new(map));
        for (int z = bottom; z < bottom + Size; z++)
        {
            for (int x = left; x < left + Size; x++) AddCover(x, z);
            for (int x = left; x < left + Size; x++)
            {
                if (LevelOf(x, z) is not { } height)
                {
                    Divide(new(x, z), 1);
                    continue;
                }
                int first = x;
                while (x + 1 < left + Size && LevelOf(x + 1, z) == height) x++;
                if (height > 0) Polygon(Corners(new Rect(first, z, x + 1, z + 1).Grow(Hair)), _ => height);
            }
        }
    }

    static List<Vector2> Corners(Rect r) => [new(r.X0, r.Y0), new(r.X0, r.Y1), new(r.X1, r.Y1), new(r.X1, r.Y0)];

    // The height of a tile that is level.
    float? LevelOf(int x, int z)
    {
        if (_relief.IsEven(x, z)) return _map.TerraceHeight(_map[x, z].Terrace);
        var (low, high, _) = Range(new(x, z), 1);
        return high == low ? high : null;
    }

    (float Low, float High, bool Wall) Range(Vector2 corner, float size)
    {
        var (low, high, terraces) = (float.MaxValue, float.MinValue, 0);
        for (int i = 0; i < 25; i++)
        {
            var (terrace, height, _, _) = _relief.At(corner + new Vector2(i % 5, i / 5) * size / 4);
            (low, high, terraces) = (MathF.Min(low, height), MathF.Max(high, height), terraces | 1 << terrace);
        }
        return (low, high, !int.IsPow2(terraces));
    }

    // Quarters a square until it is small, or has neither the edge of a terrace nor the water line in it.
    void Divide(Vector2 corner, float size)
    {
        var (low, high, wall) = Range(corner, size);
        if (high < 0) return;
        var square = new Rect(corner.X, corner.Y, corner.X + size, corner.Y + size);
        if (!wall && low >= .02f) Polygon(Corners(square.Grow(Hair)), high == low ? _ => high : _relief.Beach);
        else if (size <= .25f) Cut(Corners(square), 0);
        else
            for (int k = 0; k < 4; k++) Divide(corner + new Vector2(k % 2, k / 2) * size / 2, size / 2);
    }

    // What lies inside the next terrace goes on to that, and a wall joins the two; the sea cuts off the rest.
    void Cut(List<Vector2> outline, int terrace)
    {
        if (terrace + 1 < Map.Terraces)
        {
            (var higher, outline, var edge) = Split(outline, at => _relief.Inside(terrace + 1, at));
            if (higher.Count >= 3) Cut(higher, terrace + 1);
            for (int i = 0; i + 1 < edge.Count; i += 2) Wall(edge[i], edge[i + 1], terrace + 1);
        }
        if (terrace == 0) Polygon(Split(outline, _relief.Beach).Above, _relief.Beach);
        // The ledge between two walls of a cliff looks like them: as lawn it would be a green thread across the rock.
        else if (outline.Count >= 3 && outline.TrueForAll(at => GoesOn(terrace, at) && _relief.Inside(terrace, at) < Ledge))
            Face(WallAt(outline[0]), [.. outline.Select(at => (Place(at, _map.TerraceHeight(terrace)), Outward(terrace, at)))]);
        else Polygon(outline, _ => _map.TerraceHeight(terrace));
    }

    /// <summary>The next terrace ends there too: their walls make one cliff.</summary>
    bool GoesOn(int terrace, Vector2 at) => terrace + 1 < Map.Terraces && _relief.Inside(terrace + 1, at) > -Ledge;

    Vector3 Outward(int terrace, Vector2 at)
    {
        float Fall(Vector2 step) => _relief.Share(terrace, at - step) - _relief.Share(terrace, at + step);
        return Vector3.Normalize(new(Fall(new(.1f, 0)), 1e-6f, Fall(new(0, .1f))));
    }

    // Cuts a polygon where a function changes its sign.
    static (List<Vector2> Above, List<Vector2> Below, List<Vector2> Edge) Split(List<Vector2> outline, Func<Vector2, float> function)
    {
        List<Vector2> above = [], below = [], edge = [];
        var values = outline.ConvertAll(function.Invoke);
        for (int i = 0; i < outline.Count; i++)
        {
            int next = (i + 1) % outline.Count;
            (values[i] > 0 ? above : below).Add(outline[i]);
            if (values[i] > 0 == values[next] > 0) continue;
            var between = Vector2.Lerp(outline[i], outline[next], values[i] / (values[i] - values[next]));
            above.Add(between);
            below.Add(between);
            edge.Add(between);
        }
        return (above, below, edge);
    }

    Vector3 Place(Vector2 at, float height) => new(_map.Origin.X + at.X, height, _map.Origin.Y + at.Y);

    void Polygon(List<Vector2> outline, Func<Vector2, float> height) =>
        Face(Stuff.Soil, [.. outline.Select(at => (Place(at, height(at)), Vector3.UnitY))]);

    // A convex polygon, whose front is where its normals point.
    void Face(Stuff stuff, params ReadOnlySpan<(Vector3 Place, Vector3 Normal)> corners)
    {
        var (indices, first) = (stuff == Stuff.Soil ? Soil : stuff >= Stuff.Paving ? Floors : Masonry, Vertices.Count);
        foreach (var (place, normal) in corners)
        {
            Vertices.Add(new(place, normal, (int)stuff));
            Bounds = Bounds.With(place);
        }
        for (int i = 2; i < corners.Length; i++)
        {
            var front = Vector3.Cross(corners[i - 1].Place - corners[0].Place, corners[i].Place - corners[0].Place);
            var (second, third) = Vector3.Dot(front, corners[0].Normal) > 0 ? (i - 1, i) : (i, i - 1);
            indices.AddRange(first, first + second, first + third);
        }
    }

    void Wall(Vector2 a, Vector2 b, int terrace)
    {
        const float over = .045f, inner = -.07f;
        float foot = terrace == 1 ? -.1f : _map.TerraceHeight(terrace - 1) - .02f, top = _map.TerraceHeight(terrace);
        Vector3 fromA = Outward(terrace, a), fromB = Outward(terrace, b);
        var wall = WallAt((a + b) / 2);
        Strip(wall, new(0, foot), new(0, top));
        if (GoesOn(terrace, (a + b) / 2)) return;
        var (rim, hang) = wall == Stuff.Cliff ? (Stuff.Turf, .12f) : (Stuff.Coping, .05f);
        Strip(rim, new(over, top - hang), new(over, top + Lip));
        Strip(rim, new(over, top + Lip), new(inner, top + Lip));

        // Between two lines along the edge, each given by how far out and how high it runs.
        void Strip(Stuff stuff, Vector2 from, Vector2 to)
        {
            (Vector3, Vector3) Corner(Vector2 at, Vector3 outward, Vector2 line) =>
                (Place(at, line.Y) + outward * line.X, from.Y == to.Y ? Vector3.UnitY : outward);
            Face(stuff, Corner(a, fromA, from), Corner(b, fromB, from), Corner(b, fromB, to), Corner(a, fromA, to));
        }
    }

    // In the jungle nobody has built a wall: the terrace ends in bare rock.
    Stuff WallAt(Vector2 at)
    {
        for (int i = 0; i < 4; i++)
            if (_map[(int)(at.X + i % 2 - .5f), (int)(at.Y + i / 2 - .5f)].Cover == Cover.Jungle) return Stuff.Cliff;
        return Stuff.Wall;
    }

    void AddCover(int x, int z)
    {
        var (tile, square) = (_map[x, z], new Rect(x, z, x + 1, z + 1));
        float height = _map.Height(x, z);
        if (tile.Stairs) AddStairs(x, z);
        else if (tile.Cover == Cover.Planks) Block(Stuff.Planks, square, height - .07f, height + .02f);
        else if (tile.Cover is Cover.Paving or Cover.Asphalt)
            Top(tile.Cover == Cover.Paving ? Stuff.Paving : Stuff.Asphalt, square.Grow(Hair), height + .015f);
        if (tile.Cover is not (Cover.Planks or Cover.Paving or Cover.Asphalt)) return;
        foreach (var (dx, dz) in NavGrid.Directions[..4])
        {
            var other = _map[x + dx, z + dz];
            if (other.Cover == tile.Cover || other.Stairs) continue;
            var (edge, across) = (square.Center + new Vector2(dx, dz) * .47f, Vector2.Abs(new(dx, dz)));
            if (tile.Cover != Cover.Planks) Top(Stuff.Coping, Rect.Around(edge, Vector2.One - across * .92f), height + .03f);
            else if (other.Water) Block(Stuff.Planks, Rect.Around(edge, new(.13f)), -.1f, height + .16f);
        }
    }

    void AddStairs(int x, int z)
    {
        var tile = _map[x, z];
        var (dx, dz) = Map.Upwards(tile.Cover);
        Vector2 middle = new(x + .5f, z + .5f), up = new(dx, dz), side = new(dz, -dx);
        float foot = _map.TerraceHeight(tile.Terrace), rise = _map.TerraceHeight(_map.Above(x, z).Terrace) + Lip + .01f - foot;
        int steps = Math.Clamp((int)(rise / .11f), 3, 9);
        // The last step reaches over the coping.
        for (int i = 0; i < steps; i++)
        {
            float tread = .92f / (steps - .5f), from = tread * i - .5f, to = i == steps - 1 ? .8f : from + tread;
            float top = foot + rise * (i + 1) / steps;
            int first = Vertices.Count;
            Block(Stuff.Steps, Part(from, to, -.5f, .5f), foot, top);
            // Within their stuff, treads tell the shader where their front is.
            foreach (ref var corner in CollectionsMarshal.AsSpan(Vertices)[first..(first + 4)])
            {
                float along = Vector2.Dot(new Vector2(corner.Place.X, corner.Place.Z) - _map.Origin - middle, up);
                corner = corner with { Stuff = corner.Stuff + (along < (from + to) / 2 ? .4f : -.4f) };
            }
            foreach (int hand in (int[])[-1, 1])
                if (_map[x + hand * dz, z - hand * dx].Cover != tile.Cover)
                    Block(Stuff.Cheek, Part(from - .01f, to, hand * .4f, hand * .53f), foot, top + .08f);
        }

        Rect Part(float from, float to, float left, float right)
        {
            Vector2 a = middle + up * from + side * left, b = middle + up * to + side * right;
            return Rect.Around((a + b) / 2, Vector2.Abs(b - a));
        }
    }

    void Top(Stuff stuff, Rect area, float height) => Face(stuff, [.. Corners(area).Select(at => (Place(at, height), Vector3.UnitY))]);

    void Block(Stuff stuff, Rect area, float bottom, float top)
    {
        Top(stuff, area, top);
        var corners = Corners(area);
        for (int i = 0; i < 4; i++)
        {
            var (a, b) = (corners[i], corners[(i + 1) % 4]);
            var outward = Vector3.Normalize(new(a.Y - b.Y, 0, b.X - a.X));
            Face(stuff, (Place(a, bottom), outward), (Place(b, bottom), outward), (Place(b, top), outward), (Place(a, top), outward));
        }
    }
}
