using System.Numerics;

namespace Engine;

/// <summary>
/// Shows a map with its sea and its props, and is what rays hit there: <c>&lt;ground map="maps/resort" layer="Land"/&gt;</c>. The map
/// lies where its file says, wherever the object stands. The ground that was enabled last is the one that is drawn.
/// </summary>
public sealed class Ground : Collider
{
    const float OpenSea = 200;

    // How much of what may grow on a tile does so in a clearing and in a grove.
    const float Clearing = .24f, Thick = 2.2f;

    static readonly List<Ground> All = [];

    readonly Dictionary<int, SceneObject> _thickets = [];
    readonly List<Rect> _clearings = [];
    SceneObject? _props;

    public static Ground? Current => All.Count > 0 ? All[^1] : null;

    /// <summary>The land is drawn without shade.</summary>
    public bool Unshaded { get; set; }
    /// <summary>Whether the sea has surf and glitter.</summary>
    public bool Waves { get; set; } = true;

    public Map? Map
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Reshape();
            if (Running) Furnish();
        }
    }

    /// <summary>The parcels that are overgrown; see <see cref="SetWild"/>.</summary>
    [Authored] List<int> _wild = [];

    /// <summary>Told of the part of the world (x, z) that has become wild or tame.</summary>
    internal event Action<Rect>? Overgrown;

    public bool IsWild(int parcel) => _wild.Contains(parcel);
    internal bool IsWild(MapTile tile) => tile.Cover == Cover.Jungle || IsWild(tile.Parcel);

    /// <summary>Lets a parcel grow over with dark grass and thickets, as closed land does, or clears it.</summary>
    public void SetWild(int parcel, bool wild)
    {
        if (wild == IsWild(parcel)) return;
        if (wild) _wild.Add(parcel);
        else _wild.Remove(parcel);
        if (_props == null || Map == null) return;
        if (wild) Plant(parcel);
        else if (_thickets.Remove(parcel, out var thicket)) thicket.DestroyNow();
        var area = Map.TilesOf(parcel).Aggregate(Bounds.Nothing, (all, tile) => all.With(Map.Middle(tile.X, tile.Z)));
        if (!area.Empty) Overgrown?.Invoke(area.Floor.Grow(2));
    }

    /// <summary>Leaves what grows on wild parcels out of the picture, or shows it again.</summary>
    public void ShowThickets(bool shown)
    {
        foreach (var thicket in _thickets.Values) thicket.Active = shown;
    }

    /// <summary>Clears a wild parcel before the player's eyes: its plants sink in a wave from a point, the tall ones with an effect.</summary>
    public void Fell(int parcel, Vector3 from, float seconds, string effect)
    {
        const float Sink = .35f, Tall = .9f;
        var plants = _thickets.TryGetValue(parcel, out var thicket) ? thicket.Children.ToList() : [];
        float reach = plants.Max(plant => (float?)Vector3.Distance(plant.Position, from)) ?? 1;
        foreach (var plant in plants)
        {
            float delay = Vector3.Distance(plant.Position, from) / reach * (seconds - Sink);
            plant.ScaleTo(.001f, Sink).Eased(Ease.InBack).Delayed(delay);
            if (plant.Get<Model>()!.LocalBounds.Size.Y > Tall) Tweens.Sequence(plant).Wait(delay + Sink / 2).Call(() => Puff(plant.Position));
        }
        Tweens.Sequence(Object).Wait(seconds).Call(() => SetWild(parcel, false));

        void Puff(Vector3 place)
        {
            var puff = Particles.Make(effect, Object).Object;
            puff.WorldPosition = place;
            puff.Destroy(seconds);
        }
    }

    /// <summary>Keeps thickets off a part of the world (x, z), for what is built on wild land.</summary>
    public void KeepClear(Rect area)
    {
        if (_clearings.Contains(area)) return;      // every visit to a town asks for the same ones again
        _clearings.Add(area);
        foreach (var plant in _props == null ? [] : _props.GetAllBelow<Model>())
            if (plant.Object.Parent != _props && IsCleared(plant.Object.Position)) plant.Object.DestroyNow();
    }

    bool IsCleared(Vector3 place) => _clearings.Exists(area => area.Grow(.4f).Contains(new Vector2(place.X, place.Z)));

    protected override void OnEnable()
    {
        base.OnEnable();
        All.Add(this);
        Furnish();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        All.Remove(this);
    }

    // Props and thickets are only for the eye, so a game that runs blind does without.
    void Furnish()
    {
        if (_props != null) _props.DestroyNow();
        _thickets.Clear();
        if (Map == null || !Gpu.Ready) return;
        _ = (Map.Prepare(), Growth.Drawn);
        _props = new("props", Object) { Layer = Object.Layer, WorldPosition = default, WorldRotation = Quaternion.Identity };
        foreach (var prop in Map.Props) Put(prop, _props);
        foreach (int parcel in _wild) Plant(parcel);
        var jungle = new SceneObject("jungle", _props) { Layer = Object.Layer };
        for (int z = 0; z < Map.Depth; z++)
            for (int x = 0; x < Map.Width; x++)
                if (Map[x, z].Cover == Cover.Jungle) Plant(x, z, jungle, 2);
    }

    void Plant(int parcel)
    {
        var thicket = _thickets[parcel] = new($"wild {parcel}", _props) { Layer = Object.Layer };
        foreach (var (x, z) in Map!.TilesOf(parcel))
            if (Map[x, z].Cover == Cover.None) Plant(x, z, thicket, 1);
    }

    void Plant(int x, int z, SceneObject parent, float density)
    {
        var tile = Map![x, z];
        for (int side = 0; side < 4; side++)        // not on the edge of a terrace or of the sea
            if (tile.Water || Map[x + NavGrid.Directions[side].X, z + NavGrid.Directions[side].Z].Terrace != tile.Terrace) return;
        var kinds = tile.Lawn ? Map.WildLawn : Map.WildSand;
        float grove = Scatter.Soft(x / 4.5f, z / 4.5f, 1) * .75f + Scatter.Soft(x / 1.7f, z / 1.7f, 2) * .25f;
        float share = Clearing + (Thick - Clearing) * Math.Clamp((grove - .44f) / .12f, 0, 1);
        if (Scatter.Of(x, z, 3) >= density * share * kinds.Sum(static kind => kind.Share)) return;
        // Each grove has a kind that leads it; others stand among it.
        int groveX = (int)(x / 6f + 1.5f * Scatter.Soft(x / 5f, z / 5f, 8)), groveZ = (int)(z / 6f + 1.5f * Scatter.Soft(x / 5f, z / 5f, 9));
        bool leads = Scatter.Of(x, z, 10) < .55f;
        string model = Pick(kinds, leads ? Scatter.Of(groveX, groveZ, 11) : Scatter.Of(x, z, 11));
        var at = Map.Middle(x, z) + new Vector3(Scatter.Of(x, z, 4) - .5f, 0, Scatter.Of(x, z, 5) - .5f) * .6f;
        if (!IsCleared(at)) Put(new(model, at, Scatter.Of(x, z, 6) * 360, .85f + Scatter.Of(x, z, 7) * .5f), parent);
    }

    static string Pick(List<(string Model, float Share)> kinds, float draw)
    {
        draw *= kinds.Sum(static kind => kind.Share);
        foreach (var (model, share) in kinds)
            if ((draw -= share) < 0) return model;
        return kinds[^1].Model;
    }

    static void Put(MapProp prop, SceneObject parent)
    {
        var made = Model.Make(prop.Model, parent).Object;
        made.Position = prop.Position;
        made.Angles = new(0, prop.Turn, 0);
        made.Scale = new(prop.Scale);
    }

    protected internal override (Vector3 Low, Vector3 High) Place()
    {
        if (Map == null) return (new(float.NaN), new(float.NaN));
        var area = Map.Area.Grow(OpenSea);
        return (new(area.X0, -.01f, area.Y0), new(area.X1, Map.Top + .01f, area.Y1));
    }

    // Follows the ray from tile to tile while it is between the highest ground and the sea.
    protected internal override float Cast(in Ray ray, float reach, out Vector3 normal)
    {
        normal = Vector3.UnitY;
        var (from, way) = (ray.Origin, ray.Direction);
        if (Map == null || from.Y < Map.HeightAt(from) || from.Y > Map.Top && way.Y >= 0) return reach;
        float far = from.Y > Map.Top ? (Map.Top - from.Y) / way.Y : 0, end = MathF.Min(reach, far + 2 * OpenSea);
        var (x, z) = Map.TileAt(ray.At(far));
        while (far < end)
        {
            float height = Map.Height(x, z);
            if (ray.At(far).Y < height - 1e-3f) return far;
            float east = Leaves(Map.Origin.X + x, from.X, way.X), north = Leaves(Map.Origin.Y + z, from.Z, way.Z);
            far = MathF.Min(east, north);
            if (way.Y < 0 && (height - from.Y) / way.Y is var lands && lands <= far)
            {
                normal = Vector3.UnitY;
                return MathF.Min(lands, reach);
            }
            if (east < north) (x, normal) = (x + MathF.Sign(way.X), Vector3.UnitX);
            else (z, normal) = (z + MathF.Sign(way.Z), Vector3.UnitZ);
        }
        return reach;

        static float Leaves(float edge, float from, float way) => way == 0 ? float.PositiveInfinity : (edge + (way > 0 ? 1 : 0) - from) / way;
    }

    protected internal override Vector3? Nearest(Vector3 point, float reach)
    {
        if (Map == null) return null;
        float height = MathF.Min(point.Y, Map.HeightAt(point));
        return point.Y - height <= reach ? point with { Y = height } : null;
    }
}
