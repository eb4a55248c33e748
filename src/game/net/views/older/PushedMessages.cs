/*
 * Typed, read-only views over the data of pushed messages. Properties look up their value by key
 * when they are read and store nothing, so a key must be spelled just as it stands in the data.
 * Abstract bases hold the keys that related messages share and take the final class as their type
 * argument; the sealed classes add what is theirs alone. Nested objects and lists are wrapped
 * through Record and Records in view classes such as _LeaderboardData and _Participant. Single
 * values and objects are nullable, so callers must be ready for null.
 */
namespace AzureClient;

// Views of the messages about scores, matches, teams and the session. The back end sends all it has to say as script messages.

public abstract class RankChangedMessage<T>(AZData data) : AZMessage<T>(data) where T : RankChangedMessage<T>
{
    public long? GameId => response.GetLong("gameId");
    public string? LeaderboardName => response.GetString("leaderboardName");
    public string? LeaderboardShortCode => response.GetString("leaderboardShortCode");
    /// <summary>
    /// Them and You wrap two objects of the same shape, so only the key tells them apart.
    /// </summary>
    public _LeaderboardData? Them => Record<_LeaderboardData>("them");
    public _LeaderboardData? You => Record<_LeaderboardData>("you");
}

/// <summary>
/// The three rank messages differ only in their type argument. It gives each a closed base type of
/// its own, and static members of a generic base are held apart per closed type.
/// </summary>
public sealed class GlobalRankChangedMessage(AZData data) : RankChangedMessage<GlobalRankChangedMessage>(data);

public sealed class SocialRankChangedMessage(AZData data) : RankChangedMessage<SocialRankChangedMessage>(data);

public sealed class TeamRankChangedMessage(AZData data) : RankChangedMessage<TeamRankChangedMessage>(data);

/// <summary>
/// A new kind of score message should pass itself as T, as NewHighScoreMessage does; the constraint
/// only checks that T derives from this base.
/// </summary>
public abstract class NewScoreMessage<T>(AZData data) : AZMessage<T>(data) where T : NewScoreMessage<T>
{
    public _LeaderboardData? LeaderboardData => Record<_LeaderboardData>("leaderboardData");
    public string? LeaderboardName => response.GetString("leaderboardName");
    public string? LeaderboardShortCode => response.GetString("leaderboardShortCode");
    public _LeaderboardRankDetails? RankDetails => Record<_LeaderboardRankDetails>("rankDetails");
}

public sealed class NewHighScoreMessage(AZData data) : NewScoreMessage<NewHighScoreMessage>(data);

public sealed class NewTeamScoreMessage(AZData data) : NewScoreMessage<NewTeamScoreMessage>(data);

/// <summary>
/// Not a message itself: it is reached through NewScoreMessage.RankDetails.
/// </summary>
public class _LeaderboardRankDetails(AZData data) : AZTypedResponse(data)
{
    public AZEnumerable<_LeaderboardData> FriendsPassed => Records<_LeaderboardData>("friendsPassed");
    public AZEnumerable<_LeaderboardData> TopNPassed => Records<_LeaderboardData>("topNPassed");
    /// <summary>
    /// Arithmetic on these nullable numbers is lifted: GlobalFrom - GlobalTo is 5 for 12 and 7, but
    /// null as soon as one of them is null, and a &lt; or &gt; against null is false.
    /// </summary>
    public long? GlobalCount => response.GetLong("globalCount");
    public long? GlobalFrom => response.GetLong("globalFrom");
    public long? GlobalFromPercent => response.GetLong("globalFromPercent");
    public long? GlobalTo => response.GetLong("globalTo");
    public long? GlobalToPercent => response.GetLong("globalToPercent");
    public long? SocialCount => response.GetLong("socialCount");
    public long? SocialFrom => response.GetLong("socialFrom");
    public long? SocialFromPercent => response.GetLong("socialFromPercent");
    public long? SocialTo => response.GetLong("socialTo");
    public long? SocialToPercent => response.GetLong("socialToPercent");
}

public abstract class MatchMessage<T>(AZData data) : AZMessage<T>(data) where T : MatchMessage<T>
{
    public AZData? MatchData => response.GetObject("matchData");
    public string? MatchGroup => response.GetString("matchGroup");
    public string? MatchShortCode => response.GetString("matchShortCode");
    /// <summary>
    /// MatchData hands out a raw object, while the entries here are wrapped as _Participant, which
    /// adds its own keys to those of PlayerSummary.
    /// </summary>
    public AZEnumerable<_Participant> Participants => Records<_Participant>("participants");
}

public sealed class MatchFoundMessage(AZData data) : MatchMessage<MatchFoundMessage>(data)
{
    public string? MatchId => response.GetString("matchId");
    public string? AccessToken => response.GetString("accessToken");
    public string? Host => response.GetString("host");
    /// <summary>
    /// Host and Port are read separately, so either can be null alone; test both before connecting.
    /// </summary>
    public int? Port => response.GetInt("port");
    public AZData? PendingMatchData => response.GetObject("pendingMatchData");
}

public sealed class MatchNotFoundMessage(AZData data) : MatchMessage<MatchNotFoundMessage>(data)
{
    /// <summary>
    /// Read from the message itself, whereas _Participant.ParticipantData reads the same key inside
    /// one entry of Participants.
    /// </summary>
    public AZData? ParticipantData => response.GetObject("participantData");
}

public sealed class MatchUpdatedMessage(AZData data) : MatchMessage<MatchUpdatedMessage>(data)
{
    public string? MatchId => response.GetString("matchId");
    /// <summary>
    /// Null and an empty list differ here: a foreach over null throws, so test first.
    /// </summary>
    public List<string>? AddedPlayers => response.GetStringList("addedPlayers");
    public List<string>? RemovedPlayers => response.GetStringList("removedPlayers");
}

public class _Participant(AZData data) : PlayerSummary(data)
{
    public AZData? ParticipantData => response.GetObject("participantData");
    public int? PeerId => response.GetInt("peerId");
}

public sealed class AchievementEarnedMessage(AZData data) : AZMessage<AchievementEarnedMessage>(data)
{
    public string? AchievementName => response.GetString("achievementName");
    public string? AchievementShortCode => response.GetString("achievementShortCode");
    public string? VirtualGoodEarned => response.GetString("virtualGoodEarned");
    public AZData? CurrencyAwards => response.GetObject("currencyAwards");
    /// <summary>
    /// The amounts are strings, so parse before adding: "3" + "4" gives "34", not 7.
    /// </summary>
    public string? Currency1Earned => response.GetString("currency1Earned");
    public string? Currency2Earned => response.GetString("currency2Earned");
    public string? Currency3Earned => response.GetString("currency3Earned");
    public string? Currency4Earned => response.GetString("currency4Earned");
    public string? Currency5Earned => response.GetString("currency5Earned");
    public string? Currency6Earned => response.GetString("currency6Earned");
}

public sealed class FriendMessage(AZData data) : SpokenMessage<FriendMessage>(data)
{
    public string? FromId => response.GetString("fromId");
}

public sealed class TeamChatMessage(AZData data) : SpokenMessage<TeamChatMessage>(data)
{
    public string? ChatMessageId => response.GetString("chatMessageId");
    public string? FromId => response.GetString("fromId");
    public string? OwnerId => response.GetString("ownerId");
    public string? TeamId => response.GetString("teamId");
    public string? TeamType => response.GetString("teamType");
}

public sealed class SessionTerminatedMessage(AZData data) : AZMessage<SessionTerminatedMessage>(data)
{
    public string? AuthToken => response.GetString("authToken");
}
