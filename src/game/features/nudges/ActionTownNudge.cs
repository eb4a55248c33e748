using Engine;

namespace TOWN;

/// <summary>Reminds an idle player of something to do. No town has it yet.</summary>
public class ActionTownNudge : ActionBase
{
    public static ActionTownNudge? Instance { get; private set; }

    [Runtime] public bool play = true;

    protected override void Awake() => Instance = this;

    public override void Resume() => play = true;
    public override void Stop() => play = false;
}
