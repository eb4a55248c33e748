using System.Numerics;

namespace Engine;

/// <summary>
/// The root of a tree of widgets that covers the window: at least 720 units high, as wide as the window allows, two units of the world
/// high. It keeps the widgets in order, laid out and clipped, whether anything is drawn or not; several may live side by side.
/// </summary>
public class Canvas : TreeRoot, IDrawn
{
    const int UsualHeight = 720, LeastWidth = 1080;
    const int RestFrames = 15;

    static readonly List<Canvas> Living = [];

    readonly List<Widget> _order = [], _layout = [];
    readonly List<(HitArea HitArea, Widget Widget)> _targets = [];
    bool _orderDirty = true, _clipDirty = true;
    int _sized;
    Matrix4x4 _toPixels;

    /// <summary>A window that is narrower than layouts are made for gets more units in height instead.</summary>
    public static int Height => Math.Max(UsualHeight, (int)MathF.Round(LeastWidth / Screen.Aspect));

    /// <summary>Switched on at present, lowest depth first.</summary>
    internal static IReadOnlyList<Canvas> All => Living;

    /// <summary>Among several canvases and the town's cameras, the higher one is drawn later and is pressed first.</summary>
    public float Depth { get; set; } = 100;

    public int Width { get; private set; }

    /// <summary>Pixels a unit.</summary>
    public float Scale { get; private protected set; } = 1;

    /// <summary>Pixels a unit that letters and pictures are drawn at. It follows a window that changes its size once that rests.</summary>
    internal float Grain { get; private protected set; } = 1;

    public virtual Vector2 Pixels => Screen.Size;

    /// <summary>Raised when the width in units has changed; what has measured the interface measures it again.</summary>
    public event Action? Resized;

    /// <summary>Counts how often anything has been arranged, so that a pointer at rest can be asked anew.</summary>
    internal static int Arranged { get; private set; }

    /// <summary>Something is drawn differently now.</summary>
    internal bool Dirty { get; private protected set; } = true;

    /// <summary>All active widgets, the hindmost first.</summary>
    internal IReadOnlyList<Widget> Order => _order;
    internal int OrderVersion { get; private set; }

    internal Panel Panel { get; private set; } = null!;

    internal static void Install()
    {
        World.On(Phase.Layout, static () =>
        {
            for (int i = 0; i < Living.Count; i++) Guard.Run(Living[i], static c => c.LayoutNow());
            Anchors.ApplyAll();
            for (int i = 0; i < Living.Count; i++) Guard.Run(Living[i], static c => c.Arrange());
        });
    }

    internal static void Reset()
    {
        Living.Clear();
        Anchors.Reset();
    }

    /// <summary>Sends a message to every object of every canvas that is switched on, inactive objects included.</summary>
    public static void TellAll(string method)
    {
        foreach (var canvas in Living.ToArray()) canvas.Object.Broadcast(method);
    }

    protected override void Awake()
    {
        Panel = Get<Panel>() ?? Object.Add<Panel>();
        Measure();
        Grain = Scale;
    }

    protected override void OnEnable()
    {
        Living.Add(this);
        Living.Sort(static (a, b) => a.Depth.CompareTo(b.Depth));
        Screen.Resized += Measure;
        Measure();
        OrderChanged();
        Show(true);
    }

    protected override void OnDisable()
    {
        Living.Remove(this);
        Screen.Resized -= Measure;
        Show(false);
    }

    private protected virtual void Show(bool on)
    {
        if (on) Screen.Add(this);
        else Screen.Remove(this);
    }

    private protected virtual void Measure()
    {
        Object.Scale = new(2f / Height);
        Scale = Pixels.Y / Height;
        int width = (int)MathF.Round(Pixels.X / Scale);
        _sized = Time.Frame;
        Widget.MarkBelow(Object);
        if (width == Width && Panel.Size == new Vector2(width, Height)) return;
        Width = width;
        Panel.Size = new(width, Height);
        Resized?.Invoke();
    }

    // ------- what widgets report

    internal void Touch() => Dirty = _clipDirty = true;

    internal void OrderChanged()
    {
        _orderDirty = true;
        Touch();
    }

