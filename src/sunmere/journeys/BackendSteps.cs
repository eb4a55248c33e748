using System.Text.Json.Nodes;
using Backend;
using Engine;

namespace Sunmere;

/// <summary>A journey's back end: the real one, on the journey's clock and without a socket.</summary>
static class BackendSteps
{
    const string Address = "http://localhost/fn/";

    static Server _server = null!;
    static bool _off;
    static readonly Dictionary<string, string> Amendments = [];

    public static Server Server => _server;

    public static void Connect(int seed)
    {
        _server = new(Hosting.DatabaseFile, Resources.Root)
        {
            Clock = () => Time.UtcNow,
            Chance = new Random(seed).NextBytes,
            Report = Hosting.Report,
        };
        Http.Serve(Address, (rest, body) => Task.FromResult<HttpAnswer>(_off ? new(503, "") : new(200, Answer(rest.Split('?')[0], body))));
        Hosting.Use(Address, "");
    }

    static string Answer(string key, string body)
    {
        string answer = _server.Answer(key, body);
        if (!Amendments.TryGetValue(key, out var json)) return answer;
        var reply = JsonNode.Parse(answer)!;
        foreach (var (part, members) in JsonNode.Parse(json)!.AsObject())
            foreach (var (name, value) in members!.AsObject()) (reply[part] ??= new JsonObject())[name] = value?.DeepClone();
        return reply.ToJsonString();
    }

    /// <summary>What another back end might say: members for the "scriptData" or the "error" of every reply to this request.</summary>
    [Step("backend answers _ with _")]
    static void Amend(string key, string json) => Amendments[key] = json;

    [Step("backend orders _")]
    static void Order(string code) => new AzureClient.ScriptMessage(new AzureClient.AZRequestData().AddString("extCode", code)).NotifyListeners();

    [Step("start player _")]
    static void StartPlayer(string record)
    {
        if (Resources.File("players/" + record, ".json") == null) throw new Refusal($"There is no record '{record}' in content/players.");
        _server.StartingRecord = record;
        // With an account on the machine, the title asks for no tap.
        if (!Preferences.Has(NetEventLoginPlayfab.Account)) Preferences.Set(NetEventLoginPlayfab.Account, "journey");
        Session.StartGame();
    }

    [Step("backend off")]
    static void Off() => _off = true;

    [Step("backend on")]
    static void On() => _off = false;

    [Step("sign in elsewhere")]
    static void SignInElsewhere() =>
        _server.Answer("AUTHENTIC_CHECK", $$"""{"eventKey":"AUTHENTIC_CHECK","requestId":"0","deviceUniqueIdentifier":"{{Device.Id}}"}""");

    /// <summary>The game is made to ask for its messages now, not within the half minute.</summary>
    [Step("mail _ of _"), Step("mail _ of _ _")]
    static void Mail(int count, int item, string text = "A parcel;With best wishes from the post office.")
    {
        if (_server.MailEverybody(item, count, text) == 0) throw new Refusal("nobody has signed in yet");
        GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC);
        Journey.Seconds(.2);
    }
}
