using AzureClient;
using Engine;
using R3;
using TOWN;

/// <summary>
/// The photo contests. Each running theme holds one. Two may run at once, so that the state of a contest is kept in one of two
/// containers. The pictures themselves lie in the file storage.
/// </summary>
public class GameSparksPhotoEvent : GameSparksItem
{
    public const int MAX_DATA_CONTAINER_COUNT = ContestRules.Containers;

    /// <summary>What is known of one contest.</summary>
    public class EVENT_DATA(AZData? data = null)
    {
        public string id = data?.GetString("id") ?? "";
        public int event_id = data.GetIntOrDefault("event_id");
        /// <summary>The player has liked the loaded picture.</summary>
        public bool give_score = data != null && (data.GetBoolean("give_score") ?? true);
        /// <summary>Epoch milliseconds.</summary>
        public long give_score_ts = data.GetNumberOrDefault("give_score_ts"), load_ts = data.GetNumberOrDefault("load_ts");
        /// <summary>A picture of somebody else waits to be seen.</summary>
        public bool hasNew;
        /// <summary>There are pictures that the player has not seen; the next is shown when its time has come.</summary>
        public bool has_more;
        /// <summary>The picture of another player that is shown.</summary>
        public PHOTO_DATA? load_data = PHOTO_DATA.From(data?.GetObject("load_data"));
        public PHOTO_DATA? my_photo_data = PHOTO_DATA.From(data?.GetObject("photo_data"));
    }

    /// <summary>An entry to a contest. The counts that end in "new" are those that its owner has not seen yet.</summary>
    public class PHOTO_DATA(AZData data)
    {
        /// <summary>Its owner.</summary>
        public string id = data.GetString("id") ?? "", name = data.GetString("name") ?? "", photo_url = data.GetString("photo_url") ?? "";
        public int photo = data.GetIntOrDefault("photo"), event_id = data.GetIntOrDefault("event_id");
        public List<int> tags = data.GetIntList("tags") ?? [];
        /// <summary>Another version is another picture.</summary>
        public long version = data.GetNumberOrDefault("version");
        public long ts = data.GetNumberOrDefault("ts");
        public int score = data.GetIntOrDefault("score"), score_new = data.GetIntOrDefault("score_new");
        public int visit = data.GetIntOrDefault("visit"), visit_new = data.GetIntOrDefault("visit_new");
        public int view = data.GetIntOrDefault("view"), view_new = data.GetIntOrDefault("view_new");
        /// <summary>Where the game's own files have it, since the program plays its owner; empty for a player's.</summary>
        public string picture = data.GetString("picture") is { Length: > 0 } name ? ContestRules.NeighboursPictures + name : "";

        public static PHOTO_DATA? From(AZData? data)
        {
            if (data == null) return null;
            var entry = new PHOTO_DATA(data);
            ProfileManager.Renew(entry.id, entry.photo, entry.photo_url);
            return entry;
        }
    }

    public readonly Dictionary<int, EVENT_DATA> event_datas = [];
    public List<EventManager.EVENT> events_actived = [];
    /// <summary>Themes that share one contest, which is that of the first. None do so far.</summary>
    public List<List<int>> event_group_list = [];

    static TownGlobalSetting.PHOTO_EVENT Tuning => TownGlobalSetting.Instance.photo_event;
    static SyncTimeControl Clock => SyncTimeControl.Instance;

    public static int DownloadBegineCount => Tuning.download_begine_count;

