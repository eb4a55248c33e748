using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>
/// The tiles of the map that is shown: what ground each is, and which building stands on it in each layer. Tile positions count from the
/// map's south-west corner and are cut to whole numbers; a footprint is named by its lowest tile.
/// </summary>
public partial class Grid : Component
{
    public const int LayerCount = 3;

    /// <summary>A tile is only vacant on a parcel that is open.</summary>
    [Runtime] public bool check_open_ground = true;

    public Map Map { get; private set; } = null!;
    public int cell_col => Map.Width;
    public int cell_row => Map.Depth;
    public float cell_size => 1;
    /// <summary>The corner of tile 0,0 in the world.</summary>
    public Vector3 TransformPoint3 => new(Map.Origin.X, 0, Map.Origin.Y);
    public Vector2 TransformPoint2 => Map.Origin;

    Building?[,] buildings = new Building?[LayerCount, 0];

    /// <param name="ground">The id of its parcel.</param>
    /// <param name="enable">It can be built on.</param>
    public readonly record struct CELL(KZMArea type, bool enable, int ground, int x, int y, int index, float height);

    protected override void Awake()
    {
        if (Ground.Current != null && Ground.Current.Map is { } map) Use(map);
    }

    /// <summary>Begins empty on a map, for buildings and for those who walk.</summary>
    public void Use(Map map)
    {
        Map = map;
        buildings = new Building?[LayerCount, cell_col * cell_row];
        Navigation.Grid = map.MakeNavGrid();
        sea = null;
    }

    public void Clear() => Use(Map);

    /// <summary>Lets the parcels that are not open grow over.</summary>
    public void ShowClosedLand()
    {
        if (Ground.Current == null) return;
        foreach (int parcel in Map.Parcels) Ground.Current.SetWild(parcel, !IsOpen(parcel));
    }

    /// <summary>Walkers keep off a closed parcel, except on its paths.</summary>
    public void SetClosed(int parcel, bool closed)
    {
        foreach (var (x, y) in Map.TilesOf(parcel))
            if (Map[x, y].Cover == Cover.None && IsPassable(0, GetIndex(x, y)))
                Navigation.Grid[x, y] = closed ? Map.NavCell(x, y) with { Walkable = false } : Map.NavCell(x, y);
    }

    public bool CheckBound(int x, int y) => Map.Has(x, y);
    public bool CheckBound(int index) => (uint)index < cell_col * cell_row;
    /// <summary>The far sides of the last tiles count, too.</summary>
    public bool CheckEdgeBound(int x, int y) => (uint)x <= cell_col && (uint)y <= cell_row;

    /// <summary>-1 outside the map.</summary>
    public int GetIndex(int x, int y) => CheckBound(x, y) ? x + y * cell_col : -1;
    public int GetIndex(Vector2 tilePos) => GetIndex((int)tilePos.X, (int)tilePos.Y);
    public Vector2 GetCellXY(int index) => new(index % cell_col, index / cell_col);

    public CELL? FindCell(Vector2 tilePos) => FindCell((int)tilePos.X, (int)tilePos.Y);
    public CELL? FindCell(int index) => FindCell(GetCellXY(index));

    public CELL? FindCell(int x, int y)
    {
        if (!CheckBound(x, y)) return null;
        var tile = Map[x, y];
        bool level = !tile.Stairs && tile.Cover is not (Cover.Jungle or Cover.Blocked);
        return new((KZMArea)tile.Kind, level, tile.Parcel, x, y, GetIndex(x, y), Map.Height(x, y));
    }

    public KZMArea GetArea(Vector2 tilePos) => FindCell(tilePos)?.type ?? KZMArea.NONE;
    public KZMArea GetAreaFromPosition(Vector3 world) => GetArea(TileAt(world));
    public bool IsBuild(CELL cell) => cell.enable && cell.type != KZMArea.NONE;
    public bool IsOpen(int parcel) => UserHelper.GetLand(User.current).IsOpen(parcel);
    public bool IsOpenAt(Vector3 world) => FindCell(TileAt(world)) is { } cell && IsOpen(cell.ground);

    public Vector3 InverseTransformPoint(Vector3 world) => world - TransformPoint3;
    Vector2 TileAt(Vector3 world) => new Vector2(world.X, world.Z) - TransformPoint2;

    /// <summary>The footprint whose middle is nearest to a point of the world.</summary>
    public Vector2 GetTilePos(Vector3 world, Vector2 tileSize) => Vector2.Round(TileAt(world) - GetBorder(tileSize));
    public Vector2 GetBorder(Vector2 tileSize) => tileSize / 2;

