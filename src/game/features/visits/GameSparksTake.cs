using AzureClient;

/// <summary>Knows in whose towns the player has taken today's gift.</summary>
public class GameSparksTake : GameSparksItem
{
    const int Refused = -1;

    public TAKE take = new();

    public class TAKE
    {
        public List<string> list = [];

        public void Init() => list = [];
        public bool HasID(string id) => list.Contains(id);
    }

    public override void Init()
    {
        base.Init();
        take = new();
    }

    public override void Load() => LOAD_Take();
    public override void DayRefresh() => take.Init();

    public override void GetMessages(ScriptMessage message)
    {
        if (message.ExtCode == "REFRESH_TAKE") take.Init();
    }

    static List<string>? ListOf(LogEventResponse reply) => reply.ScriptData?.GetGSData("data")?.GetStringList("list");

    public void LOAD_Take() => Send(SocialService.Request("LOAD_TAKE"), reply =>
    {
        if (reply.HasErrors) return;
        IsLoadComplete = true;
        take.list = ListOf(reply) ?? [];
    });

    /// <param name="event">Hands the gift over, once the back end has agreed.</param>
    public void TAKE_TOWN_ITEM(string target, Item gift, Action @event)
    {
        if (!IsWait()) return;
        if (take.HasID(target))
        {
            NotToday("349 Already collected.");
            return;
        }
        var taken = new AZRequestData().AddStringList("list", [.. take.list, target]);
        var request = SocialService.Request("TAKE_TOWN_ITEM").SetEventAttribute("_data", taken).Gets(gift);
        if (Send(request, reply => Answered(reply, target, @event))) take.list.Add(target);
        else Notice(Localization.Get("861 You are offline."));
    }

    void Answered(LogEventResponse reply, string target, Action handOver)
    {
        int code = reply.ScriptData.GetIntOrDefault("return_code");
        if (reply.HasErrors || code == Refused)
        {
            // Trying again is safe: the back end gives no gift twice.
            Notice(Localization.Get(reply.HasErrors ? "net.no_answer" : "435 This is not possible now."));
            take.list.Remove(target);
            // One whose answer was lost has counted all the same: it comes by mail, and is no longer to be had here.
            if (!reply.HasErrors) LOAD_Take();
        }
        else if (code == 0)
        {
            handOver();
            // After midnight it tells of the day before.
            if (take.HasID(target)) take.list = ListOf(reply) ?? take.list;
        }
    }
}
