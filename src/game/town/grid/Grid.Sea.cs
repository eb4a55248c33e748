using Engine;

namespace TOWN;

// The water, as boats and swimmers know it.
public partial class Grid
{
    /// <summary>A building on the beach takes so many tiles from its northern end; the rest is open water.</summary>
    const int JettyLength = 7;

    NavGrid? sea;

    /// <summary>Made when the first boat sets out.</summary>
    public NavGrid Sea => sea ??= MakeSea();

    NavGrid MakeSea()
    {
        var water = new NavGrid(Map.Origin, cell_col, cell_row);
        foreach (var (x, y) in new Footprint(default, new(cell_col, cell_row))) water[x, y] = SeaCell(x, y);
        return Navigation.Watch(water);
    }

    NavCell SeaCell(int x, int y)
    {
        bool builtOn = GetBuilding(0, GetIndex(x, y)) is { } building
            && y >= building.tilePos.Y + building.TileSize.Y - JettyLength;
        return new(Walkable: Map[x, y] is { Water: true, Cover: Cover.None } && !builtOn);
    }
}
