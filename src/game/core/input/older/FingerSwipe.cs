using System.Numerics;
using Engine;

/// <summary>Tells quick straight swipes of a single finger apart and sends a signal for their direction.</summary>
public class FingerSwipe : Component
{
    public SignalSender signalUp = new(), signalDown = new(), signalLeft = new(), signalRight = new();

    /// <summary>In pixels: a swipe is longer.</summary>
    public float minSwipeDist = 50;
    /// <summary>In seconds: a swipe is quicker.</summary>
    public float maxSwipeTime = .5f;

    // Where the finger was in its last three frames, the oldest first.
    readonly Queue<(double Time, Vector2 Position)> datas = [];
    int touch_id = -1;

    public void Clear() => datas.Clear();

    protected override void Update()
    {
        if (Input.Touches is not [var touch])
        {
            Clear();
            return;
        }
        if (touch.Finger != touch_id) Clear();
        touch_id = touch.Finger;
        if (touch.Phase < TouchPhase.Ended)
        {
            if (datas.Count > 2) datas.Dequeue();
            datas.Enqueue((Time.Now, touch.Position));
            return;
        }
        while (touch.Phase == TouchPhase.Ended && datas.TryDequeue(out var from) && !Detect(from.Time, touch.Position - from.Position)) { }
        Clear();
    }

    bool Detect(double since, Vector2 way)
    {
        if (Time.Now - since >= maxSwipeTime || way.Length() <= minSwipeDist) return false;
        var signal = MathF.Abs(way.X) > 10 * MathF.Abs(way.Y) ? way.X < 0 ? signalLeft : signalRight : way.Y < 0 ? signalDown : signalUp;
        signal.SendSignals(this);
        return true;
    }
}

/// <summary>Shows or hides an object whenever the primary button is let go.</summary>
public class InputActive : Component
{
    public SceneObject? target;
    public bool state = true;

    protected override void Update()
    {
        if (Input.ButtonUp(0) && target != null) target.Active = state;
    }
}
