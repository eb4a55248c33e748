using AzureClient;
using USER;

/// <summary>What the services around friends share: how a request is made, waited for and apologised for.</summary>
public abstract class SocialService : GameSparksItem
{
    /// <summary>Seconds after which the blocked screen shows its progress mark.</summary>
    protected const float AtOnce = 0, AfterASecond = 1;

    /// <summary>Why a list is empty that could not be asked for.</summary>
    public const string Unreachable = "clans.offline";

    protected static GameSparksContents Services => GameSparksContents.Instance;
    protected static string Me => GameSparksHelpers.GetPlayerID();

    /// <summary>A request that names the player as "_auth_token".</summary>
    public static LogEventRequest Request(string eventKey, string? handler = null)
    {
        var request = new LogEventRequest().SetEventKey(eventKey);
        if (handler != null) request.SetEventAttribute("handler", handler);
        return request.SetEventAttribute("_auth_token", Me);
    }

    /// <summary>Another player's profile; null when the record is missing.</summary>
    public static Info? ProfileOf(AZData? record) => record == null ? null : Read(record, new());

    /// <summary>Whatever shows this player has his profile as it is now.</summary>
    protected static Info Read(AZData record, Info info)
    {
        info.Load(new GameSparksData(record));
        info.player_id ??= "";
        info.name ??= "";
        info.photo_url ??= "";
        ProfileManager.Renew(info.player_id, info.photo, info.photo_url);
        return info;
    }

    public static void Say(string key) => Notice(Localization.Get(key));

    public static void Apologise(LogEventResponse reply) =>
        Say(reply.ErrorWord() == "timeout" ? "net.no_answer" : "862 This does not work right now.");

    /// <summary>
    /// For what the player does: dropped while another request is under way, and he hears of a failure.
    /// </summary>
    /// <param name="block">See <see cref="AtOnce"/>; without it the screen stays usable.</param>
    /// <param name="failed">Runs when the request is dropped, cannot go out, or gets an error reply.</param>
    protected void Ask(LogEventRequest request, Action<AZData> answered, float? block = null, Action? failed = null)
    {
        if (IsWait()) AskInTurn(request, answered, block, failed);
        else failed?.Invoke();
    }

    /// <summary>The same for the list of a page that opens: dropped, it would leave the page empty.</summary>
    protected void AskInTurn(LogEventRequest request, Action<AZData> answered, float? block, Action? failed)
    {
        if (!NetworkHelper.Available()) failed?.Invoke();
        else Fetch(request, answered, block, reply =>
        {
            Apologise(reply);
            failed?.Invoke();
        });
    }

    /// <summary>For what the game asks by itself; see <see cref="GameSparksItem.SendInTurn"/>.</summary>
    protected void Fetch(
        LogEventRequest request, Action<AZData> answered, float? block = null, Action<LogEventResponse>? failed = null)
    {
        if (!NetworkHelper.Available()) return;
        if (block != null) NetBlockOn(0, block.Value);
        SendInTurn(request, reply =>
        {
            if (block != null) NetBlockOff();
            if (reply.HasErrors) failed?.Invoke(reply);
            else answered(reply.ScriptData ?? new());
        });
    }
}
