using System.Numerics;

namespace Engine;

sealed partial class ModelReader
{
    static readonly string[] ShapeWords =
        ["box", "cyl", "cone", "ball", "lathe", "slab", "wall", "hip", "gable", "tube", "arch", "awning", "leaf", "garland", "sign"];

    static readonly Matrix4x4 Upright = Matrix4x4.CreateRotationX(MathF.PI / 2);

    Coat CoatOf(string names, float sway = 0)
    {
        var coat = _files.Coat(names, sway);
        Sources.Add($"{names} {coat.A.Color.GetHashCode()} {coat.A.Glow} {coat.A.Warm} {coat.B.Color.GetHashCode()} {coat.B.Glow} {coat.B.Warm}");
        return coat;
    }

    Geometry Shape(Reading read, float sway)
    {
        var line = read.Line;
        if (!ShapeWords.Contains(line.Word))
            throw new FormatException($"unknown word '{line.Word}'{Fault.Near(line.Word, [.. ShapeWords, "group", "use", "node", "spot", "lamp"])}");
        var size = read.List(line.Arg(0));
        var coat = CoatOf(read.Colour(line.Arg(1)), sway);
        float first = size[0], second = size.Length > 1 ? size[1] : first, third = size.Length > 2 ? size[2] : first;
        int sides = (int)read.Option("sides", 12), courses = (int)read.Option("courses", 1);
        float bevel = read.Option("bevel", 0), round = read.Option("round", 0);
        bool flat = read.Flag("flat");
        switch (line.Word)
        {
            case "box": return _shapes.Box(first, size[1], third, coat, bevel, read.Option("taper", 1));
            case "cyl": return _shapes.Cylinder(first, size[1], coat, sides, read.Option("top", first), bevel, flat);
            case "cone": return _shapes.Cylinder(first, size[1], coat, sides, 0, 0, flat);
            case "ball": return _shapes.Ball(first, second, third, coat, sides, read.Option("rough", 0), read.Option("from", 0), flat);
            case "lathe":
                var profile = read.Points(p => new Vector2(p[0] * first, p[1] * second));
                return _shapes.Lathe(profile, _shapes.Sides(sides, profile.Max(p => p.X), coat.A != coat.B), coat, flat);
            case "slab":
                return _shapes.Slab(first, coat, read.Points(p => new Vector2(p[0], p[1])), round, bevel, read.Option("foot", 1),
                    read.Option("rim", 0));
            case "wall":
                var wall = new Geometry();
                var lying = _shapes.Slab(first, coat, read.Points(p => new Vector2(p[0], -p[1])), round, bevel, under: true);
                wall.Append(lying, Upright * Matrix4x4.CreateTranslation(0, 0, -first / 2), false);
                return wall;
            case "hip":
                return _shapes.Hip(first, size[1], third, coat, courses, read.Option("ridge", 0), read.Option("thick", .05f),
                    read.Option("curve", 0));
            case "gable": return _shapes.Gable(first, size[1], size[2], coat, courses, read.Option("over", .1f), read.Option("thick", .05f));
            case "tube":
                var path = read.Points(p => new Vector3(p));
                return _shapes.Tube(first, read.Option("end", first), coat, path, (int)read.Option("sides", 5), (int)read.Option("smooth", 3));
            case "arch":
                return _shapes.Arch(first, size[1], size[2], coat, read.Option("thick", .06f), read.Option("from", 0), read.Option("to", 180),
                    sides);
            case "awning": return _shapes.Awning(first, size[1], size[2], coat, (int)read.Option("stripes", 7), read.Option("drop", .07f));
            case "leaf":
                return _shapes.Leaf(first, size[1], coat, read.Option("rise", 35), read.Option("droop", 80), (int)read.Option("teeth", 0),
                    read.Option("fold", .25f));
            case "garland":
                var ends = read.Points(p => new Vector3(p));
                return _shapes.Garland(ends[0], ends[1], read.Option("sag", .15f), (int)first, read.Option("size", .022f), CoatOf("rope"), coat);
            default:
                return Sign(first, size[1], coat, _files.Sign(read.Colour(line.Arg(2))),
                    CoatOf(read.Colour(line.Args.ElementAtOrDefault(3) ?? "white")));
        }
    }

    // A rounded board facing +z. The lines of its picture are "colour x,y x,y ..." or "colour x,y,radius" in a square of -1 to 1.
    Geometry Sign(float width, float height, Coat board, TextLine picture, Coat frame)
    {
        var sign = new Geometry();
        var stand = Upright * Matrix4x4.CreateTranslation(0, height / 2, 0);
        static List<Vector2> Board(float x, float y) => [new(-x, -y), new(x, -y), new(x, y), new(-x, y)];
        sign.Append(_shapes.Slab(.04f, frame, Board(width / 2, height / 2), height * .3f, 0, under: true), stand, false);
        sign.Append(_shapes.Slab(.055f, board, Board(width / 2 - .03f, height / 2 - .03f), height * .25f, 0), stand, false);
        float size = MathF.Min(width, height) * .42f, rise = .065f;
        foreach (var shape in picture.Children)
        {
            Sources.Add($"{picture.Word} {shape.Number - picture.Number} {string.Join(' ', shape.Args)}");
            var points = shape.Args.Select(TextLine.ParseList).ToList();
            var outline = points is [[var x, var y, var radius]]
                ? Enumerable.Range(0, 12).Select(i => new Vector2(x + radius * float.CosPi(i / 6f), y + radius * float.SinPi(i / 6f)))
                : points.Select(p => new Vector2(p[0], p[1]));
            rise += .004f;
            sign.Append(_shapes.Slab(rise, CoatOf(shape.Word), [.. outline.Select(p => new Vector2(p.X, -p.Y) * size)], 0, 0), stand, false);
        }
        return sign;
    }
}
