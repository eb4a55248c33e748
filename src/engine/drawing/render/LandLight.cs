using System.Numerics;
using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// The shadow map of a whole island, laid out on the ground so that its texels are squares on the tiles, and one texture that holds all
/// light on the ground: R lawn and wildness, G open sky, B sun, A lamps. Both are renewed cell by cell, only where something has changed.
/// </summary>
sealed unsafe class LandLight : IDisposable
{
    const int Cell = 2, Widest = 32, WidestInPieces = 16, WidestWhenIdle = 8, PerTile = LandPicture.PerTile;
    // A lamp of a smaller radius, such as a window, is also a weaker one.
    const float FullLamp = 1.6f;
    const float AroundDecorations = .35f;

    readonly Map _map;
    readonly LandPicture _bare;
    readonly LandMesh _land;
    readonly Pieces _casters;
    /// <summary>Of each cell: its light must be renewed; and what lies or stands there has changed, too, not only the sun.</summary>
    readonly bool[] _stale, _changed;
    readonly int _columns, _rows, _shadowPerTile;
    readonly DepthPicture _shadowMap;
    readonly uint _sheet, _sheetFrame, _lightFrame, _scratch;
    readonly Rgba[] _texels = new Rgba[Widest * PerTile * Widest * PerTile];
    readonly byte[] _lawn;
    readonly Rect[] _worn = new Rect[Widest];
    readonly List<Standing> _near = [];
    readonly List<(Standing Standing, Vector2[] Trail)> _stamps = [];
    readonly Trails _trails;
    Ground _ground;
    bool _anyStale, _shadows, _left;
    uint _mask;

    /// <summary>The sun has moved, and somewhere in the picture the land still has the shadows of before.</summary>
    public bool Turning { get; private set; }
    public uint ShadowMap => _shadowMap.Texture;
    public uint Texture { get; }
    /// <summary>Where the shadow of something lies from it, for each unit of its height.</summary>
    public Vector2 Shift { get; private set; }

    public LandLight(Ground ground, LandPicture bare, LandMesh land, Pieces casters)
    {
        (_ground, _map, _bare, _land, _casters) = (ground, ground.Map!, bare, land, casters);
        _trails = new(_map);
        _columns = (_map.Width + Cell - 1) / Cell;
        _rows = (_map.Depth + Cell - 1) / Cell;
        _stale = new bool[_columns * _rows];
        _changed = new bool[_stale.Length];
        Array.Fill(_changed, true);
        _lawn = new byte[bare.Texels.Length];
        _shadowPerTile = Math.Min(48, Math.Min(5120, Gpu.Gl.GetInteger(GetPName.MaxTextureSize)) / Math.Max(_map.Width, _map.Depth));
        _shadowMap = DepthPicture.For(_map.Width * _shadowPerTile, _map.Depth * _shadowPerTile);
        int sheet = (Widest + 2 + (int)(2 * _map.Top)) * _shadowPerTile;     // no shadow is twice as long as what casts it
        _sheet = MakeShadowMap(sheet, sheet, null);
        _sheetFrame = DepthFrame(_sheet);
        _scratch = Gpu.Texture(InternalFormat.Rgba8, PixelFormat.Rgba, Widest * PerTile, Widest * PerTile, default, GLEnum.Nearest);
        Texture = Gpu.Texture(InternalFormat.Rgba8, PixelFormat.Rgba, bare.Width, bare.Depth, default);
        _lightFrame = Frame.Around(Texture);
        ground.Overgrown += MarkStale;
    }

    /// <summary>Takes over another town on this map.</summary>
    public void StandOn(Ground ground)
    {
        if (ground == _ground && !_left) return;
        _left = false;
        _ground.Overgrown -= MarkStale;
        _ground = ground;
        _ground.Overgrown += MarkStale;
        MarkStale(_map.Area);
    }

    /// <summary>No town is there to be lit, and what changes meanwhile is not followed.</summary>
    public void Leave() => _left = true;

    /// <summary>The depths of an island in the sun. At fifty megabytes it is made once, and serves every map that fits into it.</summary>
    sealed record DepthPicture(uint Texture, uint Frame, int Width, int Height)
    {
        static DepthPicture? _last;

