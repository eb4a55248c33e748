using ECS;
using Engine;

namespace TOWN;

/// <summary>Squares that a model carries under itself: green where its building may stand, red where not.</summary>
public class BuildingGrid : Component
{
    static readonly Color[] grid_color = [new(.4f, 1, .4f, .5f), new(1, 0, 0, .5f)];

    public FlatMesh pivot = null!;

    public void Init(BuildingBase building)
    {
        if (building is Building placed) UpdatePosition(placed);
    }

    public void UpdatePosition(Building building) => UpdateState(building.TileArea, building);

    public void UpdateState(int area, Building building)
    {
        var middle = building.tilePos + building.TileSize / 2;
        pivot.Clear();
        foreach (var (x, y) in new Footprint(building.tilePos, building.TileSize))
        {
            bool vacant = SceneTown.Instance.grid.IsVacant(area, building.TileLayer, 0, 0, new(x, y));
            pivot.Tile(new(x - middle.X, 0, y - middle.Y), grid_color[vacant ? 0 : 1]);
        }
    }

    public void Show(bool show) => pivot.Object.Active = show;
}

/// <summary>Shows a reward bubble while a building's entity is in a group. Its owner subscribes it to that group.</summary>
public class BuildingReward : Component, IEntityAddedEventListener, IEntityRemovedEventListener
{
    public BuildingWork work = null!;
    public SceneObject? ui;

    public virtual void OnEntityAdded(object sender, Entity entity)
    {
        if (entity == work.building.entity) SceneTownWidget.Instance.Add("building_reward", Object, ui != null ? ui : work.mark, _ => OnSelect());
    }

    public virtual void OnEntityRemoved(object sender, Entity entity)
    {
        if (entity == work.building.entity) BuildingBase.RemoveWidgets(Object);
    }

    public void OnSelect()
    {
        if (work.HasCompletedWork()) work.CompletedWork();
    }
}
