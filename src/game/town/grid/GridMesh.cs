using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>Something drawn on open ground, in long level strips: a piece for every tile would cost more than the whole town.</summary>
public abstract class GroundOverlay : Component
{
    const float Lift = .02f;

    public Grid grid = null!;
    public FlatMesh mesh = null!;

    protected abstract void Lay();

    /// <summary>
    /// Lays it two pictures later: the one in which a building is picked up has enough to do, and so has the next, which draws what it stood on.
    /// </summary>
    protected void LaySoon()
    {
        StopRoutines();
        StartRoutine(Laying());
    }

    IEnumerator Laying()
    {
        int drawn = Screen.Pictures;
        do yield return null;
        while (Screen.Visible && Screen.Pictures < drawn + 2);
        mesh.Clear();
        Lay();
    }

    /// <summary>Null for a tile on which nothing of these kinds can be built.</summary>
    protected float? HeightOf(int x, int y, KZMArea kinds) =>
        grid.FindCell(x, y) is { } cell && (cell.type & kinds) != 0 && grid.IsBuild(cell) && grid.IsOpen(cell.ground) ? cell.height + Lift : null;

    protected static IEnumerable<(int From, int To, float Height)> Strips(int length, Func<int, float?> heightAt)
    {
        for (int from = 0, to = 1; from < length; from = to++)
        {
            if (heightAt(from) is not { } height) continue;
            while (heightAt(to) == height) to++;
            yield return (from, to, height);
        }
    }
}

/// <summary>Lights up the ground that a building may stand on.</summary>
public class GridMesh : GroundOverlay
{
    KZMArea kinds;

    public void Open(KZMArea type)
    {
        kinds = type;
        LaySoon();
    }

    public void Close()
    {
        StopRoutines();
        mesh.Clear();
    }

    protected override void Lay()
    {
        for (int y = 0; y < grid.cell_row; y++)
            foreach (var (from, to, height) in Strips(grid.cell_col, x => HeightOf(x, y, kinds)))
            {
                var corner = grid.TransformPoint2 + new Vector2(from, y);
                mesh.Plate(new(corner.X, corner.Y, corner.X + to - from, corner.Y + 1), height, Color.White);
            }
    }
}

/// <summary>The lines between the tiles of all open ground, for as long as its object is active.</summary>
public class GridLines : GroundOverlay
{
    const float Width = .035f;
    const KZMArea Any = ~KZMArea.NONE;

    protected override void OnEnable() => LaySoon();

    protected override void Lay()
    {
        // Every tile is asked for by its four sides. The row and the column before the first are empty.
        var heights = new float?[grid.cell_col + 2, grid.cell_row + 2];
        for (int x = 0; x < grid.cell_col; x++)
            for (int y = 0; y < grid.cell_row; y++) heights[x + 1, y + 1] = HeightOf(x, y, Any);
        for (int y = 0; y <= grid.cell_row; y++)
            foreach (var (from, to, height) in Strips(grid.cell_col, x => heights[x + 1, y + 1] ?? heights[x + 1, y]))
                Line(new(from, height, y), new(to, height, y));
        for (int x = 0; x <= grid.cell_col; x++)
            foreach (var (from, to, height) in Strips(grid.cell_row, y => heights[x + 1, y + 1] ?? heights[x, y + 1]))
                Line(new(x, height, from), new(x, height, to));
    }

    void Line(Vector3 from, Vector3 to) => mesh.Line(grid.TransformPoint3 + from, grid.TransformPoint3 + to, Width, Color.White);
}
