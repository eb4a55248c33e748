using Engine;

namespace TOWN;

/// <summary>
/// The calendar of everything that runs for a limited time, filled by <see cref="GameSparksEvents"/>. Times are UTC
/// ticks unless they say otherwise. The active set is as old as the last <see cref="SetActive"/>.
/// </summary>
public partial class EventManager
{
    const int ThemeMissionLevel = 10, AnyEvent = 9999;
    const long Minute = TimeSpan.MillisecondsPerMinute, Hour = TimeSpan.MillisecondsPerHour,
        Day = TimeSpan.MillisecondsPerDay;

    public List<EVENT> list = [];
    public List<PACKAGE> packages = [];
    public List<BUNDLE_PACKAGE> bundle_packages = [];
    public ANNIVERSARY_PACKAGE anniversary_package = new();
    public List<REMOTE_EVENT> remote_events = [];
    public List<REMOTE_ACHIEVEMENT> remote_achievements = [];
    /// <summary>Kept until the first of them ends, so that the theme missions do not change under the player.</summary>
    public List<EVENT> active_theme_achievements = [];
    /// <summary>From so many days before its end an event counts as ending soon.</summary>
    public int shard_open_day;
    public Dictionary<int, bool> actives = [];
    public List<EVENT> photo_events_actived = [];
    /// <summary>Epoch milliseconds.</summary>
    public long anniversary_3rd_start, anniversary_3rd_end;
    public SERVER_CHECK server_check = new();

    static EventManager() => World.Emptied += static () => Instace = new();
    public static EventManager Instace { get; private set; } = new();

    static SyncTimeControl Clock => SyncTimeControl.Calendar;

    /// <summary>Here an event still counts at the very tick of its end.</summary>
    public void SetActive(long now, int rank)
    {
        actives.Clear();
        foreach (var one in list)
            if (one.rank <= rank && one.begin <= now && now <= one.end) actives[one.id] = true;
    }

    public bool CheckActive(int id) => actives.ContainsKey(id);
    public bool HasActiveEvent() => actives.Count > 0;
    public List<int> GetActiveEventIds() => [.. actives.Keys];

    public bool CheckEvent(int id, long now, int rank) => GetEvent(id)?.Runs(now, rank) ?? false;
    public bool CheckPackage(int id, long now, int rank) => GetPackage(id)?.Runs(now, rank) ?? false;
    public bool CheckBundlePackage(int id, long now, int rank) => GetBundlePackage(id)?.Runs(now, rank) ?? false;
    public PACKAGE? GetPackage(int id) => First(packages, id);
    public BUNDLE_PACKAGE? GetBundlePackage(int id) => First(bundle_packages, id);
    public bool CheckRemoteEvent(int id, long now, int rank) => First(remote_events, id)?.Runs(now, rank) ?? false;

    public bool CheckBuilding(BuildingData data) => data.events.Count == 0 || data.events.Exists(CheckActive);
    public bool CheckShard(BuildingShardData data) => CheckActive(data.event_id);

    public EVENT? GetEvent(int id) => First(list, id);

    public string GetEventName(int id) => GameDatabase.Instance.events.Find(row => row.id == id) is { } known
        ? GameDatabase.Instance.language[StringUtility.GetID(known.name)]
        : id == AnyEvent ? Localization.Get("715 Special") : "";

    /// <summary>When an event ends, in UTC; long ago for one that the calendar does not have.</summary>
    public void GetDate(int id, out DateTime date) => date = new(GetEvent(id)?.end ?? 0);

    public void GetDate(int id, out int month, out int day)
    {
        GetDate(id, out var date);
        month = date.Month;
        day = date.Day;
    }

    /// <summary>An event's last day, as the player's language writes it: it is over when the day of its end begins.</summary>
    public string GetLastDay(int id)
    {
        GetDate(id, out DateTime end);
        var last = new DateTime(Math.Max(0, end.Ticks - 1));
        return StringUtility.GetEventTimeLabel(last.Month, last.Day);
    }

