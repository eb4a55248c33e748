/// <summary>The player's friends. Nobody can become one yet.</summary>
public class GameSparksFriends : GameSparksItem
{
    public int GetOnlineFriendCount() => 0;
}
