using System.Numerics;

namespace Engine;

public enum PathStatus
{
    /// <summary>Leads to the destination.</summary>
    Complete,
    /// <summary>Leads as near to it as one can walk.</summary>
    Partial,
    /// <summary>There is none: the walker or the destination is off the ground.</summary>
    Invalid,
}

/// <summary>Finds short ways over a grid that keep clear of corners. One search at a time; it allocates nothing once it has run a while.</summary>
public sealed class PathFinder(NavGrid grid)
{
    const int Straight = 5, Diagonal = 7;       // close enough to 1 : 1.41, and whole numbers sort themselves

    /// <summary>A destination this near to walkable ground counts as standing on it: a seat against a wall, a counter.</summary>
    const float Beside = 2;

    struct Tile
    {
        public int Search, Cost;
        public byte From;
        public bool Done;
    }

    readonly Tile[] _tiles = new Tile[grid.Width * grid.Depth];
    int _search;

    // Tiles to look at, in one pile for each estimate of the whole way. A step lengthens the estimate by 14 at most, so 16 piles go round.
    readonly int[] _piles = new int[16];
    (int Tile, int Below)[] _waiting = new (int, int)[1024];
    int _count;

    readonly List<Vector2> _points = new(grid.Width + grid.Depth);

    /// <summary>Fills the list with the corners of the way, both ends included.</summary>
    public PathStatus Find(Vector2 from, Vector2 to, List<Vector2> path)
    {
        path.Clear();
        if (!grid.IsWalkable(from)) return PathStatus.Invalid;
        var status = grid.Nearest(to, Beside, out var end) ? PathStatus.Complete : PathStatus.Partial;
        if (status == PathStatus.Partial && !grid.Nearest(to, float.PositiveInfinity, out end)) return PathStatus.Invalid;
        _points.Clear();
        _points.Add(from);
        if (!grid.IsClear(from, end))
        {
            var (x, z) = grid.CellAt(from);
            int start = x + z * grid.Width, last = Search(start, grid.CellAt(end));
            Trace(start, last);
            if (grid.CellAt(end) != (last % grid.Width, last / grid.Width))
                (status, end) = (PathStatus.Partial, grid.Middle(last % grid.Width, last / grid.Width));
        }
        _points.Add(end);
        Shorten();
        for (int pass = 0; pass < 4 && Tighten(); pass++) { }
        Round(path);
        return status;
    }

    /// <summary>Spreads from the start until it meets the goal; gives that tile, or the nearest to it that can be reached.</summary>
    int Search(int start, (int X, int Z) goal)
    {
        int width = grid.Width, nearest = start, left = int.MaxValue;
        _search++;
        _count = 0;
        Array.Fill(_piles, -1);
        int estimate = Left(start % width, start / width);
        _tiles[start] = new() { Search = _search };
        Pile(start, estimate);
        for (int empty = 0; empty < _piles.Length;)
        {
            int top = _piles[estimate & 15];
            if (top < 0)
            {
                estimate++;
                empty++;
                continue;
            }
            empty = 0;
            (int at, _piles[estimate & 15]) = _waiting[top];
            if (_tiles[at].Done) continue;
            _tiles[at].Done = true;
            int x = at % width, z = at / width, still = Left(x, z), cost = _tiles[at].Cost;
            if (still < left) (nearest, left) = (at, still);
            if (still == 0) return at;
            for (int ways = grid.Ways[at]; ways != 0; ways &= ways - 1)
            {
                int d = BitOperations.TrailingZeroCount(ways);
                var (dx, dz) = NavGrid.Directions[d];
                int next = at + dx + dz * width, far = cost + (d < 4 ? Straight : Diagonal);
                ref var tile = ref _tiles[next];
                if (tile.Search == _search && tile.Cost <= far) continue;
                tile = new() { Search = _search, Cost = far, From = (byte)d };
                Pile(next, far + Left(x + dx, z + dz));
            }
        }
        return nearest;

        int Left(int x, int z)
        {
            int dx = Math.Abs(x - goal.X), dz = Math.Abs(z - goal.Z);
            return Straight * Math.Max(dx, dz) + (Diagonal - Straight) * Math.Min(dx, dz);
        }
    }

    void Pile(int tile, int estimate)
    {
        if (_count == _waiting.Length) Array.Resize(ref _waiting, 2 * _count);
        _waiting[_count] = (tile, _piles[estimate & 15]);
        _piles[estimate & 15] = _count++;
    }

    void Trace(int start, int end)
    {
        for (int at = end; at != start;)
        {
            _points.Add(grid.Middle(at % grid.Width, at / grid.Width));
            var (x, z) = NavGrid.Directions[_tiles[at].From];
            at -= x + z * grid.Width;
        }
        _points.Reverse(1, _points.Count - 1);
    }

    /// <summary>Leaves out every point that can be passed by in a straight line.</summary>
    void Shorten()
    {
        int kept = 0;
        for (int i = 1; i < _points.Count - 1; i++)
            if (!grid.IsClear(_points[kept], _points[i + 1])) _points[++kept] = _points[i];
        _points[++kept] = _points[^1];
        _points.RemoveRange(kept + 1, _points.Count - kept - 1);
    }

    /// <summary>Pulls the way taut: each corner moves from tile to tile while that makes the way shorter, and goes when nothing is left to go round.</summary>
    bool Tighten()
    {
        bool changed = false;
        for (int i = 1; i < _points.Count - 1; i++)
        {
            var (before, after) = (_points[i - 1], _points[i + 1]);
            if (grid.IsClear(before, after))
            {
                _points.RemoveAt(i--);
                changed = true;
                continue;
            }
            for (bool moved = true; moved;)
            {
                moved = false;
                var at = _points[i];
                float length = Vector2.Distance(before, at) + Vector2.Distance(at, after) - .01f;
                foreach (var (x, z) in NavGrid.Directions)
                {
                    var next = at + new Vector2(x, z);
                    if (Vector2.Distance(before, next) + Vector2.Distance(next, after) >= length
                        || !grid.IsClear(before, next) || !grid.IsClear(next, after)) continue;
                    _points[i] = next;
                    changed = moved = true;
                    break;
                }
            }
        }
        return changed;
    }

    /// <summary>Walkers take a bend, not a corner.</summary>
    void Round(List<Vector2> path)
    {
        path.Add(_points[0]);
        for (int i = 1; i < _points.Count - 1; i++)
        {
            var at = _points[i];
            Vector2 back = _points[i - 1] - at, on = _points[i + 1] - at;
            back *= MathF.Min(.5f, .5f / back.Length());
            on *= MathF.Min(.5f, .5f / on.Length());
            for (int k = 0; k <= 3; k++)
            {
                float part = k / 3f;
                path.Add(at + back * ((1 - part) * (1 - part)) + on * (part * part));
            }
        }
        path.Add(_points[^1]);
    }
}
