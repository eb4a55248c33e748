using AzureClient;
using Engine;
using USER;

/// <summary>The towns that the player follows, and how many follow his.</summary>
public class GameSparksFollow : SocialService
{
    public const int Most = FriendRules.MostFollowed;

    /// <summary>The oldest first.</summary>
    [Runtime] public List<FOLLOW> follows = [];
    [Runtime] public int follower_count;

    public class FOLLOW
    {
        public string id = "";
        public Info info = new();

        public List<int>? clan_icons { get; set; }

        public FOLLOW() { }

        public FOLLOW(AZData record)
        {
            id = record.GetString("playerId") ?? "";
            info = ProfileOf(record.GetObject("data")) ?? new();
            clan_icons = record.GetIntList("clan_icon");
        }

        public FOLLOW(GameSparksVisit.VISIT town)
        {
            id = town.id;
            info = town.MakeInfo();
            clan_icons = town.clan?.icons;
        }
    }

    public bool IsAlreadyFollow(string id) => follows.Exists(follow => follow.id == id);

    public override void Load()
    {
        state = STATE.WAIT;
        LOAD_FOLLOW();
    }

    static LogEventRequest Following(string @operator) =>
        GameSparksHelpers.Request("FOLLOWER").SetEventAttribute("operator", @operator);

    public void LOAD_FOLLOW(Action? callback = null) => Fetch(Following("load"), reply =>
    {
        follows = [];
        if (reply.GetBooleanOrDefault("result"))
        {
            follows.AddRange((reply.GetGSDataList("list") ?? []).Select(record => new FOLLOW(record)));
            follower_count = reply.GetIntOrDefault("followerCount");
            callback?.Invoke();
        }
        IsLoadComplete = true;
    }, block: AtOnce);

    public void LOAD_FOLLOW_COUNT(Action? callback = null) => SendAside(Following("getCount"), reply =>
    {
        follower_count = reply.GetIntOrDefault("followerCount");
        callback?.Invoke();
    });

    /// <summary>The caller has put the entry into the list already.</summary>
    public void ADD_FOLLOW(string id, Action? failed = null) => SendAside(Following("add").SetEventAttribute("targetID", id), null, failed);

    /// <param name="need_remove_check">The entry is still in the list, and leaves it when the back end agrees.</param>
    public void REMOVE_FOLLOW(string id, bool need_lock, bool need_remove_check, Action? callback = null, Action? failed = null)
    {
        if (need_remove_check && !IsAlreadyFollow(id)) return;
        var request = Following("remove").SetEventAttribute("targetID", id);
        if (need_lock) Ask(request, Removed, block: AtOnce, failed);
        else SendAside(request, Removed, failed);

        void Removed(AZData reply)
        {
            if (!need_remove_check || !reply.GetBooleanOrDefault("result")) return;
            follows.RemoveAll(follow => follow.id == id);
            callback?.Invoke();
        }
    }

    /// <summary>Nobody waits for it, and the service stays free.</summary>
    /// <param name="failed">Runs when it could not go out, was not answered or was refused.</param>
    void SendAside(LogEventRequest request, Action<AZData>? agreed, Action? failed = null)
    {
        if (!IsWait() || !NetworkHelper.Available())
        {
            failed?.Invoke();
            return;
        }
        request.Send(reply =>
        {
            if (!reply.HasErrors && reply.ScriptData.GetBooleanOrDefault("result")) agreed?.Invoke(reply.ScriptData!);
            else failed?.Invoke();
        }, NetworkHelper.Patience);
    }
}
