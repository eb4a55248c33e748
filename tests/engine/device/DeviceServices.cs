using System.Net;
using System.Text;

namespace Engine.Tests;

/// <summary>Every question gets one answer, on the game's thread and never inside the call that asked.</summary>
public class DeviceServices
{
    readonly List<string> _heard = [];
    readonly int _thread = Environment.CurrentManagedThreadId;

    public DeviceServices() => World.Reset();

    void Hear(string what) => _heard.Add(Environment.CurrentManagedThreadId == _thread ? what : what + " on another thread");

    async void Listen<T>(Task<T> answer, Func<T, object?> read)
    {
        try { Hear($"{read(await answer.ConfigureAwait(false))}"); }
        catch (HttpRequestException e) { Hear($"failed {(int?)e.StatusCode}"); }
    }

    void Frames(int count)
    {
        for (int i = 0; i < count; i++) World.Step();
    }

    void FramesUntil(int heard)
    {
        for (int i = 0; i < 5000 && _heard.Count < heard; i++)
        {
            World.Step();
            Thread.Sleep(1);
        }
        Frames(3);
        Assert.Equal(heard, _heard.Count);
    }

    [Fact]
    public void Alerts_wait_for_one_another_and_are_answered_once()
    {
        var view = new View();
        Alerts.Show("a", "", n => { Hear($"a{n}"); Alerts.Show("c", "", _ => Hear("c"), "ok"); }, "yes", "no");
        Alerts.View = view;
        Alerts.Show("b", "", n => throw new InvalidOperationException("on purpose"), "ok");
        var first = Alerts.Current!;
        first.Answer(2);
        first.Answer(1); first.Answer(0);
        Assert.Empty(_heard);
        Assert.Null(Alerts.Current);
        Frames(1);
        Assert.Equal(["a1"], _heard);
        Alerts.Current!.Answer(0); Frames(1);
        Alerts.Current!.Answer(0); Frames(2);
        first.Answer(0); Frames(1);
        Assert.Equal(["a1", "c"], _heard);
        Assert.Equal("+a - +b - +c -", string.Join(' ', view.Seen));
        Assert.Null(Alerts.Current);
    }

    [Fact]
    public void Escape_and_Enter_answer_an_alert_and_reach_nobody_else()
    {
        Input.Feed(new(InputKind.KeyDown, Code: (int)Key.Escape));
        Frames(1);
        Alerts.Show("", "", n => Hear($"a{n}"), "go", "stay");
        Alerts.Show("", "", n => Hear($"b{n}"), "stay", "go").Back = 0;
        Alerts.Show("", "", n => Hear($"c{n}"), "go", "stay");
        Let(Key.Escape);
        foreach (var key in new[] { Key.Escape, Key.Escape, Key.Enter, Key.Escape })
        {
            Input.Feed(new(InputKind.KeyDown, Code: (int)key));
            Frames(1);
            if (Input.WentDown(key)) Hear("down");
            // The key repeats itself while it is held.
            Input.Feed(new(InputKind.KeyDown, Code: (int)key));
            Frames(2);
            Let(key);
        }
        Assert.Equal(["a1", "b0", "c0", "down", "up"], _heard);

        void Let(Key key)
        {
            Input.Feed(new(InputKind.KeyUp, Code: (int)key));
            Frames(1);
            if (Input.WentUp(key)) Hear("up");
        }
    }

    [Fact]
    public void The_window_stands_over_everything_and_its_buttons_answer()
    {
        var below = new SceneObject("UI").Add<Canvas>();
        below.Object.Add(new Button()).Click.Add(() => Hear("below"));
        below.Object.Add<HitArea>();
        Alerts.Show("", "", n => Hear($"first {n}"), "ok");
        Alerts.Show("", "", n => Hear($"second {n}"), "yes", "no");
        Frames(30);
        Tap(20); Tap(640); Tap(540); Tap(20);
        Assert.Equal(["first 0", "second 1", "below"], _heard);

        void Tap(float x)
        {
            Input.Feed(new(InputKind.Down, new(x, 250)));
            Frames(3);
            Input.Feed(new(InputKind.Up, new(x, 250)));
            Frames(30);
        }
    }

    sealed class View : IAlertView
    {
        public readonly List<string> Seen = [];
        public void Show(Alert alert) => Seen.Add("+" + alert.Title);
        public void Hide() => Seen.Add("-");
    }

