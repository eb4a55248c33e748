using System.Numerics;

namespace Engine;

/// <summary>
/// A group of widgets that is one unit in the draw order of the panel around it. It can clip: then only what lies in its region is
/// seen and can be pressed. The region is the panel's rectangle, moved by <see cref="ClipOffset"/>.
/// </summary>
public class Panel : Widget
{
    [Authored] bool _clip;
    [Authored] Vector2 _offset;

    internal readonly List<Widget> Items = [];
    internal Rect ClipPixels = Rect.Everything;

    public bool Clip { get => _clip; set { if (_clip != value) { _clip = value; ClipChanged(); } } }

    /// <summary>Moves the region inside the panel. A scroll view keeps it opposite to the panel's own position.</summary>
    public Vector2 ClipOffset
    {
        get => _offset;
        set
        {
            if (_offset == value) return;
            _offset = value;
            ClipChanged();
            ClipMoved?.Invoke(this);
        }
    }

    /// <summary>Raised when the region has moved over the content.</summary>
    public event Action<Panel>? ClipMoved;

    /// <summary>The region as it lies now.</summary>
    public Rect ClipRect => Rect.Move(_offset);

    public override Rect Area => _clip ? ClipRect : Rect;

    /// <summary>
    /// How far content with these bounds must move so that no room stays empty that it could fill. Content that fits is put to the left and the
    /// top.
    /// </summary>
    public Vector2 Constrain(Rect bounds, bool horizontal = true, bool vertical = true)
    {
        var region = ClipRect;
        float x = 0, y = 0;
        if (horizontal)
        {
            if (bounds.Width <= region.Width || bounds.X0 > region.X0) x = region.X0 - bounds.X0;
            else if (bounds.X1 < region.X1) x = region.X1 - bounds.X1;
        }
        if (vertical)
        {
            if (bounds.Height <= region.Height || bounds.Y1 < region.Y1) y = region.Y1 - bounds.Y1;
            else if (bounds.Y0 > region.Y0) y = region.Y0 - bounds.Y0;
        }
        return new(x, y);
    }

    protected override void OnResize() => ClipChanged();

    void ClipChanged()
    {
        if (Object is not null) MarkBelow(Object);
    }
}
