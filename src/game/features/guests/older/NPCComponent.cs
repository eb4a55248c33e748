namespace TOWN;

public enum NPCComponentType { SERVICE_ORDER, SERVICE_SCRIPT }

/// <summary>A piece of behaviour that could be hung on a guest. No guest carries one.</summary>
public abstract class NPCComponent
{
    public bool onStart;

    public abstract NPCComponentType Type { get; }

    public virtual void Awake(NPCGuest guest) { }
    public virtual void Start(NPCGuest guest) { }
    public virtual void Destroy(NPCGuest guest) { }

    public virtual void Update(NPCGuest guest)
    {
        if (onStart) return;
        Start(guest);
        onStart = true;
    }
}

public class NPCComponentServiceOrder : NPCComponent
{
    public override NPCComponentType Type => NPCComponentType.SERVICE_ORDER;
}

public class NPCComponentServiceScript : NPCComponent
{
    public override NPCComponentType Type => NPCComponentType.SERVICE_SCRIPT;
}

public static class NPCComponentFactory
{
    public static NPCComponent? Create(NPCComponentType type) => type switch
    {
        NPCComponentType.SERVICE_ORDER => new NPCComponentServiceOrder(),
        NPCComponentType.SERVICE_SCRIPT => new NPCComponentServiceScript(),
        _ => null,
    };
}
