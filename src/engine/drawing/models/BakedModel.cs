using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A corner as the graphics card reads it. Color's alpha is the open sky; Extras: glow, warm glow, sway.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly record struct ModelVertex(Vector3 Place, Rgba Normal, Rgba Color, Rgba Extras);

/// <summary>Some indices in a row.</summary>
readonly record struct IndexRun(int First, int Count);

/// <summary>Where the triangles of one level of detail lie among a model's indices.</summary>
/// <param name="Nodes">One after the other.</param>
/// <param name="Sides">For each direction, the triangles of node 0 that can face it: half of a building always looks away.</param>
sealed record ModelLevel(IndexRun[] Nodes, IndexRun[] Sides)
{
    public const int SideCount = 8;

    public IndexRun Whole => new(Nodes[0].First, Nodes[^1].First + Nodes[^1].Count - Nodes[0].First);
    public IndexRun Joints => new(Nodes[0].First + Nodes[0].Count, Whole.Count - Nodes[0].Count);
}

/// <summary>What a model does to the ground around it, centred on its origin: the sky it leaves open, and how far the grass is worn off.</summary>
sealed record GroundPatch(byte[] Open, byte[] Worn, int Width, int Depth)
{
    public const int PerTile = 8;

    /// <summary>Both from 0 to 1, at a place of the model.</summary>
    public (float Open, float Worn) At(float x, float z)
    {
        float u = x * PerTile + Width / 2f - .5f, v = z * PerTile + Depth / 2f - .5f;
        if (!(u >= 0 && v >= 0 && u < Width - 1 && v < Depth - 1)) return (1, 0);
        int i = (int)u + (int)v * Width;
        (u, v) = (u - (int)u, v - (int)v);
        return (Mixed(Open, i, u, v), Mixed(Worn, i, u, v));
    }

    float Mixed(byte[] all, int i, float u, float v) =>
        float.Lerp(float.Lerp(all[i], all[i + 1], u), float.Lerp(all[i + Width], all[i + Width + 1], u), v) / 255;
}

/// <summary>A model ready for the graphics card: in rest pose, in the world's handedness, with three levels of detail.</summary>
sealed record BakedModel(ModelVertex[] Vertices, int[] Indices, ModelLevel[] Levels, Bounds[] NodeBounds, GroundPatch Patch)
{
    /// <summary>To be raised whenever the same text would be baked differently.</summary>
    public const int Version = 18;

    /// <summary>Reads it from the cache, or bakes it; on any thread.</summary>
    public static BakedModel Of(ModelShape shape) => Read(DiskCache.Get("models", shape.Name, $"{Version}{shape.Key}", () => Bake(shape).Write()));

    static BakedModel Bake(ModelShape shape)
    {
        var (vertices, indices, levels) = (new List<ModelVertex>(), new List<int>(), new ModelLevel[3]);
        var near = Posed(shape, 0);
        var reach = Vector3.Max(-shape.Bounds.Low, shape.Bounds.High) + new Vector3(.8f);
        var (width, depth) = shape.IsFigure ? (0, 0) : ((int)(reach.X * 2 * GroundPatch.PerTile), (int)(reach.Z * 2 * GroundPatch.PerTile));
        // A face is shaded by hat and hair. Around a nose and a mouth, shade would look like dirt.
        var plain = shape.IsFigure ? Posed(shape, 2) : null;
        var (open, worn) = Occlusion.Patch(near, width, depth, GroundPatch.PerTile);
        var patch = new GroundPatch(open, worn, width, depth);
        for (int level = 0; level < levels.Length; level++)
        {
            var nodes = level == 0 ? near : Posed(shape, level);
            Occlusion.Bake(nodes, plain ?? nodes, refine: level == 0, shape.IsFigure);
            int first = vertices.Count;
            IndexRun[] runs = [.. nodes.Select(Add)];
            levels[level] = new(runs, [.. Enumerable.Range(0, ModelLevel.SideCount).Select(side => Run(Facing(nodes[0], side), first))]);
        }
        return new([.. vertices], [.. indices], levels, [.. near.Select(node => node.BoundsAt(Matrix4x4.Identity))], patch);

        IndexRun Add(Geometry node)
        {
            var run = Run(node.Indices, vertices.Count);
            vertices.AddRange(node.Corners.Select(Pack));
            return run;
        }

        IndexRun Run(List<int> own, int first)
        {
            indices.AddRange(own.Select(index => first + index));
            return new(indices.Count - own.Count, own.Count);
        }
    }

    // The nodes of the near level, in rest pose; far levels may have left some of them out.
    static Geometry[] Posed(ModelShape shape, int level)
    {
        var read = new ModelReader(shape.Files, shape.Name, level);
        return [.. shape.Nodes.Select(node =>
        {
            var posed = new Geometry();
            if (read.Nodes.FindIndex(n => n.Name == node.Name) is >= 0 and var i)
                posed.Append(read.Nodes[i].Geometry, read.Rest(i) * ModelShape.Mirror, false);
            posed.Weld();
            return posed;
        })];
    }

    static ModelVertex Pack(Corner corner)
    {
        var normal = Vector3.Round(corner.Normal * 127);
        return new(corner.Place, new((byte)(sbyte)normal.X, (byte)(sbyte)normal.Y, (byte)(sbyte)normal.Z, 0),
            corner.Ink.Color with { A = corner.Open }, new(corner.Ink.Glow, (byte)(corner.Ink.Warm ? 255 : 0), corner.Sway, 0));
    }

    /// <summary>The sines of the heights, seen from a model, between which a camera may use its sides.</summary>
    public const float LowestView = .34f, HighestView = .84f;

    static List<int> Facing(Geometry shape, int side)
    {
        Vector3[] views = [..
            from turn in (float[])[-.55f, 0, .55f]
            from up in (float[])[LowestView, HighestView]
            let yaw = (side + turn) * MathF.Tau / ModelLevel.SideCount
            select new Vector3(MathF.Sin(yaw), 0, MathF.Cos(yaw)) * MathF.Sqrt(1 - up * up) + Vector3.UnitY * up];
        var seen = new List<int>();
        for (int i = 0; i < shape.Indices.Count; i += 3)
        {
            var (a, b, c) = shape.Triangle(i);
            var normal = Vector3.Normalize(Vector3.Cross(b - a, c - a));
            if (views.Any(view => Vector3.Dot(normal, view) > -.02f)) seen.AddRange(shape.Indices.Slice(i, 3));
        }
        return seen;
    }

    byte[] Write()
    {
        var packer = new Packer();
        packer.Put<ModelVertex>(Vertices);
        packer.Put<int>(Indices);
        foreach (var runs in Levels.SelectMany(level => (IndexRun[][])[level.Nodes, level.Sides])) packer.Put<IndexRun>(runs);
        packer.Put<Bounds>(NodeBounds);
        packer.Put<byte>(Patch.Open);
        packer.Put<byte>(Patch.Worn);
        packer.Put<int>([Patch.Width, Patch.Depth]);
        return packer.ToArray();
    }

    static BakedModel Read(byte[] bytes)
    {
        var packed = new Unpacker(bytes);
        return new(packed.Take<ModelVertex>(), packed.Take<int>(), [Level(), Level(), Level()], packed.Take<Bounds>(),
            Patch(packed.Take<byte>(), packed.Take<byte>(), packed.Take<int>()));

        ModelLevel Level() => new(packed.Take<IndexRun>(), packed.Take<IndexRun>());
        static GroundPatch Patch(byte[] open, byte[] worn, int[] size) => new(open, worn, size[0], size[1]);
    }
}
