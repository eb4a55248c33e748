using System.Collections;
using Engine;

namespace TOWN;

/// <summary>Fills its picture with the town as it stands when the picture appears, small and blurred.</summary>
public class UIWidgetBackgroundBlur : Component
{
    const int Rows = 180;

    Texture? _town;

    protected override void OnEnable()
    {
        var main = UITools.TownCamera;
        if (main != null && Get<Picture>() is { } picture) StartRoutine(Film(main, picture));
    }

    // A camera of its own, for a moment: the town's one must go on telling where things stand on the screen.
    IEnumerator Film(Camera main, Picture picture)
    {
        yield return Wait.EndOfFrame;
        picture.Texture = null;
        _town?.Dispose();
        _town = new("blurred town", (int)MathF.Ceiling(Screen.Aspect * Rows), Rows);
        var eye = new SceneObject("blur", main.Object);
        var camera = eye.Add(new Camera { Mask = main.Mask, FieldOfView = main.FieldOfView, Near = main.Near, Far = main.Far });
        camera.Target = _town;
        camera.Detail = 2;
        camera.Effect = CameraEffect.Blur;
        if (Screen.Visible) camera.Draw();
        eye.Destroy();
        picture.Texture = _town;
    }

    protected override void OnDestroy() => _town?.Dispose();
}
