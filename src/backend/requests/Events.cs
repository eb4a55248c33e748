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
    static object Settings(Call call)
    {
        var groups = call.Server.Content.RemoteGroups.DeepClone();
        groups["notice"] = call.Server.Content.EventCalendar.Notices(DateTime.UnixEpoch.AddMilliseconds(call.Now));
        return new { groups };
    }

    /// <summary>The operator has no notices that are pictures.</summary>
    [Event("LOAD_NOTICE")]
    static object PictureNotices(Call call) => new { result = Empty.List };
}
