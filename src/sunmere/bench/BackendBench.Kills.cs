using System.Diagnostics;

namespace Sunmere;

static partial class BackendBench
{
    const int Hosts = 4, PlayersOnAHost = 3;

    /// <summary>Kills ./play serve in the middle of busy sessions, starts it again, and looks for all that it had acknowledged.</summary>
    static void Kills(string folder, int kills)
    {
        int killed = 0, lost = 0, acknowledged = 0;
        Together(Hosts, host =>
        {
            var players = Enumerable.Range(0, PlayersOnAHost).Select(i => new BusyPlayer($"player {i}")).ToList();
            for (int left = kills / Hosts; left >= 0; left--)
            {
                using var served = new ServingHost(Path.Combine(folder, $"host{host}"));
                Interlocked.Add(ref lost, players.Count(player => !player.FindsEverything(served.Post)));
                if (left == 0) continue;
                Together(players.Count + 1, i =>
                {
                    if (i < players.Count) players[i].PlayUntilTheHostIsGone();
                    else KillSoon(served.Process);
                });
                Interlocked.Increment(ref killed);
            }
            Interlocked.Add(ref acknowledged, players.Sum(player => player.Saved));
        });
        Bench.Report("backend.kills", killed, "times");
        Bench.Report("backend.kills.acknowledged", acknowledged, "saves", atLeast: killed);
        Bench.Report("backend.kills.lost", lost, "records", atMost: 0);
    }

    static void KillSoon(Process process)
    {
        Thread.Sleep(Random.Shared.Next(20, 300));
        process.Kill();
    }

    /// <summary>Each save adds one building and counts it in another part, so that both a lost save and half of one show.</summary>
    sealed class BusyPlayer(string name)
    {
        const string Layout = "USER_Town", Counter = "USER_Record";

        WirePlayer? _wire;
        int _mailed;

        public int Saved { get; private set; }

        // The session goes on with the token that it had before the kill.
        public bool FindsEverything(Func<string, string, string> post)
        {
            _wire ??= new WirePlayer(name, post).SignIn();
            _wire.Post = post;
            int counted = (int?)_wire.Part(Counter)["built"] ?? 0,
                built = _wire.Part(Layout)["built"]?.AsObject().Count ?? 0, mails = _wire.Mailbox().Count;
            bool whole = counted == built && built - Saved is 0 or 1 && mails - _mailed is 0 or 1;
            (Saved, _mailed) = (built, mails);
            return whole;
        }

        public void PlayUntilTheHostIsGone()
        {
            try
            {
                for (; ; )
                {
                    var building = new { Operator = "update", Property = "built", Index = Saved, Value = 1 };
                    _wire!.Save(new { Type = 4, Key = Layout, Data = building }, WirePlayer.Whole(Counter, new { built = Saved + 1 }));
                    if (++Saved % 20 != 0) continue;
                    _wire.SendMail(Saved);
                    _mailed++;
                }
            }
            catch (HttpRequestException e) when (e.StatusCode == null) { }
        }
    }
}
