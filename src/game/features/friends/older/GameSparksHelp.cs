using System.Collections;
using AzureClient;
using Engine;
using R3;
using TOWN;
using USER;
using static SocialService;

/// <summary>
/// The help requests of the older airport. The owner asks, a visitor fills the box, and the owner's confirmation sends
/// the helper hearts. A request is known by the second in which it was made.
/// </summary>
public class GameSparksHelp : Component
{
    public enum STATE { WAIT, RUNNING, SUCCESS }

    const string Airport = "airport";
    /// <summary>The helper of a box that has filled itself.</summary>
    const string Automatic = "1";
    const long RichFriendRequest = 1;

    /// <summary>The requests of the town that was loaded last.</summary>
    [Runtime] public HELP current = new();
    [Runtime] public STATE state;

    readonly Subject<string> onMessage = new();

    /// <summary>The type of a request that somebody has just filled.</summary>
    public Observable<string> OnMessage => onMessage;

    static long AutoHelpSeconds => TownGlobalSetting.Instance.airport.auto_help_minute * TimeSpan.SecondsPerMinute;

    public class HELP
    {
        public string id = "";
        public Dictionary<long, AZData> data = [];

        public void Put(AZData request) => data[request.GetLongOrDefault("_time")] = request;

        public void Refill(AZData? table)
        {
            data.Clear();
            table?.GetGSDataList("_request")?.ForEach(Put);
        }
    }

    public class BASE
    {
        public string type = "";

        public virtual AZRequestData? Serialize() => null;
        public virtual void Deserialize(AZData data) { }
    }

    public class AIRPORT : BASE
    {
        public int line, box;
        public string helper = "", helper_name = "";
        /// <summary>Epoch seconds.</summary>
        public long time;

        public AIRPORT() => type = Airport;

        public bool IsEmpty() => helper == "";

        public override AZRequestData Serialize() => new AZRequestData()
            .AddString("_type", type).AddNumber("_line", line).AddNumber("_box", box)
            .AddString("_helper", helper).AddString("_helper_name", helper_name).AddNumber("_time", time);

        public override void Deserialize(AZData data)
        {
            type = data.GetString("_type") ?? "";
            line = data.GetIntOrDefault("_line");
            box = data.GetIntOrDefault("_box");
            helper = data.GetString("_helper") ?? "";
            helper_name = data.GetString("_helper_name") ?? "";
            time = data.GetLongOrDefault("_time");
            if (!IsEmpty() || TimeControl.GetUtcNow() - time < AutoHelpSeconds) return;
            helper = Automatic;
            helper_name = (TownRichFriend.Find(Automatic) ?? TownRichFriend.First)?.name ?? "";
        }
    }

    protected override void Awake() => ScriptMessage.Listener += GetMessages;
    protected override void OnDestroy() => ScriptMessage.Listener -= GetMessages;

    public static AIRPORT? GetAirport(long time)
    {
        var request = GameSparksContents.Instance.help.current.data.GetValueOrDefault(time);
        if (request?.GetString("_type") != Airport) return null;
        var airport = new AIRPORT();
        airport.Deserialize(request.GetObject("_data") ?? new());
        return airport;
    }

    public void Play_LoadHelp() => StartRoutine(LoadShownTown());

    IEnumerator LoadShownTown()
    {
        while (!NetworkHelper.Available()) yield return null;
        string owner = User.current.info.player_id;
        var friend = GameSparksContents.Instance.friends.me.Find(owner);
        if (SceneTown.owner || friend is { isOnline: true }) LOAD_Help(owner);
        else if (friend != null) LoadRichFriend(owner);
    }

    void LoadRichFriend(string id)
    {
        current = new() { id = id };
        var items = User.me.rich_friend.airport.items;
        int box = items.FindIndex(item => item.help);
        if (box < 0 || !string.IsNullOrEmpty(items[box].helper)) return;
        var airport = new AIRPORT { box = box, time = TimeControl.Now };
        current.data[RichFriendRequest] = new AZRequestData()
            .AddString("_type", Airport).AddNumber("_time", airport.time).AddObject("_data", airport.Serialize());
    }

