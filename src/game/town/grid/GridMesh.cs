using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>Lights up the open ground that a building may stand on.</summary>
public class GridMesh : Component
{
    public Grid grid = null!;
    public FlatMesh mesh = null!;

    public void Open(KZMArea type)
    {
        Close();
        foreach (var cell in grid.Cells.Where(cell => (cell.type & type) != 0 && grid.IsBuild(cell) && grid.IsOpen(cell.ground)))
            mesh.Tile(grid.TransformPoint3 + new Vector3(cell.x, cell.height + .02f, cell.y), Color.White);
    }

    public void Close() => mesh.Clear();
}

/// <summary>The lines between the tiles of all open ground, for as long as its object is active.</summary>
public class GridLines : Component
{
    const float Width = .035f;

    public Grid grid = null!;
    public FlatMesh mesh = null!;

    protected override void OnEnable()
    {
        mesh.Clear();
        var open = grid.Cells.Where(cell => grid.IsBuild(cell) && grid.IsOpen(cell.ground)).ToDictionary(cell => (cell.x, cell.y));
        foreach (var ((x, y), cell) in open)
        {
            var corner = grid.TransformPoint3 + new Vector3(x, cell.height + .02f, y);
            Line(corner, Vector3.UnitX);
            Line(corner, Vector3.UnitZ);
            if (!open.ContainsKey((x, y + 1))) Line(corner + Vector3.UnitZ, Vector3.UnitX);
            if (!open.ContainsKey((x + 1, y))) Line(corner + Vector3.UnitX, Vector3.UnitZ);
        }
    }

    void Line(Vector3 from, Vector3 way) => mesh.Line(from, from + way, Width, Color.White);
}
