using System.Runtime.InteropServices;
using Engine;
using Microsoft.Win32;

namespace Sunmere;

/// <summary>Marks <c>static int Run(Arguments)</c> as a word of ./play; it returns the exit code.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class WordAttribute(string name, string takes, string does) : Attribute
{
    public string Name => name;
    public string Help => Words.Typed($"{name} {takes}").Replace("  ", " ").PadRight(55) + " " + does;
}

static class Words
{
    public static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(4);

    /// <summary>
    /// How the player starts this program with some words. One in single quotes is quoted as his shell wants it. Of the shells of Windows
    /// one looks for programs in its own folder only when told so, and the others do not mind.
    /// </summary>
    public static string Typed(string words)
    {
        string program = Session.IsHosted ? "play" : "sunmere";
        return OperatingSystem.IsWindows() ? $".\\{program} {words.Replace('\'', '"')}" : $"./{program} {words}";
    }

    [Word("", "[size=1920x1080] [home=FOLDER] [backend=URL] [console=on|off] [--watch]", "plays the game")]
    static int Play(Arguments arguments)
    {
        if (!Window.HasDisplay)
        {
            string opening = Path.Combine(Session.Project, "tests", "journeys", "opening.journey");
            if (!File.Exists(opening)) throw new Refusal("This machine has no display, and Sunmere is played in a window.");
            Console.WriteLine("This machine has no display, so the opening is played off-screen and leaves its pictures:");
            return Session.RunAnother("journey", opening, "--offscreen");
        }
        OwnConsole.Close();
        ReadAhead.Begin();
        Session.Open(WindowMode.Shown, arguments);
        SteadyClock.Follow(static () => DateTime.UtcNow);
        try { Session.StartGame(); }
        catch (Refusal refusal)
        {
            // Whoever has clicked an icon sees no console.
            Window.Alert("Sunmere", refusal.Message);
            throw;
        }
        // Ctrl+C, a closed terminal and the end of the desktop's session save, as the close button does. Nobody may be
        // there to answer a question, so the game then ends in any case. A second signal does not wait.
        bool asked = false;
        using var saved = new ManualResetEventSlim();
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Leave);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Leave);
        using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Leave);
        // Windows tells the end of a session to programs with a window in a way of its own, and ends them as soon as they have answered.
        if (OperatingSystem.IsWindows())
        {
            SystemEvents.SessionEnded += (_, _) =>
            {
                if (!asked) End();
                saved.Wait(LongestFarewell * 2);
            };
        }
        Window.PictureLost = End;
        try
        {
            Window.Run();
            if (!arguments.Has("size")) WindowMemory.Note();
            Session.End();
        }
        finally { saved.Set(); }
        if (Window.IsPictureLost) Window.Alert("Sunmere", Texts.Get("boot.picture_lost"));
        return 0;

        void End()
        {
            asked = true;
            World.Post(Window.Close);
            Task.Delay(LongestFarewell).ContinueWith(_ => World.Post(static () =>
            {
                Window.Closing = null;      // a question that waits for its answer would keep the window open
                Window.Close();
            }));
        }

        void Leave(PosixSignalContext signal)
        {
            signal.Cancel = !asked || signal.Signal == PosixSignal.SIGHUP;      // a closing terminal may send two
            if (asked) return;
            End();
            // Windows ends the program as soon as this returns.
            if (OperatingSystem.IsWindows()) saved.Wait(LongestFarewell * 2);
        }
    }

    [Word("help", "", "lists these words")]
    static int Help()
    {
        foreach (var word in Marked<WordAttribute>.All.OrderBy(w => w.Mark.Name)) Console.WriteLine(word.Mark.Help);
        return 0;
    }
}
