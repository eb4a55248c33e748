using System.Numerics;

namespace Engine;

/// <summary>
/// Fingers that glide over a trackpad turn the wheel. On Windows a notch stands for some hundred pixels of that, on a Mac and on Linux for ten: there
/// lists would fly past, and the town would be at its nearest or farthest at once. So a finger's notches count for a tenth.
/// </summary>
/// <param name="parts">A wheel turns by whole parts of a notch, of which there are so many, and fingers hardly ever do.</param>
public sealed class Trackpad(int parts)
{
    public const int PartsOnMac = 1 << 16, PartsOnLinux = 120;

    /// <summary>Nanoseconds. What comes sooner is of the same fingers, whole or not.</summary>
    const ulong Pause = 100_000_000;

    ulong _last;

    /// <summary>What a turn of the wheel is worth, sideways and upwards.</summary>
    /// <param name="notches">As the system counts them.</param>
    /// <param name="at">The moment in nanoseconds.</param>
    public Vector2 Notches(Vector2 notches, ulong at)
    {
        if (IsWhole(notches.X) && IsWhole(notches.Y) && at - _last > Pause) return notches;
        _last = at;
        return notches / 10;
    }

    bool IsWhole(float notches) => MathF.Abs(notches * parts - MathF.Round(notches * parts)) < .02f;
}
