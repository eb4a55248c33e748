using AzureClient;
using USER;

/// <summary>
/// The player's guest book and that of the town he visits, as far as they have been loaded. Every request names the
/// book by its owner, and is dropped while another is under way.
/// </summary>
public partial class GameSparksGuestBook : GameSparksItem
{
    public const int LOAD_COUNT_INTERVAL = 10;
    /// <summary>The entry has gone, or takes no more replies.</summary>
    public const int EntryClosed = 1;

    public readonly List<MESSAGE> me = [], visit = [];
    /// <summary>What has been written into the player's book since it was loaded.</summary>
    public readonly List<NEW_ID> new_id = [];
    /// <summary>The last page has been loaded.</summary>
    public bool IsMeLast, IsVisitLast;
    /// <summary>Something has been written since the book was loaded.</summary>
    public bool IsMeNew => new_id.Count > 0;
    /// <summary>Something new lies beyond the pages that are loaded.</summary>
    public bool IsBottomHasNew;

    static string Me => GameSparksHelpers.GetPlayerID();

    public bool HasNews() => IsMeNew || IsBottomHasNew || me.Exists(static entry => entry.HasNews());
    public List<MESSAGE> BookOf(string target) => target == Me ? me : visit;
    public bool IsLast(string target) => target == Me ? IsMeLast : IsVisitLast;

    MESSAGE? Find(string target, string id) => BookOf(target).Find(entry => entry.message.id == id);

    public override void Load() => Reload(Me);

    public void VisitClear()
    {
        visit.Clear();
        IsVisitLast = false;
    }

    static LogEventRequest Request(string handler) =>
        new LogEventRequest().SetEventKey("GUEST_BOOK_EVENTS").SetEventAttribute("handler", handler);

    static LogEventRequest AboutEntry(string handler, string target, string id) =>
        Request(handler).SetEventAttribute("playerID", target).SetEventAttribute("itemID", id);

    static LogEventRequest AboutReply(string handler, string target, string entryId) =>
        Request(handler).SetEventAttribute("receiverId", target).SetEventAttribute("itemId", entryId);

    static LogEventRequest Signed(LogEventRequest request, string text, int macro) =>
        request.SetEventAttribute("senderId", Me).SetEventAttribute("message", text).SetEventAttribute("messageId", macro);

    void Ask(LogEventRequest request, Action<AZData> answered, Action? error = null)
    {
        bool sent = SendBlocking(request, spinnerAfter: 1, reply =>
        {
            if (!reply.HasErrors) answered(reply.ScriptData ?? new());
            else if (error != null) error();
            else if (IsLoadComplete) Notice(Localization.Get(reply.ErrorWord() == "gone" ? "435 This is not possible now."
                : "862 This does not work right now."));
        });
        if (!sent) error?.Invoke();
    }

    /// <summary>Appends the next page.</summary>
    public void LOAD_GUESTBOOK(string target, Action? @event = null)
    {
        if (!IsLast(target)) LoadPage(target, BookOf(target).LastOrDefault()?.message.id ?? "", @event);
    }

    /// <summary>Begins again with the first page. What is held stays until that has come.</summary>
    public void Reload(string target, Action? @event = null, Action? failed = null) => LoadPage(target, after: "", @event, failed);

    static LogEventRequest Page(string target, string after) =>
        AboutEntry("GUEST_BOOK_GET", target, after).SetEventAttribute("count", LOAD_COUNT_INTERVAL);

    /// <summary>The first page as it is by now, while somebody reads: nothing waits for it, and what he has loaded beyond it stays.</summary>
    /// <param name="opened">The entry whose comments he reads; null for the entries.</param>
    public void Renew(string target, string? opened, Action renewed) =>
        Look(Page(target, after: ""), reply =>
        {
            var book = BookOf(target);
            var page = reply.GetGSDataList("list")?.ConvertAll(record => new MESSAGE(record)) ?? [];
            bool isUnseen = page.Exists(entry => opened == null ? entry.message.isNew : entry.message.id == opened && entry.HasNewComment());
            foreach (var entry in page) entry.KeepNew(book.Find(known => known.message.id == entry.message.id));
            bool isAll = reply.GetBooleanOrDefault("isLast");
            var beyond = isAll ? [] : book.FindAll(known => known.message.time < page[^1].message.time);
            // It may stand on the pages that he has loaded already: then their own marks tell of it.
            bool newOnBottom = reply.GetBooleanOrDefault("newOnBottom") && (IsBottomHasNew || !beyond.Exists(entry => entry.HasNewComment()));
            book.Clear();
            book.AddRange([.. page, .. beyond]);
            if (target == Me) LoadedOwn(isAll || IsMeLast && beyond.Count > 0, newOnBottom, isFirst: true);
            else IsVisitLast = isAll || IsVisitLast && beyond.Count > 0;
            renewed();
            if (isUnseen && target == Me) NEW_CLEAR_GUESTBOOK(opened ?? "");
        });

    void LoadPage(string target, string after, Action? @event, Action? failed = null)
    {
        var book = BookOf(target);
        Ask(Page(target, after), reply =>
        {
            if (after == "") book.Clear();
            book.AddRange(reply.GetGSDataList("list")?.ConvertAll(record => new MESSAGE(record)) ?? []);
            bool last = reply.GetBooleanOrDefault("isLast");
            if (book == me) LoadedOwn(last, reply.GetBooleanOrDefault("newOnBottom"), isFirst: after == "");
            else IsVisitLast = last;
            IsLoadComplete = true;
            @event?.Invoke();
        }, failed);
    }

