using R3;

namespace Engine;

/// <summary>
/// Puts R3 on the game's loop: its timers count game time, its frame operators count frames, and all of them fire on the game's
/// thread after the routines of a frame. A handler that throws is logged and stays subscribed.
/// </summary>
public static class Streams
{
    static readonly GameTime Timers = new();
    static readonly GameFrames Frames = new();

    internal static void Start()
    {
        ObservableSystem.DefaultTimeProvider = Timers;
        ObservableSystem.DefaultFrameProvider = Frames;
        ObservableSystem.RegisterUnhandledExceptionHandler(static e => Log.Error(e));
        World.On(Phase.Streams, Timers.Run);
        World.On(Phase.Streams, Frames.Run);
    }

    internal static void Reset()
    {
        Timers.Clear();
        Frames.Clear();
        Broker.Reset();
    }

    /// <summary>Ends a subscription when the object is destroyed; switching the object off does not.</summary>
    public static T AddTo<T>(this T subscription, SceneObject owner) where T : IDisposable
    {
        owner.Own(subscription);
        return subscription;
    }

    public static T AddTo<T>(this T subscription, Component owner) where T : IDisposable => subscription.AddTo(owner.Object);

    /// <summary>The clicks on a widget, in the window or in the town, until it is destroyed.</summary>
    public static Observable<R3.Unit> Clicks(this SceneObject widget) => widget.GetOrAdd<ClickStream>().Clicks;

    sealed class ClickStream : Component
    {
        public readonly Subject<R3.Unit> Clicks = new();
        void OnClick() => Clicks.OnNext(default);
        protected override void OnDestroy() => Clicks.OnCompleted();
    }

    /// <summary>Collects values until none has come for a quiet time, then sends them as one list, which is never empty.</summary>
    public static Observable<T[]> Bursts<T>(this Observable<T> source, int quietMilliseconds) =>
        Observable.Create<T[]>(observer =>
        {
            var burst = new List<T>();
            var timer = Timers.CreateTimer(_ => Flush(), null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
            var values = source.Subscribe(Collect, observer.OnErrorResume, Complete);
            return Disposable.Combine(values, timer);

            void Collect(T value)
            {
                burst.Add(value);
                timer.Change(TimeSpan.FromMilliseconds(quietMilliseconds), Timeout.InfiniteTimeSpan);
            }

            void Complete(Result result)
            {
                Flush();
                observer.OnCompleted(result);
            }

            void Flush()
            {
                if (burst.Count == 0) return;
                var all = burst.ToArray();
                burst.Clear();
                observer.OnNext(all);
            }
        });
}
