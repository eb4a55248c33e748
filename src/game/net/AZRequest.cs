namespace AzureClient;

/// <summary>The body of one request with its callbacks. What is sent is a copy, so the same request can be changed and sent again.</summary>
public class AZRequest : AZObject
{
    readonly AZInstance? gsInstance;
    AZObject? _response;
    Action<AZObject>? _callback, _errorCallback;
    internal Action<AZObject>? _completer;

    public AZRequest(string requestType) : base("." + requestType) { }
    public AZRequest(AZInstance? instance, string requestType) : this(requestType) => gsInstance = instance;
    public AZRequest(IDictionary<string, object?> data) : base(data) { }

    /// <summary>The deadline, on the clock of <see cref="AZInstance.Now"/>.</summary>
    public long WaitForResponseTicks { get; set; }
    /// <summary>A durable request is not sent again before this.</summary>
    public long RequestExpiresAt { get; set; }
    public int DurableAttempts { get; set; }
    /// <summary>0 stands for the client's own limit.</summary>
    public int MaxResponseTimeInMillis { get; set; }
    /// <summary>Sent again and again until the back end has answered.</summary>
    public bool Durable { get; set; }
    /// <summary>Its exchange has ended without an answer.</summary>
    public bool HasFailed { get; set; }
    public bool HasCallbacks => _callback != null;

    /// <summary>Goes the road of <see cref="ServerPayment"/>.</summary>
    internal bool IsPayment { get; set; }
    internal List<Item> Books { get; } = [];

    public new AZRequest Add(string paramName, object? value) => (AZRequest)base.Add(paramName, value);
    public new AZRequest AddString(string paramName, string? value) => Add(paramName, value);
    public new AZRequest AddNumber(string paramName, long value) => Add(paramName, value);
    public new AZRequest AddBoolean(string paramName, bool value) => Add(paramName, value);
    public new AZRequest AddDate(string paramName, DateTime date) => (AZRequest)base.AddDate(paramName, date);
    public new AZRequest AddObject(string paramName, AZData child) => Add(paramName, child.BaseData);
    public new AZRequest AddObjectList(string paramName, List<AZData> child) => Add(paramName, child);
    public new AZRequest AddStringList(string paramName, List<string> child) => Add(paramName, child);

    public void SetCallback(Action<AZObject>? callback) => SetCallbacks(callback, null);
    public void SetCallbacks(Action<AZObject>? success, Action<AZObject>? error) => (_callback, _errorCallback) = (success, error);

    /// <summary>The one callback hears errors and time-outs too.</summary>
    public void Send(Action<AZObject>? callback) => Send(callback, null);

    public void Send(Action<AZObject>? success, Action<AZObject>? error)
    {
        SetCallbacks(success, error);
        (gsInstance ?? AZ.Instance).Send(DeepCopy());
    }

    public AZRequest DeepCopy() => new(BaseData)
    {
        Durable = Durable,
        _callback = _callback,
        _errorCallback = _errorCallback,
        _completer = _completer,
        _response = _response,
        MaxResponseTimeInMillis = MaxResponseTimeInMillis,
        WaitForResponseTicks = WaitForResponseTicks,
        RequestExpiresAt = RequestExpiresAt,
        DurableAttempts = DurableAttempts,
    };

    public int GetResponseTimeout()
    {
        if (MaxResponseTimeInMillis == 0) MaxResponseTimeInMillis = gsInstance?.RequestTimeout ?? AZ.RequestTimeout;
        return MaxResponseTimeInMillis;
    }

    public void Complete(AZInstance instance, AZObject response)
    {
        _response = response;
        _completer?.Invoke(response);
        var callback = response.ContainsKey("error") ? _errorCallback ?? _callback : _callback;
        if (callback != null) instance.Post(() =>
        {
            try { callback(response); }
            // Also when it fails, which it does behind its booking if at all: without a receipt all would be booked once more.
            finally { if (response.ContainsKey("claim")) instance.Booked?.Invoke(response.GetString("requestId")!); }
        });
    }
}
