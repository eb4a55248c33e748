using Engine;

namespace TOWN;

/// <summary>A short complaint. Nothing gives a guest cause for one.</summary>
/// <param name="action">Which of its scripts it plays.</param>
/// <param name="onIdle">Called in every tick once it is over, until the state is changed.</param>
public class NPCFSMStateLack(int action, Action? onIdle) : NPCFSMState
{
    const float Seconds = 2;

    double time;

    public override NPCFSMStateType Type => NPCFSMStateType.LACK;

    public override void Enter(NPCFSM machine)
    {
        machine.collider.Enabled = false;
        machine.movement.Enable = false;
        time = Time.Now + Seconds;
        if (machine.GetAction(action) is not { } complaint) return;
        machine.animator.Play(complaint.motion);
        Say(machine, complaint);
        if (complaint.lookat) machine.Object.Forward = SceneTown.Instance.goCamera.Forward with { Y = 0 };
    }

    public override void Update(NPCFSM machine)
    {
        if (Time.Now >= time) onIdle?.Invoke();
    }

    public override void Exit(NPCFSM machine)
    {
        machine.collider.Enabled = false;
        RemoveBubble(machine);
    }
}
