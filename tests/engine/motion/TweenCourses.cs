using System.Numerics;

namespace Engine.Tests;

public class TweenCourses
{
    static Tweener Slide(SceneObject o, float x, float seconds) => o.MoveLocalTo(new(x, 0, 0), seconds, Axes.X).Eased(Ease.Linear);

    static void PassDays()
    {
        Time.Stride = 750_000 / Time.Step;
        World.Step();
        Time.Stride = 1;
    }

    /// <summary>Where x stands after each half second.</summary>
    public static readonly TheoryData<string, Action<SceneObject>, float[]> Courses = new()
    {
        { "eases out unless told", o => o.MoveTo(new(4, 0, 0), 1), [3, 4, 4] },
        { "starts from where it stands after its delay", o => { Slide(o, 2, .25f); Slide(o, 6, 1).Delayed(.5f); }, [2, 4, 6] },
        { "loops back and forth", o => Slide(o, 4, 1).Loops(2, backAndForth: true), [2, 4, 2, 0, 0] },
        { "loops for ever", o => { Slide(o, 3, .75f).Loops(-1); PassDays(); }, [2, 1] },
        { "by speed", o => o.MoveLocalAtSpeed(new(3, 9, 9), 2, Axes.X), [1, 2, 3, 3] },
        { "through points", o => o.MoveAlong([new(5, 2, 0), new(6, 0, 0)], 1).Eased(Ease.Linear), [5, 6] },
        { "a punch swings to both sides and ends at home", o => o.PunchPosition(new(4, 0, 0), 2, 2, .5f), [4, -1.5f, 2, 0] },
        { "in a row, with a pause", o => Tweens.Sequence().Append(Slide(o, 2, .5f)).Wait(.5f).Append(Slide(o, 6, 1)), [2, 2, 4, 6] },
        { "a row runs backwards", o => Tweens.Sequence().Append(Slide(o, 2, .5f)).Append(Slide(o, 8, .5f)).Loops(2, true), [2, 8, 2, 0] },
        { "a row starts over", o => Tweens.Sequence().Append(Slide(o, 2, .4f)).Append(Slide(o, 10, .4f)).Loops(2), [4, 1, 8, 10] },
    };

    [Theory, MemberData(nameof(Courses))]
    public void Take_their_course(string rule, Action<SceneObject> start, float[] wanted)
    {
        World.Reset();
        var o = new SceneObject("o");
        start(o);
        foreach (float x in wanted)
        {
            for (int i = 0; i < 30; i++) World.Step();
            Assert.True(Math.Abs(o.Position.X - x) < .01f, $"{rule}: {o.Position.X} instead of {x} at {Time.Now} s");
        }
    }

    [Fact]
    public void Completing_a_sequence_runs_each_call_once_and_ends_exactly()
    {
        World.Reset();
        var (o, calls, count) = (new SceneObject("o"), "", 0L);
        Tweens.Sequence(o).Call(() => calls += "a").Append(o.ScaleFrom(Vector3.Zero, 1)).Join(Tweens.Count(0, 123_456_789_012, 3, n => count = n))
            .Append(Tweens.Sequence().Wait(1).Call(() => calls += "b")).OnFinished(() => calls += "c");
        Assert.Equal(Vector3.Zero, o.Scale);
        World.Step();
        o.CompleteTweens();
        World.Step();
        Assert.Equal(("abc", 123_456_789_012, Vector3.One, false), (calls, count, o.Scale, o.IsTweening()));
    }
}
