using AzureClient;
using Engine;

/// <summary>
/// Shortens a clan's chat to its newest posts. The back end lets the clan's managers do so.
/// </summary>
public class FirebaseRealtimeDatabaseRemover : Component
{
    const int WindowId = 123456, MostKept = 10;
    const float Width = 300, Height = 400;
    const string REF_MESSAGE_ALL = "team_chat", REF_DEFAUT = "default", REF_TIMESTAMP = "timestamp";

    /// <summary>The line to the back end is there.</summary>
    bool initialize;
    RealtimeDatabase? realtime_database;
    string club_code = "";

    protected override void Start() => club_code = GameSparksContents.Instance.clans.GetClanTag();

    protected override void Update() => DebugGui.Window(WindowId, "Login",
        new((DebugGui.Screen.X - Width) / 2, (DebugGui.Screen.Y - Height) / 2, Width, Height), Fill);

    void Fill()
    {
        Step(() => DebugGui.Label($"Initialize : {initialize}"), () => initialize = AZ.Available && RealtimeDatabase.Instance != null);
        if (!initialize) return;
        Step(() => DebugGui.Label($"Realtime Database : {realtime_database != null}"), () => realtime_database = RealtimeDatabase.Instance);
        Step(() => club_code = DebugGui.TextField(club_code), () =>
        {
            if (realtime_database != null) realtime_database.Read($"{REF_MESSAGE_ALL}/{club_code}/{REF_DEFAUT}", Prune);
        });
    }

    static void Step(Action what, Action send) => DebugGui.Row(() =>
    {
        what();
        if (DebugGui.Button("Send")) send();
    });

    void Prune(List<RealtimeDatabase.CHILD>? found)
    {
        foreach (var post in (found ?? []).OrderByDescending(post => post.Value.GetNumber(REF_TIMESTAMP) ?? 0).Skip(MostKept))
            realtime_database!.Call(FirebaseChat.Stage + "_call_remove_chat",
                new AZRequestData().AddString("id", post.Key).AddNumber("type", (int)GameSparksClans.CHAT_TYPE.MESSAGE));
    }
}
