using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The town's own clock, whose day takes minutes. It runs on from where the player left it, unless the story has pinned an hour.</summary>
public class SceneTownTimeOfDay : Component
{
    public const float day = 24;

    const float HourOfStoryVisit = 17;

    /// <summary>The hour.</summary>
    public static float value;

    public static SceneTownTimeOfDay Instance { get; private set; } = null!;

    /// <summary>A factor for each hour: nights pass faster.</summary>
    public Curve? speed;
    public int one_day_per_minute = 10;
    [Runtime] public bool run;

    INTERPOLATION? interpolation;

    /// <param name="delta">Hours a second.</param>
    record struct INTERPOLATION(float value, float end, float delta);

    static USER.PlayTime Record => User.current.play_time;

    protected override void Awake()
    {
        Instance = this;
        value = Chapter.phase == 1 ? HourOfStoryVisit
            : !User.current.own ? Dice.Range(10f, 22f)
            : Record.hour != 0 ? Record.hour : Record.day_time;
        GameEvent.onLoadComplete.Subscribe(_ => run = true).AddTo(this);
    }

    public float GetSpeed() => day / (one_day_per_minute * 60) * (speed?.At(value) ?? 1);

    /// <summary>Glides forwards to the hour that the story has just pinned, in so many seconds.</summary>
    public void SetHour(int hour, int interpolation)
    {
        float end = hour < (int)value ? hour + day : hour;
        if (interpolation > 0) this.interpolation = new(value, end, (end - value) / interpolation);
    }

    protected override void Update()
    {
        if (!run || PreviewClock.IsSet) return;
        if (Record.hour < 1) Advance();
        else if (interpolation != null) Glide(interpolation.Value);
        else value = Record.hour;
    }

    void Glide(INTERPOLATION glide)
    {
        float next = glide.value + glide.delta * Time.Step;
        bool arrived = glide.delta <= 0 || next >= glide.end;
        interpolation = arrived ? null : glide with { value = next };
        value = arrived ? Record.hour : next % day;
    }

    void Advance()
    {
        value = (value + GetSpeed() * Time.Step) % day;
        if (SceneTown.owner) Record.SetDayTime(value);
    }
}

/// <summary>Lets the light of its object follow the town's clock. The light itself changes in steps.</summary>
public class TimeOfDay : Component
{
    public Light main_light = null!;

    protected override void LateUpdate()
    {
        if (!PreviewClock.IsSet) main_light.Hour = SceneTownTimeOfDay.value;
    }
}

/// <summary>The town's clock in the hands of a popup that shows a building by day or by night. The town behind it keeps its light.</summary>
public class PreviewClock
{
    const float Noon = 12, Night = 21;

    static int _set;

    /// <summary>The town's own hour; null while the popup has not set the clock.</summary>
    float? restore_day;

    public static bool IsSet => _set > 0;

    /// <param name="camera">It films the building.</param>
    public void Set(bool night, Camera camera)
    {
        if (restore_day == null)
        {
            restore_day = SceneTownTimeOfDay.value;
            _set++;
        }
        SceneTownTimeOfDay.value = night ? Night : Noon;
        camera.Light = night ? Daylight.StudioByNight : Daylight.Studio;
    }

    public void GiveBack()
    {
        if (restore_day is not { } hour) return;
        SceneTownTimeOfDay.value = hour;
        restore_day = null;
        _set--;
    }
}
