namespace TOWN;

/// <summary>
/// Advertisements that are watched for a reward. Whoever shows one sets <see cref="onFinished"/> and
/// <see cref="onSkipped"/> first; exactly one of them is called.
/// </summary>
public class RewardAdvertisement : BaseAdvertisement
{
    const string NextOffer = "next_reward_adv_time";

    /// <summary>The placement that was enabled last.</summary>
    public static RewardAdvertisement? Instance;

    /// <summary>Whether popups offer an extra for watching.</summary>
    public static bool enable;
    /// <summary>Seconds until the next offer, after one that was taken and after one that was not.</summary>
    public static int cool_time = 14400, skip_time = 300;

    public Action? onLoaded, onFinished, onSkipped, onFailed;

    static SyncTimeControl Clock => SyncTimeControl.Instance;
    static GameSparksPurchase.MYSHOP SeasonShop => GameSparksContents.Instance.purchase.season_my_shop;
    static bool Ready => Instance != null && Instance.IsLoaded();

    protected override void OnEnable() => Instance = this;

    public virtual void Load(bool force = false) { }

    /// <summary>Without a loaded advertisement nothing happens and nobody is called.</summary>
    public virtual void Show() { }

    public virtual void Reset() => onLoaded = onFinished = onSkipped = onFailed = null;
    public virtual bool IsLoaded() => false;
    public virtual bool IsShow() => false;
    public virtual bool IsRequest() => false;

    public static bool CheckExtraReward() => Ready && enable && Clock.epoch_now >= PlayerPrefsEx.GetLong(NextOffer);
    public static bool CheckExtraShardReward() => Ready && enable && Clock.epoch_now >= SeasonShop.shard_adv_cool_time;

    public static void SetExtraRewardCoolTime() =>
        PlayerPrefsEx.SetLong(NextOffer, Clock.AddEpochMinute(cool_time / 60));

    /// <summary>For a popup that closes: an offer that was not taken is withheld for a while.</summary>
    public static void SetExtraRewardSkipTime()
    {
        if (CheckExtraReward()) PlayerPrefsEx.SetLong(NextOffer, Clock.AddEpochSecond(skip_time));
    }

    public static void SetExtraShardRewardCoolTime() =>
        SeasonShop.shard_adv_cool_time = Clock.AddEpochMinute(TownGlobalSetting.Instance.my_shard_shop.adv_cool_time);

    public static void ShowExtraReward(Action? onFinished, Action? onSkipped) =>
        ShowExtra(onFinished, onSkipped, SetExtraRewardCoolTime);

    public static void ShowExtraShardReward(Action? onFinished, Action? onSkipped) =>
        ShowExtra(onFinished, onSkipped, SetExtraShardRewardCoolTime);

    static void ShowExtra(Action? onFinished, Action? onSkipped, Action beginCoolTime)
    {
        if (!Ready)
        {
            onSkipped?.Invoke();
            return;
        }
        GameEvent.Publish(GameEvent.BEHAVIOUR.ADV_REWARD_EXTRA_SHOW);
        Instance!.onFinished = onFinished;
        Instance.onSkipped = onSkipped;
        beginCoolTime();
        Instance.Show();
    }
}

/// <summary>Placements without a source of advertisements: they never load one.</summary>
public class RewardVungle : RewardAdvertisement;

/// <inheritdoc cref="RewardVungle"/>
public class InterstitialVungle : RewardAdvertisement;
