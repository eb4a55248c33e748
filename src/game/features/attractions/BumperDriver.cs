using System.Numerics;
using Engine;
using static TOWN.ServiceSlotBumperCar;

namespace TOWN;

/// <summary>
/// How a bumper car drives: it wanders, is startled by a bump, turns away, and pushes itself free from what it runs
/// into twice in a row. It acts in the physics step.
/// </summary>
[Record]
public class BumperDriver
{
    public const string Driving = "car_driver", Startled = "car_driver_shock";

    const float ShockSeconds = 1, ShortestTurn = .2f, LongestTurn = .5f;
    const float SteeringRamp = .05f, HardestTurnAway = .8f;
    /// <summary>A car so far from the middle of its arena has got out.</summary>
    const float ArenaReach = 5;

    /// <summary>At full throttle, and radians a second at full steering.</summary>
    public float speed = 5, steer = 4;
    /// <summary>The most that one step may change.</summary>
    public float maxVelocityChange = 10, maxAngularVelocityChange = 10;
    /// <summary>What it takes no notice of.</summary>
    public SceneObject? detect_object;
    public STUCK_JAMMER stuck_jammer = new();

    [Runtime] public STATE state;
    /// <summary>Throttle from 0 to 1, and steering from -1 to 1.</summary>
    [Runtime] public float input_vertical, input_horizontal;

    Rigidbody _rigidbody = null!;
    /// <summary>The side to which it turns away, and the row of the noise by which it steers.</summary>
    float input_horizontal_positive = 1, input_horizontal_x;
    double waiting_time_for_input, waiting_time_for_rotate, waiting_time_for_stuck_jamming;

    public void TakeTheWheel(Rigidbody body)
    {
        _rigidbody = body;
        input_horizontal_x = Dice.Value;
    }

    /// <param name="brakes">It stops while it turns away; otherwise it coasts.</param>
    public Do Behaviour(bool brakes) => Do.Selector(
        Do.If(() => state == STATE.MOVE, Do.Call(Wander)),
        Do.If(() => state == STATE.COLLISION, Do.Call(Recover)),
        Timed(STATE.ROTATE, () => waiting_time_for_rotate, () => TurnAway(HardestTurnAway, brakes), EndTurn),
        Timed(STATE.STUCK_JAMMING, () => waiting_time_for_stuck_jamming, () => TurnAway(1, brakes: false), EndPush));

    Do Timed(STATE during, Func<double> end, Action meanwhile, Action then) => Do.If(() => state == during,
        Do.If(() => Time.Now < end(), Do.Call(meanwhile)),
        Do.If(() => state == during && Time.Now >= end(), Do.Call(then)));

    /// <summary>The car has begun to touch something. False when the driver takes no notice.</summary>
    public bool Bump(Collider other)
    {
        if (other.Object == detect_object) return false;
        switch (state)
        {
            case STATE.ROTATE when stuck_jammer.HasCollision && other.Object == stuck_jammer.Last:
                return false;
            case STATE.MOVE when stuck_jammer.IsCollisionTwice(other.Object):
                PushFree(other);
                break;
            case STATE.MOVE or STATE.ROTATE:
                LetGo(STATE.COLLISION);
                waiting_time_for_input = Time.Now + ShockSeconds;
                stuck_jammer.Last = other.Object;
                break;
        }
        return true;
    }

    public void KeepInArena()
    {
        var car = _rigidbody.Object;
        if (MathF.Abs(car.Position.X) < ArenaReach && MathF.Abs(car.Position.Z) < ArenaReach) return;
        _rigidbody.Sleep();
        car.Position = default;
    }

    public void Control()
    {
        input_vertical = Math.Clamp(input_vertical + Time.Step, 0, 1);
        input_horizontal = float.Lerp(-1, 1, Noise.Perlin(input_horizontal_x, Time.Now));
    }

    public void MoveForward()
    {
        var lacking = _rigidbody.Object.Forward * (input_vertical * speed) - _rigidbody.Velocity;
        _rigidbody.Velocity += Vector3.Clamp(lacking, new(-maxVelocityChange), new(maxVelocityChange));
    }

    public void Rotate() => _rigidbody.Spin +=
        Math.Clamp(-input_horizontal * steer - _rigidbody.Spin, -maxAngularVelocityChange, maxAngularVelocityChange);

    void Wander()
    {
        Control();
        Rotate();
        MoveForward();
    }

    void Recover()
    {
        if (Time.Now < waiting_time_for_input) return;
        state = STATE.ROTATE;
        waiting_time_for_rotate = Time.Now + Dice.Range(ShortestTurn, LongestTurn);
        input_horizontal_positive = Dice.Value < .5f ? 1 : -1;
        // At once: from a wheel that stands straight it would turn by nothing, and bump among parked cars for hours.
        input_horizontal = input_horizontal_positive * HardestTurnAway;
    }

    void TurnAway(float hardest, bool brakes)
    {
        float ramp = input_horizontal_positive * Time.Step * SteeringRamp;
        input_horizontal = Math.Clamp(input_horizontal + ramp, -hardest, hardest);
        if (brakes) MoveForward();
        Rotate();
    }

    void EndTurn()
    {
        stuck_jammer.Last = null;
        state = STATE.MOVE;
    }

    void PushFree(Collider other)
    {
        var place = _rigidbody.Object.WorldPosition;
        var away = place - other.ClosestPoint(place);
        if (away != default) _rigidbody.Velocity += Vector3.Normalize(away) * stuck_jammer.force;
        LetGo(STATE.STUCK_JAMMING);
        waiting_time_for_stuck_jamming = Time.Now + stuck_jammer.time;
    }

    void EndPush()
    {
        stuck_jammer.Clear();
        state = STATE.MOVE;
    }

    void LetGo(STATE next)
    {
        input_vertical = input_horizontal = 0;
        state = next;
    }
}
