namespace Engine;

/// <summary>
/// A change over game time that code has started (see <see cref="Tweens"/>). It runs from the moment it is made, beside any others
/// of its target; it ends silently with a destroyed target and goes on with an inactive one.
/// </summary>
public abstract class Tweener(SceneObject? target)
{
    float _delay;
    int _loops = 1, _pass;
    bool _backAndForth, _begun, _shown, _atEnd;
    Action? _started, _stepped, _finished;
    private protected Ease Ease = Ease.OutQuad;
    private protected Curve? Curve;

    internal double Clock;
    internal bool InSequence;
    internal SceneObject? Target = target;

    /// <summary>Seconds of one pass.</summary>
    public float Duration { get; private protected set; }
    /// <summary>Neither finished nor killed.</summary>
    public bool Playing { get => field && Target is not { Destroyed: true }; private set; } = true;
    internal float Total => _loops < 0 ? float.PositiveInfinity : _delay + Duration * _loops;

    public Tweener Eased(Ease ease) => With(() => (Ease, Curve) = (ease, null));
    public Tweener Eased(Curve? curve) => With(() => Curve = curve);
    public Tweener Delayed(float seconds) => With(() => _delay = seconds);
    /// <summary>So many passes in all; -1 is endless.</summary>
    public Tweener Loops(int count, bool backAndForth = false) => With(() => (_loops, _backAndForth) = (count == 0 ? 1 : count, backAndForth));
    /// <summary>Ends with this object and counts among its tweens.</summary>
    public Tweener For(SceneObject owner) => With(() => Target = owner);
    public Tweener OnStart(Action call) => With(() => _started += call);
    public Tweener OnStep(Action call) => With(() => _stepped += call);
    public Tweener OnFinished(Action call) => With(() => _finished += call);

    Tweener With(Action setting)
    {
        setting();
        return this;
    }

    /// <summary>Stops where it stands; no callback runs.</summary>
    public void Kill() => Playing = false;

    /// <summary>Jumps to the end, with the callbacks on the way. An endless one has no end and plays on.</summary>
    public void Complete()
    {
        if (_loops >= 0) Seek(Total);
    }

    /// <summary>Reads the values to start from.</summary>
    private protected virtual void Begin() { }
    /// <summary>Shows a moment of one pass.</summary>
    private protected abstract void Show(float seconds);
    private protected virtual void Rewind() => Show(0);

    internal void Seek(double at)
    {
        if (!Playing) return;
        bool ends = at >= Total - 1e-5f;
        if (at < _delay && !ends)
        {
            if (_shown) Rewind();
            _shown = false;
            _atEnd = false;
            _pass = 0;
            return;
        }
        if (ends && _atEnd) return;
        (_shown, _atEnd) = (true, ends);
        if (!_begun)
        {
            _begun = true;
            _started?.Invoke();
            Begin();
        }
        int pass = ends ? _loops - 1 : Duration > 0 ? (int)((at - _delay) / Duration) : 0;
        if (pass > _pass) EndPass();
        _pass = pass;
        float within = ends ? Duration : (float)(at - _delay - (double)pass * Duration);
        if (Playing) Show(Backwards ? Duration - within : within);
        if (!Playing) return;
        _stepped?.Invoke();
        if (!ends) return;
        Playing &= InSequence;
        _finished?.Invoke();
    }

    bool Backwards => _backAndForth && _pass % 2 == 1;

    void EndPass()
    {
        Show(Backwards ? 0 : Duration);
        if (!_backAndForth) Rewind();
    }
}

/// <summary>A tween of one value. Its beginning runs when its delay is over and gives what shows an eased 0 to 1.</summary>
sealed class ValueTween : Tweener
{
    readonly Func<Action<float>> _begin;
    Action<float> _show = null!;

    public ValueTween(SceneObject? target, float seconds, Func<Action<float>> begin) : base(target) =>
        (Duration, _begin) = (Math.Max(0, seconds), begin);

    private protected override void Begin() => _show = _begin();

    private protected override void Show(float seconds)
    {
        float t = Duration > 0 ? seconds / Duration : 1;
        _show(Curve?.At(t) ?? (t >= 1 ? 1 : Ease.At(t)));
    }
}

/// <summary>Tweens, pauses and calls in a row. Give a tween its delay and loops before adding it; an endless one cannot be added.</summary>
public sealed class Sequence : Tweener
{
    readonly List<(float Start, Tweener Part)> _parts = [];
    float _lastStart, _at;

    internal Sequence(SceneObject? target) : base(target) { }

    public Sequence Append(Tweener part) => Insert(_lastStart = Duration, part);
    /// <summary>Starts together with the part appended last.</summary>
    public Sequence Join(Tweener part) => Insert(_lastStart, part);
    public Sequence Wait(float seconds) => Append(Tweens.After(seconds, static () => { }));
    public Sequence Call(Action call) => Append(Tweens.After(0, call));

    public Sequence Insert(float at, Tweener part)
    {
        if (float.IsInfinity(part.Total)) throw new ArgumentException("an endless tween cannot be part of a sequence");
        part.InSequence = true;
        _parts.Add((at, part));
        Duration = Math.Max(Duration, at + part.Total);
        return this;
    }

    // Backwards the later parts go first, so that the earlier ones have the last word.
    private protected override void Show(float seconds)
    {
        bool back = seconds < _at;
        _at = seconds;
        for (int i = 0; i < _parts.Count && Playing; i++)
        {
            var (start, part) = _parts[back ? _parts.Count - 1 - i : i];
            part.Seek(seconds >= Duration ? part.Total : seconds - start);
        }
    }

    private protected override void Rewind() => Show(-1);
}
