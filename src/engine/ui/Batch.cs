using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Quads in pixels from the lower left corner, drawn in order. Everything from the atlas in a row is one draw call.</summary>
sealed unsafe class Batch
{
    const int MostQuads = 16384;

    static Shader? _fromPages, _fromTexture, _plain;
    static uint _corners, _pages;
    static int _layers;

    readonly List<(Texture? Source, bool Plain, int Quads)> _runs = [];
    readonly uint _format, _vertices;

    const string Vertex = """
        layout(location=0) in vec2 Place; layout(location=1) in vec2 Source; layout(location=2) in vec4 Color; layout(location=3) in vec4 Look;
        uniform vec2 Screen;
        out vec3 source; out vec4 color; flat out vec2 look;
        void main() {
            source = vec3(Source, Look.x * 255.0); color = Color; look = Look.yz;
            gl_Position = vec4(Place / Screen * 2.0 - 1.0, 0, 1);
        }
        """;

    // look.x turns the picture pale grey, look.y brightens it in proportion, so that a dark edge stays dark.
    // Colours are multiplied by alpha already.
    static string Fragment(string sampler, string texel) => $$"""
        in vec3 source; in vec4 color; flat in vec2 look;
        uniform {{sampler}} Image;
        out vec4 result;
        void main() {
            vec4 x = {{texel}};
            vec3 lit = min(x.rgb * (1. + look.y), x.a);
            x.rgb = mix(lit, vec3(dot(x.rgb, vec3(.21, .36, .08))) + x.a * .31, look.x);
            result = x * color;
        }
        """;

    public Batch()
    {
        var gl = Gpu.Gl;
        _fromPages ??= new(Vertex, Fragment("sampler2DArray", "texture(Image, source)"));
        _fromTexture ??= new(Vertex, Fragment("sampler2D", "texture(Image, source.xy)"));
        _plain ??= new(Vertex, Fragment("sampler2D", "vec4(1)"));
        _format = gl.GenVertexArray();
        gl.BindVertexArray(_format);
        if (_corners == 0)
        {
            var corners = new uint[MostQuads * 6];
            ReadOnlySpan<uint> quad = [0, 1, 2, 0, 2, 3];
            for (int i = 0; i < corners.Length; i++) corners[i] = (uint)(i / 6 * 4) + quad[i % 6];
            _corners = Gpu.Buffer<uint>(BufferTargetARB.ElementArrayBuffer, corners);
        }
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, _corners);
        _vertices = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        uint size = (uint)sizeof(WidgetVertex);
        gl.VertexAttribPointer(0, 2, VertexAttribPointerType.Float, false, size, (void*)0);
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, size, (void*)8);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, size, (void*)16);
        gl.VertexAttribPointer(3, 4, VertexAttribPointerType.UnsignedByte, true, size, (void*)20);
        for (uint i = 0; i < 4; i++) gl.EnableVertexAttribArray(i);
    }

    public void Clear() => _runs.Clear();

    /// <param name="plain">They are only colour, which software fills much faster than a picture.</param>
    public void Add(Texture? source, bool plain, int quads)
    {
        if (_runs is [.., var last] && (last.Source, last.Plain) == (source, plain)) _runs[^1] = (source, plain, last.Quads + quads);
        else _runs.Add((source, plain, quads));
    }

    public void Upload(Span<WidgetVertex> vertices)
    {
        Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        fixed (WidgetVertex* v = vertices)
            Gpu.Gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(vertices.Length * sizeof(WidgetVertex)), v, BufferUsageARB.DynamicDraw);
    }

    public void Draw(Vector2 screen)
    {
        SendPages();
        var gl = Gpu.Gl;
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        gl.Enable(EnableCap.Blend);
        gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        gl.ActiveTexture(TextureUnit.Texture0);
        gl.BindVertexArray(_format);
        int first = 0;
        foreach (var (source, plain, quads) in _runs)
        {
            var shader = plain ? _plain! : source == null ? _fromPages! : _fromTexture!;
            shader.Use();
            shader.Set("Screen", screen);
            if (source == null) gl.BindTexture(TextureTarget.Texture2DArray, _pages);
            else gl.BindTexture(TextureTarget.Texture2D, source.Id);
            for (int left = quads; left > 0; left -= MostQuads)
            {
                int some = Math.Min(left, MostQuads);
                gl.DrawElementsBaseVertex(PrimitiveType.Triangles, (uint)some * 6, DrawElementsType.UnsignedInt, (void*)0, first * 4);
                first += some;
            }
        }
    }

    // Another number of layers means that all pages are sent anew, so there is room for all from the start. Mostly only changed rows are sent.
    static void SendPages()
    {
        var gl = Gpu.Gl;
        int layers = Math.Max(AtlasPages.Most, AtlasPages.Count);
        if (_layers != layers)
        {
            _layers = layers;
            if (_pages != 0) gl.DeleteTexture(_pages);
            _pages = gl.GenTexture();
            gl.BindTexture(TextureTarget.Texture2DArray, _pages);
            gl.TexImage3D(TextureTarget.Texture2DArray, 0, InternalFormat.Rgba8, AtlasPages.Size, AtlasPages.Size,
                (uint)_layers, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
            gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMinFilter, (int)GLEnum.Linear);
            gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMagFilter, (int)GLEnum.Linear);
            gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureWrapS, (int)GLEnum.ClampToEdge);
            gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureWrapT, (int)GLEnum.ClampToEdge);
            AtlasPages.SendAll();
        }
        for (int i = 0; i < AtlasPages.Count; i++)
        {
            var rows = AtlasPages.TakeChanged(i, out int top);
            if (rows.Length == 0) continue;
            gl.BindTexture(TextureTarget.Texture2DArray, _pages);
            gl.PixelStore(PixelStoreParameter.UnpackAlignment, 4);
            fixed (byte* pixels = rows)
                gl.TexSubImage3D(TextureTarget.Texture2DArray, 0, 0, top, i, AtlasPages.Size,
                    (uint)(rows.Length / AtlasPages.Size / 4), 1, PixelFormat.Rgba, PixelType.UnsignedByte, pixels);
        }
    }
}
