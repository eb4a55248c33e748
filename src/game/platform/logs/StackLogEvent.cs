using AzureClient;
using Engine;

namespace LogEventSystem;

/// <summary>Keeps the game logs that are in no hurry.</summary>
public class StackLogEvent : LogEventBase
{
    /// <summary>Records of the game's log that wait for the next poll of the back end, oldest first.</summary>
    public static readonly Queue<AZData> stack = [];

    static StackLogEvent() => World.Emptied += stack.Clear;

    public override void AddLogListener() => LogEvent.SubscribeStackLog(OnRecivedGameLog, Object);
    public void OnRecivedGameLog(AZData data) => stack.Enqueue(data);
}
