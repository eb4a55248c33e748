/// <summary>The player's clan. No clan can be joined yet, so there is no box for scrolls either.</summary>
public class GameSparksClans : GameSparksItem
{
    /// <summary>From how many of a quest's missions a slot draws; 0 is all.</summary>
    public static int mission_count;

    public bool IsJoinClan() => false;
    public string GetClanTag() => "";
    public void ADD_BOX(int id, int count, Action? callback) { }
}
