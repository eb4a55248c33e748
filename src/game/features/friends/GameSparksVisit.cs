using Engine;

/// <summary>Takes the player to other towns. None can be visited yet.</summary>
public class GameSparksVisit : Component
{
    /// <summary>The town that is being visited; its id is empty at home.</summary>
    public static readonly VISIT data = new();
    /// <summary>The next town that loads is the player's own again.</summary>
    public static bool isReturnToHome;
    /// <summary>When the visited stalls may next be loaded, in ticks of the server's clock.</summary>
    public static long refresh_time;

    public class VISIT
    {
        public string id = "", name = "";

        public void Reset() => id = name = "";
    }
}
