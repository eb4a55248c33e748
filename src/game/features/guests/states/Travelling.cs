using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// What coming and going share: the walk along the pier with a suitcase, and the whirl at its inner end.
/// </summary>
static class Travel
{
    public const float Seconds = 5, WhirlSeconds = 1 / 3f;

    const float Gait = .8f;

    public static Guest Gate => SceneTown.Instance.guest;

    public static void Begin(NPCFSM machine, Vector3 from, Quaternion facing, Vector3 to)
    {
        machine.movement.Enable = false;
        machine.animator.Play("carrier");
        machine.animator.SetFloat("speed", Gait);
        machine.Object.WorldPosition = from;
        machine.Object.WorldRotation = facing;
        machine.Object.MoveTo(to, Seconds).Eased(Ease.Linear);
    }

    public static void Whirl(NPCFSM machine)
    {
        SceneTownFX.Instance.Add(machine.Object, "Tornado_Straight", "etc");
        machine.animator.Play("change");
    }

    public static void EndWhirl(NPCFSM machine) => SceneTownFX.Instance.Remove(machine.Object);
}

/// <summary>A new guest comes into the town.</summary>
public class NPCFSMStateEnter : NPCFSMState
{
    BehaviourTree sequence = null!;

    public override NPCFSMStateType Type => NPCFSMStateType.ENTER;

    public override void Enter(NPCFSM machine)
    {
        var guest = (NPCGuest)machine;
        var start = Travel.Gate.EnterStart;
        guest.busy = true;
        Travel.Begin(guest, start.WorldPosition, start.WorldRotation, Travel.Gate.EnterEnd.WorldPosition);
        double time = Time.Now + Travel.Seconds;
        sequence = new(
            Do.Until(() => Time.Now >= time),
            Do.Call(() => Travel.Whirl(guest)),
            Do.Wait(Travel.WhirlSeconds),
            Do.Call(() =>
            {
                Travel.EndWhirl(guest);
                guest.busy = false;
                SeekServiceOrStroll(guest);
            }),
            Do.Terminate());
        Travel.Gate.Enter(guest);
    }

    public override void Update(NPCFSM machine) => sequence.Tick();
    public override void Exit(NPCFSM machine) { }
}
