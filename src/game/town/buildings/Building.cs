using System.Numerics;

namespace TOWN;

/// <summary>A building that stands on the town's grid.</summary>
public class Building : BuildingBase
{
    public enum DIRECTION { NORTH, EAST, SOUTH, WEST }

    public Vector2 tilePos, tileSize = Vector2.One;
    public DIRECTION direction = DIRECTION.SOUTH;

    public Vector2 TileSize => direction is DIRECTION.EAST or DIRECTION.WEST ? new(tileSize.Y, tileSize.X) : tileSize;
    public int TileLayer => data == null ? 0 : BuildingHelper.GetLayer(data.category, data.sub_category);
    public int TileArea => data?.area ?? 0;
}
