using System.Diagnostics;
using System.Numerics;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>
/// The picture of a model for the interface, seen as in the town and as large as fits a square. It is drawn once and kept on the disk.
/// A few come in a frame, as their models are baked.
/// </summary>
sealed unsafe class ModelIcon(string icon)
{
    const int UsualSize = 256, LargeSize = 640;

    /// <summary>Without the layers of the town, whose shadows would fall on the picture.</summary>
    const uint OwnLight = 1;

    /// <summary>Behind a model's name: a picture that fills much of the screen.</summary>
    const string Large = "@large";

    // A fault in how they are drawn would hide behind those that an earlier build has kept.
    static readonly string Build = $"{typeof(ModelIcon).Module.ModuleVersionId:N}";

    static readonly TimeSpan ShareOfFrame = TimeSpan.FromMilliseconds(6);

    static (int Frame, long At) _began;

    readonly string _model = ModelOf(icon);
    Task<SKImage?>? _reading;

    public int Size => _model == icon ? UsualSize : LargeSize;

    /// <summary>The name of the model that an icon shows.</summary>
    public static string ModelOf(string icon) => icon.EndsWith(Large) ? icon[..^Large.Length] : icon;

    // Building the model takes far longer than reading its kept picture, so the key comes from its texts alone.
    string KeptFile(ModelFiles files) => DiskCache.FileOf("icons", icon, $"{Build}{BakedModel.Version}{files.Fingerprint(_model)}");

    /// <summary>Begins to read the kept picture in the background.</summary>
    public void Prepare()
    {
        if (_reading != null) return;
        var files = ModelFiles.Shared;
        _reading = Background.Run(() => DiskCache.Read<byte>(KeptFile(files)) is { } kept ? Decode(kept) : null);
    }

    /// <summary>The picture, which is the caller's from now on. Unless it is told to wait, null stands for "later".</summary>
    public SKImage? Take(bool wait)
    {
        if (_began.Frame != Time.Frame) _began = (Time.Frame, Stopwatch.GetTimestamp());
        Prepare();
        if (!wait && (!_reading!.IsCompleted || Stopwatch.GetElapsedTime(_began.At) > ShareOfFrame)) return null;
        if (_reading!.GetAwaiter().GetResult() == null && (!Make(wait) || !wait)) return null;
        var image = _reading.GetAwaiter().GetResult();
        // It may be asked for again, and lies on the disk then.
        _reading = null;
        return image;
    }

    // A large one takes longer to be cut out, packed and kept than to be drawn: that is done in the background.
    bool Make(bool wait)
    {
        var shape = ModelShape.Find(_model) ?? throw new InvalidDataException($"the model '{_model}' cannot be read");
        if (!wait && !shape.Mesh.Baked) return false;
        var (drawn, file) = (Draw(shape, Size * 2), KeptFile(ModelFiles.Shared));
        _reading = Background.Run(() =>
        {
            using (drawn)
            {
                byte[] picture = Fit(drawn, Size);
                DiskCache.Keep(file, picture);
                return (SKImage?)Decode(picture);
            }
        });
        return true;
    }

    static SKImage Decode(byte[] picture) => SKImage.FromEncodedData(picture).ToRasterImage(true);

    // Icons are asked for in the middle of drawing the interface, whose frame buffer and viewport must be there again afterwards.
    static SKBitmap Draw(ModelShape shape, int size)
    {
        var gl = Gpu.Gl;
        Span<int> viewport = stackalloc int[4];
        gl.GetInteger(GetPName.Viewport, viewport);
        int frame = gl.GetInteger(GetPName.DrawFramebufferBinding);
        var world = Matrix4x4.CreateRotationY(float.DegreesToRadians(shape.IsFigure ? 155 : 168));
        using var target = new Texture(shape.Name, size, size);
        Renderer.Shared.DrawAlone(shape, world, Facing(shape.Bounds.Moved(world), shape.IsFigure ? 15 : 30, size), target);
        var drawn = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        gl.ReadPixels(0, 0, (uint)size, (uint)size, PixelFormat.Rgba, PixelType.UnsignedByte, (void*)drawn.GetPixels());
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)frame);
        gl.Viewport(viewport[0], viewport[1], (uint)viewport[2], (uint)viewport[3]);
        return drawn;
    }

    static Lens Facing(Bounds bounds, float pitch, int size)
    {
        var turn = Matrix4x4.CreateFromQuaternion(Turn.FromAngles(new(pitch, -45, 0)));
        Vector3 right = turn.X.AsVector3(), up = turn.Y.AsVector3(), forward = turn.Z.AsVector3();
        float radius = MathF.Max(.05f, bounds.Size.Length() / 2), distance = radius * 8;
        var eye = bounds.Center - forward * distance;
        var projection = Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(2 * MathF.Asin(radius / distance), 1, distance / 2, distance * 2);
        var view = Matrix4x4.CreateLookToLeftHanded(eye, forward, up) * projection;
        return new(view, eye, right, up, new(size), projection.M22 * size / 2, distance, OwnLight, new(0, 0, size, size));
    }

    // Cuts off what is empty, and turns the picture upright.
    static byte[] Fit(SKBitmap drawn, int size)
    {
        int width = drawn.Width;
        var used = Rect.Around(new(width / 2), Vector2.One);
        var pixels = drawn.GetPixelSpan();
        for (int i = 0; i < width * width; i++)
            if (pixels[i * 4 + 3] > 0) used = used.Join(new(i % width, i / width, i % width + 1, i / width + 1));
        using var surface = SKSurface.Create(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        float scale = (size - 8) / MathF.Max(used.Width, used.Height);
        surface.Canvas.Translate(size / 2, size / 2);
        surface.Canvas.Scale(scale, -scale);
        using var image = SKImage.FromBitmap(drawn);
        surface.Canvas.DrawImage(image, -used.Center.X, -used.Center.Y, new SKSamplingOptions(SKFilterMode.Linear));
        using var fitted = surface.Snapshot();
        using var data = fitted.PeekPixels().Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 1))!;
        return data.ToArray();
    }
}
