using Engine;
using R3;
using CHANGE = RealtimeDatabase.CHANGE;
using CHAT_TYPE = GameSparksClans.CHAT_TYPE;
using CLAN_CHAT = GameSparksClans.CLAN_CHAT;

/// <summary>
/// The client of the clan chat. It holds the newest entries of the clan and of the player's own log of helps, and tells of
/// each change once a frame. What this player writes comes back from the back end like everything else.
/// </summary>
public partial class FirebaseChat : Component
{
    /// <summary>Posts come in pages; beyond so many entries, none older are loaded, and the oldest go.</summary>
    public const int CHAT_LOAD_COUNT = 10, CHAT_MAX_COUNT = 100, LOG_MAX_COUNT = 100;

    public const string LAST_CHAT_TIMESTAMP = "last_chat_timestamp";
    const string LastInvitationKey = "last_invitation_time";

    const string REF_MESSAGE_ALL = "team_chat", REF_MESSAGE_PRIVATE = "private_log", REF_DEFAUT = "default";

    static FirebaseChat() => World.Emptied += static () => Instance = new();

    /// <summary>Before the first scene, one that does nothing.</summary>
    public static FirebaseChat Instance { get; private set; } = new();

    /// <summary>The player's own town has stood once: from then on the badge counts what arrives.</summary>
    public static bool chat_enable;

    /// <param name="type">0 for an entry that has changed, 1 for a new one, 2 for one that made room.</param>
    /// <param name="add_count">It counts as unread.</param>
    public readonly record struct EVENT(int type, bool add_count, CLAN_CHAT chat);

    const int Modified = 0, Inserted = 1, Removed = 2;

    public readonly Subject<EVENT> onInsert = new(), onModify = new(), onRemove = new(), onInsertLog = new();
    /// <summary>A line of the player's log reads otherwise, or has gone.</summary>
    public readonly Subject<EVENT> onChangeLog = new();

    /// <summary>What the player has written, and the back end has not taken.</summary>
    public readonly Subject<string> onUnsent = new();

    /// <summary>The oldest first.</summary>
    [Runtime] public List<CLAN_CHAT> list = [], log_list = [];
    /// <summary>Gone from the clan's chat, and not yet out of the list.</summary>
    [Runtime] public List<CLAN_CHAT> remove_list = [];

    /// <summary>The first load after joining has ended. What is told before that may have missed its pages, but counts as no news.</summary>
    bool joined;
    /// <summary>The clan whose chat is listened to.</summary>
    string clan = "";
    readonly List<EVENT> events = [], events_log = [];
    readonly List<RealtimeDatabase.Watch> clan_watches = [];
    RealtimeDatabase.Watch? log_watch;
    long load_chat_time = long.MaxValue, load_log_time = long.MaxValue, last_chat_time;
    /// <summary>What the others have said since the player last looked.</summary>
    HashSet<string> unread = [];
    /// <summary>Lines of the player's log that he has not seen. They come before the chat's page has been built, too.</summary>
    public int new_log_count;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;
    static string Me => GameSparksHelpers.GetPlayerID();
    static RealtimeDatabase Database => RealtimeDatabase.Instance;

    static string PathOf(string node) => $"{REF_MESSAGE_ALL}/{Clans.clan_info.tag}/{node}";
    static string PathOf(CHAT_TYPE type) => PathOf($"{(int)type}");
    static string LogPath => $"{REF_MESSAGE_PRIVATE}/{(int)CHAT_TYPE.LOG}/{Me}";

    protected override void Awake() => Instance = this;

    /// <summary>Nothing is opened before a chat is joined.</summary>
    public void Initialize() { }

