namespace Backend;

/// <summary>The calendar of events, and the attendance boards. Nothing is on the calendar yet and nobody can check in.</summary>
static class Events
{
    /// <summary>A section that is left out makes the game take its built-in one, so the empty ones are sent too.</summary>
    [Event("LOAD_REMOTE_CONFIG")]
    static object Configuration(Call call) => new
    {
        config = new
        {
            global_events = new { events = Empty.List },
            upgradeable_events = new { events = Empty.List },
            event_packages = new { packages = Empty.List, bundle_packages = Empty.List },
            game_events = new { events = Empty.List },
        },
    };

    [Event("LOAD_ATTENDANCE")]
    static object Attendance(Call call) => new { data = new { list = Empty.List } };
}
