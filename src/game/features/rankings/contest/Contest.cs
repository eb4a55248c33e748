using AzureClient;
using Engine;
using R3;

namespace TOWN;

/// <summary>
/// The board of the contest in rounds. It holds what the back end last said of the round, and tells it now and then what the
/// guests have paid since.
/// </summary>
public class BuildingWorkContest : BuildingWork
{
    public enum STATE { WAITING, RUNNING, SETTLING }

    const int FirstLevel = 7, PauseAfterAsking = 10, PauseAfterFailure = 1;
    const float BetweenReports = 60;

    /// <param name="time">The end of this state, in epoch milliseconds.</param>
    public sealed record INFO(int round, STATE state, long time);
    public sealed record PLAYER(string id, int tier, int round, long timestamp);
    public sealed record RANK(string id, string name, int score, long timestamp);

    public Animator? animator;

    [Runtime] public List<RANK>? ranks;
    [Runtime] public INFO? info;
    [Runtime] public PLAYER? player;
    /// <summary>The tick before which it should not be asked again.</summary>
    [Runtime] public long last_update_time;
    [Runtime] public bool send_packet;

    /// <summary>The player's score as the back end has it, and the sales that it has not heard of.</summary>
    int _score, _unsent;
    float _nextReport;

    public bool IsCurrent => SyncTimeControl.Instance.Epoch < info?.time;

    public static bool CheckCondition() => UserHelper.GetRank() >= FirstLevel && SceneTown.owner && SceneTown.done;

    public override void Load()
    {
        base.Load();
        GameEvent.Receive(GameEvent.BEHAVIOUR.SERVICE_SALES).Subscribe(sale => _unsent += sale.count).AddTo(this);
    }

    protected override void Update()
    {
        if (Time.Now < _nextReport || send_packet || !CheckCondition()) return;
        _nextReport = Time.Now + BetweenReports;
        if (!IsCurrent) SendRequestInfo();
        else if (_unsent > 0) SendUpdateScore(_score + _unsent);
    }

    public override bool HasCompletedWork() => !SceneTown.owner || BuildingWorkNewsStand.IsBelowLevel(building);

    public override void CompletedWork()
    {
        if (SceneTown.owner) BuildingWorkNewsStand.TellLevel(building);
    }

    public override SceneObject? OpenPopup()
    {
        UIPopupRoot.Activate<UIPopupContest>(UIPopupContest.Layout)?.OpenFor(this);
        return UIPopupRoot.Instance.Find(UIPopupContest.Layout);
    }

    void Pause(int seconds) => last_update_time = TimeControl.Now + seconds * TimeSpan.TicksPerSecond;

    public void SendRequestInfo(Action? answered = null)
    {
        Pause(PauseAfterAsking);
        send_packet = true;
        new LogEventRequest_CONTEST_INFO().Set_player_id(GameSparksHelpers.GetPlayerID()).Send(reply =>
        {
            send_packet = false;
            ranks = null;
            info = null;
            player = null;
            if (reply.HasErrors) Pause(PauseAfterFailure);
            else Read(reply.ScriptData ?? new());
            answered?.Invoke();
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
            else
            {
                _unsent -= score - _score;
                Read(reply.ScriptData!);
            }
        }, NetworkHelper.Patience);
    }

    void Read(AZData reply)
    {
        _score = reply.GetIntOrDefault("score");
        if (reply.GetGSData("info") is { } round)
            info = new(round.GetIntOrDefault("round", 1), (STATE)round.GetIntOrDefault("state"),
                round.GetLongOrDefault("time"));
        if (reply.GetGSData("player") is { } own)
            player = new(own.GetString("id") ?? "", own.GetIntOrDefault("tier", 1), own.GetIntOrDefault("round", 1),
                own.GetLongOrDefault("timestamp"));
        var listed = reply.GetGSDataList("rank")?.ConvertAll(entry => new RANK(entry.GetString("id") ?? "",
            entry.GetString("name") ?? "", entry.GetIntOrDefault("score"), entry.GetLongOrDefault("timestamp")));
        ranks = [.. (listed ?? ranks ?? []).Select(Updated)
            .OrderByDescending(one => one.score).ThenBy(one => one.timestamp)];
        UpdateMesh();

        RANK Updated(RANK entry) => entry.id == player?.id && reply.GetInt("score") is { } score
            ? entry with { score = score, timestamp = player.timestamp }
            : entry;
    }

    public void UpdateMesh()
    {
        if (animator != null) animator.SetBool("play", IsCurrent && info!.state == STATE.RUNNING);
    }
}

/// <summary>The round of a contest board, its ranking, and a few figures of it.</summary>
public class UIPopupContest : UIPopupOfSelection
{
    public UITabs tab = null!;
    public UIBandedRanking list = null!;
    public SceneObject statistics = null!;

    public const string Layout = "town_contest";

    BuildingWorkContest work = null!;

    public void OpenFor(BuildingWorkContest board)
    {
        work = board;
        Begin();
        tab.Select(0);
        Build();
        if (!work.send_packet && TimeControl.Now >= work.last_update_time) work.SendRequestInfo(Build);
    }

    void Build()
    {
        var ranks = work.ranks ?? [];
        string state = !work.IsCurrent ? "contest.wait" : work.info!.state switch
        {
            BuildingWorkContest.STATE.SETTLING => "contest.settling",
            BuildingWorkContest.STATE.RUNNING => ranks.Count > 0 ? "contest.running" : "contest.begins",
            _ => "contest.waiting",
        };
        Widgets.SetText("txt_state", Localization.Get(state)).SetActive("txt_time", work.IsCurrent)
            .SetText("txt_league", Localization.Format("contest.tier", work.player?.tier ?? 1, work.info?.round ?? 1));
        if (work.IsCurrent) Widgets.SetCountdown("txt_time", Deadline.EpochMilliseconds(work.info!.time, null),
            wording: left => Localization.Format("contest.left", StringUtility.toTime((int)left.TotalSeconds)));
        list.Show([.. ranks.Select((entry, place) => new RankedTown(entry.id, entry.name, place + 1, entry.score))]);

        var scores = ranks.Select(entry => (long)entry.score).DefaultIfEmpty().ToList();
        statistics.GetWidgetHelper().SetText("txt_total", $"{scores.Sum():N0}")
            .SetText("txt_high_score", $"{scores.Max():N0}").SetText("txt_average", $"{scores.Average():N0}");
    }

    public void OnStatisticsOpen() => statistics.Active = true;
    public void OnStatisticsClose() => statistics.Active = false;

    public override void Esc()
    {
        if (statistics.Active) OnStatisticsClose();
        else OnClose();
    }
}
