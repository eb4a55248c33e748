using static Engine.AnimatorDefinition;

namespace Engine;

/// <summary>Where an animator stands. The normalised time runs past 1; the length is in seconds.</summary>
public readonly record struct AnimatorState(string Name, int Id, int FullId, float NormalizedTime, float Length)
{
    public bool Is(string name) => Is(Animator.Hash(name));
    public bool Is(int id) => id == Id || id == FullId;
}

/// <summary>A state or parameter of an animator: its name or the <see cref="Animator.Hash"/> of it.</summary>
public readonly record struct AnimatorKey(int Id)
{
    public static implicit operator AnimatorKey(int id) => new(id);
    public static implicit operator AnimatorKey(string name) => new(Animator.Hash(name));
}

/// <summary>
/// Plays the states of a definition, fades between them and follows its transitions. Asking for an unknown state changes nothing.
/// During a fade the old state is still the current one. Switching the object off puts it back to its start.
/// </summary>
public sealed class Animator : Poser
{
    readonly Dictionary<int, float> _parameters = [];
    readonly HashSet<int> _triggers = [];
    readonly Dictionary<State, StateBehaviour[]> _behaviours = [];
    State? _state, _next;
    double _time, _nextTime;
    float _fade, _faded;
    bool _begun, _stopped;

    /// <summary>A file in content/animators. Without one, every clip is a state.</summary>
    public string Definition { get; set; } = "";
    public float Speed { get; set; } = 1;

    /// <summary>The same in every run. A state answers to that of its name and of "Base Layer." with its name.</summary>
    public static int Hash(string name) => NameId.Of(name);

    AnimatorDefinition Plan
    {
        get
        {
            if (MotionFiles.Definition(Definition) is { } plan) return plan;
            Log.Warning($"no animator '{Definition}' in content/animators");
            return MotionFiles.Definition("")!;
        }
    }

    public AnimatorState State
    {
        get
        {
            Begin();
            return _state is { } state ? new(state.Name, state.Id, state.FullId, (float)_time, Length(state)) : new("", 0, 0, 1, 0);
        }
    }

    public bool Has(AnimatorKey state) => Plan[state.Id] != null;

    /// <summary>Changes to a state at once. The one that plays already goes on, unless a time is given.</summary>
    public void Play(AnimatorKey state, float? normalizedTime = null)
    {
        if (Plan[state.Id] is not { } wanted) return;
        (_begun, _stopped) = (true, false);
        if (wanted == _state && normalizedTime is null) DropFade();
        else Go(wanted, 0, normalizedTime ?? 0);
    }

    public void CrossFade(AnimatorKey state, float seconds)
    {
        Begin();
        if (Plan[state.Id] is not { } wanted) return;
        _stopped = false;
        if (wanted != (_next ?? _state)) Go(wanted, seconds, 0);
    }

    /// <summary>Fades over a part of the present state's length.</summary>
    public void CrossFadeNormalized(AnimatorKey state, float part) => CrossFade(state, part * State.Length);

    public float GetFloat(AnimatorKey name) => _parameters.GetValueOrDefault(name.Id);
    public bool GetBool(AnimatorKey name) => GetFloat(name) != 0;
    public void SetFloat(AnimatorKey name, float value) => _parameters[name.Id] = value;
    public void SetInteger(AnimatorKey name, int value) => SetFloat(name, value);
    public void SetBool(AnimatorKey name, bool value) => SetFloat(name, value ? 1 : 0);

    /// <summary>One step of <paramref name="delta"/> seconds towards a value that is nearly reached after the damping time.</summary>
    public void SetFloat(AnimatorKey name, float value, float dampTime, float delta) =>
        SetFloat(name, dampTime <= 0 ? value : float.Lerp(value, GetFloat(name), MathF.Exp(-2 * delta / dampTime)));

    /// <summary>Stays set until a transition uses it.</summary>
    public void SetTrigger(AnimatorKey name) => _triggers.Add(name.Id);

    /// <summary>Stands still until a state is asked for.</summary>
    public void Stop() => _stopped = true;

    /// <summary>Back to the first state, with no parameter set.</summary>
    public void Reset()
    {
        DropFade();
        Tell(_state, entering: false);
        _parameters.Clear();
        _triggers.Clear();
        _state = null;
        _begun = false;
        _stopped = false;
    }

    protected override void OnDisable()
    {
        if (!Object.ActiveInTree) Reset();
    }