    /// <summary>The middle of a tile, at height 0.</summary>
    public Vector3 GetWorldPosition(int index) => FindCell(index) is { } cell ? Map.Middle(cell.x, cell.y) with { Y = 0 } : default;

    public float GetHeight(Vector2 tilePos) => FindCell(tilePos)?.height ?? 0;

    /// <summary>That of the highest tile.</summary>
    public float GetHeight(Vector2 tilePos, Vector2 tileSize, float default_height)
    {
        float? highest = null;
        foreach (var (x, y) in new Footprint(tilePos, tileSize))
            if (FindCell(x, y) is { } cell) highest = MathF.Max(cell.height, highest ?? cell.height);
        return highest ?? default_height;
    }

    public Vector3 GetObjectPosition(Vector2 tilePos, Vector2 tileSize, float default_height)
    {
        var middle = TransformPoint2 + Vector2.Truncate(tilePos) + GetBorder(tileSize);
        return new(middle.X, GetHeight(tilePos, tileSize, default_height) + .01f, middle.Y);
    }

    public void Move(SceneObject? target, Vector2 tilePos, Vector2 tileSize, float default_height)
    {
        if (target == null) return;
        target.WorldPosition = GetObjectPosition(tilePos, tileSize, default_height);
        target.WorldRotation = Object.WorldRotation;
    }

    public Building? GetBuilding(int layer, Vector2 tilePos) => GetBuilding(layer, GetIndex(tilePos));
    public Building? GetBuilding(int layer, int index) => CheckBound(index) && buildings[layer, index] != null ? buildings[layer, index] : null;

    /// <summary>Whether a building could stand where it is.</summary>
    public bool IsVacant(Building building) =>
        IsBuildingExpandable((int)building.TileArea, building.TileLayer, building.tilePos, building.TileSize, building);

    public bool IsVacant(int type, int layer, int category, int sub_category, Vector2 tilePos) =>
        IsBuildingExpandable(type, layer, tilePos, Vector2.One, null);

    public bool IsVacant(int type, int layer, int category, int sub_category, Vector2 tilePos, Vector2 tileSize) =>
        IsBuildingExpandable(type, layer, tilePos, tileSize, null);

    /// <summary>Whether a footprint is all ground of these kinds, with nothing on it but this building.</summary>
    public bool IsBuildingExpandable(int type, int layer, Vector2 tilePos, Vector2 tileSize, BuildingBase? building)
    {
        foreach (var (x, y) in new Footprint(tilePos, tileSize))
        {
            if (FindCell(x, y) is not { } cell || ((int)cell.type & type) == 0 || !IsBuild(cell)) return false;
            if (check_open_ground && !IsOpen(cell.ground)) return false;
            if (GetBuilding(layer, cell.index) is { } other && other != building) return false;
        }
        return true;
    }

    /// <summary>Enters a building on its tiles while it is landed, else takes it off them. Walkers go round it.</summary>
    public void OccupySet(int layer, Building building)
    {
        foreach (var (x, y) in new Footprint(building.tilePos, building.TileSize))
        {
            int index = GetIndex(x, y);
            if (index < 0 || !building.Landed && buildings[layer, index] != building) continue;
            buildings[layer, index] = building.Landed ? building : null;
            if (layer == 0) Navigation.Grid[x, y] = IsPassable(0, index) ? Map.NavCell(x, y) : Map.NavCell(x, y) with { Walkable = false };
            if (layer == 0) sea?[x, y] = SeaCell(x, y);
        }
    }

    /// <summary>Whether the player has set something down here that nobody can stand on.</summary>
    public bool IsBuiltOver(Vector3 world) =>
        GetBuilding(0, GetTilePos(world, Vector2.One)) is { LongPress: true } building && !building.Walkable();

    internal bool IsPassable(int layer, int index) => GetBuilding(layer, index)?.Walkable() ?? true;
}

/// <summary>The tiles of a rectangle, row by row, for a foreach that allocates nothing.</summary>
public struct Footprint(Vector2 tilePos, Vector2 tileSize)
{
    readonly int _width = (int)tileSize.X, _count = (int)tileSize.X * (int)tileSize.Y;
    int _at = -1;

    public readonly (int X, int Y) Current => ((int)tilePos.X + _at % _width, (int)tilePos.Y + _at / _width);

    public readonly Footprint GetEnumerator() => this;
    public bool MoveNext() => ++_at < _count;
}
