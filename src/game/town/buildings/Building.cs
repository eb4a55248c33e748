using System.Numerics;

namespace TOWN;

/// <summary>A building that stands on the town's grid.</summary>
public class Building : BuildingBase
{
    public Vector2 tilePos;
}