    void Begin()
    {
        if (_begun) return;
        _begun = true;
        if (Plan.First is { } first) Go(first, 0, 0);
    }

    void Go(State to, float fade, float time)
    {
        // A fade that is cut short goes on from whichever side shows more.
        if (_next != null && fade > 0 && _faded > _fade / 2) EndFade();
        DropFade();
        _next = to;
        _nextTime = time;
        _fade = fade;
        _faded = 0;
        if (fade <= 0 || _state == null) EndFade();
        Tell(to, entering: true);
    }

    void DropFade()
    {
        (var dropped, _next) = (_next, null);
        Tell(dropped, entering: false);
    }

    void EndFade()
    {
        var left = _state;
        _state = _next;
        _time = _nextTime;
        _next = null;
        Tell(left, entering: false);
    }

    void Tell(State? state, bool entering)
    {
        if (state is not { Behaviours.Count: > 0 }) return;
        if (!_behaviours.TryGetValue(state, out var own)) _behaviours[state] = own = [.. state.Behaviours.Select(static make => make())];
        foreach (var behaviour in own) Guard.Run<Animator>(this, entering ? behaviour.OnEnter : behaviour.OnExit);
    }

    public override void Advance(float seconds)
    {
        Begin();
        if (_stopped || _state == null) return;
        if (_next == null && !Follow(Plan.FromAny)) Follow(_state.Ways);
        if (_state is not { } state) return;
        seconds *= Speed;
        double before = _time, now = _time += seconds / Length(state);
        if (_next != null)
        {
            _nextTime += seconds / Length(_next);
            if ((_faded += Math.Abs(seconds)) >= _fade) EndFade();
        }
        float share = _next == null ? 0 : _faded / _fade;
        Mix(_state, _time, 1 - share);
        Mix(_next, _nextTime, share);
        Pose();
        if (state.Clips is [var (_, clip)]) clip.SendEvents(Object, before * clip.Length, now * clip.Length, clip.Loop);
    }

    bool Follow(List<Transition> ways)
    {
        foreach (var way in ways)
        {
            if (_time < way.After || !Open(way)) continue;
            bool triggered = false;
            foreach (var condition in way.Conditions) triggered |= _triggers.Remove(condition.Parameter);
            // A lasting condition must not start the same state over in every frame.
            if (way.To == _state && !triggered && way.After == 0) continue;
            Go(way.To, way.Fade, 0);
            return true;
        }
        return false;
    }

    bool Open(Transition way)
    {
        foreach (var condition in way.Conditions)
            if (!condition.Holds(_triggers.Contains(condition.Parameter) ? 1 : GetFloat(condition.Parameter))) return false;
        return true;
    }

    /// <summary>The two clips of a state between which its parameter lies, and the share of the second.</summary>
    (Clip Low, Clip High, float Share) Blend(State state)
    {
        var clips = state.Clips;
        float value = GetFloat(state.BlendBy);
        int i = 0;
        while (i < clips.Length - 1 && clips[i + 1].At <= value) i++;
        if (i == clips.Length - 1 || value <= clips[i].At) return (clips[i].Clip, clips[i].Clip, 0);
        return (clips[i].Clip, clips[i + 1].Clip, (value - clips[i].At) / (clips[i + 1].At - clips[i].At));
    }

    float Length(State state) => state.Clips.Length > 0 && Blend(state) is var (low, high, share) ? float.Lerp(low.Length, high.Length, share) : 1;

    void Mix(State? state, double time, float weight)
    {
        if (state is not { Clips.Length: > 0 }) return;
        var (low, high, share) = Blend(state);
        Mix(low, time * low.Length, low.Loop, weight * (1 - share));
        Mix(high, time * high.Length, high.Loop, weight * share);
    }
}

/// <summary>A routine's wait until a state has played once or is left.</summary>
public sealed class WaitForAnimator(Animator? animator, AnimatorKey state) : WaitCondition
{
    public WaitForAnimator(SceneObject on, string state) : this(on.Get<Animator>(), state) { }

    protected internal override bool KeepWaiting => animator != null && animator.State is { NormalizedTime: < 1 } now && now.Is(state.Id);
}

/// <summary>A routine's wait until a clip has stopped, or holds its last pose.</summary>
public sealed class WaitForAnimation(ClipPlayer? animation, string clip) : WaitCondition
{
    protected internal override bool KeepWaiting =>
        animation != null && animation[clip] is { Enabled: true } and ({ Wrap: not ClipWrap.Hold } or { NormalizedTime: < 1 });
}
