using System.Numerics;

namespace Engine;

/// <summary>Finds how much sky each corner of a model sees, and removes the triangles that no camera from above can see.</summary>
static class Occlusion
{
    const float Reach = .9f, Far = 20;

    // How far inside its face a corner looks: where faces are not cut finer, one dark corner would dent a whole floor.
    const float Near = .05f, Wide = .3f;
    const int Rays = 40;
    const byte Sunk = 40, Contrast = 22;

    // Of a board sunk in a floor less than this looks out; drawn, it would be a row of dark dots.
    const float Hairline = .0053f, Plate = .25f, Flat = .07f;
    // The sides of paving are thinner than a pixel, too.
    const float Rim = .034f;
    // Of a figure, which comes close to the camera, also a narrow band between two clothes counts as seen.
    const int FineSteps = 9;
    // What lies this flat on a floor, as painted lines do, covers it and casts no shade.
    const float Paint = .02f;

    // Around +y, denser towards it as light is.
    static readonly Vector3[] Dome = [.. Enumerable.Range(0, Rays).Select(i =>
    {
        float r = MathF.Sqrt((i + .5f) / Rays), angle = i * 2.399963f;
        return new Vector3(r * MathF.Cos(angle), MathF.Sqrt(1 - r * r), r * MathF.Sin(angle));
    })];

    // From above each height looks from four sides far apart: what stands under a low roof is seen from few of them.
    static readonly Vector3[] FromAbove = Views(k => .35f + k / 4 * .22f), FromAnywhere = Views(k => MathF.Asin(k / 8f - .94f));
    static readonly Vector3[] Floor = [new(-30, -.002f, -30), new(60, -.002f, -30), new(-30, -.002f, 60)];

    // Half the processors bake a model each, and every one has a helper. Without a limit they take all threads of the pool, which holds dozens
    // for the back end: a game on two cores then shares them with twenty others that bake.
    static readonly ParallelOptions Pair = new() { MaxDegreeOfParallelism = 2 };

    static Vector3[] Views(Func<int, float> pitch) => [.. Enumerable.Range(0, 16).Select(k =>
        new Vector3(MathF.Cos(pitch(k)) * MathF.Cos(k * 2.4f), MathF.Sin(pitch(k)), MathF.Cos(pitch(k)) * MathF.Sin(k * 2.4f)))];

    static TriangleTree TreeOf(IEnumerable<Geometry> parts, params Vector3[] more) =>
        new([.. parts.SelectMany(part => part.Indices.Select(i => part.Corners[i].Place)), .. more]);

    /// <param name="nodes">In the space of the model; the first is the part that never moves.</param>
    /// <param name="casters">What keeps light off them.</param>
    /// <param name="refine">Cuts floors and walls finer where something stands on them.</param>
    /// <param name="figure">Looks more closely at what is left in sight.</param>
    public static void Bake(Geometry[] nodes, Geometry[] casters, bool refine, bool figure)
    {
        var all = TreeOf(casters, Floor);
        foreach (var (index, node) in nodes.Index())
        {
            if (node.Indices.Count == 0) continue;
            // Joints may move away and turn any side to the camera, so only what a node hides of itself is hidden for certain.
            // What lies flat on the ground, as paving does, is only seen from above all the same.
            bool still = index == 0 || node.Corners.TrueForAll(static corner => corner.Place.Y < Flat);
            DropHidden(node, nodes.Length == 1 ? all : TreeOf([node], still ? Floor : []), still ? FromAbove : FromAnywhere, figure);
            Shade(node, all, refine);
            for (int pass = 0; refine && index == 0 && pass < 4; pass++) Refine(node, all);
            node.Weld();
        }
    }

