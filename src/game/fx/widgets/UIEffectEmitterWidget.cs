using System.Numerics;
using Engine;

/// <summary>
/// Lets the particles of its object and below it fly among the widgets, at its own place in their order. It shows the picture that a camera
/// takes of its rectangle. Their sizes and speeds are in the units of the interface.
/// </summary>
public class UIEffectEmitterWidget : Picture
{
    /// <summary>Sees the particles of this widget alone, though others may fly at the same place.</summary>
    sealed class Eye : Camera
    {
        public override void Draw()
        {
            var particles = Object.Parent!;
            particles.SetLayerDeep(Layers.Preview);
            base.Draw();
            particles.SetLayerDeep(Layers.Ui);
        }
    }

    SceneObject? _eye;

    protected override void OnEnable()
    {
        base.OnEnable();
        Object.SetLayerDeep(Layers.Ui);
        Film();
    }

    protected override void OnResize() => Film();

    void Film()
    {
        Clear();
        if (!Running || Width == 0 || Height == 0) return;
        var pixels = Vector2.Max(Vector2.One, Size * Screen.Height / Canvas.Height);
        Texture = new("effect", (int)pixels.X, (int)pixels.Y);

        var camera = new Eye { Mask = 1u << Layers.Preview, Target = Texture };
        float distance = Height / 2f / MathF.Tan(float.DegreesToRadians(camera.FieldOfView / 2));
        _eye = new SceneObject("eye", Object) { Position = new(Rect.Center, -distance) };
        camera.Near = distance / 4 * _eye.WorldScale.Y;
        camera.Far = distance * 2 * _eye.WorldScale.Y;
        _eye.Add(camera);
    }

    void Clear()
    {
        if (_eye != null) _eye.Destroy();
        var picture = Texture;
        Texture = null;
        picture?.Dispose();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Clear();
    }
}
