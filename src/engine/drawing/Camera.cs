using System.Diagnostics;
using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>Draws what it is given into a camera's picture: the models of the town, the widgets that hang in it.</summary>
public interface IRenderer
{
    void Draw(Camera camera);
}

/// <summary>What is done to a camera's finished picture. With bloom what is bright shines into its surroundings.</summary>
public enum CameraEffect { None, Bloom, Blur }

/// <summary>
/// Of what can be seen through, the hindmost is drawn first: that which lies farthest along the view (Default, Orthographic), from the eye
/// (Perspective) or to the north (CustomAxis).
/// </summary>
public enum TransparencySort { Default, Perspective, Orthographic, CustomAxis }

/// <summary>How bright things glow by day. At night the threshold sinks and the intensity rises by themselves.</summary>
public sealed class BloomSettings
{
    public float Threshold { get => MathF.Max(0, field); set; } = .78f;
    /// <summary>How far above the threshold the glow is full, as a part of it.</summary>
    public float SoftKnee { get; set; } = .4f;
    public float Intensity { get => MathF.Max(0, field); set; } = .6f;
    public float Radius { get; set; } = 1;
}

/// <summary>
/// A view into the world, along its object's forward axis. Cameras with a higher depth draw over the others; each shows the
/// layers of its mask. Screen positions are pixels from the lower left corner.
/// </summary>
public class Camera : Component, IDrawn
{
    /// <summary>What every camera lets draw, in order.</summary>
    public static readonly List<IRenderer> Renderers = [];

    /// <summary>Takes the colour out of the town, 0 to 1. What is drawn over it keeps its own.</summary>
    public static float Grey { get; set; }

    /// <summary>While the interface hides the whole window, nothing is drawn under it.</summary>
    public static bool Covered { get; set; }

    public float Depth { get; set; }
    public uint Mask { get; set; } = ~0u;
    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView { get; set; } = 24;
    public float Near { get; set; } = 1;
    public float Far { get; set; } = 400;
    /// <summary>Nothing that other cameras drew hides what this one draws.</summary>
    public bool ClearDepth { get; set; }

    public TransparencySort Sort { get; set; }

    /// <summary>Behind what it shows, where there is no ground. Only the first camera of the window and those with a target paint it.</summary>
    public Color Background { get; set; } = Color.Clear;
    /// <summary>Holds the level of detail at 0 (near), 1 or 2; else it follows the size of a tile in the picture.</summary>
    public int? Detail { get; set; }

    /// <summary>For the first camera of the window and those with a target.</summary>
    public CameraEffect Effect { get; set; }
    [Runtime] public BloomSettings Bloom { get; } = new();
    /// <summary>Without a graphics card the first camera draws no more rows than these, and stretches them over a higher window.</summary>
    public int MostRows { get; set; } = int.MaxValue;

    /// <summary>Draws into this picture instead of the window.</summary>
    [Runtime] public Texture? Target { get; set; }

    /// <summary>Else the window has the light of the hour, and a picture of a model alone that of a studio.</summary>
    [Runtime] public Daylight? Light { get; set; }

    public Vector2 Pixels => Target is { } target ? new(target.Width, target.Height) : Screen.Size;

    public bool Shows(int layer) => (Mask >> layer & 1) != 0;
    public void Show(bool on, params ReadOnlySpan<string> layers) => Mask = on ? Mask | Layers.Mask(layers) : Mask & ~Layers.Mask(layers);

    /// <summary>Looks down at a point from a distance. Models and the sun are made for the normal angles: from the south-east.</summary>
    public void Aim(Vector3 point, float distance, float yaw = -45, float pitch = 38)
    {
        Object.WorldRotation = Turn.FromAngles(new(pitch, yaw, 0));
        Object.WorldPosition = point - Object.Forward * distance;
    }

    public Matrix4x4 View
    {
        get
        {
            var o = Object;
            return Matrix4x4.CreateLookAtLeftHanded(o.WorldPosition, o.WorldPosition + o.Forward, o.Up);
        }
    }

    public Matrix4x4 Projection =>
        Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(FieldOfView * MathF.PI / 180, Pixels.X / Pixels.Y, Near, Far);

    public Matrix4x4 ViewProjection => View * Projection;

    /// <summary>Where a point of the world stands in the picture (0 to 1), and its distance along the view.</summary>
    public Vector3 ToViewport(Vector3 world)
    {
        var p = Vector4.Transform(new Vector4(world, 1), ViewProjection);
        float w = MathF.Abs(p.W) < 1e-6f ? 1e-6f : p.W;
        return new((p.X / w + 1) / 2, (p.Y / w + 1) / 2, p.W);
    }

    public Vector3 ToScreen(Vector3 world) => ToViewport(world) * new Vector3(Pixels, 1);

    public Ray RayAt(Vector2 pixel)
    {
        var at = pixel / Pixels * 2 - Vector2.One;
        if (!Matrix4x4.Invert(ViewProjection, out var back)) return new(Object.WorldPosition, Object.Forward);
        var far = Vector4.Transform(new Vector4(at, 1, 1), back);
        var from = Object.WorldPosition;
        return new(from, Vector3.Normalize(new Vector3(far.X, far.Y, far.Z) / far.W - from));
    }

    /// <summary>
    /// While <see cref="Covered"/>: does a part of the work that the next picture of the window would wait for, no more than a frame has
    /// time for. False once nothing is left of it.
    /// </summary>
    /// <param name="most">What moves in the town may always leave some more to do.</param>
    public static bool PrepareNext(int most = 100)
    {
        var shareOfFrame = TimeSpan.FromMilliseconds(10);
        if (!Gpu.Ready || Screen.All.OfType<Camera>().FirstOrDefault(camera => camera.Target == null) is not { } shown) return false;
        long began = Stopwatch.GetTimestamp();
        for (int parts = 0; parts < most; parts++)
        {
            if (!Renderer.Shared.PrepareNext(shown)) return false;
            if (Stopwatch.GetElapsedTime(began) > shareOfFrame) return true;
        }
        return false;
    }

    protected override void OnEnable() => Screen.Add(this);
    protected override void OnDisable() => Screen.Remove(this);

    public virtual void Draw()
    {
        if (Covered && Target == null) return;
        Renderer.Shared.Draw(this);
        foreach (var renderer in Renderers) renderer.Draw(this);
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, Gpu.Window);
    }
}
