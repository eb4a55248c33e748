using System.Collections;
using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The town stands still and shows no bubbles, so that the player can frame a picture of it at any hour.</summary>
public class UIPageView : UIPageInput
{
    /// <summary>The picture is taken for the photo contest.</summary>
    public static bool IsEventMode;

    /// <summary>From this level on the hour that was chosen stays after the page has closed.</summary>
    const int KeepsHourFrom = 9;

    public UIWidgetFOV fov = null!;
    /// <summary>The marks of the hours that can be chosen; at most one is shown.</summary>
    public SceneObject[] time_hours = [];
    /// <summary>Shown while the page opens with the framing that it was left with.</summary>
    public SceneObject camera_lock = null!;
    /// <summary>Shown while the picture has bloom.</summary>
    public SceneObject hdr = null!;
    /// <summary>Points at the shutter after a reminder, until a picture is taken.</summary>
    public SceneObject? capture_tutorial;

    /// <summary>It was opened for the first time, which is a good moment to ask for a rating afterwards.</summary>
    bool app_rate_us;

    static UIPageStore.CAMERA_SETTING Framing => UIPageStore.camera_setting;
    static UIPageStore.TIME_OF_DAY Hours => UIPageStore.time_of_day;
    static SceneTownTimeOfDay Day => SceneTownTimeOfDay.Instance;

    public override void Open()
    {
        base.Open();
        app_rate_us = !Chapter.IsCompleteNormalTrigger(Chapter.TRIGGER.VIEW_PAGE_OPEN);
        GameEvent.Publish(PAGE_VIEW_OPEN, count: 1);
        View.Sleep();
        Hours.StopClock();
        Freeze(true);
        fov.Initialize();
        Framing.Restore();
        View.UpdateRotation();
        Apply();
    }

    public override void Close()
    {
        base.Close();
        if (app_rate_us) GameEvent.Publish(APP_RATE_US_CHECK);
        Framing.Capture();
        Day.run = Hours.old_run;
        if (UserHelper.GetRank() < KeepsHourFrom) SceneTownTimeOfDay.value = Hours.old_value;
        Freeze(false);
        fov.Restore();
        View.post_processing.ApplyOption();
        View.ResetRotation();
    }

    static void Freeze(bool still)
    {
        if (still) SceneTownActions.Instance.Stop();
        else SceneTownActions.Instance.Resume();
        SceneTownWidget.Instance.canvas.Alpha = still ? 0 : 1;
    }

    void Apply()
    {
        camera_lock.Active = !Framing.@lock;
        hdr.Active = Framing.hdr;
        View.post_processing.Clear();
        if (Framing.hdr) View.post_processing.Apply("bloom");
        Hours.Show(time_hours);
    }

    public void OnCameraLock()
    {
        Framing.@lock = !Framing.@lock;
        Apply();
    }

    public void OnCameraHDR()
    {
        Framing.hdr = !Framing.hdr;
        Apply();
    }

    public void OnChangeTimeHour(SceneObject btn)
    {
        Hours.Choose(StringUtility.GetIndex(btn.Name));
        Apply();
    }

    public void OnClose() => UIPageManager.Instance.Default();

    public void OnCapture()
    {
        UIPageCenter.Hide(capture_tutorial);
        StartRoutine(TakeScreenshotAndSave());
    }

    IEnumerator TakeScreenshotAndSave()
    {
        TweenAlpha.Begin(Object, 0, 0);
        yield return null;
        CameraScreenShoot.take = true;
        while (CameraScreenShoot.take) yield return null;
        TweenAlpha.Begin(Object, fade_time, 1);
    }

    // Nothing is picked here: the press only moves the camera.
    public override bool Tick(bool point_on_ui) => false;
}

/// <summary>The slider of the lens. The town gets its own back when the page closes.</summary>
public class UIWidgetFOV : Component
{
    const float Narrowest = 10, Widest = 24, WheelStep = .1f;

    /// <summary>Where the player left it; until then it follows the town's lens.</summary>
    static float? slider_value;

    public Slider slider = null!;
    public Label ratio = null!;

    float fieldOfView;
    bool isFovChangeable;

    public void Initialize()
    {
        fieldOfView = SceneTown.Instance.camera.Value.FieldOfView;
        slider.Value = slider_value ?? (Widest - fieldOfView) / (Widest - Narrowest);
        isFovChangeable = true;
        OnFovChanged();
    }

    public void OnFovChanged()
    {
        if (!isFovChangeable) return;
        slider_value = slider.Value;
        SetLens(float.Lerp(Widest, Narrowest, slider.Value));
        ratio.Text = $"{float.Lerp(1, 3, slider.Value):0.0}x";
    }

    protected override void Update()
    {
        if (Input.Wheel == 0 || Pointer.Hovered == null || Pointer.Hovered.GetInParents<UIWidgetFOV>() != this) return;
        slider.Value += Input.Wheel * WheelStep;
        OnFovChanged();
    }

    public void Restore()
    {
        isFovChangeable = false;
        SetLens(fieldOfView);
    }

    static void SetLens(float degrees) => SceneTown.Instance.camera.Value.FieldOfView = SceneTown.Instance.camera.Overlay.FieldOfView = degrees;
}
