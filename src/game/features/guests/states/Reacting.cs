using Engine;

namespace TOWN;

/// <summary>Applauds a building that has just been finished.</summary>
public class NPCFSMStateCheer : NPCFSMState
{
    /// <summary>In the order of their rates in the town's settings.</summary>
    enum Reaction { None, Emotion, Speech }

    const int RateScale = 100_000;
    const float SpeechDelay = 2, ReactionSeconds = 3;

    static readonly string[] Motions = ["cut_scene_applause", "big_applause", "feedback_sub01", "happy_touch"];

    BehaviourTree sequnece = null!;
    double time;

    public override NPCFSMStateType Type => NPCFSMStateType.CHEER;

    public override void Enter(NPCFSM machine)
    {
        ((NPCGuest)machine).busy = true;
        time = Time.Now + Settings.complete_duration;
        StandStill(machine);
        machine.movement.Enable = false;
        Perform(machine, CommonUtility.RandomSelect(Motions));
        sequnece = new(
            Do.Call(() => RemoveBubble(machine)),
            Do.Wait(Dice.Range(Settings.complete_range.X, Settings.complete_range.Y)),
            Do.Call(() => React(machine)),
            Do.Wait(ReactionSeconds),
            Do.Call(() => RemoveBubble(machine)),
            Do.Terminate());
    }

    static void React(NPCFSM machine)
    {
        var reactions = new Chances<Reaction>();
        foreach (var (i, rate) in Settings.complete_rate.Index()) reactions.Push((int)(rate * RateScale), (Reaction)i);
        switch (reactions.Get())
        {
            case Reaction.Emotion when Bubble(machine, "emotion") is NPCEmotion emotion:
                emotion.Set("emoticon_05");
                break;
            case Reaction.Speech when GuestLines.Pick(GuestLines.Cheers) is { Length: > 0 } line:
                if (Bubble(machine, "script") is NPCScript bubble) bubble.SetScript(line).Play(SpeechDelay);
                break;
        }
    }

    public override void Update(NPCFSM machine)
    {
        sequnece.Tick();
        if (Time.Now < time) return;
        ((NPCGuest)machine).busy = false;
        machine.SetState(new NPCFSMStateMove());
    }

    public override void Exit(NPCFSM machine) => RemoveBubble(machine);
}

/// <summary>Answers a tap with a gesture and a line.</summary>
public class NPCFSMStateTouch : NPCFSMState
{
    const float TurnSeconds = .2f;

    double time;

    public override NPCFSMStateType Type => NPCFSMStateType.TOUCH;

    public override void Enter(NPCFSM machine)
    {
        StandStill(machine);
        if (machine.GetAction(GuestBehaviour.Touch) is not { } action) return;
        time = Perform(machine, action.motion);
        Say(machine, action);
        if (action.lookat) machine.Object.TurnTowards(SceneTown.Instance.goCamera.WorldPosition, TurnSeconds);
    }

    public override void Update(NPCFSM machine)
    {
        if (Time.Now >= time) machine.SetState(new NPCFSMStateMove());
    }

    public override void Exit(NPCFSM machine) => machine.movement.ClearEvents();
}
