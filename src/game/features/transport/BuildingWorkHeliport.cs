using Engine;

namespace TOWN;

/// <summary>The heliport. No guest lands there yet.</summary>
public class BuildingWorkHeliport : BuildingWork
{
    [Runtime] public NPCGuest? vip_guest;
    /// <summary>The next selection is meant for the guest, not for the building.</summary>
    [Runtime] public bool npc_selected;
}
