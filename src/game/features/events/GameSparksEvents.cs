using AzureClient;
using Engine;
using R3;
using TOWN;
using static TOWN.EventManager;

/// <summary>
/// Fetches the calendar and the operator's tuning values: at the start, with a town after an hour or more, and when a day begins.
/// </summary>
public partial class GameSparksEvents : GameSparksItem
{
    public enum DATA_TYPE { NORMAL, BETA }

    const int ConfigVersion = 2;

    static readonly string[] SectionsWithDefaults = ["global_events", "event_packages", "promotion"];

    readonly Dictionary<string, AZData?> default_values = [];
    bool initailize;
    /// <summary>The player is in the middle of something, and need not wait.</summary>
    bool isUnnoticed;
    /// <summary>A day has begun or an hour has passed, and the calendar has not come yet.</summary>
    bool isDue;
    long last_load_time;

    [Runtime] public AZData config = new();

    static EventManager Calendar => Instace;

    public override void Init()
    {
        base.Init();
        if (initailize) return;
        initailize = true;
        GameEvent.onLoadComplete.Where(_ => CheckAndLoad()).Subscribe(_ => Load()).AddTo(this);
        Observable.Interval(TimeSpan.FromMinutes(1)).Subscribe(_ => Refresh()).AddTo(this);
        foreach (string name in SectionsWithDefaults) default_values[name] = NetEventFirebaseRemoteConfig.Default(name);
    }

    public bool CheckAndLoad() => TimeControl.Now - last_load_time > TimeSpan.TicksPerHour;

    public DATA_TYPE GetDataType() => NetEventFirebaseRemoteConfig.IsBeta ? DATA_TYPE.BETA : DATA_TYPE.NORMAL;

    public override void Begin()
    {
        state = STATE.RUNNING;
        last_load_time = TimeControl.Now;
        if (!isUnnoticed) NetBlockOn(1, 0);
    }

    public override void End()
    {
        state = STATE.WAIT;
        if (!isUnnoticed) NetBlockOff();
        isUnnoticed = false;
    }

    public override void Load()
    {
        var request = new LogEventRequest().SetEventKey("LOAD_REMOTE_CONFIG")
            .SetEventAttribute("type", (int)GetDataType()).SetEventAttribute("version", ConfigVersion);
        Send(request, reply =>
        {
            if (!reply.HasErrors)
            {
                IsLoadComplete = true;
                isDue = false;
                config = reply.ScriptData?.GetObject("config") ?? new();
                UpdateData();
            }
            // A town that opens asks only once an hour.
            else isDue |= IsLoadComplete;
            if (SceneTown.done && SceneTown.owner) FollowInTown();
        });
    }

    /// <summary>A game may stay open for days. Without an answer it asks again every minute.</summary>
    public override void DayRefreshUtc()
    {
        isDue = true;
        Refresh();
    }

    void Refresh()
    {
        if (!isDue || !IsWait()) return;
        isUnnoticed = true;
        Load();
    }

    /// <summary>What a town does with the calendar as it opens: a new island comes to its square, and the buttons of what is over go.</summary>
    static void FollowInTown()
    {
        Achievement.FollowCalendar();
        Chapter.Instance.FollowCalendar();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CENTER_EVENT_WIDGET_ACTIVE);
    }

    public AZData? Get(string name) => config.GetObject(name) ?? default_values.GetValueOrDefault(name);

    /// <summary>The server announces no event by name.</summary>
    public bool Check(string name) => false;

    public void SetLocalize() { }

    public void UpdateData()
    {
        ReadEvents();
        ReadPackages(Get("event_packages"));
        if (Get("promotion") is { } promotion) GameDatabase.Instance.json_data.social = new(promotion.JSON);
        ReadSales(Get("remote_events"));
        if (Get("common") is { } common) ReadCommon(common);
        Calendar.remote_achievements = Entries(Get("game_events"), "events")
            .ConvertAll(data => new REMOTE_ACHIEVEMENT(data));
        Calendar.server_check = new(Get("server_check"));
        // The start has brought the notices of its day. The game may stay open over the next.
        if (Get("notice") is { } board) NetEventFirebaseRemoteConfig.notice = board;
    }

    static List<AZData> Entries(AZData? section, string name) => section?.GetGSDataList(name) ?? [];

    void ReadEvents()
    {
        var events = Entries(Get("global_events"), "events").ConvertAll(data => new EVENT(data));
        foreach (var correction in Entries(Get("global_events_overwrite"), "events"))
        {
            int place = events.FindIndex(one => one.id == correction.GetInt("id"));
            if (place >= 0) events[place] = new(correction);
        }
        events.AddRange(Entries(Get("upgradeable_events"), "events").Select(EVENT.Upgradable));
        Calendar.list = events;
        foreach (var island in events.Where(static one => one.type == EVENT.UPGRADABLE))
            Mark("event_shop_pass", "event_shop_pass_" + island.id, name => new BadgeEventShopPass(island.id, name));
    }

    /// <summary>What the configuration offers has one mark, however often it is read.</summary>
    static void Mark(string branch, string name, Func<string, Badge> leaf)
    {
        if (BadgeBuilder.Find(branch) is not { } marks) return;
        marks.Remove(name);
        marks.Attach(leaf(name));
    }

    static void ReadPackages(AZData? section)
    {
        Calendar.packages.Clear();
        foreach (var data in Entries(section, "packages"))
            Offer(Calendar.packages, new(data), "event_shop_package_");
        foreach (var data in Entries(section, "bundle_packages"))
            Offer(Calendar.bundle_packages, new(data), "event_shop_bundle_package_");
        if (section?.GetObject("anniversary_package") is { } anniversary)
            Calendar.anniversary_package = new(anniversary);
    }

    static void Offer<T>(List<T> offers, T package, string badgePrefix) where T : PACKAGE
    {
        offers.RemoveAll(earlier => earlier.id == package.id);
        offers.Add(package);
        Mark("event_shop", badgePrefix + package.id, name => new BadgeEventShopEvent(package.id, name));
    }

    static void ReadSales(AZData? section)
    {
        Calendar.remote_events = Entries(section, "list").ConvertAll(data => new REMOTE_EVENT(data));
        if (section?.GetObject("events")?.GetObject("anniversary_3rd") is not { } anniversary) return;
        Calendar.anniversary_3rd_start = anniversary.GetNumberOrDefault("begin");
        Calendar.anniversary_3rd_end = anniversary.GetNumberOrDefault("end");
    }
}
