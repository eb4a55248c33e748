using System.Numerics;
using Engine;

/// <summary>
/// The screen in the interface's units, counted from its lower left corner as under <see cref="UIPosition.pivot"/>. It follows the window.
/// </summary>
public static class UITools
{
    /// <summary>The camera through which things of the town are seen; the first one there is, unless the town names another.</summary>
    public static Camera? TownCamera { get => field != null ? field : field = World.FindAny<Camera>(); set; }

    /// <summary>Covers the whole screen before an interstitial.</summary>
    public static Sprite? fade { get; internal set; }

    public static float Height => Canvas.Height;
    public static float Width => Screen.Aspect * Height;
    public static Vector2 Size => new(Width, Height);
    public static Vector2 Half => Size / 2;
    public static Rect Bounce => new(0, 0, Width, Height);

    static float UnitsPerPixel => Height / Screen.Height;

    public static float GetWidth(float pixels) => pixels * UnitsPerPixel;
    public static float GetHeight(float pixels) => pixels * UnitsPerPixel;

    /// <summary>A pixel of the window in units.</summary>
    public static Vector3 GetPosition(Vector3 pixel) => pixel with { Z = 0 } * UnitsPerPixel;
    public static Vector3 GetScreenPosition(Vector3 units) => units with { Z = 0 } / UnitsPerPixel;

    /// <summary>Where an object of the town is seen, or a widget stands.</summary>
    public static Vector3 GetPosition(SceneObject transform, Vector3 offset = default) => GetPosition(transform, TownCamera, offset);

    public static Vector3 GetPosition(SceneObject transform, Camera? camera, Vector3 offset = default)
    {
        var world = transform.WorldPosition + offset;
        if (transform.TreeRoot is Canvas canvas and not WorldCanvas) return GetPosition(new Vector3(canvas.ToScreen(world), 0));
        return camera != null ? GetPosition(camera.ToScreen(world)) : new(Half, 0);
    }
}

/// <summary>Names the sprite that is <see cref="UITools.fade"/>.</summary>
public class UIScreenFade : Component
{
    public Sprite cover = null!;

    protected override void Awake() => UITools.fade = cover;
}
