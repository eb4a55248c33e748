using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// The finished interface as a texture. While little changes, a frame redraws only the changed part of it and copies the tiles that
/// are used to the window: opaque ones without blending, empty ones not at all.
/// </summary>
sealed unsafe class Surface
{
    const int Tile = 32, MostSpans = 4096;
    const byte Blended = 1, Opaque = 2;              // 0 is empty

    static Shader? _copy;

    readonly Vector2[] _spans = new Vector2[MostSpans * 6];
    readonly uint _format, _corners, _frame, _texture;
    byte[] _tiles = [];
    int _width, _height, _columns, _rows, _opaque, _blended;

    /// <summary>False while it does not show the interface as it is.</summary>
    public bool Valid { get; set; }

    public Surface()
    {
        var gl = Gpu.Gl;
        _copy ??= new("""
            layout(location=0) in vec2 Place; uniform vec2 Screen;
            void main() { gl_Position = vec4(Place / Screen * 2.0 - 1.0, 0, 1); }
            """, "uniform sampler2D Image; out vec4 result; void main() { result = texelFetch(Image, ivec2(gl_FragCoord.xy), 0); }");
        _format = gl.GenVertexArray();
        gl.BindVertexArray(_format);
        _corners = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _corners);
        gl.VertexAttribPointer(0, 2, VertexAttribPointerType.Float, false, 8, (void*)0);
        gl.EnableVertexAttribArray(0);
        _frame = gl.GenFramebuffer();
        _texture = gl.GenTexture();
    }

    public void Resize(Vector2 size)
    {
        if (((int)size.X, (int)size.Y) == (_width, _height)) return;
        _width = (int)size.X;
        _height = (int)size.Y;
        Valid = false;
        _columns = (_width + Tile - 1) / Tile;
        _rows = (_height + Tile - 1) / Tile;
        _tiles = new byte[_columns * _rows];
        Gpu.Gl.BindTexture(TextureTarget.Texture2D, _texture);
        Gpu.Gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, (uint)_width, (uint)_height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        Gpu.Filter(GLEnum.Nearest, GLEnum.ClampToEdge);
    }

    /// <summary>Draws what lies in a rectangle of pixels again.</summary>
    public void Redraw(Batch batch, Rect part)
    {
        var gl = Gpu.Gl;
        int window = gl.GetInteger(GetPName.DrawFramebufferBinding);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, _frame);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, _texture, 0);
        gl.Enable(EnableCap.ScissorTest);
        int x = Math.Max(0, (int)part.X0 - 1), y = Math.Max(0, (int)part.Y0 - 1);
        gl.Scissor(x, y, (uint)Math.Max(0, part.X1 + 1 - x), (uint)Math.Max(0, part.Y1 + 1 - y));
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        batch.Draw(new(_width, _height));
        gl.Disable(EnableCap.ScissorTest);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)window);
        Valid = true;
    }

    /// <summary>Notes which tiles are used, from the quads that are drawn and the areas without transparency.</summary>
    public void Map(ReadOnlySpan<WidgetVertex> quads, List<(Rect Area, int Order)> covers)
    {
        Array.Clear(_tiles);
        for (int i = 0; i < quads.Length; i += 4)
        {
            Vector2 a = quads[i].Place, b = a;
            for (int k = 1; k < 4; k++) (a, b) = (Vector2.Min(a, quads[i + k].Place), Vector2.Max(b, quads[i + k].Place));
            Mark((int)MathF.Floor(a.X / Tile), (int)MathF.Floor(a.Y / Tile), (int)((b.X - .01f) / Tile), (int)((b.Y - .01f) / Tile), Blended);
        }
        foreach (var (c, _) in covers)
            Mark((int)MathF.Ceiling(c.X0 / Tile), (int)MathF.Ceiling(c.Y0 / Tile), (int)MathF.Floor(c.X1 / Tile) - 1,
                (int)MathF.Floor(c.Y1 / Tile) - 1, Opaque);
        _opaque = Spans(Opaque, 0);
        _blended = Spans(Blended, _opaque) - _opaque;
        Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, _corners);
        fixed (Vector2* p = _spans) Gpu.Gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)((_opaque + _blended) * 8), p, BufferUsageARB.DynamicDraw);
    }

    void Mark(int left, int bottom, int right, int top, byte kind)
    {
        for (int y = Math.Max(0, bottom); y <= Math.Min(top, _rows - 1); y++)
            for (int x = Math.Max(0, left); x <= Math.Min(right, _columns - 1); x++)
                if (_tiles[y * _columns + x] < kind) _tiles[y * _columns + x] = kind;
    }

    // Neighbouring tiles of one kind as one rectangle.
    int Spans(byte kind, int count)
    {
        for (int y = 0; y < _rows; y++)
            for (int x = 0; x < _columns; x++)
            {
                int start = x;
                while (x < _columns && _tiles[y * _columns + x] == kind) x++;
                if (x == start || count + 6 > _spans.Length) continue;
                Vector2 a = new(start * Tile, y * Tile), b = new(x * Tile, (y + 1) * Tile);
                ReadOnlySpan<Vector2> corners = [a, new(b.X, a.Y), b, a, b, new(a.X, b.Y)];
                corners.CopyTo(_spans.AsSpan(count));
                count += 6;
            }
        return count;
    }

    public void Copy()
    {
        var gl = Gpu.Gl;
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        gl.Disable(EnableCap.Blend);
        _copy!.Use();
        _copy.Set("Screen", new Vector2(_width, _height));
        gl.BindVertexArray(_format);
        gl.ActiveTexture(TextureUnit.Texture0);
        gl.BindTexture(TextureTarget.Texture2D, _texture);
        if (_opaque > 0) gl.DrawArrays(PrimitiveType.Triangles, 0, (uint)_opaque);
        gl.Enable(EnableCap.Blend);
        gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        if (_blended > 0) gl.DrawArrays(PrimitiveType.Triangles, _opaque, (uint)_blended);
    }
}
