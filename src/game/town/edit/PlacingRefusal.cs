namespace TOWN;

/// <summary>Tells the player that a building cannot stand where he holds it, and why, if it is one of these reasons. The most telling comes first.</summary>
static class PlacingRefusal
{
    const KZMArea Shore = KZMArea.WATER | KZMArea.BEACH | KZMArea.BEACH2;

    static readonly (string Text, Func<Building, Grid.CELL, bool> Holds)[] Reasons =
    [
        ("edit.refused.shore", (building, cell) => (Kinds(building) & ~Shore) == 0 && !Suits(building, cell)),
        ("edit.refused.beach", (building, cell) => Kinds(building) == KZMArea.SAND && !Suits(building, cell)),
        ("edit.refused.sand", (building, cell) => cell.type == KZMArea.SAND && !Suits(building, cell)),
        ("edit.refused.closed", (building, cell) => Suits(building, cell) && !Town.grid.IsOpen(cell.ground)),
        ("edit.refused.taken", (building, cell) => Town.grid.GetBuilding(building.TileLayer, cell.index) is { } other && other != building),
        ("edit.refused.ground", (building, cell) => !Suits(building, cell) || !Town.grid.IsBuild(cell)),
    ];

    static SceneTown Town => SceneTown.Instance;

    public static string Of(Building building)
    {
        string refusal = Localization.Get("803 It cannot be placed here.");
        if (building.data is not { grid_mode: true }) return refusal;
        List<Grid.CELL> cells = [];
        foreach (var (x, y) in new Footprint(building.tilePos, building.TileSize))
            if (Town.grid.FindCell(x, y) is { } cell) cells.Add(cell);
        string? reason = Array.Find(Reasons, one => cells.Exists(cell => one.Holds(building, cell))).Text;
        return reason == null ? refusal : $"{refusal} {Localization.Get(reason)}";
    }

    static KZMArea Kinds(Building building) => (KZMArea)building.TileArea;
    /// <summary>Ground of its kind, and of a parcel: the open sea can never be had.</summary>
    static bool Suits(Building building, Grid.CELL cell) => (cell.type & Kinds(building)) != 0 && Town.FindGround(cell.ground) != null;
}