    /// <param name="isFirst">The page on which new entries stand.</param>
    void LoadedOwn(bool last, bool newOnBottom, bool isFirst)
    {
        IsMeLast = last;
        IsBottomHasNew = newOnBottom;
        if (isFirst) new_id.Clear();
    }

    /// <summary>A page brings its replies along, so this keeps nothing.</summary>
    public void LOAD_GUESTBOOK_COMMENT(string target, string id, Action? @event = null)
    {
        if (!IsLast(target)) Ask(AboutEntry("GUEST_BOOK_GET_REPLY", target, id), _ => @event?.Invoke());
    }

    /// <param name="error">Also runs when nothing could be sent.</param>
    public void ADD_GUESTBOOK(string target, string text, int macro, Action<MESSAGE>? action, Action? error = null) =>
        Ask(Signed(Request("GUEST_BOOK_ADD").SetEventAttribute("receiverId", target), text, macro), reply =>
        {
            var entry = new MESSAGE(Written(reply.GetGSData("result"), text, macro));
            // A page that has come since an earlier answer was lost shows the line already.
            BookOf(target).RemoveAll(known => known.message.id == entry.message.id);
            // At the front, since the next page is the one that follows the last entry.
            BookOf(target).Insert(0, entry);
            action?.Invoke(entry);
        }, error);

    /// <param name="failed">Hears <see cref="EntryClosed"/>.</param>
    public void Add_COMMENT(
        string target, string id, string text, int macro, Action<FORMAT>? action, Action<int>? failed = null) =>
        Ask(Signed(AboutReply("GUEST_BOOK_REPLY_ADD", target, id), text, macro), reply =>
        {
            if (reply.GetIntOrDefault("result") == EntryClosed)
            {
                failed?.Invoke(EntryClosed);
                return;
            }
            var comment = Written(reply.GetGSData("item"), text, macro);
            var comments = Find(target, id)?.comments;
            comments?.RemoveAll(known => known.id == comment.id);
            comments?.Add(comment);
            action?.Invoke(comment);
        });

    static FORMAT Written(AZData? receipt, string text, int macro) => new()
    {
        id = receipt?.GetString("id") ?? "DUMMY",
        time = receipt?.GetLong("ts") ?? TimeControl.GetUtcNow() * TimeSpan.MillisecondsPerSecond,
        info = User.me.info,
        desc = text,
        macro = macro,
    };

    public void EDIT_GUESTBOOK(string target, string id, string text, Action? @event) =>
        Ask(AboutEntry("GUEST_BOOK_MODIFY", target, id).SetEventAttribute("message", text), reply =>
        {
            Find(target, id)?.message.Edit(text, reply.GetLongOrDefault("result"));
            @event?.Invoke();
        });

    public void EDIT_COMMENT(string target, string id, string replyId, string text, Action? @event)
    {
        var request = AboutReply("GUEST_BOOK_REPLY_MODIFY", target, id).SetEventAttribute("replyId", replyId);
        Ask(request.SetEventAttribute("message", text), reply =>
        {
            var comment = Find(target, id)?.comments.Find(comment => comment.id == replyId);
            comment?.Edit(text, reply.GetLongOrDefault("last_ts"));
            @event?.Invoke();
        });
    }

    public void REMOVE_GUESTBOOK(string target, string id, Action? @event) =>
        Ask(AboutEntry("GUEST_BOOK_REMOVE", target, id), _ =>
        {
            BookOf(target).RemoveAll(entry => entry.message.id == id);
            @event?.Invoke();
        });

    public void REMOVE_COMMENT(string target, string id, string replyId, Action? @event) =>
        Ask(AboutReply("GUEST_BOOK_REPLY_REMOVE", target, id).SetEventAttribute("replyId", replyId), _ =>
        {
            Find(target, id)?.comments.RemoveAll(comment => comment.id == replyId);
            @event?.Invoke();
        });

    /// <summary>The player has seen all entries that are loaded or, with an id, the replies to one. He reads on meanwhile.</summary>
    public void NEW_CLEAR_GUESTBOOK(string id) =>
        AboutEntry("GUEST_BOOK_CLEAR_NEW", Me, id).SetEventAttribute("oldest", me.LastOrDefault()?.message.id ?? "").Send(_ => Recount());

    public static void Recount() => GameEvent.Publish(GameEvent.BEHAVIOUR.GUEST_BOOK_NEW_NOTICE_CHECK, count: 1);

    public override void GetMessages(ScriptMessage message)
    {
        if (message is not { ExtCode: "GUEST_BOOK_UPDATE", Data: { } news }) return;
        string id = news.GetString("ID") ?? "";
        string? reply = news.GetBooleanOrDefault("isReply") ? id : null;
        string entry = reply == null ? id : news.GetString("rootID") ?? "";
        if (news.GetBooleanOrDefault("isWrite")) NoteWritten(entry, reply);
        else NoteRemoved(entry, reply);
        Recount();
    }

    void NoteWritten(string entry, string? reply)
    {
        // A page that has come since, and may have been read, has marks of its own.
        if (Find(Me, entry) is { } known && (reply == null || known.comments.Exists(comment => comment.id == reply))) return;
        var mark = new_id.Find(known => known.id == entry);
        if (mark == null) new_id.Add(mark = new() { id = entry });
        if (reply != null) mark.comments.Add(reply);
    }

    void NoteRemoved(string entry, string? reply)
    {
        if (reply == null) me.RemoveAll(known => known.message.id == entry);
        else Find(Me, entry)?.Drop(reply);
        if (new_id.Find(known => known.id == entry) is not { } mark) return;
        if (reply != null) mark.comments.Remove(reply);
        if (reply == null || mark.comments.Count == 0) new_id.Remove(mark);
    }
}
