using AzureClient;
using Engine;
using R3;
using TOWN;
using USER;

/// <summary>The rankings of towns. It reports the style of both maps once an hour.</summary>
public partial class GameSparksRanking : ScoreService
{
    const int SecondsBetweenReports = 3600, FirstLikeGroup = 2;

    long town_rank_update_time;

    /// <summary>Any group tells the player's own place, by which his page chooses the group to open on.</summary>
    protected override void Start()
    {
        base.Start();
        GameEvent.onLoadComplete.Take(1).Subscribe(_ => LoadLikesUnnoticed(FirstLikeGroup)).AddTo(this);
    }

    /// <summary>The player may ask for a ranking meanwhile. The callback runs also when the back end has refused it.</summary>
    public virtual void SET_TOWNRANK2(int map_id, Action? callback = null)
    {
        var request = new LogEventRequest().SetEventKey("TOWN_RANKING_UPDATE")
            .SetEventAttribute("player_id", GameSparksHelpers.GetPlayerID()).SetEventAttribute("map_id", map_id)
            .SetEventAttribute("score", map_id == 1 ? User.me.info.TownExp2 : User.me.info.TownExp);
        town_rank_update_time = Now;
        request.Send(_ => callback?.Invoke(), NetworkHelper.Patience);
    }

    /// <summary>The older report, of the main map alone.</summary>
    public void SET_TOWNRANK() => SendInTurn(GameSparksHelpers.Request("RANKING_UPDATE_DATA")
        .SetEventAttribute("ranking", "TOWN_RANKING").SetEventAttribute("score", User.me.info.TownExp), _ => { });

    public void UpdateTownRanking() => SET_TOWNRANK2(0, () => SET_TOWNRANK2(1));

    protected override void Update()
    {
        if (!SceneTown.owner || !SceneTown.done) return;
        if (Now > town_rank_update_time + SecondsBetweenReports) UpdateTownRanking();
    }
}
