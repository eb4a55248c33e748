using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>What the states share in which a character walks to a target.</summary>
public abstract class NPCFSMStateWalk : NPCFSMState
{
    const float DegreesASecond = 360, GaitDamping = .1f, RenewSeconds = 2, GroundReach = 100;
    const int Priorities = 50;

    public Vector3 target;
    public bool arrived;
    public float speed = WalkSpeed;

    double next_update_time;

    public override void Exit(NPCFSM machine) => machine.movement.ClearEvents();

    /// <summary>Sets out for <see cref="target"/>. One who finds no ground to stand on has arrived at once.</summary>
    protected void Walk(NPCFSM machine)
    {
        var movement = machine.movement;
        movement.onStop = _ => Halt(machine);
        movement.onSlow = _ =>
        {
            if (!arrived) MatchGait(machine);
        };
        movement.onMove = _ =>
        {
            if (Time.Now >= next_update_time) Renew(movement);
            MatchGait(machine);
        };
        movement.Enable = true;
        if (!movement.agent.OnGround) movement.Warp(machine.Object.WorldPosition, GroundReach);
        arrived = !movement.agent.OnGround;
        if (arrived) return;
        Renew(movement);
        movement.Play(speed, DegreesASecond, true);
        movement.agent.Priority = Dice.Range(0, Priorities);
    }

    protected void Renew(NPCMovement movement)
    {
        movement.SetDestination(target);
        next_update_time = Time.Now + RenewSeconds;
    }

    protected virtual void OnArrived() { }

    void Halt(NPCFSM machine)
    {
        if (arrived) return;
        arrived = true;
        machine.animator.SetFloat("speed", 0);
        OnArrived();
    }

    static void MatchGait(NPCFSM machine)
    {
        float pace = machine.movement.agent.Velocity.Length();
        machine.animator.SetFloat("speed", pace, GaitDamping, TimeControl.deltaTime);
    }
}

/// <summary>Walks to the slot that is held for it, and takes it.</summary>
public class NPCFSMStateGoto : NPCFSMStateWalk
{
    public readonly BuildingWorkServiceBase? work;
    public readonly int slot;

    public NPCFSMStateGoto(BuildingWork? work, int slot, float speed = WalkSpeed)
    {
        this.work = work as BuildingWorkServiceBase;
        this.slot = slot;
        this.speed = speed;
    }

    public override NPCFSMStateType Type => NPCFSMStateType.GOTO;

    /// <summary>Spares it the rest of the way.</summary>
    public void Arrive() => arrived = true;

    public override void Enter(NPCFSM machine)
    {
        ((NPCGuest)machine).busy = true;
        machine.animator.Play("locomotion");
        FindDoor(machine);
        Walk(machine);
        machine.movement.onReset = movement =>
        {
            FindDoor(machine);
            Renew(movement);
        };
    }

    // The door lies on the building's own tiles, where nobody can walk; and the building may have been moved.
    void FindDoor(NPCFSM machine) =>
        target = work != null ? GuestHelper.GroundNear(work.GetDestination(slot)) : machine.Object.WorldPosition;

    public override void Update(NPCFSM machine)
    {
        var guest = (NPCGuest)machine;
        if (work == null) guest.Exit();
        else if (arrived) guest.Enter(work, slot);
        else arrived = machine.movement.IsStoppingDistance() || machine.movement.IsInvalidedPath();
    }

    public override void Exit(NPCFSM machine)
    {
        ((NPCGuest)machine).busy = false;
        base.Exit(machine);
    }
}

/// <summary>Strolls to any place, and looks for a service building from there.</summary>
public class NPCFSMStateMove : NPCFSMStateWalk
{
    public override NPCFSMStateType Type => NPCFSMStateType.MOVE;

    public override void Enter(NPCFSM machine)
    {
        target = GuestHelper.Somewhere();
        machine.collider.Enabled = true;
        machine.animator.Play("locomotion");
        Walk(machine);
    }

