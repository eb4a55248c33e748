using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Turns the widgets of one canvas into quads on the screen. Only what has changed is built anew, what lies under opaque areas is
/// left out, and while little changes the finished picture is kept.
/// </summary>
sealed class Painter
{
    const float Large = 6000;           // pixels from which it pays to leave out what is hidden
    const int MostCorners = 8, MostPieces = 3;      // of a turned quad that a panel trims

    static int _clock;

    readonly Batch _batch = new();
    Surface? _surface;
    readonly List<Widget> _order = [];
    readonly List<(Rect Area, int Order)> _covers = [];
    WidgetVertex[] _now = new WidgetVertex[4096], _before = new WidgetVertex[4096], _seen = new WidgetVertex[4096];
    int _count, _seenCount, _time = -1, _generation = -1, _orderVersion = -1, _calm;
    Vector2 _pixels;
    Rect _changed;

    /// <summary>Draws a canvas over the window. Large or steady changes go straight there, small ones into the kept picture.</summary>
    public void Draw(Canvas canvas)
    {
        Update(canvas);
        _surface ??= new();
        _surface.Resize(_pixels);
        bool large = !_changed.Empty && _changed.Width * _changed.Height > _pixels.X * _pixels.Y * .3f;
        if (large) (_calm, _surface.Valid) = (0, false);
        else if (!_surface.Valid && ++_calm < 4) large = true;
        if (large)
        {
            _batch.Draw(_pixels);
            return;
        }
        if (!_surface.Valid) _changed = new(0, 0, _pixels.X, _pixels.Y);
        if (!_changed.Empty)
        {
            _surface.Redraw(_batch, _changed);
            _surface.Map(_seen.AsSpan(0, _seenCount), _covers);
        }
        _surface.Copy();
    }

    /// <summary>Draws a canvas into a camera's picture, where it moves all the time.</summary>
    public void DrawMoving(Canvas canvas)
    {
        Update(canvas);
        _batch.Draw(_pixels);
    }

    void Update(Canvas canvas)
    {
        _changed = Rect.Nothing;
        bool anew = _generation != AtlasPages.Generation || _pixels != canvas.Pixels || Screen.Photographed;
        _generation = AtlasPages.Generation;
        _pixels = canvas.Pixels;
        Gpu.Gl.Disable(EnableCap.ScissorTest);
        Gpu.Gl.Viewport(0, 0, (uint)_pixels.X, (uint)_pixels.Y);
        if (!anew && !canvas.Dirty) return;
        if (anew) foreach (var widget in canvas.Order) widget.FillDirty = true;
        Rebuild(canvas);
        if (anew) _changed = new(0, 0, _pixels.X, _pixels.Y);
    }

    void Rebuild(Canvas canvas)
    {
        if (_orderVersion != canvas.OrderVersion) TakeOrder(canvas);
        (_now, _before) = (_before, _now);
        int last = _time;
        _time = ++_clock;
        _count = 0;
        _covers.Clear();
        for (int i = 0; i < _order.Count; i++)
        {
            var widget = _order[i];
            int first = _count;
            bool known = widget.Painted == last;
            if (widget.FillDirty || widget.PlaceDirty || !known)
            {
                if (known) Note(_before.AsSpan(widget.First, widget.Length));
                widget.PlaceDirty = false;
                Emit(widget, canvas);
                Note(_now.AsSpan(first, _count - first));
            }
            else
            {
                Reserve(widget.Length);
                Array.Copy(_before, widget.First, _now, _count, widget.Length);
                _count += widget.Length;
            }
            (widget.First, widget.Length, widget.Painted) = (first, _count - first, _time);
            if (Area(widget.Cover.Wide) > Large) _covers.Add((widget.Cover.Wide, i));
            if (Area(widget.Cover.Tall) > Large) _covers.Add((widget.Cover.Tall, i));
        }
        DropHidden();
        _batch.Upload(_seen.AsSpan(0, _seenCount));
    }

    static float Area(Rect r) => r.Empty ? 0 : r.Width * r.Height;

    // Where the order differs from the last one, the picture changes; a common start and end stay as they are.
    void TakeOrder(Canvas canvas)
    {
        _orderVersion = canvas.OrderVersion;
        var now = canvas.Order;
        int same = 0, end = 0, most = Math.Min(now.Count, _order.Count);
        while (same < most && ReferenceEquals(now[same], _order[same])) same++;
        while (end < most - same && ReferenceEquals(now[^(end + 1)], _order[^(end + 1)])) end++;
        for (int i = same; i < _order.Count - end; i++)
            if (_order[i].Painted == _time) Note(_now.AsSpan(_order[i].First, _order[i].Length));
        for (int i = same; i < now.Count - end; i++) now[i].PlaceDirty = true;
        _order.Clear();
        for (int i = 0; i < now.Count; i++) _order.Add(now[i]);
    }

