using System.Net.Sockets;
using System.Runtime.InteropServices;
using Backend;
using Engine;
using Microsoft.Data.Sqlite;

namespace Sunmere;

/// <summary>The back end alone, for games that share it. It runs for weeks without anybody looking.</summary>
static class SharedBackend
{
    const string KeyFile = "backend.key";
    const int UsualPort = 5187;

    public static readonly TimeSpan CopyEvery = TimeSpan.FromHours(1);

    /// <summary>Seconds between two looks at the host's settings.</summary>
    const int LookEvery = 10;

    [Word("serve", "[port=N] [home=FOLDER] [--copy] [--developer]", "runs only the back end, for games that share it")]
    static int Serve(Arguments arguments)
    {
        Storage.Root = Path.GetFullPath(arguments["home"] ?? Storage.PlayersFolder + "-host");
        PlayersFolder.Claim($"Another back end serves the islands in {Storage.Root}. End that one first, or name another folder with home=FOLDER.");
        string file = Hosting.DatabaseFile!;
        Admit(new(file), arguments.Has("copy"));
        var keyFile = Storage.PathOf(KeyFile);
        string key = File.Exists(keyFile) ? File.ReadAllText(keyFile).Trim() : "";
        if (key == "")
        {
            // A file that a failing disk has emptied would let in whoever asks.
            File.Delete(keyFile);
            PrivateFile.Create(keyFile, key = Listener.NewKey());
        }
        SteadyClock.Follow(static () => DateTime.UtcNow);
        // They come first to be disposed of last: on Windows that waits until a signal has been answered, and the back end must be closed by then.
        using var stopped = new ManualResetEventSlim();
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Stop);
        using var server = new Server(file, Resources.Root)
        {
            Clock = () => Time.UtcNow,
            Lead = () => Time.Lead,
            Reach = SteadyClock.Reach,
            Report = Log.Error,
            Downloads = new(Storage.PathOf("downloads")),
            SettingsFolder = Storage.PathOf("operator"),
            IsForDevelopers = arguments.Has("developer"),
        };
        try { server.Open(); }
        catch (SqliteException e) { throw new Refusal($"{file} cannot be used: {e.Message}"); }
        using var listener = Listen(server, (int)arguments.Number("port", UsualPort), key);
        Log.Info(Words.Typed($"'backend={listener.Address}?code={listener.Key}'"));
        Log.Info($"joins this back end; a second player on this machine adds home=FOLDER. Its data is in {Storage.Root}. Ctrl+C ends it.");
        int port = new Uri(listener.Address).Port;
        Log.Info($"On another machine the same line works as long as this runs there: ssh -N -L {port}:127.0.0.1:{port} {Environment.UserName}@{Environment.MachineName}");
        using var copies = new Timer(_ => server.KeepCopy(), null, TimeSpan.Zero, CopyEvery);
        // No frames run here that would note the time.
        bool ends = false;
        for (int looks = 1; !ends; looks++)
        {
            ends = stopped.Wait(TimeSpan.FromSeconds(LookEvery));
            if (ends || looks % (SteadyClock.NoteEvery / LookEvery) == 0)
            {
                SteadyClock.Note();
                Preferences.Flush();
            }
            server.ReadSettings();
        }
        return 0;

        void Stop(PosixSignalContext signal)
        {
            signal.Cancel = true;
            stopped.Set();
            // Windows ends the program as soon as this returns, unless Ctrl+C was pressed.
            if (OperatingSystem.IsWindows() && signal.Signal != PosixSignal.SIGINT) Thread.Sleep(Words.LongestFarewell);
        }
    }

    /// <summary>Nobody is let in upon a file that would lose what he does. What to do about it is for the operator to decide.</summary>
    static void Admit(DatabaseFile database, bool usesCopy)
    {
        var (health, cause) = database.Examine();
        if (health == Health.Newer)
            throw new Refusal($"{database.Path} was written by a newer version of the game. Update this one; the islands have not been touched.");
        if (health == Health.Sound)
        {
            if (new FileInfo(database.Path).IsReadOnly)
                throw new Refusal($"{database.Path} may not be written to. Give its owner the right to write it, and start again.");
            return;
        }
        bool hasCopy = database.Copy.Examine().Health == Health.Sound;
        if (health == Health.Missing && !hasCopy) return;       // the first start
        string trouble = health == Health.Missing ? $"{database.Path} is missing or empty" : $"{database.Path} is damaged ({cause.TrimEnd('.')})";
        if (!hasCopy) throw new Refusal($"{trouble}, and there is no good copy. Put a backup of your own in its place, or move it away to begin anew.");
        var made = File.GetLastWriteTime(database.Copy.Path);
        if (!usesCopy)
            throw new Refusal($"{trouble}. The same command with --copy at its end goes on with the copy of {made:yyyy-MM-dd HH:mm} and keeps the file beside it.");
        database.SetAside();
        database.RestoreCopy();
        Log.Info($"{trouble}. The islands are now those of the copy of {made:yyyy-MM-dd HH:mm}.");
    }

    static Listener Listen(Server server, int port, string key)
    {
        try { return new(server, port, key); }
        catch (Exception e) when (e is SocketException or ArgumentOutOfRangeException)
        {
            throw new Refusal($"Port {port} cannot be used: try port=0 for a free one.");
        }
    }
}