        public static DepthPicture For(int width, int height)
        {
            if (_last != null && (_last.Width < width || _last.Height < height))
            {
                Gpu.Gl.DeleteFramebuffer(_last.Frame);
                Gpu.Gl.DeleteTexture(_last.Texture);
                _last = null;
            }
            if (_last == null)
            {
                uint texture = MakeShadowMap(width, height, null);
                _last = new(texture, DepthFrame(texture), width, height);
            }
            // What lies beyond the map is in the sun.
            Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, _last.Frame);
            Gpu.Gl.Disable(EnableCap.ScissorTest);
            Gpu.Gl.DepthMask(true);
            Gpu.Gl.Clear(ClearBufferMask.DepthBufferBit);
            return _last;
        }
    }

    static uint DepthFrame(uint depths)
    {
        uint frame = Frame.Around(depths, FramebufferAttachment.DepthAttachment);
        Gpu.Gl.DrawBuffer(DrawBufferMode.None);
        Gpu.Gl.ReadBuffer(ReadBufferMode.None);
        return frame;
    }

    public static uint MakeShadowMap(int width, int height, ushort* depths)
    {
        var gl = Gpu.Gl;
        uint map = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, map);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.DepthComponent16, (uint)width, (uint)height, 0, PixelFormat.DepthComponent,
            PixelType.UnsignedShort, depths);
        Gpu.Filter(GLEnum.Linear, GLEnum.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareMode, (int)GLEnum.CompareRefToTexture);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);
        return map;
    }

    Rect ShadowOf(in Bounds bounds) => bounds.Floor.Join(bounds.Floor.Move(Shift * bounds.High.Y)).Grow(.25f);

    /// <summary>Takes over the sun, the layers that cast shadows, and the changes of the scenery.</summary>
    public void Follow(Vector3 toSun, uint mask)
    {
        var shift = new Vector2(toSun.X, toSun.Z) / -toSun.Y;
        if ((shift, Quality.Shadows) != (Shift, _shadows))
        {
            MarkPicture(_map.Area, _map.Top);
            MarkCells(_map.Area, _stale);
            Turning = true;
        }
        // Leaving the edit page brings back what was hidden there, and the hour.
        if (mask != _mask)
            foreach (var standing in Scenery.All)
                if (standing.Casts && ((mask ^ _mask) >> standing.Stance.Layer & 1) != 0)
                    MarkStale(standing.Bounds, standing.Glow, standing.Reach);
        _shadows = Quality.Shadows;
        (Shift, _mask) = (shift, mask);
        foreach (var (bounds, glow, reach, layer) in Scenery.StaleShadows)
            if ((mask >> layer & 1) != 0) MarkStale(bounds, glow, reach);
    }

    void MarkStale(Rect area)
    {
        MarkPicture(area, _map.Top);
        MarkChanged(area);
    }

    // Where it has people tread new trails shows when they are painted.
    void MarkStale(in Bounds bounds, Rect glow, Rect reach)
    {
        MarkPicture(glow, bounds.High.Y);
        // A shadow sinks on its way: the further off, the lower is what lies in it.
        const int parts = 4;
        var way = Shift * bounds.High.Y / parts;
        var floor = bounds.Floor.Grow(.25f);
        for (int i = 0; i < parts; i++) MarkPicture(floor.Move(way * i).Join(floor.Move(way * (i + 1))), bounds.High.Y * (parts - i) / parts);
        MarkChanged(reach.Join(ShadowOf(bounds)));
    }

    void MarkPicture(Rect area, float height) =>
        Scenery.StalePictures.Add((new(new(area.X0, 0, area.Y0), new(area.X1, height, area.Y1)), _ground.Object.Layer));

    void MarkChanged(Rect area)
    {
        MarkCells(area, _stale);
        MarkCells(area, _changed);
    }

    void MarkCells(Rect area, bool[] cells)
    {
        var (left, bottom, right, top) = CellsOf(area);
        for (int z = bottom; z < top; z++) cells.AsSpan(left + z * _columns, right - left).Fill(true);
        _anyStale = true;
    }

    (int Left, int Bottom, int Right, int Top) CellsOf(Rect area)
    {
        area = area.Move(-_map.Origin);
        static int Within(float cell, int count) => (int)Math.Clamp(cell, 0, count);
        return (Within(area.X0 / Cell, _columns), Within(area.Y0 / Cell, _rows), Within(area.X1 / Cell + 1, _columns),
            Within(area.Y1 / Cell + 1, _rows));
    }

    /// <summary>Renews all that is stale in a picture; false when nothing was.</summary>
    public bool Renew(in Lens lens)
    {
        bool any = Turning = false;
        while (RenewPiece(lens, Widest)) any = true;
        return any;
    }

    /// <summary>Renews a piece of what is stale in a picture; false when nothing was.</summary>
    public bool RenewPiece(in Lens lens) => RenewPiece(lens, WidestInPieces) || (Turning = false);

    /// <summary>Renews a little anywhere, before a camera comes there. No picture shows it yet, so none becomes stale.</summary>
    public void RenewElsewhere() => _anyStale = _anyStale && RenewFirst(CellsOf(_map.Area), WidestWhenIdle / Cell, seen: false);

    bool RenewPiece(in Lens lens, int widest)
    {
        if (!_anyStale) return false;
        // Roofs find their shadow further along the sun's way, and the edge of the map stands for the sea beyond it.
        var seen = lens.Floor(_map.Top + 4).Grow(1);
        seen = seen.Join(seen.Move(Shift * (_map.Top + 4)));
        var (left, bottom, right, top) = CellsOf(seen);
        return RenewFirst((Math.Min(left, _columns - 1), Math.Min(bottom, _rows - 1), Math.Max(right, 1), Math.Max(top, 1)), widest / Cell);
    }

    // Renews a rectangle of stale cells, as large as it can be.
    bool RenewFirst((int Left, int Bottom, int Right, int Top) cells, int most, bool seen = true)
    {
        for (int z = cells.Bottom; z < cells.Top; z++)
        {
            var row = _stale.AsSpan(z * _columns, cells.Right);
            int left = row[cells.Left..].IndexOf(true) + cells.Left, width = 1, top = z;
            if (left < cells.Left) continue;
            while (width < most && left + width < cells.Right && row[left + width]) width++;
            bool changed = false;
            for (; top < Math.Min(cells.Top, z + most) && !_stale.AsSpan(left + top * _columns, width).Contains(false); top++)
            {
                _stale.AsSpan(left + top * _columns, width).Clear();
                changed |= _changed.AsSpan(left + top * _columns, width).Contains(true);
                _changed.AsSpan(left + top * _columns, width).Clear();
            }
            Renew(new Rect(left * Cell, z * Cell, Math.Min((left + width) * Cell, _map.Width), Math.Min(top * Cell, _map.Depth)), changed, seen);
            return true;
        }
        return false;
    }

    // The tiles count from the map's origin.
    void Renew(Rect tiles, bool changed, bool seen)
    {
        var area = tiles.Move(_map.Origin);
        var shadowed = area.Join(area.Move(Shift * HighestIn(tiles))).Grow(.2f);
        _near.Clear();
        foreach (var standing in Scenery.All)
            if (standing.Casts && (_mask >> standing.Stance.Layer & 1) != 0 && standing.Bounds.Floor.Grow(24).Meets(area)) _near.Add(standing);
        // Other threads paint the land, each a row of tiles, while this one draws its shadows.
        var painted = changed ? BeginPainting(tiles, area) : Task.CompletedTask;
        DrawShadows(shadowed);
        painted.GetAwaiter().GetResult();
        Resolve(tiles, changed);
        if (!changed || !seen) return;
        foreach (var worn in _worn.AsSpan(0, (int)tiles.Height))
            if (!worn.Empty) MarkPicture(worn, HighestIn(worn.Move(-_map.Origin)));
    }

    Task BeginPainting(Rect tiles, Rect area)
    {
        _trails.Look(_near);
        _stamps.Clear();
        foreach (var standing in _near)
            if (standing.Reach.Meets(area)) _stamps.Add((standing, _trails.From(standing)));
        return Task.Run(() => Parallel.For(0, (int)tiles.Height, z =>
        {
            Paint(tiles, z);
            Stamp(area, area with { Y0 = area.Y0 + z, Y1 = area.Y0 + z + 1 });
            _worn[z] = FindWorn(tiles, z);
        }));
    }

    // Where the lawn of a row of tiles is not what it was when it was last painted.
    Rect FindWorn(Rect tiles, int z)
    {
        var (worn, width) = (Rect.Nothing, (int)tiles.Width * PerTile);
        for (int v = z * PerTile; v < (z + 1) * PerTile; v++)
        {
            var row = _texels.AsSpan(v * width, width);
            var before = _lawn.AsSpan((int)tiles.X0 * PerTile + ((int)tiles.Y0 * PerTile + v) * _bare.Width, width);
            int first = -1, last = -1;
            for (int u = 0; u < width; u++)
            {
                if (row[u].R == before[u]) continue;
                (first, last) = (first < 0 ? u : first, u);
                before[u] = row[u].R;
            }
            if (first >= 0) worn = worn.Join(new(first / PerTile, z, last / PerTile + 1, z + 1));
        }
        return worn.Empty ? worn : worn.Move(new Vector2(tiles.X0, tiles.Y0) + _map.Origin);
    }

    void Stamp(Rect area, Rect strip)
    {
        foreach (var (standing, trail) in _stamps)
        {
            if (!standing.Reach.Meets(strip)) continue;
            Tread(trail, area, strip);
            StampOn(standing, area, strip);
            foreach (var (at, radius) in standing.Stance.Shape!.Lamps)
                if (standing.Stance.Lit) StampLamp(standing.Lamp(at, radius), area, strip);
        }
    }

    // On a small sheet that is then copied: in software a pass costs by the size of its frame, however little it draws.
    void DrawShadows(Rect area)
    {
        var (gl, part) = (Gpu.Gl, area.Cut(_map.Area).Move(-_map.Origin));
        var (left, bottom) = ((int)(part.X0 * _shadowPerTile), (int)(part.Y0 * _shadowPerTile));
        var (right, top) = ((int)MathF.Ceiling(part.X1 * _shadowPerTile), (int)MathF.Ceiling(part.Y1 * _shadowPerTile));
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, _sheetFrame);
        gl.Viewport(-left, -bottom, (uint)_shadowMap.Width, (uint)_shadowMap.Height);
        Frame.Limit(new(0, 0, right - left, top - bottom));
        gl.Clear(ClearBufferMask.DepthBufferBit);
        gl.Enable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        foreach (var standing in _near)
        {
            if (!_shadows || !ShadowOf(standing.Bounds).Meets(area)) continue;
            var nodes = standing.Mesh!.Levels[1].Nodes;
            for (int i = 0; i < nodes.Length; i++)
                if (standing.Shows(i)) _casters.Add(standing.Mesh, nodes[i], standing.Stance.World, Finish.Plain);
        }
        _casters.Draw(Use(Programs.ModelShadow));
        _casters.Clear();
        Use(Programs.LandShadow);
        if (_shadows) _land.DrawCasters(area);
        gl.Disable(EnableCap.ScissorTest);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, _shadowMap.Frame);
        gl.BlitFramebuffer(0, 0, right - left, top - bottom, left, bottom, right, top, ClearBufferMask.DepthBufferBit, BlitFramebufferFilter.Nearest);
    }

    /// <summary>Uses a program and tells it how the textures lie in the world.</summary>
    public Shader Use(Shader shader)
    {
        shader.Use();
        shader.Set("Island", new Vector4(_map.Origin, 1f / _map.Width, 1f / _map.Depth));
        shader.Set("InSun", new Vector2(_map.Width, _map.Depth) * _shadowPerTile / new Vector2(_shadowMap.Width, _shadowMap.Height));
        shader.Set("Shift", Shift);
        return shader;
    }

    float HighestIn(Rect tiles)
    {
        int highest = 0;
        for (int z = (int)tiles.Y0 * PerTile; z < tiles.Y1 * PerTile; z++)
            for (int x = (int)tiles.X0; x < tiles.X1; x++)
            {
                var row = _bare.Texels.AsSpan(x * PerTile + z * _bare.Width, PerTile);
                highest = Math.Max(highest, Math.Max(row[0].B, row[^1].B));
            }
        return _bare.Heights[highest];
    }

    // Copies the bare land of a row of tiles and lets it grow wild.
    void Paint(Rect tiles, int z)
    {
        int width = (int)tiles.Width * PerTile, mapZ = (int)tiles.Y0 + z;
        Span<float> wild = stackalloc float[9];
        for (int x = 0; x < tiles.Width; x++)
        {
            int mapX = (int)tiles.X0 + x;
            for (int i = 0; i < 9; i++) wild[i] = _ground.IsWild(_map[mapX + i % 3 - 1, mapZ + i / 3 - 1]) ? 1 : 0;
            bool tame = !wild.Contains(1);
            for (int v = 0; v < PerTile; v++)
            {
                var row = _texels.AsSpan(x * PerTile + (z * PerTile + v) * width, PerTile);
                _bare.Texels.AsSpan(mapX * PerTile + (mapZ * PerTile + v) * _bare.Width, PerTile).CopyTo(row);
                if (!tame) Overgrow(row, wild, (v + .5f) / PerTile - .5f);
            }
        }
    }

    // Lawn reaches half of R, wild lawn all of it; wild sand comes so near to lawn that it takes on the colour of dunes.
    static void Overgrow(Span<Rgba> row, ReadOnlySpan<float> wild, float north)
    {
        Span<float> columns = stackalloc float[3];
        for (int i = 0; i < 3; i++) columns[i] = float.Lerp(wild[3 + i], wild[north < 0 ? i : 6 + i], MathF.Abs(north));
        for (int u = 0; u < PerTile; u++)
        {
            float east = (u + .5f) / PerTile - .5f, amount = float.Lerp(columns[1], columns[east < 0 ? 0 : 2], MathF.Abs(east));
            if (row[u].B >= LandPicture.FirstTerrace) row[u] = row[u] with { R = (byte)float.Lerp(row[u].R, Math.Clamp(row[u].R * 2.2f, 44, 255), amount) };
        }
    }

    static (int Left, int Bottom, int Right, int Top) TexelsOf(Rect part, Rect area, Rect strip)
    {
        part = part.Cut(strip).Move(-new Vector2(area.X0, area.Y0));
        return ((int)(part.X0 * PerTile), (int)(part.Y0 * PerTile), (int)(part.X1 * PerTile), (int)(part.Y1 * PerTile));
    }

    static Vector2 Middle(int x, int z, Rect area) => new(area.X0 + (x + .5f) / PerTile, area.Y0 + (z + .5f) / PerTile);

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]      // a million texels before the town is first seen
    void StampOn(Standing standing, Rect area, Rect strip)
    {
        var (world, patch, width) = (standing.Stance.World, standing.Mesh!.Patch, (int)MathF.Round(area.Width) * PerTile);
        if (!Matrix4x4.Invert(world, out var back)) return;
        var (left, bottom, right, top) = TexelsOf(standing.Bounds.Floor.Grow(1), area, strip);
        var origin = Vector3.Transform(new(0, world.M42, 0), back);
        // Nobody walks round what grows there, and few round a statue or a flower bed.
        bool grown = standing.Stance.Layer == _ground.Object.Layer;
        float built = grown ? 0 : standing.Stance.Shape!.Door == null ? AroundDecorations : 1;
        for (int z = bottom; z < top; z++)
            for (int x = left; x < right; x++)
            {
                ref var texel = ref _texels[x + z * width];
                bool sea = texel.B < LandPicture.FirstTerrace;
                if (sea && (texel.B == LandPicture.Pier || !grown) || MathF.Abs(_bare.Heights[texel.B] - world.M42) > .15f) continue;
                var place = Middle(x, z, area);
                float east = origin.X + place.X * back.M11 + place.Y * back.M31, north = origin.Z + place.X * back.M13 + place.Y * back.M33;
                var (open, worn) = patch.At(east, north);
                texel = sea
                    ? texel with { G = Math.Max(texel.G, Nearness(open)) }
                    : texel with { G = (byte)(texel.G * open), R = (byte)float.Lerp(texel.R, Math.Min(texel.R, LandPicture.Trodden), worn * built) };
            }
    }

    // What stands in the sea is a shore for the surf. It hides half of the sky at its foot, and a tenth of that a third of a tile away.
    static byte Nearness(float open)
    {
        float tiles = .32f * MathF.Log10(.5f / (1 - open));
        return (byte)(255 * (1 - Math.Clamp(tiles / 2, 0, 1)));
    }

    void Tread(ReadOnlySpan<Vector2> trail, Rect area, Rect strip)
    {
        if (trail.IsEmpty) return;
        var all = Rect.Nothing;
        foreach (var place in trail) all = all.Join(Rect.Around(place, new(Trails.HalfWidth * 2)));
        var ((left, bottom, right, top), width) = (TexelsOf(all, area, strip), (int)MathF.Round(area.Width) * PerTile);
        for (int z = bottom; z < top; z++)
            for (int x = left; x < right; x++)
            {
                ref var texel = ref _texels[x + z * width];
                if (texel.B < LandPicture.FirstTerrace || texel.R <= LandPicture.Trodden) continue;
                var (place, nearest) = (Middle(x, z, area), float.MaxValue);
                foreach (var step in trail) nearest = MathF.Min(nearest, Vector2.DistanceSquared(step, place));
                float worn = Math.Clamp(1.7f - 1.7f * MathF.Sqrt(nearest) / Trails.HalfWidth, 0, 1);
                texel = texel with { R = (byte)float.Lerp(texel.R, LandPicture.Trodden, worn) };
            }
    }

    // A pool of light; on water, most of a strong one runs in a streak towards the eyes of the usual camera.
    void StampLamp(Rect pool, Rect area, Rect strip)
    {
        const float dim = .4f, slim = .16f;
        var ((left, bottom, right, top), width, radius) = (TexelsOf(pool, area, strip), (int)MathF.Round(area.Width) * PerTile, pool.Width / 2);
        float bright = MathF.Min(1, radius * radius / (FullLamp * FullLamp));
        for (int z = bottom; z < top; z++)
            for (int x = left; x < right; x++)
            {
                ref var texel = ref _texels[x + z * width];
                var off = Middle(x, z, area) - pool.Center;
                float near = MathF.Max(0, 1 - off.Length() / radius), light = near * near * (2.6f - 1.6f * near) * bright;
                if (texel.B < LandPicture.Pier && bright == 1)
                {
                    float along = (off.X - off.Y) * .7071f, aside = (off.X + off.Y) * .7071f / (slim + .04f * along);
                    float streak = along > 0 ? (1 - along / (radius * 1.414f)) * (1 - aside * aside) : 0;
                    light = MathF.Max(light * dim, MathF.Sqrt(MathF.Max(0, streak)));
                }
                if (light > 0) texel = texel with { A = (byte)float.Lerp(texel.A, 255, light) };
            }
    }

    // Sends the painted texels through the program that looks for the sun over each. Where nothing has changed but the sun, the bare ones tell
    // their heights, and the rest stays as it was painted.
    void Resolve(Rect tiles, bool changed)
    {
        var gl = Gpu.Gl;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, _lightFrame);
        gl.Viewport(0, 0, (uint)_bare.Width, (uint)_bare.Depth);
        Frame.Limit(tiles, PerTile);
        gl.Disable(EnableCap.DepthTest);
        Programs.Bind(Programs.SunUnit, ShadowMap);
        Programs.Bind(0, _scratch);
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, changed ? (int)tiles.Width * PerTile : _bare.Width);
        fixed (Rgba* first = changed ? _texels : _bare.Texels.AsSpan(((int)tiles.X0 + (int)tiles.Y0 * _bare.Width) * PerTile))
            gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, 0, (uint)tiles.Width * PerTile, (uint)tiles.Height * PerTile, PixelFormat.Rgba,
                PixelType.UnsignedByte, first);
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
        var shader = Use(Programs.GroundLight);
        shader.Set("Corner", new Vector2(tiles.X0, tiles.Y0) * PerTile);
        shader.Set("Heights", _bare.Heights);
        shader.Set("Softness", .035f + .05f * Shift.Length());      // a low sun blurs its long shadows
        gl.ColorMask(changed, changed, true, changed);
        Programs.FillPicture();
        gl.ColorMask(true, true, true, true);
    }

    public void Dispose()
    {
        _ground.Overgrown -= MarkStale;
        Gpu.Gl.DeleteFramebuffers([_sheetFrame, _lightFrame]);
        Gpu.Gl.DeleteTextures([_sheet, Texture, _scratch]);
    }
}
