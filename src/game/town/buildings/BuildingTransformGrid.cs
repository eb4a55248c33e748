using System.Numerics;
using Engine;
using static TOWN.Building;

namespace TOWN;

/// <summary>Places buildings on tiles.</summary>
public class BuildingTransformGrid : BuildingTransformPlaced
{
    /// <summary>On the first map, what reaches from the beach into the sea begins in this row.</summary>
    const int BeachRow = 21;
    const float Lifted = .4f, LiftSeconds = .7f;

    public override int GetCol() => grid.cell_col;
    public override int GetRow() => grid.cell_row;
    public override int GetIndex(float x, float y) => grid.GetIndex((int)x, (int)y);
    public override int GetLand(float x, float y) => grid.FindCell((int)x, (int)y)?.ground ?? -1;
    public override Vector2 GetTilePos(int index) => grid.GetCellXY(index);
    public override Building? Get(int layer, int index) => grid.GetBuilding(layer, index);

    public override bool IsVacant(int type, int layer, int category, int sub_category, Vector2 tilePos) =>
        grid.IsVacant(type, layer, category, sub_category, tilePos);

    public override bool MoveToVacantTilePos(Building building) => grid.MoveToVacantTilePos(building.TileArea, building.TileLayer, building);

    public override bool MoveToSameTypeContinueTilePos(Building building, Vector2 offset) =>
        grid.MoveToSameTypeContinueTilePos(building.TileArea, building.TileLayer, building, offset);

    protected override void Occupy(Building building) => grid.OccupySet(building.TileLayer, building);
    protected override bool Turns(Building building) => building.data!.direction != 0;

    public override BuildingTransform CheckLandable(Building building)
    {
        building.Landable = grid.IsVacant(building) && (!grid.check_open_ground || CheckTile(building.data) || CheckInnerEdgeLandable(building));
        return this;
    }

    /// <summary>No fence runs through the footprint; one may stand on its outline.</summary>
    public bool CheckInnerEdgeLandable(Building building)
    {
        var last = building.tilePos + building.TileSize - Vector2.One;
        foreach (var (x, y) in new Footprint(building.tilePos, building.TileSize))
            if (x < last.X && !edges.IsVacant(x + 1, y + .5f) || y < last.Y && !edges.IsVacant(x + .5f, y + 1)) return false;
        return true;
    }

    public override BuildingTransform Move(Building building)
    {
        grid.Move(building.Object, building.tilePos, building.TileSize, building.y);
        return this;
    }

    public override BuildingTransform MoveTile(Building building, float x, float y, bool animate)
    {
        if (!building.Transfer) return this;
        building.tilePos = new(x, y);
        Move(building).UpjustYByState(building, false);
        return Changed(building);
    }

    public override BuildingTransform Move(Building building, Vector3 vTarget, bool animate)
    {
        var tile = TileAround(building, vTarget);
        return MoveTile(building, tile.X, tile.Y, animate);
    }

    static Vector2 TileAround(Building building, Vector3 middle)
    {
        var tile = grid.GetTilePos(middle, building.TileSize);
        bool onBeach = SceneTown.map_id == 0 && building.data!.category == 2 && ((KZMArea)building.TileArea).HasFlag(KZMArea.BEACH);
        return onBeach ? tile with { Y = BeachRow } : tile;
    }

    public override BuildingTransform Back(Building building)
    {
        if (building.tilePosOld == Nowhere) return this;
        building.tilePos = building.tilePosOld;
        building.direction = building.direction_old;
        return Move(building).UpdateDirection(building, true);
    }

    public override BuildingTransform NextDirection(Building building)
    {
        int allowed = building.data!.direction, next = ((int)building.direction + 1) % 4;
        while ((allowed & 15) != 0 && (allowed >> next & 1) == 0) next = (next + 1) % 4;
        return SetDirection(building, (DIRECTION)next);
    }

    public override BuildingTransform SetDirection(Building building, DIRECTION direction)
    {
        if (!building.Transfer) return this;
        building.direction = direction;
        building.tilePos = TileAround(building, building.Object.WorldPosition);
        return this;
    }

    public override BuildingTransform UpjustYByState(Building building, bool animate)
    {
        if (!HasFlatMode(building)) return this;
        var (model, place) = (building.goCenter!, Vector3.UnitY * (building.Landed ? 0 : Lifted));
        model.CompleteTweens();
        if (!animate) model.Position = place;
        else if (building.Landed) model.MoveLocalTo(place, LiftSeconds / 2).Eased(Ease.OutBounce);
        else model.MoveLocalTo(place, LiftSeconds).Eased(Ease.OutExpo);
        return this;
    }
}
