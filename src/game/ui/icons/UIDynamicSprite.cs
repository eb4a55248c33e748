using Engine;

/// <summary>A sprite of a layout that shows an icon which is made while the game runs.</summary>
public class UIDynamicSprite : Component
{
    public string sprite_name = "";
    public bool make_pixel_perfect, lock_enalbed;
    public string lock_key = "";

    string LockKey => !lock_enalbed ? "" : string.IsNullOrWhiteSpace(lock_key) ? Name + sprite_name : lock_key;

    public void Refresh() => UIAtlasManager.Instance.SetWithLock(Get<Sprite>(), sprite_name, LockKey, make_pixel_perfect);

    protected override void OnEnable() => Refresh();

    protected override void OnDisable()
    {
        if (lock_enalbed) UIAtlasManager.Instance.RemoveLockedImages(LockKey);
    }
}
