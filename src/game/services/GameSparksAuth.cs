using AzureClient;
using Engine;
using USER;

/// <summary>Who is logged in. The steps of the start fill it.</summary>
public class GameSparksAuth : Component
{
    public const string STRING_LINKED_ID = "LinkedID";

    public string region = "REGION_KR";
    /// <summary>The id of the player.</summary>
    [Runtime] public string token = "";
    /// <summary>The code by which friends find the player.</summary>
    [Runtime] public string private_tag = "";
    /// <summary>The name of the pass that was last signed in or linked; empty without one.</summary>
    [Runtime] public string user_name = "";
    /// <summary>The ids of outside accounts by their provider's tag.</summary>
    [Runtime] public AZData? external_Ids;
    [Runtime] public bool isBeta;
    /// <summary>When each social notice was last seen.</summary>
    [Runtime] public IData sns_notice = new GameSparksData();
    [Runtime] public List<AZData> event_rewards = [];

    public AZRequestData MakeSegments() => new AZRequestData().AddString("REGION", region).AddString("PLATFORM", "PLATFORM_ANDROID");

    public bool ContainsExternalIDs(string key) => external_Ids?.ContainsKey(key) == true;
    public bool ContainsExternalIDs(string key1, string key2) => ContainsExternalIDs(key1) || ContainsExternalIDs(key2);
    public string? GetExternalIDs(string key) => external_Ids?.GetString(key);

    /// <summary>Whether the back end has recorded this state of an event's reward, or a later one.</summary>
    public bool CheckEventReward(int id, int state) =>
        event_rewards.Find(reward => reward.GetIntOrDefault("id") == id) is { } found && found.GetIntOrDefault("value", -1) >= state;

    /// <summary>Records that an event's reward is taken, before it is handed out.</summary>
    /// <param name="run">The run of the event, which may be an earlier one than the present.</param>
    /// <param name="answered">Hears 0 if it may be handed out now, another number if it was before, and null if nobody answered.</param>
    public void SetEventReward(int event_id, long run, int reward, Action<int?> answered)
    {
        GameSparksItem.NetBlockOn(1, 0);
        GameSparksHelpers.Request("SET_EVENT_REWARD").SetEventAttribute("id", $"{event_id}").SetEventAttribute("value", 1)
            .SetEventAttribute("reward", reward).SetEventAttribute("run", run).Send(reply =>
            {
                GameSparksItem.NetBlockOff();
                if (!reply.HasErrors) event_rewards = reply.ScriptData?.GetGSDataList("event_reward") ?? [];
                answered(reply.HasErrors ? null : reply.ScriptData.GetIntOrDefault("result", -1));
            }, NetworkHelper.Patience);
    }

    /// <summary>The naming that costs nothing. The callback runs when the back end has taken the name.</summary>
    public void NicknameChange(string name, Action? @event = null) => SendName(GameSparksHelpers.Request("USER_CHANGE_NAME"), name, reply =>
    {
        if (reply.ScriptData.GetIntOrDefault("_return_code") == 0) @event?.Invoke();
        else UIToast.Message(Localization.Get("862 This does not work right now."));
    });

    /// <summary>The naming for cash. The caller reads "return_code" and "cash" of the reply.</summary>
    public void NicknameChange(string name, Action<LogEventResponse> action)
    {
        int cost = TOWN.TownGlobalSetting.Instance.town.nickname_change_cost;
        var request = GameSparksHelpers.Request("USER_CHANGE_NAME").SetEventAttribute("cash", cost);
        ServerPayment.Ask(request.SetEventAttribute("name", name), action, action);
    }

    static void SendName(LogEventRequest request, string name, Action<LogEventResponse> answered)
    {
        GameSparksItem.NetBlockOn(1, 1);
        request.SetEventAttribute("name", name).Send(reply =>
        {
            GameSparksContents.Instance.utility.IsCashChecking = false;
            GameSparksItem.NetBlockOff();
            if (reply.HasErrors) UIToast.Message(Localization.Get("net.no_answer"));
            else answered(reply);
        }, NetworkHelper.Patience);
    }

    public void RemovePlayer(string id, Action @event) =>
        new LogEventRequest().SetEventKey("REMOVE_USER").SetEventAttribute("_auth_token", id)
            .Send(_ => @event(), _ => UIToast.Message(Localization.Get("net.no_answer")));
}
