using System.Diagnostics;
using Backend;
using Engine;

namespace Sunmere;

/// <summary>What the back end promises: nothing acknowledged is lost, nothing hostile gets through, and it is quick.</summary>
static partial class BackendBench
{
    const int Players = 50;

    /// <summary>share=0.1 runs a tenth; with --untimed, speed is left out.</summary>
    [Bench("backend")]
    static void Run(Arguments arguments)
    {
        float share = arguments.Number("share", 1);
        var folder = Directory.CreateTempSubdirectory("sunmere-");
        try
        {
            if (!arguments.Has("untimed"))
            {
                Replies(Path.Combine(folder.FullName, "replies.db"), TimeSpan.FromSeconds(10 * share));
                string crowd = Path.Combine(folder.FullName, "rankings.db");
                Rankings(crowd, players: 10_000);
                Stalls(crowd);
                Memory(Path.Combine(folder.FullName, "memory"));
                Saves(folder.FullName, (int)(3000 * share));
            }
            Attacks(Path.Combine(folder.FullName, "attacks.db"), (int)Math.Round(100_000 * share));
            Kills(folder.FullName, (int)Math.Round(200 * share));
        }
        finally { folder.Delete(recursive: true); }
    }

    /// <summary>What a harvest changes.</summary>
    static object Harvest(int n) =>
        WirePlayer.Whole("USER_Barn", new { data = Enumerable.Range(0, 12).Select(i => new { id = 33001 + i, count = n + i }) });

    // Each player saves twice a second, which is as often as the game does, and polls in between.
    static void Replies(string database, TimeSpan time)
    {
        using var server = new Server(database, Resources.Root);
        using var client = new HttpClient();
        long began = Stopwatch.GetTimestamp();
        using var listener = new Listener(server);
        var post = WirePlayer.Over(client, listener.Address, listener.Key);
        new WirePlayer("first", post).SignIn();
        Bench.Report("backend.start", Stopwatch.GetElapsedTime(began).TotalMilliseconds, "ms");
        var times = new List<double>();
        var players = Enumerable.Range(0, Players).Select(i => new WirePlayer($"player {i}", post).SignIn()).ToList();
        players[0].Save(Harvest(0));
        players[0].Ask("MESSAGE_SYNC", new { lastSyncTime = 0 });
        began = Stopwatch.GetTimestamp();
        Together(Players, i =>
        {
            for (int n = 0; Stopwatch.GetElapsedTime(began) < time; n++)
            {
                Thread.Sleep(Random.Shared.Next(500));
                long asked = Stopwatch.GetTimestamp();
                if (n % 2 == 0) players[i].Save(Harvest(n));
                else players[i].Ask("MESSAGE_SYNC", new { lastSyncTime = n, count = 10 });
                double took = Stopwatch.GetElapsedTime(asked).TotalMilliseconds;
                lock (times) times.Add(took);
            }
        });
        times.Sort();
        Bench.Report("backend.reply.median", times[times.Count / 2], "ms", atMost: 5);
        Bench.Report("backend.reply.slow", times[times.Count * 95 / 100], "ms");
    }

    // Turn and turn about, so that a busy disk slows both alike.
    static void Saves(string folder, int count)
    {
        using var server = new Server(Path.Combine(folder, "saves.db"), Resources.Root);
        using var bare = Backend.Store.Open(Path.Combine(folder, "bare.db"));
        bare.Run("CREATE TABLE bare (data TEXT)");
        var player = new WirePlayer("saver", server.Answer).SignIn();
        var (saving, inserting) = (new Stopwatch(), new Stopwatch());
        for (int n = -count / 3; n < count; n++)
        {
            if (n == 0) (saving, inserting) = (new(), new());
            var body = player.Body("USER_SET", WirePlayer.Batch(Harvest(n)));
            saving.Start();
            var reply = server.Answer("USER_SET", body);
            saving.Stop();
            inserting.Start();
            bare.Run("INSERT INTO bare VALUES (?1)", body);
            inserting.Stop();
            if (!reply.Contains("\"code\":0")) throw new Refusal($"A save was refused: {reply}");
        }
        Bench.Report("backend.saves", count / saving.Elapsed.TotalSeconds, "/s");
        Bench.Report("backend.bare-inserts", count / inserting.Elapsed.TotalSeconds, "/s");
        Bench.Report("backend.saves-per-insert", inserting.Elapsed / saving.Elapsed, "x", atLeast: .5);
    }

    static void Together(int threads, Action<int> work) =>
        Task.WaitAll(Enumerable.Range(0, threads).Select(i => Task.Factory.StartNew(() => work(i), TaskCreationOptions.LongRunning)));
}
