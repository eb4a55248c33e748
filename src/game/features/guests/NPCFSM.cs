using Engine;

namespace TOWN;

/// <summary>
/// A character that walks the town. It is in one state at a time, or in none while something else moves it.
/// </summary>
public class NPCFSM : Selectable
{
    /// <summary>Where its bubbles stand.</summary>
    public SceneObject ui = null!;
    [Runtime] public Animator animator = null!;
    /// <summary>On only in the states that answer a tap.</summary>
    public Collider collider = null!;
    public NPCMovement movement = null!;

    public NPCFSMState? Current { get; private set; }

    protected override void Awake() => attribute = Attribute.ONCELANDED | Attribute.LANDED;

    public void SetState(NPCFSMState? state)
    {
        Current?.Exit(this);
        Current = state;
        state?.Enter(this);
    }

    /// <summary>One tick, given by whoever keeps the character.</summary>
    public virtual void DoUpdate()
    {
        if (movement != null) movement.DoUpdate();
        Current?.Update(this);
    }

    public override void Select(bool long_press) => Current?.Select(this, long_press);

    public virtual void Init(int id) { }

    /// <summary>A line and a motion of its own, for a <see cref="GuestBehaviour"/>.</summary>
    public virtual GuestActionData? GetAction(int id) => null;
    /// <summary>What it says in front of a building.</summary>
    public virtual GuestActionData? GetBuildingAction(int id, int type) => null;
    /// <summary>What it says while it uses a service building.</summary>
    public virtual GuestActionData? GetServiceAction(int id, int type) => null;
}

/// <summary>The numbers under which a guest's script keeps its lines.</summary>
public static class GuestBehaviour
{
    public const int Beach = 7, Idle = 8, Touch = 10;
}
