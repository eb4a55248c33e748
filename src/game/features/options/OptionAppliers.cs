using Engine;
using R3;
using USER;

/// <summary>Makes one thing in the game follow the player's options, each time they are published.</summary>
public abstract class OptionBase : Component
{
    protected override void Start() =>
        GameEvent.onOptionApply.Where(option => option != null).Subscribe(Apply).AddTo(this);

    public abstract void Apply(Option option);
}

/// <summary>Follows the level of graphics power, from the moment it appears.</summary>
public abstract class PowerOptionBase : OptionBase
{
    protected override void Start()
    {
        base.Start();
        Apply(Option.Instance);
    }

    public override void Apply(Option option)
    {
        if (option.GetCurrentPowerOptions() is { } level) OnApply(level);
    }

    public abstract void OnApply(PowerOptionsData level);
}

public class OptionBloom : PowerOptionBase
{
    public override void OnApply(PowerOptionsData level)
    {
        if (Get<CameraPostProcessing>() is { } effects) effects.ApplyOption();
    }
}

public class OptionWater : PowerOptionBase
{
    public override void OnApply(PowerOptionsData level) => Quality.Waves = level.water;
}

public class OptionEtc : PowerOptionBase
{
    const float SmallestTablet = 6.5f;
    const int MostRows = 1080;

    public override void OnApply(PowerOptionsData level)
    {
        Option.Instance.is_tablet |= IsTablet();
        ApplyResolution(level.height);
        ApplyShadow(level.shadow);
        ApplyVsync(level.vsync, level.target_frame);
    }

    /// <summary>0 when the display does not tell.</summary>
    public static float DeviceDiagonalSizeInInches() => Device.Dpi > 0 ? Screen.Size.Length() / Device.Dpi : 0;

    public static bool IsTablet() => DeviceDiagonalSizeInInches() > SmallestTablet
        && Math.Max(Screen.Width, Screen.Height) < 2 * Math.Min(Screen.Width, Screen.Height);

    /// <summary>The inner height of the picture; below 1, that of the window.</summary>
    public static void ApplyResolution(int height) =>
        Quality.MostRows = height < 1 ? int.MaxValue : Math.Min(height, MostRows);

    public static void ApplyShadow(bool shadow) => Quality.Shadows = shadow;

    public static void ApplyVsync(bool vsync, int target_frame)
    {
        Window.SyncWithDisplay(vsync);
        Quality.FrameRate = target_frame;
    }
}

/// <summary>Hands the options to its items, in their order.</summary>
public class OptionRoot : OptionBase
{
    public OptionRootItem[] items = [];

    protected override void Start()
    {
        base.Start();
        foreach (var item in items) item.Init();
    }

    public override void Apply(Option option)
    {
        foreach (var item in items) item.OnApply(option);
    }
}

public abstract class OptionRootItem : Component
{
    public virtual void Init() { }
    public abstract void OnApply(Option option);
}

public class OptionSound : OptionRootItem
{
    public override void Init() => StartRoutine(ApplyOnceLoaded());

    System.Collections.IEnumerator ApplyOnceLoaded()
    {
        while (Option.Instance.GetCurrentSoundOptions() == null) yield return null;
        OnApply(Option.Instance);
    }

    public override void OnApply(Option option)
    {
        SoundManager2.Instance.VOLUE_SET(option.sound_effect_volume);
        BGMManager.Instance.VOLUME_BGM_SET(option.sound_bgm_volume);
    }
}

/// <summary>Takes back the waiting reminders of the kinds that are switched off.</summary>
public class OptionPushNotification : OptionRootItem
{
    public override void OnApply(Option option)
    {
        foreach (var reminder in Notifications.Scheduled.ToList())
        {
            if (!option.Wants(reminder.Id)) NativeManager.Instance.CancelLocalPush(reminder.Id);
        }
    }
}
