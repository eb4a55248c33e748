using System.Diagnostics;
using Engine;

namespace Sunmere;

static class StartBench
{
    const int LongestStart = 120;

    /// <summary>Starts the game twice in a new folder, each time as a process with its own back end on a socket, at 60 frames a second.</summary>
    [Bench("start", WindowMode.Offscreen)]
    static void Run(Arguments arguments)
    {
        if (arguments["round"] is { } round)
        {
            Start(first: round == "first");
            return;
        }
        var home = Directory.CreateTempSubdirectory("sunmere-");
        try { Twice(["start", $"home={home.FullName}", .. arguments.Options]); }
        finally { home.Delete(recursive: true); }
    }

    /// <summary>Runs a bench with round=first, then with round=second.</summary>
    public static void Twice(string[] bench)
    {
        foreach (var next in (string[])["first", "second"])
            if (Session.RunAnother(["bench", .. bench, $"round={next}"]) != 0) throw new Refusal($"The {next} round has failed.");
    }

    static void Start(bool first)
    {
        using var process = Process.GetCurrentProcess();
        Session.StartGame();
        Bench.Frame();
        double title = Seconds();
        while (!TOWN.SceneTown.done || SceneLoader.Instance.run)
        {
            if (Seconds() > LongestStart) throw new Refusal("The town did not load.");
            if (Alerts.Current is { } warning) warning.Answer(0);
            else if (first) UISplashPanels.Instance.OnLoginGuest();
            PacedFrame();
        }
        if (first) Bench.Report("start_first", Seconds(), "s");
        else
        {
            Bench.Report("start_title", title, "s");
            Bench.Report("start_second", Seconds(), "s", atMost: 4.5);
            process.Refresh();
            Bench.Report("start_memory", process.PeakWorkingSet64 >> 20, "MB", atMost: 800);
        }
        Window.Close();
        while (!Window.Closed) PacedFrame();

        double Seconds() => (DateTime.Now - process.StartTime).TotalSeconds;
    }

    static void PacedFrame()
    {
        long began = Stopwatch.GetTimestamp();
        Bench.Frame();
        if (TimeSpan.FromSeconds(Time.Step) - Stopwatch.GetElapsedTime(began) is { Ticks: > 0 } left) Thread.Sleep(left);
    }
}
