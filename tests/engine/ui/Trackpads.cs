using System.Globalization;
using System.Numerics;

namespace Engine.Tests;

public class Trackpads
{
    /// <summary>As SDL tells of the wheel: on a Mac and on Linux, ten pixels of a trackpad are a notch. Here all come within a second.</summary>
    [Theory]
    [InlineData("fingers on a Mac", Trackpad.PartsOnMac, "0.1 0.4 1 2.5 3.1 2.9", 1)]
    [InlineData("fingers on Linux", Trackpad.PartsOnLinux, "0.1015625 1.5203125 2 3.378125", .7)]
    [InlineData("a Mac's wheel, turned slowly and quickly", Trackpad.PartsOnMac, "0.100006103515625 1 3.4000091552734375", 4.5)]
    [InlineData("a fine wheel, by eighths and by twelfths", Trackpad.PartsOnLinux, "0.125 0.125 0.25 0.5 0.0833333 0.9166667", 2)]
    public void Only_fingers_turn_the_wheel_by_a_tenth(string what, int parts, string told, float notches)
    {
        var trackpad = new Trackpad(parts);
        ulong at = 1_000_000_000;
        float turned = told.Split(' ').Sum(one => trackpad.Notches(new(0, float.Parse(one, CultureInfo.InvariantCulture)), at += 16_000_000).Y);
        Assert.Equal((what, notches), (what, MathF.Round(turned, 3)));
        Assert.Equal(Vector2.UnitY, trackpad.Notches(Vector2.UnitY, at + 1_000_000_000));
    }
}
