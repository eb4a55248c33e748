using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The squares under buildings in the hand: pale where one may stand, red where it may not.</summary>
public class SceneTownGrid : Component
{
    public static readonly Color[] grid_color = [new(1, 1, .4f, .5f), new(1, 0, 0, .5f)];
    // Pale yellow alone is lost on sand.
    static readonly Color[] Rims = [new(.2f, .66f, .14f), new(.72f, .1f, .12f)];

    public static SceneTownGrid Instance { get; private set; } = null!;

    public FlatMesh squares = null!;
    public GridMesh mesh = null!;
    public Vector3 offset = new(0, .2f, 0);

    readonly List<Building> items = [];

    protected override void Awake() => Instance = this;

    public void Register(Building building)
    {
        if (!items.Contains(building)) items.Add(building);
    }

    public void Unregister(Building building) => items.Remove(building);
    public void Unregister() => items.Clear();

    protected override void LateUpdate()
    {
        squares.Clear();
        items.RemoveAll(static building => building == null);
        foreach (var building in items)
        {
            var way = BuildingTransformHelper.FindTransform(building);
            var corner = building.Object.WorldPosition + offset - new Vector3(building.TileSize.X, 0, building.TileSize.Y) / 2;
            foreach (var (x, y) in new Footprint(default, building.TileSize))
            {
                bool free = building.Landed || way.IsVacant((int)building.TileArea, building.TileLayer, building.data?.category ?? 0,
                    building.data?.sub_category ?? 0, building.tilePos + new Vector2(x, y));
                var tile = new Rect(corner.X + x, corner.Z + y, corner.X + x + 1, corner.Z + y + 1).Grow(-.03f);
                squares.Plate(tile, corner.Y, grid_color[free ? 0 : 1]);
                squares.Border(tile, corner.Y, .07f, Rims[free ? 0 : 1]);
            }
        }
    }
}
