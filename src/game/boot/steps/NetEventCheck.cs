using Engine;
using R3;

/// <summary>
/// The last step, which never ends. It shows a small mark while saves are not answered, and starts the game anew after a long pause.
/// Play goes on without the back end: the save's queue keeps everything.
/// </summary>
public class NetEventCheck : NetEventBase
{
    const double LongPause = 300;

    bool is_connect = true;
    string trouble_told = "";
    double? pause_time;

    static GameSparksSave Save => GameSparksContents.Instance.save;
    static bool Watching => NetEventManager.Instance.IsCheck();
    /// <summary>What an answer or an advertisement brings goes to the screen that asked for it, which must still be there.</summary>
    static bool IsOwed => NetBlock.Instance.main.Active
        || TOWN.RewardAdvertisement.Instance != null && TOWN.RewardAdvertisement.Instance.IsShow();

    protected override void Start() => Save.onDenied.Where(_ => Watching).Subscribe(_ => Terminate()).AddTo(this);

    public override STATE DoUpdate()
    {
        if (trouble_told != Save.Trouble)
        {
            trouble_told = Save.Trouble;
            NetWait.Instance.Explain(trouble_told);
        }
        if (is_connect != Save.IsTroubled) return state;
        is_connect = !is_connect;
        if (is_connect)
        {
            NetWait.Instance.Hide2();
            CatchUp();
        }
        else NetWait.Instance.Show2();
        return state;
    }

    /// <summary>Asks what the account has received and seen meanwhile, before others hear that the connection is back.</summary>
    static void CatchUp() => GameSparksHelpers.Request("AUTHENTIC_INFO_DETAIL").Send(reply =>
    {
        if (!reply.HasErrors && reply.ScriptData is { } account)
        {
            Auth.event_rewards = account.GetGSDataList("event_reward") ?? [];
            Auth.sns_notice = new GameSparksData(account.GetObject("sns_notice") ?? new());
        }
        GameEvent.onReconnectComplete.OnNext(0);
    }, NetworkHelper.Patience);

    protected override void OnPause(bool paused)
    {
        bool stale = !paused && Time.RealNow - pause_time >= LongPause;
        pause_time = paused ? Time.RealNow : null;
        // Without the back end, a reload would only lock the player out of a town that works.
        if (stale && Watching && is_connect && !SceneLoader.Instance.run && !IsOwed) NetEventManager.Instance.Restart();
    }
}