    void Note(ReadOnlySpan<WidgetVertex> vertices)
    {
        foreach (ref readonly var v in vertices) _changed = _changed.Join(new(v.Place.X, v.Place.Y, v.Place.X, v.Place.Y));
    }

    void Reserve(int vertices)
    {
        if (_count + vertices > _now.Length) Array.Resize(ref _now, Math.Max(_now.Length * 2, _count + vertices));
    }

    void Emit(Widget widget, Canvas canvas)
    {
        var (alpha, grey) = widget.Shade();
        widget.Cover = default;
        if (alpha <= 0) return;
        var mesh = widget.Mesh();
        if (mesh.Count == 0) return;
        var m = canvas.PlaceOf(widget);
        float grain = canvas.Grain;
        bool upright = MathF.Abs(m.M12) + MathF.Abs(m.M21) < 1e-4f;
        if (upright) m.M12 = m.M21 = 0;
        // Crisp edges where nothing is scaled or turned.
        bool snap = upright && MathF.Abs(m.M11 - grain) + MathF.Abs(m.M22 - grain) < 1e-3f;
        if (snap) m.M11 = m.M22 = grain;
        if (snap && widget is Label) m.Translation = new(Canvas.Whole(m.M31), Canvas.Whole(m.M32));
        int part = (int)(MathF.Min(alpha, 1) * 256);
        var clip = widget.Panel?.ClipPixels ?? Rect.Everything;
        if (part == 256 && upright) widget.Cover = (Covered(mesh.Opaque.Wide, m).Cut(clip), Covered(mesh.Opaque.Tall, m).Cut(clip));
        for (int i = 0; i < mesh.Count; i += 4)
        {
            // An upright widget, too, may have turned quads: a filled ring, a slanted stripe.
            Reserve(4 * MostPieces);
            var quad = _now.AsSpan(_count, 4);
            mesh.Vertices.AsSpan(i, 4).CopyTo(quad);
            foreach (ref var v in quad)
            {
                v.Place = Vector2.Transform(v.Place, m);
                if (snap) v.Place = new(Canvas.Whole(v.Place.X), Canvas.Whole(v.Place.Y));
                int a = v.Color.A * part >> 8;
                if (grey) v.Color = Faded(v.Color);
                v.Color = new((byte)(v.Color.R * a / 255), (byte)(v.Color.G * a / 255), (byte)(v.Color.B * a / 255), (byte)a);
                if (grey) v.Grey = 255;
            }
            if (!IsUpright(quad)) _count += TrimTurned(quad, clip, _now.AsSpan(_count));
            else if (Cut(quad, clip)) _count += 4;
        }
    }

    // The shader greys the picture; this is for its tint, such as the outline of a text.
    static Rgba Faded(Rgba tint)
    {
        byte light = (byte)((tint.R * 3 + tint.G * 6 + tint.B) / 10);
        return new(light, light, light, tint.A);
    }

    // Whole pixels only; a mirrored widget is not worth the trouble.
    static Rect Covered(Rect r, Matrix3x2 m)
    {
        if (r == default) return r;
        Vector2 a = Vector2.Transform(new(r.X0, r.Y0), m), b = Vector2.Transform(new(r.X1, r.Y1), m);
        return new(MathF.Ceiling(a.X - .01f), MathF.Ceiling(a.Y - .01f), MathF.Floor(b.X + .01f), MathF.Floor(b.Y + .01f));
    }

    static bool IsUpright(ReadOnlySpan<WidgetVertex> q) =>
        q[0].Place.X == q[1].Place.X && q[1].Place.Y == q[2].Place.Y && q[2].Place.X == q[3].Place.X && q[3].Place.Y == q[0].Place.Y;

    static Rect Around(ReadOnlySpan<WidgetVertex> q)
    {
        Vector2 a = Vector2.Min(q[1].Place, q[3].Place), b = Vector2.Max(q[1].Place, q[3].Place);
        return new(a.X, a.Y, b.X, b.Y);
    }

    /// <summary>Trims an upright quad to the panel's region; false if nothing is left.</summary>
    static bool Cut(Span<WidgetVertex> quad, Rect clip)
    {
        var all = Around(quad);
        var kept = all.Cut(clip);
        if (kept.Empty) return false;
        if (kept != all) Trim(quad, kept);
        return true;
    }

    /// <summary>What is left of a turned quad within the panel's region has up to eight corners: it becomes up to three quads.</summary>
    /// <returns>How many vertices they have.</returns>
    static int TrimTurned(ReadOnlySpan<WidgetVertex> quad, Rect clip, Span<WidgetVertex> to)
    {
        Span<WidgetVertex> corners = stackalloc WidgetVertex[MostCorners], next = stackalloc WidgetVertex[MostCorners];
        quad.CopyTo(corners);
        int count = quad.Length;
        for (int edge = 0; edge < 4; edge++)
        {
            int kept = 0;
            for (int i = 0; i < count; i++)
            {
                WidgetVertex a = corners[i], b = corners[(i + 1) % count];
                float within = Within(a.Place, clip, edge), then = Within(b.Place, clip, edge);
                if (within >= 0) next[kept++] = a;
                if (within >= 0 != then >= 0) next[kept++] = Between(a, b, within / (within - then));
            }
            next[..kept].CopyTo(corners);
            count = kept;
        }
        // What fills the whole region must not pass for an upright quad, whose picture is upright, too.
        int first = count == 4 && IsUpright(corners) ? 1 : 0, made = 0;
        for (int i = 1; i < count - 1; i += 2)
            foreach (int corner in (ReadOnlySpan<int>)[0, i, i + 1, Math.Min(i + 2, count - 1)])
                to[made++] = corners[(first + corner) % count];
        return made;
    }

