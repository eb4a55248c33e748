using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What lies on the ground of a tile. Stairs are named after the side they lead up to.</summary>
public enum Cover : byte { None, Paving, Planks, Asphalt, Jungle, Blocked, StairsNorth, StairsEast, StairsSouth, StairsWest }

/// <param name="Terrace">0 to 9; -1 is the sea.</param>
/// <param name="Kind">The number that the map gives the tile's letter; the game knows what it means.</param>
public readonly record struct MapTile(int Terrace, bool Lawn, Cover Cover, int Kind, int Parcel)
{
    public static readonly MapTile Sea = new(-1, false, Cover.None, 0, 0);

    public bool Water => Terrace < 0;
    public bool Stairs => Cover >= Cover.StairsNorth;
    public bool Walkable => Cover is not (Cover.Jungle or Cover.Blocked) && (!Water || Cover == Cover.Planks);
}

/// <summary>A model that belongs to the landscape. Turn: degrees about y.</summary>
public sealed record MapProp(string Model, Vector3 Position, float Turn, float Scale);

/// <summary>
/// An island of content/maps. Tiles are counted from the south-west corner, which lies at <see cref="Origin"/> in the world; the
/// sea is at height 0 and goes on beyond the edge.
/// </summary>
public sealed partial class Map
{
    public const int Terraces = 10;
    /// <summary>The height of planks over the sea.</summary>
    public const float Deck = .2f;
    /// <summary>To be raised whenever the same map would get other triangles or another picture.</summary>
    const int LandVersion = 3;

    readonly float[] _heights = [.. Enumerable.Range(0, Terraces).Select(terrace => .12f + terrace * .5f)];
    readonly List<MapProp> _props = [];
    readonly List<Fault> _faults = [];
    readonly string _key;
    MapTile[] _tiles = [];
    Task<(LandMesh, LandPicture)>? _built;

    /// <summary>The map of this name ("resort"); null when there is none.</summary>
    public static Map? Find(string name) => Resources.Load<Map>("maps/" + name);
    public static IEnumerable<string> Names => Resources.FilesIn("maps", ".map").Select(file => Path.GetFileNameWithoutExtension(file));

    internal static void Start() => Resources.Teach<Map>([".map"], static file => new(Markup.Short(file), File.ReadAllText(file)));

    public string Name { get; }
    /// <summary>x and z.</summary>
    public Vector2 Origin { get; private set; }
    public int Width { get; private set; }
    public int Depth { get; private set; }
    /// <summary>The part of the world that it covers, as x and z.</summary>
    public Rect Area => new(Origin.X, Origin.Y, Origin.X + Width, Origin.Y + Depth);
    /// <summary>The height of the highest ground.</summary>
    public float Top { get; private set; }
    public IReadOnlyList<MapProp> Props => _props;
    public IReadOnlyList<Fault> Faults => _faults;

    /// <summary>What grows on wild lawn and wild sand: models with the share of tiles that each takes.</summary>
    internal List<(string Model, float Share)> WildLawn { get; } = [];
    internal List<(string Model, float Share)> WildSand { get; } = [];

    /// <summary>Its triangles and its picture from above; asking starts to read them from the cache, or to build them, in the background.</summary>
    internal Task<(LandMesh Mesh, LandPicture Picture)> Built => _built ??= Background.Run(() =>
    {
        string key = $"{LandVersion}{_key}", meshFile = DiskCache.FileOf("lands", Name, key), pictureFile = DiskCache.FileOf("lands", Name + "+above", key);
        if (DiskCache.Read<byte>(meshFile) is { } keptMesh && DiskCache.Read<Rgba>(pictureFile) is { } keptTexels)
            return (new LandMesh(keptMesh), new LandPicture(this, keptTexels));
        // The beach may reach a little over the edge.
        var corners =
            from z in Enumerable.Range(0, (Depth + 1) / LandChunk.Size + 1)
            from x in Enumerable.Range(0, (Width + 1) / LandChunk.Size + 1)
            select (X: x * LandChunk.Size - 1, Z: z * LandChunk.Size - 1);
        var chunks = corners.AsParallel().AsOrdered().Select(at => new LandChunk(this, at.X, at.Z)).ToArray();
        var picture = new LandPicture(this);
        var mesh = new LandMesh(this, chunks, picture);
        DiskCache.Keep(meshFile, mesh.Write());
        DiskCache.Keep(pictureFile, MemoryMarshal.AsBytes(picture.Texels.AsSpan()));
        return (mesh, picture);
    });

