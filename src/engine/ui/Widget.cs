using System.Collections;
using System.Diagnostics;
using System.Numerics;

namespace Engine;

/// <summary>
/// A rectangle on a scene object, in whole units of which 720 make the height of the screen. Base of everything that the interface
/// shows, and by itself an invisible container.
/// </summary>
public partial class Widget : Component, IReadsAttributes
{
    [Authored] int _width, _height, _depth;
    [Authored] Vector2 _pivot = new(.5f);
    [Authored] Color _color = Color.White;
    [Authored] bool _grey;

    WidgetMesh? _mesh;
    (int Generation, float Grain) _filledFor;
    internal bool FillDirty = true, PlaceDirty = true, LayoutPending;
    internal int First, Length, Painted = -1;               // its part of the painter's vertices, and when it was painted
    internal (Rect Wide, Rect Tall) Cover;                  // opaque pixels

    /// <summary>Rules that a file has set; null for widgets made by code.</summary>
    public Box? Box { get; set; }

    public Canvas? Canvas => Object?.TreeRoot as Canvas;

    /// <summary>The panel that draws and clips this widget; for a panel, the one around it.</summary>
    public Panel? Panel { get; internal set; }

    public int Width { get => _width; set => Resize(value, _height); }
    public int Height { get => _height; set => Resize(_width, value); }
    public Vector2 Size { get => new(_width, _height); set => Resize((int)MathF.Round(value.X), (int)MathF.Round(value.Y)); }
    public int MinWidth { get; set; }
    public int MinHeight { get; set; }

    /// <summary>The point of the rectangle that stands at the object's position; 0, 0 is the lower left corner.</summary>
    public Vector2 Pivot { get => _pivot; set { if (_pivot != value) { _pivot = value; Changed(); MarkBelow(Object); } } }

    /// <summary>The rectangle around the pivot, in the object's own space.</summary>
    public Rect Rect => new(-_pivot.X * _width, -_pivot.Y * _height, (1 - _pivot.X) * _width, (1 - _pivot.Y) * _height);

    public Color Color
    {
        get => _color;
        set
        {
            if (_color == value) return;
            bool alpha = _color.A != value.A, hue = _color with { A = value.A } != value;
            _color = value;
            if (hue) Changed();
            if (alpha) MarkBelow(Object);
        }
    }

    /// <summary>The colour without its alpha, which <see cref="Fill"/> need not know.</summary>
    protected Color Tint => _color with { A = 1 };

    /// <summary>Counts for everything below too. At 0 nothing is drawn and nothing can be pressed, but the objects stay active and keep their room.</summary>
    public float Alpha { get => _color.A; set => Color = _color with { A = value }; }

    /// <summary>Draws this and everything below in grey.</summary>
    public bool Grey { get => _grey; set { if (_grey != value) { _grey = value; MarkBelow(Object); } } }

    /// <summary>Alpha as it is seen: that of all widgets above counts too.</summary>
    public float FinalAlpha => Shade().Alpha;

    internal (float Alpha, bool Grey) Shade()
    {
        var (alpha, grey) = (_color.A, _grey);
        for (var up = Object.Parent; up is not null; up = up.Parent)
            if (up.Get<Widget>() is { } above) (alpha, grey) = (alpha * above._color.A, grey | above._grey);
        return (alpha, grey);
    }

    /// <summary>Order within the panel: higher ones lie in front. Equal ones lie as in the tree, later ones in front.</summary>
    public int Depth { get => _depth; set { if (_depth != value) { _depth = value; Canvas?.OrderChanged(); } } }

    /// <summary>Adds to the depth of every widget on an object and below it.</summary>
    public static void AddDepth(SceneObject at, int depth)
    {
        if (at.Get<Widget>() is { } widget) widget.Depth += depth;
        foreach (var child in at.Children) AddDepth(child, depth);
    }

    /// <summary>Copies a template under a parent, at its middle and on its layer, and switches the copy on.</summary>
    public static SceneObject AddChild(SceneObject parent, SceneObject template)
    {
        var copy = template.Copy(parent, active: false);
        copy.ResetLocal();
        copy.SetLayerDeep(parent.Layer);
        copy.Active = true;
        return copy;
    }

    /// <summary>The corners in the world: lower left, upper left, upper right, lower right.</summary>
    public Vector3[] WorldCorners
    {
        get
        {
            var r = Area;
            return [Object.ToWorld(new(r.X0, r.Y0, 0)), Object.ToWorld(new(r.X0, r.Y1, 0)), Object.ToWorld(new(r.X1, r.Y1, 0)),
                Object.ToWorld(new(r.X1, r.Y0, 0))];
        }
    }

