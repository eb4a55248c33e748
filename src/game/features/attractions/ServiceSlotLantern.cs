using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The guest lights a sky lantern, lets it go, watches it rise, and takes the next.</summary>
public class ServiceSlotLantern : ServiceSlotScripted
{
    enum PHASE { Holding, Released }

    const float HoldSeconds = 11 / 3f, ShortestWatch = 8.1f, LongestWatch = 10, FlightSeconds = 30, FadeSeconds = .2f;
    /// <summary>The guest's motion makes the lantern grow from almost nothing.</summary>
    const float FoldedScale = .01f, UnseenScale = .001f;

    public string clip = "";
    /// <summary>A template with a <see cref="Balloon"/>.</summary>
    public SceneObject lantern = null!;
    /// <summary>The guest's motion while it holds a lantern, and those of which it takes one afterwards.</summary>
    public string animation_0 = "";
    public string[] animation_1 = [];
    public Sound? sound;

    PHASE state;
    float action_time, action_duration = 1;
    SceneObject? item_0_transform, lantern_transform;
    /// <summary>The parent of the lanterns, which outlive the slot.</summary>
    SceneObject? build;

    public Building.DIRECTION GetDirection() =>
        work != null && work.building is Building placed ? placed.direction : Building.DIRECTION.SOUTH;

    public override void Reserve(NPCFSM npc)
    {
        base.Reserve(npc);
        // A building in a viewer stands on the viewer's pivot.
        build = work.building is BuildingPreview shown ? shown.Object.Parent : SceneTown.Instance.build;
    }

    public override void SetNpcAniamtion() => Motion.Play(clip);

    protected override void Prepare() => SetState(PHASE.Holding);

    protected override void Leave()
    {
        if (lantern_transform != null) lantern_transform.Destroy();
        item_0_transform = lantern_transform = null;
    }

    protected override Do[] Script() => [Change(), Do.Call(BeginPlay), WhilePlaying(Step)];

    void SetState(PHASE phase)
    {
        state = phase;
        action_time = 0;
        if (phase == PHASE.Holding) Light();
        else Release();
    }

    void Light()
    {
        item_0_transform = guest!.accessory.GetTransform(NPCItem.PART.ITEM_0);
        item_0_transform.Scale = new Vector3(FoldedScale);
        lantern_transform = lantern.Copy(build, active: true);
        lantern_transform.SetLayerDeep(guest.Object.Layer);
        lantern_transform.Scale = new Vector3(UnseenScale);
        SetDrifting(false);
        action_duration = HoldSeconds;
        Motion.Play(animation_0);
        lantern_transform.Destroy(HoldSeconds + FlightSeconds);
    }

    void Release()
    {
        // It has burnt out in the guest's hands if the town took that long to begin.
        if (lantern_transform != null)
        {
            lantern_transform.Scale = Vector3.One;
            SetDrifting(true);
        }
        item_0_transform = lantern_transform = null;
        action_duration = Dice.Range(ShortestWatch, LongestWatch);
        Motion.CrossFade(CommonUtility.RandomSelect(animation_1), FadeSeconds);
        AttractionSound.Play(sound, Object);
    }

    void SetDrifting(bool drifting)
    {
        var balloon = lantern_transform!.Get<Balloon>()!;
        balloon.direction = GetDirection();
        balloon.Enabled = drifting;
    }

    void Step()
    {
        if (action_time >= action_duration) SetState(state == PHASE.Holding ? PHASE.Released : PHASE.Holding);
        action_time += TimeControl.deltaTime;
        if (action_time >= action_duration) return;
        UpdateNpcTransform();
        UpdateLantern();
    }

    void UpdateLantern()
    {
        if (item_0_transform == null || lantern_transform == null) return;
        lantern_transform.Scale = item_0_transform.Scale;
        lantern_transform.WorldPosition = item_0_transform.WorldPosition;
        lantern_transform.WorldRotation = item_0_transform.WorldRotation;
    }
}
