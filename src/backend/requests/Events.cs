namespace Backend;

/// <summary>The calendar of events, the settings that an operator may change, and the attendance boards.</summary>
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

    /// <summary>The player has seen today's notice of this kind.</summary>
    [Event("CHECK_ATTENDANCE2")]
    static void Seen(Call call, int _type)
    {
        Refused.Unless(_type is > 0 and < 100);
        call.Change("notices_seen", seen => seen[$"{_type}"] = call.Now);
    }

    [Event("LOAD_ATTENDANCE")]
    static object Attendance(Call call) => new { data = new { list = Empty.List } };
}