    /// <summary>What the widget covers; a clipping panel covers what it lets through.</summary>
    public virtual Rect Area => Rect;

    /// <summary>The size that the content asks for when it may become <paramref name="limit"/> wide; zero when it asks for none.</summary>
    public virtual Vector2 NaturalSize(float limit) => Vector2.Zero;

    /// <summary>Takes the size of the picture or text.</summary>
    public void MakeNatural()
    {
        if (NaturalSize(float.MaxValue) is { X: > 0 } size) Size = size;
    }

    void Resize(int width, int height)
    {
        width = Math.Max(width, MinWidth);
        height = Math.Max(height, MinHeight);
        if (_width == width && _height == height) return;
        (_width, _height) = (width, height);
        Changed();
        OnResize();
        Object?.Get<Slider>()?.Show();
        TouchLayout();
        ParentFlow()?.Touch();
    }

    /// <summary>The size has changed.</summary>
    protected virtual void OnResize() { }

    internal Flow? ParentFlow() => Object?.Parent?.Get<Flow>();
    internal Widget? ParentWidget() => Object?.Parent?.Get<Widget>();

    /// <summary>Marks the picture as out of date: it is filled anew before it is drawn next.</summary>
    public void Changed()
    {
        FillDirty = true;
        Canvas?.Touch();
    }

    /// <summary>The content has changed and with it, perhaps, the size that it asks for.</summary>
    protected void ContentChanged()
    {
        Changed();
        if (Box is { IsAuto: true }) (ParentWidget() ?? this).TouchLayout();
    }

    /// <summary>Has the children laid out again before the frame is drawn.</summary>
    public void TouchLayout()
    {
        if (!Layout.Busy) Canvas?.TouchLayout(this);
    }

    /// <summary>Everything on and below an object looks or lies different now, though its own picture is the same.</summary>
    internal static void MarkBelow(SceneObject? at)
    {
        if (at is null || at.Unbuilt) return;
        if (at.Get<Widget>() is { } widget)
        {
            widget.PlaceDirty = true;
            widget.Canvas?.Touch();
        }
        for (int i = 0; i < at.Children.Count; i++) MarkBelow(at.Children[i]);
    }

    /// <summary>
    /// Draws what is built on and below an object that is not shown yet, a little at each step, so that its first picture finds its letters ready.
    /// </summary>
    public static IEnumerable DrawAhead(SceneObject at)
    {
        if (!Gpu.Ready) yield break;
        var most = TimeSpan.FromMilliseconds(2);
        var (waiting, began) = (new Stack<SceneObject>([at]), Stopwatch.GetTimestamp());
        while (waiting.TryPop(out var next))
        {
            if (next.Destroyed || next.Unbuilt) continue;
            if (next.Get<Widget>() is { Canvas: not null } widget) widget.Mesh();
            foreach (var child in next.Children) waiting.Push(child);
            if (Stopwatch.GetElapsedTime(began) < most) continue;
            yield return null;
            began = Stopwatch.GetTimestamp();
        }
    }

    internal WidgetMesh Mesh()
    {
        _mesh ??= new();
        // One that was switched off meanwhile has not heard that the pages started anew.
        if (!FillDirty && _filledFor == (AtlasPages.Generation, Grain)) return _mesh;
        FillDirty = false;
        _filledFor = (AtlasPages.Generation, Grain);
        _mesh.Clear();
        Guard.Run(this, static widget =>
        {
            widget.Fill(widget._mesh!);
            widget.AfterFill?.Invoke(widget._mesh!);
        });
        return _mesh;
    }

    /// <summary>Draws the widget into its mesh, in its own units. Colours need not contain <see cref="Alpha"/>.</summary>
    protected virtual void Fill(WidgetMesh mesh) { }

    /// <summary>May add to what the widget has drawn, or recolour it: shadows, outlines.</summary>
    [Runtime] public Action<WidgetMesh>? AfterFill { get; set; }

    /// <summary>A texture of its own instead of the pages of the atlas.</summary>
    protected internal virtual Texture? Source => null;

    /// <summary>Pixels a unit that pictures and letters are drawn at.</summary>
    protected float Grain => Canvas?.Grain ?? 1;

    protected override void OnEnable() => Canvas?.OrderChanged();
    protected override void OnDisable() => Canvas?.OrderChanged();

    protected internal override void OnMoved()
    {
        PlaceDirty = true;
        Canvas?.Touch();
    }
}
