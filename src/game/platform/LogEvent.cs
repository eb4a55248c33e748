/// <summary>
/// The one front through which the game reports what players do. No analytics service listens: every report is accepted and
/// dropped.
/// </summary>
public static class LogEvent
{
    public static void Send(string eventName, params object?[] idsAndValues) { }
    public static void SendAction(string eventName, string? eventCode = null) { }
    public static GameLogItem GetGameLogItem() => new();

    /// <summary>A record of something gained or spent, filled in by chained calls.</summary>
    public class GameLogItem
    {
        public GameLogItem AddString(string key, string? value) => this;
        public GameLogItem AddNumber(string key, double value) => this;
        public GameLogItem AddID<T>(T id) => this;
        public GameLogItem AddClass(object reporter) => this;
        public GameLogItem AddTimeStamp() => this;
        public void Send(bool immediate) { }
    }
}
