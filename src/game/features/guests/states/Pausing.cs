using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A pause between two walks: a look at a building or at the sea, a small act, or nothing.</summary>
public class NPCFSMStateIdle : NPCFSMState
{
    public enum STATE { IDLE_ON_BEACH, LOOK, PLAY, FINISH, GOTO }

    const int PlayWeight = 5, LookWeight = 25, BeachWeight = 25, Passing = 4;
    const float ShortestPause = 2, LongestPause = 5, TurnSeconds = .3f, LookSeconds = .6f, FinishSeconds = 1.5f;
    const float Fade = .5f;

    static readonly Collider[] hits = new Collider[10];

    public float radius = 2;
    public STATE state;

    /// <summary>When the present step ends.</summary>
    double time;
    /// <summary>The building that it has noticed, and what it has to say of it.</summary>
    BuildingWork? work;
    GuestActionData? action;

    public override NPCFSMStateType Type => NPCFSMStateType.IDLE;

    public override void Enter(NPCFSM machine)
    {
        machine.collider.Enabled = true;
        StandStill(machine);
        time = Time.Now + Dice.Range(ShortestPause, LongestPause);
        var pastimes = new Chances<STATE>();
        pastimes.Push(PlayWeight, STATE.PLAY);
        if (SceneTown.done && FindBuilding(machine)) pastimes.Push(LookWeight, STATE.LOOK);
        if (FindSea(machine)) pastimes.Push(BeachWeight, STATE.IDLE_ON_BEACH);
        state = pastimes.Get();
        if (state == STATE.LOOK)
        {
            time = Time.Now + LookSeconds;
            machine.Object.TurnTowards(work!.Object.WorldPosition, TurnSeconds);
        }
        else if (state == STATE.PLAY && Dice.Value < .5f && machine.GetAction(GuestBehaviour.Idle) is { } act)
        {
            time = Perform(machine, act.motion);
            if (Settings.idle_script_rate > Dice.Range(0, 100)) Say(machine, act);
        }
    }

    bool FindBuilding(NPCFSM machine)
    {
        int count = Physics.Touching(machine.Object.WorldPosition, radius, hits, Layers.Mask("Building"));
        work = count > 0 ? hits[Dice.Range(0, count)].Get<BuildingWork>() : null;
        Array.Clear(hits);
        action = work != null && work.building != null ? machine.GetBuildingAction(work.building.ID, Passing) : null;
        return action != null;
    }

    static bool FindSea(NPCFSM machine) =>
        SceneTown.Instance.grid.GetAreaFromPosition(machine.Object.WorldPosition)
            is KZMArea.SAND or KZMArea.BEACH or KZMArea.BEACH2;

    public override void Update(NPCFSM machine)
    {
        if (state == STATE.IDLE_ON_BEACH) machine.SetState(new NPCFSMStateIdleOnBeach());
        else if (Time.Now < time) return;
        else if (state == STATE.LOOK) Remark(machine, action!);
        else if (state == STATE.PLAY) Finish(machine);
        else SeekServiceOrStroll(machine);
    }

    void Remark(NPCFSM machine, GuestActionData remark)
    {
        state = STATE.PLAY;
        Say(machine, remark);
        if (remark.motion == "") return;
        machine.animator.CrossFade(remark.motion, Fade);
        machine.animator.Advance(Time.Delta);
        time = Time.Now + machine.animator.State.Length;
    }

    void Finish(NPCFSM machine)
    {
        state = STATE.FINISH;
        time = Time.Now + FinishSeconds;
        machine.animator.CrossFade("locomotion", Fade);
    }

    public override void Exit(NPCFSM machine) => machine.collider.Enabled = false;
    public override void Select(NPCFSM machine, bool long_press) => AnswerTap(machine);
}

/// <summary>Looks out to sea for a while, and says something about it.</summary>
public class NPCFSMStateIdleOnBeach : NPCFSMState
{
    const float Seconds = 40 / 3f, EarliestWord = 1.9f, LatestWord = 6, Fade = .5f, TurnSeconds = .3f;
    const int Poses = 3;

    /// <summary>West of the first and north of the second, the sea lies in the west; elsewhere in the south.</summary>
    const float WestShoreX = -.9f, WestShoreZ = 30;

    BehaviourTree sequnce = null!, sequnce_script = null!;

    public override NPCFSMStateType Type => NPCFSMStateType.IDLE_ON_BEACH;

    public override void Enter(NPCFSM machine)
    {
        machine.collider.Enabled = true;
        StandStill(machine);
        machine.animator.CrossFade("Beach_view", Fade);
        machine.animator.Advance(Time.Delta);
        machine.animator.SetInteger("idle_index", Dice.Range(0, Poses));
        var at = machine.Object.WorldPosition;
        var seaward = at is { X: <= WestShoreX, Z: >= WestShoreZ } ? -Vector3.UnitX : -Vector3.UnitZ;
        machine.Object.TurnTowards(at + seaward, TurnSeconds);
        sequnce = new(Do.Wait(Seconds), Do.Call(() => SeekServiceOrStroll(machine)), Do.Terminate());
        sequnce_script = new(Do.Wait(Dice.Range(EarliestWord, LatestWord)), Do.Call(Muse), Do.Terminate());

        void Muse()
        {
            if (machine.GetAction(GuestBehaviour.Beach) is { } action) Say(machine, action);
        }
    }

    public override void Update(NPCFSM machine)
    {
        sequnce_script.Tick();
        sequnce.Tick();
    }

    public override void Exit(NPCFSM machine) => machine.collider.Enabled = false;
    public override void Select(NPCFSM machine, bool long_press) => AnswerTap(machine);
}
