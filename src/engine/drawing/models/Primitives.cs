using System.Numerics;

namespace Engine;

/// <summary>The primitives. Each one stands on the origin: x and z are centred, y starts at 0.</summary>
sealed class Primitives(int level)
{
    /// <summary>People are what players look at from near, so that their heads and hats get more sides there, and stay round from afar.</summary>
    public bool Figure { get; set; }

    /// <summary>
    /// Fewer sides for the distant levels of detail, above all on small parts. Stripes would jump from one level to the next, so they stay
    /// as many until they are small; then there are six at least, or one colour would hide the other.
    /// </summary>
    public int Sides(int n, float radius = .1f, bool striped = false) =>
        level == 0 ? (Figure ? n * 9 / 5 : n) : striped && !Figure && (level == 1 || radius > .3f) ? n
        : Math.Max(striped || Figure && radius > .08f ? 6 : 4, (int)(n * MathF.Min(.9f, (level == 1 ? .65f : .4f) + radius * .4f)) & ~1);
    float Bevel(float b) => level == 0 ? b : 0;
    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>Box with softened top and upright edges; 'taper' scales the top.</summary>
    public Geometry Box(float w, float h, float d, Coat c, float bevel = 0, float taper = 1)
    {
        var m = new Geometry();
        float b = MathF.Min(Bevel(bevel), MathF.Min(w, d) * .49f), x = w / 2, z = d / 2;
        Vector3 At(float px, float py, float pz) => V(px, 0, pz) * (1 + (taper - 1) * (py / h)) + V(0, py, 0);
        if (b <= 0)
        {
            m.Face(c, V(0, 1, 0), At(-x, h, -z), At(x, h, -z), At(x, h, z), At(-x, h, z));
            foreach (int s in (int[])[-1, 1])
            {
                m.Face(c, V(s, 0, 0), At(s * x, 0, -z), At(s * x, 0, z), At(s * x, h, z), At(s * x, h, -z));
                m.Face(c, V(0, 0, s), At(-x, 0, s * z), At(x, 0, s * z), At(x, h, s * z), At(-x, h, s * z));
            }
            return m;
        }
        // Faces keep flat normals; the narrow strips between them blend from one to the next.
        int[,] top = new int[2, 2], onX = new int[2, 4], onZ = new int[2, 4];
        foreach (var (i, j) in ((int, int)[])[(0, 0), (0, 1), (1, 0), (1, 1)])
        {
            int sx = i * 2 - 1, sz = j * 2 - 1;
            top[i, j] = m.Add(At(sx * (x - b), h, sz * (z - b)), V(0, 1, 0), c);
            onX[i, j] = m.Add(At(sx * x, 0, sz * (z - b)), V(sx, 0, 0), c);
            onX[i, j + 2] = m.Add(At(sx * x, h - b, sz * (z - b)), V(sx, 0, 0), c);
            onZ[j, i] = m.Add(At(sx * (x - b), 0, sz * z), V(0, 0, sz), c);
            onZ[j, i + 2] = m.Add(At(sx * (x - b), h - b, sz * z), V(0, 0, sz), c);
        }
        m.Quad(top[0, 0], top[1, 0], top[1, 1], top[0, 1]);
        for (int i = 0; i < 2; i++)
        {
            m.Quad(onX[i, 0], onX[i, 1], onX[i, 3], onX[i, 2]);
            m.Quad(onZ[i, 0], onZ[i, 1], onZ[i, 3], onZ[i, 2]);
            m.Quad(onX[i, 2], onX[i, 3], top[i, 1], top[i, 0]);
            m.Quad(onZ[i, 2], onZ[i, 3], top[1, i], top[0, i]);
            for (int j = 0; j < 2; j++)
            {
                m.Quad(onX[i, j], onZ[j, i], onZ[j, i + 2], onX[i, j + 2]);
                m.Tri(onX[i, j + 2], onZ[j, i + 2], top[i, j]);
            }
        }
        return m;
    }

