using Engine;

/// <summary>Keeps the translations of what other players have written.</summary>
public class FirebaseTranslateText : Singleton<FirebaseTranslateText>
{
    const long Interval = 3 * TimeSpan.TicksPerSecond;
    const int MostKept = 20;

    [Runtime] public bool initialize;
    /// <summary>
    /// Fills an item for a player, and then publishes TRANSLATED_TEXT. There is none yet, so no list offers to
    /// translate.
    /// </summary>
    [Runtime] public Action<ITEM, string>? translator;

    readonly List<ITEM> items = [];
    long send_timestamp;

    public class ITEM
    {
        public string id = "", language = "";
        /// <summary>The text as it was written, until the translation has come.</summary>
        public string translated = "";
        public bool success, show = true;
        public long timestamp;
    }

    static long Now => SyncTimeControl.Instance.date_time_now;

    public void Initialize() => initialize = true;
    public ITEM? Find(string id) => items.Find(item => item.id == id);

    /// <summary>The player has pressed the button of a message: translates it, or turns it back and forth.</summary>
    public void Toggle(string message_id, string text)
    {
        var item = Find(message_id);
        if (item is { success: true }) item.show = !item.show;
        else if (Now - (item?.timestamp ?? send_timestamp) < Interval) UIToast.Message(Localization.Get("484"));
        else
        {
            send_timestamp = Now;
            translator!(item ?? Add(message_id, text), GameSparksHelpers.GetPlayerID());
        }
    }

    ITEM Add(string id, string text)
    {
        if (items.Count >= MostKept) items.RemoveAt(0);
        items.Add(new() { id = id, language = Texts.Language, translated = text, timestamp = Now });
        return items[^1];
    }
}
