using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

sealed unsafe partial class Renderer
{
    /// <summary>What the card has of a ground.</summary>
    sealed record Landscape(Ground Ground, Map Map, LandMesh Mesh, LandLight Light, bool Unshaded = false);

    // A joint that moves would pass through the shadow of its own rest pose.
    const float JointBias = .3f, OutlinePixels = 2.4f;

    readonly Pieces _pieces = new();
    readonly Veils _veils = new();
    readonly uint _noise = Programs.MakeNoise(), _noShadows = MakeNoShadows();
    readonly uint _noLamps = Gpu.Texture(InternalFormat.Rgba8, PixelFormat.Rgba, 1, 1, [0, 0, 0, 0]);
    Landscape? _land;
    uint _growth;

    // The picture that is being drawn; _shown is null when the camera does not show the ground.
    Landscape? _shown;
    Lens _lens;
    Daylight _light;
    float _time;
    int _level;
    uint _casting = ~0u;
    bool _rehearsed;

    static uint MakeNoShadows()
    {
        ushort farthest = ushort.MaxValue;
        return LandLight.MakeShadowMap(1, 1, &farthest);
    }

    /// <summary>
    /// Does a part of what the first picture of a town takes, while something else hides the window. False once nothing is left of it.
    /// </summary>
    public bool PrepareNext(Camera camera)
    {
        if (Ground.Current is not { Map: { Width: > 0 } map } ground || !camera.Shows(ground.Object.Layer)) return false;
        if (Scenery.LoadSome()) return true;
        bool isNew = !HasLand(map);
        Scenery.IsPictureHeld = false;
        Scenery.Renew();
        _lens = Lens.Of(camera, camera.Pixels);
        Gpu.Gl.ActiveTexture(TextureUnit.Texture0);
        Gpu.Gl.DepthMask(true);
        Gpu.Gl.Disable(EnableCap.Blend);
        FollowLand(shown: true, inWindow: true);
        Scenery.StaleShadows.Clear();
        bool more = isNew || _land!.Light.RenewPiece(_lens) || Rehearse() || !Gpu.Software && Programs.PrepareNext();
        Gpu.Gl.Disable(EnableCap.ScissorTest);
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, Gpu.Window);
        return more;
    }

    // What only a building in the hand needs, such as its outline, is drawn once into a corner that the loading picture hides:
    // its shaders would hold up the frame in which the player first takes one up.
    bool Rehearse()
    {
        if (_rehearsed || Scenery.All.Find(static standing => standing.Mesh != null) is not { } any) return false;
        _rehearsed = true;
        _light = Light.Shown;
        Prepare();
        Frame.Stretch(_picture.Sized(_lens.Size).Id, _lens.Size, Frame.Depth);
        Frame.Limit(new(0, 0, 1, 1));
        any.AddWhole(_pieces, _level, any.Finish);
        DrawPieces();
        SeeThrough(true);
        Gpu.Gl.Disable(EnableCap.DepthTest);
        DrawOutline(any);
        SeeThrough(false);
        _rough.Clear();
        Frame.Copy(Gpu.Window, _over.Sized(_lens.Size).Id, new(0, 0, 1, 1));
        return true;
    }

    Landscape? RenewLand(bool shown, bool inWindow)
    {
        FollowLand(shown, inWindow);
        if (inWindow) Scenery.IsPictureHeld = shown && _land!.Light.Turning && IsHeld(_lens) && _land.Light.RenewPiece(_lens);
        if (!shown) return null;
        if (inWindow && (Scenery.IsPictureHeld || _land!.Light.Turning && IsSunVeiled && _land.Light.RenewPiece(_lens))) return _land;
        if (!_land!.Light.Renew(_lens) && inWindow && Scenery.LeftPictures.Count == 0) _land.Light.RenewElsewhere();
        return _land;
    }

    // A picture that is kept can stay until all shadows have followed the sun, a piece in each frame.
    bool IsHeld(Lens lens) => !Screen.Photographed && _rested == RestFrames && _missing.Empty && _keptFor?.Lens == WithGuests(lens);

    // Where each picture is drawn anew, the sun turns behind its veil: no shadow is seen then, and all may follow it, a piece in each frame.
    bool IsSunVeiled => !Gpu.Software && !Screen.Photographed && _light.Sun.X < .05f;

    void FollowLand(bool shown, bool inWindow)
    {
        var ground = Ground.Current;
        if (ground?.Map == null)
        {
            _land?.Light.Leave();
            return;
        }
        if (_land != null && _land.Map != ground.Map)
        {
            _land.Mesh.Dispose();
            _land.Light.Dispose();
            _land = null;
        }
        // Another town on the same map has other shadows, but the same land.
        if (_land != null && _land.Ground != ground) _land = _land with { Ground = ground };
        _land?.Light.StandOn(ground);
        if (shown) _land ??= MakeLand(ground, ground.Map);
        if (shown && _land!.Unshaded != ground.Unshaded) _land = _land with { Unshaded = ground.Unshaded };
        // What is in the hand is drawn by a camera of its own, but its shadow lies on the land.
        if (shown && inWindow) _casting = _lens.Mask | 1u << Layers.Overlay;
        _land?.Light.Follow(Light.Shown.ToSun, _casting);
    }

    public bool HasLand(Map map) => _land?.Map == map;

    Landscape MakeLand(Ground ground, Map map)
    {
        var (mesh, picture) = map.Built.GetAwaiter().GetResult();
        mesh.Send();
        map.ForgetBuilt();
        if (_growth == 0) _growth = Growth.MakeTexture();
        return new(ground, map, mesh, new(ground, picture, mesh, _pieces));
    }

    // A building in the hand keeps its shades, although its camera does not draw the land.
    LandLight? LightOfLand => _shown != null || _lens.Shows(Layers.Overlay) ? _land?.Light : null;

    // Whatever has drawn before may have left any state.
    void Prepare()
    {
        var gl = Gpu.Gl;
        gl.Viewport(0, 0, (uint)_lens.Size.X, (uint)_lens.Size.Y);
        gl.Disable(EnableCap.ScissorTest);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        gl.PolygonOffset(-.7f, -2);
        Programs.Bind(Programs.NoiseUnit, _noise);
        Programs.Bind(Programs.GrowthUnit, _growth);
        Programs.Bind(Programs.GroundUnit, LightOfLand?.Texture ?? _noLamps);
        Programs.Bind(Programs.SunUnit, LightOfLand?.ShadowMap ?? _noShadows);
        SeeThrough(false);
    }

    static void SeeThrough(bool on)
    {
        Switch(EnableCap.DepthTest, true);
        Switch(EnableCap.Blend, on);
        Switch(EnableCap.PolygonOffsetFill, on);
        Switch(EnableCap.CullFace, !on);
        Gpu.Gl.DepthMask(!on);
    }

    static void Switch(EnableCap what, bool on)
    {
        if (on) Gpu.Gl.Enable(what);
        else Gpu.Gl.Disable(what);
    }

    Shader Lit(Shader shader)
    {
        shader.Use();
        LightOfLand?.Use(shader);
        shader.Set("View", _lens.View);
        shader.Set("Eye", _lens.Eye);
        shader.Set("ToSun", _light.ToSun);
        shader.Set("SunColour", _light.Sun);
        shader.Set("SkyColour", _light.Sky);
        shader.Set("FillColour", _light.Fill);
        shader.Set("BounceColour", _light.Bounce);
        shader.Set("FogColour", _light.Fog);
        shader.Set("Night", _light.Night);
        shader.Set("Moon", _light.Moon);
        shader.Set("Lamps", MathF.Pow(_light.Night, 3));        // windows shine before lamps make pools
        shader.Set("Time", _time);
        shader.Set("FogStart", _shown == null ? 1e6f : _lens.Focus * 1.07f);
        shader.Set("Pixel", _lens.Focus / _lens.Zoom);
        return shader;
    }

    void DrawPieces(float opacity = 1)
    {
        if (_pieces.Empty) return;
        var shader = Lit(Programs.Model.At(_light));
        if (Gpu.Software) shader.Set("Time", 0f);       // trees cannot sway in a kept picture, so they do not start when the camera does
        shader.Set("Bias", _level == 2 ? .08f : .02f);      // plain far roofs lie a little below the ones that cast the shadow
        shader.Set("Opacity", opacity);
        _pieces.Draw(shader);
        _pieces.Clear();
    }

    bool Sees(Standing standing) =>
        standing.Mesh != null && _lens.Shows(standing.Stance.Layer) && _lens.Sees(standing.Posed ? standing.Bounds.Grow(1) : standing.Bounds);

    // The land has few corners and many dear pixels. A processor fills them while the corners of the models are placed, a card only where no
    // model hides them.
    void DrawResting(Programs.ByHour sea)
    {
        if (Gpu.Software) DrawLand(sea);
        foreach (var standing in Scenery.All)
            if (standing.Kept && Sees(standing)) standing.AddFixed(_pieces, _level, _lens.Eye);
        DrawPieces();
        if (!Gpu.Software) DrawLand(sea);
    }

    void DrawLand(Programs.ByHour sea)
    {
        if (_shown == null) return;
        float unshaded = _shown.Unshaded ? 1 : 0;
        Lit(Programs.Masonry.At(_light)).Set("Unshaded", unshaded);
        _shown.Mesh.Draw(LandPart.Masonry, _lens);
        Lit(Programs.Floors.At(_light)).Set("Unshaded", unshaded);
        _shown.Mesh.Draw(LandPart.Floors, _lens);
        Lit(Programs.Soil.At(_light)).Set("Unshaded", unshaded);
        _shown.Mesh.Draw(LandPart.Soil, _lens);
        Lit((_shown.Ground.Waves ? sea : Programs.CalmSea).At(_light));
        _shown.Mesh.DrawSea();
        Gpu.StartFilling();
    }

    void DrawSurf()
    {
        if (_shown == null || !_shown.Ground.Waves) return;
        SeeThrough(true);
        Lit(Programs.Surf.At(_light));
        _shown.Mesh.DrawSurf();
        Gpu.StartFilling();
        SeeThrough(false);
    }

    void DrawMoving()
    {
        foreach (var standing in Scenery.All)
        {
            if (standing is { Kept: true, Posed: false } || standing.Finish.Tint.A < 1 || !Sees(standing)) continue;
            var drawn = standing.Kept ? Bounds.Nothing : standing.Bounds;
            // From afar a figure is a few dozen pixels high, whatever is drawn of its fingers.
            int level = _level > 0 && standing.Stance.Shape!.IsFigure ? 2 : _level;
            if (!standing.Kept) standing.AddFixed(_pieces, level, _lens.Eye);
            if (standing.Posed)
                drawn = drawn.Join(standing.AddJoints(_pieces, level, standing.Finish with { Bias = standing.Settled ? JointBias : 0 }));
            if (!drawn.Empty) Roughen(_lens.Pixels(drawn));
            if (_shown != null && standing is { Settled: false, Stance.Shadow: true } && !IsCarried(standing))
                _veils.AddShadow(standing, _shown.Map, _light);
        }
        AddCrowds();
        DrawPieces();
        SeeThrough(true);
        DrawFlats(onTop: false);
        DrawPlacards();
        DrawGhosts();
        _veils.AddParticles(_lens, _light);
        _veils.Draw(_lens);
        Gpu.Gl.Disable(EnableCap.DepthTest);
        foreach (var standing in Scenery.All)
            if (standing.Model.Outline.A > 0 && Sees(standing)) DrawOutline(standing);
        DrawFlats(onTop: true);
        SeeThrough(false);
        Gpu.Gl.Disable(EnableCap.CullFace);
    }

    void DrawFlats(bool onTop)
    {
        foreach (var flat in FlatMesh.All)
        {
            if (flat.OnTop != onTop || !_lens.Shows(flat.Object.Layer)) continue;
            var drawn = _veils.AddFlat(flat, _lens, _light);
            // Smoothing a grid over the whole town would blur the town.
            if (!drawn.Empty && drawn.Size.Length() < 12) Roughen(_lens.Pixels(drawn));
        }
        _veils.Draw(_lens);
    }

    // A hat or a passenger has no shadow of its own; a plane that rolls away from its airport has.
    static bool IsCarried(Standing standing) => standing.Model.Object.Parent?.GetInParents<Model>() is { } carrier
        && (standing.Stance.Shape!.IsFigure || carrier.Standing is not { Settled: true });

    // Depths first, so that only the front of a see-through model shows.
    void DrawGhosts()
    {
        foreach (var standing in Scenery.All)
        {
            if (standing.Finish.Tint.A is <= 0 or >= 1 || !Sees(standing)) continue;
            SeeThrough(false);
            Gpu.Gl.Enable(EnableCap.Blend);
            standing.AddWhole(_pieces, _level, standing.Finish);
            DrawPieces(0);
            Gpu.Gl.DepthFunc(DepthFunction.Lequal);
            standing.AddWhole(_pieces, _level, standing.Finish);
            DrawPieces(standing.Finish.Tint.A);
            Gpu.Gl.DepthFunc(DepthFunction.Less);
            SeeThrough(true);
        }
    }

    // Marks the model in the stencil, then draws it moved a little in six directions around the mark.
    void DrawOutline(Standing standing)
    {
        var (gl, shader, color) = (Gpu.Gl, Lit(Programs.Outline), standing.Model.Outline);
        standing.AddWhole(_pieces, _level, Finish.Plain);
        gl.Clear(ClearBufferMask.StencilBufferBit);
        gl.Enable(EnableCap.StencilTest);
        gl.StencilFunc(StencilFunction.Notequal, 1, 255);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Replace);
        for (int pass = 0; pass <= 6; pass++)
        {
            var (sine, cosine) = MathF.SinCos(pass * MathF.Tau / 6);
            shader.Set("Ink", pass == 0 ? default : (color with { A = 1 }).Vector * color.A);
            shader.Set("Aside", pass == 0 ? default : new Vector2(cosine, sine) * OutlinePixels * 2 / _lens.Size);
            _pieces.Draw(shader);
        }
        gl.Disable(EnableCap.StencilTest);
        _pieces.Clear();
        Roughen(_lens.Pixels(standing.Bounds));
    }
}
