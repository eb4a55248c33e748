using System.Numerics;

namespace Engine;

public enum Repeat { Once, Loop, PingPong }

/// <summary>
/// Animates one property of its object, from one value to another. Those that a file has switched on play whenever the object
/// appears; others wait for code.
/// </summary>
public abstract class Tween : Component
{
    float _factor, _waited;
    bool _forward = true, _done, _plays;

    public float Duration { get; set; } = .3f;
    public float Delay { get; set; }
    public Ease Ease { get; set; } = Ease.OutQuad;
    /// <summary>Used instead of <see cref="Ease"/>.</summary>
    public Curve? Curve { get; set; }
    public Repeat Repeat { get; set; }
    public Callbacks Finished { get; set; } = new();

    /// <summary>How far it is, 0 to 1, before easing.</summary>
    public float Factor
    {
        get => _factor;
        set
        {
            _factor = Math.Clamp(value, 0, 1);
            Sample();
        }
    }

    /// <summary>Shows the state at a time from 0 to 1; easing may lead beyond both.</summary>
    protected abstract void Apply(float t);

    void Sample() => Apply(Curve?.At(_factor) ?? Ease.At(_factor));

    /// <summary>Back to where it begins: the first value, or the last one when it plays backwards.</summary>
    public void Reset()
    {
        (_waited, _done) = (0, false);
        Factor = _forward ? 0 : 1;
    }

    /// <summary>Plays on from where it stands.</summary>
    public void Play(bool forward = true)
    {
        _forward = forward;
        _done = false;
        Enabled = true;
        if (Duration <= 0) Finish();
    }

    public void PlayFromStart(bool forward = true)
    {
        _forward = forward;
        Reset();
        Play(forward);
    }

    /// <summary>Goes to the end at once.</summary>
    public void Finish()
    {
        _done = true;
        Factor = _forward ? 1 : 0;
        Finished.Run();
    }

    protected override void Awake() => _plays = Enabled;
    protected override void OnEnable()
    {
        if (_plays) PlayFromStart(_forward);
    }

    /// <summary>Still on its way, or about to begin.</summary>
    public bool Playing => Running && !_done;

    protected internal override void Update()
    {
        if (_done) return;
        _waited += Time.Delta;
        if (_waited < Delay) return;
        float step = Duration <= 0 ? 1 : Time.Delta / Duration, next = _factor + (_forward ? step : -step);
        switch (Repeat)
        {
            case Repeat.Once when _forward ? next >= 1 : next <= 0:
                Finish();
                return;
            case Repeat.Loop: next -= MathF.Floor(next); break;
            case Repeat.PingPong when next is > 1 or < 0:
                _forward = !_forward;
                next = next > 1 ? 2 - next : -next;
                break;
        }
        Factor = next;
    }

    /// <summary>The object's tween of this kind, made if it has none, ready for values that code gives.</summary>
    protected static T On<T>(SceneObject on, float duration, Ease ease = Ease.OutQuad) where T : Tween, new()
    {
        var tween = on.Get<T>() ?? on.Add(new T { Enabled = false });
        tween.Duration = duration;
        tween.Ease = ease;
        tween.Curve = null;
        tween.Delay = 0;
        tween.Repeat = Repeat.Once;
        tween.Finished = new();
        (tween._plays, tween._forward) = (false, true);
        return tween;
    }
}

public class TweenAlpha : Tween
{
    public float From { get; set; }
    public float To { get; set; } = 1;

    protected override void Apply(float t)
    {
        if (Get<Widget>() is { } widget) widget.Alpha = From + (To - From) * t;
    }

    public static TweenAlpha Begin(SceneObject on, float duration, float to)
    {
        var tween = On<TweenAlpha>(on, duration);
        (tween.From, tween.To) = (on.Get<Widget>()?.Alpha ?? 1, to);
        tween.PlayFromStart();
        return tween;
    }
}

public class TweenColor : Tween
{
    public Color From { get; set; } = Color.White;
    public Color To { get; set; } = Color.White;

    protected override void Apply(float t)
    {
        if (Get<Widget>() is { } widget) widget.Color = Color.Lerp(From, To, t);
    }
}

public class TweenPosition : Tween
{
    Vector3 _home;

    public Vector3 From { get; set; }
    public Vector3 To { get; set; }
    /// <summary>Counts from where the object stood when it first appeared, which a file does not know.</summary>
    public bool Relative { get; set; }

    protected override void Awake()
    {
        base.Awake();
        _home = Object.Position;
    }

    protected override void Apply(float t) => Object.Position = (Relative ? _home : default) + From + (To - From) * t;

    public static TweenPosition Begin(SceneObject on, float duration, Vector3 to, Ease ease = Ease.OutQuad)
    {
        var tween = On<TweenPosition>(on, duration, ease);
        tween.From = on.Position;
        tween.To = to;
        tween.Relative = false;
        tween.PlayFromStart();
        return tween;
    }
}

/// <summary>Turns about the axis that points out of the screen; degrees, counter-clockwise.</summary>
public class TweenRotation : Tween
{
    public float From { get; set; }
    public float To { get; set; } = 360;

    protected override void Apply(float t) => Object.Angles = new(0, 0, From + (To - From) * t);
}

public class TweenScale : Tween
{
    public Vector3 From { get; set; } = Vector3.One;
    public Vector3 To { get; set; } = Vector3.One;

    protected override void Apply(float t) => Object.Scale = From + (To - From) * t;

    public static TweenScale Begin(SceneObject on, float duration, Vector3 to)
    {
        var tween = On<TweenScale>(on, duration);
        (tween.From, tween.To) = (on.Scale, to);
        tween.PlayFromStart();
        return tween;
    }
}

/// <summary>The shown part of a sprite.</summary>
public class TweenFill : Tween
{
    public float From { get; set; }
    public float To { get; set; } = 1;

    protected override void Apply(float t)
    {
        if (Get<Sprite>() is { } sprite) sprite.Amount = From + (To - From) * t;
    }
}
