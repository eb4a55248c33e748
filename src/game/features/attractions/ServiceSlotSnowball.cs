using Engine;

namespace TOWN;

/// <summary>One side of a snowball fight. Its guest gets ready, throws, cheers at a hit and reels from one.</summary>
public class ServiceSlotSnowball : ServiceSlot
{
    public enum STATE { READY, FIRE, WIN, LOSE }

    const string Flight = "snowBall_DM";
    /// <summary>The last seconds of a throw, in which the ball has left the hand.</summary>
    const float FlightSeconds = 1.5f;

    /// <summary>The guest's motion in each state, and how long that lasts.</summary>
    static readonly (string Motion, float Seconds)[] Phases =
        [("snowBall_2", 95 / 30f), ("snowBall", 3), ("touch4", 106 / 30f), ("touch2", 74 / 30f)];

    public SNOWBALL snowball = new();
    /// <summary>What the other side aims at.</summary>
    public Collider _collider = null!;

    [Runtime] public STATE state;
    /// <summary>When the state ends.</summary>
    [Runtime] public double time;

    [Record]
    public class SNOWBALL
    {
        public SceneObject main = null!;
        public Animator animator = null!;
    }

    public void OnStrike() => SetState(STATE.WIN);
    public void OnHit() => SetState(STATE.LOSE);
    public bool CheckFireTime() => Time.Now >= time - FlightSeconds;
    public STATE GetStartState() => Dice.Value <= .5f ? STATE.FIRE : STATE.READY;

    public void SetState(STATE value)
    {
        if (guest == null) return;
        state = value;
        var (motion, seconds) = Phases[(int)state];
        time = Time.Now + seconds;
        // From its start, also when one throw follows another.
        Motion.Play(motion, 0);
        _collider.Enabled = state != STATE.LOSE;
        snowball.main.Active = false;
        if (state != STATE.FIRE) return;
        snowball.main.Active = true;
        snowball.animator.Play(Flight, 0);
        snowball.animator.Advance(0);
    }

    public void UpdateState()
    {
        if (guest != null && Time.Now >= time) SetState(state == STATE.READY ? STATE.FIRE : GetStartState());
    }

    protected override void Prepare()
    {
        time = 0;
        state = GetStartState();
    }

    protected override void Leave() => snowball.main.Active = false;

    protected override Do[] Script() =>
    [
        Change(),
        Do.Call(BeginPlay),
        Do.Call(() => SetState(GetStartState())),
        Do.While(IsPlayTime, Do.Call(UpdateState), Do.Call(UpdateNpcTransform)),
    ];
}

/// <summary>
/// On a snowball: decides what it has hit. What can be hit is named for its side ("fort_2"), and "player_2" if it is
/// the guest.
/// </summary>
public class ServiceSlotSnowballTrigger : Component
{
    /// <summary>Its own side.</summary>
    public int index = 1;
    public ServiceSlotSnowball player = null!, enemy = null!;
    /// <summary>The splash.</summary>
    public Particles particle = null!;
    public Sound? sound;

    protected override void OnTrigger(Collider other)
    {
        if (!player.CheckFireTime() || StringUtility.GetIndex(other.Name) == index) return;
        particle.Object.WorldPosition = other.ClosestPoint(Object.WorldPosition);
        particle.Play();
        AttractionSound.Play(sound, Object);
        if (!other.Name.Contains("player")) return;
        player.OnStrike();
        enemy.OnHit();
    }
}
