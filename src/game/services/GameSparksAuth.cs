using Engine;

/// <summary>The player's account. It is linked to no outside service.</summary>
public class GameSparksAuth : Component
{
    /// <summary>The id of the player who is logged in.</summary>
    public string token = "";
    /// <summary>The code by which friends find the player.</summary>
    public string private_tag = "";

    public bool ContainsExternalIDs(string key1, string key2) => false;
}
