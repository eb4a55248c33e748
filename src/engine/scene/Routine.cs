using System.Collections;

namespace Engine;

/// <summary>Waits that a routine can yield besides null, a number of seconds, another routine and a task.</summary>
public static class Wait
{
    /// <summary>Until the frame has been drawn: for pictures of the screen.</summary>
    public static readonly object EndOfFrame = new();
}

/// <summary>A wait that is asked once a frame.</summary>
public abstract class WaitCondition
{
    protected internal abstract bool KeepWaiting { get; }
}

/// <summary>A method that runs over several frames, owned by a component.</summary>
public sealed class Routine
{
    enum Phase { Frame, EndOfFrame }

    static readonly List<Routine> Running = [];

    readonly Component _owner;
    readonly string _name;
    readonly Stack<IEnumerator> _steps = new();
    object? _wait;
    double _due;
    int _began;
    bool _inside;

    Routine(Component owner, string name) => (_owner, _name) = (owner, name);

    public bool Ended { get; private set; }
    bool _stopped;

    internal static Routine? Begin(Component owner, IEnumerator steps, string name)
    {
        if (owner == null || !owner.Object.ActiveInTree)
        {
            Log.Warning($"{owner?.Object}: a routine cannot start on an inactive object");
            return null;
        }
        var routine = new Routine(owner, name);
        routine._steps.Push(steps);
        (owner.Routines ??= []).Add(routine);
        routine.Go();
        if (!routine.Ended) Running.Add(routine);
        return routine;
    }

    public void Stop()
    {
        if (Ended) return;
        (Ended, _stopped) = (true, true);
        _owner.Routines?.Remove(this);
        if (!_inside) Release();
    }

    void Release()
    {
        while (_steps.TryPop(out var steps)) Guard.Run(steps, static s => (s as IDisposable)?.Dispose());
    }

    internal static void StopNamed(Component owner, string name)
    {
        for (int i = (owner.Routines?.Count ?? 0) - 1; i >= 0; i--)
            if (i < owner.Routines!.Count && owner.Routines[i]._name == name) owner.Routines[i].Stop();
    }

    internal static void StopAll(Component owner)
    {
        if (owner.Routines is not { Count: > 0 } routines) return;
        owner.Routines = null;      // what a clean-up starts anew is not stopped
        foreach (var routine in routines) routine.Stop();
    }

    internal static void RunDue(bool endOfFrame)
    {
        int kept = 0, count = Running.Count;
        for (int i = 0; i < count; i++)
        {
            var routine = Running[i];
            if (!routine.Ended && routine.IsDue(endOfFrame ? Phase.EndOfFrame : Phase.Frame)) routine.Go();
            if (!routine.Ended) Running[kept++] = routine;
        }
        Running.RemoveRange(kept, count - kept);
    }

    bool IsDue(Phase phase)
    {
        if (ReferenceEquals(_wait, Wait.EndOfFrame)) return phase == Phase.EndOfFrame;
        if (phase == Phase.EndOfFrame || _began == Time.Frame) return false;
        return _wait switch
        {
            null => true,
            WaitCondition condition => IsOver(condition),
            Routine other => other.Ended && !other._stopped,
            Task task => task.IsCompleted,
            _ => Time.Now >= _due - 1e-6,
        };
    }

    // A condition that throws ends the routine that waits for it, like a fault of its own.
    bool IsOver(WaitCondition condition)
    {
        try { return !condition.KeepWaiting; }
        catch (Exception e)
        {
            Log.Error(e, _owner);
            End();
            Release();
            return false;
        }
    }

    // Runs to the next real wait; a nested routine that ends at once costs no frame.
    void Go()
    {
        _inside = true;
        try
        {
            if (_wait is Task { IsFaulted: true } failed) throw failed.Exception!.GetBaseException();
            while (!Ended && _steps.TryPeek(out var steps))
            {
                if (!steps.MoveNext()) { _steps.Pop(); continue; }
                var wait = steps.Current;
                if (wait is IEnumerator nested) { _steps.Push(nested); continue; }
                if (wait is Routine { Ended: true, _stopped: false } or Task { IsCompletedSuccessfully: true }) continue;
                (_wait, _began) = (wait, Time.Frame);
                if (wait is float or int or double) (_wait, _due) = (Seconds, Time.Now + Convert.ToDouble(wait));
                return;
            }
            End();
        }
        catch (Exception e)
        {
            Log.Error(e, _owner);
            End();
        }
        finally
        {
            _inside = false;
            if (Ended) Release();
        }
    }

    static readonly object Seconds = new();

    void End()
    {
        if (Ended) return;
        Ended = true;
        _owner.Routines?.Remove(this);
    }

    internal static void Reset() => Running.Clear();
}
