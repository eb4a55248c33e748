using System.Collections;
using System.Reflection;

namespace Engine;

/// <summary>
/// Behaviour on a scene object. Order of the hooks: Awake (once, when the object first becomes active), OnEnable, Start
/// (before the first frame hook), then in each frame FixedUpdate, Update and LateUpdate; OnDisable, OnDestroy.
/// A disabled component gets no frame hooks; messages, routines and pointer notifications still reach it.
/// </summary>
public abstract class Component : Thing
{
    [Flags]
    internal enum Hook { None, Fixed = 1, Frame = 2, Late = 4, Moved = 8 }

    static readonly Dictionary<Type, Hook> Declared = [];

    readonly Hook _hooks;
    bool _awake, _live, _ending, _enabled = true;
    internal Hook Listed;
    internal bool Started;
    internal List<Routine>? Routines;

    protected Component()
    {
        var type = GetType();
        if (Declared.TryGetValue(type, out _hooks)) return;
        _hooks = (Overrides(nameof(FixedUpdate)) ? Hook.Fixed : 0) | (Overrides(nameof(Update)) ? Hook.Frame : 0)
            | (Overrides(nameof(LateUpdate)) ? Hook.Late : 0) | (Overrides(nameof(OnMoved)) ? Hook.Moved : 0);
        Declared[type] = _hooks;

        bool Overrides(string name) => type.GetMethod(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, [])!
            .DeclaringType != typeof(Component);
    }

    public SceneObject Object { get; private set; } = null!;
    public string Name { get => Object.Name; set => Object.Name = value; }

    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value) return;
            _enabled = value;
            if (_live) Run(value);
        }
    }

    /// <summary>Enabled on an object that is active with all its parents.</summary>
    public bool Running => _live && _enabled;

    internal bool Follows => (_hooks & Hook.Moved) != 0;

    internal void Attach(SceneObject owner) => Object = owner;

    internal void SetLive(bool on)
    {
        if (_live == on || Destroyed) return;
        _live = on;
        if (on && !_awake)
        {
            _awake = true;
            Guard.Run(this, static c => c.Awake());
        }
        if (!on) Routine.StopAll(this);
        if (_enabled && _live == on) Run(on);
    }

    void Run(bool on)
    {
        if (on) World.List(this, _hooks);
        if (on) Guard.Run(this, static c => c.OnEnable());
        else Guard.Run(this, static c => c.OnDisable());
    }

    internal void End()
    {
        if (Destroyed) return;
        SetLive(false);
        if (_ending) return;        // the hook has asked for the end of its own object
        _ending = true;
        if (_awake) Guard.Run(this, static c => c.OnDestroy());
        Destroyed = true;
    }

    /// <summary>Takes the component off its object.</summary>
    public void Destroy()
    {
        if (Destroyed) return;
        End();
        Object.Forget(this);
    }

    public T? Get<T>() where T : class => Object.Get<T>();

    public override string ToString() => $"{Object?.Path} ({GetType().Name})";

    protected virtual void Awake() { }
    protected virtual void OnEnable() { }
    protected internal virtual void Start() { }
    protected internal virtual void FixedUpdate() { }
    protected internal virtual void Update() { }
    protected internal virtual void LateUpdate() { }
    protected virtual void OnDisable() { }
    protected virtual void OnDestroy() { }

    /// <summary>The object's place in the world has changed: it or a parent was moved, turned, scaled or re-parented.</summary>
    protected internal virtual void OnMoved() { }
    /// <summary>A child was added, removed, reordered, or switched on or off.</summary>
    protected internal virtual void OnChildrenChanged() { }

    /// <summary>The object's rigid body has begun to touch something solid.</summary>
    protected internal virtual void OnContact(Collider other) { }
    /// <summary>Something solid has come into the object's trigger.</summary>
    protected internal virtual void OnTrigger(Collider other) { }

    /// <summary>The player looks away, puts the game aside or ends it. One way out may lead past here twice.</summary>
    protected internal virtual void OnLeave() { }
    /// <summary>The window was minimised or the machine suspended (true), or is back (false).</summary>
    protected internal virtual void OnPause(bool paused) { }
    protected internal virtual void OnFocus(bool focused) { }
    protected internal virtual void OnQuit() { }

    /// <summary>
    /// Runs a routine step by step; its body runs up to the first wait before this returns. It may yield null (next frame),
    /// a number of seconds of game time, <see cref="Wait"/>, another routine or enumerator, a task or a <see cref="WaitCondition"/>.
    /// It ends when the object is switched off.
    /// </summary>
    public Routine? StartRoutine(IEnumerator steps) => Routine.Begin(this, steps, "");

    /// <summary>Starts the routine method of this name; an unknown name does nothing.</summary>
    public Routine? StartRoutine(string method, params object?[] argument) =>
        Messages.Call(this, method, argument) is IEnumerator steps ? Routine.Begin(this, steps, method) : null;

    /// <summary>Ends every run of the routine method that was started by this name.</summary>
    public void StopRoutine(string method) => Routine.StopNamed(this, method);
    public void StopRoutines() => Routine.StopAll(this);

    /// <summary>Calls a method by name after some seconds of game time; stopping routines does not stop this.</summary>
    public void CallLater(string method, float seconds) => World.Later(this, method, seconds);
}

/// <summary>A component that is told of every change in the tree below its object: a canvas, a renderer of a town.</summary>
public abstract class TreeRoot : Component
{
    protected internal abstract void TreeChanged(SceneObject at);
}
