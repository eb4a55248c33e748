namespace TOWN;

/// <summary>A factory with work slots. It makes nothing yet.</summary>
public class BuildingWorkFactory : BuildingWorkFactoryBase
{
    public CAPACITY capacity = new();
}

/// <summary>The slots that a building has, and that it can ever have.</summary>
[Engine.Record]
public class CAPACITY
{
    public int count, total;
}
