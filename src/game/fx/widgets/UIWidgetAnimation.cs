using Engine;

/// <summary>Slides or grows a part of the screen in, and takes it away again.</summary>
public class UIWidgetAnimation : Component
{
    public enum ANIMATIONTYPE { HORIZON, VERTICAL, SCALE, SCALE_BOUNCE }

    public ANIMATIONTYPE type;
    /// <summary>Its x, y or scale when hidden and when shown.</summary>
    public float start, end;
    public bool alpha = true;
    public float delay, duration = .5f;
    public bool playAutomatically;
    /// <summary>The object stays active while it is hidden.</summary>
    public bool hideActicve = true;

    bool forward = true, play;
    float time;

    public bool IsShow() => forward;

    public void Show()
    {
        forward = true;
        play = true;
        time = -delay;
        Object.Active = true;
    }

    public void Hide() => (forward, play, time) = (false, true, -delay);

    // A Show that came before the first frame counts.
    protected override void Start()
    {
        if (playAutomatically && !play) Show();
        if (!play)
        {
            forward = false;
            time = duration;
        }
        Apply();
    }

    protected override void Update()
    {
        if (play)
        {
            time = Math.Min(time + Time.Delta, duration);
            Apply();
            play = time < duration;
        }
        if (!play && !forward) Object.Active = hideActicve;
    }

    void Apply()
    {
        float t = Math.Max(time, 0) / duration;
        var ease = type switch { ANIMATIONTYPE.SCALE_BOUNCE => Ease.OutBack, ANIMATIONTYPE.SCALE => Ease.Linear, _ => Ease.OutCirc };
        float v = float.Lerp(start, end, forward ? ease.At(t) : 1 - t);
        if (type == ANIMATIONTYPE.HORIZON) Object.SetPositionX(v, Space.Self);
        else if (type == ANIMATIONTYPE.VERTICAL) Object.SetPositionY(v, Space.Self);
        else Object.Scale = new(Math.Max(v, .01f), Math.Max(v, .01f), Object.Scale.Z);
        // A widget's alpha holds for all below it, which keep their own.
        if (alpha && Get<Widget>() is { } widget) widget.Alpha = forward ? t : 1 - t;
    }
}

/// <summary>Hides the animation of its object some seconds after it was switched on.</summary>
public class UIWidgetAnimationTimer : Component
{
    public float duration = 3;

    float time;

    protected override void OnEnable() => time = 0;
    protected override void Update() => Enabled = (time += Time.Delta) < duration;
    protected override void OnDisable() => Get<UIWidgetAnimation>()?.Hide();
}

/// <summary>Replays the tweens of a tree.</summary>
public class UITweenControl : Component
{
    public List<Tween> tweens = [];

    public void Select(SceneObject from) => from.GetAllBelow(tweens, inactive: true);

    public void Play()
    {
        if (tweens.Count == 0) Select(Object);
        foreach (var tween in tweens) tween.PlayFromStart();
    }
}

public static class UITweenerCommon
{
    public static void Restart(Tween tween, bool forward) => tween.PlayFromStart(forward);

    public static void Restart(Tween tween, Repeat style, bool forward)
    {
        tween.Repeat = style;
        tween.PlayFromStart(forward);
    }
}
