using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Works over a finished picture. Bloom and blur both come from a small, softened copy of it.</summary>
sealed class AfterEffects
{
    const float SoftRows = 180, ThresholdAtNight = .69f, IntensityAtNight = 1.25f;

    readonly Frame _sharp = new(0), _soft = new(0), _between = new(0);

    public void Release()
    {
        _sharp.Release();
        _soft.Release();
        _between.Release();
    }

    /// <summary>Puts a picture into a frame buffer, which may be its own, with its colours changed; that is then bound.</summary>
    public void Apply(uint from, uint to, Vector2 size, Camera camera, float grey, float night)
    {
        var (effect, bloom) = (camera.Effect, camera.Bloom);
        var all = new Rect(0, 0, size.X, size.Y);
        if (effect == CameraEffect.None && grey <= 0)
        {
            if (from != to) Frame.Copy(from, to, all);
            return;
        }
        Frame.Copy(from, _sharp.Sized(size).Id, all);
        Gpu.Gl.Disable(EnableCap.DepthTest);
        Gpu.Gl.Disable(EnableCap.CullFace);
        Gpu.Gl.Disable(EnableCap.Blend);
        // By day sand and walls are nearly white, and must not shine as lamps do by night.
        float threshold = bloom.Threshold * float.Lerp(1, ThresholdAtNight, night * night);
        if (effect == CameraEffect.Bloom) Soften(size, threshold, bloom.SoftKnee, bloom.Radius);
        if (effect == CameraEffect.Blur) Soften(size, threshold: 0, knee: 0, radius: 1);
        var shader = Programs.Compose;
        shader.Use();
        shader.Set("Soft", Programs.GroundUnit);
        shader.Set("Bloom", effect == CameraEffect.Bloom ? bloom.Intensity * float.Lerp(1, IntensityAtNight, night) : 0);
        shader.Set("Blur", effect == CameraEffect.Blur ? 1f : 0f);
        shader.Set("Grey", MathF.Min(1, grey));
        Programs.Bind(Programs.GroundUnit, _soft.Texture);
        Pass(_sharp, to, size);
    }

    void Soften(Vector2 size, float threshold, float knee, float radius)
    {
        var small = Vector2.Round(size * MathF.Min(1, SoftRows / size.Y));
        _soft.Sized(small);
        _between.Sized(small);
        Programs.Shrink.Use();
        Programs.Shrink.Set("Texel", Vector2.One / small);
        Programs.Shrink.Set("Threshold", threshold);
        Programs.Shrink.Set("Knee", MathF.Max(0, knee));
        Pass(_sharp, _soft.Id, small);
        Programs.Smear.Use();
        Programs.Smear.Set("Step", Vector2.UnitX * radius / small);
        Pass(_soft, _between.Id, small);
        Programs.Smear.Set("Step", Vector2.UnitY * radius / small);
        Pass(_between, _soft.Id, small);
    }

    static void Pass(Frame from, uint to, Vector2 size)
    {
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, to);
        Gpu.Gl.Viewport(0, 0, (uint)size.X, (uint)size.Y);
        Programs.Bind(0, from.Texture);
        Programs.FillPicture();
    }
}
