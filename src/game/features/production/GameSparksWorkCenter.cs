/// <summary>The work center, in which product buildings run without standing in the town. It holds none yet.</summary>
public class GameSparksWorkCenter : GameSparksItem
{
    public int GetCount(int id) => 0;
}
