namespace Engine;

public enum TreeState { Running, Success, Failure, Abort }

/// <summary>
/// A script of steps (<see cref="Do"/>) that its owner ticks. One tick runs the steps in order until one is still running;
/// after the last it answers Success and starts over with the next tick. Once terminated it answers Abort for good.
/// </summary>
public sealed class BehaviourTree(params Do[] steps)
{
    int _at;

    public TreeState Tick()
    {
        for (; _at < steps.Length; _at++)
            if (steps[_at].Tick() is var state and (TreeState.Running or TreeState.Abort)) return state;
        _at = 0;
        return TreeState.Success;
    }
}

/// <summary>A step of a <see cref="BehaviourTree"/>. It remembers how far it is, so it belongs to one tree.</summary>
public abstract class Do
{
    internal abstract TreeState Tick();
    internal virtual void Reset() { }

    public static Do Call(Action call) => Until(() =>
    {
        call();
        return true;
    });

    /// <summary>Seconds of game time, counted from the tick that reaches it.</summary>
    public static Do Wait(float seconds) => new Pause(() => seconds);
    public static Do Wait(Func<float> seconds) => new Pause(seconds);
    public static Do Until(Func<bool> done) => new Leaf(() => done() ? TreeState.Success : TreeState.Running);
    public static Do UntilState(Animator animator, string state) => Until(() => animator.State.Is(state));

    /// <summary>Tests once, when it is reached, and fails if not; its body runs one step a tick.</summary>
    public static Do If(Func<bool> condition, params Do[] body) => new Branch(condition, body);
    /// <summary>Tests in every tick and ends when that fails, wherever its body stands; the body runs one step a tick, round and round.</summary>
    public static Do While(Func<bool> condition, params Do[] body) => new Loop(condition, body);
    /// <summary>Tries one branch a tick until one does not fail.</summary>
    public static Do Selector(params Do[] branches) => new Choice(branches);
    /// <summary>Ends the script when it stands directly in the tree; in a body it does nothing.</summary>
    public static Do Terminate() => new Leaf(static () => TreeState.Abort);

    sealed class Leaf(Func<TreeState> tick) : Do
    {
        internal override TreeState Tick() => tick();
    }

    sealed class Pause(Func<float> seconds) : Do
    {
        double? _due;

        internal override TreeState Tick()
        {
            _due ??= Time.Now + seconds();
            if (Time.Now < _due - 1e-6) return TreeState.Running;
            _due = null;
            return TreeState.Success;
        }

        internal override void Reset() => _due = null;
    }

    class Block(Do[] steps) : Do
    {
        int _at;

        /// <summary>Ticks the present step; when that ends and the block is not satisfied with it, the next tick takes the next.</summary>
        protected TreeState Advance(bool untilSuccess)
        {
            var state = steps.Length == 0 ? TreeState.Success : steps[_at].Tick();
            if (state == TreeState.Running) return state;
            bool satisfied = untilSuccess && state != TreeState.Failure;
            if (!satisfied && ++_at < steps.Length) return TreeState.Running;
            _at = 0;
            return untilSuccess && !satisfied ? TreeState.Failure : TreeState.Success;
        }

        internal override TreeState Tick() => Advance(untilSuccess: false);

        internal override void Reset()
        {
            _at = 0;
            foreach (var step in steps) step.Reset();
        }
    }

    sealed class Choice(Do[] branches) : Block(branches)
    {
        internal override TreeState Tick() => Advance(untilSuccess: true);
    }

    sealed class Branch(Func<bool> condition, Do[] body) : Block(body)
    {
        bool _entered;

        internal override TreeState Tick()
        {
            if (!_entered && !condition()) return TreeState.Failure;
            var state = base.Tick();
            _entered = state == TreeState.Running;
            return state;
        }

        internal override void Reset()
        {
            _entered = false;
            base.Reset();
        }
    }

    sealed class Loop(Func<bool> condition, Do[] body) : Block(body)
    {
        internal override TreeState Tick()
        {
            if (condition())
            {
                base.Tick();
                return TreeState.Running;
            }
            Reset();
            return TreeState.Failure;
        }
    }
}
