using AzureClient;
using Engine;
using TOWN;
using TOWN.OPTION;
using USER;
using static GameDatabaseLanguage;

/// <summary>The older forms switch a sound on or off; it is played by its volume.</summary>
static class SoundSwitches
{
    public static void SetMusic(bool on)
    {
        Option.Instance.sound_bgm = on;
        Option.Instance.sound_bgm_volume = on ? 1 : 0;
        OptionFlow.Apply();
    }

    public static void SetEffects(bool on)
    {
        Option.Instance.sound_effect = on;
        Option.Instance.sound_effect_volume = on ? 1 : 0;
        OptionFlow.Apply();
    }

    public static void Show(Toggle music, Toggle effects)
    {
        music.Set(Option.Instance.sound_bgm_volume > 0, notify: false);
        effects.Set(Option.Instance.sound_effect_volume > 0, notify: false);
    }
}

/// <summary>The second form of the settings: switches, the game's pages on the web, and the account page.</summary>
public class UIPopupOption2 : UIPopup
{
    const int AccountTab = 0, NewsTab = 1;

    /// <summary>The game's pages by the name of their address, with the key of their notice in a language.</summary>
    static readonly (string Address, Func<E_LANGUAGES, string> Notice)[] Pages =
    [
        ("page_news", BadgeNotice.GetFacebook), ("page_videos", BadgeNotice.GetYoutube),
        ("page_notes", BadgeNotice.GetTwitter), ("page_forum", BadgeNotice.GetNaverCafe),
        ("page_pictures", BadgeNotice.GetInstagram),
    ];

    public UITabs taps = null!;
    public Toggle sound_bgm = null!, sound_effect = null!, power_eco_Mode = null!, guest_count_mode = null!;
    public SceneObject power_eco_mode_confirm_popup = null!;
    public SceneObject language_options_popup = null!, push_notification_popup = null!;
    public UIPopupOption3_PageInfo account = null!;
    public UIPopupOption3_PageLanguage languages = null!;
    public UIPopupOption3_PageNotification reminders = null!;

    static GameSparksAuth Auth => GameSparksContents.Instance.auth;
    static E_LANGUAGES Language => (E_LANGUAGES)GetCurrentLanguageEnum();

    public override void Open()
    {
        taps.onSelect = OnTapChanged;
        taps.Select(AccountTab);
        InitOptions();
        Begin();
    }

    public override void Esc()
    {
        if (power_eco_mode_confirm_popup.Active) OnPowerEcoModeConfirmCancel();
        else if (account.Esc() && !OptionFlow.CloseFirst(language_options_popup, push_notification_popup)) Close();
    }

    protected override void OnDisable() => GameEvent.Publish(GameEvent.BEHAVIOUR.CHECK_EXTERNAL_IDS, count: 0);

    void OnTapChanged(int index)
    {
        if (index == AccountTab) account.OnOpen();
        taps.SetMark(AccountTab, BadgeBuilder.Check("account"));
        taps.SetMark(NewsTab, Pages.Any(page => Addresses.Has(page.Address) && IsNew(page.Notice(Language))));
        if (index != NewsTab) return;
        ToggleWebsiteButtonsByLanguage();
        SendShowNotices();
    }

    void InitOptions()
    {
        SoundSwitches.Show(sound_bgm, sound_effect);
        power_eco_Mode.Set(OptionFlow.IsSavingPower, notify: false);
        guest_count_mode.Set(OptionFlow.GuestLimit == OptionFlow.ManyGuests, notify: false);
    }

    public void OnSoundBGM(Toggle toggle)
    {
        SoundSwitches.SetMusic(toggle.Value);
        UIToast.Message(Localization.Get(toggle.Value ? "297 Music on" : "296 Music off"));
    }

    public void OnSoundEffect(Toggle toggle)
    {
        SoundSwitches.SetEffects(toggle.Value);
        UIToast.Message(Localization.Get(toggle.Value ? "299 Effects on" : "298 Effects off"));
    }

    static int OtherLevel => OptionFlow.IsSavingPower ? PowerOptionsData.Normal : PowerOptionsData.Saving;

    public void OnToggleEcoMode() => OptionFlow.AskForLevel(power_eco_mode_confirm_popup, OtherLevel);

    public void OnPowerEcoModeConfirmOk()
    {
        power_eco_mode_confirm_popup.Active = false;
        OptionFlow.SetGraphicLevel(OtherLevel);
        UIToast.Message(Localization.Get(OptionFlow.IsSavingPower ? "300 Power saving is on." : "301 Normal mode is on."));
    }

    public void OnPowerEcoModeConfirmCancel()
    {
        power_eco_mode_confirm_popup.Active = false;
        InitOptions();
    }