    /// <summary>The next island has entered and liked other pictures.</summary>
    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.SWITCH_USER).Subscribe(_ => event_datas.Clear()).AddTo(this);

    /// <summary>Null until it has been loaded: a container may still hold the contest of an earlier theme.</summary>
    public EVENT_DATA? GetEventData(int container, int event_id) =>
        event_datas.GetValueOrDefault(container) is { } state && state.event_id == event_id ? state : null;
    public static int GetEventIndex(int event_id) => EventManager.Instace.GetEvent(event_id)?.index ?? 0;

    /// <summary>Themes with an odd index have the first container, the others the second.</summary>
    public EventManager.EVENT? GetActivedEventForIndex(int container)
    {
        EventManager.Instace.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        EventManager.Instace.GetActiveEvents(ref events_actived!, EventManager.EVENT.THEME);
        return events_actived.Find(one => one.id >= 0 && ContestRules.ContainerOf(one.index) == container);
    }

    /// <summary>The contest that a running theme of this container shares with others; -1 without one.</summary>
    public int GetMainEventIDForIndex(int container) => events_actived
        .Select(one => event_group_list.FindIndex(group => group.Contains(one.id)))
        .Where(place => place >= 0 && place % MAX_DATA_CONTAINER_COUNT == container)
        .Select(place => event_group_list[place][0]).FirstOrDefault(-1);

    /// <summary>The player has not entered this contest yet. False while its state is not known.</summary>
    public bool HasEventJoinReward(int container, int main_event_id) => HasEventJoinReward(GetEventData(container, main_event_id), main_event_id);
    public static bool HasEventJoinReward(EVENT_DATA? state, int main_event_id) => state != null && state.my_photo_data?.event_id != main_event_id;

    public void LOAD_MY_DATA(int event_id, int container, Action<EVENT_DATA?> callback, bool net_block)
    {
        var data = new AZRequestData().AddNumber("load_ts", Tuning.photo_change_interval).AddNumber("allow_load_count", DownloadBegineCount);
        Ask("load", event_id, container, data, net_block, reply =>
        {
            if (reply != null)
                event_datas[container] = new(reply.GetObject("data")) { hasNew = reply.GetBooleanOrDefault("new_photo"), has_more = reply.GetBooleanOrDefault("more") };
            callback(reply == null ? null : event_datas[container]);
        });
    }

    public void GET_NEW_PHOTO(int event_id, int container, Action<PHOTO_DATA?> callback) =>
        Ask("get_new_photo", event_id, container, new AZRequestData().AddNumber("allow_load_count", DownloadBegineCount), true, reply =>
        {
            var photo = reply.GetBooleanOrDefault("result") ? PHOTO_DATA.From(reply?.GetObject("data")) : null;
            var state = GetEventData(container, event_id);
            if (reply != null && state != null) state.has_more = reply.GetBooleanOrDefault("more");
            if (photo != null && state != null)
            {
                state.load_data = photo;
                state.give_score = false;
                state.give_score_ts = 0;
                state.load_ts = reply.GetNumberOrDefault("load_ts", Clock.epoch_now);
            }
            callback(photo);
        });

    /// <summary>Enters the picture that has been stored.</summary>
    public void REGISTER_PHOTO(int event_id, int container, List<int> tags, Action<EVENT_DATA?> callback)
    {
        if (GetEventData(container, event_id) is not { } state) callback(null);
        else Ask("register", event_id, container, new AZRequestData().AddNumberList("tags", tags), true, reply =>
        {
            var photo = reply?.GetBoolean("result") ?? true ? PHOTO_DATA.From(reply?.GetObject("data")) : null;
            if (photo != null)
            {
                photo.name = UserHelper.GetName();
                state.my_photo_data = photo;
            }
            callback(photo == null ? null : state);
        });
    }

    /// <summary>Likes the loaded picture.</summary>
    public void GIVE_SCORE(int event_id, int container, Action<EVENT_DATA?> callback)
    {
        if (GetEventData(container, event_id) is not { } state) callback(null);
        else Ask("give_score", event_id, container, null, true, reply =>
        {
            if (reply != null)
            {
                // It may have been read anew meanwhile.
                state = GetEventData(container, event_id) ?? state;
                state.give_score = true;
                state.give_score_ts = Clock.epoch_now;
                if (state.load_data != null) state.load_data.score++;
            }
            callback(reply == null ? null : state);
        });
    }

    public void VISIT_TOWN(int event_id, int container, Action<bool>? callback = null)
    {
        if (GetEventData(container, event_id) == null) callback?.Invoke(false);
        else Ask("visit", event_id, container, null, false, reply => callback?.Invoke(reply.GetBooleanOrDefault("result")));
    }

    /// <summary>The player has seen who looked at his picture.</summary>
    public void CLEAR_NEW(int event_id, int container)
    {
        if (GetEventData(container, event_id)?.my_photo_data is not { } mine) return;
        mine.score_new = mine.visit_new = mine.view_new = 0;
        Ask("clear_new_count", event_id, container, null, false, _ => { });
    }

    // The back end owes these rewards, under these names, until they are booked.
    public static void ReceiptEntry(int event_id) => GameSparksContents.Instance.save.Receipt([$"photo entry {event_id}"]);
    public static void ReceiptLike(int event_id, PHOTO_DATA liked) => GameSparksContents.Instance.save.Receipt([$"photo like {event_id} {liked.id}"]);

    /// <param name="answered">Gets null for an error, and for no answer at all.</param>
    void Ask(string @operator, int event_id, int container, AZRequestData? data, bool blocking, Action<AZData?> answered)
    {
        var request = new LogEventRequest().SetEventKey("PHOTOGRAPHY_EVENT").SetEventAttribute("player_id", UserHelper.GetID())
            .SetEventAttribute("operator", @operator).SetEventAttribute("index", container)
            .SetEventAttribute("event_id", event_id).SetEventAttribute("event_index", GetEventIndex(event_id));
        if (data != null) request.SetEventAttribute("data", data);
        Begin();
        if (blocking) NetBlockOn(1, NetWait.Unnoticed);
        request.Send(reply =>
        {
            End();
            if (blocking) NetBlockOff();
            answered(reply.HasErrors ? null : reply.ScriptData ?? new());
        }, NetworkHelper.Patience);
    }
}
