using System.Text.RegularExpressions;

namespace AzureClient;

/// <summary>Where the traffic of the client can be watched.</summary>
public static partial class AzureUtil
{
    /// <summary>Hears every request, reply and failed exchange, with the secrets in them blanked.</summary>
    public static Action<string>? LogMessageHandler { get; set; }

    public static void Write(string text) => LogMessageHandler?.Invoke("GSUtil: " + Secret().Replace(text, "$1\"***\""));

    public static void Log(string text) => Write("Log: " + text);
    public static void LogError(string text) => Write("Error: " + text);
    public static void LogException(Exception exception) => Write("Exception: " + exception);

    [GeneratedRegex("""("(?:\w*token|password|signature|(?:authorization)?code|PF|\w*deviceUniqueIdentifier|deviceId)"\s*:\s*)"(?:[^"\\]|\\.)*"?""",
        RegexOptions.IgnoreCase)]
    private static partial Regex Secret();
}
