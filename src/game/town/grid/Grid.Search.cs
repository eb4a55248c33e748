using System.Numerics;
using Engine;

namespace TOWN;

// Finding a place: for a building, or by chance for somebody who is to appear in the town.
public partial class Grid
{
    const int BlindDraws = 1000;

    static readonly Vector2[] Around = [-Vector2.UnitX, Vector2.UnitY, Vector2.UnitX, -Vector2.UnitY];

    public IEnumerable<CELL> Cells => Enumerable.Range(0, cell_col * cell_row).Select(index => FindCell(index)!.Value);

    /// <summary>A free place to walk on, on open ground of these kinds; on the promenade when there is none.</summary>
    public Vector3 GetSamplePosition(KZMArea filter, int layer, int limit_y)
    {
        if (Draw(cell => (cell.type & filter) != 0 && IsOpen(cell.ground), layer, limit_y) is { } tile && Navigation.Nearest(tile, 50, out var found))
            return found;
        Navigation.Nearest(new(Dice.Range(63f, 67f), 0, Dice.Range(34f, 75f)), 15, out found);
        return found;
    }

    /// <summary>Free water, of the open sea or an open parcel; the map's corner when there is none.</summary>
    public Vector3 GetSampleWaterPosition(int layer, int limit_y) =>
        Draw(cell => cell.type.HasFlag(KZMArea.WATER) && (cell.ground == 0 || IsOpen(cell.ground)), layer, limit_y) ?? TransformPoint3;

    // Every stroll asks, so blind draws come first; only when they all miss is the whole map searched.
    Vector3? Draw(Func<CELL, bool> fits, int layer, int limit_y)
    {
        for (int i = 0; i < BlindDraws; i++)
            if (FindCell(Dice.Range(0, cell_col * cell_row)) is { } cell && IsFree(cell)) return Map.Middle(cell.x, cell.y);
        var free = Cells.Where(IsFree).ToList();
        if (free.Count == 0) return null;
        var drawn = free[Dice.Range(0, free.Count)];
        return Map.Middle(drawn.x, drawn.y);

        bool IsFree(CELL cell) => cell.y >= limit_y && fits(cell) && IsPassable(layer, cell.index);
    }

    /// <summary>Moves a building to the nearest place where it can stand; false when there is none.</summary>
    public bool MoveToVacantTilePos(int type, int layer, Building building)
    {
        Vector2? best = null;
        float nearest = float.MaxValue;
        for (int x = 0; x < cell_col; x++)
            for (int y = 0; y < cell_row; y++)
            {
                float distance = Vector2.DistanceSquared(new(x, y), building.tilePos);
                if (distance < nearest && IsVacant(type, layer, 0, 0, new(x, y), building.TileSize))
                {
                    best = new(x, y);
                    nearest = distance;
                }
            }
        return Put(building, best);
    }

    /// <summary>Moves the next copy of a row on: by the last step, else away from its only neighbour, else to any free side.</summary>
    public bool MoveToSameTypeContinueTilePos(int type, int layer, Building building, Vector2 offset)
    {
        var (at, size) = (building.tilePos, building.TileSize);
        var steps = Around.Select(side => side * size).ToList();
        var behind = steps.FindAll(step => GetBuilding(layer, at + step) is { } other && other.ID == building.ID && other.tilePos == at + step);
        if (behind is [var only]) steps.Insert(0, -only);
        if (steps.Contains(offset)) steps.Insert(0, offset);
        return Put(building, steps.Select(step => (Vector2?)(at + step)).FirstOrDefault(tile => IsVacant(type, layer, 0, 0, tile!.Value, size)));
    }

    bool Put(Building building, Vector2? tile)
    {
        if (tile == null) return false;
        building.tilePos = tile.Value;
        Move(building.Object, building.tilePos, building.TileSize, building.y);
        return true;
    }
}