    protected internal override void TreeChanged(SceneObject at) => OrderChanged();

    internal void TouchLayout(Widget widget)
    {
        if (widget.LayoutPending) return;
        widget.LayoutPending = true;
        _layout.Add(widget);
        Touch();
    }

    /// <summary>Lays out everything that has asked for it, for code that needs final sizes at once.</summary>
    public void LayoutNow()
    {
        for (int i = 0; i < _layout.Count; i++)
            if (_layout[i] is { LayoutPending: true, Destroyed: false } widget) Layout.Refresh(widget);
        _layout.Clear();
    }

    /// <summary>Brings order, places and clipping up to date: at the end of every frame, and before somebody is asked what lies where.</summary>
    internal void Arrange()
    {
        if (Grain != Scale && Time.Frame > _sized + RestFrames) Refine();
        LayoutNow();
        if (_orderDirty) Collect();
        if (!_clipDirty) return;
        _clipDirty = false;
        Arranged++;
        _toPixels = FromWorld();
        foreach (var widget in _order) if (widget is Panel panel) panel.ClipPixels = ClipOf(panel);
    }

    private protected virtual void Refine()
    {
        Grain = Scale;
        AtlasPages.Clear();
        if (Gpu.Ready) World.Post(Gpu.ReturnFreedMemory);       // after the first picture in the new size
    }

    Rect ClipOf(Panel panel)
    {
        var around = panel.Panel?.ClipPixels ?? Rect.Everything;
        if (!panel.Clip) return around;
        var (region, m) = (panel.ClipRect, PlaceOf(panel));
        Vector2 a = Vector2.Transform(new(region.X0, region.Y0), m), b = Vector2.Transform(new(region.X1, region.Y1), m);
        return new Rect(Whole(a.X), Whole(a.Y), Whole(b.X), Whole(b.Y)).Cut(around);
    }

    /// <summary>To the nearest whole pixel. Halves go up even when sums of small errors have left them just below.</summary>
    internal static float Whole(float pixels) => MathF.Floor(pixels + .502f);

    // ------- order

    void Collect()
    {
        _orderDirty = false;
        OrderVersion++;
        _order.Clear();
        _targets.Clear();
        Collect(Panel);
        foreach (var widget in _order) if (AreaAround(widget) is { } hitArea) _targets.Add((hitArea, widget));
    }

    // What stands out of a button, such as its name below or a badge at its corner, is pressed for it. A window is no button: its awning
    // would keep clicks from what closes a list that is open in it.
    static HitArea? AreaAround(Widget widget)
    {
        if (widget.Get<HitArea>() is { } own) return own;
        if (widget is not { Box.Free: true } || widget.ParentWidget() is not { } holder || AreaAround(holder) is not { } area) return null;
        return Pointer.IsTold(area.Object) ? area : null;
    }

    // A panel is drawn as one unit at its own place in the order of the panel around it.
    void Collect(Panel panel)
    {
        panel.Items.Clear();
        for (int i = 0; i < panel.Object.Children.Count; i++) Gather(panel.Object.Children[i], panel);
        if (!InTreeOrder) SortByDepth(panel.Items);
        _order.Add(panel);
        foreach (var widget in panel.Items)
            if (widget is Panel inner) Collect(inner);
            else _order.Add(widget);
    }

    private protected virtual bool InTreeOrder => false;

    void Gather(SceneObject at, Panel panel)
    {
        if (!at.Active || at.TreeRoot != this) return;
        if (at.Get<Widget>() is { } widget)
        {
            if (widget.Panel != panel) (widget.Panel, widget.PlaceDirty) = (panel, true);
            if (widget.Enabled || widget is Panel) panel.Items.Add(widget);
            if (widget is Panel) return;
        }
        for (int i = 0; i < at.Children.Count; i++) Gather(at.Children[i], panel);
    }

    // Keeps the tree's order among equals, and is quick on a list that is nearly sorted.
    static void SortByDepth(List<Widget> items)
    {
        for (int i = 1; i < items.Count; i++)
        {
            var widget = items[i];
            int k = i;
            for (; k > 0 && items[k - 1].Depth > widget.Depth; k--) items[k] = items[k - 1];
            items[k] = widget;
        }
    }

