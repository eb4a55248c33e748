using Engine;

/// <summary>Where the back end is. The program fills in the address and the key of the one it starts; no key stands in the content.</summary>
public class AzureSettings : Asset
{
    static AzureSettings? _instance;

    public string? sdkVersion;
    /// <summary>Ends in a slash: the event key is appended.</summary>
    public string apiDomain = "", apiKey = "", apiDomainPreview = "", apiKeyPreview = "";
    public string? credential = "device";
    /// <summary>With a ":" in it, requests are sent scrambled. That protects nothing.</summary>
    public string apiSecret = "";
    public bool previewBuild = true, debugBuild, azureLocalConnection;

    /// <summary>Other games may use this back end, too: there a pass opens the island, and without one it stays on this machine.</summary>
    public static bool IsShared { get; set; }

    public static AzureSettings Instance => _instance ??= Resources.Load<AzureSettings>("system/AzureSettings") ?? new();

    public static void SetInstance(AzureSettings? settings) => _instance = settings;

    public static string? SdkVersion { get => Instance.sdkVersion; set => Instance.sdkVersion = value; }
    public static string ApiDomain { get => Instance.apiDomain; set => Instance.apiDomain = value; }
    public static string ApiKey { get => Instance.apiKey; set => Instance.apiKey = value; }
    public static string ApiDomainPreview { get => Instance.apiDomainPreview; set => Instance.apiDomainPreview = value; }
    public static string ApiKeyPreview { get => Instance.apiKeyPreview; set => Instance.apiKeyPreview = value; }
    public static string Credential { get => Instance.credential is { Length: > 0 } set ? set : "device"; set => Instance.credential = value; }
    public static string ApiSecret { get => Instance.apiSecret; set => Instance.apiSecret = value; }

    /// <summary>The whole address of a file that the back end has named by a part of its own ("files/...").</summary>
    public static string? AddressOf(string? file) =>
        string.IsNullOrEmpty(file) || file.Contains("://") ? file : $"{ApiDomain}{file}?code={ApiKey}";

    public static bool PreviewBuild { get => Instance.previewBuild; set => Instance.previewBuild = value; }
    public static bool DebugBuild { get => Instance.debugBuild; set => Instance.debugBuild = value; }
    public static bool AzureLocalConnection { get => Instance.azureLocalConnection; set => Instance.azureLocalConnection = value; }
}
