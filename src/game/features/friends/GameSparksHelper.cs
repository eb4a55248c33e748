using AzureClient;
using Engine;
using static GameEvent;

/// <summary>The friends and clan mates who have filled a box or sent a heart in the last week.</summary>
public class GameSparksHelper : SocialService
{
    const long RememberedSeconds = 7 * TimeSpan.SecondsPerDay;

    /// <summary>In the order in which they came.</summary>
    [Runtime] public List<HELPER> helped_users = [];

    public class HELPER
    {
        public string id = "";
        /// <summary>Of his latest help, in epoch seconds.</summary>
        public long time;
        public bool isNew, heart;
        public int build;
        /// <summary>The latest of each kind.</summary>
        public List<HELP> helps = [];

        /// <param name="id">The id of a building, or that of the heart.</param>
        /// <param name="time">Epoch milliseconds.</param>
        public class HELP(int id = 0, long time = 0)
        {
            public int id = id;
            public long time = time;
        }

        public HELP? Find(int kind) => helps.Find(help => help.id == kind);
    }

    public override void Init()
    {
        base.Init();
        helped_users = [];
    }

    public override void Load() => LOAD_HELPER();

    /// <summary>Forgets old help, and helpers who are no longer close.</summary>
    public void Refresh() =>
        helped_users.RemoveAll(static helper => !Acquaintance.IsClose(helper.id)
            || SyncTimeControl.Instance.EpochSeconds - helper.time >= RememberedSeconds);

    public void LOAD_HELPER() => Fetch(Request("HELP_EVENTS", "LOAD_HELPER"), reply =>
    {
        IsLoadComplete = true;
        helped_users.AddRange((reply.GetGSDataList("list") ?? []).Select(Read));
    });

    public void HELPER_ALL_NEW_VIEW()
    {
        if (!IsWait() || !helped_users.Exists(helper => helper.isNew)) return;
        Fetch(Request("HELP_EVENTS", "HELPER_ALL_NEW_VIEW"), _ =>
        {
            foreach (var helper in helped_users) helper.isNew = false;
            Publish(BEHAVIOUR.FRIEND_NEW_RELEASE);
        });
    }

    public override void GetMessages(ScriptMessage message)
    {
        if (message.Data is not { } data || message.ExtCode is not ("HELP_Assist" or "HELPER_ADD")) return;
        if (message.ExtCode == "HELP_Assist") NoteAssist(data);
        else Put(Read(data));
        Publish(BEHAVIOUR.HELP_ASSIST_MESSAGE);
    }

    void NoteAssist(AZData data)
    {
        string id = data.GetString("assister") ?? "";
        int kind = data.GetIntOrDefault("b_id");
        long time = data.GetLongOrDefault("time");
        var helper = helped_users.Find(helper => helper.id == id) ?? Put(new() { id = id, build = kind });
        helper.time = time / TimeSpan.MillisecondsPerSecond;
        helper.isNew = true;
        if (helper.Find(kind) is { } help) help.time = time;
        else helper.helps.Add(new(kind, time));
    }

    HELPER Put(HELPER helper)
    {
        int place = helped_users.FindIndex(known => known.id == helper.id);
        if (place >= 0) helped_users[place] = helper;
        else helped_users.Add(helper);
        return helper;
    }

    static HELPER Read(AZData record) => new()
    {
        id = record.GetString("p1") ?? "",
        time = record.GetLongOrDefault("time") / TimeSpan.MillisecondsPerSecond,
        isNew = record.GetBooleanOrDefault("isNew"),
        build = record.GetIntOrDefault("build"),
        heart = record.GetBooleanOrDefault("heart"),
        helps = (record.GetGSDataList("helps") ?? [])
            .ConvertAll(help => new HELPER.HELP(help.GetIntOrDefault("id"), help.GetLongOrDefault("ts"))),
    };
}
