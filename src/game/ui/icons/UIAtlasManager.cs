global using ZORVImage = Engine.Sprite;
using Engine;

/// <summary>
/// Shows icons by name. The engine draws each when it is first seen, buildings from their models, so none needs loading or pinning.
/// </summary>
public class UIAtlasManager
{
    const string Placeholder = "building_00000";

    public static UIAtlasManager Instance { get; } = new();

    public void Set(SceneObject? obj, string? image, bool makePixelPerfect = false)
    {
        if (obj != null) Set(obj.Get<Sprite>(), image, makePixelPerfect);
    }

    /// <summary>An unknown name is reported and leaves the sprite blank; an unknown building shows a plain hut.</summary>
    public void Set(Sprite? sprite, string? image, bool makePixelPerfect = false)
    {
        if (sprite == null || sprite.Image == image) return;
        if (!string.IsNullOrEmpty(image) && !Atlas.Main.Has(image))
        {
            Log.Warning($"There is no picture '{image}'");
            if (image.StartsWith("build", StringComparison.Ordinal)) image = Placeholder;
        }
        sprite.Image = image ?? "";
        if (makePixelPerfect) MakePixelPerfect(sprite);
    }

    /// <summary>Gives a widget the size of its picture, unless a layout rules it: drawings have no size that they must keep.</summary>
    public static void MakePixelPerfect(Widget widget)
    {
        if (widget.Box == null) widget.MakeNatural();
    }
}