    protected override void Start()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLAN_MESSAGE_REMOVE_COMPLETE).Subscribe(_ => ClearRemoveList()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.LOAD_COMPLETE).Where(_ => TOWN.SceneTown.owner)
            .Subscribe(_ => OnOwnTown()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLAN_JOIN).Where(_ => Clans.IsJoinClan()).Subscribe(_ =>
        {
            Join(Clans.GetClanTag());
            // What is said from now on counts as unread, also for whoever has never opened the chat.
            if (!Preferences.Has(LAST_CHAT_TIMESTAMP)) SetLastTime(SyncTimeControl.Instance.epoch_now);
        }).AddTo(this);
        GameEvent.onReconnectComplete.Where(_ => chat_enable).Subscribe(_ => Reload()).AddTo(this);
    }

    void OnOwnTown()
    {
        if (!chat_enable)
        {
            chat_enable = true;
            if (Clans.IsJoinClan()) joined = true;
        }
        LoadNotReadChattings(null);
        if (!Clans.IsJoinClan() && Clans.message_management.IsNew) Clans.HEAR_CLAN_INVITE();
    }

    static long LastInvitationRead => long.Parse(Preferences.Text(LastInvitationKey, "0"));

    /// <summary>How much in the chat the player has not seen. Without a clan that is invitations.</summary>
    public int UnreadCount => Clans.IsJoinClan() ? unread.Count : Clans.invite_message.Count(invitation => invitation.time > LastInvitationRead);

    /// <summary>For the HUD's button, which counts the log's news too.</summary>
    public void SetChattingCount()
    {
        int all = UnreadCount + new_log_count;
        if (all > 0) GameEvent.onClanChatBadgeCount.OnNext(all);
        else GameEvent.onClanChatBadge.OnNext(false);
    }

    /// <summary>The player looks at the chat.</summary>
    public void NoteRead()
    {
        if (list.Count > 0) SetLastTime(list[^1].timestamp);
        if (Clans.invite_message.Count > 0) Preferences.Set(LastInvitationKey, $"{Clans.invite_message.Max(invitation => invitation.time)}");
        unread.Clear();
        SetChattingCount();
    }

    void Reload()
    {
        ForgetPages();
        list.Clear();
        log_list.Clear();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CLAN_ON_FOCUS);
        LoadChatAll(() => LoadNotReadChattings(null));
    }

    void ForgetPages()
    {
        load_chat_time = long.MaxValue;
        load_log_time = long.MaxValue;
    }

    /// <summary>Another island has been opened: what is held here is still that of the last one's player.</summary>
    bool IsOfAnother => log_watch != null && log_watch.Path != LogPath;

    /// <summary>The player is in no clan. He may have been until another island was opened, or until he was removed while the game slept.</summary>
    public void StayOut()
    {
        if (clan != "" || IsOfAnother) Leave();
        // If he was removed while it was closed, his last look into the old chat is still noted.
        ForgetLastTime();
    }

    /// <summary>The player is in this clan: listens to its chat, and loads the newest of it.</summary>
    public void Join(string clubid)
    {
        if (Database == null || clan == clubid && !IsOfAnother) return;
        // Whoever joins one gives up the others' invitations.
        Clans.invite_message.Clear();
        Leave();
        clan = clubid;
        Listen(PathOf(REF_DEFAUT), Arrived);
        Listen(PathOf(CHAT_TYPE.REQUEST), (change, entry) => Follow(change, entry, updates: true));
        Listen(PathOf(CHAT_TYPE.HELP), (change, entry) => Follow(change, entry, updates: false));
        Listen(PathOf(CHAT_TYPE.JOIN), (change, entry) => Follow(change, entry, updates: false));
        // The player's own log goes with him from clan to clan.
        log_watch ??= Database.Listen(LogPath, 0, OnLog);
        LoadChatAll(null);
    }

    public void Leave()
    {
        if (IsOfAnother) ForgetPlayer();
        // What is said in the next one counts from his joining on.
        else if (clan != "") ForgetLastTime();
        clan = "";
        joined = false;
        events.Clear();
        ForgetPages();
        foreach (var watch in clan_watches) watch.Dispose();
        clan_watches.Clear();
        list.Clear();
        remove_list.Clear();
        unread.Clear();
        SetChattingCount();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CLUB_CHAT_LEAVE);
    }

    void ForgetPlayer()
    {
        log_watch!.Dispose();
        log_watch = null;
        log_list.Clear();
        events_log.Clear();
        new_log_count = 0;
        last_chat_time = 0;
    }

    void Listen(string path, Action<CHANGE, CLAN_CHAT> told) =>
        clan_watches.Add(Database.Listen(path, 0, (change, child) => told(change, ToConvertDefault(child))));

    bool IsListening => joined && chat_enable;
    // Neighbours fill in what they have said before somebody joined them.
    bool IsNews(CLAN_CHAT entry) => IsListening && entry.timestamp >= last_chat_time;

    void Arrived(CHANGE change, CLAN_CHAT entry)
    {
        if (change == CHANGE.REMOVED) TakeOut(entry);
        else if (change == CHANGE.ADDED && !Clans.IgnoreType((int)entry.type))
        {
            NoteName(entry);
            InsertChat(entry, IsNews(entry));
        }
        // Somebody who is named in it bears another name now, or one that the host has banned.
        else if (change == CHANGE.CHANGED && list.Exists(held => held.id == entry.id)) InsertChat(entry, false);
    }

    /// <summary>What has just been written bears its author's present name, which then stands in all that is by or about him.</summary>
    void NoteName(CLAN_CHAT entry)
    {
        if (Clans.clan_info.FindMember(entry.user_id) is not { } author || author.name == entry.user_name) return;
        author.name = entry.user_name;
        Repaint(author.id);
    }

    /// <summary>A member's name or grade has changed: what is by or about him is shown anew.</summary>
    public void Repaint(string member)
    {
        foreach (var line in list.Where(line => line.user_id == member || line.data.GetString("player") == member))
            events.Add(new(Modified, false, line));
    }

    void Follow(CHANGE change, CLAN_CHAT entry, bool updates)
    {
        if (change == CHANGE.REMOVED) TakeOut(entry);
        else if (change == CHANGE.ADDED) InsertChat(entry, IsNews(entry));
        else if (change == CHANGE.CHANGED && (updates || !list.Exists(held => held.id == entry.id && held.user_name == entry.user_name)))
            InsertChat(entry, false);
    }

    void OnLog(CHANGE change, RealtimeDatabase.CHILD child)
    {
        var entry = ToConvertDefault(child);
        if (change == CHANGE.REMOVED)
        {
            if (log_list.RemoveAll(held => held.id == entry.id) > 0) events_log.Add(new(Removed, false, entry));
        }
        else if (change == CHANGE.ADDED) InsertLog(entry, IsListening);
        else if (change == CHANGE.CHANGED && log_list.Exists(held => held.id == entry.id)) InsertLog(entry, false);
    }

    static CLAN_CHAT ToConvertDefault(RealtimeDatabase.CHILD child)
    {
        var value = child.Value;
        // A line of the player's own log is about whoever has helped him. Older ones do not name him.
        string key = value.GetNumber("type") == (int)CHAT_TYPE.LOG ? "assitor_id" : "user_id";
        string user_id = (key == "user_id" ? value : value.GetObject("data"))?.GetString(key) ?? "";
        return new()
        {
            id = child.Key,
            user_id = user_id,
            user_name = value.GetString("user_name") ?? "",
            clubid = Clans.clan_info.tag,
            member_status = Clans.clan_info.FindMember(user_id)?.grade ?? (GameSparksClans.GRADE)(value.GetNumber("member_status") ?? 0),
            type = (CHAT_TYPE)(value.GetNumber("type") ?? 0),
            timestamp = value.GetNumber("timestamp") ?? 0,
            data = value.GetObject("data") ?? new(),
        };
    }

    void TakeOut(CLAN_CHAT gone)
    {
        if (unread.Remove(gone.id)) SetChattingCount();
        if (list.Find(held => held.id == gone.id) is not { } entry) return;
        remove_list.Add(entry);
        GameEvent.Publish(GameEvent.BEHAVIOUR.CLAN_MESSAGE_REMOVED);
        // No list has been on the screen yet.
        ClearRemoveList();
    }

    /// <summary>The lists on the screen have let go of the entries.</summary>
    public void ClearRemoveList()
    {
        list.RemoveAll(remove_list.Contains);
        remove_list.Clear();
    }

    public void InsertChat(CLAN_CHAT data, bool _add_count) => Insert(data, _add_count, list, CHAT_MAX_COUNT, events);
    public void InsertLog(CLAN_CHAT data, bool _add_count) => Insert(data, _add_count, log_list, LOG_MAX_COUNT, events_log);

    void Insert(CLAN_CHAT entry, bool counts, List<CLAN_CHAT> held, int most, List<EVENT> news)
    {
        if (entry.data.BaseData.Count == 0) return;
        int known = held.FindIndex(other => other.id == entry.id);
        if (known >= 0)
        {
            held[known] = entry;
            news.Add(new(Modified, false, entry));
            return;
        }
        int index = TryGetIndex(entry, held) + 1;
        held.Insert(index, entry);
        news.Add(new(Inserted, counts, entry));
        if (index > most)
        {
            news.Add(new(Removed, false, held[0]));
            held.RemoveAt(0);
        }
        if (!counts || entry.Mine) return;
        if (held == log_list) new_log_count++;
        else if (!unread.Add(entry.id)) return;         // a town that has just loaded knows of it already
        GameEvent.onClanChatBadge.OnNext(true);
    }

    /// <summary>The last entry that is not newer than this one; -1 for none.</summary>
    static int TryGetIndex(CLAN_CHAT entry, List<CLAN_CHAT> held) =>
        held.FindLastIndex(other => other.timestamp <= entry.timestamp);

    protected override void Update()
    {
        foreach (var watch in clan_watches)
            watch.Pause = TOWN.UIPageChat.open ? RealtimeDatabase.Often : RealtimeDatabase.Seldom;
        if (events.Count + events_log.Count > 0) TellNews();
    }

    // A listener may bring about the next change, which waits for the next frame.
    void TellNews()
    {
        EVENT[] news = [.. events], logs = [.. events_log];
        events.Clear();
        events_log.Clear();
        foreach (var change in news)
            (change.type switch { Removed => onRemove, Inserted => onInsert, _ => onModify }).OnNext(change);
        foreach (var change in logs) (change.type == Inserted ? onInsertLog : onChangeLog).OnNext(change);
    }

    /// <summary>What one player has said among the messages that are loaded, the oldest first.</summary>
    public static List<(string Text, long Time)> LinesOf(string player_id) =>
    [
        .. from entry in Instance.list
           where entry.user_id == player_id && entry.type == CHAT_TYPE.MESSAGE
           select (entry.data.GetString("message") ?? "", entry.timestamp),
    ];
}
