using Engine;

namespace TOWN;

/// <summary>Fills its picture with the town as it stands when the picture appears, small and blurred.</summary>
public class UIWidgetBackgroundBlur : Component
{
    const int Rows = 180;

    Texture? _town;

    // A camera of its own, for a moment: the town's one must go on telling where things stand on the screen.
    protected override void OnEnable()
    {
        var main = UITools.TownCamera;
        if (main == null || Get<Picture>() is not { } picture) return;
        picture.Texture = _town ??= new("blurred town", (int)MathF.Ceiling(Screen.Aspect * Rows), Rows);
        picture.Live = true;
        var eye = new SceneObject("blur", main.Object);
        var camera = eye.Add(new Camera { Mask = main.Mask, FieldOfView = main.FieldOfView, Near = main.Near, Far = main.Far });
        camera.Target = _town;
        camera.Detail = 2;
        camera.Effect = CameraEffect.Blur;
        eye.Destroy(.1f);
        Tweens.After(.1f, () => picture.Live = false);
    }

    protected override void OnDestroy() => _town?.Dispose();
}
