using System.Collections;
using System.Numerics;
using Engine;

namespace UI;

/// <summary>One icon of a gain: it bounces away from where it was earned, rests a moment and flies to its counter.</summary>
public class EarnBase : Component
{
    public Sprite sprite = null!;
    /// <summary>Its height while it scatters, 0 to 1.</summary>
    public Curve bounce_curve = new();
    /// <summary>Heard when it lands.</summary>
    public Sound? sound;
    /// <summary>Its share of the gain.</summary>
    [Runtime] public int amount;

    POSITION start, end;
    float wait_time, speed = 640;
    Action<EarnBase>? onStart, onComplete;
    SceneObject? target;

    /// <summary>While it scatters, it moves along with this object.</summary>
    public EarnBase SetTarget(SceneObject? transform) => Set(out target, transform);
    public EarnBase SetStart(Vector3 position, Space space) => Set(out start, new(position, space));
    public EarnBase SetEnd(Vector3 position, Space space) => Set(out end, new(position, space));
    /// <summary>Units a second.</summary>
    public EarnBase SetSpeed(float speed) => Set(out this.speed, speed);
    public EarnBase SetAmount(int amount) => Set(out this.amount, amount);
    public EarnBase SetWait(float seconds) => Set(out wait_time, seconds);
    /// <summary>Runs when the scatter is over and the flight begins.</summary>
    public EarnBase SetStartEvent(Action<EarnBase>? callback) => Set(out onStart, callback);
    public EarnBase SetComplete(Action<EarnBase>? callback) => Set(out onComplete, callback);

    public EarnBase SetResource(string name)
    {
        UIAtlasManager.Instance.Set(sprite, name, true);
        return this;
    }

    EarnBase Set<T>(out T field, T value)
    {
        field = value;
        return this;
    }

    public void Play()
    {
        Stop();
        StartRoutine(DoUpdate());
    }

    public void Stop() => StopRoutines();

    IEnumerator DoUpdate()
    {
        Object.Scale = new(.9f, .9f, 1);
        yield return Scatter();
        if (wait_time > 0) yield return wait_time;
        onStart?.Invoke(this);
        yield return Fly();
        SoundManager2.Instance.Play(sound);
        Object.Active = false;
        onComplete?.Invoke(this);
    }

    IEnumerator Scatter()
    {
        float height = Dice.Range(150f, 200), drop = Dice.Range(80f, 200), side = Dice.Range(100f, 450) * RandomUtility.GetSignInt();
        var from = start.Get(Object.Parent!);
        return Progress.Over(Dice.Range(1, 1.5f), p =>
        {
            var anchor = target != null ? UITools.GetPosition(target) : default;
            Place(anchor + from + new Vector3(side * p, bounce_curve.At(p) * height - drop * p, 0));
            sprite.Alpha = MathF.Sin(p * MathF.PI / 2);
        });
    }

    // One axis starts slowly and the other ends slowly, which bends the path to one side or the other.
    IEnumerator Fly()
    {
        var (from, to) = (Object.Position, end.Get(Object.Parent!));
        var (x, y) = RandomUtility.IsCheck() ? (Ease.OutQuad, Ease.InQuad) : (Ease.InQuad, Ease.OutQuad);
        return Progress.Over(Vector3.Distance(from, to) / speed, p =>
        {
            float along = Ease.InCirc.At(p);
            Place(from + (to - from) * new Vector3(x.At(along), y.At(along), 0));
            // Nearest to the eye in the middle of its arc.
            float near = .9f + .4f * MathF.Sin(along * MathF.PI);
            Object.Scale = new(near, near, 1);
        });
    }

    void Place(Vector3 at) => Object.SetPositionXY(at.X, at.Y, Space.Self);
}
