using System.Numerics;

namespace Engine;

/// <summary>The sides of a tile that can be walked over; a fence or the edge of a pier closes one.</summary>
[Flags]
public enum Sides : byte { None, North = 1, East = 2, South = 4, West = 8, All = 15 }

/// <summary>One tile as walkers know it.</summary>
/// <param name="Height">Of the ground at its middle; for stairs half-way up.</param>
/// <param name="Stairs">Steps or a ramp, which lead up and down to what lies beside them.</param>
public readonly record struct NavCell(bool Walkable, float Height = 0, Sides Open = Sides.All, bool Stairs = false);

/// <summary>
/// The ground as walkers know it: tiles of 1 x 1, row by row from the south. One steps over to a neighbour when both sides are open and
/// it is no more than <see cref="Step"/> higher or lower, or <see cref="Climb"/> over stairs. A tile can change at any time; that renews
/// what lies around it and nothing else.
/// </summary>
public sealed class NavGrid(Vector2 origin, int width, int depth)
{
    public const float Step = .3f, Climb = 1.2f;

    /// <summary>How far walkers keep from what they cannot enter.</summary>
    public const float Clearance = .3f;

    readonly NavCell[] _cells = new NavCell[width * depth];

    // A bit for each direction that leads on: N E S W, then NE SE SW NW, which want both ways round the corner to be free.
    readonly byte[] _ways = new byte[width * depth];

    public int Width => width;
    public int Depth => depth;

    /// <summary>Told of every tile that has changed, with its middle.</summary>
    public event Action<Vector2>? Changed;

    internal PathFinder Finder => field ??= new(this);
    internal byte[] Ways => _ways;
    public static readonly (int X, int Z)[] Directions = [(0, 1), (1, 0), (0, -1), (-1, 0), (1, 1), (1, -1), (-1, -1), (-1, 1)];

    public NavCell this[int x, int z]
    {
        get => Has(x, z) ? _cells[x + z * width] : default;
        set
        {
            if (!Has(x, z) || _cells[x + z * width] == value) return;
            _cells[x + z * width] = value;
            for (int j = z - 1; j <= z + 1; j++) for (int i = x - 1; i <= x + 1; i++) if (Has(i, j)) _ways[i + j * width] = FindWays(i, j);
            Changed?.Invoke(Middle(x, z));
        }
    }

    bool Has(int x, int z) => (uint)x < width && (uint)z < depth;

    byte FindWays(int x, int z)
    {
        int ways = 0;
        for (int d = 0; d < 4; d++) if (Joined(x, z, d)) ways |= 1 << d;
        for (int d = 0; d < 4; d++)
        {
            // NE is north then east, and east then north.
            int a = d is 0 or 3 ? 0 : 2, b = d < 2 ? 1 : 3;
            var (toA, toB) = (Directions[a], Directions[b]);
            if (Joined(x, z, a) && Joined(x, z, b) && Joined(x + toA.X, z + toA.Z, b) && Joined(x + toB.X, z + toB.Z, a)) ways |= 16 << d;
        }
        return (byte)ways;
    }

    bool Joined(int x, int z, int direction)
    {
        var (from, to) = (this[x, z], this[x + Directions[direction].X, z + Directions[direction].Z]);
        return from.Walkable && to.Walkable && MathF.Abs(from.Height - to.Height) <= (from.Stairs || to.Stairs ? Climb : Step)
            && ((int)from.Open >> direction & 1) != 0 && ((int)to.Open >> (direction + 2) % 4 & 1) != 0;
    }

    public Vector2 Middle(int x, int z) => origin + new Vector2(x + .5f, z + .5f);

    /// <summary>The tile under a place of the world (x, z).</summary>
    public (int X, int Z) CellAt(Vector2 place) => ((int)MathF.Floor(place.X - origin.X), (int)MathF.Floor(place.Y - origin.Y));

    public bool IsWalkable(Vector2 place) => CellAt(place) is var (x, z) && this[x, z].Walkable;

