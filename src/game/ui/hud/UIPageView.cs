using System.Collections;
using System.Numerics;
using Engine;
using R3;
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
    /// <summary>The hours and the glow. The player may put them away.</summary>
    public SceneObject option = null!;
    public UIPageSideMenu side_menu = null!;
    /// <summary>Points at the shutter after a reminder, until a picture is taken.</summary>
    public SceneObject? capture_tutorial;
    /// <summary>On the shutter when the page is opened for the first time, until a picture is taken.</summary>
    public SceneObject capture_new_object = null!;

    /// <summary>What a picture for the contest leaves out around it, and the choice of its form.</summary>
    public Widget crop_root = null!;
    public SceneObject img_crop_left = null!, img_crop_right = null!, img_crop_top = null!, img_crop_bottom = null!;
    public Vector2[] crop_ration_list = [new(4, 3), new(1, 1)];
    /// <summary>Not offered for the contest.</summary>
    public SceneObject btn_film = null!;

    [Runtime] public int crop_ration_index;
    [Runtime] public UIPageCaptureEvent.CAPTURE_DATA? capture_data;

    /// <summary>How the page was left. The pages for building have a view and an hour of their own.</summary>
    static readonly UIPageStore.CAMERA_SETTING Framing = new();
    static readonly UIPageStore.TIME_OF_DAY Hours = new();

    readonly List<ECS.Building> event_building_list = [];

    /// <summary>The page is left for one that takes a picture, so the town stays as it is framed.</summary>
    static bool next_page_capture;

    /// <summary>It was opened for the first time, which is a good moment to ask for a rating afterwards.</summary>
    bool app_rate_us;

    static UIPageView() => World.Emptied += static () => (next_page_capture, IsEventMode) = (false, false);

    static SceneTownTimeOfDay Day => SceneTownTimeOfDay.Instance;

    /// <summary>The player frames a picture or looks at the one he has taken. What would cover it can wait.</summary>
    public static bool IsInUse => UIPageManager.Instance.current_page is UIPageView or UIPageCapture;

    /// <param name="contestEntry">What the picture is for; null for the player's own.</param>
    public static void Enter(object? contestEntry = null)
    {
        IsEventMode = contestEntry != null;
        UIPageManager.Instance.Open("view", contestEntry);
    }

    protected override void Start()
    {
        base.Start();
        capture_new_object.Active = app_rate_us;
        side_menu.Refresh();
        Screen.Resized += FitCrop;
        GameEvent.onPageCenterOpen.Subscribe(_ => GoOn()).AddTo(this);
    }

    public override void Open()
    {
        base.Open();
        app_rate_us = !Chapter.IsCompleteNormalTrigger(Chapter.TRIGGER.VIEW_PAGE_OPEN);
        GameEvent.Publish(PAGE_VIEW_OPEN, count: 1);
        View.Sleep();
        if (!next_page_capture) Hours.StopClock();
        next_page_capture = false;
        Freeze(true);
        fov.Initialize();
        InitCropUI();
        Framing.Restore();
        View.UpdateRotation();
        Apply();
    }

    /// <summary>Frames a picture for the contest.</summary>
    public void OpenWithData(UIPageCaptureEvent.CAPTURE_DATA data)
    {
        capture_data = data;
        BuildingHelper.GetEventBuildings(data.main_event_id, event_building_list);
        Open();
    }

    // The interface may be built anew while a picture is looked at.
    protected override void OnDestroy()
    {
        next_page_capture = false;
        Screen.Resized -= FitCrop;
    }

    public override void Close()
    {
        base.Close();
        if (app_rate_us) GameEvent.Publish(APP_RATE_US_CHECK);
        Framing.Capture();
        fov.Restore();
        if (!next_page_capture) Thaw();
    }

    /// <summary>Whatever else has led away from a picture, the town goes on.</summary>
    public static void GoOn()
    {
        if (next_page_capture) Thaw();
    }

    /// <summary>Gives the town its own time, light and bubbles back.</summary>
    static void Thaw()
    {
        next_page_capture = false;
        Day.run = Hours.old_run;
        if (UserHelper.GetRank() < KeepsHourFrom) SceneTownTimeOfDay.value = Hours.old_value;
        Freeze(false);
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

    public void OnOpenOption() => option.Active = true;
    public void OnCloseOption() => option.Active = false;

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

    void InitCropUI()
    {
        crop_root.Alpha = IsEventMode ? 1 : 0;
        btn_film.Active = !IsEventMode;
        if (IsEventMode) ChangeCropRatio(0);
    }

    void FitCrop() => ChangeCropRatio(crop_ration_index);

    public void OnChangeCropRatio(SceneObject btn) => ChangeCropRatio(StringUtility.GetIndex(btn.Name));

    public void ChangeCropRatio(int index)
    {
        var ratio = crop_ration_list.ElementAtOrDefault(index);
        var half = ratio.Y == 0 ? Vector2.Zero : BuildingHelper.GetPhotoFrame(ratio).Size * UITools.Height / Screen.Height / 2;
        img_crop_left.Position = img_crop_left.Position with { X = -half.X };
        img_crop_right.Position = img_crop_right.Position with { X = half.X };
        img_crop_top.Position = img_crop_top.Position with { Y = half.Y };
        img_crop_bottom.Position = img_crop_bottom.Position with { Y = -half.Y };
        crop_ration_index = index;
        for (int i = 0; i < crop_ration_list.Length; i++) crop_root.Object.GetWidgetHelper().SetActive("img_ratio_", i, i == index);
    }

    /// <summary>An entry to the contest leads back to its page.</summary>
    public void OnClose()
    {
        if (IsEventMode && capture_data != null) UIGamePhotoEvent.Reopen(capture_data.ui_item_name);
        else UIPageManager.Instance.Default();
    }

    public override void Esc() => OnClose();

    public void OnCapture()
    {
        if (IsEventMode) OnCaptureEventScreenShot();
        else OnCaptureScreenShot();
    }

    public void OnCaptureScreenShot() => Take(UIPageCapture.MODE.DEFAULT, "capture");
    public void OnCaptureGif() => Take(UIPageCapture.MODE.GIF, "capture");

    public void OnCaptureEventScreenShot()
    {
        var ratio = crop_ration_list[crop_ration_index];
        if (BuildingHelper.GetBuildingEventScore(ratio, event_building_list) < TownGlobalSetting.Instance.photo_event.min_score_for_photo)
        {
            UIToast.Message(Localization.Get("1776 Show more of the event..."));
            return;
        }
        UIPageCapture.CropRatio = ratio;
        Take(UIPageCapture.MODE.DEFAULT, "capture_event", capture_data);
    }

    void Take(UIPageCapture.MODE mode, string page, object? data = null)
    {
        next_page_capture = true;
        UIPageCapture.Mode = mode;
        UIPageCenter.Hide(capture_tutorial);
        UIPageCenter.Hide(capture_new_object);
        UIPageManager.Instance.Open(page, data);
    }

    /// <summary>Saves what the window shows, but for this page.</summary>
    public IEnumerator TakeScreenshotAndSave()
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
