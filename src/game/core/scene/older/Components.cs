using Engine;

/// <summary>Components of a row by the name of their object.</summary>
public class ComponentList : Component
{
    public List<Component> list = [];

    public Component? Find(string _name) => list.Find(entry => entry != null && entry.Name == _name);
    public T? Find<T>(string _name) where T : class => Find(_name) as T;

    public void SetActiveCompents(string _name, bool _active)
    {
        if (Find(_name) is { } found) found.Object.Active = _active;
    }
}

/// <summary>Keeps the first object of a key for the whole run; later copies destroy themselves.</summary>
public class SingleObject : Component
{
    public int key = 1;

    static readonly HashSet<int> keys = [];

    static SingleObject() => World.Emptied += keys.Clear;

    protected override void Awake()
    {
        if (keys.Add(key)) CommonUtility.DontDestroyOnLoad(Object);
        else Object.Destroy();
    }
}
