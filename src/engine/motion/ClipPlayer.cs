namespace Engine;

/// <summary>What a clip does at its end. One that holds its last pose counts as still playing.</summary>
public enum ClipWrap { Once, Loop, Hold }

/// <summary>How one player plays one clip.</summary>
public sealed class ClipState(Clip clip)
{
    public Clip Clip => clip;
    public bool Enabled { get; set; }
    /// <summary>Runs on through all rounds, for days. Small steps would be lost in a shorter number.</summary>
    public double Time { get; set; }
    public float NormalizedTime { get => (float)(Time / clip.Length); set => Time = value * clip.Length; }
    public float Speed { get; set; } = 1;
    /// <summary>Playing a clip stops the others of its layer; layers add up.</summary>
    public int Layer { get; set; }
    public ClipWrap Wrap { get; set; } = clip.Loop ? ClipWrap.Loop : ClipWrap.Once;
}

/// <summary>Plays clips by name, without states or fades: machines, doors, signs. An unknown name does nothing.</summary>
public sealed class ClipPlayer : Poser
{
    readonly List<ClipState> _states = [];
    readonly Queue<string> _queued = [];

    /// <summary>Plays whenever the object appears.</summary>
    public string Clip { get; set; } = "";
    /// <summary>The file in content/clips that is asked first for a name.</summary>
    public string Clips { get; set; } = "";
    /// <summary>Where <see cref="Clip"/> begins, 0 to 1, so that neighbours do not move in step.</summary>
    public float Offset { get; set; }

    public ClipState? this[string name]
    {
        get
        {
            foreach (var state in _states) if (state.Clip.Name == name) return state;
            return (MotionFiles.Clip($"{Clips}/{name}") ?? MotionFiles.Clip(name)) is { } clip ? Add(clip) : null;
        }
    }

    public ClipState Add(Clip clip)
    {
        if (_states.Find(state => state.Clip == clip) is { } known) return known;
        _states.Insert(0, new(clip));
        return _states[0];
    }

    public bool Has(string name) => this[name] != null;
    public bool Playing => _states.Exists(static state => state.Enabled);
    public bool IsPlaying(string name) => this[name] is { Enabled: true };

    /// <summary>From its start, unless it is playing already.</summary>
    public bool Play(string name)
    {
        if (this[name] is not { } wanted) return false;
        _queued.Clear();
        Begin(wanted);
        return true;
    }

    public bool Play() => Play(Clip);

    void Begin(ClipState wanted)
    {
        if (!wanted.Enabled) wanted.Time = wanted.Speed < 0 ? wanted.Clip.Length : 0;
        foreach (var state in _states) if (state.Layer == wanted.Layer) state.Enabled = state == wanted;
    }

    /// <summary>Plays it when nothing else plays any more.</summary>
    public void Queue(string name)
    {
        if (Has(name)) _queued.Enqueue(name);
    }

    /// <summary>Stops one clip, or all; the joints stay as they are.</summary>
    public void Stop(string? name = null)
    {
        if (name is null) _queued.Clear();
        foreach (var state in _states) state.Enabled &= name is not null && state.Clip.Name != name;
    }

    /// <summary>Stands still in one moment of a clip.</summary>
    public void Show(string name, float seconds)
    {
        if (this[name] is not { } state) return;
        Stop();
        Mix(state.Clip, seconds, state.Clip.Loop, 1);
        Pose();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Clip != "" && Play(Clip)) this[Clip]!.NormalizedTime = Offset;
    }

    protected override void OnDisable()
    {
        if (!Object.ActiveInTree) Stop();
    }

    public override void Advance(float seconds)
    {
        if (!Playing && _queued.TryDequeue(out var next)) Begin(this[next]!);
        if (!Playing) return;
        for (int i = 0; i < _states.Count; i++)
        {
            var state = _states[i];
            if (!state.Enabled) continue;
            double before = state.Time, now = state.Time += seconds * state.Speed;
            Mix(state.Clip, now, state.Wrap == ClipWrap.Loop, 1);
            if (state.Wrap == ClipWrap.Once && (state.Speed < 0 ? now <= 0 : now >= state.Clip.Length)) state.Enabled = false;
            state.Clip.SendEvents(Object, before, now, state.Wrap == ClipWrap.Loop);
        }
        Pose();
    }
}
