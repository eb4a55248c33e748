using Engine;

namespace TOWN;

/// <summary>A seat: the guest changes if it must, and plays one motion on the pivot until its time is up.</summary>
public class ServiceSlot : ServiceSlotScripted
{
    const float FirstPose = .01f;

    /// <summary>A state of the guest's animator.</summary>
    public string clip = "";

    protected override bool RestsAfterPreview => false;

    public override void SetNpcAniamtion()
    {
        Motion.Play(clip);
        Motion.Advance(FirstPose);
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
