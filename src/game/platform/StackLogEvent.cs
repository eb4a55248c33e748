using AzureClient;

namespace LogEventSystem;

public static class StackLogEvent
{
    /// <summary>Records of the game's log that wait for the next poll of the back end, oldest first.</summary>
    public static readonly Queue<AZData> stack = [];
}
