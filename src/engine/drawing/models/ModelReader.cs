using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>
/// Turns a model file into triangles, in the file's own right-handed space. Level 0 is for close views; 1 and 2 drop bevels, sides and
/// parts too small to see. A faulty line is noted and left out.
/// </summary>
sealed partial class ModelReader
{
    /// <param name="Rest">To the parent, in rest pose.</param>
    public sealed record Node(string Name, int Parent, Matrix4x4 Rest)
    {
        public string? SecondName { get; set; }
        public Geometry Geometry { get; } = new();
    }

    /// <summary>A named place on a node; lamps have a radius.</summary>
    public readonly record struct Mark(string Name, int Node, Matrix4x4 At, float Radius, string? SecondName = null);

    /// <summary>A shape as it was placed, with the line of the model's own file that brought it. Free: it may hover or reach out.</summary>
    public readonly record struct Part(TextLine Line, Bounds Bounds, bool Free);

    sealed record Scope(int Node, Matrix4x4 To, Func<string, string> Parameter, float Sway, int Depth, TextLine? Outermost, bool Free);

    const float Radians = MathF.PI / 180;
    static readonly float[] Smallest = [0, .07f, .2f], Thinnest = [0, .03f, .055f];
    static readonly string[] Placing = ["at", "rot", "scale", "flip", "mirror", "row", "row2", "steps", "ring", "vary", "sway"];
    static readonly HashSet<string> Known =
    [
        .. Placing, "bevel", "taper", "sides", "top", "rough", "from", "to", "courses", "ridge", "thick", "curve", "over", "round", "foot", "rim",
        "end", "smooth", "stripes", "drop", "rise", "droop", "teeth", "fold", "sag", "size", "r", "as",
    ];

    readonly ModelFiles _files;
    readonly Primitives _shapes;
    readonly int _level;
    readonly bool _outline;

    /// <param name="outline">Leaves out the triangles, for who only asks where everything stands and how large it is.</param>
    public ModelReader(ModelFiles files, string name, int level, bool outline = false)
    {
        (_files, _level, _shapes, _outline) = (files, level, new(level), outline);
        Use(name, [], new(0, Matrix4x4.Identity, static p => p, 0, 0, null, false));
    }

    public Vector2? Tiles { get; private set; }
    public List<Node> Nodes { get; } = [new("", -1, Matrix4x4.Identity)];
    public List<Mark> Spots { get; } = [];
    public List<Mark> Lamps { get; } = [];
    public List<Part> Parts { get; } = [];
    public List<Fault> Faults { get; } = [];

    /// <summary>The texts and colours that went into the model; when none of them changes, neither does the model.</summary>
    public SortedSet<string> Sources { get; } = new(StringComparer.Ordinal);

    /// <summary>From a node to the model, in rest pose.</summary>
    public Matrix4x4 Rest(int node) => node < 0 ? Matrix4x4.Identity : Nodes[node].Rest * Rest(Nodes[node].Parent);

    // Reads another file in place. Options that name its parameters replace their defaults.
    float Use(string name, Dictionary<string, string> given, Scope outer)
    {
        if (outer.Depth > 24) throw new FormatException($"'{name}' uses itself");
        var (text, file) = _files.Model(name);
        Sources.Add(text);
        var values = new Dictionary<string, string>();
        foreach (var line in file.Children)
            if (line.Word == "param")
                foreach (var (key, normal) in line.Options) values[key] = given.GetValueOrDefault(key, normal);
        if (given.Keys.FirstOrDefault(key => !values.ContainsKey(key)) is { } odd)
            throw new FormatException($"{name} has no parameter '{odd}'{Fault.Near(odd, values.Keys)}");
        return Block(file.Children, outer with { Parameter = Parameter, Depth = outer.Depth + 1 }, 0);

        string Parameter(string key) => values.GetValueOrDefault(key) ?? throw new FormatException($"no parameter '{key}' in {name}");
    }

