using R3;

namespace TOWN;

/// <summary>Advertisements that fill the screen between two things that the player does.</summary>
public class InterstitialAdvertisement : BaseAdvertisement
{
    const int CoolTimeBelowAllBands = 900;

    /// <summary>The placement that was enabled last.</summary>
    public static InterstitialAdvertisement? Instance;

    public static bool enable, visit_enable, is_purchaser;
    /// <summary>Seconds between two, for each band of levels.</summary>
    public static List<int> cool_times = [1500, 900];
    /// <summary>The lowest level of each band, ascending.</summary>
    public static List<int> cool_time_ranks = [int.MinValue, 25];
    /// <summary>Hours of peace after the first advertisement of a day that was watched for a guest.</summary>
    public static int cool_time_after_reward = 24;
    /// <summary>Epoch milliseconds before which none is shown.</summary>
    public static long next_ad_time;
    /// <summary>Seconds for which the screen fades beforehand.</summary>
    public static float fade_in_time = 0.5f;
    /// <summary>The lowest level that sees any.</summary>
    public static int rank = 20;
    /// <summary>The fewest and the most visits to other towns between two.</summary>
    public static int step_min, step_max;

    public Action? onLoaded, onOpen, onClose, onFailed;

    public static int GetCoolTime(int rank)
    {
        int band = cool_time_ranks.FindLastIndex(lowest => lowest <= rank);
        return band >= 0 && band < cool_times.Count ? cool_times[band] : CoolTimeBelowAllBands;
    }

    protected override void OnEnable() => Instance = this;

    public virtual void Load(bool force = false) { }
    public virtual void Show() { }
    public virtual void Reset() => onLoaded = onOpen = onClose = onFailed = null;
    public virtual bool IsLoaded() => false;
    public virtual bool IsLoading() => false;
}

public class InterstitialAdmob : InterstitialAdvertisement
{
    public readonly Subject<bool> onRequestLoad = new();

    Postcard? interstitial;
    bool isInitialize, loding;

    protected override void Start() => LoadWhenQuiet(onRequestLoad.Where(_ => isInitialize), () => Load());

    public override void Initialize() => isInitialize = true;
    public override bool IsLoaded() => interstitial is { IsLoaded: true };
    public override bool IsLoading() => loding;

    public override void Load(bool force = false)
    {
        if (!loding && (force || !IsLoaded())) Request();
    }

    public override void Show()
    {
        if (IsLoaded()) interstitial!.Show();
    }

    void Request()
    {
        interstitial?.Destroy();
        interstitial = new(rewarded: false)
        {
            Loaded = () => EndLoad(onLoaded),
            FailedToLoad = _ => EndLoad(onFailed),
            FailedToShow = () => onFailed?.Invoke(),
            Opening = OnOpening,
            Closed = () => onClose?.Invoke(),
        };
        interstitial.Load();
        loding = true;
    }

    void EndLoad(Action? listener)
    {
        loding = false;
        listener?.Invoke();
    }

    void OnOpening()
    {
        LogEvent.SendAction("Interstitial_ad_impression", "sj7hvb");
        onOpen?.Invoke();
    }
}
