using Engine;

/// <summary>While an object with this marker is shown, changes are gathered instead of sent, but for a minute at most.</summary>
public class NetRequestDelay : Component
{
    public const float MAX_DELAY_TIME = 60;

    static readonly List<NetRequestDelay> list = [];
    static int frame = -1;

    public static float DelayTime { get; private set; }

    public static bool IsTure
    {
        get
        {
            if (frame != Time.Frame) DelayTime = list.Exists(static marker => marker.Object.Active) ? DelayTime + Time.Delta : 0;
            frame = Time.Frame;
            return DelayTime is > 0 and < MAX_DELAY_TIME;
        }
    }

    public static void ResetTime() => DelayTime = 0;

    protected override void Awake() => list.Add(this);
    protected override void OnDestroy() => list.Remove(this);
}
