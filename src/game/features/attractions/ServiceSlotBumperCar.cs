using Engine;

namespace TOWN;

/// <summary>One car of the bumper-car arena. It sits on the car's body, and its pivot is the seat.</summary>
public class ServiceSlotBumperCar : ServiceSlotMoving
{
    public enum STATE { MOVE, COLLISION, ROTATE, STUCK_JAMMING }

    public BumperDriver driver = new();
    public Sound? sound;

    Rigidbody _rigidbody => field != null ? field : field = Get<Rigidbody>()!;

    /// <summary>Remembers what a car has run into, to tell when it is stuck.</summary>
    [Record]
    public class STUCK_JAMMER
    {
        /// <summary>How long a stuck car takes to come free, and the speed with which it pushes off.</summary>
        public float time = 1, force = 2.5f;
        /// <summary>What it met before <see cref="Last"/>.</summary>
        [Runtime] public SceneObject? prev;

        SceneObject? last;

        [Runtime]
        public SceneObject? Last
        {
            get => last;
            set
            {
                if (last != null) prev = last;
                last = value;
            }
        }

        public bool HasCollision => last != null;

        public bool IsCollisionTwice(SceneObject obj) => obj == prev;
        public void Clear() => last = prev = null;
    }

    public void SetState(STATE value) => driver.state = value;

    public override void OnTransformChanged(BuildingWorkServiceBase work)
    {
        if (!SceneTown.done || work == null || work.building == null) return;
        _rigidbody.Kinematic = !work.building.Landed;
        if (work.building.Landed) _rigidbody.WakeUp();
        else _rigidbody.Sleep();
    }

    protected override void Prepare()
    {
        play = true;
        driver.TakeTheWheel(_rigidbody);
    }

    protected override Do[] Script() =>
        [Do.Call(() => Motion.Play(BumperDriver.Driving)), Do.While(IsPlayTime, driver.Behaviour(brakes: true))];

    protected override void FixedUpdate()
    {
        if (sequence == null || !Runs) return;
        Tick();
        driver.KeepInArena();
    }

    protected override void OnContact(Collider other)
    {
        if (!Runs || !play || sequence == null || !driver.Bump(other)) return;
        if (guest != null) Motion.Play(BumperDriver.Startled);
        AttractionSound.Play(sound, Object);
    }
}
