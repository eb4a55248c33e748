using System.Diagnostics;
using Engine;

namespace Sunmere;

/// <summary>One run of the game in this process: its window, its back end, its first scene.</summary>
static class Session
{
    public static void Open(WindowMode mode, Arguments arguments)
    {
        bool shown = mode == WindowMode.Shown;
        if (arguments["home"] is { } home) Storage.Root = Path.GetFullPath(home);
        else if (shown) Storage.Root = Storage.PlayersFolder;
        Gpu.ActsAsCard = arguments.Has("card");
        var (width, height) = shown ? WindowMemory.SizeFor(arguments) : arguments.Size;
        try { Window.Open(mode, "Sunmere", width, height); }
        catch (InvalidOperationException e)
        {
            // Who has started the game by a click sees no console.
            ChooseLanguage(arguments);
            Texts.Language = GameDatabaseLanguage.LANGUAGES_STR[GameDatabaseLanguage.GetCurrentLanguageEnum()];
            if (shown) Window.Alert("Sunmere", $"{Texts.Get("boot.no_picture")}\n\n{e.Message}");
            throw new Refusal(e.Message);
        }
        Hosting.Elsewhere = arguments["backend"] ?? Environment.GetEnvironmentVariable("SUNMERE_BACKEND");
        ChooseLanguage(arguments);
        if (arguments.Has("watch")) _ = new Watcher();
        PlayersFolder.Claim();
        if (shown) WindowMemory.Follow(arguments);
        if (arguments["console"] is { } console) PlayerPrefsEx.SetBool(CommandLine.Setting, console == "on");
    }

    /// <summary>What is spoken until the player chooses in the settings: the language of his machine, if there are texts in it.</summary>
    static void ChooseLanguage(Arguments arguments)
    {
        string spoken = GameDatabaseLanguage.GetDefaultLanguageString();
        if (arguments["lang"] is { } language) Texts.Language = language == "ko" ? "Korean" : language;
        else if (Texts.Languages.Contains(spoken)) Texts.Language = spoken;
    }

    public static void StartGame() => SavedIsland.Admit(() =>
    {
        Hosting.Connect();
        Load("title");
    });

    /// <summary>After the window has closed.</summary>
    public static void End()
    {
        SteadyClock.Note();
        Preferences.Flush();
        Hosting.Disconnect();
    }

    /// <summary>Loads content/scenes/NAME.xml beside what is there.</summary>
    public static void Load(string scene)
    {
        if (Resources.File("scenes/" + scene, ".xml") == null)
            throw new Refusal($"There is no scene '{scene}' in content/scenes. If files are missing there, unpack the whole game again.");
        var made = Scene.Prepare(scene);
        SceneFiles.Place("scenes/" + scene, made);
        made.Activate();
    }

    public static string Project => Path.GetDirectoryName(Resources.Root)!;

    /// <summary>A file in the folder out/, where the program leaves pictures and sounds.</summary>
    public static string Output(string name)
    {
        var file = Path.Combine(Project, "out", name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    public static void SavePicture(string file)
    {
        Screen.SavePicture(file);
        Console.WriteLine(file);
    }

    /// <summary>Whether the SDK runs the program, as ./play does. A published one stands alone, without sources and tests.</summary>
    public static bool IsHosted => Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet";

    /// <summary>How to start this program once more, with other words.</summary>
    public static ProcessStartInfo Another(params IEnumerable<string> words) =>
        new(Environment.ProcessPath!, IsHosted ? words.Prepend(Environment.GetCommandLineArgs()[0]) : words);

    /// <summary>Runs this program once more and gives back its exit code.</summary>
    public static int RunAnother(params IEnumerable<string> words)
    {
        using var process = Process.Start(Another(words))!;
        process.WaitForExit();
        return process.ExitCode;
    }
}
