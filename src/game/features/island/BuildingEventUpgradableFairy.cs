using System.Collections;
using Engine;

namespace TOWN;

/// <summary>The fairy beside an event's building. She walks her round, and cheers when a work is done.</summary>
public class BuildingEventUpgradableFairy : Component
{
    const int Resting = 1;
    const float Reached = .2f, CheerSeconds = 1.5f, MotionSeconds = 3;

    static readonly (string State, float Seconds)[] Motions =
        [("idle_0", 31 / 3f), ("dance_4", MotionSeconds), ("feedback_sub01", MotionSeconds), ("fireworks_1", MotionSeconds)];

    public SceneObject model = null!;
    public Animator animator = null!;
    public SceneObject[] way_points = [];
    public SceneObject happy_point = null!;

    protected override void Start() => StandAt(way_points[0]);

    protected override void OnEnable()
    {
        model.KillTweens();
        StopRoutines();
        StartRoutine(Idle());
    }

    public void Upgrade()
    {
        StopRoutines();
        StartRoutine(Happy());
    }

    IEnumerator Idle()
    {
        for (int next = Dice.Range(0, way_points.Length); ; next = (next + 1) % way_points.Length)
        {
            yield return Move(way_points[next]);
            yield return Motion(next == Resting ? 0 : Dice.Range(1, Motions.Length));
            yield return null;
        }
    }

    IEnumerator Move(SceneObject target)
    {
        model.LookAt(target.WorldPosition);
        float distance = System.Numerics.Vector3.Distance(model.WorldPosition, target.WorldPosition);
        if (distance > Reached)
        {
            animator.Play("walk");
            model.MoveTo(target.WorldPosition, distance).Eased(Ease.Linear);
            yield return distance;
        }
        StandAt(target);
    }

    IEnumerator Motion(int index)
    {
        var (state, seconds) = Motions[index];
        animator.Play(state);
        yield return seconds;
    }

    IEnumerator Happy()
    {
        animator.Play("happy");
        StandAt(happy_point);
        yield return CheerSeconds;
        StartRoutine(Idle());
    }

    void StandAt(SceneObject point)
    {
        model.KillTweens();
        model.WorldPosition = point.WorldPosition;
        model.WorldRotation = point.WorldRotation;
    }
}
