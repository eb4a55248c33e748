using System.Numerics;
using Engine;
using static TOWN.Building;

namespace TOWN;

/// <summary>How a building is moved, turned, lifted and put down. This one leaves it as it is. Calls can be chained.</summary>
public class BuildingTransform
{
    /// <summary>Notes whether it could be put down where it is.</summary>
    public virtual BuildingTransform CheckLandable(Building building) => this;
    /// <summary>Puts it down or lifts it. From a bad place it goes back to where it was lifted; a new one stays in the hand.</summary>
    public virtual BuildingTransform Land(Building building, bool landed, bool animate) => this;
    public virtual BuildingTransform MoveTile(Building building, float x, float y, bool animate) => this;
    /// <summary>To the place whose middle is nearest to a point of the world.</summary>
    public virtual BuildingTransform Move(Building building, Vector3 vTarget, bool animate) => this;
    /// <summary>Brings the object to its tile position.</summary>
    public virtual BuildingTransform Move(Building building) => this;
    public virtual BuildingTransform Back(Building building) => this;
    public virtual BuildingTransform NextDirection(Building building) => this;
    /// <summary>Turns the footprint; <see cref="MoveTile"/> and <see cref="UpdateDirection"/> let the object follow.</summary>
    public virtual BuildingTransform SetDirection(Building building, DIRECTION direction) => this;
    public virtual BuildingTransform UpdateDirection(Building building, bool tween) => this;
    public virtual BuildingTransform UpjustYByState(Building building, bool animate) => this;
    public virtual int GetCol() => 0;
    public virtual int GetRow() => 0;
    public virtual int GetIndex(Building building) => GetIndex(building.tilePos.X, building.tilePos.Y);
    public virtual int GetIndex(float x, float y) => -1;
    public virtual int GetLand(Building building) => GetLand(building.tilePos.X, building.tilePos.Y);
    /// <summary>The parcel, or -1.</summary>
    public virtual int GetLand(float x, float y) => -1;
    public virtual Vector2 GetTilePos(int index) => default;
    public virtual Building? Get(int layer, int index) => null;
    public virtual bool IsVacant(int type, int layer, int category, int sub_category, Vector2 tilePos) => false;
    public virtual bool MoveToVacantTilePos(Building building) => false;
    public virtual bool MoveToSameTypeContinueTilePos(Building building, Vector2 offset) => false;

    /// <summary>Whether it is a piece of floor.</summary>
    public bool CheckTile(BuildingData? data) => data != null && CheckTile(data.category, data.sub_category);
    public bool CheckTile(int category, int sub_category) => (category, sub_category) == (4, 3);
}

/// <summary>What standing on tiles and standing on their sides have in common.</summary>
public abstract class BuildingTransformPlaced : BuildingTransform
{
    const float TurnSeconds = .15f;

    protected static Grid grid => SceneTown.Instance.grid;
    protected static GridEdge edges => SceneTown.Instance.grid_edge;

    protected abstract void Occupy(Building building);
    protected virtual bool Turns(Building building) => true;

    public override BuildingTransform Land(Building building, bool landed, bool animate)
    {
        if (building.Landed == landed) return this;
        if (landed && !building.Landable)
        {
            if (!building.OnceLanded || building.tilePosOld == Nowhere) return this;
            // Where it stood it may stand again, even if nothing new could be built there.
            building.tilePos = building.tilePosOld;
            building.direction = building.direction_old;
            Move(building).UpdateDirection(building, false);
        }
        building.Landed = landed;
        Occupy(building);
        if (!landed)
        {
            building.tilePosOld = building.tilePos;
            building.direction_old = building.direction;
        }
        else if (!building.OnceLanded)
        {
            building.OnceLanded = true;
            building.xyzOld = building.xyz;
        }
        if (HasFlatMode(building)) building.ReplaceLayer();
        return Changed(building).UpjustYByState(building, animate);
    }

    public override BuildingTransform UpdateDirection(Building building, bool tween)
    {
        if (building.goCenter != null && Turns(building))
        {
            var angles = Vector3.UnitY * 90 * (int)building.direction;
            if (tween) building.goCenter.RotateLocalTo(angles, TurnSeconds).Eased(Ease.OutExpo);
            else
            {
                building.goCenter.CompleteTweens();
                building.goCenter.Angles = angles;
            }
        }
        return Changed(building);
    }

    protected BuildingTransform Changed(Building building)
    {
        CheckLandable(building);
        if (building.goWork != null) building.goWork.OnTransformChanged();
        return this;
    }

    protected static bool HasFlatMode(Building building) => building.goWork != null && building.goWork.HasFlatMode();
}

public static class BuildingTransformHelper
{
    static readonly BuildingTransform null_transform = new();
    static readonly BuildingTransformGrid grid_transform = new();
    static readonly BuildingTransformGridEdge grid_edge_transform = new();

    public static BuildingTransform FindTransform(BuildingData data) => data.grid_mode ? grid_transform : grid_edge_transform;
    public static BuildingTransform FindTransform(Building? building) =>
        building != null && building.data is { } data ? FindTransform(data) : null_transform;
}
