namespace Engine;

public sealed partial class SceneObject
{
    public string Path => Parent is null ? Name : Parent.Path + "/" + Name;

    /// <summary>A child by relative path ("list/scroll/grid"), inactive ones included.</summary>
    public SceneObject? Find(string path) => Find(path.AsSpan());

    internal SceneObject? Find(ReadOnlySpan<char> path, bool activeOnly = false)
    {
        int cut = path.IndexOf('/');
        var name = cut < 0 ? path : path[..cut];
        foreach (var child in Inside)
        {
            if (!name.SequenceEqual(child.Name) || activeOnly && !child.ActiveInTree) continue;
            if (cut < 0) return child;
            // Names need not be unique: the next one of this name may hold the rest of the path.
            if (child.Find(path[(cut + 1)..], activeOnly) is { } found) return found;
        }
        return null;
    }

    /// <summary>The first object of this name, depth first, itself and inactive ones included.</summary>
    public SceneObject? FindDeep(string name)
    {
        if (Name == name) return this;
        foreach (var child in Inside) if (child.FindDeep(name) is { } found) return found;
        return null;
    }

    public T? Get<T>() where T : class
    {
        foreach (var component in Parts) if (component is T found) return found;
        return null;
    }

    public Component? Get(Type type)
    {
        foreach (var component in Parts) if (type.IsInstanceOfType(component)) return component;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>The first component of a type on the object or its parents.</summary>
    public T? GetInParents<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent) if (at.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>Whether the object is that one, or somewhere below it.</summary>
    public bool IsWithin(SceneObject other)
    {
        for (var at = this; at is not null; at = at.Parent) if (ReferenceEquals(at, other)) return true;
        return false;
    }

    /// <summary>The first component of a type on the object or below it, depth first.</summary>
    public T? GetBelow<T>(bool inactive = false) where T : class
    {
        if (!inactive && !_active) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in Inside) if (child.GetBelow<T>(inactive) is { } found) return found;
        return null;
    }

    /// <summary>Adds every component of a type on the object and below it to a list.</summary>
    public void GetAllBelow<T>(List<T> into, bool inactive = false) where T : class
    {
        if (!inactive && !_active) return;
        foreach (var component in Parts) if (component is T found) into.Add(found);
        foreach (var child in Inside) child.GetAllBelow(into, inactive);
    }

    public List<T> GetAllBelow<T>(bool inactive = false) where T : class
    {
        var all = new List<T>();
        GetAllBelow(all, inactive);
        return all;
    }

    /// <summary>Sets the layer of the whole tree.</summary>
    public void SetLayerDeep(int layer)
    {
        Layer = layer;
        foreach (var child in _children) child.SetLayerDeep(layer);
    }
}
