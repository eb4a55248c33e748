using System.Numerics;

namespace Engine;

/// <summary>
/// Coloured, unlit, see-through triangles that code makes, in the space of their object: placement squares, the edit grid, borders.
/// <c>&lt;flat size="3 2" color="66ff66*0.5"/&gt;</c> is a plate of that many tiles around the origin.
/// </summary>
public sealed class FlatMesh : Component
{
    internal static readonly List<FlatMesh> All = [];

    /// <summary>Three for each triangle.</summary>
    [Authored] List<(Vector3 Place, Color Color)> _corners = [];

    /// <summary>Multiplies the colours of all corners.</summary>
    public Color Color { get; set; } = Color.White;
    /// <summary>It lies on the ground, and grows dark with it.</summary>
    public bool Lit { get; set; }
    /// <summary>Nothing hides it.</summary>
    public bool OnTop { get; set; }

    /// <summary>Replaces everything by one white plate with a stronger rim.</summary>
    public Vector2 Size
    {
        get;
        set
        {
            field = value;
            Clear();
            var area = Rect.Around(default, value).Grow(-.04f);
            Plate(area, 0, Color.White with { A = .6f });
            Border(area, 0, .06f, Color.White);
        }
    }

    internal List<(Vector3 Place, Color Color)> Corners => _corners;

    public void Clear() => _corners.Clear();

    /// <summary>Both of its sides are seen.</summary>
    public void Triangle(Vector3 a, Vector3 b, Vector3 c, Color color) => _corners.AddRange((a, color), (b, color), (c, color));

    /// <summary>A band between two lines that fades from the first to the second: each has a place and a colour at either end.</summary>
    public void Fade((Vector3, Color) from, (Vector3, Color) to, (Vector3, Color) besideTo, (Vector3, Color) besideFrom) =>
        _corners.AddRange(from, to, besideTo, from, besideTo, besideFrom);

    /// <summary>The corners go round.</summary>
    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color)
    {
        Triangle(a, b, c, color);
        Triangle(a, c, d, color);
    }

    /// <summary>A level rectangle over x and z.</summary>
    public void Plate(Rect area, float y, Color color) =>
        Quad(new(area.X0, y, area.Y0), new(area.X0, y, area.Y1), new(area.X1, y, area.Y1), new(area.X1, y, area.Y0), color);

    /// <summary>The tile with this south-west corner, with a gap all round.</summary>
    public void Tile(Vector3 corner, Color color) =>
        Plate(new Rect(corner.X, corner.Z, corner.X + 1, corner.Z + 1).Grow(-.04f), corner.Y, color);

    /// <summary>A band along the inside of a rectangle.</summary>
    public void Border(Rect area, float y, float width, Color color)
    {
        var inner = area.Grow(-width);
        Plate(area with { Y1 = inner.Y0 }, y, color);
        Plate(area with { Y0 = inner.Y1 }, y, color);
        Plate(inner with { X0 = area.X0, X1 = inner.X0 }, y, color);
        Plate(inner with { X0 = inner.X1, X1 = area.X1 }, y, color);
    }

    /// <summary>A band that lies flat.</summary>
    public void Line(Vector3 from, Vector3 to, float width, Color color)
    {
        var side = Vector3.Cross(to - from, Vector3.UnitY);
        if (side == default) return;
        side = Vector3.Normalize(side) * width / 2;
        Quad(from - side, from + side, to + side, to - side, color);
    }

    protected override void OnEnable() => All.Add(this);
    protected override void OnDisable() => All.Remove(this);
}
