using System.Numerics;

namespace Engine;

/// <summary>A joint or a marked place of a model in rest pose. Parent: the node it hangs on, 0 for the model itself.</summary>
public sealed record ModelPlace(string Name, string? SecondName, int Parent, Vector3 Position, Quaternion Rotation, Vector3 Scale);

/// <summary>
/// What a file of content/models says, in the space of the world and shared by all objects that show it. Its triangles are only
/// baked when it is to be drawn.
/// </summary>
public sealed class ModelShape
{
    /// <summary>Between the right-handed space of the files and the world, either way.</summary>
    internal static readonly Matrix4x4 Mirror = Matrix4x4.CreateScale(-1, 1, 1);

    ModelShape(string name)
    {
        var read = new ModelReader(Files, name, 0, outline: true);
        Name = name;
        Tiles = read.Tiles ?? Vector2.One;
        Faults = read.Faults;
        Nodes = [.. read.Nodes.Select(node => Place(node.Name, node.SecondName, node.Parent, node.Rest))];
        Spots = [.. read.Spots.Select(spot => Place(spot.Name, spot.SecondName, spot.Node, Facing(spot.At)))];
        Lamps = [.. read.Lamps.Select(lamp => ((lamp.At * read.Rest(lamp.Node) * Mirror).Translation, lamp.Radius))];
        Bounds = read.Parts.Count == 0 ? default : read.Parts.Aggregate(Bounds.Nothing, (all, part) => all.Join(part.Bounds)).Moved(Mirror);
        Parts = [.. read.Parts.Select(part => part.Bounds.Moved(Mirror))];
        IsFigure = read.Nodes.Exists(node => node.Name == "BODY");
        IsPaving = Tiles == Vector2.One && Bounds.High.Y < .07f && read.Nodes.Exists(node => node.Name == "HUB");
        Door = Spots.FirstOrDefault(spot => spot.Name == "DOOR")?.Position;
        Key = DiskCache.KeyOf(string.Join('\n', read.Sources));
        Unrest = new Matrix4x4[Nodes.Count];
        foreach (var (i, node) in Nodes.Index())
        {
            var rest = Matrix4x4.CreateScale(node.Scale) * Matrix4x4.CreateFromQuaternion(node.Rotation)
                * Matrix4x4.CreateTranslation(node.Position);
            Matrix4x4.Invert(rest, out var back);
            Unrest[i] = i == 0 ? back : Unrest[node.Parent] * back;
        }
        foreach (var fault in Faults) Log.Warning(fault.ToString());
    }

    /// <summary>The model of this name ("lobby"); null when there is none.</summary>
    public static ModelShape? Find(string name) => Resources.Load<ModelShape>("models/" + name);
    public static bool Exists(string name) => Resources.File("models/" + name, ".model") != null;
    public static IEnumerable<string> Names => Resources.FilesIn("models", ".model").Select(NameOf);

    internal static void Start()
    {
        Resources.Teach<ModelFiles>(static _ => new());
        Resources.Teach<ModelShape>([".model"], static file => new(NameOf(file)));
    }

    static string NameOf(string file) =>
        Path.ChangeExtension(Resources.NameOf(file)["models/".Length..], null);

    public string Name { get; }
    /// <summary>The footprint along x and z, around the origin.</summary>
    public Vector2 Tiles { get; }
    /// <summary>In rest pose.</summary>
    public Bounds Bounds { get; }
    /// <summary>The joints, parents first; number 0 is the model itself.</summary>
    public IReadOnlyList<ModelPlace> Nodes { get; }
    public IReadOnlyList<ModelPlace> Spots { get; }
    /// <summary>It has a BODY: it is expected to move, and has a soft ellipse for a shadow.</summary>
    public bool IsFigure { get; }
    /// <summary>It lies flat on its tile and joins with its neighbours.</summary>
    internal bool IsPaving { get; }
    internal Vector3? Door { get; }
    /// <summary>It lights the ground at night.</summary>
    public bool Shines => Lamps.Length > 0;
    /// <summary>The lines that had to be left out.</summary>
    public IReadOnlyList<Fault> Faults { get; }

    internal ModelFiles Files { get; } = ModelFiles.Shared;
    /// <summary>The box around each shape, in rest pose.</summary>
    internal Bounds[] Parts { get; }
    internal (Vector3 At, float Radius)[] Lamps { get; }
    /// <summary>From the model back to each node: triangles are stored in rest pose.</summary>
    internal Matrix4x4[] Unrest { get; }
    /// <summary>Changes with everything the model is made of; names what is cached of it.</summary>
    internal string Key { get; }

    /// <summary>Asking for it starts the baking.</summary>
    internal ModelMesh Mesh => field ??= new(this);

    /// <summary>Starts baking in the background, for a model that will soon be shown.</summary>
    public void Prepare()
    {
        if (Gpu.Ready) _ = Mesh;
    }

    /// <summary>How many triangles are drawn at a level of detail. It needs a window, and waits for the baking.</summary>
    public int Triangles(int level) => Mesh.Load(wait: true) ? Mesh.Levels[level].Whole.Count / 3 : 0;

    // A spot has a place and a heading, whatever stretched or mirrored the group it stands in.
    static Matrix4x4 Facing(Matrix4x4 at) => Matrix4x4.CreateRotationY(MathF.Atan2(at.M31, at.M33)) * Matrix4x4.CreateTranslation(at.Translation);

    static ModelPlace Place(string name, string? secondName, int parent, Matrix4x4 inFile)
    {
        var rest = Mirror * inFile * Mirror;
        if (!Matrix4x4.Decompose(rest, out var scale, out var rotation, out _)) (scale, rotation) = (Vector3.One, Quaternion.Identity);
        return new(name, secondName, parent, rest.Translation, rotation, scale);
    }
}
