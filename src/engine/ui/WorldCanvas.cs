using System.Numerics;

namespace Engine;

/// <summary>
/// The root of widgets that stand in the town: bubbles over buildings and guests. Its units are those of the world, so a bubble is
/// scaled down (0.02). They lie in front of each other in the order of the tree, whatever their depth, and over all that the camera
/// has drawn before. Every camera that shows the layer of this object shows them; the foremost of these also serves the pointer.
/// </summary>
public sealed class WorldCanvas : Canvas, IRenderer
{
    Camera? _camera;
    Matrix4x4 _view;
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
        Painter.DrawMoving(this);
        Dirty = false;
    }

    private protected override void Prepare()
    {
        Camera? foremost = null;
        foreach (var drawn in Screen.All)
            if (drawn is Camera { Target: null } camera && camera.Shows(Object.Layer) && (foremost is null || camera.Depth >= foremost.Depth)) foremost = camera;
        if (foremost is not null) Look(foremost);
        Arrange();
    }

    void Look(Camera camera)
    {
        var view = camera.ViewProjection;
        if (ReferenceEquals(camera, _camera) && view == _view && _pixels == camera.Pixels) return;
        (_camera, _view, _pixels) = (camera, view, camera.Pixels);
        Touch();
        foreach (var widget in Order) widget.PlaceDirty = true;
        Refine();
    }

    // Pictures and letters are drawn anew when they have become much larger or smaller, not at every step of the camera.
    private protected override void Refine()
    {
        foreach (var widget in Order)
        {
            if (widget.Width == 0) continue;
            float scale = PlaceOf(widget).M11;
            if (scale <= 0 || scale > Grain / 1.2f && scale < Grain * 1.2f) return;
            Scale = Grain = Math.Clamp(MathF.Pow(1.2f, MathF.Round(MathF.Log(scale, 1.2f))), .25f, 4);
            foreach (var other in Order) other.FillDirty = true;
            return;
        }
    }

    internal override Matrix3x2 PlaceOf(Widget widget)
    {
        // Over the size of a bubble, what the camera does to it is even enough for a flat matrix.
        var m = widget.Object.WorldMatrix * _view;
        if (m.M44 <= 0) return default;
        var origin = At(0, 0);
        Vector2 x = (At(10, 0) - origin) / 10, y = (At(0, 10) - origin) / 10;
        return new(x.X, x.Y, y.X, y.Y, origin.X, origin.Y);

        Vector2 At(float right, float up)
        {
            float w = m.M44 + right * m.M14 + up * m.M24;
            return new Vector2((m.M41 + right * m.M11 + up * m.M21) / w + 1, (m.M42 + right * m.M12 + up * m.M22) / w + 1) / 2 * _pixels;
        }
    }
}
