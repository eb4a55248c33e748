using Engine;

/// <summary>A page whose parts slide, grow and fade in one after the other, and leave in the opposite order.</summary>
public class PageAnimation : Component
{
    public enum ANIMATIONTYPE { HORIZON, VERTICAL, SCALE, SCALE_BOUNCE }

    public delegate void FUNC();

    /// <summary>One part of the page.</summary>
    [Record]
    public class CLIP
    {
        const float SmallestScale = .01f;

        public SceneObject? obj;
        /// <summary>Its place or scale on the closed and on the open page.</summary>
        public float start, end = 1;
        public bool alpha = true;
        public ANIMATIONTYPE type;
        /// <summary>Times the page's duration.</summary>
        public float duration = 1;
        [Runtime] public float delay;

        List<Widget> widgets = [];

        Ease Opening => type switch
        {
            ANIMATIONTYPE.SCALE => Ease.Linear,
            ANIMATIONTYPE.SCALE_BOUNCE => Ease.OutBack,
            _ => Ease.OutCirc,
        };

        public void CollectWidgets()
        {
            if (obj != null)
                widgets = obj.GetAllBelow<Widget>(inactive: true)
                    .FindAll(widget => widget is Sprite or Label or Picture);
        }

        public void Pose(float progress, bool forward)
        {
            if (obj == null) return;
            float value = float.Lerp(start, end, forward ? Opening.At(progress) : 1 - progress);
            if (type == ANIMATIONTYPE.HORIZON) obj.Position = obj.Position with { X = value };
            else if (type == ANIMATIONTYPE.VERTICAL) obj.Position = obj.Position with { Y = value };
            else obj.Scale = new(new(MathF.Max(value, SmallestScale)), obj.Scale.Z);
            if (!alpha) return;
            foreach (var widget in widgets) widget.Alpha = forward ? progress : 1 - progress;
        }
    }

    [Runtime] public FUNC? openStart, openComplete, closeStart, closeComplete;
    public CLIP[] clips = [];
    /// <summary>Seconds from one part to the next.</summary>
    public float clipDelay = .1f;
    public float duration = .2f;
    /// <summary>The moment at which an opening begins.</summary>
    public float delay;
    public bool startClose, play = true;

    float total, time;
    bool forward = true;

    protected override void Awake()
    {
        foreach (var clip in clips) clip.CollectWidgets();
        if (!startClose) return;
        SetForward();
        Pose(0);
    }

    public void SetForward() => Prepare(opening: true);
    public void SetBackward() => Prepare(opening: false);

    /// <summary>True once the run is complete.</summary>
    public bool UpdateClips(float deltaTime)
    {
        if (!play) return false;
        time += deltaTime;
        Pose(Math.Clamp(time, 0, total));
        return time >= total;
    }

    void Prepare(bool opening)
    {
        forward = opening;
        time = opening ? delay : 0;
        total = 0;
        foreach (var (index, clip) in clips.Index())
        {
            clip.delay = (opening ? index : clips.Length - 1 - index) * clipDelay;
            total = MathF.Max(total, clip.delay + duration * clip.duration);
        }
    }

    void Pose(float at)
    {
        foreach (var clip in clips)
        {
            float length = duration * clip.duration;
            clip.Pose(length > 0 ? Math.Clamp((at - clip.delay) / length, 0, 1) : 1, forward);
        }
    }
}