    [Fact]
    public void Our_own_server_answers_in_the_next_frame_in_order()
    {
        Http.Serve("local:", async (path, body) =>
        {
            await Task.Delay(path == "/slow" ? 1500 : 1);
            return path == "/bad" ? new(500, "secret") : new(200, path + body);
        });
        Listen(Http.Post("local:/a", "{1}"), t => t);
        Listen(Http.Post("local:/bad", ""), t => t);
        Listen(Http.Post("local:/slow", "", timeout: 1), t => t);
        Listen(Http.Get("local:/b"), d => d.Text);
        Assert.Empty(_heard);
        Frames(1);
        Assert.Equal(["/a{1}", "failed 500", "failed ", "/b"], _heard);
        Frames(3);
        Assert.Equal(4, _heard.Count);

        // However long its answer is on its way, the server is done in that frame: else all would depend on how quick this machine is.
        string served = "";
        Http.Serve("local:", async (path, _) =>
        {
            await Task.Delay(20);
            served += path;
            return new(200, path);
        });
        Http.Delay = .1;
        Listen(Http.Post("local:/c", ""), t => t);
        Listen(Http.Post("local:/d", ""), t => t);
        Frames(1);
        Assert.Equal("/c/d", served);
        Assert.Equal(4, _heard.Count);
        Frames(8);
        Assert.Equal(["/c", "/d"], _heard[4..]);
    }

    [Fact]
    public void Servers_on_the_net_answer_once_or_fail_in_time()
    {
        HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:1/");      // the player's, which knows no way back to this machine
        using var server = new HttpListener();
        int port = Random.Shared.Next(20000, 60000);
        var at = $"http://127.0.0.1:{port}/";
        server.Prefixes.Add(at);
        server.Start();
        _ = Task.Run(async () =>
        {
            while (server.IsListening)
            {
                var call = await server.GetContextAsync();
                var path = call.Request.Url!.AbsolutePath;
                if (path == "/silent") continue;
                if (path == "/old") call.Response.Redirect(at + "new");
                if (path == "/bad") call.Response.StatusCode = 404;
                var sent = new StreamReader(call.Request.InputStream).ReadToEnd();
                var data = path is "/new" or "/stuck" ? new byte[300_000] : Encoding.UTF8.GetBytes(call.Request.ContentType + sent);
                call.Response.ContentLength64 = data.Length;
                if (path == "/stuck") call.Response.OutputStream.Write(data, 0, 1);
                else call.Response.Close(data, willBlock: true);
            }
        }, TestContext.Current.CancellationToken);
        var progress = new List<float>();

        Listen(Http.Post(at + "echo", "{}"), t => t);
        FramesUntil(1);
        Listen(Http.Post(at + "bad", "{}"), t => t);
        FramesUntil(2);
        Listen(Http.Get(at + "old", progress.Add), d => $"{d.Data.Length} {d.Address[at.Length..]}");
        FramesUntil(3);
        Listen(Http.Post(at + "silent", "{}", timeout: 1), t => t);
        FramesUntil(4);
        Listen(Http.Post("http://127.0.0.1:1/", "{}"), t => t);
        FramesUntil(5);
        Http.Silence = TimeSpan.FromSeconds(1);
        Listen(Http.Get(at + "stuck"), d => d.Text);
        FramesUntil(6);

        Assert.Equal(["application/json{}", "failed 404", "300000 new", "failed ", "failed ", "failed "], _heard);
        Assert.Equal(1, progress[^1]);
        Assert.Equal(progress.Order(), progress);
    }

    [Fact]
    public void Services_that_we_lack_answer_all_the_same()
    {
        Listen(SignIn.Login("me"), a => a.NewlyCreated);
        Listen(SignIn.Link("also me"), a => a);
        Listen(SignIn.Login("also me"), a => a.NewlyCreated);
        Listen(SignIn.Login("you"), a => a.NewlyCreated);
        Listen(SignIn.Link("me"), a => a);
        Assert.Empty(_heard);
        Frames(1);
        Assert.Equal(["True", "True", "False", "True", "False"], _heard);
    }

    [Fact]
    public void Reminders_fall_due_by_the_clock_on_the_wall()
    {
        var now = new DateTime(2030, 1, 1);
        Time.Clock = () => now;
        Notifications.Due += n => Hear(n.Title);
        Notifications.Schedule(1, "old", "", 5);
        Notifications.Schedule(1, "new", "", 60);
        Notifications.Schedule(2, "off", "", 60);
        Notifications.Cancel(2);
        Frames(1);
        now += TimeSpan.FromSeconds(59); Frames(1);
        Assert.Empty(_heard);
        now += TimeSpan.FromHours(9); Frames(3);
        Assert.Equal(["new"], _heard);
        Assert.Single(Notifications.Delivered);
    }
}