    float Block(List<TextLine> lines, Scope scope, float top)
    {
        float highest = top;
        foreach (var line in lines)
        {
            var own = scope with { Outermost = scope.Depth == 1 ? line : scope.Outermost, Free = scope.Free || line.Args.Contains("free") };
            try { top = Build(new(line, scope.Parameter, top), own); }
            catch (FormatException e) { Note(line.Fault(e.Message)); }
            catch (Exception e) when (e is ArgumentException or IndexOutOfRangeException or InvalidOperationException or OverflowException)
            {
                Note(line.Fault($"'{line.Word}' lacks a number or a point"));
            }
            highest = MathF.Max(highest, top);
        }
        return highest;
    }

    void Note(Fault fault)
    {
        if (!Faults.Contains(fault)) Faults.Add(fault);
    }

    /// <summary>A line with what its sums need.</summary>
    readonly record struct Reading(TextLine Line, Func<string, string> Parameter, float Top)
    {
        public float Number(string text) => Sum.Of(text, Parameter, Top);
        public float[] List(string text) => [.. text.Split(',').Select(Number)];
        public float[]? Listed(string key) => Line.Options.TryGetValue(key, out var text) ? List(text) : null;
        public float Option(string key, float normal) => Line.Options.TryGetValue(key, out var text) ? Number(text) : normal;
        public bool Flag(string flag) => Line.Args.Contains(flag);
        public List<T> Points<T>(Func<float[], T> make) => [.. Line.Args.Skip(2).Where(t => t.Contains(',')).Select(List).Select(make)];

        public Vector3? Vector(string key) => Listed(key) switch
        {
            null => null,
            [var all] => new(all),
            var v => new(v[0], v[1], v.ElementAtOrDefault(2)),
        };

        public string Colour(string text) => text.Contains('$') ? string.Join('/', text.Split('/').Select(Filled)) : text;

        string Filled(string colour)
        {
            var plain = colour.TrimEnd('+', '-');
            return colour.StartsWith('$') ? Parameter(plain[1..]) + colour[plain.Length..] : colour;
        }

        /// <summary>A value for another file, which does not know the parameters of this one.</summary>
        public string Given(string text) => text.AsSpan().ContainsAny("*()^0123456789") && text.AsSpan().ContainsAny("$^")
            ? Number(text).ToString(CultureInfo.InvariantCulture)
            : Colour(text);
    }

    // Builds one line and tells the height of its top, which the next line can call '^'.
    float Build(Reading read, Scope scope)
    {
        var line = read.Line;
        if (line.Doubled is { } doubled) throw new FormatException($"'{doubled}' is given twice");
        if (line.Word == "tiles" && scope.To.IsIdentity && (scope.Depth == 1 || Tiles == null))
            Tiles = new(read.Number(line.Arg(0)), read.Number(line.Arg(1)));
        if (line.Word is "param" or "tiles") return read.Top;
        if (line.Word != "use" && line.Options.Keys.FirstOrDefault(key => !Known.Contains(key)) is { } odd)
            throw new FormatException($"unknown option '{odd}'{Fault.Near(odd, Known)}");
        var local = Placement(read);
        scope = scope with { Sway = read.Option("sway", scope.Sway) };
        if (line.Word == "node")
        {
            AddNode(line, local, scope);
            return read.Top;
        }
        float high = read.Top, foot = read.Vector("at")?.Y ?? 0;
        Geometry? shape = null;
        foreach (var copy in Copies(read))
        {
            var inner = scope with { To = local * copy * scope.To };
            if (line.Word == "spot")
                Spots.Add(new(line.Arg(0), scope.Node, inner.To, 0, line.Options.GetValueOrDefault("as")));
            else if (line.Word == "lamp") Lamps.Add(new("", scope.Node, inner.To, read.Option("r", 0)));
            else if (_level == 2 && read.Flag("fine")) break;
            else if (line.Word == "group") high = foot + Block(line.Children, inner, 0);
            else if (line.Word == "use") high = foot + Use(line.Arg(0), Given(read), inner);
            else if ((shape ??= Shape(read, scope.Sway)).Corners.Count > 0)
            {
                high = shape.BoundsAt(local).High.Y;
                Place(shape, read, inner);
            }
        }
        return high;
    }

    static Dictionary<string, string> Given(Reading use) =>
        use.Line.Options.Where(option => !Placing.Contains(option.Key)).ToDictionary(option => option.Key, option => use.Given(option.Value));

