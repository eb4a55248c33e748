using R3;

namespace Engine;

/// <summary>Timers on game time. Each fires at most once a frame, and never in the frame that set it.</summary>
sealed class GameTime : TimeProvider
{
    readonly List<Timer> _set = [];

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override long GetTimestamp() => (long)(Time.Now * TimeSpan.TicksPerSecond);
    public override DateTimeOffset GetUtcNow() => new(DateTime.SpecifyKind(Time.UtcNow, DateTimeKind.Utc));
    public override TimeZoneInfo LocalTimeZone => Time.Zone;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, callback, state);
        timer.Change(dueTime, period);
        return timer;
    }

    public void Run()
    {
        for (int i = 0, count = _set.Count; i < count; i++) Guard.Run(_set[i], static timer => timer.FireIfDue());
        _set.RemoveAll(static timer => timer.Leaves());
    }

    public void Clear() => _set.Clear();

    sealed class Timer(GameTime clock, TimerCallback callback, object? state) : ITimer
    {
        const double Never = double.PositiveInfinity;

        double _due = Never, _period;
        int _setIn;
        bool _listed, _disposed;

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            if (_disposed) return false;
            _due = dueTime == Timeout.InfiniteTimeSpan ? Never : Time.Now + dueTime.TotalSeconds;
            _period = period.TotalSeconds;
            _setIn = Time.Frame;
            if (_listed || _due == Never) return true;
            clock._set.Add(this);
            return _listed = true;
        }

        public void FireIfDue()
        {
            if (_due > Time.Now + 1e-6 || _setIn == Time.Frame) return;
            _due = _period > 0 ? Math.Max(_due + _period, Time.Now) : Never;
            callback(state);
        }

        public bool Leaves() => !(_listed = _due != Never);

        public void Dispose() => (_disposed, _due) = (true, Never);

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}

/// <summary>Work of frame operators, first run in the frame after it was registered.</summary>
sealed class GameFrames : FrameProvider
{
    readonly List<(IFrameRunnerWorkItem Work, int Since)> _work = [];

    public override long GetFrameCount() => Time.Frame;
    public override void Register(IFrameRunnerWorkItem callback) => _work.Add((callback, Time.Frame));

    public void Run()
    {
        int kept = 0, count = _work.Count;
        for (int i = 0; i < count; i++)
        {
            var entry = _work[i];
            try
            {
                if (entry.Since == Time.Frame || entry.Work.MoveNext(Time.Frame)) _work[kept++] = entry;
            }
            catch (Exception e) { Log.Error(e); }
        }
        _work.RemoveRange(kept, count - kept);
    }

    public void Clear() => _work.Clear();
}