    /// <summary>Turns a profile of (radius, height) points around the y axis. Edges sharper than 50 degrees stay sharp.</summary>
    public Geometry Lathe(IReadOnlyList<Vector2> profile, int sides, Coat c, bool flat = false)
    {
        var m = new Geometry();
        bool striped = c.A != c.B;
        var dir = new Vector2[profile.Count - 1];
        for (int i = 0; i < dir.Length; i++)
        {
            var d = profile[i + 1] - profile[i];
            dir[i] = d.LengthSquared() > 0 ? Vector2.Normalize(new Vector2(d.Y, -d.X)) : Vector2.UnitX;
        }
        Vector2 Blend(int i, int j) =>
            j < 0 || j >= dir.Length || Vector2.Dot(dir[i], dir[j]) < .64f ? dir[i] : Vector2.Normalize(dir[i] + dir[j]);
        for (int k = 0; k < dir.Length; k++)
        {
            Vector2 p = profile[k], q = profile[k + 1], np = Blend(k, k - 1), nq = Blend(k, k + 1);
            for (int s = 0; s < sides; s++)
            {
                var paint = striped ? c.Pick(s) : c;
                float a0 = s * MathF.Tau / sides, a1 = (s + 1) * MathF.Tau / sides, mid = (a0 + a1) / 2;
                Vector3 At(Vector2 r, float a) => V(r.X * MathF.Sin(a), r.Y, r.X * MathF.Cos(a));
                Vector3 Normal(Vector2 n, float a) => flat ? At(dir[k], mid) : At(n, a);
                int i0 = m.Add(At(p, a0), Normal(np, a0), paint), i1 = m.Add(At(p, a1), Normal(np, a1), paint);
                int i2 = m.Add(At(q, a1), Normal(nq, a1), paint), i3 = m.Add(At(q, a0), Normal(nq, a0), paint);
                if (p.X > 0) m.Tri(i0, i1, q.X > 0 ? i2 : i3);
                if (q.X > 0) m.Tri(i0, i2, i3);
            }
        }
        return m;
    }

    public Geometry Cylinder(float r, float h, Coat c, int sides, float top, float bevel, bool flat)
    {
        var p = new List<Vector2> { new(0, 0), new(r, 0) };
        float b = Bevel(bevel);
        if (b > 0 && top > 0)
        {
            int steps = b > r * .6f ? 3 : 1;        // a big bevel is a rounded end
            for (int i = 0; i <= steps; i++)
            {
                float a = i * MathF.PI / 2 / steps;
                p.Add(new(top - b + b * MathF.Cos(a), h - b + b * MathF.Sin(a)));
            }
        }
        else p.Add(new(top, h));
        if (p[^1].X > 0) p.Add(new(0, h));
        return Lathe(p, Sides(sides, r, c.A != c.B), c, flat);
    }

    /// <summary>Ellipsoid; 'rough' pushes the surface in and out for leaves and rocks, 'from' cuts the bottom off (0..1).</summary>
    public Geometry Ball(float rx, float ry, float rz, Coat c, int sides, float rough, float from, bool flat)
    {
        // The facets of a rock are its shape. With fewer of them its shadow, which is cast by the second level, would cut into its sides.
        int n = flat && level < 2 ? sides : Sides(sides, rx, c.A != c.B), rings = Math.Max(3, n / 2);
        var p = new List<Vector2>();
        for (int i = 0; i <= rings; i++)
        {
            float a = MathF.PI * (from + (1 - from) * i / rings);
            p.Add(new(i == rings || a == 0 ? 0 : MathF.Sin(a), 1 - MathF.Cos(a)));
        }
        var m = Lathe(p, n, c);
        for (int i = 0; i < m.Corners.Count; i++)
        {
            var v = m.Corners[i];
            var q = v.Place - Vector3.UnitY;
            if (rough > 0) q *= 1 + rough * (MathF.Sin(q.X * 7.1f + q.Y * 3.3f) + MathF.Sin(q.Z * 6.3f - q.Y * 5.1f + 1)) * .7f;
            m.Corners[i] = v with { Place = (q + Vector3.UnitY) * V(rx, ry, rz), Normal = Vector3.Normalize(v.Normal / V(rx, ry, rz)) };
        }
        for (int i = 0; flat && i < m.Corners.Count; i += 4)              // facets: one normal for each square of the lathe
        {
            var normal = Vector3.Cross(m.Corners[i + 2].Place - m.Corners[i].Place, m.Corners[i + 3].Place - m.Corners[i + 1].Place);
            if (Vector3.Dot(normal, m.Corners[i].Normal) < 0) normal = -normal;
            for (int k = 0; k < 4; k++) m.Corners[i + k] = m.Corners[i + k] with { Normal = Vector3.Normalize(normal) };
        }
        return m;
    }

