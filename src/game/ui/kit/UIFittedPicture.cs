using System.Numerics;
using Engine;

/// <summary>Keeps a picture in its form: as large as there is room for it, or filling the room with its middle.</summary>
public class UIFittedPicture : Component
{
    public Vector2 room;
    public bool fills;

    Texture? _fitted;

    protected override void LateUpdate()
    {
        var picture = Get<Picture>()!;
        if (picture.Texture == _fitted) return;
        _fitted = picture.Texture;
        if (_fitted is not { Width: > 0, Height: > 0 } shown) return;
        float across = room.X / shown.Width, up = room.Y / shown.Height;
        if (fills)
        {
            var margin = (Vector2.One - new Vector2(across, up) / MathF.Max(across, up)) / 2;
            picture.Part = new(margin.X, margin.Y, 1 - margin.X, 1 - margin.Y);
            return;
        }
        var size = new Vector2(shown.Width, shown.Height) * MathF.Min(across, up);
        picture.Width = (int)size.X;
        picture.Height = (int)size.Y;
    }
}
