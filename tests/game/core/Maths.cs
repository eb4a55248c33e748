using System.Numerics;
using System.Reflection;

namespace Game.Tests;

public class Maths
{
    /// <summary>All curves run from start to end; what some of them miss at either end is part of their shape.</summary>
    [Fact]
    public void Curves_meet_their_ends()
    {
        var misses = new Dictionary<string, (float, float)>
        {
            ["easeInExpo"] = (1 / 1024f, 0),
            ["easeOutExpo"] = (0, -1 / 1024f),
            ["easeInOutExpo"] = (1 / 2048f, -1 / 2048f),
        };
        var curves = typeof(Interpolation).GetMethods(BindingFlags.Static | BindingFlags.Public).Where(m => m.GetParameters().Length == 3).ToArray();
        Assert.Equal(33, curves.Length);
        foreach (var curve in curves)
        {
            float At(float t) => (float)curve.Invoke(null, [3f, 5f, t])!;
            var (first, last) = misses.GetValueOrDefault(curve.Name);
            Assert.True(MathF.Abs(At(0) - 3 - 2 * first) < 1e-5f && MathF.Abs(At(1) - 5 - 2 * last) < 1e-5f, $"{curve.Name}: {At(0)} to {At(1)}");
            // In-out curves are halfway in the middle and their halves mirror each other.
            if (curve.Name.StartsWith("easeInOut")) Assert.True(MathF.Abs(At(.3f) + At(.7f) - 8) < 1e-4f, $"{curve.Name}: {At(.3f)} and {At(.7f)}");
        }
    }

    [Theory]
    [InlineData("linear", 0, 10, 1.5f, 10)]
    [InlineData("easeInQuad", 0, 10, 1.5f, 22.5f)]
    [InlineData("clerp", 350, 10, .5f, 360)]
    [InlineData("clerp", 10, 350, .5f, 0)]
    [InlineData("easeOutBounce", 0, 1, 1.5f / 2.75f, .75f)]
    [InlineData("easeOutBounce", 0, 1, 2.625f / 2.75f, .984375f)]
    [InlineData("easeInBack", 0, 1, .5f, -.0876975f)]
    [InlineData("easeOutElastic", 0, 1, .5f, 1.015625f)]
    [InlineData("easeInElastic", 0, 1, .5f, -.015625f)]
    [InlineData("spring", 0, 1, .5f, 1.0510f)]
    [InlineData("easeOutCirc", 0, 1, .5f, .8660254f)]
    public void Curves_take_their_shape(string name, float start, float end, float value, float wanted) =>
        Assert.Equal(wanted, (float)typeof(Interpolation).GetMethod(name)!.Invoke(null, [start, end, value])!, 1e-4f);

    [Fact]
    public void Small_operations()
    {
        Cases.Hold(
            (MathUtility.Dive(5, 0), 0), (MathUtility.Dive(0, 5), 0), (MathUtility.Dive(1, 4), .25f),
            (MathUtility.Ceil(1.21f, 2), 1.3f), (MathUtility.Ceil(1.21f, 1), 2),
            (MathUtility.Round(2.5f, 1), 2), (MathUtility.Round(3.5f, 0), 4), (MathUtility.Modf(-.25f), .75f), (MathUtility.Cos(-90), MathUtility.cos[90]),
            (MathUtility.Sin(450), MathUtility.sin[90]), (MathUtility.Bonus(15, 10), 1), (Interpolation.punch(5, 1), 0));
        Cases.Hold((MathUtility.Point2Rect(new(1, 2), new(0, 0, 0), new(5, 9, 1)), false),
            (MathUtility.Point3Rect(new(1, 2, 1), new(0, 0, 0), new(5, 9, 1)), true));
        Assert.Equal(.5f, MathUtility.Sin(30f), 1e-5f);
        Assert.Equal(270, MathUtility.GetAngle(Vector3.UnitX, -Vector3.UnitY), 1e-3f);
        Assert.Equal(2, MathUtility.BezierLenth(default, new(1, 0, 0), new(2, 0, 0), .3f), 1e-5f);
        Assert.Equal(new(2, 2, 0), VectorPool.Set2(2));
        VectorPool.Compress3(new(.5f, -.5f, 1), out int x, out int y, out int z);
        Assert.Equal((32767, -32768, 65535), (x, y, z));
    }
}
