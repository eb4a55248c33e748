using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using AzureClient;
using Engine;
using LogEventSystem;

namespace Game.Tests;

/// <summary>The client against a back end that is well, slow, silent, gone, or talks rubbish.</summary>
public sealed class Requests : IDisposable
{
    const string InProcess = "http://localhost/fn/";

    readonly List<AZObject> _sent = [];
    readonly List<string> _ends = [];
    readonly SceneObject _client;
    Func<AZObject, HttpAnswer> _answer = request => Good(request);

    public Requests()
    {
        World.Reset();
        AzureSettings.ApiDomain = InProcess;
        Http.Serve(InProcess, (_, body) =>
        {
            _sent.Add(AZObject.FromJson(body)!);
            return Task.FromResult(_answer(_sent[^1]));
        });
        _client = new SceneObject("client");
        _client.Add<AzureVexa>();
        World.Step();
    }

    public void Dispose()
    {
        int errors = Log.Errors;
        World.Reset();
        AzureSettings.SetInstance(null);
        (AzureUtil.LogMessageHandler, TOWN.SceneTown.done) = (null, false);
        Assert.Equal(0, errors);
    }

    static HttpAnswer Good(AZObject request, string members = "\"scriptData\":{}") =>
        new(200, $$"""{"@class":".LogEventResponse","requestId":"{{request.GetString("requestId")}}",{{members}}}""");

    void Ask(string key, int timeout = 0) =>
        new LogEventRequest().SetEventKey(key)
            .Send(_ => _ends.Add($"{key} done"), reply => _ends.Add($"{key} {reply.Errors!.GetString("error")}"), timeout);

    static void Seconds(double seconds)
    {
        for (int i = 0; i < seconds * 60; i++) World.Step();
    }

    [Fact]
    public void Requests_leave_one_after_the_other_with_the_newest_token_which_no_trace_shows()
    {
        var trace = new List<string>();
        AzureUtil.LogMessageHandler = trace.Add;
        _answer = request => Good(request, _sent.Count == 1 ? "\"__accessToken\":\"s3cret\"" : "\"error\":{\"error\":\"denied\"}");
        Ask("A");
        Ask("B");
        Seconds(.2);
        Assert.Equal(["A done", "B denied"], _ends);
        Assert.Equal([null, "s3cret"], _sent.Select(request => request.GetString("__accessToken")));
        Assert.Equal(4, trace.Count);
        Assert.DoesNotContain(trace, line => line.Contains("s3cret"));
    }

    [Fact]
    public void Without_the_platforms_frames_a_timer_sends()
    {
        _client.Get<DefaultPlatform>()!.Enabled = false;
        Ask("A");
        Seconds(1);
        Assert.Empty(_sent);
        Time.Scale = 0;
        AZ.Instance.InitAllTimers();
        Seconds(.2);
        Assert.Single(_sent);
        AZ.ShutDown();
    }

    [Theory]
    [InlineData(200, "")]
    [InlineData(200, "<html>Sign in to this network</html>")]
    [InlineData(200, "[1,2]")]
    [InlineData(200, """{"@class":".LogEventResponse","requestId":"ID","scriptData":{"a":""")]
    [InlineData(200, """{"@class":".LogEventResponse","requestId":"other"}""")]
    [InlineData(200, """{"@class":7,"requestId":"ID","__accessTokenCheckResult":"no","__timeSync":1e99,"authToken":[]}""")]
    [InlineData(500, """{"@class":".LogEventResponse","requestId":"ID"}""")]
    public void Rubbish_ends_in_one_time_out_and_the_next_request_is_served(int status, string text)
    {
        _answer = request => _sent.Count == 1 ? new(status, text.Replace("\"ID\"", $"\"{request.GetString("requestId")}\"")) : Good(request);
        Ask("A");
        Seconds(29.5);
        Assert.Empty(_ends);
        Seconds(1);
        Ask("B");
        Seconds(90);
        Assert.Equal(["A timeout", "B done"], _ends);
        Assert.Equal(2, _sent.Count);
    }

    [Fact]
    public void Whatever_mix_of_answers_comes_every_request_ends_once_and_leaves_at_most_once()
    {
        var chance = new Random(1);
        _answer = request => chance.Next(8) switch { 0 => new(503, ""), 1 => Good(_sent[0]), _ => Good(request) };
        var keys = Enumerable.Range(0, 300).Select(i => $"R{i}").ToList();
        foreach (var key in keys)
        {
            Ask(key, chance.Next(3) * 10_000);
            Seconds(chance.Next(8));
        }
        Seconds(31);
        Assert.Equal(keys.Order(), _ends.Select(end => end.Split(' ')[0]).Order());
        Assert.Distinct(_sent.Select(request => request.GetString("eventKey")));
        Assert.InRange(_ends.Count(end => end.EndsWith("done")), 100, 280);
    }

