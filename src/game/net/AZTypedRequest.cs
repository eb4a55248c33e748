using System.Collections;

namespace AzureClient;

/// <summary>A request whose setters chain and whose callbacks get the reply as its own response class, on the game's thread.</summary>
public abstract class AZTypedRequest<IN, OUT> where IN : AZTypedRequest<IN, OUT> where OUT : AZTypedResponse
{
    protected readonly AZRequest request;

    protected AZTypedRequest(string type) => request = new(type);
    protected AZTypedRequest(AZInstance? instance, string type) => request = new(instance, type);
    protected AZTypedRequest(IDictionary<string, object?> data) => request = new(data);

    /// <summary>A request whose kind is the name of its class.</summary>
    protected AZTypedRequest(AZInstance? instance) : this(instance, typeof(IN).Name) { }

    public string JSONString => request.JSON;
    public IDictionary<string, object?> JSONData => request.BaseData;

    public IN SetMaxResponseTimeInMillis(int maxResponseTime)
    {
        request.MaxResponseTimeInMillis = maxResponseTime;
        return (IN)this;
    }

    public IN SetDurable(bool durable)
    {
        request.Durable = durable;
        return (IN)this;
    }

    public IN SetScriptData(AZRequestData data) => Set("scriptData", data);

    /// <summary>
    /// For a request that costs something, which its callback takes off. However the reply or the game ends, it is paid once if the
    /// back end has agreed, and else not. A price that the back end knows need not be named.
    /// </summary>
    public IN Pays(params IEnumerable<Item> prices)
    {
        request.IsPayment = true;
        return Books(prices.Select(price => new Item(price.id, -price.count)));
    }

    public IN Pays(KZMType currency, int count) => Pays(new Item((int)currency, count));

    /// <summary>
    /// Names what the callback gives the player, if the back end does not know it. What a lost reply or game kept from being booked
    /// comes by mail.
    /// </summary>
    public IN Gets(params IEnumerable<Item> rewards) => Books(rewards);

    IN Books(IEnumerable<Item> items)
    {
        request.Books.AddRange(items.Where(item => item.count != 0));
        return Set("__books", request.Books.ConvertAll<AZData>(item => new AZRequestData().AddNumber("id", item.id).AddNumber("count", item.count)));
    }

    /// <summary>Sees the raw reply before any callback does.</summary>
    public void AddCompleter(Action<AZObject> completer) => request._completer = completer;

    /// <summary>The one callback hears errors and time-outs too. A limit that was set before wins over the one given here.</summary>
    public void Send(Action<OUT>? callback, int timeoutMillis = 0) => Send(callback, callback, timeoutMillis);

    public void Send(Action<OUT>? successCallback, Action<OUT>? errorCallback, int timeoutMillis = 0)
    {
        if (request.MaxResponseTimeInMillis == 0) request.MaxResponseTimeInMillis = timeoutMillis;
        Action<AZObject> granted = reply => successCallback?.Invoke((OUT)BuildResponse(reply)),
            failed = reply => errorCallback?.Invoke((OUT)BuildResponse(reply));
        if (request.IsPayment) ServerPayment.Send(request, granted, failed);
        else request.Send(granted, failed);
    }

    protected virtual AZTypedResponse BuildResponse(AZObject response) => AZTypedResponse.Wrap<OUT>(response);

    protected IN Set(string key, object? value)
    {
        request.Add(key, value is AZData data ? data.BaseData : value);
        return (IN)this;
    }
}

/// <summary>A typed view of a reply, a message or a record inside one.</summary>
public abstract class AZTypedResponse(AZData data)
{
    protected readonly AZData response = data;

    public AZData? ScriptData => response.GetObject("scriptData");
    public bool HasErrors => response.ContainsKey("error");
    public AZData? Errors => response.GetObject("error");
    public string? RequestId => response.GetString("requestId");
    public string JSONString => response.JSON;
    public IDictionary<string, object?> JSONData => response.BaseData;
    public AZData BaseData => response;

    internal static T Wrap<T>(AZData data) where T : AZTypedResponse => (T)Activator.CreateInstance(typeof(T), data)!;

    protected T? Record<T>(string key) where T : AZTypedResponse => response.GetObject(key) is { } record ? Wrap<T>(record) : null;
    protected AZEnumerable<T> Records<T>(string key) where T : AZTypedResponse => new(response.GetObjectList(key), Wrap<T>);
}

/// <summary>The records of a list in a reply, as typed views made anew at each walk.</summary>
public sealed class AZEnumerable<T>(List<object?>? m_list, Func<AZData, T> creator) : IEnumerable<T>
{
    public IEnumerator<T> GetEnumerator() =>
        (m_list ?? []).OfType<IDictionary<string, object?>>().Select(map => creator(new AZData(map))).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
