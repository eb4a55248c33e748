using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using Engine;

namespace AzureClient;

/// <summary>Drives the client once a frame, runs its callbacks, and keeps the login among the <see cref="Secrets"/>.</summary>
public abstract class PlatformBase : Component, IAZPlatform
{
    public const string PLAYER_PREF_AUTHTOKEN_KEY = "azure.authtoken", PLAYER_PREF_USERID_KEY = "azure.userid",
        PLAYER_PREF_DEVICEID_KEY = "azure.deviceid";

    static readonly string[] Login = [PLAYER_PREF_AUTHTOKEN_KEY, PLAYER_PREF_USERID_KEY];

    readonly ConcurrentQueue<Action> _actions = new();

    /// <summary>
    /// A random secret of this installation. The back end knows a player by it, so it must not be anything that another program could work out.
    /// It has an owner-only file of its own, not bound to this machine: whoever moves the game's folder keeps his town.
    /// </summary>
    public static string InstallationId
    {
        get
        {
            // An editor may have added a line's end; what is no secret at all is replaced.
            string kept = Encoding.UTF8.GetString(Storage.Load(PLAYER_PREF_DEVICEID_KEY) ?? []).Trim();
            if (Guid.TryParse(kept, out _)) return kept;
            var made = Dice.Secret();
            Storage.Save(PLAYER_PREF_DEVICEID_KEY, Encoding.UTF8.GetBytes(made));
            return made;
        }
    }

    /// <summary>Hears what a callback throws, instead of the log.</summary>
    public Action<Exception>? ExceptionReporter { get; set; }

    public string DeviceId => InstallationId;
    public string DeviceName => Device.Name;
    public string DeviceType => Device.Type;
    public string DeviceOS => Platform.ToUpperInvariant();
    public string Platform => OperatingSystem.IsLinux() ? "Linux" : OperatingSystem.IsMacOS() ? "macOS" : "Windows";
    public string SDK => "Vexa";
    public string PersistentDataPath => Storage.Root;

    public AZData DeviceStats => new AZRequestData()
        .AddString("manufacturer", "Unknown").AddString("model", "Unknown").AddString("memory", $"{Device.Memory} MB")
        .AddString("os.name", Platform).AddString("os.version", Device.SystemName)
        .AddString("cpu.cores", $"{Device.Cores}").AddString("cpu.vendor", "Unknown").AddString("resolution", $"{Screen.Width}x{Screen.Height}")
        .AddString("gssdk", AZ.Version).AddString("engine", SDK).AddString("engine.version", Device.Version);

    public bool ExtraDebug => AzureSettings.DebugBuild;
    public bool AzureLocalConnection => AzureSettings.AzureLocalConnection;
    public string ApiPreviewKey => AzureSettings.ApiKeyPreview;
    public string ApiPreviewDomain => AzureSettings.ApiDomainPreview;
    public string ApiKey => AzureSettings.ApiKey;
    public string ApiSecret => AzureSettings.ApiSecret;
    public string ApiCredential => AzureSettings.Credential;
    public string ApiDomain => AzureSettings.ApiDomain;
    public string ApiStage => AzureSettings.PreviewBuild ? "preview" : "live";

    public string AuthToken { get => Secrets.Get(PLAYER_PREF_AUTHTOKEN_KEY); set => Secrets.Set(PLAYER_PREF_AUTHTOKEN_KEY, value); }
    public string UserId { get => Secrets.Get(PLAYER_PREF_USERID_KEY); set => Secrets.Set(PLAYER_PREF_USERID_KEY, value); }
    public string AccessToken { get; set; } = "";

    /// <summary>Keeps a copy of the present login, for <see cref="RestoreLogin"/>.</summary>
    public static void BackUpLogin()
    {
        foreach (var key in Login) Secrets.Set(key + ".backup", Secrets.Get(key));
    }

    public static void RestoreLogin()
    {
        foreach (var key in Login) if (Secrets.Get(key + ".backup") is { Length: > 0 } kept) Secrets.Set(key, kept);
    }

    public void DebugMsg(string message) => AzureUtil.Write(message);
    public void ExecuteOnMainThread(Action action) => _actions.Enqueue(action);
    public abstract AzureTimer GetTimer();
    public abstract string MakeHmac(string stringToHmac, string secret);

    protected override void Start()
    {
        if (Get<AzureVexa>()?.settings is { } settings) AzureSettings.SetInstance(settings);
        AzureSettings.DebugBuild = true;
        AZ.Initialise(this);
        CommonUtility.DontDestroyOnLoad(Object);
    }

    protected override void Update()
    {
        AZ.Instance.ProcessQueues();
        // What a callback posts waits for the next frame.
        for (int n = _actions.Count; n > 0 && _actions.TryDequeue(out var action); n--)
        {
            try { action(); }
            catch (Exception e) when (ExceptionReporter != null) { ExceptionReporter(e); }
            catch (Exception e) { Log.Error(e, "A reply of the back end"); }
        }
    }

    protected override void OnPause(bool paused)
    {
        if (!paused) AZ.Reconnect();
    }

    protected override void OnQuit() => AZ.ShutDown();
}

public sealed class DefaultPlatform : PlatformBase
{
    public override AzureTimer GetTimer() => new();

    public override string MakeHmac(string stringToHmac, string secret) =>
        Convert.ToBase64String(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(stringToHmac)));
}
