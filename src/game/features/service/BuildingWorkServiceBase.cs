namespace TOWN;

/// <summary>A building that serves guests.</summary>
public class BuildingWorkServiceBase : BuildingWork
{
    public ServiceSlotBase[] slots = [];
}
