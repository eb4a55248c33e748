using System.Net;
using Common;
using Engine;

namespace AzureClient;

/// <summary>Posts requests and owns them until they are answered. It is no connection of the network: each request is one HTTP exchange.</summary>
public sealed class AzureConnection(AZInstance _az, IAZPlatform _azPlatform)
{
    /// <summary>The error of a request that the back end has turned away at its door: waiting would not help.</summary>
    public const string WrongKey = "wrong_key";

    /// <summary>A back end that a developer runs by hand.</summary>
    const string AzureFunctionLocalURL = "http://127.0.0.1:5187/fn/";

    /// <summary>Milliseconds after which a request has failed that found no back end: long enough to repeat it at that pace.</summary>
    const int AbsencePause = 3000;

    readonly Dictionary<string, AZRequest> _pendingRequests = [];

    /// <summary>Takes no new request; those that are pending still end here.</summary>
    public bool Stopped { get; private set; }
    public int PendingRequestCount => _pendingRequests.Count;

    /// <summary>An answer is awaited. A request whose exchange has failed only waits for its time-out, and holds up no other.</summary>
    public bool IsExchanging
    {
        get
        {
            foreach (var request in _pendingRequests.Values) if (!request.HasFailed) return true;
            return false;
        }
    }

    public void Stop() => Stopped = true;
    public AZRequest? GetPending(string requestId) => _pendingRequests.GetValueOrDefault(requestId);
    public AZRequest? GetAndRemovePending(string requestId) => _pendingRequests.Remove(requestId, out var request) ? request : null;

    /// <summary>The id of a pending request whose time is up.</summary>
    internal string? Overdue()
    {
        foreach (var (id, request) in _pendingRequests) if (request.WaitForResponseTicks < AZInstance.Now) return id;
        return null;
    }

    /// <summary>
    /// After a failed exchange the request stays pending, so that whoever repeats it does so at the pace of its time-out. Where there is no
    /// back end at all, that comes early: the player need not wait for it, and the first request after its return finds it.
    /// </summary>
    public async Task SendImmediate(AZRequest request)
    {
        var id = request.GetString("requestId") ?? _az.NextRequestId();
        request.AddString("requestId", id);
        if (!string.IsNullOrEmpty(_azPlatform.AccessToken)) request.AddString("__accessToken", _azPlatform.AccessToken);
        _pendingRequests[id] = request;
        request.HasFailed = false;
        try
        {
            var (eventKey, body) = (request.GetString("eventKey") ?? "", request.JSON);
            _az.Log($"SEND({eventKey}): {body}");
            if (_azPlatform.ApiSecret.Contains(':')) body = Encrypt(body);
            OnMessageReceived(await Http.Post(AddressOf(eventKey), body, Math.Max(1, request.GetResponseTimeout() / 1000)));
        }
        catch (HttpRequestException e) when (e.StatusCode == HttpStatusCode.Forbidden)
        {
            OnMessageReceived(ErrorReply(".LogEventResponse", WrongKey, id).JSON);
        }
        catch (HttpRequestException e)
        {
            request.HasFailed = true;
            bool isAway = e.StatusCode is null or HttpStatusCode.ServiceUnavailable;
            if (isAway) request.WaitForResponseTicks = Math.Min(request.WaitForResponseTicks, AZInstance.After(AbsencePause));
            OnError(e.Message);
        }
        catch (Exception e) { Log.Error(e, nameof(AzureConnection)); }
    }

    public static string Encrypt(string text) => Scrambler.Encrypt(text);
    public static string Decrypt(string text) => Scrambler.Decrypt(text);

    public void OnMessageReceived(string message) => _az.RequestAction(() => _az.OnMessageReceived(message, this));
    public void OnError(string errorMessage) => _az.RequestAction(() => _az.OnError(errorMessage));

    internal static AZObject TimeoutReply(string? requestId) => ErrorReply("ClientError", "timeout", requestId);

    static AZObject ErrorReply(string type, string word, string? requestId) =>
        new(new AZObject(type).AddObject("error", new AZRequestData().AddString("error", word)).AddString("requestId", requestId));

    string AddressOf(string eventKey)
    {
        if (!eventKey.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_'))
            throw new ArgumentException($"\"{eventKey}\" is no event key");
        var (domain, key) = _azPlatform switch
        {
            { AzureLocalConnection: true } => (AzureFunctionLocalURL, _azPlatform.ApiKey),
            { ApiStage: "preview" } => (_azPlatform.ApiPreviewDomain, _azPlatform.ApiPreviewKey),
            _ => (_azPlatform.ApiDomain, _azPlatform.ApiKey),
        };
        if (new Uri(domain) is { Scheme: "http", IsLoopback: false }) throw new ArgumentException($"{domain} is on another machine and needs https");
        return $"{domain}{eventKey}?code={key}&clientId=client";
    }
}
