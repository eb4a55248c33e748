using System.Numerics;

namespace Engine.Tests;

public sealed class FlatBodies : IDisposable
{
    sealed class Ear : Component
    {
        public readonly List<string> Heard = [];

        public void OnTriggerEnter(Body2D other) => Heard.Add(other.Name);
    }

    public FlatBodies() => World.Reset();
    public void Dispose() => World.Reset();

    [Theory]
    [InlineData(3.9f, 0, true), InlineData(4.1f, 0, false), InlineData(3.3f, 1.3f, true), InlineData(3.5f, 1.5f, false)]
    public void A_scaled_capsule_has_round_ends(float x, float y, bool touches)
    {
        var capsule = new SceneObject { Scale = new(2) }.Add(new Body2D { Size = new(2, 0), Radius = .5f });
        var ball = new SceneObject { Position = new(x, y, 9) }.Add(new Body2D { Radius = 1 });
        Assert.Equal(touches, capsule.Touches(ball));
    }

    [Fact]
    public void A_sensor_hears_once_of_each_meeting()
    {
        var ear = new SceneObject().Add(new Body2D { Radius = 1, Sensor = true }).Object.Add<Ear>();
        var (one, two) = (new SceneObject("one").Add<Body2D>().Object, new SceneObject("two").Add<Body2D>().Object);
        Step();
        one.Active = false;
        one.Active = true;
        two.Position = Vector3.UnitX * 5;
        Step();
        two.Position = default;
        Step();
        Assert.Equal(["one", "two", "one", "two"], ear.Heard);

        static void Step()
        {
            World.Step();
            World.Step();
        }
    }
}
