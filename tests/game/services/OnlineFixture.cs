using AzureClient;
using Engine;
using USER;

namespace Game.Tests;

/// <summary>The real services, signed in to the real back end, with a line between them that a test can spoil.</summary>
public abstract class OnlineFixture : PlayerFixture
{
    const string Address = "http://localhost/fn/";

    protected static readonly HttpAnswer Lost = new(503, "");

    protected readonly Backend.Server Server;
    /// <summary>Is given the event key and the body of each request.</summary>
    protected Func<string, string, HttpAnswer> Line;

    readonly List<string> _faults = [];

    protected OnlineFixture()
    {
        var began = new DateTime(2027, 3, 10, 10, 0, 0, DateTimeKind.Utc);
        Time.Clock = () => began.AddSeconds(Time.RealNow);
        Server = new(null, Resources.Root) { Clock = () => Time.UtcNow, Report = _faults.Add, StartingRecord = "level1" };
        Line = Deliver;
        AzureSettings.ApiDomain = Address;
        Http.Serve(Address, (rest, body) => Task.FromResult(Line(rest.Split('?')[0], body)));
        new SceneObject("client").Add<AzureVexa>();
        new SceneObject("archive").Add<Archive>();
        new SceneObject("clock").Add<GameSparksClockSync>();
        new SceneObject("services").Add<GameSparksContents>();
        Ask(new LogEventRequest().SetEventKey("AUTHENTIC_CHECK").SetEventAttribute("deviceUniqueIdentifier", PlatformBase.InstallationId));
        Services.auth.token = Ask(new LogEventRequest().SetEventKey("ACCOUNT_DETAIL").SetEventAttribute("createNewPlayer", 1)).GetString("playerID")!;
        foreach (var service in (GameSparksItem[])[Services.users[0], Services.mails])
        {
            service.Init();
            service.Load();
            Until(() => service.IsLoadComplete);
        }
        Me.info.Rank = 2;
        // Loading has brought older forms up to date.
        foreach (var part in Me.GetList()) part.isChanged = true;
        Archive.Instance.Run = true;
        Until(() => !Me.HasChanged() && Save.queue.Count == 0);
    }

    public override void Dispose()
    {
        int errors = Log.Errors;
        base.Dispose();
        Server.Dispose();
        AzureSettings.SetInstance(null);
        Assert.Equal(0, errors);
        Assert.Empty(_faults);
    }

    protected static GameSparksContents Services => GameSparksContents.Instance;
    protected static GameSparksSave Save => Services.save;

    protected HttpAnswer Deliver(string key, string body) => new(200, Server.Answer(key, body));

    /// <summary>A mail with so much cash is in the box when this returns.</summary>
    protected static void Post(int cash)
    {
        var reward = new AZRequestData().AddNumber("itemID", (int)KZMType.BlueStone).AddNumber("value", cash);
        Ask(GameSparksHelpers.Request("REWARD_ADD_TO_QUEUE_02").SetEventAttribute("rewards", new List<AZData> { reward }));
        Services.mails.Load_Mail(null);
        Until(Services.mails.IsWait);
    }

    protected static void Until(Func<bool> holds)
    {
        for (int left = 60 * 300; !holds(); left--)
        {
            Assert.True(left > 0, "It did not happen within five minutes.");
            Frames(1);
        }
    }

    protected static void Frames(int count, double seconds = Time.Step)
    {
        for (int i = 0; i < count; i++) World.Step(seconds);
    }

    protected static AZData Ask(LogEventRequest request)
    {
        LogEventResponse? reply = null;
        request.Send(answer => reply = answer);
        Until(() => reply != null);
        return reply!.ScriptData!;
    }
}
