/// <summary>The player's clan. No clan can be joined yet, so there is no box for scrolls either.</summary>
public class GameSparksClans : GameSparksItem
{
    public bool IsJoinClan() => false;
    public string GetClanTag() => "";
    public void ADD_BOX(int id, int count, Action? callback) { }
}
