using Engine;
using static GameDatabaseLanguage.E_LANGUAGES;

// Durations and dates. A duration is given in ticks (ten million a second); as an int, or where the name says Utc, in seconds.
public static partial class StringUtility
{
    static string Year => Texts.Get("175 y");
    static string Month => Texts.Get("176 mo");
    static string Day => Texts.Get("58 d");
    static string Hour => Texts.Get("24 h");
    static string Minute => Texts.Get("18 m");
    static string Second => Texts.Get("19 s");

    /// <summary>The two largest units, "1d 5h"; under a second its tenths, and "0s" when the time is over.</summary>
    public static string toTime(long time)
    {
        var span = new TimeSpan(time);
        TwoUnits(span);
        if (builder.Length == 0) builder.Append(span.Milliseconds > 0 ? $"{span.Milliseconds / 1000f:N1}" : "0").Append(Second);
        return toString();
    }

    /// <summary>The two largest units of whole seconds; nothing when the time is over.</summary>
    public static string toTime(int time)
    {
        TwoUnits(TimeSpan.FromSeconds(time));
        return toString();
    }

    /// <summary>The same, but "0s" when the time is over.</summary>
    public static string ShardMyShoptoTime(int time)
    {
        TwoUnits(TimeSpan.FromSeconds(time));
        return builder.Length == 0 ? Complex(0, Second) : toString();
    }

    static void TwoUnits(TimeSpan time)
    {
        clear();
        if (time.Days > 0) Units(time.Days, Day, time.Hours, Hour);
        else if (time.Hours > 0) Units(time.Hours, Hour, time.Minutes, Minute);
        else Units(time.Minutes, Minute, time.Seconds, Second);

        static void Units(int first, string word, int second, string secondWord)
        {
            if (first > 0) builder.Append(first).Append(word);
            if (second > 0) builder.Append(builder.Length > 0 ? " " : "").Append(second).Append(secondWord);
        }
    }

    /// <summary>One unit, days or hours; part of an hour counts as an hour, part of a minute as a minute.</summary>
    public static string toTimeSimple(long time) => new TimeSpan(time) switch
    {
        { Days: > 0 and var days } => Complex(days, Day),
        { Hours: > 0 and var hours } => Complex(hours, Hour),
        { Minutes: > 0 } => Complex(1, Hour),
        { Seconds: > 0 } => Complex(1, Minute),
        _ => Complex(),
    };

    /// <summary>How long ago something was, in one unit from years down to minutes.</summary>
    public static string toTimeSimpleUtc(long time)
    {
        const int minute = 60, hour = 60 * minute, day = 24 * hour, year = 365 * day;
        clear();
        return time switch
        {
            >= year => Complex(time / year, Year),
            >= day => Complex(time / day, Day),
            >= hour => Complex(time / hour, Hour),
            >= minute => Complex(time / minute, Minute),
            _ => "1" + Minute,
        };
    }

    /// <summary>"01:02:03"; whole days are not shown.</summary>
    public static string toTimeWatch(long time)
    {
        var span = new TimeSpan(time);
        return Watch(span.Hours, span.Minutes, span.Seconds);
    }

    /// <summary>"25:00:00", from seconds; the hours go on beyond a day.</summary>
    public static string toUtcTimeWatch(long time) => Watch(time / 3600, time / 60 % 60, time % 60);

    static string Watch(long hours, long minutes, long seconds) => ComplexFormat("{0:00}:{1:00}:{2:00}", hours, minutes, seconds);

    /// <summary>The Korean letter of a day of the week, 1 for Sunday.</summary>
    public static string toDayWeek(int _id) => _id is >= 1 and <= 7 ? "일월화수목금토"[_id - 1].ToString() : "";

    public static string GetEnglishMonth(int _month) => Months.Get(_month - 1, "");
    static readonly string[] Months = ["Jan.", "Feb.", "Mar.", "Apr.", "May", "Jun.", "Jul.", "Aug.", "Sep.", "Oct.", "Nov.", "Dec."];

    /// <summary>"Mar. 5 / 2021 / 14:07" in the player's own time, from milliseconds since 1970.</summary>
    public static string ToYYMMDDHHMM(long millisecond)
    {
        millisecond = Math.Clamp(millisecond, DateTimeOffset.MinValue.ToUnixTimeMilliseconds(), DateTimeOffset.MaxValue.ToUnixTimeMilliseconds());
        var at = TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeMilliseconds(millisecond), Time.Zone);
        return i + GetEnglishMonth(at.Month) + " " + at.Day + " / " + at.Year + " / " + at.Hour + ":" + at.Minute.ToString("00");
    }

    /// <summary>The day on which an event begins or ends, as the player's language writes it.</summary>
    public static string GetEventTimeLabel(int _month, int _day) => (GameDatabaseLanguage.E_LANGUAGES)GameDatabaseLanguage.GetCurrentLanguageEnum() switch
    {
        LANG_KR or LANG_CN or LANG_JP or LANG_TW => $"{_month}{Month} {_day}{Day}",
        _ => $"{GetEnglishMonth(_month)} {_day} ",
    };
}