    /// <summary>How far a place lies on the inner side of one of the region's edges.</summary>
    static float Within(Vector2 place, Rect region, int edge) => edge switch
    {
        0 => place.X - region.X0,
        1 => region.X1 - place.X,
        2 => place.Y - region.Y0,
        _ => region.Y1 - place.Y,
    };

    static WidgetVertex Between(WidgetVertex a, WidgetVertex b, float part) => a with
    {
        Place = Vector2.Lerp(a.Place, b.Place, part),
        Source = Vector2.Lerp(a.Source, b.Source, part),
        Color = Rgba.Lerp(a.Color, b.Color, part),
    };

    /// <summary>Reduces an upright quad to a part of itself; the picture and the colours follow.</summary>
    static void Trim(Span<WidgetVertex> quad, Rect to)
    {
        WidgetVertex a = quad[1], b = quad[3];
        var size = b.Place - a.Place;           // negative where the widget is mirrored
        var (x0, x1) = size.X > 0 ? (to.X0, to.X1) : (to.X1, to.X0);
        var (y0, y1) = size.Y > 0 ? (to.Y0, to.Y1) : (to.Y1, to.Y0);
        float left = (x0 - a.Place.X) / size.X, right = (x1 - a.Place.X) / size.X, low = (y0 - a.Place.Y) / size.Y, high = (y1 - a.Place.Y) / size.Y;
        var span = b.Source - a.Source;
        float u0 = a.Source.X + left * span.X, u1 = a.Source.X + right * span.X, v0 = a.Source.Y + low * span.Y, v1 = a.Source.Y + high * span.Y;
        var (bottom, top) = a.Color == b.Color ? (a.Color, b.Color) : (Rgba.Lerp(a.Color, b.Color, low), Rgba.Lerp(a.Color, b.Color, high));
        (quad[0].Place, quad[0].Source, quad[0].Color) = (new(x0, y1), new(u0, v1), top);
        (quad[1].Place, quad[1].Source, quad[1].Color) = (new(x0, y0), new(u0, v0), bottom);
        (quad[2].Place, quad[2].Source, quad[2].Color) = (new(x1, y0), new(u1, v0), bottom);
        (quad[3].Place, quad[3].Source, quad[3].Color) = (new(x1, y1), new(u1, v1), top);
    }

    // Filling pixels is the cost of a popup over the town: what lies under opaque areas further in front is left out.
    void DropHidden()
    {
        _seenCount = 0;
        _batch.Clear();
        int front = 0;
        for (int i = 0; i < _order.Count; i++)
        {
            var widget = _order[i];
            int before = _seenCount;
            while (front < _covers.Count && _covers[front].Order <= i) front++;
            for (int q = 0; q < widget.Length; q += 4) Keep(_now.AsSpan(widget.First + q, 4), front);
            if (_seenCount > before) _batch.Add(widget.Source, widget is Sprite { Solid: true }, (_seenCount - before) / 4);
        }
    }

    void Keep(ReadOnlySpan<WidgetVertex> quad, int front)
    {
        if (front < _covers.Count && IsUpright(quad))
        {
            var all = Around(quad);
            for (int k = front; k < _covers.Count; k++)
            {
                var cover = _covers[k].Area;
                if (!cover.Meets(all)) continue;
                if (cover.Contains(all)) return;
                var hidden = all.Cut(cover);
                if (Area(hidden) < Large) continue;
                Piece(quad, all with { Y1 = hidden.Y0 }, k + 1);
                Piece(quad, all with { Y0 = hidden.Y1 }, k + 1);
                Piece(quad, hidden with { X0 = all.X0, X1 = hidden.X0 }, k + 1);
                Piece(quad, hidden with { X0 = hidden.X1, X1 = all.X1 }, k + 1);
                return;
            }
        }
        if (_seenCount + 4 > _seen.Length) Array.Resize(ref _seen, _seen.Length * 2);
        quad.CopyTo(_seen.AsSpan(_seenCount));
        _seenCount += 4;
    }

    void Piece(ReadOnlySpan<WidgetVertex> quad, Rect part, int front)
    {
        if (part.Empty) return;
        Span<WidgetVertex> piece = stackalloc WidgetVertex[4];
        quad.CopyTo(piece);
        Trim(piece, part);
        Keep(piece, front);
    }
}