    /// <summary>Stack of rectangles (half width, half depth, height) with flat sides: roofs, steps, tapered blocks.</summary>
    static Geometry Rings(List<(float x, float z, float y)> r, Coat c, bool stripes)
    {
        var m = new Geometry();
        for (int k = 0; k + 1 < r.Count; k++)
        {
            var (a, b) = (r[k], r[k + 1]);
            var paint = stripes ? c.Pick(k / 2) : c;
            foreach (int s in (int[])[-1, 1])
            {
                float up = b.y - a.y == 0 ? 1 : .01f;
                m.Face(paint, V(s, up, 0), V(s * a.x, a.y, -a.z), V(s * a.x, a.y, a.z), V(s * b.x, b.y, b.z), V(s * b.x, b.y, -b.z));
                m.Face(paint, V(0, up, s), V(-a.x, a.y, s * a.z), V(a.x, a.y, s * a.z), V(b.x, b.y, s * b.z), V(-b.x, b.y, s * b.z));
            }
        }
        var t = r[^1];
        if (t.x > .001f && t.z > .001f) m.Face(c, V(0, 1, 0), V(-t.x, t.y, -t.z), V(t.x, t.y, -t.z), V(t.x, t.y, t.z), V(-t.x, t.y, t.z));
        return m;
    }

    /// <summary>
    /// Hip or tent roof in overlapping courses. 'ridge' is the ridge length, 'curve' above 0 sags like a pagoda, below 0 bulges like thatch.
    /// </summary>
    public Geometry Hip(float w, float h, float d, Coat c, int courses, float ridge, float thick, float curve)
    {
        if (level == 2) courses = 1;
        var r = new List<(float, float, float)>();
        float rz = w > d ? 0 : ridge / 2, rx = w > d ? ridge / 2 : 0, lip = thick * .45f;
        r.Add((w / 2 - thick, d / 2 - thick, 0));
        for (int i = 0; i <= courses; i++)
        {
            float t = i / (float)courses, y = MathF.Pow(t, 1 + curve) * (h - thick) + thick;
            float x = w / 2 + (rx - w / 2) * t, z = d / 2 + (rz - d / 2) * t;
            if (i > 0) r.Add((x, z, y));
            if (i < courses) r.Add((x, z, y + (i > 0 ? lip : 0)));      // the next course lies on this one
        }
        return Rings(r, c, c.A != c.B);
    }

    /// <summary>
    /// Gable roof, ridge along x. The second colour fills the two gable walls, 'over' is how far the roof reaches past the walls.
    /// </summary>
    public Geometry Gable(float w, float h, float d, Coat c, int courses, float over, float thick)
    {
        if (level == 2) courses = 1;
        Geometry half = new(), m = new();
        float x = w / 2, run = d / 2, xi = x - over, eave = h * over / run;
        Coat roof = c with { B = c.A }, wall = c.A != c.B ? c.Second : c;
        var p = new List<Vector2> { new(run, 0), new(run, thick) };         // (z, y) from the eave up to the ridge
        for (int i = 1; i <= courses; i++)
        {
            var q = new Vector2(run * (1 - i / (float)courses), h * i / courses + thick);
            p.Add(q);
            if (i < courses) p.Add(q + new Vector2(thick * .4f, thick * .4f));
        }
        for (int i = 0; i + 1 < p.Count; i++)
            half.Face(roof, V(0, p[i].X - p[i + 1].X, p[i + 1].Y - p[i].Y),
                V(-x, p[i].Y, p[i].X), V(x, p[i].Y, p[i].X), V(x, p[i + 1].Y, p[i + 1].X), V(-x, p[i + 1].Y, p[i + 1].X));
        foreach (int e in (int[])[-1, 1])
        {
            half.Face(roof, V(e, 0, 0), V(e * x, 0, run), V(e * x, thick, run), V(e * x, h + thick, 0), V(e * x, h, 0));
            half.Face(wall, V(e, 0, 0), V(e * xi, 0, 0), V(e * xi, 0, run - over), V(e * xi, eave, run - over), V(e * xi, h, 0));
        }
        m.Append(half, Matrix4x4.Identity, false);
        m.Append(half, Matrix4x4.CreateScale(1, 1, -1), false);
        return m;
    }

