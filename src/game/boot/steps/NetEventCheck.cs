using Engine;
using R3;
using USER;

/// <summary>
/// The last step, which never ends. It shows a small mark while saves are not answered, and starts the game anew after a long pause.
/// Play goes on without the back end: the save's queue keeps everything.
/// </summary>
public class NetEventCheck : NetEventBase
{
    static readonly TimeSpan LongPause = TimeSpan.FromSeconds(300);

    bool is_connect = true, is_losing;
    DateTime? pause_time;

    static GameSparksSave Save => GameSparksContents.Instance.save;
    static bool Watching => NetEventManager.Instance.IsCheck();
    /// <summary>What an answer or an advertisement brings goes to the screen that asked for it, which must still be there.</summary>
    static bool IsOwed => NetBlock.Instance.main.Active
        || TOWN.RewardAdvertisement.Instance != null && TOWN.RewardAdvertisement.Instance.IsShow();

    protected override void Start() => Save.onDenied.Where(_ => Watching).Subscribe(_ => Terminate()).AddTo(this);

    public override STATE DoUpdate()
    {
        if (is_losing != Save.IsLosing)
        {
            is_losing = !is_losing;
            NetWait.Instance.Explain(is_losing);
        }
        if (is_connect != Save.IsTroubled) return state;
        is_connect = !is_connect;
        if (is_connect)
        {
            NetWait.Instance.Hide2();
            GameEvent.onReconnectComplete.OnNext(0);
        }
        else NetWait.Instance.Show2();
        return state;
    }

    // The other game's record counts from here on; ours would overwrite it.
    void Terminate()
    {
        state = STATE.ABORT;
        Archive.Instance.Run = false;
        Save.Enabled = false;
        Save.RemoveAllLocalStorage();
        TellAndQuit("451 Notice", Localization.Get("717 You signed in on another..."));
    }

    protected override void OnPause(bool paused)
    {
        bool stale = !paused && Time.UtcNow - pause_time >= LongPause;
        pause_time = paused ? Time.UtcNow : null;
        // Without the back end, a reload would only lock the player out of a town that works.
        if (stale && Watching && is_connect && !SceneLoader.Instance.run && !IsOwed) NetEventManager.Instance.Restart();
    }
}
