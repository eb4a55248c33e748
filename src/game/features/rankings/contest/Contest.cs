using Engine;
using R3;

namespace TOWN;

/// <summary>The board of the contest. It plays while a round runs.</summary>
public class BuildingWorkContest : BuildingWork
{
    public Animator? animator;

    public override void Load()
    {
        base.Load();
        var contest = GameSparksContents.Instance.contest;
        contest.onChange.Subscribe(_ => UpdateMesh()).AddTo(this);
        UpdateMesh();
    }

    public override bool HasCompletedWork() => !SceneTown.owner || BuildingWorkNewsStand.IsBelowLevel(building);

    public override void CompletedWork()
    {
        if (SceneTown.owner) BuildingWorkNewsStand.TellLevel(building);
    }

    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open(UIPopupContest.Layout);

    public void UpdateMesh()
    {
        if (animator != null) animator.SetBool("play", GameSparksContents.Instance.contest.IsRunning);
    }
}

/// <summary>The round of a contest board, its ranking, and a few figures of it.</summary>
public class UIPopupContest : UIPopupOfSelection
{
    public UITabs tab = null!;
    public UIBandedRanking list = null!;
    public SceneObject statistics = null!;

    public const string Layout = "town_contest";

    readonly NextLook _others = new();

    static GameSparksContest Contest => GameSparksContents.Instance.contest;

    protected override void Start() =>
        Contest.onChange.Where(_ => Object.ActiveInTree).Subscribe(_ => Build(isRenewed: true)).AddTo(this);

    public void Open()
    {
        Begin();
        tab.Select(0);
        Build(isRenewed: false);
        if (TimeControl.Now >= Contest.last_update_time) _others.Hurry();
        else _others.Note();
    }

    /// <summary>Others sell too, and the page may be open when the round ends.</summary>
    protected override void Update()
    {
        if (!Contest.send_packet && _others.TakeTurn()) Contest.SendRequestInfo();
    }

    void Build(bool isRenewed)
    {
        var ranks = Contest.ranks ?? [];
        string state = !Contest.IsCurrent ? "contest.wait" : Contest.info!.state switch
        {
            GameSparksContest.ROUND.SETTLING => "contest.settling",
            GameSparksContest.ROUND.RUNNING => ranks.Count > 0 ? "contest.running" : "contest.begins",
            _ => "contest.waiting",
        };
        Widgets.SetText("txt_state", Localization.Get(state)).SetActive("txt_time", Contest.IsCurrent)
            .SetText("txt_league", Localization.Format("contest.tier", Contest.player?.tier ?? 1, Contest.info?.round ?? 1));
        if (Contest.IsCurrent) Widgets.SetCountdown("txt_time", Deadline.EpochMilliseconds(Contest.info!.time, null),
            wording: left => Localization.Format("contest.left", StringUtility.toTime((int)left.TotalSeconds)));
        list.Show([.. ranks.Select((entry, place) => new RankedTown(entry.id, entry.name, Math.Max(place + 1, entry.rank), entry.score))], isRenewed: isRenewed);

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
