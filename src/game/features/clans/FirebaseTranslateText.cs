using AzureClient;
using Engine;

/// <summary>
/// Has what other players have written translated, and keeps the last translations, so that a list can turn each message
/// back and forth. They come from the back end as news for the player.
/// </summary>
public class FirebaseTranslateText : Singleton<FirebaseTranslateText>
{
    /// <summary>Seconds between two requests, and after which one without an answer may be repeated.</summary>
    public int interval = 3;
    /// <summary>The most that are kept.</summary>
    public int count = 20;

    [Runtime] public bool initialize;
    /// <summary>The player whose translations are watched for.</summary>
    string _player = "";

    readonly List<ITEM> items = [];
    long send_timestamp;
    RealtimeDatabase.Watch? ref_translate_text;

    public class ITEM
    {
        public string id = "", language = "";
        /// <summary>The text as it was written, until the translation has come.</summary>
        public string translated = "";
        public bool success, show = true;
        public long timestamp;
    }

    static long Now => SyncTimeControl.Instance.date_time_now;

    /// <summary>Once the player has signed in, and again when another island has been opened.</summary>
    public void Initialize()
    {
        string player = GameSparksHelpers.GetPlayerID();
        if (initialize && player == _player) return;
        _player = player;
        ref_translate_text?.Dispose();
        // The last one is told, too: it may be there before the first look at the path.
        ref_translate_text = RealtimeDatabase.Instance.Listen($"users/{player}", 1, HandleValueChanged);
        ref_translate_text.Pause = RealtimeDatabase.OnlyAfterCalls;
        initialize = true;
    }

    void HandleValueChanged(RealtimeDatabase.CHANGE change, RealtimeDatabase.CHILD news)
    {
        if (change == RealtimeDatabase.CHANGE.REMOVED || Find(news.Value.GetString("id") ?? "") is not { } item) return;
        item.translated = news.Value.GetString("translated") ?? "";
        item.success = true;
        GameEvent.Publish(GameEvent.BEHAVIOUR.TRANSLATED_TEXT);
    }

    public void Translate(string value, string language, string player_id, string message_id)
    {
        if (items.Count >= count) items.RemoveAt(0);
        items.Add(new() { id = message_id, language = language, translated = value, timestamp = Now });
        Translate(items[^1], player_id);
    }

    public void Translate(ITEM item, string player_id)
    {
        Initialize();
        send_timestamp = Now;
        RealtimeDatabase.Instance.Call(AzureSettings.PreviewBuild ? "preview_translate_text" : "live_translate_text",
            new AZRequestData().AddString("value", item.translated).AddString("language", item.language)
                .AddString("player_id", player_id).AddString("message_id", item.id), failed: () => Forget(item));
    }

    /// <summary>The message can be asked for again.</summary>
    void Forget(ITEM item)
    {
        if (item.success) return;
        items.Remove(item);
        UIToast.Message(Localization.Get("net.no_answer"));
        GameEvent.Publish(GameEvent.BEHAVIOUR.TRANSLATED_TEXT);
    }

    bool IsPast(long timestamp) => Now - timestamp >= interval * TimeSpan.TicksPerSecond;

    public bool Avaliable() => IsPast(send_timestamp);
    public bool CheckItemTimeout(ITEM? item) => item != null && IsPast(item.timestamp);

    static string Language => GameDatabaseLanguage.LANGUAGES_ISO[GameDatabaseLanguage.GetCurrentLanguageEnum()];

    /// <summary>What was translated before the player chose another language counts as untranslated.</summary>
    public ITEM? Find(string id)
    {
        string language = Language;
        return items.Find(item => item.id == id && item.language == language);
    }

    public bool HasData(string id) => Find(id) != null;
    public bool IsSuccess(string id) => Find(id) is { success: true };
    public bool IsShow(string id) => Find(id) is { success: true, show: true };
    public string GetString(string id, string value) => IsShow(id) ? Find(id)!.translated : value;

    /// <summary>The player has pressed the button of a message: translates it, or turns it back and forth.</summary>
    public void Toggle(string message_id, string text)
    {
        var item = Find(message_id);
        if (item is { success: true }) item.show = !item.show;
        else if (CheckItemTimeout(item)) Translate(item!, GameSparksHelpers.GetPlayerID());
        else if (item == null && Avaliable())
            Translate(text, Language, GameSparksHelpers.GetPlayerID(), message_id);
        else UIToast.Message(Localization.Get("484 Please try again shortly."));
    }
}
