namespace AzureClient;

// Requests for the rows of a leaderboard. The back end keeps no such boards and refuses them.

/// <summary>A request's class is named after its kind and its board: LeaderboardDataRequest_TownExp.</summary>
public abstract class LeaderboardRequest<IN, OUT> : AZTypedRequest<IN, OUT> where IN : LeaderboardRequest<IN, OUT> where OUT : AZTypedResponse
{
    static readonly string[] KindAndBoard = typeof(IN).Name.Split('_', 2);

    protected LeaderboardRequest() : base(KindAndBoard[0]) => Set("leaderboardShortCode", KindAndBoard[1]);

    public IN SetEntryCount(long entryCount) => Set("entryCount", entryCount);
    public IN SetIncludeFirst(long includeFirst) => Set("includeFirst", includeFirst);
    public IN SetIncludeLast(long includeLast) => Set("includeLast", includeLast);
    public IN SetSocial(bool social) => Set("social", social);
    public IN SetFriendIds(List<string> friendIds) => Set("friendIds", friendIds);
    public IN SetTeamIds(List<string> teamIds) => Set("teamIds", teamIds);
    public IN SetTeamTypes(List<string> teamTypes) => Set("teamTypes", teamTypes);
}

public abstract class LeaderboardPageRequest<IN, OUT> : LeaderboardRequest<IN, OUT>
    where IN : LeaderboardPageRequest<IN, OUT> where OUT : AZTypedResponse
{
    public IN SetChallengeInstanceId(string challengeInstanceId) => Set("challengeInstanceId", challengeInstanceId);
    public IN SetOffset(long offset) => Set("offset", offset);
}

public class _LeaderboardData(AZData data) : AZTypedResponse(data)
{
    public string? UserId => response.GetString("userId");
    public string? UserName => response.GetString("userName");
    public long? Rank => response.GetLong("rank");
    public string? When => response.GetString("when");
    public string? City => response.GetString("city");
    public string? Country => response.GetString("country");
    public AZData? ExternalIds => response.GetObject("externalIds");

    public long? GetNumberValue(string key) => response.GetNumber(key);
    public string? GetStringValue(string key) => response.GetString(key);
}

public class LeaderboardDataResponse(AZData data) : AZTypedResponse(data)
{
    public string? LeaderboardShortCode => response.GetString("leaderboardShortCode");
    public string? ChallengeInstanceId => response.GetString("challengeInstanceId");
    public AZEnumerable<_LeaderboardData> Data => Records<_LeaderboardData>("data");
    public AZEnumerable<_LeaderboardData> First => Records<_LeaderboardData>("first");
    public AZEnumerable<_LeaderboardData> Last => Records<_LeaderboardData>("last");
}

public class AroundMeLeaderboardResponse(AZData data) : LeaderboardDataResponse(data)
{
    public bool? Social => response.GetBoolean("social");
}

public sealed class LeaderboardDataRequest_CHEATING_USER
    : LeaderboardPageRequest<LeaderboardDataRequest_CHEATING_USER, LeaderboardDataResponse_CHEATING_USER>;
public sealed class AroundMeLeaderboardRequest_CHEATING_USER
    : LeaderboardRequest<AroundMeLeaderboardRequest_CHEATING_USER, AroundMeLeaderboardResponse_CHEATING_USER>;
public sealed class AroundMeLeaderboardResponse_CHEATING_USER(AZData data) : LeaderboardDataResponse_CHEATING_USER(data);

public class LeaderboardDataResponse_CHEATING_USER(AZData data) : AroundMeLeaderboardResponse(data)
{
    public AZEnumerable<_LeaderboardEntry_CHEATING_USER> Data_CHEATING_USER => Records<_LeaderboardEntry_CHEATING_USER>("data");
    public AZEnumerable<_LeaderboardEntry_CHEATING_USER> First_CHEATING_USER => Records<_LeaderboardEntry_CHEATING_USER>("first");
    public AZEnumerable<_LeaderboardEntry_CHEATING_USER> Last_CHEATING_USER => Records<_LeaderboardEntry_CHEATING_USER>("last");
}

public sealed class _LeaderboardEntry_CHEATING_USER(AZData data) : _LeaderboardData(data)
{
    public long? LAST_score => GetNumberValue("LAST-score");
}

public sealed class LeaderboardDataRequest_FOLLOWER_COUNT_RANKING
    : LeaderboardPageRequest<LeaderboardDataRequest_FOLLOWER_COUNT_RANKING, LeaderboardDataResponse_FOLLOWER_COUNT_RANKING>;
public sealed class AroundMeLeaderboardRequest_FOLLOWER_COUNT_RANKING
    : LeaderboardRequest<AroundMeLeaderboardRequest_FOLLOWER_COUNT_RANKING, AroundMeLeaderboardResponse_FOLLOWER_COUNT_RANKING>;
public sealed class AroundMeLeaderboardResponse_FOLLOWER_COUNT_RANKING(AZData data) : LeaderboardDataResponse_FOLLOWER_COUNT_RANKING(data);

public class LeaderboardDataResponse_FOLLOWER_COUNT_RANKING(AZData data) : AroundMeLeaderboardResponse(data)
{
    public AZEnumerable<_LeaderboardEntry_FOLLOWER_COUNT_RANKING> Data_FOLLOWER_COUNT_RANKING =>
        Records<_LeaderboardEntry_FOLLOWER_COUNT_RANKING>("data");
    public AZEnumerable<_LeaderboardEntry_FOLLOWER_COUNT_RANKING> First_FOLLOWER_COUNT_RANKING =>
        Records<_LeaderboardEntry_FOLLOWER_COUNT_RANKING>("first");
    public AZEnumerable<_LeaderboardEntry_FOLLOWER_COUNT_RANKING> Last_FOLLOWER_COUNT_RANKING =>
        Records<_LeaderboardEntry_FOLLOWER_COUNT_RANKING>("last");
}

