using System.Text.Json.Nodes;
using Backend;
using Engine;

namespace Sunmere;

/// <summary>A journey's back end: the real one, on the journey's clock and without a socket.</summary>
static class BackendSteps
{
    const string Address = "http://localhost/fn/";

    static Server _server = null!;
    /// <summary>The status with which every request is turned away; 0 lets them in.</summary>
    static int _refusal;
    static bool _losesReplies;
    static readonly Dictionary<string, string> Amendments = [];
    static readonly HashSet<string> Refusals = [], LostReplies = [];

    /// <summary>Hears the key of each request that has been carried out, before the game has the reply.</summary>
    public static event Action<string>? Answered;

    public static Server Server => _server;

    public static void Connect(int seed)
    {
        _server = new(Hosting.DatabaseFile, Resources.Root)
        {
            Clock = () => Time.UtcNow,
            Lead = () => Time.Lead,
            Reach = SteadyClock.Reach,
            Chance = new Random(seed).NextBytes,
            Report = Hosting.Report,
            HasOneOwner = true,
            IsForDevelopers = true,
            Downloads = DownloadSteps.Offered,
            SettingsFolder = DownloadSteps.SettingsFolder,
        };
        Hosting.Own(_server);
        Http.Serve(Address,
            (rest, body) => Task.FromResult(Reply(rest.Split('?')[0], body)),
            (rest, form, type) => _refusal != 0 ? (_refusal, []) : DownloadSteps.Transfer(rest.Split('?')[0], form, type));
        Hosting.Use(Address, "");
        // Nothing opens by itself, unless the journey is about that.
        foreach (string greeting in TOWN.SceneTownEventPopup.Greetings) Preferences.Set(greeting, TOWN.SceneTownEventPopup.Always);
    }

    static HttpAnswer Reply(string key, string body)
    {
        if (_refusal != 0) return new(_refusal, "");
        string answer = Answer(key, body);
        return _losesReplies || LostReplies.Remove(key) ? new(503, "") : new(200, answer);
    }

    static string Answer(string key, string body)
    {
        // No handler has that key.
        if (Refusals.Remove(key)) return _server.Answer("REFUSED", body);
        string answer = _server.Answer(key, body);
        Answered?.Invoke(key);
        if (!Amendments.TryGetValue(key, out var json)) return answer;
        var reply = JsonNode.Parse(answer)!;
        foreach (var (part, members) in JsonNode.Parse(json)!.AsObject())
            foreach (var (name, value) in members!.AsObject()) (reply[part] ??= new JsonObject())[name] = value?.DeepClone();
        return reply.ToJsonString();
    }

    /// <summary>What another back end might say: members for the "scriptData" or the "error" of every reply to this request.</summary>
    [Step("backend answers _ with _")]
    static void Amend(string key, string json) => Amendments[key] = json;

    /// <summary>That one request changes nothing.</summary>
    [Step("backend refuses the next _")]
    static void Refuse(string key) => Refusals.Add(key);

    [Step("backend orders _")]
    static void Order(string code) => new AzureClient.ScriptMessage(new AzureClient.AZRequestData().AddString("extCode", code)).NotifyListeners();

    [Step("start player _")]
    static void StartPlayer(string record)
    {
        if (Resources.File("players/" + record, ".json") == null) throw new Refusal($"There is no record '{record}' in content/players.");
        _server.StartingRecord = record;
        // With an account on the machine, the title asks for no tap.
        if (!Preferences.Has(NetEventLoginPlayfab.Account)) Preferences.Set(NetEventLoginPlayfab.Account, "journey");
        // Such a player has been told of the welcome week, which would otherwise follow the first parcel's popup.
        PlayerPrefsEx.SetUInt(TOWN.UIPopupLandOpen.PackageShown, 1);
        Session.StartGame();
    }

    /// <summary>From the next opening of the town on.</summary>
    [Step("let events greet the player")]
    static void Greet()
    {
        foreach (string greeting in TOWN.SceneTownEventPopup.Greetings) Preferences.Delete(greeting);
    }

    [Step("backend off")]
    static void Off() => _refusal = 503;

    [Step("backend has another key")]
    static void ChangeKey() => _refusal = 403;

    [Step("backend takes _")]
    static void Delay(TimeSpan time) => Http.Delay = time.TotalSeconds;

    /// <summary>It carries out what it is asked, but the game never hears of that.</summary>
    [Step("backend loses its replies")]
    static void LoseReplies() => _losesReplies = true;

    /// <summary>The same for one request alone.</summary>
    [Step("backend loses the next reply to _")]
    static void LoseReply(string key) => LostReplies.Add(key);

    [Step("backend on")]
    static void On() => (_refusal, _losesReplies, Http.Delay) = (0, false, 0);

    [Step("expect _ mails waiting")]
    static void MailsWaiting(int count)
    {
        var mails = GameSparksContents.Instance.mails.list;
        Journey.Until(() => mails.Count(mail => mail.IsWaiting) == count, () => $"{mails.Count(mail => mail.IsWaiting)} are");
    }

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

    [Step("send _ of _ by the older mail")]
    static void OlderMail(int count, int item)
    {
        GameSparksContents.Instance.mission.Send_RewardMail(item, count);
        Journey.Seconds(.2);
    }

    [Step("load the record part by part")]
    static void LoadByParts()
    {
        var at = new SceneObject("load");
        var (load, label) = (at.Add<GameSparksLoad>(), at.Add<Label>());
        load.StartRoutine(load.Load(label));
        Journey.Until(() => load.IsLoadComplete, "it did not load");
        at.Destroy();
    }
}
