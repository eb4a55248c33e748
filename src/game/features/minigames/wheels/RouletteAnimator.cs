using System.Collections;
using Engine;

/// <summary>Spins a wheel so that it comes to rest at a given angle. Speeds are degrees a frame.</summary>
public class RouletteAnimator : Component
{
    const float FullTurn = 360;

    public float rotating_speed = 10, rotating_min_speed = .05f, rotating_time = 3;
    /// <summary>The speed that buys one more full turn.</summary>
    public float speed_per_rotate = 10;
    Action? onStart, onFinish;

    [Runtime] public bool IsPlay { get; set; }
    public float DefaultSpeed => rotating_speed;

    public RouletteAnimator SetOnStart(Action? action)
    {
        onStart = action;
        return this;
    }

    public RouletteAnimator SetOnFinish(Action? action)
    {
        onFinish = action;
        return this;
    }

    public void Play(SceneObject root, SceneObject? stop_position, float angle, Action? onFinish) =>
        Play(root, stop_position, angle, rotating_speed, 0, onFinish);

    /// <summary>Turns the wheel by the angle and some full turns, backwards at a negative speed; it may miss by up to the error.</summary>
    public void Play(SceneObject root, SceneObject? stop_position, float angle, float speed, float error, Action? onFinish)
    {
        if (!IsPlay) StartRoutine(Spin(root, angle, speed, error, onFinish));
    }

    // Closing the popup ends the routine, and the wheel must be able to spin again.
    protected override void OnDisable() => IsPlay = false;

    IEnumerator Spin(SceneObject wheel, float angle, float speed, float error, Action? finished)
    {
        IsPlay = true;
        onStart?.Invoke();
        float direction = speed < 0 ? -1 : 1, top = Math.Abs(speed), brake = Dice.Range(.9f, 1.1f);
        float part = angle % FullTurn, ahead = (direction * part + FullTurn) % FullTurn;
        float remain = ahead + MathF.Round(top / speed_per_rotate) * FullTurn + Math.Abs(angle - part) + Dice.Range(-error, error);
        while (remain > 0)
        {
            float braked = remain < FullTurn ? Math.Min(remain / FullTurn * top * brake, top) : top;
            float step = Math.Min(Math.Max(braked, rotating_min_speed), remain);
            wheel.Rotate(new(0, 0, direction * step));
            remain -= step;
            yield return null;
        }
        IsPlay = false;
        onFinish?.Invoke();
        finished?.Invoke();
    }
}