    /// <summary>
    /// The sky over a patch of ground around a model, row by row along z, 255 where it is open; and how much its grass is worn, which is
    /// most along the edge of what lies flat on it.
    /// </summary>
    public static (byte[] Open, byte[] Worn) Patch(Geometry[] nodes, int width, int depth, int perTile)
    {
        const float plate = .16f, hem = .45f;
        var (open, covered, worn) = (new byte[width * depth], new bool[width * depth], new byte[width * depth]);
        var tree = TreeOf(nodes, Floor);
        Parallel.For(0, open.Length, Pair, i =>
        {
            var place = new Vector3((i % width + .5f - width / 2f) / perTile, .004f, (i / width + .5f - depth / 2f) / perTile);
            open[i] = Open(tree, place, Vector3.UnitY);
            covered[i] = tree.Cast(place, Vector3.UnitY, plate, out _, any: true) < plate;
        });
        int reach = (int)(hem * perTile) + 1;
        Parallel.For(0, worn.Length, Pair, i =>
        {
            float nearest = reach;
            for (int z = Math.Max(0, i / width - reach); z < Math.Min(depth, i / width + reach + 1); z++)
                for (int x = Math.Max(0, i % width - reach); x < Math.Min(width, i % width + reach + 1); x++)
                    if (covered[x + z * width]) nearest = MathF.Min(nearest, new Vector2(x - i % width, z - i / width).Length());
            worn[i] = (byte)(255 * Math.Clamp(1.2f - nearest / (hem * perTile), 0, 1));
        });
        return (open, worn);
    }

    static void DropHidden(Geometry shape, TriangleTree hiding, Vector3[] views, bool fine)
    {
        var seen = new bool[shape.Indices.Count / 3];
        Parallel.For(0, seen.Length, Pair, t => seen[t] = IsSeen(shape.Triangle(t * 3), hiding, views, fine));
        int[] kept = [.. shape.Indices.Where((_, i) => seen[i / 3])];
        shape.Indices.Clear();
        shape.Indices.AddRange(kept);
    }

