using System.Collections;
using Engine;
using R3;

namespace TOWN;

/// <summary>
/// Warns of an announced maintenance: at chosen hours, then at chosen minutes of the last hour. At its beginning the game ends.
/// </summary>
public class FlowServerInspectionNoticeController : Component
{
    const long Minute = TimeSpan.MillisecondsPerMinute, Hour = TimeSpan.MillisecondsPerHour, Day = TimeSpan.MillisecondsPerDay;
    const float ShownSeconds = 180;

    static readonly int[] LastMinutes = [60, 50, 40, 30, 20, 10, 5, 1];

    /// <summary>Seconds between two looks at the clock.</summary>
    public int interval = 5;
    public Widget main = null!;
    public LabelFlow labelFlow = null!;

    [Runtime] public long lastCheckTime = long.MinValue;
    /// <summary>A maintenance that was over before the game began does not end it.</summary>
    [Runtime] public bool announced;

    double _hiddenAt;

    static EventManager Calendar => EventManager.Instace;
    static long Inspection => Calendar.server_check.inspection_time;
    static long Now => SyncTimeControl.Calendar.epoch_now;

    protected override void Start()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.CHANGE_LANGUAGE).Where(_ => Inspection != 0 && main.Alpha != 0)
            .Subscribe(_ => labelFlow.ChangeText(Calendar.GetServerCheckMessage())).AddTo(this);
        GameEvent.onPageCenterOpen.Where(_ => lastCheckTime == long.MinValue && Inspection > Now).Subscribe(_ => Warn()).AddTo(this);
    }

    // Its page comes and goes, and takes the routines with it.
    protected override void OnEnable()
    {
        StartRoutine(Watch());
        if (main.Alpha > 0) StartRoutine(Deactive((float)(_hiddenAt - Time.Now)));
    }

    IEnumerator Watch()
    {
        while (true)
        {
            yield return (float)interval;
            if (SceneTown.owner && SceneTown.done && Inspection != 0) Check();
        }
    }

    public void Check()
    {
        long left = Inspection - Now;
        if (left > 0)
        {
            announced = true;
            if (MarkReached(left)) Warn();
        }
        else if (announced && lastCheckTime != long.MaxValue)
        {
            lastCheckTime = long.MaxValue;
            Window.Close();
        }
    }

    bool MarkReached(long left)
    {
        var marks = left > Hour
            ? Calendar.GetServerNoticeTimes().Select(hour => Now / Day * Day + hour * Hour)
            : LastMinutes.Select(minutes => Inspection - minutes * Minute);
        return marks.Any(mark => lastCheckTime <= mark && mark <= Now);
    }

    void Warn()
    {
        lastCheckTime = Now;
        StartActive();
    }

    public void StartActive()
    {
        if (main.Alpha == 1) return;
        labelFlow.ChangeText(Calendar.GetServerCheckMessage());
        main.Alpha = 1;
        _hiddenAt = Time.Now + ShownSeconds;
        StartRoutine(Deactive(ShownSeconds));
    }

    public IEnumerator Deactive(float time)
    {
        yield return time;
        main.Alpha = 0;
    }
}
