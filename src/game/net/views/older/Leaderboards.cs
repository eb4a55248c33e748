namespace AzureClient;

// Requests for the rows of a leaderboard. The back end keeps no such boards and refuses them. The classes of each board are made from its
// line at the end of requests.tsv.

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
