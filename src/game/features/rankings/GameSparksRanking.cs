/// <summary>The rankings of towns.</summary>
public partial class GameSparksRanking : GameSparksItem
{
    /// <summary>Reports the town experience of a map; the callback runs when the server has answered, so never.</summary>
    public virtual void SET_TOWNRANK2(int map_id, Action? callback = null) { }
}
