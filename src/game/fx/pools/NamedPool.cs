using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Copies of templates, handed out by the template's name. A copy is free whenever it is switched off, whoever did that and wherever it
/// hangs. The first pool of a kind that wakes is the one; it ends with its scene.
/// </summary>
public abstract class NamedPool<T> : Component where T : NamedPool<T>
{
    public sealed class OBJECT(SceneObject template)
    {
        public readonly SceneObject entity = template;
        public readonly List<SceneObject> data = [];

        public int amount => data.Count;
    }

    public readonly List<OBJECT> pool = [];

    /// <summary>Equals null while there is none.</summary>
    public static T Instance { get; private set; } = null!;

    protected override void Awake()
    {
        if (Instance != null) Object.Destroy();
        else Instance = (T)this;
    }

    public void Register(string path, int count) => Register(Resources.Load<SceneObject>(path), count);

    public void Register(SceneObject? template, int count)
    {
        var steps = RegisterAcrossFrames(template, count);
        while (steps.MoveNext()) { }
    }

    /// <summary>Five copies a frame; the name is known when the last is made.</summary>
    public IEnumerator RegisterAcrossFrames(SceneObject? template, int count)
    {
        if (template == null || pool.Exists(known => known.entity == template)) yield break;
        var entry = new OBJECT(template);
        while (entry.amount < count)
        {
            Grow(entry);
            if (entry.amount % 5 == 0) yield return null;
        }
        pool.Add(entry);
    }

    SceneObject Grow(OBJECT entry)
    {
        var copy = entry.entity.Copy(Object, active: false);
        entry.data.Add(copy);
        return copy;
    }

    /// <summary>A free copy, switched on and left where it was; null for an unknown name.</summary>
    public SceneObject? Create(string name)
    {
        if (pool.Find(known => known.entity.Name == name) is not { } entry) return null;
        entry.data.RemoveAll(copy => copy == null);
        var free = entry.data.Find(copy => !copy.Active) ?? Grow(entry);
        free.Active = true;
        return free;
    }

    public SceneObject? Create(string name, Vector3 position, Quaternion rotation)
    {
        var made = Create(name);
        if (made != null)
        {
            made.Position = position;
            made.Rotation = rotation;
        }
        return made;
    }

    /// <summary>Parks an object below the pool, switched off.</summary>
    public void Destroy(SceneObject? @object)
    {
        if (this == null || @object == null) return;
        @object.Active = false;
        @object.PutInto(Object);
    }

    public void Remove(string tag) => Forget(entry => entry.entity.Tag == tag);
    public void Clear() => Forget(_ => true);

    void Forget(Predicate<OBJECT> unwanted)
    {
        foreach (var copy in pool.FindAll(unwanted).SelectMany(entry => entry.data)) copy.Destroy();
        pool.RemoveAll(unwanted);
    }
}
