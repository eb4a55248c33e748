using Engine;
using static StringUtility;

namespace Game.Tests;

public class Durations
{
    /// <summary>D, H, M, S and Y stand for the words of the player's language.</summary>
    static string Words(string text) =>
        text.Replace("D", Texts.Get("58")).Replace("H", Texts.Get("24")).Replace("M", Texts.Get("18"))
            .Replace("S", Texts.Get("19")).Replace("Y", Texts.Get("175"));

    const int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    public static readonly TheoryData<string, Func<double, string>, (double Seconds, string Text)[]> Forms = new()
    {
        { "ticks", s => toTime((long)(s * TimeSpan.TicksPerSecond)), [
            (Day + Hour + Minute + 1, "1D 1H"), (Day + Minute, "1D"), (3661, "1H 1M"), (3601, "1H"), (61, "1M 1S"),
            (60, "1M"), (.5, "0.5S"), (.04, "0.0S"), (0, "0S"), (-5000, "0S")] },
        { "seconds", s => toTime((int)s), [
            (0, ""), (45, "45S"), (60, "1M"), (61, "1M 1S"), (3599, "59M 59S"), (3600, "1H"), (3661, "1H 1M"),
            (Day + 60, "1D"), (90000, "1D 1H"), (-90000, "")] },
        { "the shop's", s => ShardMyShoptoTime((int)s), [(0, "0S"), (-7, "0S"), (45, "45S"), (61, "1M 1S"), (90000, "1D 1H")] },
        { "simple", s => toTimeSimple((long)(s * TimeSpan.TicksPerSecond)), [
            (2 * Day + 5 * Hour, "2D"), (Day - 1, "23H"), (5.5 * Hour, "5H"), (Hour, "1H"), (59 * Minute, "1H"), (30, "1M"), (.5, "")] },
        { "long ago", s => toTimeSimpleUtc((long)s), [
            (31536000, "1Y"), (31535999, "364D"), (Hour, "1H"), (3599, "59M"), (119, "1M"), (60, "1M"), (59, "1M"), (-9, "1M")] },
        { "a clock", s => toTimeWatch((long)s * TimeSpan.TicksPerSecond), [(3723, "01:02:03"), (25 * Hour, "01:00:00")] },
        { "a long clock", s => toUtcTimeWatch((long)s), [(3723, "01:02:03"), (90000, "25:00:00"), (360000, "100:00:00")] },
    };

    [Theory, MemberData(nameof(Forms))]
    public void Are_short(string form, Func<double, string> write, (double Seconds, string Text)[] cases)
    {
        World.Reset();
        Assert.NotEqual("58", Texts.Get("58"));
        Assert.Equal(form + ": " + string.Join(" | ", cases.Select(c => Words(c.Text))), form + ": " + string.Join(" | ", cases.Select(c => write(c.Seconds))));
        string last = write(Hour);
        Assert.Equal(last, StringUtility.toString());
    }

    [Fact]
    public void Dates()
    {
        World.Reset();
        Cases.Hold((toDayWeek(0), ""), (toDayWeek(1), "일"), (toDayWeek(7), "토"), (toDayWeek(8), ""), (GetEnglishMonth(5), "May"), (GetEnglishMonth(13), ""));

        // Summer time counts on the day itself.
        Time.Zone = TimeZoneInfo.CreateCustomTimeZone("t", TimeSpan.FromHours(1), "", "", "", [
            TimeZoneInfo.AdjustmentRule.CreateAdjustmentRule(new(1, 1, 1), new(9999, 12, 31), TimeSpan.FromHours(1),
                TimeZoneInfo.TransitionTime.CreateFixedDateRule(default, 4, 1), TimeZoneInfo.TransitionTime.CreateFixedDateRule(default, 10, 1))]);
        static long At(int month, int day) => new DateTimeOffset(2021, month, day, 13, 7, 0, TimeSpan.Zero).ToUnixTimeMilliseconds();
        Cases.Hold((ToYYMMDDHHMM(At(3, 5)), "Mar. 5 / 2021 / 14:07"), (ToYYMMDDHHMM(At(7, 5)), "Jul. 5 / 2021 / 15:07"),
            (ToYYMMDDHHMM(long.MinValue)[..4], "Jan."));

        string english = GetEventTimeLabel(3, 5);
        Preferences.Set("Language", "Korean");
        Cases.Hold((english, "Mar. 5 "), (GetEventTimeLabel(3, 5), $"3{Texts.Get("176")} 5{Texts.Get("58")}"));
    }
}