    /// <summary>The height of the ground at a place, sloping between tiles that are joined. Stairs rise on their own tile.</summary>
    public float HeightAt(Vector2 place)
    {
        var (x, z) = CellAt(place);
        if (!Has(x, z)) return 0;
        var off = place - Middle(x, z);
        var (own, stairs) = (this[x, z].Height, this[x, z].Stairs);
        int east = off.X < 0 ? 3 : 1, north = off.Y < 0 ? 2 : 0, ways = _ways[x + z * width];
        int corner = north == 0 ? east == 1 ? 4 : 7 : east == 1 ? 5 : 6;
        float besideX = Over(Beside(east), east), besideZ = Over(Beside(north), north);
        float across = (ways >> corner & 1) != 0 && Beside(corner).Stairs == stairs ? Beside(corner).Height : besideX + besideZ - own;
        var part = Vector2.Abs(off);
        return float.Lerp(float.Lerp(own, besideX, part.X), float.Lerp(besideZ, across, part.X), part.Y);

        NavCell Beside(int direction) => this[x + Directions[direction].X, z + Directions[direction].Z];
        float Over(NavCell other, int direction) =>
            (ways >> direction & 1) == 0 ? own : other.Stairs == stairs ? other.Height : stairs ? 2 * other.Height - own : own;
    }

    /// <summary>The nearest place to walk on within a distance, the place itself if it is one.</summary>
    public bool Nearest(Vector2 place, float reach, out Vector2 found)
    {
        found = place;
        if (IsWalkable(place)) return true;
        var (x, z) = CellAt(place);
        float best = reach;
        bool any = false;
        // Ring by ring; what lies further out than the best is no use.
        for (int ring = 1; ring - 1 <= best && ring < width + depth + reach; ring++)
            for (int j = -ring; j <= ring; j++)
                for (int i = -ring; i <= ring; i += Math.Abs(j) == ring ? 1 : 2 * ring)
                {
                    if (!this[x + i, z + j].Walkable) continue;
                    var middle = Middle(x + i, z + j);
                    var near = Vector2.Clamp(place, middle - new Vector2(.5f - Clearance), middle + new Vector2(.5f - Clearance));
                    if (Vector2.Distance(place, near) is var far && far > best) continue;
                    best = far;
                    found = near;
                    any = true;
                }
        return any;
    }

    /// <summary>Whether one can walk straight from one place to another and keep clear of everything on both sides.</summary>
    public bool IsClear(Vector2 from, Vector2 to)
    {
        if (from == to) return true;
        var side = Vector2.Normalize(new(from.Y - to.Y, to.X - from.X));
        return Runs(from + side * Room(from), to + side * Room(to)) && Runs(from - side * Room(from), to - side * Room(to));
    }

    // Somebody who stands close to a wall may leave it in any direction that does not lead into it.
    float Room(Vector2 place)
    {
        var (x, z) = CellAt(place);
        if (!Has(x, z)) return 0;
        int ways = _ways[x + z * width];
        var off = place - Middle(x, z);
        if (ways == 255 || off == default) return Clearance;
        float room = Clearance;
        if ((ways & 1) == 0) room = MathF.Min(room, .5f - off.Y);
        if ((ways & 2) == 0) room = MathF.Min(room, .5f - off.X);
        if ((ways & 4) == 0) room = MathF.Min(room, .5f + off.Y);
        if ((ways & 8) == 0) room = MathF.Min(room, .5f + off.X);
        for (int d = 4; d < 8; d++)
            if ((ways >> d & 1) == 0) room = MathF.Min(room, Vector2.Distance(off, new Vector2(Directions[d].X, Directions[d].Z) / 2) * .7f);
        return MathF.Max(room - .001f, 0);
    }

    // Follows a thin line from tile to tile.
    bool Runs(Vector2 from, Vector2 to)
    {
        var (x, z) = CellAt(from);
        var (endX, endZ) = CellAt(to);
        if (!this[x, z].Walkable) return false;
        int east = to.X > from.X ? 1 : 3, north = to.Y > from.Y ? 0 : 2, stepX = 2 - east, stepZ = 1 - north;
        Vector2 start = from - origin, way = Vector2.Abs(to - from), each = new(way.X > 0 ? 1 / way.X : float.MaxValue, way.Y > 0 ? 1 / way.Y : float.MaxValue);
        float nextX = (stepX > 0 ? x + 1 - start.X : start.X - x) * each.X, nextZ = (stepZ > 0 ? z + 1 - start.Y : start.Y - z) * each.Y;
        for (int left = Math.Abs(endX - x) + Math.Abs(endZ - z); left > 0; left--)
        {
            bool overX = x != endX && (z == endZ || nextX < nextZ);
            if ((_ways[x + z * width] >> (overX ? east : north) & 1) == 0) return false;
            if (overX) (x, nextX) = (x + stepX, nextX + each.X);
            else (z, nextZ) = (z + stepZ, nextZ + each.Y);
        }
        return true;
    }
}
