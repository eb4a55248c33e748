using Engine;

namespace AzureClient;

/// <summary>The game's one client of the back end.</summary>
public static class AZ
{
    public const int RetryBase = 2000, RetryMax = 60000, HandshakeOffset = 2000, DurableConcurrentRequests = 1, DurableDrainInterval = 100;

    static AZInstance? _instance;

    static AZ() => World.Emptied += ShutDown;

    public static AZInstance Instance => _instance ??= AZInstance.GetInstance("default");

    /// <summary>Null until the platform component has started.</summary>
    public static IAZPlatform? Platform { get => Instance.AZPlatform; set => Instance.AZPlatform = value; }

    /// <summary>Requests are always taken: that the back end is away shows in their time-outs.</summary>
    public static bool Available => true;
    public static bool Authenticated => true;

    public static string Version => AzureClient.Version.VersionString;
    /// <summary>In milliseconds; long enough for a break point in a back end on the developer's own network.</summary>
    public static int RequestTimeout => Platform is { AzureLocalConnection: true } ? 180_000 : 30_000;
    public static int DurableQueueCount => _instance?.DurableQueueEntries.Count ?? 0;
    public static int RequestQueueCount => _instance?.RequestQueueCount ?? 0;

    public static Action<bool>? GameSparksAvailable { get => Instance.GameSparksAvailable; set => Instance.GameSparksAvailable = value; }
    public static Func<string, string>? OnGameSparksNonce { get => Instance.OnGameSparksNonce; set => Instance.OnGameSparksNonce = value; }
    public static bool TraceMessages { get => Instance.TraceMessages; set => Instance.TraceMessages = value; }

    public static Action<string>? GameSparksAuthenticated
    {
        get => Instance.GameSparksAuthenticated;
        set => Instance.GameSparksAuthenticated = value;
    }

    public static void Initialise(IAZPlatform platform) => Instance.Initialise(platform);
    public static void Disconnect() => Instance.Disconnect();
    public static void Reconnect() => Instance.Reconnect();
    public static void Reset() => Instance.Reset();
    public static void Send(AZRequest request) => Instance.Send(request);

    public static void SendDurable(AZRequest request)
    {
        request.Durable = true;
        Send(request);
    }

    public static void ShutDown()
    {
        _instance?.ShutDown(null);
        _instance = null;
    }
}

static class Version
{
    const string buildType = "b", buildId = "1234567";
    static readonly System.Version currentVersion = new(5, 0, 1);

    public static string VersionString => currentVersion + buildType + buildId;
}
