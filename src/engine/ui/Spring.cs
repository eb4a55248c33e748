using System.Numerics;

namespace Engine;

/// <summary>
/// Pulls an object to a place and switches itself off there. On a panel it keeps the clipped region where it is, so that the content
/// moves under it. Code that places the content itself switches it off first.
/// </summary>
public sealed class Spring : Component
{
    public Vector3 Target { get; set; }
    public float Strength { get; set; } = 12;
    [Runtime] public Action? Finished { get; set; }

    public static Spring Begin(SceneObject on, Vector3 target, float strength = 12)
    {
        var spring = on.GetOrAdd<Spring>();
        spring.Target = target;
        spring.Strength = strength;
        spring.Enabled = true;
        return spring;
    }

    protected internal override void Update()
    {
        var way = Target - Object.Position;
        bool there = way.LengthSquared() < .3f;
        if (!there) way *= 1 - MathF.Exp(-Strength * Time.Step);
        if (Get<ScrollView>() is { } view) view.MoveRelative(new(way.X, way.Y));
        else
        {
            Object.Position += way;
            if (Get<Panel>() is { } panel) panel.ClipOffset -= new Vector2(way.X, way.Y);
        }
        if (!there) return;
        Enabled = false;
        Finished?.Invoke();
    }
}
