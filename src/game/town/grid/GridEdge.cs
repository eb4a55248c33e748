using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The sides of the tiles, on which fences stand. A side is named by its middle in tile units: 3.5,2 runs along x (a "column" side),
/// 3,2.5 along z (a "row" side).
/// </summary>
public class GridEdge : Component
{
    public Grid grid = null!;

    readonly Dictionary<int, Building> buildings = [];

    public int col => grid.cell_col + 1;
    public int row => grid.cell_row * 2 + 1;

    public bool IsColumnOn(Building building) => IsColumnOn(building.tilePos);
    public bool IsColumnOn(Vector2 position) => EdgeRow(position.Y) % 2 == 0;
    static int EdgeRow(float y) => y <= 0 ? 0 : (int)(2 * y);

    public bool CheckBound(float x, float y) => grid.CheckEdgeBound((int)x, (int)y);

    /// <summary>-1 outside the map.</summary>
    public int GetIndex(float x, float y) => CheckBound(x, y) ? (int)MathF.Round(IsColumnOn(new Vector2(x, y)) ? x - .5f : x) + EdgeRow(y) * col : -1;
    public int GetIndex(Vector2 position) => GetIndex(position.X, position.Y);
    public Vector2 GetCellXY(int slot) => new(slot % col + (slot / col % 2 == 0 ? .5f : 0), slot / col / 2f);

    public Building? GetBuilding(int slot) => buildings.TryGetValue(slot, out var building) && building != null ? building : null;
    public Building? GetBuilding(float x, float y) => GetBuilding(GetIndex(x, y));
    public Building? GetBuilding(Vector2 position) => GetBuilding(GetIndex(position));

    public bool IsVacant(int slot) => GetBuilding(slot) == null;
    public bool IsVacant(float x, float y) => GetBuilding(x, y) == null;
    public bool IsVacant(Vector2 position) => GetBuilding(position) == null;

    /// <summary>Enters a piece on its sides while it is landed, else takes it off them.</summary>
    public void OccupySet(Building building)
    {
        for (int i = 0; i < (int)building.tileSize.X; i++)
        {
            int slot = GetIndex(building.tilePos + Along(building.tilePos) * i);
            if (slot >= 0 && building.Landed) buildings[slot] = building;
            else if (GetBuilding(slot) == building) buildings.Remove(slot);
        }
    }

    /// <summary>The step from a side to the next one of its line.</summary>
    public Vector2 Along(Vector2 side) => IsColumnOn(side) ? Vector2.UnitX : Vector2.UnitY;

    /// <summary>From the first side of a piece to its middle.</summary>
    public Vector2 GetBorder(Vector2 tilePos, Vector2 tileSize) => Along(tilePos) * (tileSize.X - 1) / 2;

    /// <summary>The nearest side of the tile under a point (x and z in tile units); a row side wins a tie.</summary>
    public Vector2 SanpEdge(Vector3 position)
    {
        var (across, along, point) = (SanpRowEdge(position), SanpColumnEdge(position), new Vector2(position.X, position.Z));
        return SqDistanceTo(across, Vector2.UnitY) <= SqDistanceTo(along, Vector2.UnitX) + 1e-5f ? across : along;

        // Without the corners, which belong to two sides.
        float SqDistanceTo(Vector2 side, Vector2 way) => SqDistancePtSegment(side - way / 4, side + way / 4, point);
    }

    /// <summary>The square of the distance from a point to the nearest one between a and b.</summary>
    public static float SqDistancePtSegment(Vector2 a, Vector2 b, Vector2 p)
    {
        float length = Vector2.DistanceSquared(a, b);
        float part = length > 0 ? Math.Clamp(Vector2.Dot(p - a, b - a) / length, 0, 1) : 0;
        return Vector2.DistanceSquared(p, Vector2.Lerp(a, b, part));
    }

    public Vector2 SanpColumnEdge(Vector3 position) => new(MathF.Floor(position.X) + .5f, MathF.Floor(position.Z + .5f));
    public Vector2 SanpRowEdge(Vector3 position) => new(MathF.Ceiling(position.X - .5f), MathF.Floor(position.Z) + .5f);
}
