/// <summary>The pieces from which buildings are put together. None can be collected yet.</summary>
public class GameSparksBuildingShard : GameSparksItem
{
    public int GetCount(int id) => 0;
    public void AddCount(int id, int count) { }
}
