namespace Backend;

/// <summary>The calendar of events and the settings that an operator may change.</summary>
static class Events
{
    /// <summary>The calendar as of now. Sections that need no dates are the operator's.</summary>
    [Event("LOAD_REMOTE_CONFIG")]
    static object Configuration(Call call)
    {
        var offers = call.Server.Content.RemoteGroups[Offer.OperatorGroup];
        var config = call.Server.Content.EventCalendar.Sections(DateTime.UnixEpoch.AddMilliseconds(call.Now), offers);
        foreach (string name in (string[])["promotion", "common"])
            config[name] = call.Server.Content.RemoteGroups[name]?.DeepClone();
        return new { config };
    }

    [Event("LOAD_REMOTE_SETTINGS")]
    static object Settings(Call call) => new { groups = call.Server.Content.RemoteGroups };
}
