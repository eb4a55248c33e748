namespace AzureClient;

/// <summary>Calls the function of the back end that the event key names; the attributes are members of the body itself.</summary>
public class LogEventRequest(AZInstance? instance = null) : AZTypedRequest<LogEventRequest, LogEventResponse>(instance)
{
    public LogEventRequest SetEventKey(string eventKey) => Set("eventKey", eventKey);

    public LogEventRequest SetEventAttribute(string key, string? value) => Set(key, value);
    public LogEventRequest SetEventAttribute(string key, long value) => Set(key, value);
    public LogEventRequest SetEventAttribute(string key, AZData value) => Set(key, value);
    public LogEventRequest SetEventAttribute(string key, List<AZData> value) => Set(key, value);
    public LogEventRequest SetEventAttribute(string key, List<string> value) => Set(key, value);
    public LogEventRequest SetEventAttribute(string key, List<long> value) => Set(key, value);
    public LogEventRequest SetEventAttribute(string key, List<int> value) => Set(key, value);

    protected override AZTypedResponse BuildResponse(AZObject response) => new LogEventResponse(response);
}

public class LogEventResponse(AZData data) : AZTypedResponse(data);
