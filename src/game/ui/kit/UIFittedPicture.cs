using System.Numerics;
using Engine;

/// <summary>Keeps a picture in its form, as large as there is room for it.</summary>
public class UIFittedPicture : Component
{
    public Vector2 room;

    Texture? _fitted;

    protected override void LateUpdate()
    {
        var picture = Get<Picture>()!;
        if (picture.Texture == _fitted) return;
        _fitted = picture.Texture;
        if (_fitted is not { Width: > 0, Height: > 0 } shown) return;
        var size = new Vector2(shown.Width, shown.Height) * MathF.Min(room.X / shown.Width, room.Y / shown.Height);
        picture.Width = (int)size.X;
        picture.Height = (int)size.Y;
    }
}
