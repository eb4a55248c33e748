/// <summary>The goods that friends have left to be taken. There are none.</summary>
public class GameSparksTake : GameSparksItem
{
    public readonly TAKE take = new();

    public class TAKE
    {
        public List<string> list = [];

        public bool HasID(string id) => list.Contains(id);
    }
}
