using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The bubbles over buildings, parcels and guests: at most one for a target. Each is a copy of content/layouts/bubbles/NAME.xml (of
/// bubbles/cutscene for the story's), and is used again when it has been given back.
/// </summary>
public class SceneTownWidget : Component
{
    const string Folder = "layouts/bubbles/";

    public static SceneTownWidget Instance { get; private set; } = null!;

    /// <summary>Units of the world for one of a bubble, from the nearest zoom (0) to the farthest (1).</summary>
    public Curve scale_by_zoom = Curve.Line;
    /// <summary>Its alpha hides all bubbles at once.</summary>
    public Widget canvas = null!;
    public SceneObject ui = null!, ui_cutscene = null!;

    readonly Dictionary<SceneObject, NPCWidget> list = [];
    readonly Dictionary<SceneObject, POOL> pools = [];
    BubbleManners _manners = null!;

    public Vector3 Scale => new(scale_by_zoom.At(SceneTown.Instance.camera.Zoom) * Closeness);

    // Scenes look closer than a player can: a bubble keeps its size on the screen there.
    static float Closeness => MathF.Min(1, SceneTown.Instance.camera.ZoomAbsolute / SceneTown.Instance.camera.stickMinZoom);

    class POOL(SceneObject template, SceneObject parent) : ComponentPool<NPCWidget>
    {
        protected override NPCWidget CreateInstance() => template.Copy(parent).Get<NPCWidget>()!;
    }

    protected override void Awake()
    {
        Instance = this;
        _manners = new(ui);
        World.On(Phase.Layout, _manners.Keep);
    }

    protected override void OnDestroy() => World.Off(Phase.Layout, _manners.Keep);

    /// <summary>Shows a bubble for a target, in place of any other. The same one again stays as it is; null for an unknown name.</summary>
    public NPCWidget? Add(string name, SceneObject target, SceneObject? pivot, Action<NPCWidget>? onClick = null, Action<NPCWidget>? onInit = null)
    {
        if (list.TryGetValue(target, out var shown) && shown != null && shown.Name == name) return shown;
        Remove(target);
        if (Add(name) is not { } widget) return null;
        list[target] = widget;
        widget.target = target;
        widget.pivot = pivot;
        widget.onClick = onClick;
        widget.Follow();
        onInit?.Invoke(widget);
        return widget;
    }

    /// <summary>
    /// Shows a bubble that serves once, and presses it. While the story locks the town it stays, for a later tap.
    /// </summary>
    public void Press(string name, SceneObject target, SceneObject pivot, Action act)
    {
        if (Add(name, target, pivot, _ => Serve()) is { } bubble) bubble.OnClick();

        void Serve()
        {
            Remove(target);
            act();
        }
    }

    /// <summary>The bar of a running work, in ticks of the server's clock. A tap on it selects the work's owner.</summary>
    public void AddTimer(SceneObject target, SceneObject pivot, long end, long duration, Selectable owner)
    {
        if (Add("land_work", target, pivot, _ => SceneTown.Instance.BuildingSelect(owner)) is NPCWidgetTimer timer)
        {
            timer.time = end;
            timer.duration = duration;
        }
    }

    /// <summary>A bubble that belongs to nothing: the caller places it and gives it back.</summary>
    public NPCWidget? Add(string name)
    {
        var widget = Rent(Folder, name, ui);
        if (widget == null) widget = Rent(Folder + "cutscene/", name, ui_cutscene);
        if (widget == null) Log.Error($"There is no bubble '{name}'");
        return widget;
    }

    NPCWidget? Rent(string folder, string name, SceneObject parent)
    {
        if (Resources.Load<SceneObject>(folder + name) is not { } template) return null;
        if (!pools.TryGetValue(template, out var pool)) pools[template] = pool = new(template, parent);
        var widget = pool.Rent();
        widget.Name = name;
        widget.prefabs = template;
        widget.aside = 0;
        widget.Object.Position = default;
        widget.Object.Scale = Scale;
        widget.Reset();
        return widget;
    }

    public bool Contains(SceneObject target) => list.ContainsKey(target);

    public void Remove(SceneObject? target)
    {
        if (!ReferenceEquals(target, null) && list.Remove(target, out var widget) && widget != null) widget.Dispose();
    }

    /// <summary>Its target has room for another bubble, unless it has one already.</summary>
    public void Forget(NPCWidget widget)
    {
        if (ReferenceEquals(widget.target, null)) return;
        if (list.GetValueOrDefault(widget.target) == widget) list.Remove(widget.target);
    }

    public void Return(SceneObject template, NPCWidget widget)
    {
        Forget(widget);
        widget.target = null;
        widget.pivot = null;
        widget.onClick = null;
        pools.GetValueOrDefault(template)?.Return(widget);
    }

    public void Dispose<T>(ref T? widget) where T : NPCWidget
    {
        if (widget != null) widget.Dispose();
        widget = null;
    }
}
