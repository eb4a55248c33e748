using System.Numerics;
using R3;

namespace TOWN;

/// <summary>A strip at the top of the screen. No screen of the game asks for it.</summary>
public class BannerAdvertisement : BaseAdvertisement
{
    /// <summary>The placement that was enabled last.</summary>
    public static BannerAdvertisement? Instance;

    public Action? onLoaded, onOpen, onClose, onFailed;

    protected override void OnEnable() => Instance = this;

    public virtual void Load(bool force = false) { }
    public virtual void Show() { }
    public virtual void Reset() => onLoaded = onOpen = onClose = onFailed = null;
    public virtual void SetSize(int width, int height) { }
    public virtual bool IsLoaded() => false;
}

/// <summary>A tap on the strip opens its postcard.</summary>
public class BannerAdmob : BannerAdvertisement
{
    public readonly Subject<bool> onRequestLoad = new();

    Postcard? banner_view;
    Vector2 size = new(320, 50);
    bool isInitialize, loding;

    protected override void Start() => LoadWhenQuiet(onRequestLoad.Where(_ => isInitialize), () => Load());

    public override void Initialize() => isInitialize = true;
    public override void SetSize(int width, int height) => size = new(width, height);
    public override bool IsLoaded() => banner_view != null;

    public override void Show()
    {
        if (!loding) Request();
    }

    public override void Reset()
    {
        base.Reset();
        banner_view?.Destroy();
        banner_view = null;
        loding = false;
    }

    void Request()
    {
        banner_view?.Destroy();
        banner_view = new(rewarded: false)
        {
            Loaded = OnLoaded,
            FailedToLoad = _ => OnFailed(),
            Opening = () => onOpen?.Invoke(),
            Closed = () => onClose?.Invoke(),
        };
        banner_view.Load();
        loding = true;
    }

    void OnLoaded()
    {
        loding = false;
        PostcardScreen.Instance.ShowStrip(banner_view!, size);
        onLoaded?.Invoke();
    }

    void OnFailed()
    {
        loding = false;
        onFailed?.Invoke();
    }
}
