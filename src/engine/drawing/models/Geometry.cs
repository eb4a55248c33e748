using System.Numerics;

namespace Engine;

/// <summary>A corner of a model while it is being made. Open: the share of the sky that it sees, 0 to 255.</summary>
record struct Corner(Vector3 Place, Vector3 Normal, Ink Ink, byte Sway, byte Open = 255);

/// <summary>A colour of the palette. Glow: how much it shines at night; Warm: like a lamp, not in its own colour.</summary>
readonly record struct Ink(Rgba Color, byte Glow, bool Warm);

/// <summary>What a part is painted with: two inks for stripes, and how much it sways in the wind.</summary>
readonly record struct Coat(Ink A, Ink B, byte Sway = 0)
{
    public Coat Second => new(B, A, Sway);
    public Coat Pick(int stripe) => (stripe & 1) == 0 ? this : Second;
}

/// <summary>Triangles in the space of model files, which is right-handed.</summary>
sealed class Geometry
{
    public List<Corner> Corners { get; } = [];
    public List<int> Indices { get; } = [];

    public int Add(Vector3 place, Vector3 normal, Coat coat)
    {
        Corners.Add(new(place, normal, coat.A, coat.Sway));
        return Corners.Count - 1;
    }

    public void Tri(int a, int b, int c) => Indices.AddRange(a, b, c);
    public void Quad(int a, int b, int c, int d) => Indices.AddRange(a, b, c, a, c, d);

    /// <summary>The places of the triangle that starts at an index.</summary>
    public (Vector3 A, Vector3 B, Vector3 C) Triangle(int at) =>
        (Corners[Indices[at]].Place, Corners[Indices[at + 1]].Place, Corners[Indices[at + 2]].Place);

    public static float Longest(Vector3 a, Vector3 b, Vector3 c) =>
        MathF.Max(Vector3.Distance(a, b), MathF.Max(Vector3.Distance(b, c), Vector3.Distance(c, a)));

    public Bounds BoundsAt(in Matrix4x4 to)
    {
        var bounds = Bounds.Nothing;
        foreach (var corner in Corners) bounds = bounds.With(Vector3.Transform(corner.Place, to));
        return bounds;
    }

    /// <summary>A flat convex polygon; <paramref name="outward"/> only decides which side is the front.</summary>
    public void Face(Coat coat, Vector3 outward, params ReadOnlySpan<Vector3> places)
    {
        var normal = Vector3.Zero;
        for (int i = 0; i < places.Length; i++) normal += Vector3.Cross(places[i], places[(i + 1) % places.Length]);
        if (normal.LengthSquared() < 1e-12f) return;
        normal = Vector3.Normalize(Vector3.Dot(normal, outward) < 0 ? -normal : normal);
        int first = Corners.Count;
        foreach (var place in places) Add(place, normal, coat);
        for (int i = 2; i < places.Length; i++) Tri(first, first + i - 1, first + i);
    }

    /// <summary>Appends a moved copy and turns every triangle so that its front agrees with its normals, also after mirroring.</summary>
    public void Append(Geometry part, Matrix4x4 to, bool bothSides)
    {
        Matrix4x4.Invert(to, out var back);
        var forNormals = Matrix4x4.Transpose(back);
        int first = Corners.Count;
        foreach (var corner in part.Corners)
        {
            var normal = Vector3.TransformNormal(corner.Normal, forNormals);
            normal = normal.LengthSquared() > 0 ? Vector3.Normalize(normal) : Vector3.UnitY;
            Corners.Add(corner with { Place = Vector3.Transform(corner.Place, to), Normal = normal });
        }
        // The back has corners of its own: their normals keep it turned that way wherever the whole is appended next.
        int behind = part.Corners.Count;
        for (int i = 0; bothSides && i < behind; i++) Corners.Add(Corners[first + i] with { Normal = -Corners[first + i].Normal });
        for (int i = 0; i < part.Indices.Count; i += 3)
        {
            int a = part.Indices[i] + first, b = part.Indices[i + 1] + first, c = part.Indices[i + 2] + first;
            var cross = Vector3.Cross(Corners[b].Place - Corners[a].Place, Corners[c].Place - Corners[a].Place);
            if (!(cross.LengthSquared() >= 1e-14f)) continue;
            if (Vector3.Dot(cross, Corners[a].Normal + Corners[b].Normal + Corners[c].Normal) < 0) (b, c) = (c, b);
            Tri(a, b, c);
            if (bothSides) Tri(a + behind, c + behind, b + behind);
        }
    }

    /// <summary>Forgets faces thinner than a pixel, such as the rims of plates and frames; bars keep theirs.</summary>
    public void DropSlivers(float limit, Vector3 size)
    {
        float middle = MathF.Max(MathF.Min(size.X, size.Y), MathF.Min(MathF.Max(size.X, size.Y), size.Z));
        if (middle < limit * 3) return;
        // Triangles that share corners are one face: without the splinters that an outline was cut into, a plate would have holes.
        int[] faces = [.. Enumerable.Range(0, Corners.Count)];
        int Face(int corner) => faces[corner] == corner ? corner : faces[corner] = Face(faces[corner]);
        for (int i = 0; i < Indices.Count; i++) faces[Face(Indices[i])] = Face(Indices[i - i % 3]);
        var areas = new float[Corners.Count];
        for (int i = 0; i < Indices.Count; i += 3) areas[Face(Indices[i])] += Double(i) / 2;
        for (int i = Indices.Count - 3; i >= 0; i -= 3)
        {
            var (a, b, c) = Triangle(i);
            float longest = Longest(a, b, c);
            if (longest > limit * 5 && MathF.Max(Double(i), areas[Face(Indices[i])]) < limit * longest) Indices.RemoveRange(i, 3);
        }

        float Double(int at)
        {
            var (a, b, c) = Triangle(at);
            return Vector3.Cross(b - a, c - a).Length();
        }
    }

    /// <summary>Merges equal corners and forgets unused ones.</summary>
    public void Weld()
    {
        var seen = new Dictionary<Corner, int>();
        var kept = new List<Corner>();
        for (int i = 0; i < Indices.Count; i++)
        {
            var corner = Corners[Indices[i]];
            var key = corner with { Place = Vector3.Round(corner.Place * 4000), Normal = Vector3.Round(corner.Normal * 60), Open = 0 };
            if (seen.TryAdd(key, kept.Count)) kept.Add(corner);
            Indices[i] = seen[key];
        }
        Corners.Clear();
        Corners.AddRange(kept);
    }
}