    /// <summary>The main event that began last; -1 when none is active.</summary>
    public int GetLatestActiveEvent() => Latest(static one => one.index > 0);
    public int GetLatestActiveMainEvent() => GetLatestActiveEvent();
    public int GetLatestActiveEvent(int type) => Latest(one => one.type == type);

    /// <summary>The active main events of a type, by their index.</summary>
    public void GetActiveEvents([System.Diagnostics.CodeAnalysis.NotNull] ref List<EVENT>? events, int type)
    {
        events ??= [];
        events.Clear();
        events.AddRange(list.Where(one => one.type == type && one.index > 0 && CheckActive(one.id))
            .OrderBy(one => one.index));
    }

    public List<int> GetImminentEndIds() => GetActiveEventIds().FindAll(id =>
        GetEvent(id) is { type: EVENT.THEME, index: > 0 } theme && theme.end - Clock.DateTimeUtc is > 0 and long left
        && (float)left / TimeSpan.TicksPerDay < shard_open_day);

    /// <summary>Whatever the player's level; -1 when none runs.</summary>
    public int GetUpgradableEventId() =>
        list.Find(static one => one.type == EVENT.UPGRADABLE && one.Runs(Clock.DateTimeUtc, int.MaxValue))?.id ?? -1;

    public REMOTE_ACHIEVEMENT? GetRemoteAchievement(int group_id)
    {
        foreach (var one in remote_achievements) if (one.id == group_id) return one;
        return null;
    }

    /// <summary>Whether a group of event missions is open to this player and this version of the game.</summary>
    public bool CheckRemoveEvent(int group_id) => GetRemoteAchievement(group_id) is { } found
        && found.start < Clock.epoch_now && Clock.epoch_now < found.end
        && UserHelper.GetRank() >= found.rank && REMOTE_ACHIEVEMENT.OwnVersion >= found.version;

    /// <summary>Theme missions need two active themes: the first gives their end, the second is their theme.</summary>
    public EVENT? GetThemeAchievementEvent(int index)
    {
        if (UserHelper.GetRank() < ThemeMissionLevel) return null;
        if (active_theme_achievements is not [var first, _, ..] || first.end <= Clock.DateTimeUtc)
        {
            SetActive(Clock.DateTimeUtc, UserHelper.GetRank());
            GetActiveEvents(ref active_theme_achievements!, EVENT.THEME);
        }
        return active_theme_achievements.Count > 1 ? active_theme_achievements.ElementAtOrDefault(index) : null;
    }

    public long GetThemeAchievementEndTime() => GetThemeAchievementEvent(0)?.end ?? 0;

    long UntilMaintenance => server_check.inspection_time - Clock.epoch_now;

    public string GetServerCheckMessage() => UntilMaintenance switch
    {
        < 2 * Minute => Worded(server_check.last_messages),
        < Hour => Worded(server_check.alert.messages) + Localization.Format("2061 ({0}m left)", UntilMaintenance / Minute),
        < Day => Worded(server_check.alert.messages),
        _ => Worded(server_check.warnning.messages),
    };

    public List<int> GetServerNoticeTimes() =>
        (UntilMaintenance < 2 * Day ? server_check.alert : server_check.warnning).times;

    string Worded(Dictionary<string, string?> messages) =>
        messages.GetValueOrDefault(Texts.Language) ?? server_check.alert.messages.GetValueOrDefault("English") ?? "";

    int Latest(Predicate<EVENT> fits)
    {
        EVENT? latest = null;
        foreach (var one in list)
            if (CheckActive(one.id) && fits(one) && (latest == null || one.begin >= latest.begin)) latest = one;
        return latest?.id ?? -1;
    }

    static T? First<T>(List<T> periods, int id) where T : PERIOD
    {
        foreach (var one in periods) if (one.id == id) return one;
        return null;
    }
}
