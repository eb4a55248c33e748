using R3;

public partial struct GameEvent
{
    /// <summary>The picture of the player with this id is another one now.</summary>
    public static readonly Subject<string> onProfileManagerUpdate = new();
    /// <summary>The linked picture of the player with this id has been fetched.</summary>
    public static readonly Subject<string> onProfileDownloadCompleted = new();
}
