using Engine;
using R3;

/// <summary>Shows the server's clock; a click changes how often it is asked.</summary>
public class UIWidgetSyncClock : Component
{
    public Label time = null!;
    /// <summary>Plays whenever the clock is set.</summary>
    public Tween tweener = null!;

    protected override void Start() =>
        SyncTimeControl.Instance.onUpdate.Subscribe(_ => tweener.PlayFromStart()).AddTo(this);

    protected override void LateUpdate() => time.Text = $"{new DateTime(SyncTimeControl.Instance.date_time_now)}";

    public void OnClick()
    {
        if (SyncTimeControl.Instance is not GameSparksClockSync clock) return;
        clock.sync_interval = clock.sync_interval switch { 10 => 30, 30 => 60, _ => 10 };
        UIToast.Message(Localization.Format("hud.sync_interval", clock.sync_interval));
    }
}

/// <summary>Sets the game's speed from the slider that calls it.</summary>
public class UIWidgetTimeScale : Component
{
    const float Fastest = 100;

    public Label label = null!;

    public void OnChange()
    {
        if (Slider.Current == null) return;
        TimeControl.timeScale = float.Lerp(1, Fastest, Slider.Current.Value);
        label.Text = $"x{TimeControl.timeScale:0.0}";
    }
}
