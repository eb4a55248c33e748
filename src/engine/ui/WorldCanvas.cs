using System.Numerics;

namespace Engine;

/// <summary>
/// The root of widgets that stand in the town: bubbles over buildings and guests. Its units are those of the world, so a bubble is
/// scaled down (0.02). Each stands upright and faces whoever looks. They lie in front of each other in the order of the tree,
/// whatever their depth, and over all that the camera has drawn before. Every camera that shows the layer of this object shows them;
/// the foremost of these also serves the pointer.
/// </summary>
public sealed class WorldCanvas : Canvas, IRenderer
{
    Camera? _camera;
    Matrix4x4 _view;
    float _lens;                // pixels that a unit of the world takes at distance 1
    Vector2 _pixels = Screen.Size;

    public override Vector2 Pixels => _pixels;

    private protected override bool InTreeOrder => true;
    private protected override void Measure() { }

    private protected override void Show(bool on)
    {
        if (on) Camera.Renderers.Add(this);
        else Camera.Renderers.Remove(this);
    }

    void IRenderer.Draw(Camera camera)
    {
        if (!camera.Shows(Object.Layer) || Order.Count < 2) return;
        Look(camera);
        Arrange();
        if (Dirty) Refine();
        Painter.DrawMoving(this);
        Dirty = false;
    }

    private protected override bool InSight => ForemostCamera() is not null;

    private protected override void Prepare()
    {
        if (ForemostCamera() is { } camera) Look(camera);
        Arrange();
    }

    Camera? ForemostCamera()
    {
        Camera? foremost = null;
        foreach (var drawn in Screen.All)
            if (drawn is Camera { Target: null } camera && camera.Shows(Object.Layer) && (foremost is null || camera.Depth >= foremost.Depth))
                foremost = camera;
        return foremost;
    }

    void Look(Camera camera)
    {
        var view = camera.ViewProjection;
        if (ReferenceEquals(camera, _camera) && view == _view && _pixels == camera.Pixels) return;
        (_camera, _view, _pixels, _lens) = (camera, view, camera.Pixels, camera.Projection.M22 * camera.Pixels.Y / 2);
        Touch();
        foreach (var widget in Order) widget.PlaceDirty = true;
    }

    // Pictures and letters are drawn anew when the largest bubble in sight has become much larger or smaller, not at every step of the camera.
    private protected override void Refine()
    {
        float scale = 0;
        var window = new Rect(0, 0, _pixels.X, _pixels.Y);
        // Guests take their bubbles along, so this runs in every frame: an enumerator would be garbage.
        for (int i = 0; i < Order.Count; i++)
        {
            var widget = Order[i];
            if (widget.Width == 0 || BubbleOf(widget.Object) != widget.Object) continue;
            var place = PlaceOf(widget);
            if (window.Contains(Vector2.Transform(widget.Rect.Center, place))) scale = MathF.Max(scale, place.M11);
        }
        if (scale <= 0) return;
        scale = Math.Clamp(scale, .25f, 4);
        if (scale > Grain / 1.2f && scale < Grain * 1.2f) return;
        Scale = Grain = MathF.Pow(1.2f, MathF.Round(MathF.Log(scale, 1.2f)));
        foreach (var other in Order) other.FillDirty = true;
    }

    internal override Matrix3x2 PlaceOf(Widget widget)
    {
        var bubble = BubbleOf(widget.Object);
        var at = Vector4.Transform(new Vector4(bubble.WorldPosition, 1), _view);
        if (at.W <= 0 || !Matrix4x4.Invert(bubble.WorldMatrix, out var back)) return default;
        var (m, scale) = (widget.Object.WorldMatrix * back, bubble.WorldScale * (_lens / at.W));
        var middle = (new Vector2(at.X, at.Y) / at.W + Vector2.One) / 2 * _pixels;
        return new Matrix3x2(m.M11, m.M12, m.M21, m.M22, m.M41, m.M42) * new Matrix3x2(scale.X, 0, 0, scale.Y, middle.X, middle.Y);
    }

    // The uppermost widget with an area. What is above it are the layers that bubbles are sorted into.
    SceneObject BubbleOf(SceneObject at)
    {
        var bubble = at;
        for (var up = at.Parent; up is not null && up != Object; up = up.Parent)
            if (up.Get<Widget>() is { Width: > 0, Height: > 0 }) bubble = up;
        return bubble;
    }
}
