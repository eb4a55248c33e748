using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Draws what a camera sees. A graphics card draws everything in every frame, with four samples. A processor cannot: there, what rests
/// is drawn well once when the camera stops, mended where it changes and copied from then on, and only what moves is drawn anew.
/// </summary>
sealed partial class Renderer
{
    const int RestFrames = 3;
    /// <summary>The frames in which the picture is drawn well once the camera stands still; in one, a player would see it stop.</summary>
    const int Strips = 5;
    /// <summary>In which the picture in the old light gives way to the one in the new: as long as from the step before to this one, within limits.</summary>
    const float ShortestFade = 1.5f, LongestFade = 5;
    /// <summary>Of <see cref="Daylight.Night"/> from one step of the light to the next. A larger one was asked for, and comes at once.</summary>
    const float LargestStep = .15f;
    /// <summary>Seconds after which the waves and the wind of the shaders are where they began, so that nobody sees the time start over.</summary>
    const double Round = 71_000;

    static readonly int Samples = Math.Min(4, Gpu.Gl.GetInteger((GetPName)GLEnum.MaxSamples));

    readonly Frame _sampled = new(Samples), _kept = new(0), _before = new(0), _picture = new(0), _aside = new(Samples), _small = new(0), _over = new(0);
    readonly AfterEffects _effects = new();
    readonly uint _intoTexture = Gpu.Gl.GenFramebuffer();
    readonly List<Rect> _rough = [];

    Lens _lastLens;
    (Lens Lens, Daylight Light, Color Background, Landscape? Land, int Level)? _keptFor;
    Daylight _lightBefore;
    // Of the kept picture: what is no longer true, and what has not been drawn yet.
    Rect _stale = Rect.Nothing, _missing = Rect.Nothing;
    float _keptTime, _fadeSeconds = LongestFade;
    double _litAt = double.MinValue;
    int _rested;
    // What has the depths of the window's picture, unless the window has them itself.
    Frame? _depths;
    Vector2 _windowSize;

    /// <summary>How much of the picture in the old light is still seen.</summary>
    float OldLight => (float)Math.Max(0, 1 - (Time.Now - _litAt) / _fadeSeconds);

    public static Renderer Shared => field ??= new();

    /// <summary>Leaves the camera's picture bound.</summary>
    public void Draw(Camera camera)
    {
        if (_windowSize != Screen.Size) ForgetFrames();
        Scenery.Renew();
        foreach (var crowd in Crowd.All) crowd.Pictures.Prepare(this);
        bool ground = Ground.Current is { Map.Width: > 0 } current && camera.Shows(current.Object.Layer);
        bool whole = camera.Target == null && (ground || IsFirst(camera));
        int rows = Math.Min(Quality.MostRows, Gpu.Software ? camera.MostRows : Screen.Photographed ? int.MaxValue : Quality.RowsOfCard);
        bool stretched = whole && Screen.Height > rows;
        var size = stretched ? Vector2.Round(Screen.Size * rows / Screen.Height) : camera.Pixels;
        var small = stretched ? _small.Sized(size) : null;
        var light = camera.Light ?? (camera.Target == null || ground ? Light.Shown : Daylight.Studio);
        Begin(Lens.Of(camera, size), ground, light, whole);
        _level = camera.Detail ?? (ground || camera.Target == null ? _lens.Level : 0);
        uint to = camera.Target != null ? _intoTexture : small?.Id ?? Gpu.Window, from = to;
        if (camera.Target is { } target) DrawInto(target, camera.Background);
        else if (!whole) DrawOver(camera.ClearDepth);
        else if (Gpu.Software) DrawSparingly(camera, small);
        else
        {
            DrawAll((_depths = _sampled.Sized(_lens.Size)).Id, camera.Background);
            from = _sampled.Id;
        }
        if (whole || camera.Target != null) _effects.Apply(from, to, size, camera, ground ? Camera.Grey : 0, _light.Night);
        if (small != null) Frame.Stretch(small.Id, size);
        if (whole && ground) Programs.ByHour.PrepareNext();
        Gpu.Gl.Disable(EnableCap.ScissorTest);
    }

    // Some would keep the memory of their old size until they are next used, which may be never.
    void ForgetFrames()
    {
        _windowSize = Screen.Size;
        foreach (var frame in (Frame[])[_sampled, _kept, _before, _picture, _aside, _small, _over]) frame.Release();
        _effects.Release();
        _depths = null;
        _keptFor = null;
        _litAt = double.MinValue;
    }

    static bool IsFirst(Camera camera)
    {
        for (int i = 0; i < Screen.All.Count; i++)
            if (Screen.All[i] is Camera { Target: null } first) return first == camera;
        return true;
    }

