using AzureClient;
using Engine;
using R3;
using TOWN;
using USER;

/// <summary>Who has visited the player's town.</summary>
public class GameSparksVisitor : GameSparksItem
{
    public readonly DATA data = new();
    /// <summary>When the list was loaded, in ticks of the game's clock.</summary>
    public long refresh_time;
    /// <summary>How old the list must be before a screen, or the service by itself, loads it again.</summary>
    public int user_refresh_minute = 0, auto_refresh_minute = 30;
    /// <summary>A screen shows the list, so it must not be emptied.</summary>
    public bool update_lock;

    public class VISITOR(AZData record)
    {
        public string id = record.GetString("_token") ?? "";
        /// <summary>Epoch seconds.</summary>
        public long time = record.GetLongOrDefault("_time") / TimeSpan.MillisecondsPerSecond;
        public bool isNew = record.GetBooleanOrDefault("_new");
        public Info info = OtherPlayer.Read(record.GetGSData("_info")?.GetGSData("Data"));
        public long like = record.GetLongOrDefault("_like");
        public List<int>? clan_icons = record.GetIntList("clan_icon");
    }

    public class DATA
    {
        public List<VISITOR> visitors = [];

        public void Begin() => visitors = [];
        public bool HasNew() => visitors.Exists(visitor => visitor.isNew);
        public void DeleteNew(string id) => visitors.Find(visitor => visitor.id == id)?.isNew = false;

        public void Add(AZData record)
        {
            if (record.ContainsKey("_info")) visitors.Add(new(record));
        }
    }

    protected override void Awake()
    {
        base.Awake();
        Observable.Interval(TimeSpan.FromMinutes(1))
            .Where(_ => !update_lock && SceneTown.owner && SceneTown.done && IsRefreshable(auto: true))
            .Subscribe(_ => Reload(@lock: false)).AddTo(this);
    }

    public override void Init()
    {
        base.Init();
        data.Begin();
    }

    public override void Load() => LOAD_VISITOR(true);
    public override void DayRefresh() => Reload(@lock: false);

    public bool IsRefreshable(bool auto) =>
        TimeControl.Now - refresh_time >= (auto ? auto_refresh_minute : user_refresh_minute) * TimeSpan.TicksPerMinute;

    /// <summary>The list stays until the new one has come.</summary>
    public void Reload(bool @lock) => LOAD_VISITOR(@lock);

    public void LOAD_VISITOR(bool @lock)
    {
        IsUseLock = @lock;
        SendInTurn(SocialService.Request("LOAD_VISITOR"), reply =>
        {
            if (reply.HasErrors) return;
            IsLoadComplete = true;
            data.Begin();
            reply.ScriptData?.GetGSDataList("list")?.ForEach(data.Add);
            refresh_time = TimeControl.Now;
            GameEvent.Publish(GameEvent.BEHAVIOUR.VISITOR_LOAD, count: 1);
        });
    }

    public void VISITOR_ALL_NEW_VIEW()
    {
        if (!data.HasNew()) return;
        SendInTurn(SocialService.Request("VISITOR_ALL_NEW_VIEW"), reply =>
        {
            if (reply.HasErrors) return;
            foreach (var visitor in data.visitors) visitor.isNew = false;
            GameEvent.Publish(GameEvent.BEHAVIOUR.FRIEND_NEW_RELEASE, count: 1);
        });
    }
}
