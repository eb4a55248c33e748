using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>The graphics card, once there is a window; short forms for what every renderer makes of it.</summary>
public static unsafe class Gpu
{
    static readonly List<string> SoftwareRenderers = ["llvmpipe", "softpipe", "SwiftShader", "Basic Render"];

    static GL? _gl;
    static delegate* unmanaged<uint> _resetStatus;
    static uint _clock;
    static bool _isClockRunning;

    /// <summary>False while the game runs blind. What draws must ask this before it makes buffers or textures.</summary>
    public static bool Ready => _gl != null;
    public static GL Gl => _gl ?? throw new InvalidOperationException("Nothing can be drawn without a window");

    /// <summary>Drawn by the processor: what rests is then better kept than drawn again.</summary>
    public static bool Software { get; private set; }

    /// <summary>Set before the window opens, it lets a machine without a card draw as one with a card does: so can be tried what most players see.</summary>
    public static bool ActsAsCard { get; set; }

    /// <summary>The frame buffer that stands for the window.</summary>
    internal static uint Window { get; set; }

    public static string Interface => Ready ? "OpenGL" : "None";
    public static string Version => Ready ? Gl.GetStringS(StringName.Version) : "None";

    /// <summary>The driver has started anew, and what was made here is gone. Not every driver can tell.</summary>
    internal static bool IsLost => _resetStatus != null && _resetStatus() != 0;

    /// <summary>Seconds that the card took for one of the last pictures.</summary>
    internal static double PictureSeconds { get; private set; }

    internal static void Start(GL gl)
    {
        _gl = gl;
        string? question = gl.IsExtensionPresent("GL_KHR_robustness") ? "glGetGraphicsResetStatus"
            : gl.IsExtensionPresent("GL_ARB_robustness") ? "glGetGraphicsResetStatusARB" : null;
        if (question != null && gl.Context.TryGetProcAddress(question, out nint address)) _resetStatus = (delegate* unmanaged<uint>)address;
        string name = gl.GetStringS(StringName.Renderer);
        Software = !ActsAsCard && SoftwareRenderers.Exists(name.Contains);
        if (Software && OperatingSystem.IsLinux()) KeepFreedMemory();
    }

    /// <summary>After much has been freed at once: hands it back to the system, from which small frames would never need so much again.</summary>
    public static void ReturnFreedMemory()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out nint library) && NativeLibrary.TryGetExport(library, "malloc_trim", out nint export))
            ((delegate* unmanaged<nuint, int>)export)(0);
    }

    // The software renderer takes and frees tens of megabytes in every frame. Handing them back to the system each time costs more than drawing.
    static void KeepFreedMemory()
    {
        const int trimThreshold = -1, topPad = -2, mapThreshold = -3;
        if (!NativeLibrary.TryLoad("libc.so.6", out nint library) || !NativeLibrary.TryGetExport(library, "mallopt", out nint export)) return;
        var set = (delegate* unmanaged<int, int, int>)export;
        set(trimThreshold, 128 << 20);
        set(topPad, 16 << 20);
        set(mapThreshold, 8 << 20);
    }

    /// <summary>A software renderer places corners on the game's thread. Told to, it fills pixels on the others meanwhile.</summary>
    internal static void StartFilling()
    {
        if (Software) Gl.Flush();
    }

    /// <summary>Measures a picture. The card tells some pictures later, and none is measured until then, so that nothing waits for it.</summary>
    internal static void StartClock()
    {
        if (_clock == 0) _clock = Gl.GenQuery();
        else
        {
            Gl.GetQueryObject(_clock, QueryObjectParameterName.ResultAvailable, out int told);
            if (told == 0) return;
            Gl.GetQueryObject(_clock, QueryObjectParameterName.Result, out ulong nanoseconds);
            PictureSeconds = nanoseconds / 1e9;
        }
        Gl.BeginQuery(QueryTarget.TimeElapsed, _clock);
        _isClockRunning = true;
    }

    internal static void StopClock()
    {
        if (_isClockRunning) Gl.EndQuery(QueryTarget.TimeElapsed);
        _isClockRunning = false;
    }

    public static uint Buffer<T>(BufferTargetARB target, ReadOnlySpan<T> data) where T : unmanaged
    {
        uint buffer = Gl.GenBuffer();
        Gl.BindBuffer(target, buffer);
        Gl.BufferData(target, data, BufferUsageARB.StaticDraw);
        return buffer;
    }

    /// <summary>A texture of width x height; it stays bound.</summary>
    public static uint Texture(InternalFormat stored, PixelFormat given, int width, int height, ReadOnlySpan<byte> data, GLEnum filter = GLEnum.Linear, GLEnum wrap = GLEnum.ClampToEdge)
    {
        uint texture = Gl.GenTexture();
        Gl.BindTexture(TextureTarget.Texture2D, texture);
        Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* pixels = data)
            Gl.TexImage2D(TextureTarget.Texture2D, 0, stored, (uint)width, (uint)height, 0, given, PixelType.UnsignedByte, pixels);
        Filter(filter, wrap);
        return texture;
    }

    /// <summary>Sets how the bound texture is read between its pixels and beyond its edge.</summary>
    public static void Filter(GLEnum filter, GLEnum wrap)
    {
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)filter);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)filter);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)wrap);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)wrap);
    }

    /// <summary>Lets a texture be shown much smaller than it is without its lines breaking up.</summary>
    public static void AddSmallerSizes(uint texture)
    {
        Gl.BindTexture(TextureTarget.Texture2D, texture);
        Gl.GenerateMipmap(TextureTarget.Texture2D);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)GLEnum.LinearMipmapLinear);
    }

    /// <summary>The pixels of the bound frame buffer, or of a part of it, top row first.</summary>
    public static SKImage Read(int width, int height, int left = 0, int bottom = 0)
    {
        // The picture takes over what is read: with a large window, each copy would be felt.
        using var pixels = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        Gl.ReadPixels(left, bottom, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, (void*)pixels.GetPixels());
        Snapshot.Overturn(pixels);
        pixels.SetImmutable();
        return SKImage.FromBitmap(pixels);
    }

    /// <summary>Saves the window's picture as a PNG file.</summary>
    public static void SavePicture(string file)
    {
        using var image = Read(Screen.Width, Screen.Height);
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        using var stream = File.Create(file);
        data.SaveTo(stream);
    }
}
