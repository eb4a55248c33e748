using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A picture with depth and stencil to draw into. With several samples it has no texture, and must be copied to be seen.</summary>
sealed class Frame(int samples)
{
    public const ClearBufferMask Depth = ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit;
    public const ClearBufferMask Everything = Depth | ClearBufferMask.ColorBufferBit;

    uint _color, _depth;
    Vector2 _size;

    public Vector2 Size => _size;
    public uint Id { get; private set; }
    public uint Texture { get; private set; }

    /// <summary>A frame buffer that draws into a texture; it stays bound.</summary>
    public static uint Around(uint texture, FramebufferAttachment attachment = FramebufferAttachment.ColorAttachment0)
    {
        uint id = Gpu.Gl.GenFramebuffer();
        Gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, id);
        Gpu.Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, attachment, TextureTarget.Texture2D, texture, 0);
        return id;
    }

    /// <summary>Makes it anew if it has another size.</summary>
    public Frame Sized(Vector2 size)
    {
        if (size == _size) return this;
        var gl = Gpu.Gl;
        Release();
        _size = size;
        gl.ActiveTexture(TextureUnit.Texture0);
        Texture = samples > 0 ? 0 : Gpu.Texture(InternalFormat.Rgba8, PixelFormat.Rgba, (int)size.X, (int)size.Y, default);
        Id = Around(Texture);
        if (samples > 0) _color = Attach(InternalFormat.Rgba8, FramebufferAttachment.ColorAttachment0);
        _depth = Attach(InternalFormat.Depth24Stencil8, FramebufferAttachment.DepthStencilAttachment);
        return this;
    }

    /// <summary>Gives its memory back until it is used again.</summary>
    public void Release()
    {
        if (Id == 0) return;
        Gpu.Gl.DeleteFramebuffer(Id);
        Gpu.Gl.DeleteTexture(Texture);
        Gpu.Gl.DeleteRenderbuffers([_color, _depth]);
        (Id, Texture, _color, _depth, _size) = (0, 0, 0, 0, default);
    }

    uint Attach(InternalFormat format, FramebufferAttachment attachment)
    {
        var gl = Gpu.Gl;
        uint buffer = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, format, (uint)_size.X, (uint)_size.Y);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, attachment, RenderbufferTarget.Renderbuffer, buffer);
        return buffer;
    }

    /// <summary>Copies some pixels to the same place of another frame buffer, which is then the one that is drawn into.</summary>
    public static void Copy(uint from, uint to, Rect part, ClearBufferMask what = ClearBufferMask.ColorBufferBit)
    {
        var gl = Gpu.Gl;
        var (left, bottom, right, top) = ((int)part.X0, (int)part.Y0, (int)MathF.Ceiling(part.X1), (int)MathF.Ceiling(part.Y1));
        gl.Disable(EnableCap.ScissorTest);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        gl.BlitFramebuffer(left, bottom, right, top, left, bottom, right, top, what, BlitFramebufferFilter.Nearest);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, to);
    }

    /// <summary>Copies the whole of a frame buffer over the whole window, which is then drawn into.</summary>
    public static void Stretch(uint from, Vector2 size, ClearBufferMask what = ClearBufferMask.ColorBufferBit)
    {
        var gl = Gpu.Gl;
        var filter = what == ClearBufferMask.ColorBufferBit ? BlitFramebufferFilter.Linear : BlitFramebufferFilter.Nearest;
        gl.Disable(EnableCap.ScissorTest);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, Gpu.Window);
        gl.BlitFramebuffer(0, 0, (int)size.X, (int)size.Y, 0, 0, Screen.Width, Screen.Height, what, filter);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Gpu.Window);
        gl.Viewport(0, 0, (uint)Screen.Width, (uint)Screen.Height);
    }

    /// <summary>Puts the picture into the system's own window. This frame buffer stays bound.</summary>
    public void Show()
    {
        var gl = Gpu.Gl;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        gl.Viewport(0, 0, (uint)_size.X, (uint)_size.Y);
        gl.Disable(EnableCap.ScissorTest);
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        gl.Disable(EnableCap.Blend);
        Programs.Whole.Use();
        Programs.Bind(0, Texture);
        Programs.FillPicture();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Id);
    }

    /// <summary>Limits drawing to a rectangle, whose units are so many pixels.</summary>
    public static void Limit(Rect part, int pixels = 1)
    {
        int left = (int)(part.X0 * pixels), bottom = (int)(part.Y0 * pixels);
        Gpu.Gl.Enable(EnableCap.ScissorTest);
        Gpu.Gl.Scissor(left, bottom, (uint)MathF.Max(0, MathF.Ceiling(part.X1 * pixels) - left),
            (uint)MathF.Max(0, MathF.Ceiling(part.Y1 * pixels) - bottom));
    }
}
