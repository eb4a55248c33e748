using AzureClient;
using Engine;
using R3;

namespace TOWN;

/// <summary>Once it has joined a competition, it reports every sale to a guest.</summary>
public class SceneTownChallengeSales : Component
{
    const int Over = 1;

    /// <summary>Null until it has joined.</summary>
    [Runtime] public GameSparksCompetition.INFO? competition;

    public bool Joined => competition != null;

    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.SERVICE_SALES).Where(_ => Joined)
        .Subscribe(sale => COMPETITION_ADD_SCORE(sale.count)).AddTo(this);

    public void OnLoadEvent(AZData data)
    {
        competition = null;
        LOAD_Competition(data.GetString("_id") ?? "");
    }

    public void LOAD_Competition(string event_id) => SocialService.Request("LOAD_Competition")
        .SetEventAttribute("_player_rank", UserHelper.GetRank()).SetEventAttribute("_event_id", event_id)
        .Send(LoadCompetitionData, NetworkHelper.Patience);

    public void COMPETITION_ADD_SCORE(int score) => SocialService.Request("COMPETITION_ADD_SCORE")
        .SetEventAttribute("_competition_id", competition!.id).SetEventAttribute("_score", score)
        .Send(LoadCompetitionData, NetworkHelper.Patience);

    void LoadCompetitionData(LogEventResponse reply)
    {
        if (reply.HasErrors || reply.ScriptData?.GetInt("return_code") == Over) return;
        competition = new(reply.ScriptData?.GetGSData("Competition") ?? new());
    }
}

/// <summary>The ranking of the day's sales.</summary>
public class UIPopupCompetition : UIPopup
{
    const int FirstLevel = 5;

    public UIBandedRanking list = null!;

    static GameSparksCompetition Service => GameSparksContents.Instance.competition;

    public override void Open()
    {
        bool locked = UserHelper.GetRank() < FirstLevel;
        Widgets.SetActive("wdg_info", false).SetActive("txt_lock", locked)
            .SetText("txt_lock", Localization.Format("competition.locked", FirstLevel));
        Begin();
        if (!locked) Service.LOAD_Competition(UserHelper.GetRank(), event_id: 0, Build);
    }

    void Build()
    {
        if (Service.Find(GameSparksCompetition.Normal) is not { } info) return;
        bool over = SyncTimeControl.Instance.EpochSeconds >= info.end_date;
        Widgets.SetActive("wdg_info", true).SetActive("btn_reward", over)
            .SetText("txt_state", Localization.Get(over ? "competition.over" : "competition.running"));
        list.Show([.. info.members.OrderByDescending(member => member.score)
            .Select((member, place) => new RankedTown(member.id, member.name, place + 1, member.score))]);
    }

    public void OnReward() => Service.REWARD(GameSparksCompetition.Normal, Close);
}
