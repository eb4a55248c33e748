using System.Diagnostics;
using Engine;

namespace Sunmere;

/// <summary>
/// What a player does in the full town, the first time and again, with the longest frame of each: by the clock, and by the processor time of
/// the game's thread, which a busy machine disturbs less.
/// </summary>
static class HitchBench
{
    const double MostEditing = 35, MostElsewhere = 50, Travelling = double.MaxValue;
    /// <summary>With a graphics card a player feels two missed frames. GALLIUM_NOOP=1 leaves the drawing itself out.</summary>
    const double MostWithCard = 33;

    static readonly (string Name, double Most, string[] Steps)[] Deeds =
    [
        ("rest", MostElsewhere, ["wait 2s"]),
        ("editing.pick-up", MostEditing, ["hold building 52014", "wait 1s"]),
        ("editing.put-back", MostEditing, ["tap btn_cancel", "wait 1s"]),
        ("editing.leave", MostEditing, ["tap btn_finish", "wait 1s"]),
        ("shop", MostElsewhere, ["tap btn_build", "wait 1s"]),
        ("shop.services", MostElsewhere, ["tap \"Building shop\"", "wait 1s"]),
        ("shop.decorations", MostElsewhere, ["tap \"Decorations\"", "wait 1s"]),
        ("editing.buy", MostEditing, ["tap \"Flower pot\"", "expect it fits", "wait 1s"]),
        ("editing.place", MostEditing, ["tap btn_ok", "wait 1s"]),
        ("editing.done", MostEditing, ["tap btn_cancel", "wait 1s"]),
        ("page", MostElsewhere, ["open town_my_page", "wait 1s"]),
        ("page.close", MostElsewhere, ["key Escape", "wait 1s"]),
        ("events", MostElsewhere, ["tap btn_specials", "wait 1s"]),
        ("events.close", MostElsewhere, ["key Escape", "wait 1s"]),
        ("photo", MostElsewhere, ["tap btn_view", "wait 1s"]),
        ("photo.hour", MostElsewhere, ["tap btn_hour_2", "wait 1s", "tap btn_hour_1", "wait 1s"]),
        ("photo.take", MostElsewhere, ["tap btn_capture", "wait 1s"]),
        ("photo.share", MostElsewhere, ["tap btn_share", "wait 1s"]),
        ("photo.close", MostElsewhere, ["key Escape", "expect btn_build", "wait 1s"]),
        // The light passes by itself: in the middle of both ways the sun changes its place.
        ("dusk", MostElsewhere, ["have hour 17.7", "wait 4s"]),
        ("nightfall", MostElsewhere, ["have hour 20.2", "wait 4s"]),
        ("visit", Travelling, ["visit neighbour 6", "wait 1s"]),
        ("visit.home", Travelling, ["visit myself", "wait 1s"]),
        ("hill", Travelling, ["travel to map 1", "wait town", "wait 1s"]),
        ("hill.back", Travelling, ["travel to map 0", "wait town", "wait 1s"]),
    ];

    [Bench("hitches", WindowMode.Offscreen)]
    static void Run(Arguments arguments)
    {
        // What is drawn then is empty, and must never be kept for a player.
        if (Environment.GetEnvironmentVariable("GALLIUM_NOOP") != null) Resources.Cache = Path.Combine(Resources.Cache, "undrawn");
        TownBench.Start();
        Step.Play("have map 1 open");
        Journey.Seconds(3);
        foreach (string round in (string[])["first", "again"])
            foreach (var (name, most, steps) in Deeds)
            {
                if (arguments["only"] is { } only && !name.StartsWith(only)) continue;
                var (clock, thread) = LongestFrame(steps);
                Bench.Report($"hitches.{name}.{round}", clock, "ms");
                Bench.Report($"hitches.{name}.{round}.thread", thread, "ms", Gpu.Software || most == Travelling ? most : MostWithCard);
            }
    }

    static (double Clock, double Thread) LongestFrame(string[] steps)
    {
        double clock = 0, thread = 0;
        Journey.FramePlayer = seconds =>
        {
            long began = Stopwatch.GetTimestamp();
            double spent = Window.ThreadSeconds;
            Window.Frame(seconds);
            Gpu.Gl.Finish();
            clock = Math.Max(clock, Stopwatch.GetElapsedTime(began).TotalMilliseconds);
            thread = Math.Max(thread, (Window.ThreadSeconds - spent) * 1000);
            // Icons, models and maps get ready in the background, at the pace of the clock.
            if (TimeSpan.FromSeconds(Time.Step) - Stopwatch.GetElapsedTime(began) is { Ticks: > 0 } left) Thread.Sleep(left);
        };
        try { Array.ForEach(steps, Step.Play); }
        catch (Refusal refusal) { throw new Refusal($"{string.Join(", ", steps)}: {refusal.Message}\n{Sight.Describe()}"); }
        finally { Journey.FramePlayer = null; }
        return (clock, thread);
    }
}
