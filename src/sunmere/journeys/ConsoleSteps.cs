using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine;

namespace Sunmere;

/// <summary>The lines of a journey in which a developer talks to the console through a real socket.</summary>
static class ConsoleSteps
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    static TcpClient _client = null!;

    /// <summary>Journeys run side by side, so none may take the usual port.</summary>
    [Step("give the console a free port")]
    static void ChoosePort() => Preferences.Set(CommandLine.PortSetting, FreePort.Find());

    [Step("turn the console on")]
    static void TurnOn() => PlayerPrefsEx.SetBool(CommandLine.Setting, true);

    [Step("log _")]
    static void WriteLog(string text) => Log.Info(text);

    [Step("expect no console")]
    static void ExpectNobody()
    {
        if (Connect()) throw new Refusal("somebody listens");
    }

    [Step("connect to the console")]
    static void Open()
    {
        if (!Connect()) throw new Refusal("nobody listens");
        Hear("<< Connect Success! >>");
    }

    [Step("console _ answers _")]
    static void Ask(string command, string answer)
    {
        _client.GetStream().Write(Encoding.UTF8.GetBytes(command + "\r\n"));
        Hear(answer);
    }

    [Step("expect time scale _")]
    static void ExpectScale(int scale) => Journey.Until(() => Time.Scale == scale, () => $"it is {Time.Scale}");

    static bool Connect()
    {
        _client = new();
        try { _client.Connect(IPAddress.Loopback, CommandLine.Port); }
        catch (SocketException e) when (e.SocketErrorCode == SocketError.ConnectionRefused) { return false; }
        return true;
    }

    // A socket takes real time, which the journey's clock knows nothing of.
    static void Hear(string beginning)
    {
        string heard = "";
        var waited = System.Diagnostics.Stopwatch.StartNew();
        while (!heard.EndsWith("\n> ") && waited.Elapsed < Patience)
        {
            Journey.Frames(1);
            if (!_client.Client.Poll(TimeSpan.FromMilliseconds(20), SelectMode.SelectRead)) continue;
            var bytes = new byte[_client.Available];
            _client.GetStream().ReadExactly(bytes);
            heard += Encoding.UTF8.GetString(bytes);
        }
        if (!heard.StartsWith(beginning)) throw new Refusal($"the console said: {heard}");
    }
}