    /// <summary>
    /// Flat plate from an outline in (x, z), raised to h; 'round' cuts the corners, 'bevel' softens the top edge, 'foot' scales the lower
    /// outline, 'rim' leaves only a border of that width, for pools, beds and balconies. 'under' closes it below, for what is stood upright.
    /// </summary>
    public Geometry Slab(float h, Coat c, List<Vector2> outline, float round, float bevel, float foot = 1, float rim = 0, bool under = false)
    {
        var m = new Geometry();
        var p = Round(outline, round, level == 0 ? 4 : level == 1 ? 2 : 1);
        if (Area(p) < 0) p.Reverse();
        float b = Bevel(bevel);
        var inner = b > 0 ? Inset(p, b) : p;
        int n = p.Count;
        for (int i = 0; i < n; i++)
        {
            Vector2 a = p[i], e = p[(i + 1) % n], d = Vector2.Normalize(e - a);
            Vector2 before = Vector2.Normalize(a - p[(i + n - 1) % n]), after = Vector2.Normalize(p[(i + 2) % n] - e);
            Vector3 na = Outward(before, d), ne = Outward(after, d);
            m.Quad(m.Add(V(a.X * foot, 0, a.Y * foot), na, c), m.Add(V(e.X * foot, 0, e.Y * foot), ne, c),
                m.Add(V(e.X, h - b, e.Y), ne, c), m.Add(V(a.X, h - b, a.Y), na, c));
            if (b <= 0) continue;
            Vector2 ia = inner[i], ie = inner[(i + 1) % n];
            m.Quad(m.Add(V(a.X, h - b, a.Y), na, c), m.Add(V(e.X, h - b, e.Y), ne, c),
                m.Add(V(ie.X, h, ie.Y), V(0, 1, 0), c), m.Add(V(ia.X, h, ia.Y), V(0, 1, 0), c));
        }
        var paint = c.A != c.B ? c.Second : c;
        if (rim > 0)
        {
            var hole = Inset(inner, rim);
            for (int i = 0; i < n; i++)
            {
                Vector2 a = inner[i], e = inner[(i + 1) % n], ha = hole[i], he = hole[(i + 1) % n], side = Vector2.Normalize(he - ha);
                m.Face(c, V(0, 1, 0), V(a.X, h, a.Y), V(e.X, h, e.Y), V(he.X, h, he.Y), V(ha.X, h, ha.Y));
                m.Face(c, V(-side.Y, 0, side.X), V(ha.X, 0, ha.Y), V(he.X, 0, he.Y), V(he.X, h, he.Y), V(ha.X, h, ha.Y));
            }
            return m;
        }
        Plate(inner, h, Vector3.UnitY);
        if (under) Plate(p, 0, -Vector3.UnitY);
        return m;

        void Plate(List<Vector2> edge, float y, Vector3 normal)
        {
            int first = m.Corners.Count;
            foreach (var q in edge) m.Add(V(q.X, y, q.Y), normal, paint);
            foreach (var (i, j, k) in Ears(edge)) m.Tri(first + i, first + j, first + k);
        }
    }

    // The normal of an edge, shared with its neighbour where the bend between them is gentle.
    static Vector3 Outward(Vector2 neighbour, Vector2 edge)
    {
        var along = Vector2.Dot(neighbour, edge) > .7f ? Vector2.Normalize(neighbour + edge) : edge;
        return V(along.Y, 0, -along.X);
    }

    static float Area(List<Vector2> p) => p.Select((q, i) => q.X * p[(i + 1) % p.Count].Y - p[(i + 1) % p.Count].X * q.Y).Sum();

    static List<Vector2> Inset(List<Vector2> p, float b)
    {
        var r = new List<Vector2>();
        for (int i = 0; i < p.Count; i++)
        {
            Vector2 a = Vector2.Normalize(p[i] - p[(i + p.Count - 1) % p.Count]), e = Vector2.Normalize(p[(i + 1) % p.Count] - p[i]);
            var n = new Vector2(-a.Y - e.Y, a.X + e.X);
            r.Add(p[i] + n / MathF.Max(.5f, n.LengthSquared() / 2) * b);
        }
        return r;
    }

    static List<Vector2> Round(List<Vector2> p, float radius, int steps)
    {
        if (radius <= 0) return [.. p];
        var r = new List<Vector2>();
        for (int i = 0; i < p.Count; i++)
        {
            Vector2 q = p[i], a = p[(i + p.Count - 1) % p.Count] - q, b = p[(i + 1) % p.Count] - q;
            float k = MathF.Min(radius, MathF.Min(a.Length(), b.Length()) * .49f);
            Vector2 s = q + Vector2.Normalize(a) * k, e = q + Vector2.Normalize(b) * k;
            for (int j = 0; j <= steps; j++)
            {
                float t = j / (float)steps;
                r.Add(Vector2.Lerp(Vector2.Lerp(s, q, t), Vector2.Lerp(q, e, t), t));
            }
        }
        return r;
    }

