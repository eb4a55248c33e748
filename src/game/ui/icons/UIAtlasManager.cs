using Engine;

/// <summary>
/// Shows icons by name. Those of content/icons are there at once. Others, the portraits of buildings above all, are made one a frame while a
/// placeholder shows, and the least recently used of them are forgotten again.
/// </summary>
public class UIAtlasManager : Component
{
    const int Capacity = 49;
    const string Placeholder = "building_00000";

    public readonly record struct SPRITE(Sprite sprite, string image, bool makePixelPerfect);

    public static UIAtlasManager Instance
    {
        get
        {
            if (field != null) return field;
            var holder = new SceneObject(nameof(UIAtlasManager));
            holder.SetScene(Scene.Lasting);
            return field = holder.Add<UIAtlasManager>();
        }
    } = null!;

    /// <summary>Adds the icon of this name to the atlas that it is given, if it can make it.</summary>
    public static Action<string, Atlas>? Painter { get; set; }

    readonly List<Atlas> atlases = [Atlas.Main];
    readonly Atlas dynamic_atlas = new("dynamic");
    /// <summary>The made icons, the least recently used first.</summary>
    readonly List<string> dynamic_atlas_reference = [];
    readonly DYNAMIC_ATALS_LOCKING_SYSTEM locking_system = new();
    readonly List<SPRITE> sprites = [];
    readonly HashSet<Sprite> _served = [];

    public void Add(Atlas atlas) => atlases.Add(atlas);

    public Atlas? Get(string image)
    {
        foreach (var atlas in atlases) if (atlas.Has(image)) return atlas;
        return dynamic_atlas.Has(image) ? dynamic_atlas : null;
    }

    public void Set(SceneObject? obj, string? image, bool makePixelPerfect = false) => Set(obj != null ? obj.Get<Sprite>() : null, image, makePixelPerfect);

    public void Set(Sprite? sprite, string? image, bool makePixelPerfect = false)
    {
        if (sprite == null) return;
        image ??= "";
        // A recycled row must not get the icon that it asked for before.
        for (int i = sprites.Count - 1; i >= 0; i--) if (sprites[i].sprite == sprite) sprites.RemoveAt(i);
        if (Get(image) is { } atlas)
        {
            Show(new(sprite, image, makePixelPerfect), atlas);
            return;
        }
        bool building = image.StartsWith("build", StringComparison.Ordinal);
        (sprite.Atlas, sprite.Image) = (Atlas.Main, building ? Placeholder : "");
        if (image != "") sprites.Add(new(sprite, image, makePixelPerfect));
    }

    /// <summary>The same, and the icon is kept until its key is cleared.</summary>
    public void SetWithLock(Sprite? sprite, string? image, string lock_key, bool makePixelPerfect = false)
    {
        Set(sprite, image, makePixelPerfect);
        if (sprite != null && image != null && lock_key != "") locking_system.LockItem(lock_key, sprite, image);
    }

    public void UnlockImage(string lock_key, Sprite sprite) => locking_system.UnlockItem(lock_key, sprite);
    public void ClearLockedImages(string lock_key) => locking_system.RemoveLockSpace(lock_key);
    public void RemoveLockedImages(string lock_key) => locking_system.RemoveLockSpace(lock_key);
    public void RemoveAllLockedImages() => locking_system.Reset();

    /// <summary>Gives a widget the size of its picture, unless its layout has given it one: drawings have no size that they must keep.</summary>
    public static void MakePixelPerfect(Widget widget)
    {
        if (widget.Box == null) widget.MakeNatural();
    }

    void Show(SPRITE wish, Atlas atlas)
    {
        (wish.sprite.Atlas, wish.sprite.Image) = (atlas, wish.image);
        if (wish.makePixelPerfect) MakePixelPerfect(wish.sprite);
        if (atlas != dynamic_atlas) return;
        _served.Add(wish.sprite);
        dynamic_atlas_reference.Remove(wish.image);
        dynamic_atlas_reference.Add(wish.image);
    }

    protected override void Update()
    {
        bool painted = false;
        while (sprites.Count > 0 && !painted)
        {
            var wish = sprites[0];
            sprites.RemoveAt(0);
            if (wish.sprite == null) continue;
            painted = Get(wish.image) == null;
            if (painted) Painter?.Invoke(wish.image, dynamic_atlas);
            if (Get(wish.image) is { } atlas) Show(wish, atlas);
        }
        if (painted && dynamic_atlas_reference.Count > Capacity) ForgetOldest();
    }

    void ForgetOldest()
    {
        _served.RemoveWhere(static sprite => sprite == null);
        var shown = _served.Select(static sprite => sprite.Image).ToHashSet();
        if (dynamic_atlas_reference.Find(image => !shown.Contains(image) && !locking_system.IsLockingItem(image)) is not { } oldest) return;
        dynamic_atlas_reference.Remove(oldest);
        dynamic_atlas.Remove(oldest);
    }

    /// <summary>The icons that screens have pinned, each screen under a key of its own.</summary>
    sealed class DYNAMIC_ATALS_LOCKING_SYSTEM
    {
        readonly Dictionary<string, Dictionary<Sprite, string>> list = [];

        public void LockItem(string key, Sprite sprite, string image)
        {
            if (!list.TryGetValue(key, out var space)) list[key] = space = [];
            space[sprite] = image;
        }

        public void UnlockItem(string key, Sprite sprite) => list.GetValueOrDefault(key)?.Remove(sprite);
        public void RemoveLockSpace(string key) => list.Remove(key);
        public void Reset() => list.Clear();
        public bool IsLockingItem(string image) => list.Values.Any(space => space.ContainsValue(image));
    }
}
