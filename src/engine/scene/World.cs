using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// The parts of a frame, in order. Other rooms of the engine hang their work on one; game code uses the hooks of components.
/// </summary>
public enum Phase
{
    /// <summary>A snapshot of keys, mouse and touches.</summary>
    Input,
    /// <summary>Pointer events of the interface, so that the town knows what they took.</summary>
    Interface,
    Physics, Start, Frame, Routines, Streams, Tweens, Animation, Late, Layout, EndOfFrame, Cleanup,
}

/// <summary>All loaded scenes as one world: runs its frames, finds its objects, buries its dead.</summary>
public static class World
{
    static readonly List<Action>[] Work = [.. Enum.GetValues<Phase>().Select(_ => new List<Action>())];
    static readonly List<Component> Starting = [];
    static readonly FrameHooks Fixed = new(Component.Hook.Fixed, static c => c.FixedUpdate());
    static readonly FrameHooks Frames = new(Component.Hook.Frame, static c => c.Update());
    static readonly FrameHooks Late = new(Component.Hook.Late, static c => c.LateUpdate());
    static readonly List<(SceneObject Object, double Due)> Dying = [];
    static readonly List<(Component Component, string Method, double Due)> Calls = [];
    static readonly ConcurrentQueue<Action> Posted = new();

    static World() => Install();

    /// <summary>Hangs the engine's own rooms on their parts of the frame.</summary>
    static void Install()
    {
        Input.Start();
        Alerts.Start();
        Streams.Start();
        Tweens.Start();
        Poser.Install();
        Dynamics.Install();
        Mixer.Start();
        Notifications.Start();
        Preferences.Start();
        SceneFiles.Start();
        Texture.Start();
        ModelShape.Start();
        Map.Start();
        Pointer.Start();
        DebugGui.Start();
        Canvas.Install();
    }

    /// <summary>Adds work to a part of every frame, after what is there already.</summary>
    public static void On(Phase phase, Action work) => Work[(int)phase].Add(work);
    public static void Off(Phase phase, Action work) => Work[(int)phase].Remove(work);

    /// <summary>Runs an action on the game's thread, in the next frame; callable from any thread.</summary>
    public static void Post(Action action) => Posted.Enqueue(action);

    /// <summary>Advances the world by one frame; <paramref name="realSeconds"/> have passed since the last one.</summary>
    public static void Step(double realSeconds = Time.Step) => Step(realSeconds, realSeconds);

    /// <param name="sinceInput">See <see cref="Time.InputDelta"/>.</param>
    internal static void Step(double realSeconds, double sinceInput)
    {
        Time.Advance(realSeconds, sinceInput);
        // Only what waited at the start of the frame: an action that posts itself again must not hold the frame up.
        for (int n = Posted.Count; n > 0 && Posted.TryDequeue(out var action); n--) Guard.Run(action);
        for (var phase = Phase.Input; phase <= Phase.Cleanup; phase++)
        {
            switch (phase)
            {
                case Phase.Physics when Time.Scale > 0: Fixed.Run(); break;
                case Phase.Start: RunStarts(); break;
                case Phase.Frame: Frames.Run(); break;
                case Phase.Routines: Routine.RunDue(endOfFrame: false); RunCalls(); break;
                case Phase.Late: Late.Run(); break;
                case Phase.EndOfFrame: Routine.RunDue(endOfFrame: true); break;
                case Phase.Cleanup: DestroyWhatIsDue(); break;
            }
            var work = Work[(int)phase];
            for (int i = 0; i < work.Count; i++) Guard.Run(work[i]);
        }
    }

    /// <summary>Makes what an awaited task continues with run on the game's thread.</summary>
    public static void OwnThread() => SynchronizationContext.SetSynchronizationContext(new Thread());

    sealed class Thread : SynchronizationContext
    {
        public override void Post(SendOrPostCallback call, object? state) => World.Post(() => call(state));
        public override SynchronizationContext CreateCopy() => this;
    }

    internal static void List(Component component, Component.Hook hooks)
    {
        if (!component.Started) Starting.Add(component);
        if ((hooks & Component.Hook.Fixed) != 0) Fixed.Add(component);
        if ((hooks & Component.Hook.Frame) != 0) Frames.Add(component);
        if ((hooks & Component.Hook.Late) != 0) Late.Add(component);
    }

    // A start hook may add components; they start in the same pass.
    static void RunStarts()
    {
        for (int i = 0; i < Starting.Count; i++)
        {
            var component = Starting[i];
            if (component.Started || !component.Running) continue;
            component.Started = true;
            Guard.Run(component, static c => c.Start());
        }
        Starting.Clear();
    }

    /// <summary>The components with one frame hook, in the order they were enabled.</summary>
    sealed class FrameHooks(Component.Hook hook, Action<Component> call)
    {
        readonly List<Component> _list = [];

        public void Add(Component component)
        {
            if ((component.Listed & hook) != 0) return;
            component.Listed |= hook;
            _list.Add(component);
        }

        // What is switched on during the run joins in the next frame; what is switched off is dropped when its turn comes.
        public void Run()
        {
            int kept = 0, count = _list.Count;
            for (int i = 0; i < count; i++)
            {
                var component = _list[i];
                if (!component.Running) { component.Listed &= ~hook; continue; }
                _list[kept++] = component;
                if (component.Started) Guard.Run(component, call);
            }
            _list.RemoveRange(kept, count - kept);
        }