    public override void Update(NPCFSM machine)
    {
        if (!arrived) arrived = machine.movement.IsInvalidedPath() || machine.movement.agent.Stale;
        else if (!SeekService(machine)) machine.SetState(new NPCFSMStateIdle());
    }

    public override void Exit(NPCFSM machine)
    {
        machine.collider.Enabled = false;
        base.Exit(machine);
    }

    public override void Select(NPCFSM machine, bool long_press)
    {
        if (machine is not NPCGuest { touch_to_talk: false }) AnswerTap(machine);
    }
}

/// <summary>Goes from place to place for good, with a pause at each; after the first it sometimes runs.</summary>
public class NPCFSMStatePatrol : NPCFSMStateWalk
{
    const float RunSpeed = 3, ShortestPause = 1, LongestPause = 5;
    const int MostLegs = 4;

    /// <summary>When the pause ends.</summary>
    double time;
    /// <summary>Legs that are left.</summary>
    int count;

    public override NPCFSMStateType Type => NPCFSMStateType.PATROL;

    public void Reset()
    {
        target = GuestHelper.Somewhere();
        arrived = false;
        time = 0;
        speed = WalkSpeed;
    }

    public override void Enter(NPCFSM machine)
    {
        count = Dice.Range(1, MostLegs + 1);
        Reset();
        machine.animator.Play("locomotion");
        Walk(machine);
        machine.movement.onReset = Renew;
    }

    protected override void OnArrived() => time = Time.Now + Dice.Range(ShortestPause, LongestPause);

    public override void Update(NPCFSM machine)
    {
        if (!arrived || Time.Now < time) return;
        if (--count < 1)
        {
            machine.SetState(new NPCFSMStatePatrol());
            return;
        }
        Reset();
        if (Dice.Value > .5f) speed = RunSpeed;
        Walk(machine);
    }
}

public class NPCFSMStateHeart : NPCFSMStatePatrol;

/// <summary>Wanders under a countdown after its order was refused.</summary>
/// <param name="time">The end of the wait, in ticks of the server's clock.</param>
public class NPCFSMStateKick(long time) : NPCFSMStatePatrol
{
    public enum STATE { PATROL, SCRIPT }

    public const long Duration = 20 * TimeSpan.TicksPerMinute;

    public long kick_time = time;
    public STATE state;

    public override NPCFSMStateType Type => NPCFSMStateType.KICK;

    public override void Enter(NPCFSM machine)
    {
        base.Enter(machine);
        SetState(machine, STATE.PATROL);
    }

    public void SetState(NPCFSM machine, STATE state)
    {
        this.state = state;
        RemoveBubble(machine);
        if (state != STATE.PATROL) return;
        Reset();
        machine.animator.CrossFade("locomotion", .15f);
        Walk(machine);
        if (USER.User.current.own) ShowCountdown((NPCGuest)machine);
    }

    void ShowCountdown(NPCGuest guest)
    {
        var pivot = guest.accessory.GetTransform(NPCItem.PART.ROOT);
        var badge = SceneTownWidget.Instance.Add("service_kick", guest.Object, pivot, _ => Choose());
        if (badge is not NPCServiceKick countdown) return;
        countdown.time = kick_time;
        countdown.duration = Duration;

        void Choose() => SceneTown.Instance.BuildingSelect(guest, false, true);
    }

    public override void Update(NPCFSM machine)
    {
        if (SyncTimeControl.Instance.date_time_now >= kick_time)
        {
            ActionGuestKick.Instance!.Remove((NPCGuest)machine);
            machine.SetState(new NPCFSMStateIdle());
        }
        else if (state == STATE.PATROL && arrived) SetState(machine, STATE.PATROL);
    }

    public override void Exit(NPCFSM machine)
    {
        RemoveBubble(machine);
        base.Exit(machine);
    }

    public override void Select(NPCFSM machine, bool long_press) =>
        UIPopupRoot.Instance.Open("town_guest", (long)machine.ID);
}
