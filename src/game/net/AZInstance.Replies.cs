using Engine;

namespace AzureClient;

public sealed partial class AZInstance
{
    /// <summary>What is no reply to a pending request is dropped; that request then runs into its time-out.</summary>
    internal void OnMessageReceived(string message, AzureConnection connection)
    {
        Log("RECV:" + message);
        AZObject? reply;
        try { reply = AZObject.FromJson(message); }
        catch (FormatException e)
        {
            Log("ERROR:" + e.Message);
            return;
        }
        if (reply == null) return;
        TakeTokens(reply);
        if (reply.Type?.EndsWith("Response", StringComparison.Ordinal) != true) return;
        if (reply.Type == ".AuthenticationResponse" && reply.GetString("userId") is { } userId) SetUserId(userId);
        ProcessReceivedResponse(reply, connection);
    }

    internal void OnError(string errorMessage)
    {
        Log("ERROR:" + errorMessage);
        if (errorMessage.Contains("INVALID LOCATION") || errorMessage.Contains("UNKNOWN SERVICE")) Disconnect();
    }

    void TakeTokens(AZObject reply)
    {
        var platform = AZPlatform!;
        if (reply.GetString("authToken") is { } login) Post(() => platform.AuthToken = login);
        // At once: the next request leaves in this same pass and needs it.
        if (reply.GetString("__accessToken") is { } access) platform.AccessToken = access;
        if (reply.GetDouble("__accessTokenCheckResult") is { } check)
        {
            if (check < 0) Post(ForceLogout);
            Log("@RESPONSE:__accessTokenCheckResult:" + check);
        }
        if (reply.GetDouble("__timeSync") is { } time) Log("@RESPONSE:timeSync:" + time);
    }

    static void ForceLogout()
    {
        foreach (var key in (string[])["playfab.id", "azure.playerId", "facebook_logined", "facebook_token"]) Preferences.Delete(key);
        if (USER.Archive.Instance != null) USER.Archive.Instance.Run = false;
        Alerts.Show("", Texts.Get("717 You signed in on another..."), _ => Window.Close(), Texts.Get("3 OK"));
        PlatformBase.RestoreLogin();
    }

    void SetUserId(string userId)
    {
        Log("New UserId init persistent queue " + userId);
        bool paused = _durableQueuePaused;
        _durableQueuePaused = true;
        Post(() =>
        {
            _durableQueuePaused = paused;
            AZPlatform!.UserId = userId;
            GameSparksAuthenticated?.Invoke(userId);
        });
    }

    void ProcessReceivedResponse(AZObject reply, AzureConnection connection)
    {
        if (reply.GetString("requestId") is not { } id || connection.GetAndRemovePending(id) is not { } request) return;
        if (request.Durable && (reply.Type == "ClientError" || !RemoveDurableQueueEntry(request))) return;
        request.Complete(this, reply);
    }
}
