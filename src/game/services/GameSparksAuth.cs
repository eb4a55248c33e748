using Engine;

/// <summary>The player's account. It is linked to no outside service.</summary>
public class GameSparksAuth : Component
{
    /// <summary>The id of the player who is logged in.</summary>
    public string token = "";

    public bool ContainsExternalIDs(string key1, string key2) => false;
}
