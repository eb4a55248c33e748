using System.Numerics;

namespace Engine;

/// <summary>
/// Shows a model of content/models where its object stands: <c>&lt;model src="lobby"/&gt;</c>. The model's nodes and spots become
/// child objects of their names; a node is drawn where its object stands, and not at all while that is inactive.
/// </summary>
public sealed class Model : Component
{
    /// <summary>Marks a building that cannot stand where it is held.</summary>
    public static readonly Color Blocked = new(1, .30f, .26f, .5f);
    /// <summary>The outline of what is selected.</summary>
    public static readonly Color Selected = new(.05f, .62f, .78f);

    [Authored] ModelShape? _shape;
    [Authored] SceneObject[] _joints = [];
    [Authored] SceneObject[] _places = [];

    /// <summary>A new object that shows a model.</summary>
    public static Model Make(string source, SceneObject? parent = null)
    {
        var model = new SceneObject(source, parent) { Layer = parent?.Layer ?? Layers.Default }.Add<Model>();
        model.Src = source;
        return model;
    }

    /// <summary>How many kinds of model are still missing from the picture.</summary>
    public static int Unbaked => Scenery.All.Select(standing => standing.Model.Shape).Distinct().Count(shape => shape is { Mesh.Baked: false });

    public ModelShape? Shape => _shape;

    /// <summary>The name of the model; "" shows nothing. Another name replaces the nodes and spots, with all that hangs on them.</summary>
    /// <exception cref="FormatException">There is no such model.</exception>
    public string Src
    {
        get => _shape?.Name ?? "";
        set
        {
            if (value == Src) return;
            _shape = value == "" ? null : ModelShape.Find(value)
                ?? throw new FormatException($"no model '{value}'{Fault.Near(value, ModelShape.Names)}");
            MakeChildren(reusable: []);
            if (Running) Appear();
        }
    }

    /// <summary>Multiplies all colours; with an alpha below 1 the model is seen through.</summary>
    public Color Tint { get; set; } = Color.White;
    /// <summary>Laid over all colours, as strongly as its alpha says.</summary>
    public Color Mark { get; set; } = Color.Clear;
    /// <summary>A thin line around it, in front of everything.</summary>
    public Color Outline { get; set; } = Color.Clear;
    /// <summary>Its windows and lamps shine at night.</summary>
    public bool Lit { get; set; } = true;
    /// <summary>Drawn in its bare colours, whatever the light.</summary>
    public bool Unshaded { get; set; }
    public bool Shadow { get; set; } = true;
    /// <summary>Effects that it starts with, see <see cref="AddEffects"/>.</summary>
    public string[] Effects { get; set; } = [];

    public Vector2 Tiles => _shape?.Tiles ?? Vector2.One;
    /// <summary>Around the model in rest pose, in the space of its object.</summary>
    public Bounds LocalBounds => _shape?.Bounds ?? default;
    public Bounds Bounds => LocalBounds.Moved(Object.WorldMatrix);

    /// <summary>The objects of the nodes, in the order of <see cref="ModelShape.Nodes"/>; number 0 is the model's own.</summary>
    public IReadOnlyList<SceneObject> Nodes => _joints;
    public IReadOnlyList<SceneObject> Spots => _places;

    /// <summary>Lets rays find it.</summary>
    public ModelCollider AddCollider() => Object.Add<ModelCollider>();

    /// <summary>Starts an effect of content/effects at every spot of the same name ("smoke").</summary>
    public List<Particles> AddEffects(string name) => [.. _places.Where(spot => spot.Name == name).Select(spot => Particles.Make(name, spot))];

    /// <summary>
    /// Shows another model on the same joints: nodes and spots of the same names stay, with all that hangs on them.
    /// </summary>
    public void Wear(ModelShape shape)
    {
        if (shape == _shape) return;
        _shape = shape;
        MakeChildren(reusable: [.. _joints.Skip(1).Concat(_places).Where(child => child != null)]);
        Get<ModelCollider>()?.OnMoved();
        if (Running) Appear();
    }

    /// <summary>Follows its file, if that has been read again. Nodes and spots that keep their names keep their objects.</summary>
    internal void Renew()
    {
        if (_shape == null || _shape.Files == ModelFiles.Shared || ModelShape.Find(Src) is not { } saved || saved.Key == _shape.Key) return;
        Wear(saved);
    }

    void MakeChildren(List<SceneObject> reusable)
    {
        SceneObject[] before = [.. _joints.Skip(1), .. _places];
        _joints = _shape == null ? [] : [Object, .. new SceneObject[_shape.Nodes.Count - 1]];
        for (int i = 1; i < _joints.Length; i++) _joints[i] = MakeChild(_shape!.Nodes[i], reusable);
        _places = [.. _shape?.Spots.Select(spot => MakeChild(spot, reusable)) ?? []];
        foreach (var old in before.Except(_joints).Except(_places)) old.DestroyNow();
    }

    SceneObject MakeChild(ModelPlace place, List<SceneObject> reusable)
    {
        var child = reusable.Find(old => old.Name == place.Name);
        if (child is not null)
        {
            reusable.Remove(child);
            child.SetParent(_joints[place.Parent]);
        }
        else
        {
            child = new(place.Name, _joints[place.Parent]) { Layer = Object.Layer };
            if (place.SecondName != null) _ = new SceneObject(place.SecondName, child) { Layer = Object.Layer };
        }
        child.Position = place.Position;
        child.Rotation = place.Rotation;
        child.Scale = place.Scale;
        return child;
    }

    /// <summary>What the renderer remembers of it.</summary>
    internal Standing? Standing { get; set; }

    protected override void Awake()
    {
        foreach (var effect in Effects) AddEffects(effect);
    }

    protected override void OnEnable()
    {
        Renew();
        Appear();
    }

    // The renderer may have looked at it in this frame already, with other joints.
    void Appear()
    {
        if (!Gpu.Ready) return;
        _shape?.Prepare();
        Scenery.Add(this);
    }
}
