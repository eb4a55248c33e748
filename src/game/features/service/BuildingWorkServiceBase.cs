namespace TOWN;

/// <summary>A building that serves guests.</summary>
public class BuildingWorkServiceBase : BuildingWork
{
    public ServiceSlotBase[] slots = [];

    /// <summary>Frees the place of a guest who has left.</summary>
    public virtual void Exit(ServiceSlotBase slot) => slot.guest = null;
}
