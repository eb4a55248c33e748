namespace AzureClient;

/// <summary>What the client needs of the machine, the settings and the game's thread.</summary>
public interface IAZPlatform
{
    string DeviceId { get; }
    string DeviceOS { get; }
    string Platform { get; }
    string SDK { get; }
    string DeviceType { get; }
    AZData DeviceStats { get; }
    bool ExtraDebug { get; }
    bool AzureLocalConnection { get; }
    string ApiPreviewKey { get; }
    string ApiPreviewDomain { get; }
    string ApiKey { get; }
    string ApiSecret { get; }
    string ApiCredential { get; }
    string ApiStage { get; }
    string ApiDomain { get; }
    string AuthToken { get; set; }
    string UserId { get; set; }
    /// <summary>Goes with every request, and does not outlive the run.</summary>
    string AccessToken { get; set; }
    string PersistentDataPath { get; }

    void DebugMsg(string message);
    /// <summary>Callable from any thread.</summary>
    void ExecuteOnMainThread(Action action);
    AzureTimer GetTimer();
    string MakeHmac(string stringToHmac, string secret);
}
