using AzureClient;

/// <summary>The reply to a request of the challenge family.</summary>
public class LogChallengeEventResponse(AZData data) : AZTypedResponse(data);