    // ------- places

    // Units of the world to pixels from the lower left corner.
    private protected virtual Matrix4x4 FromWorld()
    {
        Matrix4x4.Invert(Object.WorldMatrix, out var toUnits);
        return toUnits * Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateTranslation(Pixels.X / 2, Pixels.Y / 2, 0);
    }

    /// <summary>From a widget's own units to pixels of the picture.</summary>
    internal virtual Matrix3x2 PlaceOf(Widget widget)
    {
        var m = widget.Object.WorldMatrix * _toPixels;
        return new(m.M11, m.M12, m.M21, m.M22, m.M41, m.M42);
    }

    /// <summary>Where a point of the canvas's world lies in the window, in pixels from the lower left corner.</summary>
    public Vector2 ToScreen(Vector3 world)
    {
        var p = Vector3.Transform(world, FromWorld());
        return new(p.X, p.Y);
    }

    /// <summary>The point of the canvas's world under a pixel of the window.</summary>
    public Vector3 ToWorld(Vector2 pixel) => Matrix4x4.Invert(FromWorld(), out var back) ? Vector3.Transform(new(pixel, 0), back) : Vector3.Zero;

    /// <summary>A pixel of the window in a widget's own units.</summary>
    public Vector2 ToLocal(Widget widget, Vector2 pixel) =>
        Matrix3x2.Invert(PlaceOf(widget), out var back) ? Vector2.Transform(pixel, back) : new(float.MaxValue);

    /// <summary>The middle of a widget in the window, in pixels: where a tap on it goes.</summary>
    public Vector2 MiddleOf(Widget widget)
    {
        Prepare();
        return Vector2.Transform(widget.Area.Center, PlaceOf(widget));
    }

    /// <summary>The pixels of the window around a widget.</summary>
    public Rect PixelsOf(Widget widget)
    {
        Prepare();
        var (area, place) = (widget.Area, PlaceOf(widget));
        Vector2 a = Vector2.Transform(new(area.X0, area.Y0), place), b = Vector2.Transform(new(area.X1, area.Y1), place);
        return new(MathF.Min(a.X, b.X), MathF.Min(a.Y, b.Y), MathF.Max(a.X, b.X), MathF.Max(a.Y, b.Y));
    }

    private protected virtual void Prepare() => Arrange();

    /// <summary>What cannot be seen takes no pointer.</summary>
    private protected virtual bool InSight => true;

    /// <summary>
    /// The foremost object under a pixel that takes the pointer: its hit area is switched on, the widget is not wholly transparent, and no
    /// panel has clipped it away there. Only objects on the layers of the mask count.
    /// </summary>
    public SceneObject? Hit(Vector2 pixel, uint layers = ~0u)
    {
        if (!InSight) return null;
        Prepare();
        for (int i = _targets.Count - 1; i >= 0; i--) if (IsHit(i, pixel, layers)) return _targets[i].HitArea.Object;
        return null;
    }

    /// <summary>All objects under a pixel that take the pointer, the foremost first.</summary>
    public void HitAll(Vector2 pixel, List<SceneObject> into, uint layers = ~0u)
    {
        if (!InSight) return;
        Prepare();
        for (int i = _targets.Count - 1; i >= 0; i--) if (IsHit(i, pixel, layers)) into.Add(_targets[i].HitArea.Object);
    }

    bool IsHit(int target, Vector2 pixel, uint layers)
    {
        var (hitArea, widget) = _targets[target];
        var at = hitArea.Shrunk == 1 ? pixel : Vector2.Lerp(PlaceOf(hitArea.Get<Widget>()!).Translation, pixel, hitArea.Shrunk);
        return hitArea.Running && (layers >> widget.Object.Layer & 1) != 0
            && ((widget as Panel ?? widget.Panel)?.ClipPixels.Contains(pixel) ?? true)
            && hitArea.Area(widget).Contains(ToLocal(widget, at)) && widget.FinalAlpha > 0;
    }

    // ------- drawing

    public virtual void Draw()
    {
        Arrange();
        Painter.Draw(this);
        Dirty = false;
    }

    private protected Painter Painter => field ??= new();
}
