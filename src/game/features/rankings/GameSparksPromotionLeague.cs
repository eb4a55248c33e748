using AzureClient;
using Engine;

/// <summary>The player's group in the weekly league. It loads the next week by itself.</summary>
public class GameSparksPromotionLeague : PeriodService
{
    public enum LEAGUE_STATE { NONE, PROCEEDING, WAIT_START, WAIT_EXIT }
    public enum RANK_CHANGE_STATE { EQUAL, UP, DOWN }

    public sealed record RANK_CHANGE(int from, int tier) : TierChange(from, tier)
    {
        public RANK_CHANGE_STATE state => Direction switch
        {
            0 => RANK_CHANGE_STATE.EQUAL,
            > 0 => RANK_CHANGE_STATE.UP,
            _ => RANK_CHANGE_STATE.DOWN,
        };
    }

    [Runtime] public LEAGUE_STATE league_state;
    [Runtime] public List<RankedTown> members = [];
    /// <summary>The week whose reward has not been taken, and the last that the player took part in.</summary>
    [Runtime] public PeriodResult? reward, last_league;
    [Runtime] public RANK_CHANGE? rank_change;

    int temp_tier = Leagues.LowestTier;

    public int GetTier() => temp_tier;

    public override void Load() => RefreshReset();

    /// <summary>A running week is not asked for again within a minute.</summary>
    public void LOAD_PROMOTION_LEAGUE(Action? callback = null, Action? failed = null)
    {
        if (league_state == LEAGUE_STATE.PROCEEDING && Now < wait_time)
        {
            callback?.Invoke();
            return;
        }
        Load(GameSparksHelpers.Request("LOAD_LIKE_RANKING3").SetEventAttribute("loadTable", IsLoadComplete ? 0 : 1)
            .SetEventAttribute("expectedCount", members.Count), callback, Read, failed);
    }

    void Read(AZData reply)
    {
        wait_time = Now + RetryAfter;
        temp_tier = reply.GetIntOrDefault("tier", Leagues.LowestTier);
        league_state = reply.GetInt("result") switch
        {
            0 => LEAGUE_STATE.PROCEEDING,
            1 => LEAGUE_STATE.WAIT_START,
            2 => LEAGUE_STATE.WAIT_EXIT,
            _ => league_state,
        };
        var listed = RankedTown.ReadAll(reply, "list");
        members = reply.GetBooleanOrDefault("isDeep")
            ? listed
            : [.. members.Select(Updated).OrderBy(town => town.rank)];
        reward = PeriodResult.Read(reply.GetGSData("reward"));
        last_league = PeriodResult.Read(reply.GetGSData("prevGroup"));
        rank_change = reply.GetGSData("tierChange") is { } change
            ? new(change.GetIntOrDefault("from"), change.GetIntOrDefault("to"))
            : null;
        finishTime = Seconds(reply, "finishTime") is > 0 and var end ? end : long.MaxValue;
        GameEvent.Publish(GameEvent.BEHAVIOUR.REFRESH_PROMOTION_LEAGUE);

        RankedTown Updated(RankedTown held) => listed.Find(town => town.id == held.id) is { } news
            ? held with { rank = news.rank, score = news.score }
            : held;
    }

    public void REMOVE_REWARD(Action grant) => Claim("league", reward!, grant);

    public void RefreshReset()
    {
        members = [];
        reward = null;
        rank_change = null;
        Expire();
        LOAD_PROMOTION_LEAGUE();
    }
}

/// <summary>The best of last week, of all tiers.</summary>
public class GameSparksPromotionLeagueResult : ScoreService
{
    const int Listed = 20;

    [Runtime] public List<RankedTown> ranker = [];

    public void LOAD_LEAGUE_RESULT(Action callback, Action failed) => Load(
        GameSparksHelpers.Request("LOAD_HALL_OF_FAME").SetEventAttribute("id", "").SetEventAttribute("length", Listed),
        callback, reply => ranker = RankedTown.ReadAll(reply.GetGSData("ranking"), "detail"), failed);
}
