using Engine;
using TOWN.ACTION;

namespace TOWN;

/// <summary>A seat: the guest changes if it must, and plays one motion on the pivot until its time is up.</summary>
public class ServiceSlot : ServiceSlotBase
{
    const float HalfAChange = 1 / 3f, FirstPose = .01f;

    /// <summary>A state of the guest's animator.</summary>
    public string clip = "";
    public ACTION action = new();

    BehaviourTree? sequence;
    /// <summary>The guest is dressed for it.</summary>
    bool initialize;

    /// <summary>What the model does when the slot is left, and when the play begins.</summary>
    [Record]
    public class ACTION
    {
        public ActionCollection? idle, play;
    }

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
        sequence = new(
            Do.If(() => !initialize && NeedsOtherCloth,
                Do.Call(() => npc.animator.Play("change")),
                Do.Wait(HalfAChange),
                Do.Call(Dress),
                Do.Wait(HalfAChange)),
            Do.Call(BeginPlay),
            Do.While(IsPlayTime, Do.Call(UpdateNpcTransform)),
            Do.Terminate());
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
        base.Exit(npc);
        sequence = null;
        Run(action.idle);
    }

    public override void PreviewExit(NPCFSM npc)
    {
        base.PreviewExit(npc);
        sequence = null;
    }

    public override void Kick()
    {
        if (npc != null) work.Exit(this);
    }

    public override void SetNpcAniamtion()
    {
        npc!.animator.Play(clip);
        npc.animator.Advance(FirstPose);
    }

    protected override void LateUpdate()
    {
        if (sequence == null || !SceneTown.done) return;
        UpdatePlayTime();
        if (sequence.Tick() == TreeState.Abort) work.Exit(this);
    }

    void BeginPlay()
    {
        initialize = true;
        play = true;
        EquipItem();
        SetNpcAniamtion();
        Run(action.play);
    }

    static void Run(ActionCollection? effects)
    {
        if (effects != null) effects.Execute();
    }
}

/// <summary>
/// One of the slots of a building whose guests play together. Its clip is a format: {0} is how many play, {1} which of
/// them this one is. From two on, the motions count from the middle of the building.
/// </summary>
public class ServiceSlotCoop : ServiceSlot
{
    [Runtime] public int count = 1;

    public override void SetNpcAniamtion() => SetAllNpcAniamtionOnService();

    public override void Exit(NPCFSM? npc)
    {
        base.Exit(npc);
        SetAllNpcAniamtionOnService();
    }

    public override void UpdateNpcTransform()
    {
        if (count < 2) base.UpdateNpcTransform();
        else if (guest != null)
        {
            guest.Object.WorldPosition = work.Object.WorldPosition;
            guest.Object.WorldRotation = work.Object.WorldRotation;
        }
    }

    public void SetAllNpcAniamtionOnService()
    {
        var playing = work.slots.OfType<ServiceSlotCoop>().Where(slot => slot.play && slot.npc != null).ToList();
        count = playing.Count;
        foreach (var (i, slot) in playing.Index())
        {
            slot.count = count;
            slot.npc!.animator.Play(string.Format(clip, count, i + 1));
        }
    }
}
