namespace LogEventSystem;

/// <summary>A named happening with values. The first value under a key wins.</summary>
public class LogItem(string eventName)
{
    public string eventName = eventName;
    public readonly Dictionary<string, object?> values = [];

    /// <summary>Nested maps, kept from one use of the item to the next.</summary>
    readonly List<Dictionary<object, object?>> containers = [];
    int containerIndex;

    public LogItem(string eventName, string id, object? value) : this(eventName) => Add(id, value);

    public object? this[string key]
    {
        get => key == "event_name" ? eventName : values.GetValueOrDefault(key);
        set => Add(key, value);
    }

    public T Get<T>(string key, T defaultValue) => this[key] is T value ? value : defaultValue;

    public LogItem Add(string id, object? value)
    {
        values.TryAdd(id, value);
        return this;
    }

    /// <summary>Adds to the nested map under the id; nothing, if something else stands there.</summary>
    public LogItem Add(string id, object paramID, object? value)
    {
        if (!values.ContainsKey(id)) values[id] = GetContainer();
        if (values[id] is Dictionary<object, object?> nested) nested.TryAdd(paramID, value);
        return this;
    }

    public LogItem Add<T>(
        string id, IEnumerable<T?>? collection, Func<T, object> getID, Func<T, object?> getValue,
        Func<T, bool>? getSkip = null)
    {
        var nested = GetContainer();
        foreach (var element in collection ?? [])
            if (element is not null && getSkip?.Invoke(element) != true)
                nested.TryAdd(getID(element), getValue(element));
        return Add(id, nested);
    }

    public LogItem AddID(object? value) => Add(LogEvent.IDs.id, value);
    public LogItem AddCount(int count) => Add(LogEvent.IDs.count, count);

    public LogItem AddCurrencyAndCost(KZMType type, int cost) => Add(LogEvent.IDs.currency, (int)type)
        .Add(LogEvent.IDs.cost, cost)
        .Add(LogEvent.IDs.total, AssetHelper.GetCount((int)type));

    public LogItem SetOrUpdate(string id, object? value)
    {
        values[id] = value;
        return this;
    }

    public LogItem SetEventName(string name)
    {
        eventName = name;
        return this;
    }

    public void Clear(string eventName)
    {
        this.eventName = eventName;
        containerIndex = 0;
        values.Clear();
    }

    public Dictionary<object, object?> GetContainer()
    {
        if (containerIndex == containers.Count) containers.Add([]);
        var container = containers[containerIndex++];
        container.Clear();
        return container;
    }

    public void Send() => LogEvent.Send(this);
}
