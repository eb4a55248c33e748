using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The show at the barbecue, on its platform: a troupe rises, dances at each of four places, sinks, and makes way for
/// the next.
/// </summary>
public class BuildingServiceBBQStaff : Component
{
    const int Places = 4;
    const float LiftSeconds = 1, MoveSeconds = 19 / 3f, PauseSeconds = 4, FadePart = .15f, QuarterTurn = 90;

    public STAFF[] staffs = [];
    public SLOT[] slots = [];
    /// <summary>The height of the platform when it is up, and when it is down.</summary>
    public Vector2 height_range;
    public float dance_time = 10;
    public Sound? sound;
    /// <summary>The troupe that comes next, and the quarter turns that the pivots have made.</summary>
    [Runtime] public int staff_index, round;

    readonly Dictionary<SceneObject, List<SceneObject>> charactor_pool = [];

    /// <summary>A troupe: a hidden template for each slot, or nobody.</summary>
    [Record]
    public class STAFF
    {
        public SceneObject?[] charactors = [];
    }

    [Record]
    public class SLOT
    {
        /// <summary>Where a dancer stands, and what swings that round the middle.</summary>
        public SceneObject slot = null!, pivot_transform = null!;
        public Animator pivot_animator = null!;
        [Runtime] public SceneObject? charactor_object;
        [Runtime] public Animator? charactor_animator;
    }

    protected override void OnEnable()
    {
        Object.KillTweens();
        foreach (var template in staffs.SelectMany(troupe => troupe.charactors))
            if (template != null) template.Active = false;
        SetPivotRotation();
        StopRoutines();
        StartRoutine(nameof(_Update));
    }

    IEnumerator _Update()
    {
        Object.Position = Object.Position with { Y = height_range.Y };
        while (true)
        {
            BatchCharactor();
            Lift(height_range.X);
            yield return StartRoutine(nameof(_Dance));
            for (int place = 1; place < Places; place++)
            {
                yield return StartRoutine(nameof(_Move));
                round = (round + 1) % Places;
                SetPivotRotation();
                yield return StartRoutine(nameof(_Dance));
            }
            Lift(height_range.Y);
            yield return PauseSeconds;
        }
    }

    IEnumerator _Dance()
    {
        SetCharactorAnimation(round % 2 == 0 ? AnimatorHash.Dance01 : AnimatorHash.Dance02);
        SetPivotAnimation(AnimatorHash.idle);
        AttractionSound.Play(sound, Object);
        yield return dance_time;
    }

    IEnumerator _Move()
    {
        SetCharactorAnimation(AnimatorHash.walk);
        SetPivotAnimation(AnimatorHash.move);
        yield return MoveSeconds;
    }

    public void BatchCharactor()
    {
        foreach (var place in slots)
            if (place.charactor_object != null) place.charactor_object.Active = false;
        var troupe = staffs[staff_index];
        staff_index = (staff_index + 1) % staffs.Length;
        foreach (var (template, place) in troupe.charactors.Zip(slots))
        {
            if (template == null) continue;
            var dancer = Rent(template);
            dancer.SetParent(place.slot);
            dancer.ResetLocal();
            dancer.SetLayerDeep(Object.Layer);
            dancer.Active = true;
            place.charactor_object = dancer;
            place.charactor_animator = dancer.Get<Animator>();
        }
    }

    // A pivot lies on its back, and what hangs on it is stood up again.
    public void SetPivotRotation()
    {
        foreach (var (i, place) in slots.Index())
            place.pivot_transform.Angles = new(-QuarterTurn, -QuarterTurn * (i + round), 0);
    }

    public void SetPivotAnimation(int clip)
    {
        foreach (var place in slots) place.pivot_animator.Play(clip);
    }

    public void SetCharactorAnimation(int clip)
    {
        foreach (var place in slots)
            if (place.charactor_animator != null) place.charactor_animator.CrossFadeNormalized(clip, FadePart);
    }

    void Lift(float height) => Object.MoveLocalTo(Vector3.UnitY * height, LiftSeconds, Axes.Y);

    SceneObject Rent(SceneObject template)
    {
        if (!charactor_pool.TryGetValue(template, out var made)) charactor_pool[template] = made = [];
        if (made.Find(one => !one.Active) is { } idle) return idle;
        var dancer = template.Copy(Object, active: false);
        BuildingHelper.LowBatteryMode(dancer);
        made.Add(dancer);
        return dancer;
    }
}
