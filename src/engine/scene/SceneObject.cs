namespace Engine;

/// <summary>
/// A named place in the tree that the town and the interface share: a transform, components, children.
/// It is alive while its scene is loaded and it and all its parents are active; only then do its components run.
/// </summary>
public sealed partial class SceneObject : Thing
{
    readonly List<SceneObject> _children = [];
    readonly List<Component> _components = [];
    bool _active = true;
    Action<SceneObject>? _build;
    List<IDisposable>? _owned;

    /// <summary>A new object below a parent, or a root of the active scene.</summary>
    public SceneObject(string name = "", SceneObject? parent = null)
    {
        Name = name;
        Place(parent, parent is null ? Scene.Active : parent.Scene, keepWorld: false);
    }

    SceneObject(string name, bool detached) => (Name, _) = (name, detached);

    /// <summary>An object that belongs to no scene, for templates: nothing in it runs until a copy is placed.</summary>
    public static SceneObject Detached(string name) => new(name, detached: true);

    public string Name { get; set; }
    public string Tag { get; set; } = "";
    /// <summary>0 to 31, see <see cref="Layers"/>.</summary>
    public int Layer { get; set; }
    public SceneObject? Parent { get; private set; }
    public Scene? Scene { get; private set; }
    public IReadOnlyList<SceneObject> Children => Inside;
    public IReadOnlyList<Component> Components => Parts;

    List<SceneObject> Inside { get { Build(); return _children; } }
    List<Component> Parts { get { Build(); return _components; } }

    /// <summary>Leaves an inactive object empty until it is opened or somebody looks inside; then this gives it its components and children.</summary>
    public void BuildLater(Action<SceneObject> build) => _build = build;

    /// <summary>Nobody has opened it or looked inside yet.</summary>
    public bool Unbuilt => _build is not null;

    /// <summary>Builds it before it is opened, so that its opening need not wait for that.</summary>
    public void BuildAhead() => Build();

    void Build()
    {
        if (_build is not { } build) return;
        _build = null;
        Guard.Run(this, build);
    }

    /// <summary>The nearest component upwards (own ones included) that follows changes of the tree below it.</summary>
    public TreeRoot? TreeRoot { get; private set; }

    /// <summary>The object's own flag; its parents may still be inactive.</summary>
    public bool Active
    {
        get => _active;
        set
        {
            if (_active == value || Destroyed) return;
            if (value) Build();
            _active = value;
            Switch(value && (Parent?.ActiveInTree ?? Scene is { Loaded: true }));
            TreeRoot?.TreeChanged(this);
            Parent?.TellChildren();
        }
    }

    public bool ActiveInTree { get; private set; }

    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            var siblings = Siblings;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            TreeRoot?.TreeChanged(this);
            Parent?.TellChildren();
        }
    }

    List<SceneObject> Siblings => Parent?._children ?? Scene?.RootList ?? [this];

    /// <summary>Moves the object below another parent, or to the roots of its scene. Its local transform stays, or its place in the world.</summary>
    public void SetParent(SceneObject? parent, bool keepWorld = false) => Place(parent, parent is null ? Scene ?? Scene.Active : parent.Scene, keepWorld);

    /// <summary>Makes the object a root of a scene.</summary>
    public void SetScene(Scene scene) => Place(null, scene, keepWorld: false);

    void Place(SceneObject? parent, Scene? scene, bool keepWorld)
    {
        if (Destroyed || ReferenceEquals(parent, Parent) && ReferenceEquals(scene, Scene)) return;
        for (var up = parent; up is not null; up = up.Parent)
            if (ReferenceEquals(up, this)) throw new ArgumentException($"{Path} cannot move below itself");
        var (position, rotation, scale) = keepWorld ? (WorldPosition, WorldRotation, WorldScale) : default;
        var before = Parent;
        Siblings.Remove(this);
        TreeRoot?.TreeChanged(this);
        Parent = parent;
        Inherit(scene);
        Siblings.Add(this);
        FindTreeRoot();
        Moved();
        if (keepWorld)
        {
            WorldPosition = position;
            WorldRotation = rotation;
            Scale = parent is null ? scale : Divide(scale, parent.WorldScale);
        }
        Switch(_active && (parent?.ActiveInTree ?? scene is { Loaded: true }));
        TreeRoot?.TreeChanged(this);
        before?.TellChildren();
        parent?.TellChildren();
    }

    void Inherit(Scene? scene)
    {
        if (ReferenceEquals(Scene, scene)) return;
        Scene = scene;
        foreach (var child in _children) child.Inherit(scene);
    }

    void FindTreeRoot()
    {
        var root = (TreeRoot?)_components.Find(static c => c is TreeRoot) ?? Parent?.TreeRoot;
        if (ReferenceEquals(root, TreeRoot)) return;
        TreeRoot = root;
        foreach (var child in _children) child.FindTreeRoot();
    }

    void TellChildren()
    {
        foreach (var component in _components) component.OnChildrenChanged();
    }

    // A hook may switch, add, move or destroy anything here. Both loops therefore start over when their list changed;
    // what has been switched already answers at once.
    internal void Switch(bool on)
    {
        if (ActiveInTree == on || Destroyed) return;
        ActiveInTree = on;
        for (int i = 0; i < _components.Count && ActiveInTree == on; i++)
        {
            var component = _components[i];
            component.SetLive(on);
            if (i >= _components.Count || !ReferenceEquals(_components[i], component)) i = -1;
        }
        for (int i = 0; i < _children.Count && ActiveInTree == on; i++)
        {
            var child = _children[i];
            if (child._active) child.Switch(on);
            if (i >= _children.Count || !ReferenceEquals(_children[i], child)) i = -1;
        }
    }

    public T Add<T>() where T : Component, new() => Add(new T());

    /// <summary>Adds a component; on a living object it wakes before this call returns.</summary>
    public T Add<T>(T component) where T : Component
    {
        if (Destroyed) throw new InvalidOperationException($"{Name} is destroyed");
        _components.Add(component);
        component.Attach(this);
        if (component is TreeRoot) FindTreeRoot();
        if (ActiveInTree) component.SetLive(true);
        TreeRoot?.TreeChanged(this);
        return component;
    }

    internal void Forget(Component component)
    {
        _components.Remove(component);
        if (component is TreeRoot) FindTreeRoot();
        TreeRoot?.TreeChanged(this);
    }

    /// <summary>Destroys the object and everything below it at the end of the frame, or after some seconds of game time.</summary>
    public void Destroy(float delay = 0)
    {
        if (!Destroyed) World.Bury(this, delay);
    }

    /// <summary>Destroys the object before the call returns.</summary>
    public void DestroyNow()
    {
        if (Destroyed) return;
        Siblings.Remove(this);
        var (root, parent) = (TreeRoot, Parent);
        Switch(false);
        End();
        root?.TreeChanged(this);
        parent?.TellChildren();
    }

    void End()
    {
        for (int i = _components.Count - 1; i >= 0; i--) if (i < _components.Count) _components[i].End();
        for (int i = _children.Count - 1; i >= 0; i--) if (i < _children.Count) _children[i].End();
        Destroyed = true;
        _owned?.ForEach(static owned => Guard.Run(owned, static o => o.Dispose()));
        _owned = null;
    }

    internal void Own(IDisposable owned)
    {
        if (Destroyed) owned.Dispose();
        else (_owned ??= []).Add(owned);
    }

    public override string ToString() => Path;
}