    static bool IsSeen((Vector3, Vector3, Vector3) triangle, TriangleTree hiding, Vector3[] views, bool fine)
    {
        var (a, b, c) = triangle;
        var normal = Vector3.Normalize(Vector3.Cross(b - a, c - a));
        if (views == FromAbove && (normal.Y < -.75f || normal.Y < .3f && MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) < Rim)) return false;
        float longest = Geometry.Longest(a, b, c), narrow = Vector3.Cross(b - a, c - a).Length() / (2 * longest + 1e-6f);
        int steps = fine ? FineSteps : Math.Clamp((int)(longest / .12f), 4, 24);
        // Drawn in by as much on each side: of a splinter often only its short end looks out, and the frames of signs are full of them.
        float ab = Vector3.Distance(a, b), bc = Vector3.Distance(b, c), ca = Vector3.Distance(c, a), around = ab + bc + ca + 1e-6f;
        float radius = Vector3.Cross(b - a, c - a).Length() / around;
        var middle = (a * bc + b * ca + c * ab) / around;
        // Of a plate, which is no such board, often no more than a border or a corner looks out.
        bool plate = normal.Y > .9f || narrow > Plate;
        float within = fine || plate ? 1 : Math.Clamp(1 - Hairline / radius, .33f, 1);
        (a, b, c) = (Vector3.Lerp(middle, a, within), Vector3.Lerp(middle, b, within), Vector3.Lerp(middle, c, within));
        float border = plate ? .015f : .04f, step = (1 - 3 * border) / steps;
        for (int i = 0; i <= steps; i++)
            for (int j = 0; j <= steps - i; j++)
            {
                var place = a + (b - a) * (border + step * i) + (c - a) * (border + step * j) + normal * .002f;
                foreach (var view in views)
                    if (Vector3.Dot(view, normal) > 0 && hiding.Cast(place, view, Far, out _, any: true) >= Far) return true;
            }
        return false;
    }

    // Looks from a little inside the neighbouring triangles, so that the foot of a wall is not simply black.
    static void Shade(Geometry shape, TriangleTree all, bool refine)
    {
        var middles = new Vector4[shape.Corners.Count];
        for (int i = 0; i < shape.Indices.Count; i++)
        {
            var (a, b, c) = shape.Triangle(i - i % 3);
            middles[shape.Indices[i]] += new Vector4((a + b + c) / 3, 1);
        }
        var open = new byte[middles.Length];
        Parallel.For(0, open.Length, Pair, i =>
        {
            if (middles[i].W == 0) return;
            var corner = shape.Corners[i];
            var inwards = middles[i].AsVector3() / middles[i].W - corner.Place;
            inwards -= corner.Normal * Vector3.Dot(inwards, corner.Normal);     // stay on the surface where it is round
            open[i] = From(Near);
            // The brighter of two places: one may lie in a corner, the other under something that stands on the floor.
            if (!refine) open[i] = Math.Max(open[i], From(Wide));
            // A board that is sunk in a floor shows only its upper edge, which is not as dark as what lies below.
            if (open[i] < Sunk) open[i] = Math.Max(open[i], Open(all, corner.Place, corner.Normal));

            byte From(float inside) =>
                Open(all, corner.Place + inwards * MathF.Min(MathF.Sqrt(inside), inside / MathF.Max(inwards.Length(), 1e-6f)), corner.Normal);
        });
        for (int i = 0; i < open.Length; i++) shape.Corners[i] = shape.Corners[i] with { Open = open[i] };
    }

    // Splits long edges whose middle is not as dark as their ends make it: what stands on a floor darkens it there, and only there.
    static void Refine(Geometry shape, TriangleTree all)
    {
        static (int, int) Edge(int a, int b) => (Math.Min(a, b), Math.Max(a, b));
        var (corners, old) = (shape.Corners, shape.Indices.ToArray());
        (int A, int B)[] edges = [.. old.Select((a, i) => Edge(a, old[i - i % 3 + (i + 1) % 3]))
            .Where(edge => Vector3.Distance(corners[edge.Item1].Place, corners[edge.Item2].Place) > .3f).Distinct()];
        var odd = new Corner?[edges.Length];
        Parallel.For(0, edges.Length, Pair, i =>
        {
            Corner a = corners[edges[i].A], b = corners[edges[i].B];
            Vector3 place = (a.Place + b.Place) / 2, normal = Vector3.Normalize(a.Normal + b.Normal);
            if (all.Cast(place + normal * .001f, normal, Paint, out _, any: true) < Paint) return;
            byte open = Open(all, place, normal);
            if (Math.Abs(open - (a.Open + b.Open) / 2) > Contrast) odd[i] = a with { Place = place, Normal = normal, Open = open };
        });
        var middles = new Dictionary<(int, int), int>();
        for (int i = 0; i < edges.Length; i++)
        {
            if (odd[i] is not { } middle) continue;
            middles[edges[i]] = corners.Count;
            corners.Add(middle);
        }
        int Middle(int a, int b) => middles.GetValueOrDefault(Edge(a, b), -1);
        shape.Indices.Clear();
        for (int i = 0; i < old.Length; i += 3)
        {
            int a = old[i], b = old[i + 1], c = old[i + 2];
            for (int turn = 0; turn < 2 && Middle(a, b) < 0; turn++) (a, b, c) = (b, c, a);       // start with a split edge, if any
            int ab = Middle(a, b), bc = Middle(b, c), ca = Middle(c, a);
            shape.Indices.AddRange((ab, bc, ca) switch
            {
                ( < 0, _, _) => [a, b, c],
                (_, < 0, < 0) => [a, ab, c, ab, b, c],
                (_, _, < 0) => [ab, b, bc, a, ab, bc, a, bc, c],
                (_, < 0, _) => [a, ab, ca, ab, b, c, ab, c, ca],
                _ => (int[])[a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca],
            });
        }
    }

    static byte Open(TriangleTree all, Vector3 place, Vector3 normal)
    {
        var side = Vector3.Normalize(Vector3.Cross(normal, MathF.Abs(normal.Y) > .8f ? Vector3.UnitX : Vector3.UnitY));
        var other = Vector3.Cross(side, normal);
        float open = 0;
        foreach (var way in Dome)
        {
            float free = all.Cast(place + normal * .006f, side * way.X + normal * way.Y + other * way.Z, Reach, out _, any: true) / Reach;
            open += free * (2 - free);
        }
        return (byte)(255 * MathF.Pow(open / Rays, .8f));
    }
}
