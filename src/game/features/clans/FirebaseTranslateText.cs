using Engine;

/// <summary>Translates what players write. No scene carries one yet, so no list offers a translation.</summary>
public abstract class FirebaseTranslateText : Component
{
    const long Interval = 3 * TimeSpan.TicksPerSecond;
    const int MostKept = 20;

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

    public static FirebaseTranslateText? Instance { get; private set; }

    static long Now => SyncTimeControl.Instance.date_time_now;

    protected override void Awake() => Instance = this;

    /// <summary>Asks for the translation; TRANSLATED_TEXT tells when it is in the item.</summary>
    protected abstract void Translate(ITEM item, string player_id);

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
            Translate(item ?? Add(message_id, text), GameSparksHelpers.GetPlayerID());
        }
    }

    ITEM Add(string id, string text)
    {
        if (items.Count >= MostKept) items.RemoveAt(0);
        items.Add(new() { id = id, language = Texts.Language, translated = text, timestamp = Now });
        return items[^1];
    }
}