public sealed class _LeaderboardEntry_FOLLOWER_COUNT_RANKING(AZData data) : _LeaderboardData(data)
{
    public long? LAST_count => GetNumberValue("LAST-count");
}

public sealed class LeaderboardDataRequest_MINIGAME_SLOT
    : LeaderboardPageRequest<LeaderboardDataRequest_MINIGAME_SLOT, LeaderboardDataResponse_MINIGAME_SLOT>;
public sealed class AroundMeLeaderboardRequest_MINIGAME_SLOT
    : LeaderboardRequest<AroundMeLeaderboardRequest_MINIGAME_SLOT, AroundMeLeaderboardResponse_MINIGAME_SLOT>;
public sealed class AroundMeLeaderboardResponse_MINIGAME_SLOT(AZData data) : LeaderboardDataResponse_MINIGAME_SLOT(data);

public class LeaderboardDataResponse_MINIGAME_SLOT(AZData data) : AroundMeLeaderboardResponse(data)
{
    public AZEnumerable<_LeaderboardEntry_MINIGAME_SLOT> Data_MINIGAME_SLOT => Records<_LeaderboardEntry_MINIGAME_SLOT>("data");
    public AZEnumerable<_LeaderboardEntry_MINIGAME_SLOT> First_MINIGAME_SLOT => Records<_LeaderboardEntry_MINIGAME_SLOT>("first");
    public AZEnumerable<_LeaderboardEntry_MINIGAME_SLOT> Last_MINIGAME_SLOT => Records<_LeaderboardEntry_MINIGAME_SLOT>("last");
}

public sealed class _LeaderboardEntry_MINIGAME_SLOT(AZData data) : _LeaderboardData(data)
{
    public long? SCORE => GetNumberValue("SCORE");
}

public sealed class LeaderboardDataRequest_TEST_LB : LeaderboardPageRequest<LeaderboardDataRequest_TEST_LB, LeaderboardDataResponse_TEST_LB>;
public sealed class AroundMeLeaderboardRequest_TEST_LB
    : LeaderboardRequest<AroundMeLeaderboardRequest_TEST_LB, AroundMeLeaderboardResponse_TEST_LB>;
public sealed class AroundMeLeaderboardResponse_TEST_LB(AZData data) : LeaderboardDataResponse_TEST_LB(data);

public class LeaderboardDataResponse_TEST_LB(AZData data) : AroundMeLeaderboardResponse(data)
{
    public AZEnumerable<_LeaderboardEntry_TEST_LB> Data_TEST_LB => Records<_LeaderboardEntry_TEST_LB>("data");
    public AZEnumerable<_LeaderboardEntry_TEST_LB> First_TEST_LB => Records<_LeaderboardEntry_TEST_LB>("first");
    public AZEnumerable<_LeaderboardEntry_TEST_LB> Last_TEST_LB => Records<_LeaderboardEntry_TEST_LB>("last");
}

public sealed class _LeaderboardEntry_TEST_LB(AZData data) : _LeaderboardData(data)
{
    public long? MAX_current => GetNumberValue("MAX-current");
}

public sealed class LeaderboardDataRequest_TownExp : LeaderboardPageRequest<LeaderboardDataRequest_TownExp, LeaderboardDataResponse_TownExp>;
public sealed class AroundMeLeaderboardRequest_TownExp
    : LeaderboardRequest<AroundMeLeaderboardRequest_TownExp, AroundMeLeaderboardResponse_TownExp>;
public sealed class AroundMeLeaderboardResponse_TownExp(AZData data) : LeaderboardDataResponse_TownExp(data);

public class LeaderboardDataResponse_TownExp(AZData data) : AroundMeLeaderboardResponse(data)
{
    public AZEnumerable<_LeaderboardEntry_TownExp> Data_TownExp => Records<_LeaderboardEntry_TownExp>("data");
    public AZEnumerable<_LeaderboardEntry_TownExp> First_TownExp => Records<_LeaderboardEntry_TownExp>("first");
    public AZEnumerable<_LeaderboardEntry_TownExp> Last_TownExp => Records<_LeaderboardEntry_TownExp>("last");
}

public sealed class _LeaderboardEntry_TownExp(AZData data) : _LeaderboardData(data)
{
    public long? LAST_current => GetNumberValue("LAST-current");
}

public sealed class LeaderboardDataRequest_TrendingUp
    : LeaderboardPageRequest<LeaderboardDataRequest_TrendingUp, LeaderboardDataResponse_TrendingUp>;
public sealed class AroundMeLeaderboardRequest_TrendingUp
    : LeaderboardRequest<AroundMeLeaderboardRequest_TrendingUp, AroundMeLeaderboardResponse_TrendingUp>;
public sealed class AroundMeLeaderboardResponse_TrendingUp(AZData data) : LeaderboardDataResponse_TrendingUp(data);

public class LeaderboardDataResponse_TrendingUp(AZData data) : AroundMeLeaderboardResponse(data)
{
    public AZEnumerable<_LeaderboardEntry_TrendingUp> Data_TrendingUp => Records<_LeaderboardEntry_TrendingUp>("data");
    public AZEnumerable<_LeaderboardEntry_TrendingUp> First_TrendingUp => Records<_LeaderboardEntry_TrendingUp>("first");
    public AZEnumerable<_LeaderboardEntry_TrendingUp> Last_TrendingUp => Records<_LeaderboardEntry_TrendingUp>("last");
}

public sealed class _LeaderboardEntry_TrendingUp(AZData data) : _LeaderboardData(data)
{
    public long? LAST_change => GetNumberValue("LAST-change");
}
