using System.Numerics;

namespace Engine;

/// <summary>How a picture is shown in part: not at all, to one side, or around like a clock's hand.</summary>
public enum FillWay { None, Right, Left, Up, Down, Clock }

/// <summary>A picture of an atlas. Those with slices stretch to any size, others keep their proportions.</summary>
public class Sprite : Widget
{
    [Authored] string _image = "";
    [Authored] FillWay _way;
    [Authored] float _amount = 1;
    [Authored] bool _flip, _bright, _solid, _stretch;
    [Authored] Color? _lowerColor;

    /// <summary>Where <see cref="Image"/> is looked up; without one nothing is drawn.</summary>
    public Atlas? Atlas { get; set { if (field != value) { field = value; ContentChanged(); } } } = Atlas.Main;

    /// <summary>The picture's name; none or an unknown one draws nothing.</summary>
    public string Image
    {
        get => _image;
        set
        {
            value ??= "";
            if (_image == value) return;
            _image = value;
            ContentChanged();
            if (Gpu.Ready && Canvas != null) Icon?.Prepare();
        }
    }

    /// <summary>Which way the picture is filled by <see cref="Amount"/>.</summary>
    public FillWay Way { get => _way; set { if (_way != value) { _way = value; Changed(); } } }

    /// <summary>The part that is shown, 0 to 1. A sliced picture gets shorter, another one is cut off.</summary>
    public float Amount
    {
        get => _amount;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_amount == value) return;
            _amount = value;
            Changed();
        }
    }

    public bool Flip { get => _flip; set { if (_flip != value) { _flip = value; Changed(); } } }

    /// <summary>Drawn brighter, as under the pointer.</summary>
    public bool Bright { get => _bright; set { if (_bright != value) { _bright = value; Changed(); } } }

    /// <summary>Fills the rectangle with the plain colour.</summary>
    public bool Solid { get => _solid; set { if (_solid != value) { _solid = value; Changed(); } } }

    /// <summary>Fills the rectangle instead of keeping the picture's proportions.</summary>
    public bool Stretch { get => _stretch; set { if (_stretch != value) { _stretch = value; Changed(); } } }

    /// <summary>The lower colour of a gradient that begins with <see cref="Widget.Color"/>.</summary>
    public Color? LowerColor { get => _lowerColor; set { if (_lowerColor != value) { _lowerColor = value; Changed(); } } }

    Icon? Icon => Atlas?.Find(_image);

    public override Vector2 NaturalSize(float limit) => Icon?.Size ?? Vector2.Zero;

    public override bool ReadAttribute(string name, string text, Values values)
    {
        if (name == "image" && text != "" && !Atlas.Main.Has(text)) throw new FormatException($"no picture '{text}'{Fault.Near(text, Atlas.Main.Names)}");
        return base.ReadAttribute(name, text, values);
    }

    protected override void Fill(WidgetMesh mesh)
    {
        var rect = Rect;
        Rgba top = Tint, bottom = _lowerColor ?? Tint;
        if (_solid)
        {
            var (part, region) = Part(rect, Atlas.White);
            mesh.Quad(part, region, top, bottom);
            if (bottom.A == 255) mesh.Opaque = (part, default);
        }
        else if (Icon is { } icon && rect.Width >= 1 && rect.Height >= 1)
        {
            if (icon.Slice != default) Sliced(mesh, rect, icon, top, bottom);
            else
            {
                if (!_stretch) rect = Rect.Around(rect.Center, icon.Size * MathF.Min(rect.Width / icon.Size.X, rect.Height / icon.Size.Y));
                if (!icon.TryAt(Pixels(rect.Width), Pixels(rect.Height), out var region)) World.Post(Changed);
                if (region.Width == 0) return;
                if (_way == FillWay.Clock && _amount < 1) Pie(mesh, rect, region, top);
                else
                {
                    var (part, cut) = Part(rect, region);
                    mesh.Quad(part, cut, top, bottom);
                }
            }
        }
        if (_bright) foreach (ref var v in mesh.Vertices.AsSpan(0, mesh.Count)) v.Bright = 34;
        if (_flip) Mirror(mesh, rect.X0 + rect.X1);
    }

    int Pixels(float units) => (int)MathF.Round(units * Grain);

    static void Mirror(WidgetMesh mesh, float sum)
    {
        var v = mesh.Vertices;
        for (int i = 0; i < mesh.Count; i++) v[i].Place.X = sum - v[i].Place.X;
        for (int i = 0; i < mesh.Count; i += 4) (v[i], v[i + 1], v[i + 2], v[i + 3]) = (v[i + 3], v[i + 2], v[i + 1], v[i]);
    }

    void Sliced(WidgetMesh mesh, Rect r, Icon icon, Rgba top, Rgba bottom)
    {
        var slice = icon.Slice;
        if (_way is not (FillWay.None or FillWay.Clock))
        {
            if (_amount <= 0) return;
            float borders = _way is FillWay.Right or FillWay.Left ? (slice.X + slice.Z) / r.Width : (slice.Y + slice.W) / r.Height;
            r = r.Filled(_way, MathF.Max(_amount, MathF.Min(1, borders)));
        }
        var region = icon.At(Pixels(icon.Size.X), Pixels(icon.Size.Y));
        // Where there is not enough room, the borders shrink.
        float kx = MathF.Min(1, r.Width / (slice.X + slice.Z)), ky = MathF.Min(1, r.Height / (slice.Y + slice.W));
        Span<float> x = [r.X0, r.X0 + slice.X * kx, r.X1 - slice.Z * kx, r.X1], y = [r.Y1, r.Y1 - slice.Y * ky, r.Y0 + slice.W * ky, r.Y0];
        float du = (region.U1 - region.U0) / icon.Size.X, dv = (region.V1 - region.V0) / icon.Size.Y;
        Span<float> u = [region.U0, region.U0 + slice.X * du, region.U1 - slice.Z * du, region.U1];
        Span<float> v = [region.V0, region.V0 + slice.Y * dv, region.V1 - slice.W * dv, region.V1];
        var (wide, tall) = icon.Opaque(region);
        if (bottom.A == 255) mesh.Opaque = (wide ? new(x[0], y[2], x[3], y[1]) : default, tall ? new(x[1], y[3], x[2], y[0]) : default);
        for (int row = 0; row < 3; row++)
        {
            if (y[row] - y[row + 1] < .01f) continue;
            Rgba above = Rgba.Lerp(top, bottom, (r.Y1 - y[row]) / r.Height), below = Rgba.Lerp(top, bottom, (r.Y1 - y[row + 1]) / r.Height);
            for (int column = 0; column < 3; column++)
            {
                float width = x[column + 1] - x[column];
                if (width < .01f) continue;
                int times = icon.Tile && column == 1 ? Math.Max(1, (int)MathF.Round(width / (icon.Size.X - slice.X - slice.Z))) : 1;
                for (int k = 0; k < times; k++)
                    mesh.Quad(new(x[column] + width * k / times, y[row + 1], x[column] + width * (k + 1) / times, y[row]),
                        region with { U0 = u[column], V0 = v[row], U1 = u[column + 1], V1 = v[row + 1] }, above, below);
            }
        }
    }

    // The shown part of a picture without slices.
    (Rect, Region) Part(Rect r, Region source)
    {
        var part = new Rect(source.U0, source.V1, source.U1, source.V0).Filled(_way, _amount);      // v points down
        return (r.Filled(_way, _amount), source with { U0 = part.X0, V0 = part.Y1, U1 = part.X1, V1 = part.Y0 });
    }

    // From twelve o'clock on, as triangles around the centre; each ends at a corner or at the middle of a side.
    void Pie(WidgetMesh mesh, Rect r, Region source, Rgba color)
    {
        var half = r.Size / 2;
        var middle = new WidgetVertex
        {
            Place = r.Center,
            Source = new((source.U0 + source.U1) / 2, (source.V0 + source.V1) / 2),
            Color = color,
            Page = (byte)source.Page,
        };
        for (float begin = 0; begin < _amount;)
        {
            float end = MathF.Min(_amount, (MathF.Floor(begin * 8 + 1e-4f) + 1) / 8);
            var q = mesh.Add();
            (q[0], q[1], q[2], q[3]) = (middle, At(end), At(begin), middle);
            begin = end;
        }

        WidgetVertex At(float turn)
        {
            var (x, y) = MathF.SinCos(turn * MathF.Tau);
            var way = new Vector2(x, y) / MathF.Max(MathF.Abs(x), MathF.Abs(y));
            var point = new Vector2(source.U0 + (way.X + 1) / 2 * (source.U1 - source.U0), source.V0 + (1 - way.Y) / 2 * (source.V1 - source.V0));
            return middle with { Place = r.Center + way * half, Source = point };
        }
    }
}
