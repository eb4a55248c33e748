namespace TOWN;

/// <summary>
/// The groups of achievements that are missions of an event: when each is open, and which one a player has. The achievement with the
/// last number of a group is paid for finishing enough of the others.
/// </summary>
public static class EventMissionGroups
{
    /// <summary>These two stand for a group that depends on the player and on the calendar.</summary>
    public const int ByReturnRank = 0, ByTheme = 1;
    public const int Anniversary = 953, NewPlayer = 954, ReturnLow = 955, ReturnMiddle = 956, ReturnHigh = 957;
    public const int FirstTheme = 958;

    const int FinalStep = 99;
    const long FourWeeks = 28 * TimeSpan.SecondsPerDay;

    static EventManager Calendar => EventManager.Instace;
    static SyncTimeControl Clock => SyncTimeControl.Calendar;
    static EventManager.EVENT? Theme => Calendar.GetThemeAchievementEvent(1);
    static long Created => Clock.GetDateTimeTicksToEpochSeconds(USER.User.me.info.CreateTime);
    static long Returned => USER.User.me.achievement.return_time / TimeSpan.MillisecondsPerSecond;

    public static bool IsFinal(int id) => id % BadgeAchievementGroup.Size == FinalStep;

    /// <summary>All of it has been collected: the prize, and also the goals that it did not need. A group that the player has not begun has nothing.</summary>
    public static bool IsEmptied(int group) =>
        USER.User.me.achievement.data.TrueForAll(item => item.reward || Achievement.GroupOf(item.id) != group);

    public static int OfReturn() => USER.User.me.achievement.return_rank switch
    {
        > 50 => ReturnHigh,
        > 25 => ReturnMiddle,
        < 2 => ByReturnRank,
        _ => ReturnLow,
    };

    /// <summary>The group of the theme that began last; <see cref="ByTheme"/> while there is none.</summary>
    public static int OfTheme() =>
        GameDatabase.Instance.theme_achievements.Find(row => row.id == Theme?.id)?.group_id ?? ByTheme;

    /// <summary>A badge asks in every frame, so this allocates nothing.</summary>
    public static bool IsOfTheme(int group)
    {
        foreach (var row in GameDatabase.Instance.theme_achievements) if (row.group_id == group) return true;
        return false;
    }

    public static int Resolve(int group) => group switch
    {
        ByReturnRank or ReturnLow => OfReturn(),
        ByTheme or FirstTheme => OfTheme(),
        _ => group,
    };

    public static bool IsOpen(int group) => group switch
    {
        Anniversary =>
            Calendar.anniversary_3rd_start <= Clock.epoch_now && Clock.epoch_now < Calendar.anniversary_3rd_end,
        NewPlayer => Clock.EpochSeconds <= Created + FourWeeks,
        >= ReturnLow and <= ReturnHigh => Clock.EpochSeconds - Returned is >= 0 and <= FourWeeks,
        _ when IsOfTheme(group) =>
            Theme?.begin <= Clock.DateTimeUtc && Clock.DateTimeUtc < Calendar.GetThemeAchievementEndTime(),
        _ => false,
    };

    /// <summary>What is left of a group's time, as a text; empty for one that does not end.</summary>
    public static string TimeLeft(int group)
    {
        long seconds = group switch
        {
            Anniversary => (Calendar.anniversary_3rd_end - Clock.epoch_now) / TimeSpan.MillisecondsPerSecond,
            NewPlayer => Created + FourWeeks - Clock.EpochSeconds,
            >= ReturnLow and <= ReturnHigh => Returned + FourWeeks - Clock.EpochSeconds,
            _ when IsOfTheme(group) =>
                (Calendar.GetThemeAchievementEndTime() - Clock.DateTimeUtc) / TimeSpan.TicksPerSecond,
            _ => 0,
        };
        return seconds > 0 ? StringUtility.toTime((int)seconds) : "";
    }

    /// <summary>
    /// When the present run of a group began, in epoch milliseconds: progress of an earlier run does not count. 0 for a group that runs
    /// only once.
    /// </summary>
    public static long RunOf(int group) => group switch
    {
        Anniversary => Calendar.anniversary_3rd_start,
        _ when Calendar.GetRemoteAchievement(group) is { } announced => announced.start,
        _ when IsOfTheme(group) => Theme?.Run ?? 0,
        _ => 0,
    };
}