        public void Clear() => _list.Clear();
    }

    internal static void Bury(SceneObject dead, float delay)
    {
        // The sooner of two wishes counts.
        double due = delay <= 0 ? 0 : Time.Now + delay;
        int known = Dying.FindIndex(d => ReferenceEquals(d.Object, dead));
        if (known < 0) Dying.Add((dead, due));
        else if (due < Dying[known].Due) Dying[known] = (dead, due);
    }

    static void DestroyWhatIsDue()
    {
        for (int i = 0; i < Dying.Count; i++)
        {
            if (Dying[i].Due > Time.Now) continue;
            var dead = Dying[i].Object;
            Dying.RemoveAt(i--);
            dead.DestroyNow();
        }
    }

    internal static void Later(Component component, string method, float seconds) => Calls.Add((component, method, Time.Now + seconds));

    // Only what waited before: a call that asks for itself again must not hold the frame up.
    static void RunCalls()
    {
        for (int i = 0, left = Calls.Count; left > 0; i++, left--)
        {
            var (component, method, due) = Calls[i];
            if (due > Time.Now && component != null) continue;
            Calls.RemoveAt(i--);
            if (component != null) Guard.Run(() => Messages.Call(component, method));
        }
    }

    /// <summary>The active object at an absolute path over all scenes ("UI/UICamera/Panel (Step 0)"); a leading "/" is allowed.</summary>
    public static SceneObject? Find(string path)
    {
        var rest = path.AsSpan().TrimStart('/');
        int cut = rest.IndexOf('/');
        var name = cut < 0 ? rest : rest[..cut];
        foreach (var scene in Scene.Loading)
            foreach (var root in scene.Roots)
            {
                if (!root.ActiveInTree || !name.SequenceEqual(root.Name)) continue;
                if (cut < 0) return root;
                if (root.Find(rest[(cut + 1)..], activeOnly: true) is { } found) return found;
            }
        return null;
    }

    /// <summary>The first active object of this name anywhere.</summary>
    public static SceneObject? FindNamed(string name)
    {
        foreach (var scene in Scene.Loading) foreach (var root in scene.Roots) if (In(root) is { } found) return found;
        return null;

        SceneObject? In(SceneObject at)
        {
            if (!at.ActiveInTree) return null;
            if (at.Name == name) return at;
            foreach (var child in at.Children) if (In(child) is { } found) return found;
            return null;
        }
    }

    /// <summary>The first component of a type on an active object.</summary>
    public static T? FindAny<T>() where T : class
    {
        foreach (var scene in Scene.Loading)
            foreach (var root in scene.Roots) if (root.ActiveInTree && root.GetBelow<T>() is { } found) return found;
        return null;
    }

    /// <summary>All components of a type on active objects.</summary>
    public static List<T> FindAll<T>() where T : class
    {
        var all = new List<T>();
        foreach (var scene in Scene.Loading) foreach (var root in scene.Roots) if (root.ActiveInTree) root.GetAllBelow(all);
        return all;
    }

    /// <summary>The player cannot see the game, which goes on all the same.</summary>
    internal static bool Paused { get; private set; }

    /// <summary>Only changes are told: a window is also "restored" when it was maximised, and that is no return to the game.</summary>
    public static void Pause(bool paused)
    {
        if (paused == Paused) return;
        Paused = paused;
        if (paused) Leave();
        Tell(c => c.OnPause(paused));
        SoundDevice.Pause(paused);
        if (paused) Preferences.Flush();
    }

    /// <summary>The machine has slept since the last frame. That is a pause like any other, and over before anything in the game moves.</summary>
    public static void Sleep(double seconds)
    {
        bool wasPaused = Paused;
        Pause(true);
        Time.Sleep(seconds);
        Pause(wasPaused);
    }

    /// <summary>The keyboard is the game's. A pause may end without it: the machine has woken, or the window is seen again behind another.</summary>
    public static bool Focused { get; private set; } = true;

    public static void Focus(bool focused)
    {
        Focused = focused;
        if (!focused) Leave();
        Tell(c => c.OnFocus(focused));
    }

    public static void Quit()
    {
        Leave();
        Tell(c => c.OnQuit());
        Preferences.Flush();
    }

    static void Leave() => Tell(static c => c.OnLeave());

    static void Tell(Action<Component> call)
    {
        foreach (var component in FindAll<Component>()) if (component != null) Guard.Run(component, call);
    }

    /// <summary>Raised when the world has been emptied: what game code keeps for a whole run starts over here.</summary>
    public static event Action? Emptied;

    /// <summary>Back to an empty world, for tests and for a restart of the whole game in one process.</summary>
    public static void Reset()
    {
        Scene.Reset();
        Fixed.Clear(); Frames.Clear(); Late.Clear();
        Starting.Clear(); Dying.Clear(); Calls.Clear(); Posted.Clear();
        foreach (var work in Work) work.Clear();
        Paused = false;
        Focused = true;
        Routine.Reset();
        Streams.Reset();
        Tweens.Reset();
        Poser.ForgetAll();
        Input.Reset();
        Mixer.Reset();
        Alerts.Reset();
        Notifications.Reset();
        Http.Reset();
        Storage.Reset();
        Navigation.Reset();
        Screen.Reset();
        Pointer.Reset();
        Canvas.Reset();
        SceneFiles.Reset();
        Time.Reset();
        Dice.Reset();
        Log.Reset();
        Install();
        Emptied?.Invoke();
    }
}
