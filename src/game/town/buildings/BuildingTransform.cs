using System.Numerics;

namespace TOWN;

/// <summary>How a building is moved and put down. This one leaves it where it is.</summary>
public class BuildingTransform
{
    public virtual BuildingTransform Land(Building building, bool landed, bool animate) => this;
    public virtual BuildingTransform MoveTile(Building building, float x, float y, bool animate) => this;
    public virtual BuildingTransform Move(Building building, Vector3 vTarget, bool animate) => this;
    public virtual BuildingTransform Back(Building building) => this;
    public virtual bool IsVacant(int type, int layer, int category, int sub_category, Vector2 tilePos) => false;
}

public static class BuildingTransformHelper
{
    static readonly BuildingTransform null_transform = new();

    public static BuildingTransform FindTransform(Building? building) => null_transform;
}
