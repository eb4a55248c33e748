using Engine;

namespace Sunmere;

/// <summary>
/// The game played from outside, line by line, through the window's own input. Its clock is the journey's, its chances are seeded, and any
/// error in the log ends it. Between two restarts it is one process, so that nothing but what was saved gets across.
/// </summary>
static class Journey
{
    /// <summary>A Wednesday morning on which no event island is open.</summary>
    public static readonly DateTime Beginning = new(2027, 3, 10, 10, 0, 0, DateTimeKind.Utc);

    const string ClockFile = "journey-clock";
    const float Patience = 10;

    static int _errorsAllowed;
    static DateTime _began;

    /// <summary>The name of the journey's file.</summary>
    public static string Name { get; private set; } = "";

    /// <summary>What was typed after the journey's name.</summary>
    public static Arguments Arguments { get; private set; } = new([]);

    /// <summary>Of all chances, another one after every restart; <c>seed=N</c> varies it.</summary>
    public static int Seed { get; private set; }

    /// <summary>How a frame of so many seconds is played, for who measures them.</summary>
    public static Action<double>? FramePlayer { get; set; }

    /// <summary>Plays the lines between two restarts, each stretch but the first after the journey's "start" line.</summary>
    public static void Play(string file, int stretch, WindowMode mode, Arguments arguments)
    {
        Name = Path.GetFileNameWithoutExtension(file);
        Arguments = arguments;
        var stretches = Stretches(file);
        var lines = stretch == 0 ? stretches[0] : [.. stretches[0].Where(l => l.Text.StartsWith("start")), .. stretches[stretch]];
        Session.Open(mode, arguments);
        _began = Storage.Load(ClockFile) is { } kept ? new DateTime(BitConverter.ToInt64(kept), DateTimeKind.Utc) : Beginning;
        // Tables of chances draw by the time at which they are first asked.
        ShiftClock(new((long)arguments.Number("seed", 0)));
        SteadyClock.Follow(MachineClock);
        Time.Zone = TimeZoneInfo.Utc;
        // Of a play of many sittings, each has chances of its own.
        Seed = (int)arguments.Number("sitting", stretch) + (int)arguments.Number("seed", 0);
        Dice.Seed(Seed);
        BackendSteps.Connect(Seed);
        foreach (var (number, text) in lines)
        {
            try
            {
                Step.Play(text);
                Frames(1);
            }
            catch (Refusal refusal)
            {
                if (Screen.Visible) Session.SavePicture(Session.Output($"{Name}/failed.png"));
                throw new Refusal($"{file}:{number}: {text}\n  {refusal.Message}\n{Sight.Describe()}");
            }
        }
        Quit();
        Session.End();
        MishapSteps.Happen();
        NoteClock();
    }

    static DateTime MachineClock() => _began.AddSeconds(Time.RealNow);
    static void NoteClock() => Storage.Save(ClockFile, BitConverter.GetBytes(MachineClock().AddSeconds(5).Ticks));

    public static void ShiftClock(TimeSpan by) => _began += by;

    /// <summary>The process ends here and now, and saves nothing. The next line must be "restart".</summary>
    [Step("kill")]
    public static void Kill()
    {
        NoteClock();
        Environment.Exit(0);
    }

    // The game may ask for some frames more, to save.
    static void Quit()
    {
        Window.Close();
        Until(() => Window.Closed, "the game did not close");
        StopAtErrors();
    }

    public static List<List<(int Number, string Text)>> Stretches(string file)
    {
        List<List<(int, string)>> stretches = [[]];
        foreach (var (index, line) in File.ReadLines(file).Select(l => l.Trim()).Index())
        {
            if (line == "restart") stretches.Add([]);
            else if (line == "" || line[0] == '#') continue;
            else if (stretches[^1] is [.., var (_, last)] && last.StartsWith("kill")) throw new Refusal($"{file}:{index + 1}: after \"kill\" only \"restart\" is played");
            else stretches[^1].Add((index + 1, line));
        }
        return stretches;
    }

    public static void Frames(int count)
    {
        for (int i = 0; i < count; i++) Frame(Time.Step * Time.Stride);
    }

    public static void Seconds(double seconds) => Frames((int)Math.Ceiling(seconds / (Time.Step * Time.Stride)));

    /// <summary>Plays in coarser steps, for long stretches that nobody watches.</summary>
    public static void Hurry(float stride, Action play)
    {
        float before = Time.Stride;
        Time.Stride = stride;
        try { play(); }
        finally { Time.Stride = before; }
    }

    /// <summary>One frame, however long it stands for.</summary>
    public static void Frame(double seconds, bool drawn = false)
    {
        // Off-screen, a few pictures a second find the same faults as sixty, in a tenth of the time. What they wait for must keep up.
        if (FramePlayer != null) FramePlayer(seconds);
        else if (Window.Mode == WindowMode.Offscreen && !drawn && Time.Frame % 20 != 0) World.Step(seconds);
        else Window.Frame(seconds);
        if (Window.Mode == WindowMode.Offscreen && FramePlayer == null) Background.Finish();
        StopAtErrors();
    }

    static void StopAtErrors()
    {
        if (Log.Errors > _errorsAllowed) throw new Refusal("the game logged an error (above)");
    }

    /// <summary>Plays on until something holds, as long as a player would wait for it.</summary>
    public static void Until(Func<bool> holds, string otherwise, float seconds = Patience) => Until(holds, () => otherwise, seconds);

    public static void Until(Func<bool> holds, Func<string> otherwise, float seconds = Patience)
    {
        for (int left = (int)(seconds / Time.Step); !holds(); left--)
        {
            if (left == 0) throw new Refusal(otherwise());
            Frames(1);
        }
    }

    /// <summary>The errors so far have been told, and end the journey no more.</summary>
    public static void Forgive() => _errorsAllowed = Log.Errors;

    [Step("allow errors")]
    static void AllowErrors() => _errorsAllowed = int.MaxValue;
}
