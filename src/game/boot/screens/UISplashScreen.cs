using Engine;

/// <summary>The picture that covers the game while a town is loaded: what is being done, how far it is, and a tip.</summary>
public class UISplashScreen : Component
{
    const float DotPause = .4f, Fade = .3f, BarSpeed = 3;

    public static UISplashScreen Instance { get; private set; } = null!;

    public Widget main = null!;
    public Label desc = null!, dots = null!, place = null!;
    /// <summary>The pictures of the maps, each named like its map's text.</summary>
    public SceneObject[] views = [];
    public Sprite slider = null!;
    /// <summary>A second bar behind the first.</summary>
    public Sprite slider1 = null!;
    /// <summary>Covers all of it.</summary>
    public SceneObject splash = null!;
    /// <summary>Rides on the end of the bar.</summary>
    public SceneObject rider = null!;
    /// <summary>How much of a single download is there.</summary>
    public SceneObject additional = null!;
    public Sprite additional_fill = null!;

    bool shown, desc_animate;
    float value;
    string desc_value = "";

    protected override void Awake() => Instance = this;

    public UISplashScreen Show()
    {
        main.Object.Active = main.Get<HitArea>()!.Enabled = shown = true;
        main.Alpha = 1;
        return this;
    }

    /// <summary>Fades away, and lets the pointer through at once.</summary>
    public UISplashScreen Hide()
    {
        main.Get<HitArea>()!.Enabled = shown = false;
        return this;
    }

    /// <summary>Names and shows the map that is being loaded, by the key of a text. What is not known stays as it was.</summary>
    public UISplashScreen SetTitle(string? key)
    {
        if (key != null && Texts.Has(key)) place.Get<Localize>()!.Key = key;
        if (Array.Exists(views, view => view.Name == key))
            foreach (var view in views) view.Active = view.Name == key;
        return this;
    }

    /// <summary>Says to whom the journey goes.</summary>
    public UISplashScreen SetHost(string name)
    {
        place.Text = Localization.Format("boot.visit", OtherPlayer.NameOf(name));
        return this;
    }

    /// <summary>The text that stands there already keeps its dots as they are.</summary>
    public UISplashScreen SetDesc(string text, bool animate)
    {
        if (text != desc_value)
        {
            desc.Text = text;
            desc_value = text;
            desc_animate = animate;
        }
        return this;
    }

    public UISplashScreen SetSlider(float share)
    {
        value = share;
        return this;
    }

    public UISplashScreen SetSlider1(float share)
    {
        slider1.Amount = share;
        return this;
    }

    public float GetSliderValue() => value;

    public UISplashScreen ShowSplash() => SetSplash(true);
    public UISplashScreen HideSplash() => SetSplash(false);

    UISplashScreen SetSplash(bool shown)
    {
        splash.Active = shown;
        return this;
    }

    /// <summary>Shows how far a download is, from 0 to 1; a negative share hides the bar.</summary>
    public UISplashScreen SetAdditional(float share)
    {
        additional.Active = share >= 0;
        additional_fill.Amount = Math.Max(0, share);
        return this;
    }

    /// <summary>The sentence, and where more is written about it.</summary>
    public static string WithLog(string trouble) =>
        LogFile.Place is { } file ? $"{trouble}\n{Localization.Format("boot.log", file)}" : trouble;

    /// <summary>Says why loading has stopped, and offers to try again or to leave.</summary>
    public void AskToRetry(string trouble, Action retry)
    {
        SetDesc(Localization.Get("boot.stopped"), false);
        Alerts.Show(Localization.Get("boot.trouble"), WithLog(trouble), Answer, Localization.Get("550 Retry"), Localization.Get("boot.quit")).Back = 0;

        void Answer(int button)
        {
            SetDesc(Localization.Get("boot.connecting"), true);
            if (button == 0) retry();
            else Window.Close();
        }
    }

    protected override void LateUpdate()
    {
        if (!main.Object.Active) return;
        slider.Amount = Math.Min(value, slider.Amount + BarSpeed * Time.Step);
        rider.Position = rider.Position with { X = (slider.Amount - .5f) * slider.Width };
        dots.Text = desc_animate ? "..."[..((int)(Time.RealNow / DotPause) % 4)] : "";
        if (shown) return;
        main.Alpha = Math.Max(0, main.Alpha - Time.Step / Fade);
        main.Object.Active = main.Alpha > 0;
    }
}

/// <summary>The lower half of the title: the loading bar, or the choice of how to sign in.</summary>
public class UISplashPanels : Component
{
    public static UISplashPanels Instance { get; private set; } = null!;

    /// <summary>The default panel, then the login panel.</summary>
    public SceneObject[] items = [];
    /// <summary>They open nothing on a back end that nobody else uses.</summary>
    public SceneObject[] passes = [];
    public Label guest = null!;
    /// <summary>Each runs at most once.</summary>
    [Runtime] public Action? onLoginGuest, onLoginGooglePlay, onLoginFacebook;
    [Runtime] public Action? onLoginGameCenter, onLoginSignInWithApple;

    protected override void Awake() => Instance = this;

    public void Default() => (items[0].Active, items[1].Active) = (true, false);

    public void Login()
    {
        (items[0].Active, items[1].Active) = (false, true);
        foreach (var pass in passes) pass.Active = AzureSettings.IsShared;
        guest.Text = Localization.Get(AzureSettings.IsShared ? "boot.guest" : "boot.play");
    }

    public void OnLoginGuest() => RunOnce(ref onLoginGuest);
    public void OnLoginGooglePlay() => RunOnce(ref onLoginGooglePlay);
    public void OnLoginFacebook() => RunOnce(ref onLoginFacebook);
    public void OnLoginGameCenter() => RunOnce(ref onLoginGameCenter);
    public void OnLoginSignInWithApple() => RunOnce(ref onLoginSignInWithApple);

    static void RunOnce(ref Action? action)
    {
        var chosen = action;
        action = null;
        chosen?.Invoke();
    }
}

/// <summary>Shows one tip that suits the player's level, another each time it appears.</summary>
public class UIWidgetLoadingTip : Component
{
    public Label txt_tip = null!;

    bool drawn;

    protected override void OnEnable() => drawn = false;

    protected override void Update()
    {
        // Until his record has come, every player is a new one.
        if (drawn || !SceneLoader.pre_load_complete || !GameSparksContents.Instance.users[0].IsLoadComplete) return;
        drawn = true;
        var tips = GameDatabase.Instance.tipLoadings.FindAll(tip => tip.rank <= USER.User.me.info.Rank);
        if (tips.Count > 0) txt_tip.Text = Localization.Get(CommonUtility.RandomSelect(tips).desc);
        Get<Widget>()!.Alpha = txt_tip.Text == "" ? 0 : 1;
    }
}
