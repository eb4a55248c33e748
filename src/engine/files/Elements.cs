namespace Engine;

/// <summary>
/// The elements that scene and layout files are made of, each an object with some components. A room of the engine adds its own in
/// one line: <c>Elements.Add&lt;Light&gt;("light")</c>. Attributes set the public fields of these components.
/// </summary>
public static class Elements
{
    static readonly Dictionary<string, Action<SceneObject>> Known = [];

    static Elements()
    {
        Add("object", static _ => { });
        Add<Camera>("camera");
        Add<Model>("model");
        Add<Ground>("ground");
        Add<Light>("light");
        Add<FlatMesh>("flat");
        Add<Particles>("particles");
        WidgetElements.Add();
    }

    public static IEnumerable<string> Names => Known.Keys;

    public static void Add<T>(string name) where T : Component, new() => Add(name, static o => o.Add<T>());
    public static void Add(string name, Action<SceneObject> equip) => Known[name] = equip;

    internal static Action<SceneObject>? Find(string name) => Known.GetValueOrDefault(name);
}