    /// <summary>The work that its first picture would wait for.</summary>
    public Task Prepare() => Screen.Visible && !Renderer.Shared.HasLand(this) ? Built : Task.CompletedTask;

    internal void ForgetBuilt() => _built = null;

    public MapTile this[int x, int z] => Has(x, z) ? _tiles[x + z * Width] : MapTile.Sea;
    public bool Has(int x, int z) => (uint)x < Width && (uint)z < Depth;

    /// <summary>The tile under a place of the world.</summary>
    public (int X, int Z) TileAt(Vector3 place) => ((int)MathF.Floor(place.X - Origin.X), (int)MathF.Floor(place.Z - Origin.Y));

    /// <summary>The middle of a tile in the world, on the ground.</summary>
    public Vector3 Middle(int x, int z) => new(Origin.X + x + .5f, Height(x, z), Origin.Y + z + .5f);

    public float TerraceHeight(int terrace) => terrace < 0 ? 0 : _heights[terrace];

    /// <summary>The height of a tile at its middle: 0 for the sea, half-way up for stairs.</summary>
    public float Height(int x, int z)
    {
        var tile = this[x, z];
        if (tile.Stairs) return (TerraceHeight(tile.Terrace) + TerraceHeight(Above(x, z).Terrace)) / 2;
        return tile is { Water: true, Cover: Cover.Planks } ? Deck : TerraceHeight(tile.Terrace);
    }

    public float HeightAt(Vector3 place)
    {
        var (x, z) = TileAt(place);
        return Height(x, z);
    }

    /// <summary>The direction in which stairs lead up.</summary>
    internal static (int X, int Z) Upwards(Cover stairs) => NavGrid.Directions[stairs - Cover.StairsNorth];

    internal MapTile Above(int x, int z)
    {
        var up = Upwards(this[x, z].Cover);
        return this[x + up.X, z + up.Z];
    }

    /// <summary>The numbers of all parcels, 0 (none) left out.</summary>
    public IEnumerable<int> Parcels => _tiles.Select(tile => tile.Parcel).Where(parcel => parcel != 0).Distinct().Order();

    public IEnumerable<(int X, int Z)> TilesOf(int parcel) =>
        Enumerable.Range(0, _tiles.Length).Where(i => _tiles[i].Parcel == parcel).Select(i => (i % Width, i / Width));

    /// <summary>The sides of tiles at which a parcel ends, on the ground, with the parcel on their right.</summary>
    public IEnumerable<(Vector3 From, Vector3 To)> BorderOf(int parcel)
    {
        foreach (var (x, z) in TilesOf(parcel))
            foreach (var (dx, dz) in NavGrid.Directions[..4])
            {
                if (this[x + dx, z + dz].Parcel == parcel) continue;
                Vector3 edge = Middle(x, z) + new Vector3(dx, 0, dz) / 2, along = new Vector3(dz, 0, -dx) / 2;
                yield return (edge - along, edge + along);
            }
    }

    /// <summary>A tile as walkers know it while nothing is built on it. Stairs are entered at their ends only.</summary>
    public NavCell NavCell(int x, int z)
    {
        var tile = this[x, z];
        var open = !tile.Stairs ? Sides.All : Upwards(tile.Cover).X == 0 ? Sides.North | Sides.South : Sides.East | Sides.West;
        return new(tile.Walkable, Height(x, z), open, tile.Stairs);
    }

    /// <summary>The bare land for <see cref="Navigation.Grid"/>.</summary>
    public NavGrid MakeNavGrid()
    {
        var grid = new NavGrid(Origin, Width, Depth);
        for (int z = 0; z < Depth; z++)
            for (int x = 0; x < Width; x++) grid[x, z] = NavCell(x, z);
        return grid;
    }
}
