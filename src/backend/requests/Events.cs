using System.Globalization;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>The calendar of events and the settings that an operator may change.</summary>
static class Events
{
    /// <summary>The calendar as of now, and the notices that go with it. Sections that need no dates are the operator's.</summary>
    [Event("LOAD_REMOTE_CONFIG")]
    static object Configuration(Call call)
    {
        var offers = call.Server.Content.RemoteGroups[Offer.OperatorGroup];
        var config = call.Server.Content.EventCalendar.Sections(DateTime.UnixEpoch.AddMilliseconds(call.Date), offers);
        config["notice"] = call.Server.Content.EventCalendar.Notices(DateTime.UnixEpoch.AddMilliseconds(call.Date));
        foreach (string name in (string[])["promotion", "common"])
            config[name] = call.Server.Content.RemoteGroups[name]?.DeepClone();
        AddMaintenance(config, call.Server.Content.RemoteGroups);
        return new { config };
    }

    public const string Maintenance = "server_check";

    /// <summary>The operator writes the begin as "2027-03-10 14:00", UTC, or nothing while none is planned.</summary>
    /// <exception cref="InvalidDataException">It is written otherwise.</exception>
    public static void AddMaintenance(JsonObject config, JsonObject groups)
    {
        if (groups[Maintenance]?.DeepClone() is not { } plan) return;
        string begin = (string?)plan["begin"] ?? "";
        var time = DateTime.UnixEpoch;
        if (begin != "" && !DateTime.TryParseExact(begin, "yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out time))
            throw new InvalidDataException($"\"{begin}\" is no time such as 2027-03-10 14:00.");
        plan["inspection_time"] = (long)(time - DateTime.UnixEpoch).TotalMilliseconds;
        foreach (var words in new[] { plan["warnning"]?["messages"], plan["alert"]?["messages"], plan["last_messages"] }) EventCalendar.CompleteWords(words);
        config[Maintenance] = plan;
    }

    [Event("LOAD_REMOTE_SETTINGS")]
    static object Settings(Call call)
    {
        var groups = call.Server.Content.RemoteGroups.DeepClone();
        groups["notice"] = call.Server.Content.EventCalendar.Notices(DateTime.UnixEpoch.AddMilliseconds(call.Date));
        return new { groups };
    }

    /// <summary>Notices that are pictures, which only a host can have: "code" and "btn" name files, "title" stands on the button.</summary>
    [Event("LOAD_NOTICE")]
    static object PictureNotices(Call call) => new { result = call.Server.Content.RemoteGroups["picture_notices"] ?? new JsonArray() };
}
