using AzureClient;
using Engine;
using TOWN;

/// <summary>One picture with a link. Shown, it rests for a day; its link followed, until there is another.</summary>
public class UIPopupEventFacebookNotice : UIPopup
{
    const string ShownKey = "town_event_facebook_notice_value";
    const long Day = TimeSpan.MillisecondsPerDay, TenYears = 315_569_260_000;

    /// <summary>Shown while the picture is being fetched.</summary>
    public SceneObject progress = null!;
    /// <summary>Says that it could not be.</summary>
    public SceneObject missing = null!;
    public Picture image = null!;

    readonly RemotePicture _pictures = new("facebook_notice", "town_event_facebook_notice_");

    static AZData? Notice => NetEventFirebaseRemoteConfig.facebook_notice;
    static long Stamp => Notice.GetNumberOrDefault("timestamp");

    public override void Open()
    {
        progress.Active = missing.Active = false;
        Begin();
        RequestNoticeImage();
    }

    void RequestNoticeImage()
    {
        var names = Notice?.GetObject("image");
        string? file = names?.GetString(Texts.Language) is { Length: > 0 } own ? own : names?.GetString("default");
        if (string.IsNullOrEmpty(file))
        {
            OnClose();
            return;
        }
        SaveNextTime(Stamp, SyncTimeControl.Calendar.epoch_now + Day);
        progress.Active = true;
        _pictures.Request(file, Stamp, picture =>
        {
            progress.Active = false;
            missing.Active = picture == null;
            if (Object.Active) image.Texture = picture;
        });
    }

    public void SaveNextTime(long ts, long next_time)
    {
        if (Notice != null) Preferences.Set(ShownKey, new AZRequestData().AddNumber("ts", ts).AddNumber("next_time", next_time).JSON);
    }

    public void OpenURL()
    {
        if (Notice?.GetString("url") is { Length: > 0 } url)
        {
            SaveNextTime(Stamp, SyncTimeControl.Calendar.epoch_now + TenYears);
            Addresses.Show(url, url);
        }
        Close();
    }

    public override void Close()
    {
        image.Texture?.Dispose();
        image.Texture = null;
        base.Close();
    }
}
