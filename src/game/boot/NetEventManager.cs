using System.Collections;
using Engine;

/// <summary>Runs the steps of the start one after the other. When one fails, all begin again; after three such rounds the player is asked.</summary>
public class NetEventManager : Singleton<NetEventManager>
{
    const int SilentRounds = 2;
    /// <summary>In seconds. A machine that has just woken needs a while to find its network again.</summary>
    const float TimeToWake = 60, BetweenRounds = 2;

    public NetEventBase[] events = [];

    int index, failures;
    double awake_at;

    public NetEventBase? Current { get; private set; }

    /// <summary>Whether the start is over.</summary>
    public bool IsCheck() => Current is NetEventCheck { state: NetEventBase.STATE.CONTINUE };

    protected override void Start() => Next(0);

    public void Next(int value)
    {
        if (Current != null) Current.Exit();
        while (events.ElementAtOrDefault(value) is { IsNeeded: false }) value++;
        index = value;
        Current = events.ElementAtOrDefault(value);
        if (Current is NetEventCheck) failures = 0;
        if (Current != null) Current.Try(Current.Enter);
    }

    protected override void Update()
    {
        if (Current == null) return;
        switch (Current.DoUpdate())
        {
            case NetEventBase.STATE.SUCCESS: Next(index + 1); break;
            case NetEventBase.STATE.FAILURE:
                Current.Exit();
                StartRoutine(Again(Current.trouble));
                break;
        }
    }

    IEnumerator Again(string trouble)
    {
        Current = null;
        UISplashScreen.Instance.SetDesc(Localization.Get("boot.again"), true);
        bool isWaking = Time.RealNow < awake_at;
        yield return isWaking ? BetweenRounds : null;
        if (isWaking || trouble == "" || failures++ < SilentRounds) Next(0);
        else UISplashScreen.Instance.AskToRetry(trouble, () => Next(0));
    }

    /// <summary>Saves, signs in anew, and builds the interface and the town again from what the back end has.</summary>
    public void Restart()
    {
        if (SceneLoader.Instance.IsTravelling)
        {
            StopRoutine(nameof(RestartOnArrival));
            StartRoutine(nameof(RestartOnArrival));
            return;
        }
        if (UIPopupRoot.Instance != null) UIPopupRoot.Instance.OtherClose(null);
        GameSparksContents.Instance.save.SaveAndLeave();
        StopRoutines();
        awake_at = Time.RealNow + TimeToWake;
        SceneLoader.download_complete = false;
        SceneLoader.reload_scene_ui = true;
        Next(0);
        SceneLoader.Instance.Load();
    }

    // The loader drops what it is asked for on the way to a town.
    IEnumerator RestartOnArrival()
    {
        while (SceneLoader.Instance.IsTravelling) yield return null;
        Restart();
    }
}