    [Fact]
    public void A_slow_reply_counts_until_the_time_out_and_not_after_it()
    {
        using var release = new SemaphoreSlim(0);
        using BlockingCollection<string> requests = [], replies = [];
        AzureUtil.LogMessageHandler = line => (line.Contains("SEND") ? requests : line.Contains("RECV") ? replies : null)?.Add(line);
        using var network = new Network(_ =>
        {
            release.Wait();
            return System.Text.Encoding.UTF8.GetBytes(Good(AZObject.FromJson(requests.Take().Split("): ")[1])!).Text);
        });
        AzureSettings.ApiDomain = network.Address;
        foreach (var (key, seconds) in ((string, int)[])[("A", 25), ("B", 35)])
        {
            Ask(key);
            Seconds(seconds);
            release.Release();
            // Frames of no length: the socket needs real time, in which the game's must not run out.
            for (int left = 10_000; left > 0 && !replies.TryTake(out _, 1); left--) World.Step(0);
        }
        Seconds(1);
        Assert.Equal(["A done", "B timeout"], _ends);
        Assert.Equal(["/A", "/B"], network.Asked);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_socket_that_is_silent_or_gone_gives_time_outs_each_at_its_own_limit(bool listening)
    {
        using var socket = new TcpListener(IPAddress.Loopback, 0);
        socket.Start();
        AzureSettings.ApiDomain = $"http://{socket.LocalEndpoint}/";
        if (!listening) socket.Stop();
        Ask("A");
        Ask("B", timeout: 1000);
        Seconds(1.2);
        Assert.Equal(["B timeout"], _ends);
        Seconds(60);
        Assert.Equal(["B timeout", "A timeout"], _ends);
    }

    [Fact]
    public void A_back_end_that_is_away_is_given_up_soon_and_found_by_the_first_request_after_its_return()
    {
        _answer = _ => new(503, "");
        Ask("A");
        Ask("B", timeout: 10_000);
        Seconds(1);
        _answer = request => Good(request);
        Ask("C");
        Seconds(.1);
        Assert.Equal(["C done"], _ends);
        Seconds(2.5);
        Assert.Equal(["C done", "A timeout", "B timeout"], _ends);
    }

    [Fact]
    public void A_durable_request_is_repeated_under_its_id_until_it_is_answered()
    {
        _answer = request => _sent.Count < 3 ? new(503, "") : Good(request);
        new LogEventRequest().SetEventKey("A").SetDurable(true).Send(reply => _ends.Add($"{reply.HasErrors}"));
        Seconds(200);
        Assert.Equal(["False"], _ends);
        Assert.Equal((3, 1, 0), (_sent.Count, _sent.DistinctBy(request => request.GetString("requestId")).Count(), AZ.DurableQueueCount));
    }

    [Fact]
    public void A_forced_logout_forgets_the_account_and_tells_the_player()
    {
        Preferences.Set("azure.playerId", "mia");
        AZ.Platform!.AuthToken = "old";
        PlatformBase.BackUpLogin();
        _answer = request => Good(request, "\"authToken\":\"new\",\"__accessTokenCheckResult\":-1");
        Ask("A");
        Seconds(.1);
        Assert.Equal((false, "old", Texts.Get("717")), (Preferences.Has("azure.playerId"), AZ.Platform.AuthToken, Alerts.Current?.Text));
    }

    [Fact]
    public void Polls_begin_with_the_town_slow_down_while_they_fail_and_lose_nothing()
    {
        var heard = new List<long?>();
        Action<ScriptMessage> listener = message => heard.Add(message.When);
        ScriptMessage.Listener += listener;
        _client.Add<AzureMessageSync>();
        SyncTimeControl.Instance.SetTime(1000);
        StackLogEvent.stack.Enqueue(new AZRequestData().AddString("id", "kept"));
        _answer = request => Good(request, "\"error\":{}");
        Seconds(59);
        Assert.Empty(_sent);
        TOWN.SceneTown.done = true;
        GameEvent.onLoadComplete.OnNext(0);
        Seconds(60);
        Assert.InRange(_sent.Count, 3, 6);

        _sent.Clear();
        _answer = request => Good(request, _sent.Count > 1 ? "\"scriptData\":{}"
            : """ "scriptData":{"messageList":[{"when":5000},{"when":9000},{"when":7000}]}""");
        for (int i = 0; i < 2; i++) GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC);
        Seconds(1);
        ScriptMessage.Listener -= listener;
        Assert.Equal([5000, 9000, 7000], heard);
        Assert.Equal([(1000, 1), (9000, 0)], _sent.Select(poll => (poll.GetInt("lastSyncTime")!.Value, poll.GetObjectList("__logStack")!.Count)));
    }
}
