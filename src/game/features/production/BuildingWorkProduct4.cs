namespace TOWN;

/// <summary>A building with a production queue. It makes nothing yet.</summary>
public class BuildingWorkProduct4 : BuildingWorkFactoryBase
{
    public CAPACITY slot_capacity = new();
}
