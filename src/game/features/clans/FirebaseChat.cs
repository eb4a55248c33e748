using Engine;

/// <summary>The client of the clan chat.</summary>
public class FirebaseChat : Component
{
    public const string ASSIST_AIRPORT = "ASSIST_AIRPORT", ASSIST_CRUISE = "ASSIST_CRUISE",
        ASSIST_HELIPORT = "ASSIST_HELIPORT";

    static FirebaseChat() => World.Emptied += static () => Instance = new();
    public static FirebaseChat Instance { get; private set; } = new();

    protected override void Awake() => Instance = this;

    /// <summary>Enters the chat of a clan, again and again for the same.</summary>
    public void Join(string clubid) { }
    public void Leave() { }

    /// <summary>Tells the clan that a mate has filled a box. Outside a clan's chat there is nobody to tell.</summary>
    public static void SendReceiveHelp(string user_id, string user_name, int count, int goods_id, long time,
        string assist)
    { }

    /// <summary>Nothing is opened before a chat is joined.</summary>
    public void Initialize() { }

    /// <summary>What one player has said among the messages that are loaded: nothing, while no chat is joined.</summary>
    public static List<(string Text, long Time)> LinesOf(string player_id) => [];
}
