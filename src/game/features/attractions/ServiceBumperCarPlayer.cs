using Engine;
using static TOWN.ServiceSlotBumperCar;

namespace TOWN;

/// <summary>A bumper car that has a figure of its own, and stops only while its building is carried. Its object is named after its state.</summary>
public class ServiceBumperCarPlayer : Component
{
    public Animator guest_animator = null!;
    public BumperDriver driver = new();

    BehaviourTree sequence = null!;
    Rigidbody _body = null!;
    /// <summary>Null in a shop's viewer.</summary>
    Building? _building;
    STATE named;

    public void SetState(int value)
    {
        driver.state = named = (STATE)value;
        Name = $"{value}";
    }

    protected override void Start()
    {
        driver.TakeTheWheel(_body = Get<Rigidbody>()!);
        _building = Object.GetInParents<Building>();
        guest_animator.Play(BumperDriver.Driving);
        sequence = new(driver.Behaviour(brakes: false));
    }

    protected override void FixedUpdate()
    {
        // Over another arena, that one's walls would push it out of its own.
        _body.Kinematic = _building != null && !_building.Landed;
        if (_body.Kinematic) return;
        sequence.Tick();
        driver.KeepInArena();
        ShowState();
    }

    protected override void OnContact(Collider other)
    {
        if (sequence != null && driver.Bump(other)) guest_animator.Play(BumperDriver.Startled);
        ShowState();
    }

    void ShowState()
    {
        if (driver.state != named) SetState((int)driver.state);
    }
}
