namespace Engine;

/// <summary>A set of root objects that is loaded and unloaded together.</summary>
public sealed class Scene
{
    static readonly List<Scene> All = [];
    internal readonly List<SceneObject> RootList = [];

    public Scene(string name)
    {
        Name = name;
        All.Add(this);
    }

    public static IReadOnlyList<Scene> Loading => All;

    /// <summary>Where new objects without a parent go.</summary>
    public static Scene Active { get; set; } = new("main");
    /// <summary>Objects that survive the loading of other scenes.</summary>
    public static Scene Lasting { get; private set; } = new("lasting");

    public string Name { get; }
    public IReadOnlyList<SceneObject> Roots => RootList;
    /// <summary>False while a scene is being built: its objects wake when <see cref="Activate"/> is called.</summary>
    public bool Loaded { get; private set; } = true;

    /// <summary>The newest loaded scene of this name.</summary>
    public static Scene? Find(string name) => All.FindLast(s => s.Name == name && s.Loaded);

    /// <summary>A scene whose objects sleep until it is activated.</summary>
    public static Scene Prepare(string name) => new(name) { Loaded = false };

    public void Activate()
    {
        if (Loaded) return;
        Loaded = true;
        // An object may leave for the lasting ones as it wakes: then start over, what is awake answers at once.
        for (int i = 0; i < RootList.Count; i++)
        {
            var root = RootList[i];
            if (root.Active) root.Switch(true);
            if (i >= RootList.Count || !ReferenceEquals(RootList[i], root)) i = -1;
        }
    }

    /// <summary>Destroys everything in the scene, with all hooks run, before it returns.</summary>
    public void Unload()
    {
        while (RootList.Count > 0) RootList[^1].DestroyNow();
        Loaded = false;
        All.Remove(this);
        if (ReferenceEquals(Active, this)) Active = All.Find(s => s.Loaded && !ReferenceEquals(s, Lasting)) ?? new("main");
    }

    internal static void Reset()
    {
        foreach (var scene in All.ToArray()) scene.Unload();
        All.Clear();
        Active = new("main");
        Lasting = new("lasting");
    }
}
