using System.Numerics;

namespace Engine.Tests;

/// <summary>Bodies, triggers and controllers among solid colliders.</summary>
public class Collisions
{
    public Collisions() => World.Reset();

    sealed class Listener : Component
    {
        public readonly List<string> Heard = [];

        protected override void OnContact(Collider other) => Heard.Add(other.Name);
        protected override void OnTrigger(Collider other) => Heard.Add("in " + other.Name);
    }

    static SceneObject At(string name, float x) => new(name) { Position = Vector3.UnitX * x };

    static void Wall(string name, float x, ColliderRole role = ColliderRole.Solid) =>
        At(name, x).Add(new BoxCollider { Role = role, Size = new(1, 1, 10) });

    static Rigidbody Ball(string name, float x)
    {
        var ball = At(name, x);
        ball.Add(new SphereCollider { Role = ColliderRole.Solid });
        ball.Add<Listener>();
        return ball.Add(new Rigidbody { Drag = 0, Bounce = 1 });
    }

    static void Run(int frames, Action? each = null)
    {
        for (int i = 0; i < frames; i++)
        {
            each?.Invoke();
            World.Step();
        }
    }

    [Fact]
    public void A_blow_is_passed_on_and_both_hear_of_it()
    {
        Rigidbody a = Ball("a", 0), b = Ball("b", 2);
        Wall("for rays only", 1, ColliderRole.Target);
        a.Velocity = Vector3.UnitX * 2;
        Run(60);
        Assert.Equal(0, a.Velocity.X, .01f);
        Assert.Equal(2, b.Velocity.X, .01f);
        Assert.Equal(["b"], a.Get<Listener>()!.Heard);
        Assert.Equal(["a"], b.Get<Listener>()!.Heard);
        Assert.True(a.Sleeping);
    }

    [Fact]
    public void A_wall_holds_who_keeps_pushing_and_is_met_once()
    {
        var ball = Ball("ball", 0);
        Wall("wall", 2);
        Run(200, () => ball.Velocity = Vector3.UnitX * 3);
        Assert.Equal(1, ball.Object.Position.X, .01f);
        Assert.Equal(["wall"], ball.Get<Listener>()!.Heard);
        Assert.False(Physics.Cast(new(default, Vector3.UnitX), out _));
    }

    [Fact]
    public void A_trigger_tells_of_each_entry()
    {
        Wall("wall", 2);
        var trigger = At("trigger", 0);
        trigger.Add(new SphereCollider { Role = ColliderRole.Trigger });
        var heard = trigger.Add<Listener>().Heard;
        foreach (float x in (float[])[0, 1.2f, 2, 4, 2])
            Run(3, () => trigger.Position = Vector3.UnitX * x);
        Assert.Equal(["in wall", "in wall"], heard);
    }

    [Fact]
    public void A_controller_slides_along_a_wall()
    {
        Wall("wall", 2);
        var walker = At("walker", 0).Add<CharacterController>();
        Assert.True(walker.Move(new(4, 0, 3)));
        Assert.True(Vector3.Distance(new(1.25f, 0, 3), walker.Object.Position) < .01f);
    }

    [Fact]
    public void Noise_is_smooth_and_uses_its_range()
    {
        var values = Enumerable.Range(-3000, 6000).Select(step => Noise.Perlin(.37f, step / 100f)).ToList();
        Assert.InRange(values.Min(), 0, .3f);
        Assert.InRange(values.Max(), .7f, 1);
        Assert.All(values.Zip(values.Skip(1)), pair => Assert.Equal(pair.First, pair.Second, .02f));
    }
}
