using Engine;

namespace TOWN;

/// <summary>A guest walks back to the entrance and leaves. Nothing sends one away.</summary>
public class NPCFSMStateExit : NPCFSMStateWalk
{
    public enum STATE { GOTO, EXIT, SCORE }

    const float GateReach = 5;

    public STATE state;

    BehaviourTree sequence = null!;
    /// <summary>When it has reached the ship.</summary>
    double time;

    public override NPCFSMStateType Type => NPCFSMStateType.EXIT;

    public override void Enter(NPCFSM machine)
    {
        ((NPCGuest)machine).busy = true;
        USER.Archive.Instance.GuestRemove(machine.ID);
        sequence = new(
            Do.Call(() => WalkToGate(machine)),
            Do.Until(() => arrived),
            Do.Call(machine.movement.ClearEvents),
            Do.Call(() => Travel.Whirl(machine)),
            Do.Wait(Travel.WhirlSeconds),
            Do.Call(() => RideOut(machine)),
            Do.Until(() => Time.Now >= time),
            Do.Call(() => SetState(machine, STATE.SCORE)),
            Do.Terminate());
    }

    public override void Update(NPCFSM machine) => sequence.Tick();

    public void SetState(NPCFSM machine, STATE state)
    {
        this.state = state;
        if (state == STATE.SCORE) GuestEvent.onExitTown.OnNext((NPCGuest)machine);
    }

    /// <summary>The same steps without their motions.</summary>
    public void UpdateState(NPCFSM machine)
    {
        if (state == STATE.GOTO && arrived)
        {
            machine.movement.ClearEvents();
            SetState(machine, STATE.EXIT);
        }
        else if (state == STATE.EXIT && Time.Now >= time) SetState(machine, STATE.SCORE);
    }

    void WalkToGate(NPCFSM machine)
    {
        Navigation.Nearest(Travel.Gate.EnterEnd.WorldPosition, GateReach, out target);
        machine.animator.Play("locomotion");
        Walk(machine);
        machine.movement.onReset = Renew;
    }

    void RideOut(NPCFSM machine)
    {
        var end = Travel.Gate.EnterEnd;
        var back = end.WorldRotation * Turn.FromAngles(new(0, 180, 0));
        Travel.EndWhirl(machine);
        Travel.Begin(machine, end.WorldPosition, back, Travel.Gate.EnterStart.WorldPosition);
        time = Time.Now + Travel.Seconds;
    }
}
