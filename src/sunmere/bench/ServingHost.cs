using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Sunmere;

/// <summary>./play serve in a process of its own, which ends with this object.</summary>
sealed class ServingHost : IDisposable
{
    readonly HttpClient _client = new();

    public ServingHost(string home)
    {
        var start = Session.Another("serve", "port=0", $"home={home}");
        start.RedirectStandardOutput = true;
        Process = Process.Start(start)!;
        var said = Regex.Match(Process.StandardOutput.ReadLine() ?? "", @"backend=(.*)\?code=(\w+)").Groups;
        Post = WirePlayer.Over(_client, said[1].Value, said[2].Value);
    }

    public Process Process { get; }
    public Func<string, string, string> Post { get; }

    public double PeakMegabytes
    {
        get
        {
            Process.Refresh();
            return Process.PeakWorkingSet64 / (double)(1 << 20);
        }
    }

    public void Dispose()
    {
        Process.Kill();
        Process.WaitForExit();
        Process.Dispose();
        _client.Dispose();
    }
}
