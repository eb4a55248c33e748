using AzureClient;
using Engine;
using R3;
using TOWN;

/// <summary>
/// The contest in rounds. It holds what the back end last said of the round, and tells it now and then what the guests of both towns have
/// paid since, wherever the player is.
/// </summary>
public class GameSparksContest : GameSparksItem
{
    public enum ROUND { WAITING, RUNNING, SETTLING }

    const int FirstLevel = 7, PauseAfterAsking = 10, PauseAfterFailure = 1;
    const float BetweenReports = 60;
    /// <summary>"the end of a round,the player's sales in it": those too that the back end had not heard of when the game ended.</summary>
    const string Sales = "contest_sales";

    /// <param name="time">The end of this state, in epoch milliseconds.</param>
    public sealed record INFO(int round, ROUND state, long time);
    public sealed record PLAYER(string id, int tier, int round, long timestamp);
    /// <param name="rank">His place among all: the player is listed after the best, however many are between.</param>
    public sealed record RANK(string id, string name, int score, long timestamp, int rank);

    [Runtime] public List<RANK>? ranks;
    [Runtime] public INFO? info;
    [Runtime] public PLAYER? player;
    /// <summary>The tick before which it should not be asked again.</summary>
    [Runtime] public long last_update_time;
    [Runtime] public bool send_packet;
    public readonly Subject<int> onChange = new();

    /// <summary>The player's score as the back end has it, and the sales that it has not heard of.</summary>
    int _score, _unsent;
    /// <summary>That of the round in which both count.</summary>
    long _end;
    double _nextReport;

    public bool IsCurrent => SyncTimeControl.Instance.Epoch < info?.time;
    public bool IsRunning => IsCurrent && info!.state == ROUND.RUNNING;

    public static bool CheckCondition() => UserHelper.GetRank() >= FirstLevel && SceneTown.owner && SceneTown.done;

    protected override void Start()
    {
        base.Start();
        GameEvent.Receive(GameEvent.BEHAVIOUR.SERVICE_SALES).Subscribe(sale =>
        {
            if (_end != 0) Count(EndOfRound(_end));
            _unsent += sale.count;
            if (_end != 0) Preferences.Set(Sales, $"{_end},{_score + _unsent}");
        }).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.SWITCH_USER).Subscribe(_ => Forget()).AddTo(this);
    }

    // The next round begins at once, though the back end tells of it only when it is asked again.
    static long EndOfRound(long last)
    {
        long past = SyncTimeControl.Instance.Epoch - last;
        return past < 0 ? last : last + (past / TimeSpan.MillisecondsPerDay + 1) * TimeSpan.MillisecondsPerDay;
    }

    // What was sold in another round counts no more.
    void Count(long end)
    {
        if (_end != 0 && _end != end) _score = _unsent = 0;
        _end = end;
    }

    // The mark of his sales stays with the island, where he may find himself again.
    void Forget()
    {
        _end = 0;
        (ranks, info, player) = (null, null, null);
        _score = _unsent = 0;
    }

    protected override void Update()
    {
        if (Time.Now < _nextReport || send_packet || !CheckCondition()) return;
        _nextReport = Time.Now + BetweenReports;
        if (!IsCurrent) SendRequestInfo();
        else if (_unsent > 0) SendUpdateScore(_score + _unsent);
    }

    void Pause(int seconds) => last_update_time = TimeControl.Now + seconds * TimeSpan.TicksPerSecond;

    public void SendRequestInfo()
    {
        Pause(PauseAfterAsking);
        send_packet = true;
        new LogEventRequest_CONTEST_INFO().Set_player_id(GameSparksHelpers.GetPlayerID()).Send(reply =>
        {
            send_packet = false;
            if (reply.HasErrors) Pause(PauseAfterFailure);
            else
            {
                ranks = null;
                info = null;
                player = null;
                Read(reply.ScriptData ?? new());
                Recall();
            }
        }, NetworkHelper.Patience);
    }

    public void SendUpdateScore(int score)
    {
        if (player == null) return;
        var request = new LogEventRequest_CONTEST_SCORE_UPDATE().Set_player_id(GameSparksHelpers.GetPlayerID()).Set_tier(0).Set_score(score);
        request.Send(reply =>
        {
            if (reply.HasErrors) Pause(PauseAfterFailure);
            else if ((reply.ScriptData?.GetInt("return_code") ?? -1) is 1 or -1) last_update_time = 0;
            else Read(reply.ScriptData!);
        }, NetworkHelper.Patience);
    }

    void Read(AZData reply)
    {
        long end = _end;
        int sold = _score + _unsent;
        if (reply.GetGSData("info") is { } round)
        {
            info = new(round.GetIntOrDefault("round", 1), (ROUND)round.GetIntOrDefault("state"),
                round.GetLongOrDefault("time"));
            Count(info.time);
        }
        _score = reply.GetIntOrDefault("score");
        // It may have heard of sales already although its answer was lost.
        if (_end == end) _unsent = Math.Max(0, sold - _score);
        if (reply.GetGSData("player") is { } own)
            player = new(own.GetString("id") ?? "", own.GetIntOrDefault("tier", 1), own.GetIntOrDefault("round", 1),
                own.GetLongOrDefault("timestamp"));
        var listed = reply.GetGSDataList("rank")?.ConvertAll(entry => new RANK(entry.GetString("id") ?? "",
            entry.GetString("name") ?? "", entry.GetIntOrDefault("score"), entry.GetLongOrDefault("timestamp"), entry.GetIntOrDefault("rank")));
        ranks = [.. (listed ?? ranks ?? []).Select(Updated)
            .OrderByDescending(one => one.score).ThenBy(one => one.timestamp)];
        onChange.OnNext(0);

        RANK Updated(RANK entry) => entry.id == player?.id && reply.GetInt("score") is { } score
            ? entry with { score = score, timestamp = player.timestamp }
            : entry;
    }

    /// <summary>What was sold just before the game ended still counts in its round.</summary>
    void Recall()
    {
        if (Preferences.Text(Sales).Split(',') is [var end, var sales] && info != null && end == $"{info.time}")
            _unsent = Math.Max(_unsent, int.Parse(sales) - _score);
    }
}
