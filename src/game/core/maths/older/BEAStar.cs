using System.Numerics;
using Engine;

namespace BE;

/// <summary>A tile of the search: type 0 is free, any other blocks it.</summary>
public class AStarTile(int x, int y)
{
    public readonly int x = x, y = y;
    public int type;

    public AStarTile? parent;
    /// <summary>-1 not reached, 1 waiting, 0 done.</summary>
    public int open = -1;
    /// <summary>The cost from the start, the guess to the end, and both together.</summary>
    public int g, h, f;

    public void SetType(int type) => this.type = type;

    public void Reset(bool SetBlank)
    {
        parent = null;
        open = -1;
        g = 0;
        h = 0;
        f = 0;
        if (SetBlank) type = 0;
    }
}

/// <summary>
/// Finds ways over a grid of square tiles that lies around the origin, rows along z. Steps may be diagonal, past blocked corners too. The
/// guess counts no diagonals, so a way is short but not always the shortest.
/// </summary>
public class BEAStar : Component
{
    static readonly (int X, int Y, int Cost)[] Steps = [(-1, -1, 14), (0, -1, 10), (1, -1, 14), (1, 0, 10), (1, 1, 14), (0, 1, 10), (-1, 1, 14), (-1, 0, 10)];

    public int width, height;
    public float tilesize = 1;
    [Runtime] public AStarTile[,] tiles = new AStarTile[0, 0];

    /// <summary>The way found last, both ends included; empty when there was none.</summary>
    [Runtime] public List<Vector3> Path = [];

    public void Init(int w, int h, float tilesize)
    {
        width = w;
        height = h;
        this.tilesize = tilesize;
        tiles = new AStarTile[w, h];
        for (int y = 0; y < h; y++) for (int x = 0; x < w; x++) tiles[x, y] = new(x, y);
    }

    // Row by row: of equal tiles, searches take the first.
    IEnumerable<AStarTile> Rows()
    {
        for (int y = 0; y < height; y++) for (int x = 0; x < width; x++) yield return tiles[x, y];
    }

    public AStarTile? GetTile(int type) => Rows().FirstOrDefault(tile => tile.type == type);

    /// <summary>The tile whose centre lies at or before a place of the world, the nearest of the grid for one outside.</summary>
    public AStarTile GetTile(Vector3 position) => tiles[At(position.X, width), At(position.Z, height)];
    int At(float place, int count) => Math.Clamp((int)((place + tilesize * (count - 1) * .5f) / tilesize), 0, count - 1);

    public Vector3 GetTilePos(int x, int z) => new(tilesize * (x - (width - 1) * .5f), 0, tilesize * (z - (height - 1) * .5f));
    public void SetTileMode(int x, int y, int type) => tiles[x, y].SetType(type);

    public void Reset(bool SetBlank)
    {
        foreach (var tile in tiles) tile.Reset(SetBlank);
    }

    /// <summary>A random free tile outside one column and one row.</summary>
    public AStarTile? FindEmpty(int ExceptX, int ExceptY) =>
        Rows().Where(tile => tile.type == 0 && tile.x != ExceptX && tile.y != ExceptY).ToArray().GetRandom();

    public static int ManhattanDistance(AStarTile a, AStarTile b) => (Math.Abs(b.x - a.x) + Math.Abs(b.y - a.y)) * 10;
    public static int ChebyshevDistance(AStarTile a, AStarTile b) => Math.Max(Math.Abs(b.x - a.x), Math.Abs(b.y - a.y)) * 10;

    /// <summary>Looks for a way that enters none of the excepted tiles. The end may be blocked; it must not be the start.</summary>
    public bool PathFind(AStarTile start, AStarTile end, List<AStarTile>? except = null)
    {
        Reset(false);
        Path.Clear();
        start.open = 0;
        for (var at = start; at != null; at = Rows().Where(tile => tile.open == 1).MinBy(tile => tile.f))
        {
            at.open = 0;
            if (at == end && at != start)
            {
                for (var back = at; back != null; back = back.parent) Path.Insert(0, GetTilePos(back.x, back.y));
                return true;
            }
            foreach (var (x, y, cost) in Steps) Reach(at, at.x + x, at.y + y, cost);
        }
        return false;

        void Reach(AStarTile from, int x, int y, int cost)
        {
            if (x < 0 || y < 0 || x >= width || y >= height) return;
            var tile = tiles[x, y];
            if (tile != end && (tile.open == 0 || tile.type != 0) || except?.Contains(tile) == true) return;
            if (tile.open >= 0 && from.g + cost >= tile.g) return;
            if (tile.open < 0) (tile.open, tile.h) = (1, ManhattanDistance(tile, end));
            tile.g = from.g + cost;
            tile.parent = from;
            tile.f = tile.g + tile.h;
        }
    }
}
