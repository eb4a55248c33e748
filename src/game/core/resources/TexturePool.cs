using Engine;

/// <summary>Pictures of the interface by name, from "texture/" or made while the game runs.</summary>
public class TexturePool : Singleton<TexturePool>
{
    /// <summary>The face of who has none.</summary>
    public Texture? empty_face;

    readonly Dictionary<string, Texture> pool = [];

    protected override void Begin() => Register("empty_face", empty_face);

    /// <summary>Keeps a picture under a key; the first one stays, and a later one of the same name is freed.</summary>
    public bool Register(string key, Texture? texture)
    {
        if (texture == null) return false;
        if (pool.TryAdd(key, texture)) return true;
        if (pool[key] != texture) texture.Dispose();
        return false;
    }

    public bool Contains(string? key) => key != null && pool.ContainsKey(key);
    public void Remove(string key) => pool.Remove(key);

    public Texture? Get(string? key) =>
        string.IsNullOrEmpty(key) ? null : pool.TryGetValue(key, out var known) ? known : Resources.Load<Texture>("texture/" + key);

    /// <summary>Shows a picture at its own size; a widget without one when there is none of that name.</summary>
    public void Set(Picture? widget, string? key)
    {
        if (widget == null) return;
        widget.Texture = Get(key);
        widget.MakeNatural();
    }

    public void Set(SceneObject? widget, string? key)
    {
        if (widget != null) Set(widget.Get<Picture>(), key);
    }
}
