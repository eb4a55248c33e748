using System.Collections;
using AzureClient;
using Engine;

/// <summary>The older way to ask for the levels of graphics power, which now come with the account.</summary>
public class GameSparksPowerOptions : Component
{
    public IEnumerator _Load()
    {
        LogEventResponse? reply = null;
        new LogEventRequest().SetEventKey("POWER_OPTIONS")
            .SetEventAttribute("_auth_token", GameSparksHelpers.GetPlayerID())
            .Send(answer => reply = answer);
        while (reply == null) yield return null;
        if (reply.HasErrors) Log.Warning("The back end did not tell its power options");
    }
}