    void Begin(Lens lens, bool ground, Daylight light, bool whole)
    {
        _lens = lens;
        _light = light;
        _time = (float)(Time.Now % Round);
        _rough.Clear();
        Gpu.Gl.DepthMask(true);
        Gpu.Gl.Disable(EnableCap.Blend);
        Gpu.Gl.ActiveTexture(TextureUnit.Texture0);
        _shown = RenewLand(ground, whole);
        if (whole && Scenery.IsPictureHeld) _light = _keptFor!.Value.Light;
        foreach (var (bounds, layer) in Scenery.StalePictures)
            if (_keptFor?.Lens is { } kept && kept.Shows(layer) && kept.Pixels(bounds).Cut(kept.Part) is { Empty: false } seen)
                _stale = _stale.Join(seen);
        Scenery.StalePictures.Clear();
        Scenery.StaleShadows.Clear();
        PrepareCrowds();
        Prepare();
    }

    void DrawAll(uint frame, Color background)
    {
        Clear(frame, background);
        DrawResting(Quality.Waves ? Programs.Sea : Programs.CalmSea);
        DrawMoving();
    }

    void Clear(uint frame, Color background)
    {
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        if (_shown != null) background = new(_light.Fog.X, _light.Fog.Y, _light.Fog.Z);
        Gpu.Gl.ClearColor(background.R * background.A, background.G * background.A, background.B * background.A, background.A);
        Gpu.Gl.Clear(Frame.Everything);
    }

    // Guests never rest: the kept picture is the same without them.
    static Lens WithGuests(in Lens lens) => lens with { Mask = lens.Mask | 1u << Layers.Guest };

    // Into the window, or into a smaller frame that stands in for it.
    void DrawSparingly(Camera camera, Frame? small)
    {
        uint window = small?.Id ?? Gpu.Window;
        var lens = WithGuests(_lens);
        _rested = _lastLens == default || Screen.Photographed ? RestFrames : lens == _lastLens ? Math.Min(_rested + 1, RestFrames) : 0;
        _lastLens = lens;
        if (_rested < RestFrames || !IsKept(lens, camera.Background))
        {
            _level = camera.Detail ?? Math.Min(2, _level + 1);
            _depths = small;
            DrawAll(window, camera.Background);
            return;
        }
        var all = _lens.Part;
        Frame.Copy(_kept.Id, (_depths = _picture.Sized(_lens.Size)).Id, all, Frame.Everything);
        if (OldLight > 0) Blend(_before, OldLight);
        if (Quality.Waves) DrawSurf();
        DrawMoving();
        Frame.Copy(_picture.Id, window, all);
        Smooth(_picture);
    }

    // Brings the kept picture up to date; false while strips of it are missing.
    bool IsKept(Lens lens, Color background)
    {
        var (all, wanted) = (_lens.Part, (lens, _light, background, _shown, _level));
        if (_keptFor != wanted)
        {
            bool whole = _missing.Empty, moved = _keptFor is { } last && last.Lens != lens;
            if (whole && _keptFor is { } kept && kept with { Light = _light } == wanted && IsStep(kept.Light)) HoldOldLight(all, kept.Light);
            else _litAt = double.MinValue;
            (_keptFor, _keptTime) = (wanted, _time);
            (_stale, _missing) = moved || !whole ? (Rect.Nothing, all) : (all, Rect.Nothing);
        }
        if (!_missing.Empty)
        {
            float end = Screen.Photographed ? all.Y1 : MathF.Min(all.Y1, _missing.Y0 + MathF.Ceiling(all.Height / Strips));
            Keep(_missing with { Y1 = end }, background);
            _missing = end < all.Y1 ? _missing with { Y0 = end } : Rect.Nothing;
            if (!_missing.Empty) return false;
        }
        if (!_stale.Empty && !Scenery.IsPictureHeld)
        {
            Keep(_stale, background);
            _stale = Rect.Nothing;
        }
        return true;
    }

    bool IsStep(Daylight before) => MathF.Abs(before.Night - _light.Night) < LargestStep && Time.Now - _litAt > ShortestFade;

