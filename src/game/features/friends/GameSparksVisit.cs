/// <summary>Visits to other players' towns. None can be made yet.</summary>
public static class GameSparksVisit
{
    /// <summary>The next town that loads is the player's own again.</summary>
    public static bool isReturnToHome;
}
