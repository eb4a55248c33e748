using AzureClient;
using Engine;

namespace TOWN;

/// <summary>The board of the contest in rounds. It holds what the back end last said of the round.</summary>
public class BuildingWorkContest : BuildingWork
{
    public enum STATE { WAITING, RUNNING, SETTLING }

    const int FirstLevel = 7, PauseAfterAsking = 10, PauseAfterFailure = 1;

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

    public bool IsCurrent => SyncTimeControl.Instance.Epoch < info?.time;

    public static bool CheckCondition() => UserHelper.GetRank() >= FirstLevel && SceneTown.owner && SceneTown.done;

    static LogEventRequest Request(string key) =>
        new LogEventRequest().SetEventKey(key).SetEventAttribute("player_id", GameSparksHelpers.GetPlayerID());

    void Pause(int seconds) => last_update_time = TimeControl.Now + seconds * TimeSpan.TicksPerSecond;

    public void SendRequestInfo(Action? answered = null)
    {
        Pause(PauseAfterAsking);
        send_packet = true;
        Request("CONTEST_INFO").Send(reply =>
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
        Request("CONTEST_SCORE_UPDATE").SetEventAttribute("tier", 0).SetEventAttribute("score", score).Send(reply =>
        {
            if (reply.HasErrors) Pause(PauseAfterFailure);
            else if ((reply.ScriptData?.GetInt("return_code") ?? -1) is 1 or -1) last_update_time = 0;
            else Read(reply.ScriptData!);
        }, NetworkHelper.Patience);
    }

    void Read(AZData reply)
    {
        if (reply.GetGSData("info") is { } round)
            info = new(round.GetIntOrDefault("round", 1), (STATE)round.GetIntOrDefault("state"), round.GetLongOrDefault("time"));
        if (reply.GetGSData("player") is { } own)
            player = new(own.GetString("id") ?? "", own.GetIntOrDefault("tier", 1), own.GetIntOrDefault("round", 1),
                own.GetLongOrDefault("timestamp"));
        var listed = reply.GetGSDataList("rank")?.ConvertAll(entry => new RANK(entry.GetString("id") ?? "",
            entry.GetString("name") ?? "", entry.GetIntOrDefault("score"), entry.GetLongOrDefault("timestamp")));
        ranks = [.. (listed ?? ranks ?? []).Select(Updated).OrderByDescending(one => one.score).ThenBy(one => one.timestamp)];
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
    /// <summary>Stands in for a town that has no board.</summary>
    public BuildingWorkContest work = null!;

    public void Open() => OpenFor(work);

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
            wording: left => Localization.Format("contest.left", (int)left.TotalMinutes, left.Seconds));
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
