using Engine;
using R3;

namespace TOWN;

/// <summary>A label that is written anew every few seconds.</summary>
public abstract class UIWidgetStatus(int seconds) : Component
{
    public int interval = seconds;
    public Label label = null!;

    protected abstract string Read();

    protected override void Start() => Observable.Interval(TimeSpan.FromSeconds(interval)).Prepend(R3.Unit.Default)
        .Subscribe(_ => label.Text = Read()).AddTo(this);
}

/// <summary>The player's own clock.</summary>
public class UIWidgetTime() : UIWidgetStatus(60)
{
    protected override string Read() => $"{Time.LocalNow:HH':'mm}";
}

public class UIWidgetNetwork() : UIWidgetStatus(1)
{
    protected override string Read() => !Device.Online ? "---" : Device.OnCarrier ? "LTE" : "WIFI";
}

/// <summary>The island's hour, with a sun while its light is that of the day, else with a moon.</summary>
public class UIWidgetTownHour : Component
{
    const float Nightfall = .5f;

    public Label label = null!;
    public SceneObject sun = null!, moon = null!;

    (int Hour, bool Night)? _shown;

    protected override void Update()
    {
        int hour = (int)SceneTownTimeOfDay.value;
        bool night = Daylight.At(SceneTownTimeOfDay.value).Moon > Nightfall;
        if ((hour, night) == _shown) return;
        _shown = (hour, night);
        label.Text = $"{hour}:00";
        (sun.Active, moon.Active) = (!night, night);
    }
}

/// <summary>A mark that wanders from one place to another in the course of the island's day.</summary>
public class UIWidgetTimeOfDay : Component
{
    public SceneObject start = null!, end = null!, pivot = null!;

    protected override void LateUpdate()
    {
        if (SceneTownTimeOfDay.Instance == null) return;
        float x = float.Lerp(start.Position.X, end.Position.X, SceneTownTimeOfDay.value / SceneTownTimeOfDay.day);
        // Whole units, so that the HUD is not drawn anew in every frame.
        pivot.Position = pivot.Position with { X = MathF.Round(x) };
    }
}

/// <summary>How many rewards for playing wait, and how long it is to the next.</summary>
public class UIWidgetPlayTimeReward : Component
{
    public SceneObject main = null!;

    (int Waiting, long Remaining)? _shown;

    protected override void Update()
    {
        var cycle = USER.User.me.play_time_reward;
        var steps = TownGlobalSetting.Instance.play_time_reward_test.list;
        long played = USER.User.me.play_time.value - cycle.start;
        int passed = 0, waiting = 0;
        for (; passed < steps.Count && steps[passed].time <= played; passed++)
            if (cycle.reward.Get(passed) == 0) waiting++;
        long remaining = passed < steps.Count ? steps[passed].time - played : 0;
        if (_shown == (waiting, remaining)) return;
        _shown = (waiting, remaining);
        var widgets = main.GetWidgetHelper().SetActive("img_count", waiting > 0).SetText("txt_count", $"{waiting}");
        widgets.SetText("txt_time", $"{remaining}").SetTextAlpha("txt_time", remaining < 1 ? 0 : 1);
    }
}