    public void OnOpenGuestCountModePopup()
    {
        InitOptions();
        bool few = Option.Instance.guest_count_limit != OptionFlow.ManyGuests;
        string now = $"{Localization.Get("1520 Many guests:")} {Localization.Get(few ? "998 OFF" : "997 ON")}";
        if (OptionFlow.IsSavingPower) UIToast.Message(Localization.Get("1522 Not available in power saving."));
        else OptionFlow.Confirm("993 Graphics", $"{now}\n{Localization.Get("1519 Change the number of...")}",
            () => OptionFlow.SetGuestCount(few ? OptionFlow.ManyGuests : OptionFlow.FewGuests));
    }

    public void OpenLanguagePopup() => Show(languages);
    public void CloseLanguagePopup() => language_options_popup.Active = false;
    public void OpenPushNotificationPopup() => Show(reminders);
    public void ClosePushNotificationPopup() => push_notification_popup.Active = false;

    static void Show(UIPageOption page)
    {
        page.root.Active = true;
        page.OnOpen();
    }

    public void OnLanguageChanged(Index button)
    {
        OptionFlow.SetLanguage(button.value);
        OptionFlow.Apply();
        CloseLanguagePopup();
    }

    public void OnPushNotificationChanged()
    {
        reminders.Close();
        UIToast.Message(Localization.Get("428 Notifications saved."));
    }

    static bool IsNew(string notice) =>
        (Auth.sns_notice.GetNumber(notice) ?? 0) < NetEventFirebaseRemoteConfig.sns_notice_data.GetNumberOrDefault(notice);

    void ToggleWebsiteButtonsByLanguage()
    {
        var offered = Pages.Where(page => page.Notice(Language) != "" && Addresses.Has(page.Address)).ToList();
        foreach (var page in Pages)
        {
            Widgets.SetActive("btn_" + page.Address, offered.Contains(page));
            Mark(Widgets.Get<Engine.Widget>("btn_" + page.Address)!.Object, IsNew(page.Notice(Language)));
        }
        Widgets.SetActive("txt_no_pages", offered.Count == 0);
    }

    static void Mark(SceneObject button, bool isNew) => button.GetWidgetHelper().SetActive("img_mark", isNew);

    public void OnShowPage(SceneObject button)
    {
        var page = Array.Find(Pages, page => button.Name == "btn_" + page.Address);
        SendShowNotice(page.Notice(Language));
        Mark(button, false);
        Addresses.Open(page.Address);
    }

    static void SendShowNotice(string key)
    {
        if (!IsNew(key)) return;
        Auth.sns_notice.AddNumber(key, SyncTimeControl.Instance.Epoch);
        GameSparksHelpers.Request("SNS_NOTICE_UPDATE").SetEventAttribute("platformID", key).Send(null);
    }

    static void SendShowNotices()
    {
        List<string> notices = [.. Pages.Select(page => page.Notice(Language))];
        if (!notices.Exists(IsNew)) return;
        foreach (string notice in notices.Where(notice => notice != ""))
            Auth.sns_notice.AddNumber(notice, SyncTimeControl.Instance.Epoch);
        GameSparksHelpers.Request("SNS_NOTICE_UPDATE").SetEventAttribute("platformIDs", notices).Send(null);
    }

    public void OnCheckedVersion()
    {
        NetBlock.Instance.Show(0, .5f, 5);
        new LogEventRequest_QUERY_META_COLLECTION().Set_max(1).Set_skip(0).Set_collection("PROPERTIES")
            .Set_sort(new AZRequestData()).Set_query(new AZRequestData().AddString("_key", "APP_VERSION"))
            .Send(TellVersion, NetworkHelper.Patience);
    }

    static void TellVersion(LogEventResponse reply)
    {
        NetBlock.Instance.Hide();
        string title = Localization.Get("305 Version");
        if (reply.ScriptData?.GetGSDataList("list") is not [var first, ..])
        {
            OptionFlow.Tell(title, Localization.Get("431 The version could not be..."));
            return;
        }
        int newest = first.GetObject("_data").GetIntOrDefault("googleplay-newest");
        string news = Localization.Format("307 Version {0}.{1}.{2} is...", newest / 1_000_000, newest / 1000 % 1000, newest % 1000);
        if (newest <= ApplicationInfo.AppVersion) OptionFlow.Tell(title, Localization.Get("306 You have the newest version."));
        else if (!Addresses.Has(Addresses.Store)) OptionFlow.Tell(title, news);
        else OptionFlow.Confirm("305 Version", $"{news}\n{Localization.Get("427 Update now?")}", () =>
        {
            if (Addresses.Open(Addresses.Store)) Window.Close();
        });
    }
}
