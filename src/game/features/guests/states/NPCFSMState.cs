using Engine;
using static TOWN.NPCFSMStateType;

namespace TOWN;

public enum NPCFSMStateType
{
    ENTER, FREE, GOTO, IDLE, MOVE, PATROL, SERVICE, ORDER, HEART, STATUS, FACILITY, KICK, TOUCH, EXIT, BLUEPRINT,
    SWIM_ENTER, SWIM_EXIT, SWIM_MOVE, SWIM_IDLE, SERVICE_KAYAK, SERVICE_SNORKELING, BEACH_MOVE, BEACH_IDLE, LACK,
    OUTBREAK, IDLE_ON_BEACH, CHEER,
}

/// <summary>One stay of one character in a state. Any of its operations may set the next state.</summary>
public abstract class NPCFSMState
{
    protected const float WalkSpeed = .8f;
    /// <summary>A line follows the gesture that goes with it.</summary>
    const float SpeechDelay = 1.6f;

    protected static TownGlobalSetting.GUEST Settings => TownGlobalSetting.Instance.guest;

    public abstract NPCFSMStateType Type { get; }

    public abstract void Enter(NPCFSM machine);
    public abstract void Exit(NPCFSM machine);
    public abstract void Update(NPCFSM machine);

    public virtual void Save(NPCFSM machine) { }
    public virtual void Load(NPCFSM machine) { }
    public virtual void Select(NPCFSM machine, bool long_press) { }
    public virtual SceneObject? GetPopup() => null;
    public virtual void OpenPopup(NPCFSM machine, SceneObject popup) { }

    /// <summary>Sends a guest to a service building; false when there is none for it.</summary>
    protected static bool SeekService(NPCFSM machine) => machine is NPCGuest guest && GuestHelper.GotoService(0, guest);

    protected static void SeekServiceOrStroll(NPCFSM machine)
    {
        if (!SeekService(machine)) machine.SetState(new NPCFSMStateMove());
    }

    protected static void StandStill(NPCFSM machine)
    {
        machine.movement.Stop();
        machine.animator.SetFloat("speed", 0);
    }

    /// <summary>Starts a motion, and tells when it will have played once.</summary>
    protected static double Perform(NPCFSM machine, string motion)
    {
        machine.animator.Play(motion);
        machine.animator.Advance(0);
        return Time.Now + machine.animator.State.Length;
    }

    protected static void Say(NPCFSM machine, GuestActionData action)
    {
        if (Bubble(machine, "script") is NPCScript bubble) bubble.Set(action.script, action.type, false, SpeechDelay);
    }

    protected static NPCWidget? Bubble(NPCFSM machine, string name) =>
        SceneTownWidget.Instance.Add(name, machine.Object, machine.ui);

    protected static void RemoveBubble(NPCFSM machine) => SceneTownWidget.Instance.Remove(machine.Object);

    protected static void AnswerTap(NPCFSM machine)
    {
        if (SceneTown.Instance.tutorialEscLock) return;
        machine.movement.Stop();
        machine.SetState(new NPCFSMStateTouch());
        SceneTown.BuildingLandUnselect();
    }
}

public static class NPCFSMStateFactory
{
    public static NPCFSMState? Create(NPCFSMStateType type) => type switch
    {
        ENTER => new NPCFSMStateEnter(),
        GOTO => new NPCFSMStateGoto(null, -1),
        IDLE => new NPCFSMStateIdle(),
        MOVE => new NPCFSMStateMove(),
        PATROL => new NPCFSMStatePatrol(),
        HEART => new NPCFSMStateHeart(),
        KICK => new NPCFSMStateKick(0),
        // Guests do not leave: one who is told to looks at the sea instead.
        EXIT or IDLE_ON_BEACH => new NPCFSMStateIdleOnBeach(),
        _ => null,
    };
}

public static class NPCFSMStateUtility
{
    public static bool IsService(NPCFSMStateType type) => type is SERVICE or SERVICE_KAYAK or SERVICE_SNORKELING;
}
