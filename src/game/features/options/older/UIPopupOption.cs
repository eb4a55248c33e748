using Engine;
using TOWN.OPTION;
using USER;

/// <summary>The first form of the settings: one page of switches.</summary>
public class UIPopupOption : UIPopup
{
    const int SurveyLevel = 10;
    const string Survey = "survey";

    public Toggle sound_bgm = null!, sound_effect = null!, power_low_Mode = null!, link_facebook = null!;

    static GameSparksSocialLink Links => GameSparksContents.Instance.social_link;

    public override void Open()
    {
        SoundSwitches.Show(sound_bgm, sound_effect);
        power_low_Mode.Set(OptionFlow.IsSavingPower, notify: false);
        ShowLink();
        Widgets.SetText("txt_version", Device.Version)
            .SetActive("btn_survey", UserHelper.GetRank() >= SurveyLevel && Addresses.Has(Survey));
        Begin();
    }

    public void OnSoundBGM(Toggle toggle) => SoundSwitches.SetMusic(toggle.Value);
    public void OnSoundEffect(Toggle toggle) => SoundSwitches.SetEffects(toggle.Value);

    public void OnPowerLowMode(Toggle toggle)
    {
        Option.Instance.graphic_level = toggle.Value ? PowerOptionsData.Saving : PowerOptionsData.Normal;
        OptionFlow.Apply();
    }

    // The record has no field for these switches: they only store it again.
    public void OnPushNotify() => OptionFlow.Apply();
    public void OnPushNotifyNight() => OptionFlow.Apply();
    public void OnGraphicResolution() => OptionFlow.Apply();
    public void OnGraphicFrame() => OptionFlow.Apply();
    public void OnGraphicBloom() => OptionFlow.Apply();

    public void OnSurvey()
    {
        Preferences.Set("SceneTown.Survey", 1);
        Addresses.Open(Survey);
        // Whoever has been there is not asked again.
        if (TOWN.UIPageManager.Instance.Object.Find("older_hud")?.FindDeep("btn_survey") is { } button) button.Active = false;
    }

    /// <summary>The switch shows what is linked, and moves only when that has changed.</summary>
    public void OnLinkWithFacebook()
    {
        ShowLink();
        if (link_facebook.Value) Links.UnlinkFacebook(ShowLink, null);
        else Alerts.Show(Localization.Get("option.link_title"), Localization.Get("option.link_question"),
            OnSureToLinkAccount, Localization.Get("option.yes"), Localization.Get("option.no"));
    }

    public void OnSureToLinkAccount(int button)
    {
        if (button == 0) Links.LinkFacebook(ShowLink);
    }

    void ShowLink()
    {
        FacebookManager.KeepPhotoInStep();
        string id = User.me.info.LinkedID = GameSparksContents.Instance.auth.GetExternalIDs("FB") ?? "";
        link_facebook.Set(id != "", notify: false);
        if (id != "") Preferences.Set(GameSparksAuth.STRING_LINKED_ID, id);
        else Preferences.Delete(GameSparksAuth.STRING_LINKED_ID);
    }
}

/// <summary>Opens and closes the popup that a layout gives it.</summary>
public class UIWidgetCoupon : Component
{
    public SceneObject coupon = null!;

    public void OnCoupon() => UIPopupRoot.Instance.Open(coupon.Name);
    public void CloseCoupon() => coupon.Send("OnClose");
}

/// <summary>A developer's sliders for the picture. Nothing of it is stored.</summary>
public class OptionWindow : UIPopup
{
    record Row(string Name, float Least, float Most, Func<float> Get, Action<float> Set);

    static Camera View => World.FindAny<CameraPostProcessing>()!.main;
    static BloomSettings Bloom => View.Bloom;

    static readonly Row[] Rows =
    [
        new("Shadow", 0, 1, () => Quality.Shadows ? 1 : 0, value => Quality.Shadows = value > .5f),
        new("Frame Rate", -1, 100, () => Quality.FrameRate, value => Quality.FrameRate = (int)value),
        new("Enable", 0, 1, () => View.Effect == CameraEffect.Bloom ? 1 : 0,
            value => View.Effect = value > .5f ? CameraEffect.Bloom : CameraEffect.None),
        new("Threshold", 0, 20, () => Bloom.Threshold, value => Bloom.Threshold = value),
        new("SoftKnee", 0, 1, () => Bloom.SoftKnee, value => Bloom.SoftKnee = value),
        new("Intensity", 0, 20, () => Bloom.Intensity, value => Bloom.Intensity = value),
        new("Radius", 1, 7, () => Bloom.Radius, value => Bloom.Radius = value),
    ];

    public override void Open()
    {
        foreach (var (index, row) in Rows.Index())
        {
            Widgets.SetText("txt_row_", index, $"{row.Name}  {row.Get():0.##}");
            Widgets.Get<Slider>($"slider_{index}").Set((row.Get() - row.Least) / (row.Most - row.Least), notify: false);
        }
        Begin();
    }

    public void OnSlide(Slider slider)
    {
        int index = StringUtility.GetIndex(slider.Name);
        var row = Rows[index];
        row.Set(float.Lerp(row.Least, row.Most, slider.Value));
        Widgets.SetText("txt_row_", index, $"{row.Name}  {row.Get():0.##}");
    }
}
