using System.Numerics;
using Engine;

/// <summary>A tween that counts seconds and starts from an end each time it is played.</summary>
public abstract class TweenerBase : Component
{
    public enum PlayStyle { Once, Loop, Pingpong }
    public enum PlayDiration { Forward, Backward }

    public PlayStyle style;
    public Curve curve = Curve.Line;
    public float duration = 1, startDelay;
    public bool playOnEnabled = true;

    PlayDiration direction;
    float elapsed, currentDelay;

    public bool playing { get; private set; }

    protected abstract void OnTweenUpdate(float t);

    public virtual void ResetToBeginning() => Rest(PlayDiration.Forward, 0);
    public virtual void ResetToFinish() => Rest(PlayDiration.Backward, 1);

    public virtual void PlayForward()
    {
        ResetToBeginning();
        playing = true;
    }

    public virtual void PlayBackward()
    {
        ResetToFinish();
        playing = true;
    }

    protected override void OnEnable()
    {
        if (playOnEnabled) PlayForward();
    }

    protected override void Update()
    {
        if (currentDelay < startDelay) currentDelay += Time.Delta;
        else if (playing) Advance();
    }

    void Advance()
    {
        bool forward = direction == PlayDiration.Forward;
        elapsed += forward ? Time.Delta : -Time.Delta;
        if (forward ? elapsed >= duration : elapsed <= 0)
        {
            if (style == PlayStyle.Once) playing = false;
            else if (style == PlayStyle.Loop) elapsed = forward ? 0 : duration;
            else direction = forward ? PlayDiration.Backward : PlayDiration.Forward;
        }
        OnTweenUpdate(curve.At(elapsed / duration));
    }

    void Rest(PlayDiration next, float at)
    {
        playing = false;
        currentDelay = 0;
        direction = next;
        elapsed = at * duration;
        OnTweenUpdate(at);
    }
}

public class VexaGUITweenColor : TweenerBase
{
    public Color from = Color.White, to = Color.White;

    protected override void OnTweenUpdate(float t)
    {
        if (Get<Widget>() is { } graphic) graphic.Color = Color.Lerp(from, to, Math.Clamp(t, 0, 1));
    }
}

public class VexaGUITweenScale : TweenerBase
{
    public Vector3 from = Vector3.One, to = Vector3.One;

    protected override void OnTweenUpdate(float t) => Object.Scale = Vector3.Lerp(from, to, Math.Clamp(t, 0, 1));
}

/// <summary>Fades all panels from here down; where there is none, the first widget.</summary>
public class TweensAlpha : Tween
{
    public float from = 1, to = 1;

    List<Widget>? _faded;

    List<Widget> Faded => _faded ??= Object.GetAllBelow<Panel>() is { Count: > 0 } panels
        ? [.. panels]
        : [.. Object.GetAllBelow<Widget>().Take(1)];

    [Runtime]
    public float alpha
    {
        get => Faded.Count > 0 ? Faded[0].Alpha : 0;
        set
        {
            foreach (var widget in Faded) widget.Alpha = value;
        }
    }

    public static TweensAlpha Begin(SceneObject on, float duration, float start, float end)
    {
        var tween = On<TweensAlpha>(on, duration, Ease.Linear);
        tween.from = start;
        tween.to = end;
        tween.PlayFromStart();
        return tween;
    }

    protected override void Apply(float t) => alpha = float.Lerp(from, to, t);
}

/// <summary>
/// Colours all widgets from here down, and the object's own model. A light, whose colour is the hour's, goes out at
/// black.
/// </summary>
public class TweensColor : Tween
{
    const float Dark = .01f;

    public Color from = Color.White, to = Color.White;

    List<Widget>? _widgets;

    [Runtime]
    public Color color
    {
        get;
        set
        {
            field = value;
            foreach (var widget in _widgets ??= Object.GetAllBelow<Widget>()) widget.Color = value;
            if (Get<Model>() is { } model) model.Tint = value;
            if (Get<Light>() is { } light) light.Enabled = value.R + value.G + value.B > Dark;
        }
    } = Color.Black;

    public static TweensColor Begin(SceneObject on, float duration, Color from, Color to)
    {
        var tween = On<TweensColor>(on, duration, Ease.Linear);
        tween.from = from;
        tween.to = to;
        tween.PlayFromStart();
        return tween;
    }

    protected override void Apply(float t) => color = Color.Lerp(from, to, t);
}

/// <summary>Keeps the tweens of its object in step with another.</summary>
public class TweenAsync : Component
{
    public Tween target = null!;

    Tween[] tweens = [];

    protected override void Start() => tweens = [.. Object.Components.OfType<Tween>()];

    protected override void LateUpdate()
    {
        foreach (var tween in tweens)
            if (tween.Enabled) tween.Factor = target.Factor;
    }
}

/// <summary>Plays tweens from their start whenever it appears.</summary>
public class AutoPlayTween : Component
{
    public List<Tween> list = [];
    public bool foward = true;

    protected override void OnEnable()
    {
        foreach (var tween in list) tween.PlayFromStart(foward);
    }
}
