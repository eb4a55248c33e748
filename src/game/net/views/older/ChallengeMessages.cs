namespace AzureClient;

// Views of the messages about a challenge between players. The back end holds no challenges yet.

public abstract class SpokenMessage<T>(AZData data) : AZMessage<T>(data) where T : SpokenMessage<T>
{
    public string? Message => response.GetString("message");
    public string? Who => response.GetString("who");
}

public abstract class ChallengeMessage<T>(AZData data) : SpokenMessage<T>(data) where T : ChallengeMessage<T>
{
    public _Challenge? Challenge => Record<_Challenge>("challenge");
}

public abstract class ScoredChallengeMessage<T>(AZData data) : ChallengeMessage<T>(data) where T : ScoredChallengeMessage<T>
{
    public _LeaderboardData? LeaderboardData => Record<_LeaderboardData>("leaderboardData");
}

public sealed class ChallengeAcceptedMessage(AZData data) : ChallengeMessage<ChallengeAcceptedMessage>(data);
public sealed class ChallengeChatMessage(AZData data) : ChallengeMessage<ChallengeChatMessage>(data);
public sealed class ChallengeDeclinedMessage(AZData data) : ChallengeMessage<ChallengeDeclinedMessage>(data);
public sealed class ChallengeExpiredMessage(AZData data) : ChallengeMessage<ChallengeExpiredMessage>(data);
public sealed class ChallengeIssuedMessage(AZData data) : ChallengeMessage<ChallengeIssuedMessage>(data);
public sealed class ChallengeJoinedMessage(AZData data) : ChallengeMessage<ChallengeJoinedMessage>(data);
public sealed class ChallengeLapsedMessage(AZData data) : ChallengeMessage<ChallengeLapsedMessage>(data);
public sealed class ChallengeStartedMessage(AZData data) : ChallengeMessage<ChallengeStartedMessage>(data);
public sealed class ChallengeTurnTakenMessage(AZData data) : ChallengeMessage<ChallengeTurnTakenMessage>(data);
public sealed class ChallengeWaitingMessage(AZData data) : ChallengeMessage<ChallengeWaitingMessage>(data);
public sealed class ChallengeWithdrawnMessage(AZData data) : ChallengeMessage<ChallengeWithdrawnMessage>(data);
public sealed class ChallengeChangedMessage(AZData data) : ScoredChallengeMessage<ChallengeChangedMessage>(data);
public sealed class ChallengeDrawnMessage(AZData data) : ScoredChallengeMessage<ChallengeDrawnMessage>(data);

public sealed class ChallengeLostMessage(AZData data) : ScoredChallengeMessage<ChallengeLostMessage>(data)
{
    public string? WinnerName => response.GetString("winnerName");
}

public sealed class ChallengeWonMessage(AZData data) : ScoredChallengeMessage<ChallengeWonMessage>(data)
{
    public string? WinnerName => response.GetString("winnerName");
    public AZData? CurrencyWinnings => response.GetObject("currencyWinnings");
    public long? Currency1Won => response.GetLong("currency1Won");
    public long? Currency2Won => response.GetLong("currency2Won");
    public long? Currency3Won => response.GetLong("currency3Won");
    public long? Currency4Won => response.GetLong("currency4Won");
    public long? Currency5Won => response.GetLong("currency5Won");
    public long? Currency6Won => response.GetLong("currency6Won");
}

public class _Challenge(AZData data) : AZTypedResponse(data)
{
    public string? ChallengeId => response.GetString("challengeId");
    public string? ChallengeName => response.GetString("challengeName");
    public string? ChallengeMessage => response.GetString("challengeMessage");
    public string? ShortCode => response.GetString("shortCode");
    public string? State => response.GetString("state");
    public _PlayerDetail? Challenger => Record<_PlayerDetail>("challenger");
    public AZEnumerable<_PlayerDetail> Challenged => Records<_PlayerDetail>("challenged");
    public AZEnumerable<_PlayerDetail> Accepted => Records<_PlayerDetail>("accepted");
    public AZEnumerable<_PlayerDetail> Declined => Records<_PlayerDetail>("declined");
    public DateTime? StartDate => response.GetDate("startDate");
    public DateTime? EndDate => response.GetDate("endDate");
    public DateTime? ExpiryDate => response.GetDate("expiryDate");
    public long? MaxTurns => response.GetLong("maxTurns");
    public string? NextPlayer => response.GetString("nextPlayer");
    public AZEnumerable<_PlayerTurnCount> TurnCount => Records<_PlayerTurnCount>("turnCount");
    public AZData? CurrencyWagers => response.GetObject("currencyWagers");
    public long? Currency1Wager => response.GetLong("currency1Wager");
    public long? Currency2Wager => response.GetLong("currency2Wager");
    public long? Currency3Wager => response.GetLong("currency3Wager");
    public long? Currency4Wager => response.GetLong("currency4Wager");
    public long? Currency5Wager => response.GetLong("currency5Wager");
    public long? Currency6Wager => response.GetLong("currency6Wager");
}

public class _PlayerDetail(AZData data) : AZTypedResponse(data)
{
    public string? Id => response.GetString("id");
    public string? Name => response.GetString("name");
    public AZData? ExternalIds => response.GetObject("externalIds");
}

public class _PlayerTurnCount(AZData data) : AZTypedResponse(data)
{
    public string? PlayerId => response.GetString("playerId");
    public string? Count => response.GetString("count");
}
