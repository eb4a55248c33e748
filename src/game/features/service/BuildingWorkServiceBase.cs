namespace TOWN;

/// <summary>A building that serves guests.</summary>
public class BuildingWorkServiceBase : BuildingWork
{
    public ServiceSlotBase[] slots = [];

    /// <summary>Frees the place of a guest who has left.</summary>
    public virtual void Exit(ServiceSlotBase slot) => slot.guest = null;

    /// <summary>Before it is stored or rebuilt.</summary>
    public void SendGuestsAway()
    {
        foreach (var slot in slots.Where(slot => slot.guest != null))
        {
            SceneTownActions.Instance.ExitGuest(slot.guest!);
            Exit(slot);
        }
    }
}