    // What has been seen last: the light may step on before it has quite come.
    void HoldOldLight(Rect all, Daylight light)
    {
        _lightBefore = light;
        if (OldLight == 0) Frame.Copy(_kept.Id, _before.Sized(_lens.Size).Id, all);
        else
        {
            Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, _before.Id);
            Blend(_kept, 1 - OldLight);
        }
        _fadeSeconds = (float)Math.Clamp(Time.Now - _litAt, ShortestFade, LongestFade);
        _litAt = Time.Now;
    }

    // Lays so much of a picture over the one that is drawn into.
    void Blend(Frame picture, float share)
    {
        var gl = Gpu.Gl;
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        gl.Enable(EnableCap.Blend);
        gl.BlendColor(0, 0, 0, share);
        gl.BlendFunc(BlendingFactor.ConstantAlpha, BlendingFactor.OneMinusConstantAlpha);
        Programs.Whole.Use();
        Programs.Bind(0, picture.Texture);
        Programs.FillPicture();
        Prepare();
    }

    // Draws a part of the kept picture.
    void Keep(Rect part, Color background)
    {
        var (lens, light, time) = (_lens, _light, _time);
        (_lens, _time) = (lens with { Part = part }, _keptTime);
        // What is built or stored while the light changes is so in both pictures.
        if (OldLight > 0 && part != lens.Part) DrawWell(_lightBefore, background, _before);
        DrawWell(light, background, _kept);
        (_lens, _time) = (lens, time);
    }

    void DrawWell(Daylight light, Color background, Frame picture)
    {
        _light = light;
        Frame.Limit(_lens.Part);
        Clear(_sampled.Sized(_lens.Size).Id, background);
        DrawResting(Programs.CalmSea);
        Frame.Copy(_sampled.Id, picture.Sized(_lens.Size).Id, _lens.Part, Frame.Everything);
    }

    // For a camera that adds to the picture of those before it.
    void DrawOver(bool clearDepth)
    {
        _over.Sized(_lens.Size);
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, Gpu.Window);
        if (!SeesAnything()) return;
        if (clearDepth) Gpu.Gl.Clear(Frame.Depth);
        else if (_depths != null) Frame.Stretch(WithoutSamples(_depths).Id, _depths.Size, Frame.Depth);
        _depths = null;
        DrawResting(Programs.Sea);
        DrawMoving();
        foreach (var part in _rough) Frame.Copy(Gpu.Window, _over.Id, part.Grow(2).Cut(_lens.Part));
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, Gpu.Window);
        Smooth(_over);
    }

    // Several samples can be copied, but not stretched.
    Frame WithoutSamples(Frame depths)
    {
        if (depths == _sampled) Frame.Copy(depths.Id, _picture.Sized(depths.Size).Id, new(0, 0, depths.Size.X, depths.Size.Y), Frame.Depth);
        return depths == _sampled ? _picture : depths;
    }

    // Each part is smoothed by itself, so those that overlap are better taken together.
    void Roughen(Rect part)
    {
        for (int i = _rough.Count - 1; i >= 0; i--)
        {
            var both = _rough[i].Join(part);
            if (AreaOf(both) > AreaOf(_rough[i]) + AreaOf(part)) continue;
            _rough.RemoveAt(i);
            part = both;
            i = _rough.Count;
        }
        _rough.Add(part);

        static float AreaOf(Rect part) => part.Width * part.Height;
    }

    bool SeesAnything()
    {
        foreach (var standing in Scenery.All) if (Sees(standing)) return true;
        foreach (var flat in FlatMesh.All) if (_lens.Shows(flat.Object.Layer)) return true;
        foreach (var particles in Particles.All) if (_lens.Shows(particles.Object.Layer)) return true;
        return false;
    }

    // Softens the edges of what was drawn without samples, on its way from the picture to the window.
    void Smooth(Frame picture)
    {
        if (_rough.Count == 0) return;
        Gpu.Gl.Disable(EnableCap.DepthTest);
        Gpu.Gl.Disable(EnableCap.CullFace);
        Programs.Smooth.Use();
        Programs.Smooth.Set("Texel", Vector2.One / _lens.Size);
        Programs.Bind(0, picture.Texture);
        foreach (var part in _rough)
        {
            Frame.Limit(part.Cut(_lens.Part.Grow(-1)));
            Programs.FillPicture();
        }
    }

    void DrawInto(Texture target, Color background)
    {
        DrawAll(_aside.Sized(_lens.Size).Id, background);
        Resolve(target);
    }

    void Resolve(Texture target)
    {
        uint texture = target.Id != 0 ? target.Id : Gpu.Texture(InternalFormat.Rgba8, PixelFormat.Rgba, target.Width, target.Height, default);
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, _intoTexture);
        Gpu.Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, texture, 0);
        Frame.Copy(_aside.Id, _intoTexture, _lens.Part);
        target.Take(texture, target.Width, target.Height);
    }

    /// <summary>Draws one model in rest pose by day into a picture, which stays bound.</summary>
    public void DrawAlone(ModelShape shape, Matrix4x4 world, in Lens lens, Texture target) => DrawPosed(lens, target, pieces =>
    {
        if (shape.Mesh.Load(wait: true)) pieces.Add(shape.Mesh, shape.Mesh.Levels[0].Whole, world, Finish.Plain);
    });

    /// <summary>The same with whatever the caller adds.</summary>
    public void DrawPosed(in Lens lens, Texture target, Action<Pieces> add)
    {
        _lens = lens;
        _light = Daylight.Studio;
        _shown = null;
        _time = 0;
        Prepare();
        Clear(_aside.Sized(lens.Size).Id, Color.Clear);
        add(_pieces);
        DrawPieces();
        Resolve(target);
    }
}
