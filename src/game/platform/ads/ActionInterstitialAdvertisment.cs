using System.Collections;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;
using static TOWN.InterstitialAdvertisement;

namespace TOWN;

/// <summary>
/// Shows an interstitial now and then: after the player has finished something, once the screen is quiet.
/// </summary>
public class ActionInterstitialAdvertisment : ActionBase
{
    public enum STATE { WAIT, LOADING, LOADED }

    const string CoolTimeKey = "next_interstitial_adv_time";
    const int MinutesOfPeaceAtStart = 5;
    const float interval = 1, FadeSeconds = 3, AfterFade = .1f, PauseWhileLoading = 10, LongestLoad = 60;

    /// <summary>Epoch milliseconds before which none is shown, here or on a visit.</summary>
    public static long next_interstitial_adv_time;

    STATE state;
    Chapter? chapter;
    bool active;
    /// <summary>Something has been finished since the cool time ended.</summary>
    bool condition;
    double check_time, fade_close_time = -1;

    static InterstitialAdvertisement? Placement => Instance;
    static SyncTimeControl Clock => SyncTimeControl.Instance;
    static bool IsAllowed => enable && next_ad_time < Clock.epoch_now && next_interstitial_adv_time < Clock.epoch_now;

    public static bool IsLoaded() => Placement != null && Placement.IsLoaded();
    public static bool IsRequest() => Placement != null && Placement.IsLoading();

    protected override void Awake()
    {
        SceneTownActions.Instance.Register(this);
        if (Placement == null) return;
        Placement.onLoaded += OnAdsLoaded;
        Placement.onFailed += OnAdsFailed;
    }

    protected override void OnDestroy()
    {
        if (Placement == null) return;
        Placement.onLoaded -= OnAdsLoaded;
        Placement.onFailed -= OnAdsFailed;
    }

    protected override void Start()
    {
        GameEvent.onLoadTown.Subscribe(_ => active = false).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ =>
        {
            active = true;
            check_time = Time.Now + interval;
        }).AddTo(this);
        GameEvent.Receive(ADV_INTERSTITIAL_CHECK).Subscribe(_ => condition |= IsAllowed).AddTo(this);
        GameEvent.Receive(ADV_INTERSTITIAL_SHOW).Subscribe(_ => StartCoolTime()).AddTo(this);
        next_interstitial_adv_time =
            Math.Max(Preferences.Long(CoolTimeKey), Clock.AddEpochMinute(MinutesOfPeaceAtStart));
    }

    protected override void OnPause(bool paused) => check_time = 0;

    static void StartCoolTime()
    {
        next_interstitial_adv_time =
            Clock.AddEpochMinute(GetCoolTime(UserHelper.GetRank()) / (int)TimeSpan.SecondsPerMinute);
        Preferences.Set(CoolTimeKey, next_interstitial_adv_time);
    }

    // Not with the ticker, which rests during the story: the cover must never stay.
    protected override void Update()
    {
        if (UITools.fade != null) UITools.fade.Object.Active = Time.Now <= fade_close_time;
    }

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (Time.Now < fade_close_time || !IsAllowed || !SceneTown.owner || !active || Time.Now < check_time) return;
        check_time = Time.Now + interval;
        if (UserHelper.GetRank() < rank || Placement == null) return;
        if (IsLoaded()) ShowIfQuiet();
        else if (state != STATE.LOADING) StartLoading();
    }

    void ShowIfQuiet()
    {
        if (chapter == null) chapter = World.FindAny<Chapter>();
        if (!condition || chapter != null && chapter.HasNext() || UIPopupRoot.Instance.IsOpen() || Input.AnyHeld)
            return;
        fade_close_time = Time.Now + FadeSeconds;
        StartRoutine(_FadeIn());
    }

    IEnumerator _FadeIn()
    {
        var cover = UITools.fade;
        if (cover != null)
        {
            cover.Alpha = 0;
            cover.Object.Active = true;
            cover.FadeTo(1, fade_in_time);
            yield return fade_in_time + AfterFade;
        }
        Placement!.Show();
        GameEvent.Publish(ADV_INTERSTITIAL_SHOW);
        condition = false;
        state = STATE.WAIT;
    }

    void StartLoading()
    {
        state = STATE.LOADING;
        check_time = Time.Now + PauseWhileLoading;
        StopRoutines();
        StartRoutine(_Load());
    }

    IEnumerator _Load()
    {
        if (!IsLoaded() && !IsRequest()) Placement!.Load();
        double until = Time.Now + LongestLoad;
        while (!IsLoaded() && state == STATE.LOADING && Time.Now < until) yield return null;
        state = IsLoaded() ? STATE.LOADED : STATE.WAIT;
    }

    public void OnAdsLoaded()
    {
        state = STATE.LOADED;
        check_time = Time.Now;
    }

    public void OnAdsFailed()
    {
        state = STATE.WAIT;
        check_time = Time.Now + NetEventFirebaseRemoteConfig.AdvertisementGuestNoFillTime();
    }
}
