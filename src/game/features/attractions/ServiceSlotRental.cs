using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A rented craft, or a swimmer with a rented mask. It cruises from place to place on the sea, waits off the landing
/// while its guest has an order, and comes home when the time is up.
/// </summary>
public class ServiceSlotRental : ServiceSlotScripted
{
    const float Moment = .1f, LandingSlack = .5f, ArrivedPart = .1f, SlowestMove = .5f;
    /// <summary>The square of the distance within which a new target counts as the old one.</summary>
    const float SameTarget = .1f;

    /// <summary>The wake, a file of content/etc; empty for none.</summary>
    public string effect = "swim_move_effect";
    public NavAgent agent = null!;
    public CLIP clip = new();
    public Sound? sound;
    /// <summary>Where it lies while nobody has it.</summary>
    [Runtime] public SceneObject berth = null!;

    bool arrived = true, afloat;
    Vector3 target;
    /// <summary>From the landing to where it waits.</summary>
    Vector3 order_position;

    /// <summary>The guest's motions while the craft lies still, and while it moves.</summary>
    [Record]
    public class CLIP
    {
        public string idle = "", play = "";
    }

    static Grid Tiles => SceneTown.Instance.grid;

    protected override bool Runs => IsLanded;

    public Vector3 GetOutPosition()
    {
        var landing = ((BuildingWorkRentalService)work).@out!.WorldPosition;
        Tiles.Sea.Nearest(new(landing.X, landing.Z), LandingSlack, out var water);
        return new(water.X, 0, water.Y);
    }

    public override void Init(BuildingWorkServiceBase work)
    {
        base.Init(work);
        Moor();
    }

    public override void Batch(NPCFSM npc)
    {
        base.Batch(npc);
        Launch(OpenWater());
    }

    public override void PreviewEnter(NPCFSM npc)
    {
        // A viewer has no sea: the guest sits in the craft where it lies.
        base.Batch(npc);
        sequence = new(Do.Call(UpdateNpcTransform));
        Run(action.play);
        Motion.Play(clip.idle);
        preview = true;
    }

    public override void SetNpcAniamtion() => Motion.Play(agent.Stopped ? clip.idle : clip.play);

    // The craft is carried with its building, and sets out anew from where that is put down.
    public override void OnTransformChanged(BuildingWorkServiceBase work)
    {
        if (!afloat || !SceneTown.done) return;
        agent.Enabled = false;
        if (work.building.Landed) Launch(GetOutPosition());
    }

    protected override void Prepare() => order_position = Vector3.UnitX * Dice.Range(-1f, 1f);

    protected override void Leave()
    {
        SceneTownFX.Instance.Remove(Object);
        Moor();
    }

    protected override Do[] Script() =>
    [
        Change(),
        Do.Call(BeginPlay),
        Do.Call(Board),
        Do.Wait(Moment),
        WhilePlaying(Cruise),
        Do.Call(HeadHome),
        Do.While(() => !arrived, Do.Wait(Moment)),
    ];

    protected override void Update()
    {
        if (sequence == null || !Runs) return;
        UpdateAgent();
        UpdatePlayTime();
        Tick();
    }

    // Late, when the agent has moved the craft.
    protected override void LateUpdate()
    {
        if (afloat) UpdateNpcTransform();
    }

    static Vector3 OpenWater() => Tiles.GetSampleWaterPosition(layer: 0, limit_y: 0) with { Y = 0 };

    void Moor()
    {
        afloat = false;
        agent.Stopped = true;
        agent.Enabled = false;
        Object.WorldPosition = berth.WorldPosition;
        Object.WorldRotation = berth.WorldRotation;
    }

    void Launch(Vector3 place)
    {
        afloat = arrived = true;
        agent.Surface = Tiles.Sea;
        agent.Enabled = true;
        if (!agent.Warp(place)) Object.WorldPosition = place;
        UpdateNpcTransform();
    }

    void Board()
    {
        if (!afloat) Launch(GetOutPosition());
        AttractionSound.Play(sound, Object);
        if (effect != "") SceneTownFX.Instance.Add(Object, effect, "etc", Trail);
    }

    static void Trail(SceneObject craft, Particles wake)
    {
        const float QuarterTurn = 90;
        wake.Object.WorldPosition = craft.WorldPosition;
        wake.Object.WorldRotation = craft.WorldRotation;
        wake.StartRotation = float.DegreesToRadians(Turn.ToAngles(craft.WorldRotation).Y + QuarterTurn);
    }

    void Cruise()
    {
        if (arrived) SetNextDestination();
        else if (agent.Status != PathStatus.Complete) arrived = true;
    }

    void SetNextDestination()
    {
        arrived = false;
        target = guest!.busy ? GetOutPosition() + order_position : OpenWater();
        agent.Stopped = Vector3.DistanceSquared(target, agent.Destination) <= SameTarget;
        if (!agent.Stopped) agent.Destination = target;
        SetNpcAniamtion();
    }

    void HeadHome()
    {
        play = arrived = false;
        agent.Destination = target = GetOutPosition();
        agent.Stopped = false;
        guest!.busy = true;
        SetNpcAniamtion();
    }

    void UpdateAgent()
    {
        if (!agent.Enabled || arrived) return;
        float pace = agent.Velocity.Length(), left = agent.RemainingDistance;
        if (left <= ArrivedPart * agent.StoppingDistance)
        {
            arrived = true;
            Motion.SetFloat(AnimatorHash.speed, 0);
        }
        else if (left <= agent.StoppingDistance || pace > SlowestMove)
            Motion.SetFloat(AnimatorHash.speed, pace, Moment, TimeControl.deltaTime);
    }
}