    /// <summary>Ear clipping of a simple outline with positive area.</summary>
    static IEnumerable<(int, int, int)> Ears(List<Vector2> p)
    {
        static float Cross(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
        var left = Enumerable.Range(0, p.Count).ToList();
        while (left.Count >= 3)
        {
            int found = -1;
            for (int i = 0; i < left.Count && found < 0; i++)
            {
                int a = left[(i + left.Count - 1) % left.Count], b = left[i], c = left[(i + 1) % left.Count];
                if (Cross(p[a], p[b], p[c]) <= 0) continue;
                bool Outside(int o) => Cross(p[a], p[b], p[o]) < 0 || Cross(p[b], p[c], p[o]) < 0 || Cross(p[c], p[a], p[o]) < 0;
                if (left.All(o => o == a || o == b || o == c || Outside(o))) found = i;
            }
            if (found < 0) found = 0;
            yield return (left[(found + left.Count - 1) % left.Count], left[found], left[(found + 1) % left.Count]);
            left.RemoveAt(found);
        }
    }

    /// <summary>Round bar along a path; the path is smoothed through its points.</summary>
    public Geometry Tube(float r, float end, Coat c, List<Vector3> path, int sides, int smooth)
    {
        var p = new List<Vector3>();
        if (path.Count > 2 && smooth > 1)
        {
            int steps = level == 0 ? smooth : Math.Max(1, smooth / 2);
            for (int i = 0; i + 1 < path.Count; i++)
                for (int j = 0; j < steps; j++)
                    p.Add(Spline(path[Math.Max(0, i - 1)], path[i], path[i + 1], path[Math.Min(path.Count - 1, i + 2)], j / (float)steps));
            p.Add(path[^1]);
        }
        else p = path;
        var m = new Geometry();
        int n = level == 2 ? 3 : Math.Max(3, level == 1 ? sides - 2 : sides);
        Vector3 side = default;
        for (int i = 0; i < p.Count; i++)
        {
            var along = Vector3.Normalize(p[Math.Min(p.Count - 1, i + 1)] - p[Math.Max(0, i - 1)]);
            if (i == 0) side = Vector3.Normalize(Vector3.Cross(along, MathF.Abs(along.Y) > .9f ? Vector3.UnitX : Vector3.UnitY));
            else side = Vector3.Normalize(side - along * Vector3.Dot(side, along));
            var up = Vector3.Cross(side, along);
            float rr = r + (end - r) * i / (p.Count - 1);
            for (int s = 0; s < n; s++)
            {
                float a = s * MathF.Tau / n;
                var o = side * MathF.Cos(a) + up * MathF.Sin(a);
                m.Add(p[i] + o * rr, o, c.A != c.B ? c.Pick(i) : c);
            }
            for (int s = 0; s < n && i > 0; s++)
            {
                int t = (s + 1) % n, b = i * n;
                m.Quad(b - n + s, b - n + t, b + t, b + s);
            }
        }
        foreach (int e in (int[])[0, p.Count - 1])
        {
            var o = Vector3.Normalize(e == 0 ? p[0] - p[1] : p[^1] - p[^2]);
            m.Face(c, o, [.. Enumerable.Range(e * n, n).Select(i => m.Corners[i].Place)]);
        }
        return m;
    }

    static Vector3 Spline(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        .5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);

    /// <summary>Standing arch: a band bent from floor to floor.</summary>
    public Geometry Arch(float w, float h, float d, Coat c, float thick, float from, float to, int sides)
    {
        var m = new Geometry();
        int n = Sides(sides, striped: c.A != c.B);
        Vector2 On(int i, float cut)
        {
            float a = (from + (to - from) * i / n) * MathF.PI / 180;
            return new(-MathF.Cos(a) * (w / 2 - cut), MathF.Sin(a) * (h - cut));
        }
        for (int i = 0; i < n; i++)
        {
            Vector2 a = On(i, 0), b = On(i + 1, 0), ia = On(i, thick), ib = On(i + 1, thick), mid = (a + b) / 2;
            var paint = c.A != c.B ? c.Pick(i) : c;
            m.Face(paint, V(mid.X, mid.Y, 0), V(a.X, a.Y, -d / 2), V(a.X, a.Y, d / 2), V(b.X, b.Y, d / 2), V(b.X, b.Y, -d / 2));
            m.Face(paint, V(-mid.X, -mid.Y, 0), V(ia.X, ia.Y, -d / 2), V(ia.X, ia.Y, d / 2), V(ib.X, ib.Y, d / 2), V(ib.X, ib.Y, -d / 2));
            foreach (int s in (int[])[-1, 1])
                m.Face(paint, V(0, 0, s), V(a.X, a.Y, s * d / 2), V(b.X, b.Y, s * d / 2), V(ib.X, ib.Y, s * d / 2), V(ia.X, ia.Y, s * d / 2));
        }
        return m;
    }

    /// <summary>Striped cloth from the wall (z=0, y=h) down to the front (z=d, y=0), with a scalloped edge hanging 'drop' below.</summary>
    public Geometry Awning(float w, float h, float d, Coat c, int stripes, float drop)
    {
        var m = new Geometry();
        for (int i = 0; i < stripes; i++)
        {
            float x0 = w * (i / (float)stripes - .5f), x1 = w * ((i + 1f) / stripes - .5f), zm = d * .55f, ym = h * .52f;
            var paint = c.Pick(i);
            m.Face(paint, V(0, 1, .5f), V(x0, h, 0), V(x1, h, 0), V(x1, ym, zm), V(x0, ym, zm));
            m.Face(paint, V(0, 1, .8f), V(x0, ym, zm), V(x1, ym, zm), V(x1, 0, d), V(x0, 0, d));
            float q = (x1 - x0) * .2f;
            if (drop > 0)
                m.Face(paint, V(0, 0, 1), V(x0, 0, d), V(x1, 0, d), V(x1, -drop * .6f, d),
                    V(x1 - q, -drop, d), V(x0 + q, -drop, d), V(x0, -drop * .6f, d));
        }
        foreach (int s in (int[])[-1, 1])
            m.Face(c, V(s, 0, 0), V(s * w / 2, h, 0), V(s * w / 2, h * .52f, d * .55f), V(s * w / 2, 0, d),
                V(s * w / 2, -drop * .6f, d), V(s * w / 2, h - drop, 0));
        return m;
    }

    /// <summary>
    /// Bent leaf growing along +z. 'rise' is the first angle, 'droop' how far it bends over, 'teeth' notches the edge, 'fold' lifts the sides.
    /// </summary>
    public Geometry Leaf(float length, float width, Coat c, float rise, float droop, int teeth, float fold)
    {
        var m = new Geometry();
        int n = teeth > 0 ? (level == 0 ? teeth * 2 : Math.Max(3, teeth)) : level == 0 ? 5 : 3;
        Vector3 p = default;
        int previous = -1;
        for (int i = 0; i <= n; i++)
        {
            float t = i / (float)n, a = (rise - droop * t) * MathF.PI / 180;
            var along = V(0, MathF.Sin(a), MathF.Cos(a));
            var up = V(0, along.Z, -along.Y);
            float w = width / 2 * MathF.Sin(MathF.Min(1, .12f + t * 1.5f) * MathF.PI / 2) * MathF.Sqrt(MathF.Max(0, 1 - t * t * t));
            if (teeth > 0 && level == 0 && i % 2 == 1) w *= .8f;
            int row = m.Corners.Count;
            m.Add(p, up, c);
            foreach (int s in (int[])[-1, 1])
                m.Add(p + V(s * w, 0, 0) - up * (w * fold) - (teeth > 0 && i % 2 == 0 ? -along * (length * .03f) : default),
                    Vector3.Normalize(up + V(s * .35f, 0, 0)), c.A != c.B ? c.Second : c);
            if (previous >= 0) foreach (int s in (int[])[1, 2]) m.Quad(previous, previous + s, row + s, row);
            previous = row;
            p += along * (length / n);
        }
        return m;
    }

    /// <summary>Sagging string of bulbs between two points.</summary>
    public Geometry Garland(Vector3 a, Vector3 b, float sag, int bulbs, float size, Coat rope, Coat bulb)
    {
        var m = new Geometry();
        Vector3 At(float t) => Vector3.Lerp(a, b, t) - Vector3.UnitY * (sag * 4 * t * (1 - t));
        if (level < 2)
            m.Append(Tube(.008f, .008f, rope, [.. Enumerable.Range(0, 7).Select(i => At(i / 6f))], 3, 1), Matrix4x4.Identity, false);
        for (int i = 0; i < bulbs; i++)
            m.Append(Ball(size, size, size, bulb.Pick(i) with { B = bulb.Pick(i).A }, 6, 0, 0, false),
                Matrix4x4.CreateTranslation(At((i + .5f) / bulbs) - Vector3.UnitY * size * 2), false);
        return m;
    }
}