    public void LOAD_Help(string id)
    {
        if (!GameSparksSocial.IsOnline()) return;
        state = STATE.RUNNING;
        Request("HELP_EVENTS", "LOAD_Help").SetEventAttribute("_auth_token", id).Send(reply =>
        {
            state = STATE.SUCCESS;
            if (reply.HasErrors) return;
            var table = reply.ScriptData?.GetObject("info");
            current = new() { id = table?.GetString("_auth_token") ?? "" };
            current.Refill(table);
        }, NetworkHelper.Patience);
    }

    public void Help_Request(string type, AZData data, Action? callback = null) => Ask(Request("HELP_Request")
        .SetEventAttribute("_type", type).SetEventAttribute("_data", data)
        .SetEventAttribute("_time", data.GetNumberOrDefault("_time")), reply =>
        {
            if (reply.GetIntOrDefault("return_code") != 0) return;
            current.Refill(reply.GetObject("help_info"));
            callback?.Invoke();
        });

    /// <param name="callback">Takes the price.</param>
    public void Help_Request_helper(long time, List<Item> price, Action? callback = null)
    {
        if (!current.data.TryGetValue(time, out var request)) return;
        bool aboutToFillItself = TimeControl.GetUtcNow() - time >= AutoHelpSeconds - TimeSpan.SecondsPerMinute;
        if (aboutToFillItself && string.IsNullOrEmpty(request.GetString("_helper")))
        {
            Say("345 Someone else was faster.");
            return;
        }
        var filling = Request("HELP_Request_Helper").SetEventAttribute("_helper", current.id);
        Ask(filling.SetEventAttribute("_time", time).Pays(price), reply =>
        {
            int code = reply.GetIntOrDefault("return_code");
            if (code switch
            {
                -2 => "356 Already helped.",
                -1 => "862 This does not work right now.",
                1 => "345 Someone else was faster.",
                _ => null
            } is { } refusal) Say(refusal);
            if (code != 0) return;
            var filled = reply.GetObject("help_info") ?? new();
            current.data.Remove(filled.GetLongOrDefault("_time"));
            if (current.id != GameSparksHelpers.GetPlayerID()) current.Put(filled);
            callback?.Invoke();
        });
    }

    public void HELP_Request_confirm(long time, Action? callback = null)
    {
        if (!SceneTown.owner) return;
        Ask(Request("HELP_Request_Confirm").SetEventAttribute("_time", time), reply =>
        {
            current.data.Remove(time);
            callback?.Invoke();
            if (reply.GetString("helper") is not { } helper || helper is "" or Automatic) return;
            int hearts = TownGlobalSetting.Instance.heart.airport_help_count;
            GameSparksContents.Instance.social.HEART_SEND(GameSparksHelpers.GetPlayerID(), helper, hearts);
        });
    }

    public void AddHelp(Action? callback = null) =>
        GameSparksSocial.Send(Request("AddHelp"), wait: 0, Answered(_ => callback?.Invoke()));

    public void RemoveHelp(string type, Action? callback = null)
    {
        var request = Request("RemoveHelp").SetEventAttribute("_auth_token", User.current.info.player_id)
            .SetEventAttribute("_helper", GameSparksHelpers.GetPlayerID()).SetEventAttribute("_type", type);
        GameSparksSocial.Send(request, wait: 0, Answered(reply =>
        {
            if (reply.GetIntOrDefault("count") < 1) Say("863 Not possible now.");
            else callback?.Invoke();
        }));
    }

    public void GetMessages(ScriptMessage message)
    {
        if (message.ExtCode != "HELP_Request_Helper" || !NetworkHelper.Available() || !SceneTown.owner) return;
        if (message.Data?.GetObject("_data") is not { } request) return;
        current.Put(request);
        onMessage.OnNext(request.GetString("_type") ?? "");
    }

    static void Ask(LogEventRequest request, Action<AZData> answered) =>
        request.Send(Answered(answered), NetworkHelper.Patience);

    static Action<LogEventResponse> Answered(Action<AZData> answered) => reply =>
    {
        if (reply.HasErrors) Apologise(reply);
        else answered(reply.ScriptData ?? new());
    };
}
