using Engine;
using static TOWN.ServiceSlotBumperCar;

namespace TOWN;

/// <summary>A bumper car that has a figure of its own and never stops. Its object is named after its state.</summary>
public class ServiceBumperCarPlayer : Component
{
    public Animator guest_animator = null!;
    public BumperDriver driver = new();

    BehaviourTree sequence = null!;
    STATE named;

    public void SetState(int value)
    {
        driver.state = named = (STATE)value;
        Name = $"{value}";
    }

    protected override void Start()
    {
        driver.TakeTheWheel(Get<Rigidbody>()!);
        guest_animator.Play(BumperDriver.Driving);
        sequence = new(driver.Behaviour(brakes: false));
    }

    protected override void FixedUpdate()
    {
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
