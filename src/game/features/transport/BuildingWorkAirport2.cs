namespace TOWN;

/// <summary>The airport. It stays closed.</summary>
public class BuildingWorkAirport2 : BuildingWork
{
    public enum STATE { CLOSE, READY, DELIVERY, REWARD, BONUS_REWARD }

    public STATE state;
    public BOX[] boxs = [];

    public class BOX
    {
        public bool open;
        public ITEM recipe = new();
    }

    /// <summary>So many of an asset are delivered, of a total asked for.</summary>
    public class ITEM
    {
        public int id, count, total;
    }
}