    void AddNode(TextLine line, Matrix4x4 local, Scope scope)
    {
        int index = Nodes.FindIndex(node => node.Name == line.Arg(0));
        if (index < 0)
        {
            index = Nodes.Count;
            Nodes.Add(new(line.Arg(0), scope.Node, local * scope.To));
            _shapes.Figure |= line.Arg(0) == "BODY";
        }
        Nodes[index].SecondName ??= line.Options.GetValueOrDefault("as");
        Block(line.Children, scope with { Node = index, To = Matrix4x4.Identity }, 0);
    }

    void Place(Geometry shape, Reading read, Scope scope)
    {
        var (line, to, own) = (read.Line, scope.To, shape.BoundsAt(Matrix4x4.Identity));
        float largest = MathF.Max(own.Size.X, MathF.Max(own.Size.Y, own.Size.Z)) * new Vector3(to.M11, to.M12, to.M13).Length();
        if (largest < Smallest[_level] * (scope.Node == 0 ? 1 : .45f)) return;       // limbs are small and must stay
        if (_level > 0 && line.Word is "box" or "slab" or "wall" or "sign" or "gable") shape.DropSlivers(Thinnest[_level], own.Size);
        if (!_outline) Nodes[scope.Node].Geometry.Append(shape, to, _level == 0 && (line.Word is "leaf" or "awning" || read.Flag("both")));
        if (_level == 0) Parts.Add(new(scope.Outermost!, shape.BoundsAt(to * Rest(scope.Node)), scope.Free || scope.Node > 0));
        if (line.Children.Count > 0) Block(line.Children, scope, own.High.Y);
    }

    static Matrix4x4 Placement(Reading read)
    {
        var turn = read.Listed("rot") switch
        {
            null => default,
            [var yaw] => new Vector3(0, yaw, 0),
            var v => new Vector3(v[0], v[1], v[2]),
        };
        var local = Matrix4x4.CreateScale(read.Vector("scale") ?? Vector3.One) * Matrix4x4.CreateFromQuaternion(Turn.FromAngles(turn));
        local.Translation = read.Vector("at") ?? default;
        return read.Line.Options.TryGetValue("flip", out var axis) ? local * Flip(axis[0]) : local;
    }

    static Matrix4x4 Flip(char axis) => Matrix4x4.CreateScale(axis == 'x' ? -1 : 1, 1, axis == 'z' ? -1 : 1);

    static List<Matrix4x4> Copies(Reading read)
    {
        List<Matrix4x4> all = [Matrix4x4.Identity];
        foreach (var key in (string[])["steps", "row", "row2"])
            if (read.Listed(key) is { } row)
            {
                var step = new Vector3(row[1], row.ElementAtOrDefault(2), row.ElementAtOrDefault(3));
                float first = key == "steps" ? 0 : -(row[0] - 1) / 2;
                Repeat(row[0], i => Matrix4x4.CreateTranslation(step * (first + i)));
            }
        if (read.Listed("ring") is { } ring)
            Repeat(ring[0], i => Matrix4x4.CreateRotationY((ring.Length > 1 ? ring[1] : 360) / ring[0] * Radians * i));
        foreach (char axis in read.Line.Options.GetValueOrDefault("mirror", "")) all = [.. all, .. all.Select(m => m * Flip(axis))];
        if (read.Listed("vary") is not [var amount]) return all;
        var chance = new Random(read.Line.Number * 31 + all.Count);
        var centre = read.Vector("at") ?? default;
        return [.. all.Select(m => Matrix4x4.CreateScale(1 + Draw() * .6f, centre) * Matrix4x4.CreateRotationY(Draw() * 4, centre) * m
            * Matrix4x4.CreateTranslation(Draw() * .12f, 0, Draw() * .12f))];

        float Draw() => (chance.NextSingle() * 2 - 1) * amount;

        void Repeat(float count, Func<int, Matrix4x4> each)
        {
            if (count * all.Count > 2000) throw new FormatException("more than 2000 copies");
            all = [.. all.SelectMany(m => Enumerable.Range(0, (int)count).Select(i => m * each(i)))];
        }
    }
}
