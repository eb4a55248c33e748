using System.Numerics;
using Engine;

namespace Game.Tests;

public class Pointers
{
    public Pointers() => World.Reset();

    [Fact]
    public void Only_a_single_finger_presses()
    {
        Input.Feed(new(InputKind.Down, new(5, 6)));
        World.Step();
        Assert.Equal((true, true, 0, new Vector3(5, 6, 0)),
            (InputControl.GetButtonDown(0), InputControl.GetButton(0), InputControl.GetTouchID(0), InputControl.GetPosition()));
        Input.Feed(new(InputKind.TouchDown, new(9, 9), 7));
        World.Step();
        Assert.Equal((false, TouchPhase.Ended), (InputControl.GetButton(0), InputControl.GetState(0)));
        Input.Feed(new(InputKind.TouchUp, new(9, 9), 7));
        Input.Feed(new(InputKind.Up, new(5, 8)));
        World.Step();
        World.Step();
        Assert.Equal((-1, new Vector3(5, 8, 0)), (InputControl.GetTouchID(0), InputControl.GetPosition()));
    }

    /// <summary>The pages of the town take a touch that is still there, but has ended, for a tap.</summary>
    [Fact]
    public void A_finger_that_the_system_takes_over_taps_nothing()
    {
        foreach (var kind in new[] { InputKind.TouchDown, InputKind.TouchCancel })
        {
            Input.Feed(new(kind, new(9, 9), 7));
            World.Step();
        }
        Assert.Empty(Input.Touches);
    }

    /// <summary>Five frames make up for it: each sees its part, as if it had had a picture of its own.</summary>
    [Fact]
    public void A_drag_that_falls_between_two_slow_pictures_is_seen_on_its_way()
    {
        Window.Closed = false;
        List<string> seen = [];
        World.On(Phase.Frame, () => seen.AddRange(Input.Touches.Select(touch => $"{touch.Phase} {touch.Position.X}")));
        Input.Feed(new(InputKind.Down, new(5, 0)));
        for (int x = 20; x <= 90; x += 10) Input.Feed(new(InputKind.Move, new(x, 0)));
        Input.Feed(new(InputKind.Up, new(90, 0)));
        Window.CatchUp(.1);
        Assert.Equal(["Began 5", "Moved 40", "Moved 60", "Moved 80", "Ended 90"], seen);
    }

    sealed class Ear : Component
    {
        public string Heard = "";
        void Up() => Heard += "up";
        void Down() => Heard += "down";
        void Left() => Heard += "left";
        void Right() => Heard += "right";
    }

    /// <summary>A finger that rests for some frames and is then let go elsewhere.</summary>
    [Theory]
    [InlineData(60, 5, 12, "right")]
    [InlineData(60, 7, 12, "up")]
    [InlineData(-60, 0, 1, "left")]
    [InlineData(0, -51, 1, "down")]
    [InlineData(50, 0, 12, "")]
    [InlineData(60, 0, 40, "right")]
    public void Swipes(float x, float y, int frames, string wanted)
    {
        var ear = new SceneObject("ear").Add<Ear>();
        SignalSender Call(string action) => new() { receivers = [new() { receiver = ear.Object, action = action }] };
        var swipe = ear.Object.Add<FingerSwipe>();
        (swipe.signalUp, swipe.signalDown, swipe.signalLeft, swipe.signalRight) = (Call("Up"), Call("Down"), Call("Left"), Call("Right"));
        World.Step();
        Input.Feed(new(InputKind.TouchDown, new(100, 100), 3));
        for (int n = 0; n < frames; n++) World.Step();
        Input.Feed(new(InputKind.TouchUp, new(100 + x, 100 + y), 3));
        World.Step();
        Assert.Equal(wanted, ear.Heard);
        swipe.maxSwipeTime = .01f;
        Input.Feed(new(InputKind.TouchDown, new(100, 100), 3));
        World.Step();
        Input.Feed(new(InputKind.TouchUp, new(200, 100), 3));
        World.Step();
        Assert.Equal(wanted, ear.Heard);
    }
}
