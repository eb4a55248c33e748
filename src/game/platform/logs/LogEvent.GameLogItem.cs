using AzureClient;

public static partial class LogEvent
{
    /// <summary>A record of something gained or spent, for the back end. The last value under a key wins.</summary>
    public class GameLogItem : AZRequestData
    {
        public new GameLogItem Add(string key, object? value) => (GameLogItem)base.Add(key, value);
        public new GameLogItem AddString(string key, string? value) => Add(key, value);
        public new GameLogItem AddBoolean(string key, bool value) => Add(key, value);
        public new GameLogItem AddDate(string key, DateTime value) => (GameLogItem)base.AddDate(key, value);
        public new GameLogItem AddJSONStringAsObject(string key, string? value) =>
            (GameLogItem)base.AddJSONStringAsObject(key, value);
        public new GameLogItem AddNumber(string key, int value) => Add(key, value);
        public new GameLogItem AddNumber(string key, long value) => Add(key, value);
        public new GameLogItem AddNumber(string key, float value) => Add(key, value);
        public new GameLogItem AddNumber(string key, double value) => Add(key, value);
        public new GameLogItem AddNumberList(string key, List<int> value) => Add(key, value);
        public new GameLogItem AddNumberList(string key, List<long> value) => Add(key, value);
        public new GameLogItem AddNumberList(string key, List<float> value) => Add(key, value);
        public new GameLogItem AddNumberList(string key, List<double> value) => Add(key, value);
        public new GameLogItem AddObject(string key, AZData value) => (GameLogItem)base.AddObject(key, value);
        public new GameLogItem AddObjectList(string key, List<AZData> value) => Add(key, value);
        public new GameLogItem AddStringList(string key, List<string> value) => Add(key, value);

        public GameLogItem AddID<T>(T id) => Add("id", $"{id}");
        public GameLogItem AddClass(object reporter) => Add("class", reporter.GetType().FullName);
        public GameLogItem AddTimeStamp() => Add("ts", SyncTimeControl.Instance.epoch_now);

        /// <param name="immediate">In the next batch; otherwise with the next poll for messages.</param>
        public void Send(bool immediate)
        {
            if (!ContainsKey("id")) AddID("");
            if (!ContainsKey("ts")) AddTimeStamp();
            if (immediate) SendGameLog(this);
            else StackLog(this);
        }

        public void SendIf(Func<bool>? predicate)
        {
            if (predicate?.Invoke() == true) Send(immediate: true);
        }

        public void SendIf<T>(T current, T expected) where T : IComparable =>
            SendIf(() => current.CompareTo(expected) == 0);
    }
}
