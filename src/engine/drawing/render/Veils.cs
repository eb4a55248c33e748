using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>See-through triangles that are collected anew for every picture: soft shadows of what moves, flat meshes, particles.</summary>
sealed unsafe class Veils
{
    /// <summary>Form: a place in a square of -1 to 1; how pointed the figure in it is (0 round, 1 a star); how sharp its edge is.</summary>
    readonly record struct Vertex(Vector3 Place, Vector4 Form, Rgba Color);

    const float Lift = .035f;
    static readonly Color Shade = new(.12f, .10f, .20f);
    static readonly Vector3 ByMoonlight = new(.46f, .50f, .74f);

    readonly List<Vertex> _vertices = [], _puffs = [];
    readonly uint _format = Gpu.Gl.GenVertexArray(), _buffer = Gpu.Gl.GenBuffer(), _clouds = Clouds.MakeTexture();

    public Veils()
    {
        var gl = Gpu.Gl;
        gl.BindVertexArray(_format);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _buffer);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, (uint)sizeof(Vertex), (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Vertex), (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, (uint)sizeof(Vertex), (void*)28);
        for (uint i = 0; i < 3; i++) gl.EnableVertexAttribArray(i);
    }

    static Color Multiplied(Color color) => color * new Color(color.A, color.A, color.A);

    static Color LitBy(in Daylight light)
    {
        var lit = Vector3.Min(Vector3.SquareRoot(light.Sky + light.Sun * .7f), Vector3.One);
        lit *= Vector3.Lerp(Vector3.One, ByMoonlight, light.Moon);
        return new(lit.X, lit.Y, lit.Z);
    }

    void Square(Vector3 middle, Vector3 right, Vector3 up, Color color, float pointed, float sharp, float extent = 1)
    {
        foreach (int corner in (ReadOnlySpan<int>)[0, 1, 2, 2, 1, 3])
        {
            float x = corner % 2 * 2 - 1, y = corner / 2 * 2 - 1;
            _vertices.Add(new(middle + right * x + up * y, new(x * extent, y * extent, pointed, sharp), color));
        }
    }

    /// <summary>A soft ellipse on the ground. That of a figure stretches from its feet away from the sun.</summary>
    public void AddShadow(Standing standing, Map map, in Daylight light)
    {
        var (shape, world) = (standing.Stance.Shape!, standing.Stance.World);
        float floor = map.HeightAt(world.Translation), height = world.M42 - floor;
        if (height < -.3f) return;
        if (height < .3f) (floor, height) = (MathF.Max(floor, world.M42), 0);      // on stairs, on a plinth
        var away = new Vector3(light.ToSun.X, 0, light.ToSun.Z) / -light.ToSun.Y;
        Vector3 middle = Vector3.Transform(shape.Bounds.Center, world), along, across;
        if (shape.IsFigure) (middle, along, across) = FigureShadow(world.Translation, new Vector3(world.M21, world.M22, world.M23).Length(), light);
        else
        {
            along = new Vector3(world.M31, 0, world.M33) * shape.Bounds.Size.Z * .55f;
            across = new Vector3(world.M11, 0, world.M13) * shape.Bounds.Size.X * .55f;
        }
        Square(middle with { Y = floor + Lift } + away * height, across, along, ShadeIn(light, 1 / (1 + height * .5f)), 0, 1.6f);
    }

    /// <summary>That of somebody of a crowd, whose feet are on the ground.</summary>
    public void AddShadow(Vector3 feet, float size, float strength, in Daylight light)
    {
        var (middle, along, across) = FigureShadow(feet, size, light);
        Square(middle with { Y = feet.Y + Lift }, across, along, ShadeIn(light, strength), 0, 1.6f);
    }

    static Color ShadeIn(in Daylight light, float strength) => Multiplied(Shade with { A = (light.Night < .9f ? .46f : .3f) * strength });

    static (Vector3 Middle, Vector3 Along, Vector3 Across) FigureShadow(Vector3 feet, float size, in Daylight light)
    {
        float length = light.Night < .9f ? 1.6f : 1;
        var along = Vector3.Normalize(new(-light.ToSun.X, 0, -light.ToSun.Z)) * .18f * size;
        return (feet + along * (length - .9f), along * length, new(along.Z, 0, -along.X));
    }

    /// <summary>Adds what a camera sees of a flat mesh, and tells the box around that.</summary>
    public Bounds AddFlat(FlatMesh flat, in Lens lens, in Daylight light)
    {
        var (world, all) = (flat.Object.WorldMatrix * Matrix4x4.CreateTranslation(0, Lift, 0), Bounds.Nothing);
        var corners = CollectionsMarshal.AsSpan(flat.Corners);
        var tint = flat.Lit ? flat.Color * LitBy(light) : flat.Color;
        for (; corners.Length >= 3; corners = corners[3..])
        {
            var bounds = Bounds.Nothing;
            foreach (var (place, color) in corners[..3])
            {
                _vertices.Add(new(Vector3.Transform(place, world), new(0, 0, 0, 1), Multiplied(color * tint)));
                bounds = bounds.With(_vertices[^1].Place);
            }
            if (lens.Sees(bounds)) all = all.Join(bounds);
            else _vertices.RemoveRange(_vertices.Count - 3, 3);
        }
        return all;
    }

    public void AddParticles(in Lens lens, in Daylight light)
    {
        var lit = LitBy(light);
        // By day a firework hardly colours the ground.
        float seen = MathF.Max(.2f, light.Night);
        var dark = new Color(seen, seen, seen);
        foreach (var particles in Particles.All)
        {
            if (!lens.Shows(particles.Object.Layer)) continue;
            var (first, end) = particles.Flying;
            for (int number = first; number < end; number++)
            {
                if (particles.At(number) is not var (place, before, size, angle, color)) continue;
                var (sine, cosine) = MathF.SinCos(angle);
                Vector3 right = (lens.Right * cosine + lens.Up * sine) * size / 2, up = (lens.Up * cosine - lens.Right * sine) * size / 2;
                color = Multiplied(color);
                switch (particles.Shape)
                {
                    case ParticleShape.Puff: Cloud(place, size, number, color * lit, lens); break;
                    case ParticleShape.Glow: Square(place, right, up, color with { A = color.A * .6f }, 0, 1.3f); break;
                    case ParticleShape.Star: Square(place, right, up, color, 1, 6); break;
                    case ParticleShape.Streak: Streak(place, before, size, color with { A = color.A * .7f }, lens); break;
                    case ParticleShape.Gleam: Gleam(place, size, color * dark, lens); break;
                    default: Square(place, right, up * .6f * MathF.Cos(angle * 1.7f), color, 0, 1, extent: 0); break;
                }
            }
        }
    }

    // Never turned, since its light comes from above; four clouds and their mirror images are variety enough. It is drawn a little
    // nearer to the eye, or the ground would cut it straight off.
    void Cloud(Vector3 middle, float size, int number, Color color, in Lens lens)
    {
        var (right, up) = (lens.Right * size / 2, lens.Up * size / 2);
        middle += Vector3.Normalize(lens.Eye - middle) * size * .7f;
        foreach (int corner in (ReadOnlySpan<int>)[0, 1, 2, 2, 1, 3])
        {
            int x = corner % 2, y = corner / 2, across = (number & 4) == 0 ? x : 1 - x;
            _puffs.Add(new(middle + right * (x * 2 - 1) + up * (y * 2 - 1),
                new((across + (number & 1)) / 2f, (y + (number >> 1 & 1)) / 2f, 0, 0), color));
        }
    }

    // Bright at its head, gone at its tail.
    void Streak(Vector3 head, Vector3 tail, float size, Color color, in Lens lens)
    {
        var along = head - tail;
        var across = Vector3.Cross(along, Vector3.Cross(lens.Right, lens.Up));
        if (across.LengthSquared() < 1e-8f) return;
        across *= size / 2 / across.Length();
        head += Vector3.Normalize(along) * size;
        foreach (int corner in (ReadOnlySpan<int>)[0, 1, 2, 2, 1, 3])
        {
            float side = corner % 2 * 2 - 1, end = corner / 2;
            _vertices.Add(new((end > 0 ? head : tail) + across * side, new(side, end * 1.4f - .4f, 0, 2.2f), end > 0 ? color : default(Color)));
        }
    }

    // Drawn nearer to the eye than what it shines on, and only added to it.
    void Gleam(Vector3 place, float size, Color color, in Lens lens)
    {
        var near = Vector3.Lerp(place, lens.Eye, .3f);
        Square(near, new(size * .35f, 0, 0), new(0, 0, size * .35f), color with { A = 0 }, 0, 1);
    }

    /// <summary>Draws and forgets what was added.</summary>
    public void Draw(in Lens lens)
    {
        Draw(_vertices, Programs.Veil, lens);
        if (_puffs.Count == 0) return;
        Programs.Bind(Programs.CloudUnit, _clouds);
        Draw(_puffs, Programs.Puff, lens);
    }

    void Draw(List<Vertex> vertices, Shader shader, in Lens lens)
    {
        if (vertices.Count == 0) return;
        var gl = Gpu.Gl;
        gl.BindVertexArray(_format);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _buffer);
        gl.BufferData<Vertex>(BufferTargetARB.ArrayBuffer, CollectionsMarshal.AsSpan(vertices), BufferUsageARB.StreamDraw);
        shader.Use();
        shader.Set("View", lens.View);
        gl.DrawArrays(PrimitiveType.Triangles, 0, (uint)vertices.Count);
        vertices.Clear();
    }
}
