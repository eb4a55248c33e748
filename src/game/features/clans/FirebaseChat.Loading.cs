using Engine;
using CHAT_TYPE = GameSparksClans.CHAT_TYPE;

// What the chat holds when it is opened, and the older pages of it.
public partial class FirebaseChat
{
    /// <summary>The requests of the clan, a page of posts and the player's log. The action runs only while he is in a clan.</summary>
    public void LoadChatAll(Action? action)
    {
        if (list.Count >= CHAT_MAX_COUNT) return;
        LoadChattings(() =>
        {
            ManageChat();
            LoadLog(() =>
            {
                joined = true;
                action?.Invoke();
            });
        });
    }

    public void LoadChattings(Action onComplete)
    {
        if (!Clans.IsJoinClan()) return;
        LoadNode(CHAT_TYPE.REQUEST, () => GetDefaultValueAsync(_ =>
            LoadNode(CHAT_TYPE.HELP, () => LoadNode(CHAT_TYPE.JOIN, onComplete))));
    }

    void LoadNode(CHAT_TYPE node, Action next) => Read(PathOf(node), found =>
    {
        foreach (var child in found ?? []) InsertChat(ToConvertDefault(child), false);
        next();
    });

    /// <summary>The next older page of posts, while there is room.</summary>
    public void LoadChatDefault()
    {
        if (list.Count >= CHAT_MAX_COUNT || !Clans.IsJoinClan()) return;
        GetDefaultValueAsync(succeeded =>
        {
            if (succeeded) ManageChat();
        });
    }

    void GetDefaultValueAsync(Action<bool> onComplete) => Read(PathOf(REF_DEFAUT), found =>
    {
        foreach (var entry in (found ?? []).Select(ToConvertDefault))
            if (entry.type != CHAT_TYPE.JOIN && !Clans.IgnoreType((int)entry.type)) InsertChat(entry, false);
        onComplete(found != null);
    }, end: load_chat_time, last: CHAT_LOAD_COUNT);

    /// <summary>The next older page of the player's log.</summary>
    public void LoadLog(Action? onComplete)
    {
        if (!Clans.IsJoinClan()) return;
        if (log_list.Count >= LOG_MAX_COUNT)
        {
            onComplete?.Invoke();
            return;
        }
        Read(LogPath, found =>
        {
            foreach (var child in found ?? []) InsertLog(ToConvertDefault(child), false);
            if (log_list.Count > 0) load_log_time = log_list[0].timestamp + 1;
            onComplete?.Invoke();
        }, end: load_log_time, last: LOG_MAX_COUNT);
    }

    // An answer that comes after the player has changed clans is of no use to anybody.
    static void Read(string path, Action<List<RealtimeDatabase.CHILD>?> done, long start = 0, long end = long.MaxValue,
        int? last = null)
    {
        string clan = Clans.clan_info.tag;
        Database.Read(path, found =>
        {
            if (clan == Clans.clan_info.tag) done(found);
        }, start, end, last);
    }

    void ManageChat()
    {
        if (list.Count == 0) return;
        var oldest = list.Find(entry => entry.type is not (CHAT_TYPE.REQUEST or CHAT_TYPE.HELP or CHAT_TYPE.JOIN));
        if (oldest != null) load_chat_time = oldest.timestamp;
        SendRemoveBeforeGoodsRequest();
    }

    /// <summary>Counts what is newer than the last entry that the player has seen, and tells the badge.</summary>
    public void LoadNotReadChattings(Action? onComplete)
    {
        if (!Clans.IsJoinClan()) return;
        SetLastTime();
        if (last_chat_time == 0) return;
        string[] nodes = [PathOf(CHAT_TYPE.REQUEST), PathOf(REF_DEFAUT), PathOf(CHAT_TYPE.HELP), PathOf(CHAT_TYPE.JOIN)];
        int waiting = nodes.Length;
        List<GameSparksClans.CLAN_CHAT> newer = [];
        foreach (string node in nodes)
        {
            Read(node, found =>
            {
                // Without all the answers the number stays as it is.
                if (found == null) return;
                newer.AddRange(found.Select(ToConvertDefault));
                if (--waiting > 0) return;
                // He may have looked meanwhile.
                unread = [.. from entry in newer where !entry.Mine && entry.timestamp >= last_chat_time select entry.id];
                SetChattingCount();
                onComplete?.Invoke();
            }, start: last_chat_time);
        }
    }

    void SetLastTime()
    {
        if (Preferences.Has(LAST_CHAT_TIMESTAMP)) last_chat_time = long.Parse(Preferences.Text(LAST_CHAT_TIMESTAMP, "0"));
    }

    void ForgetLastTime()
    {
        last_chat_time = 0;
        Preferences.Delete(LAST_CHAT_TIMESTAMP);
    }

    /// <summary>The player has seen everything up to this time.</summary>
    public void SetLastTime(long _time)
    {
        if (last_chat_time > _time) return;
        last_chat_time = _time + 1;
        Preferences.Set(LAST_CHAT_TIMESTAMP, $"{last_chat_time}");
    }
}
