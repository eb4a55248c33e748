using System.Numerics;

namespace Engine;

/// <summary>What a camera sees in one frame. Part: the pixels that are being drawn.</summary>
readonly record struct Lens(Matrix4x4 View, Vector3 Eye, Vector3 Right, Vector3 Up, Vector2 Size, float Zoom, float Focus, uint Mask, Rect Part,
    TransparencySort Sort = TransparencySort.Default)
{
    public static Lens Of(Camera camera, Vector2 size)
    {
        var at = camera.Object;
        float down = -at.Forward.Y, focus = down > .1f ? MathF.Max(1, at.WorldPosition.Y / down) : 40;
        return new(camera.ViewProjection, at.WorldPosition, at.Right, at.Up, size, camera.Projection.M22 * size.Y / 2, focus, camera.Mask,
            new(0, 0, size.X, size.Y), camera.Sort);
    }

    /// <summary>How far behind others something lies that can be seen through.</summary>
    public float DepthOf(Vector3 place) => Sort switch
    {
        TransparencySort.Perspective => Vector3.Distance(Eye, place),
        TransparencySort.CustomAxis => place.Z,
        _ => Vector3.Dot(place, Vector3.Cross(Right, Up)),
    };

    public bool Shows(int layer) => (Mask >> layer & 1) != 0;

    /// <summary>The level of detail for the size that a tile has where the camera looks at the sea's level.</summary>
    public int Level => Zoom / Focus > 62 ? 0 : Zoom / Focus > 30 ? 1 : 2;

    /// <summary>Whether a box may reach into the part. The ball around it answers for most.</summary>
    public bool Sees(in Bounds bounds)
    {
        var middle = Vector4.Transform(bounds.Center, View);
        float radius = bounds.Size.Length() / 2;
        if (middle.W < radius) return middle.W > -radius && Pixels(bounds).Meets(Part);
        var at = (new Vector2(middle.X, middle.Y) / middle.W + Vector2.One) * Size / 2;
        return Part.Contains(at) || Part.Grow(radius * Zoom / (middle.W - radius) * 1.1f).Contains(at) && Pixels(bounds).Meets(Part);
    }

    /// <summary>The pixels around a box. Of one that reaches behind the eyes, those around the part before them.</summary>
    public Rect Pixels(in Bounds bounds)
    {
        const float nearest = .01f;
        var (before, cut) = (Rect.Nothing, Rect.Nothing);
        int behind = 0;
        for (int i = 0; i < 8 && !bounds.Empty; i++)
        {
            var corner = Vector4.Transform(bounds[i], View);
            if (corner.W < nearest) behind++;
            else before = before.Join(Around(corner, corner.W));
            // Where the box is cut, it lies between its corners as they would be right before the eyes.
            cut = cut.Join(Around(corner, nearest));
        }
        return behind is > 0 and < 8 ? before.Join(cut) : before;
    }

    Rect Around(Vector4 corner, float distance) =>
        Rect.Around((new Vector2(corner.X, corner.Y) / distance + Vector2.One) * Size / 2, new(8));

    /// <summary>The part of the world (x, z) in which it sees the sea's level and what is above it up to a height.</summary>
    public Rect Floor(float height)
    {
        var (all, forward) = (Rect.Nothing, Vector3.Cross(Right, Up));
        for (int i = 0; i < 8; i++)
        {
            var way = forward + (Right * Size.X * ((i & 1) - .5f) + Up * Size.Y * ((i >> 1 & 1) - .5f)) / Zoom;
            var at = Eye + way * (way.Y < -.01f ? MathF.Max(0, (i / 4 * height - Eye.Y) / way.Y) : 1000 * (1 - i / 4));
            all = all.Join(new(at.X, at.Z, at.X, at.Z));
        }
        return all;
    }
}
