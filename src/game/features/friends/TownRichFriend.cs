namespace TOWN;

/// <summary>The friends that every player has from the start. There is none yet.</summary>
public class TownRichFriend : DesignAsset<TownRichFriend>
{
    public static bool IsFirst(string player_id) => false;
}
