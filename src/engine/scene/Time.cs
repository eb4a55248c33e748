namespace Engine;

/// <summary>
/// The game's clock. The game advances in steps of 1/60 s, one a frame, a few where drawing is slow; real time is measured beside it, and both can be
/// driven by a test. Game code reads no other clock.
/// </summary>
public static class Time
{
    public const float Step = 1 / 60f;

    /// <summary>Seconds of game time that the present frame stands for.</summary>
    public static float Delta { get; private set; } = Step;
    /// <summary>Seconds of game time since the start.</summary>
    public static double Now { get; private set; }

    /// <summary>Real seconds since the frame before, however long it took.</summary>
    public static float RealDelta { get; private set; } = Step;
    /// <summary>
    /// Real seconds between the last two looks at what the player does. Of the frames that make up for one slow picture, the first has them all: what
    /// he did meanwhile is read from there on.
    /// </summary>
    internal static float InputDelta { get; private set; } = Step;
    /// <summary>Real seconds since the start.</summary>
    public static double RealNow { get; private set; }
    /// <summary>The machine's stopwatch, for finding out what is slow. Nothing in play may depend on it.</summary>
    public static TimeSpan Measured => System.Diagnostics.Stopwatch.GetElapsedTime(0);
    public static int Frame { get; private set; }

    /// <summary>0 to 100; 0 halts the game's time, not its frames.</summary>
    public static float Scale { get; set => field = Math.Clamp(value, 0, 100); } = 1;

    /// <summary>The steps that one frame stands for: more than one only where time is to pass and nobody looks.</summary>
    public static float Stride { get; set; } = 1;

    /// <summary>The moment against which a wait is measured. It never runs back, so it may lead the machine's date.</summary>
    public static DateTime UtcNow => Clock();
    /// <summary>The machine's date, or that of the test that moves it: for whatever stands in a calendar.</summary>
    public static DateTime UtcDate => UtcNow - Lead;
    /// <summary>By how much <see cref="UtcNow"/> leads the date.</summary>
    public static TimeSpan Lead { get; set; }
    public static TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Local;
    /// <summary>The date and time on the player's wall.</summary>
    public static DateTime LocalNow => TimeZoneInfo.ConvertTimeFromUtc(UtcDate, Zone);

    /// <summary>Where <see cref="UtcNow"/> comes from.</summary>
    public static Func<DateTime> Clock { get; set; } = static () => DateTime.UtcNow;

    internal static void Advance(double real, double sinceInput)
    {
        Frame++;
        RealDelta = (float)real;
        InputDelta = (float)sinceInput;
        RealNow += real;
        Delta = Step * Stride * Scale;
        Now += Delta;
    }

    /// <summary>Real time passes, and nothing happens in it.</summary>
    internal static void Sleep(double real) => RealNow += real;

    internal static void Reset()
    {
        Now = 0;
        RealNow = 0;
        Frame = 0;
        Scale = Stride = 1;
        Delta = Step;
        RealDelta = Step;
        InputDelta = Step;
        Clock = static () => DateTime.UtcNow;
        Lead = default;
        Zone = TimeZoneInfo.Local;
    }
}
