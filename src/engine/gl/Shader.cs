using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A linked program with its uniforms by name. Sources start after the version line.</summary>
public sealed unsafe class Shader
{
    readonly uint _id;
    readonly Dictionary<string, int> _places = [];

    public Shader(string vertex, string fragment)
    {
        _id = Gpu.Gl.CreateProgram();
        Attach(ShaderType.VertexShader, vertex);
        Attach(ShaderType.FragmentShader, fragment);
        Gpu.Gl.LinkProgram(_id);
        if (Gpu.Gl.GetProgram(_id, ProgramPropertyARB.LinkStatus) == 0) throw new InvalidOperationException(Gpu.Gl.GetProgramInfoLog(_id));
    }

    void Attach(ShaderType type, string source)
    {
        uint shader = Gpu.Gl.CreateShader(type);
        Gpu.Gl.ShaderSource(shader, "#version 330 core\n" + source);
        Gpu.Gl.CompileShader(shader);
        if (Gpu.Gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0)
            throw new InvalidOperationException($"{type}: {Gpu.Gl.GetShaderInfoLog(shader)}\n{source}");
        Gpu.Gl.AttachShader(_id, shader);
        Gpu.Gl.DeleteShader(shader);
    }

    int this[string name] => _places.TryGetValue(name, out int place) ? place : _places[name] = Gpu.Gl.GetUniformLocation(_id, name);

    public void Use() => Gpu.Gl.UseProgram(_id);
    public void Set(string name, Vector4 v) => Gpu.Gl.Uniform4(this[name], v.X, v.Y, v.Z, v.W);
    public void Set(string name, Vector3 v) => Gpu.Gl.Uniform3(this[name], v.X, v.Y, v.Z);
    public void Set(string name, Vector2 v) => Gpu.Gl.Uniform2(this[name], v.X, v.Y);
    public void Set(string name, float v) => Gpu.Gl.Uniform1(this[name], v);
    public void Set(string name, int v) => Gpu.Gl.Uniform1(this[name], v);
    public void Set(string name, in Matrix4x4 m)
    {
        fixed (Matrix4x4* p = &m) Gpu.Gl.UniformMatrix4(this[name], 1, false, (float*)p);
    }
    public void Set(string name, ReadOnlySpan<float> all) => Gpu.Gl.Uniform1(this[name], all);
}
