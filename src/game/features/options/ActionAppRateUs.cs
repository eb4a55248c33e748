using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// After a happy moment, asks the player to rate the game once his town is calm. A game without a page in a store
/// never asks.
/// </summary>
public class ActionAppRateUs : ActionBase
{
    const float CalmSeconds = 3;

    public static bool IsEnabled = true;
    /// <summary>Until the next prompt: the first once one has opened, the second after its OK.</summary>
    public static long DaysForOk = 1095, DaysForCancel = 7;

    bool play = true, condition;
    double time;
    Chapter? chapter;

    public static void Postpone(long days) =>
        User.me.play_time.SetAppRateUsTime(SyncTimeControl.Instance.Epoch + days * TimeSpan.MillisecondsPerDay);

    protected override void Awake() => SceneTownActions.Instance.Register(this);

    protected override void Start()
    {
        chapter = World.FindAny<Chapter>();
        GameEvent.Receive(APP_RATE_US_CHECK).Subscribe(_ => condition = Addresses.Has(Addresses.Store)).AddTo(this);
        GameEvent.Receive(ADV_INTERSTITIAL_CHECK).Subscribe(_ => condition = false).AddTo(this);
        ResetTime();
    }

    public override void Stop() => play = false;

    public override void Resume()
    {
        play = true;
        ResetTime();
    }

    public void ResetTime() => time = Time.RealNow;

    bool IsDue => condition && IsEnabled && play && SceneTown.owner
        && SyncTimeControl.Instance.Epoch >= User.me.play_time.app_rate_us_time;

    bool IsCalm => (chapter == null || !chapter.HasNext()) && UIPageManager.Instance.Current == 0
        && !UIPopupRoot.Instance.IsOpen() && !Input.AnyHeld;

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (!IsDue || !IsCalm) ResetTime();
        if (Time.RealNow < time + CalmSeconds) return;
        Postpone(DaysForOk);
        UIPopupRoot.Instance.Open("town_app_rate_us");
        condition = false;
    }
}

public class UIPopupAppRateUs : UIPopup
{
    public void OnOk()
    {
        ActionAppRateUs.Postpone(ActionAppRateUs.DaysForCancel);
        Addresses.Open(Addresses.Store);
        Close();
    }
}
