using ECS;

namespace TOWN.ECS.Service;

public class Guest(NPCGuest value) : IComponent { public NPCGuest guest = value; }
public struct Script(GuestBuildingScriptData _data) : IComponent { public GuestBuildingScriptData data = _data; }

public class Order : IComponent
{
    public List<(int, int)> request = [];
    public bool take;
}

/// <summary>Only holds the group of guests with an order.</summary>
public class ServiceOrderSystem : ComponentSystem
{
    [InjectTuple] public readonly ComponentArray<Guest> guests = null!;
    [InjectTuple] public readonly ComponentArray<Order> orders = null!;
}

/// <summary>Only holds the group of guests with something to say.</summary>
public class ServiceScriptSystem : ComponentSystem
{
    [InjectTuple] public readonly ComponentArray<Guest> guests = null!;
    [InjectTuple] public readonly ComponentArray<Script> scripts = null!;
}
