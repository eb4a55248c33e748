using System.Numerics;

namespace Engine;

/// <summary>Judges the files of content/models: lines that cannot be built, parts that hover, parts that stand beyond their tiles.</summary>
public static class ModelChecker
{
    // Parts may be this far apart and still look joined. Up to the height of a guest's head nothing may reach far over the tiles.
    const float Gap = .06f, Headroom = .6f, Overhang = .25f;

    public static IEnumerable<Fault> Check()
    {
        var files = ModelFiles.Shared;
        return files.Faults.Concat(ModelShape.Names.AsParallel().AsOrdered().SelectMany(name => Check(new(files, name, 0)))).Distinct();
    }

    static IEnumerable<Fault> Check(ModelReader read)
    {
        // Only what has tiles stands on the ground by itself.
        if (read.Tiles is not { } tiles || read.Faults.Count > 0) return read.Faults;
        var hovering = Hovering(read.Parts)
            .Select(part => part.Line.Fault("a part of this hovers: let it touch something, or mark the line 'free'"));
        var beyond = read.Parts.Where(part => !part.Free && part.Bounds.High.Y < Headroom && Beyond(part.Bounds, tiles) > Overhang)
            .Select(part => part.Line.Fault($"a part of this stands beyond the {tiles.X} x {tiles.Y} tiles: move it in, or mark the line 'free'"));
        return hovering.Concat(beyond).Distinct();
    }

    static float Beyond(Bounds part, Vector2 tiles)
    {
        var reach = Vector3.Max(-part.Low, part.High);
        return MathF.Max(reach.X - tiles.X / 2, reach.Z - tiles.Y / 2);
    }

    static List<ModelReader.Part> Hovering(List<ModelReader.Part> parts)
    {
        var (held, loose) = (new Stack<Bounds>(), new List<ModelReader.Part>());
        foreach (var part in parts)
            if (part.Free || part.Bounds.Low.Y < Gap) held.Push(part.Bounds);
            else loose.Add(part);
        while (held.TryPop(out var holder))
            for (int i = loose.Count - 1; i >= 0; i--)
            {
                if (!loose[i].Bounds.Meets(holder.Grow(Gap))) continue;
                held.Push(loose[i].Bounds);
                loose.RemoveAt(i);
            }
        return loose;
    }
}
