using System.Numerics;
using static TOWN.Building;

namespace TOWN;

/// <summary>Places pieces on the sides of tiles. A piece faces south on a side that runs along x, else west.</summary>
public class BuildingTransformGridEdge : BuildingTransformPlaced
{
    public override int GetCol() => edges.col;
    public override int GetRow() => edges.row;
    public override int GetIndex(float x, float y) => edges.GetIndex(x, y);
    public override Vector2 GetTilePos(int index) => edges.GetCellXY(index);
    public override Building? Get(int layer, int index) => edges.GetBuilding(index);

    protected override void Occupy(Building building) => edges.OccupySet(building);

    static IEnumerable<Vector2> Sides(Vector2 first, Vector2 size) => Enumerable.Range(0, (int)size.X).Select(i => first + i * edges.Along(first));
    static Vector2[] TilesBeside(Vector2 side) => [side, side - (edges.IsColumnOn(side) ? Vector2.UnitY : Vector2.UnitX)];
    static IEnumerable<Grid.CELL> CellsBeside(Vector2 side) => TilesBeside(side).Select(tile => grid.FindCell(tile)).OfType<Grid.CELL>();

    public override BuildingTransform CheckLandable(Building building)
    {
        building.Landable = building.Landed || CheckLandable(building.TileArea, building.tilePos, building.tileSize);
        return this;
    }

    public bool CheckLandable(int type, Vector2 pos, Vector2 size) => Sides(pos, size).All(side => IsVacant(type, 0, 0, 0, side));

    public override bool IsVacant(int type, int layer, int category, int sub_category, Vector2 tilePos)
    {
        if (edges.GetIndex(tilePos) < 0 || !edges.IsVacant(tilePos)) return false;
        if (!grid.check_open_ground) return true;
        var cells = CellsBeside(tilePos).ToList();
        if (!cells.Exists(cell => grid.IsOpen(cell.ground)) || !cells.Exists(cell => ((int)cell.type & type) != 0)) return false;
        var tiles = TilesBeside(tilePos);
        var crossed = grid.GetBuilding(0, tiles[0]);
        return crossed == null || crossed != grid.GetBuilding(0, tiles[1]) || CheckTile(crossed.data);
    }

    public float GetHeight(Vector2 pos, Vector2 size, float @default) =>
        Sides(pos, size).SelectMany(CellsBeside).Max(cell => (float?)cell.height) ?? @default;

    public override BuildingTransform Move(Building building)
    {
        var middle = building.tilePos + edges.GetBorder(building.tilePos, building.tileSize);
        float height = GetHeight(building.tilePos, building.tileSize, building.Object.WorldPosition.Y);
        building.Object.WorldPosition = new Vector3(middle.X, height, middle.Y) + grid.TransformPoint3;
        return this;
    }

    public override BuildingTransform MoveTile(Building building, float x, float y, bool animate)
    {
        if (!building.Transfer) return this;
        building.tilePos = new(x, y);
        building.direction = edges.IsColumnOn(building) ? DIRECTION.SOUTH : DIRECTION.WEST;
        return Move(building).UpdateDirection(building, animate);
    }

    public override BuildingTransform Move(Building building, Vector3 vTarget, bool animate) =>
        CentreOn(building, edges.SanpEdge(grid.InverseTransformPoint(vTarget)), animate);

    BuildingTransform CentreOn(Building building, Vector2 side, bool animate)
    {
        var first = side - MathF.Floor(building.tileSize.X / 2) * edges.Along(side);
        return MoveTile(building, first.X, first.Y, animate);
    }

    public override BuildingTransform Back(Building building) =>
        building.tilePosOld == Nowhere ? this : MoveTile(building, building.tilePosOld.X, building.tilePosOld.Y, false);

    public override BuildingTransform NextDirection(Building building)
    {
        var at = grid.InverseTransformPoint(building.Object.WorldPosition);
        return CentreOn(building, edges.IsColumnOn(building) ? edges.SanpRowEdge(at) : edges.SanpColumnEdge(at), false);
    }

    public override bool MoveToSameTypeContinueTilePos(Building building, Vector2 offset)
    {
        var along = edges.Along(building.tilePos);
        Vector2[] steps = offset.LengthSquared() <= 2 ? [offset, -along, along] : [-along, along];
        foreach (var side in steps.Select(step => building.tilePos + step))
        {
            if (!IsVacant(building.TileArea, 0, 0, 0, side)) continue;
            MoveTile(building, side.X, side.Y, false);
            return true;
        }
        return false;
    }
}
