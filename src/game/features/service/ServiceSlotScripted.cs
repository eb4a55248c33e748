using Engine;
using TOWN.ACTION;

namespace TOWN;

/// <summary>
/// What all kinds of slot share: a script that is built when the guest enters, and whose end lets the guest go. Unless
/// a kind says otherwise the guest changes if it must, begins to play, and stays on the pivot until its time is up.
/// </summary>
public abstract class ServiceSlotScripted : ServiceSlotBase
{
    const float HalfAChange = 1 / 3f;

    public ACTION action = new();

    protected BehaviourTree? sequence;
    /// <summary>The guest is dressed for it.</summary>
    protected bool initialize;

    /// <summary>What the model does when the slot is left, and when the play begins.</summary>
    [Record]
    public class ACTION
    {
        public ActionCollection? idle, play;
    }

    protected Animator Motion => npc!.animator;

    /// <summary>While this is false, the script and the guest's time stand still.</summary>
    protected virtual bool Runs => SceneTown.done;
    protected bool IsLanded => SceneTown.done && work != null && work.building != null && work.building.Landed;
    protected virtual bool RestsAfterPreview => true;

    public override void Init(BuildingWorkServiceBase work)
    {
        base.Init(work);
        if (action.idle != null) action.idle.Init();
        if (action.play != null) action.play.Init();
        Run(action.idle);
    }

    public override void Enter(NPCFSM npc)
    {
        base.Enter(npc);
        initialize = false;
        Prepare();
        sequence = new([.. Script(), Do.Terminate()]);
    }

    public override void Batch(NPCFSM npc)
    {
        base.Batch(npc);
        initialize = true;
        // The script waits for the town to run; until then the guest must not be seen elsewhere.
        UpdateNpcTransform();
    }

    public override void Exit(NPCFSM? npc)
    {
        Leave();
        base.Exit(npc);
        sequence = null;
        Run(action.idle);
    }

    public override void PreviewExit(NPCFSM npc)
    {
        Leave();
        base.PreviewExit(npc);
        sequence = null;
        if (RestsAfterPreview) Run(action.idle);
    }

    public override void Kick()
    {
        if (npc != null) work.Exit(this);
    }

    /// <summary>A guest has entered, and its script is about to be built.</summary>
    protected virtual void Prepare() { }
    /// <summary>The guest is about to go, or has only reserved the slot and gives it up.</summary>
    protected virtual void Leave() { }

    protected virtual Do[] Script() => [Change(), Do.Call(BeginPlay), WhilePlaying(UpdateNpcTransform)];

    protected Do Change() => Do.If(() => !initialize && NeedsOtherCloth,
        Do.Call(() => Motion.Play(AnimatorHash.change)),
        Do.Wait(HalfAChange),
        Do.Call(Dress),
        Do.Wait(HalfAChange));

    protected Do WhilePlaying(System.Action step) => Do.While(IsPlayTime, Do.Call(step));

    protected void BeginPlay()
    {
        initialize = true;
        play = true;
        EquipItem();
        SetNpcAniamtion();
        Run(action.play);
    }

    protected override void LateUpdate()
    {
        if (sequence == null || !Runs) return;
        UpdatePlayTime();
        Tick();
    }

    protected void Tick()
    {
        if (sequence!.Tick() == TreeState.Abort) work.Exit(this);
    }

    protected void Hold(SceneObject place)
    {
        if (guest == null) return;
        guest.Object.WorldPosition = place.WorldPosition;
        guest.Object.WorldRotation = place.WorldRotation;
    }

    protected static void Run(ActionCollection? effects)
    {
        if (effects != null) effects.Execute();
    }
}

/// <summary>
/// A slot whose object moves by itself in the physics step and takes the guest along. Nobody changes for it, and it
/// waits while its building is carried.
/// </summary>
public abstract class ServiceSlotMoving : ServiceSlotScripted
{
    protected override bool Runs => IsLanded;

    public override void UpdateNpcTransform() => Hold(_transform);
    public void UpdateGuestTransform() => UpdateNpcTransform();

    protected override void FixedUpdate()
    {
        if (sequence != null && Runs) Tick();
    }

    protected override void LateUpdate()
    {
        if (sequence == null) return;
        if (Runs) UpdatePlayTime();
        // Also while it waits: a guest must not be left hanging where the building stood.
        UpdateGuestTransform();
    }
}
