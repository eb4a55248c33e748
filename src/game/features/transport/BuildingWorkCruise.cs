namespace TOWN;

/// <summary>The cruise port. No ship calls yet.</summary>
public class BuildingWorkCruise : BuildingWork
{
    public enum STATE { NONE, WAIT, TRAVEL }

    public STATE state;
    /// <summary>When the state began, in ticks of the server's clock.</summary>
    public long time;
    public BOX[] boxs = [];

    public class BOX
    {
        public ITEM item = new();
    }

    /// <summary>So many of an asset are delivered, of a total asked for.</summary>
    public class ITEM
    {
        public int id, count, total;
    }
}
