using Engine;

namespace TOWN;

/// <summary>The place of one guest in a service building.</summary>
public class ServiceSlotBase : Component
{
    [Runtime] public NPCGuest? guest;
}
