namespace Backend.Tests;

public sealed class EventCalendar : Host
{
    [Theory]
    [InlineData("12-01", "02-01", "2027-01-31 23:59", "2026-12-01", "2027-02-01")]
    [InlineData("12-01", "02-01", "2027-02-01 00:00", "2027-12-01", "2028-02-01")]
    [InlineData("Friday", "Monday", "2027-03-10 10:00", "2027-03-12", "2027-03-15")]
    [InlineData("Monday", "Monday", "2027-03-08 00:00", "2027-03-08", "2027-03-15")]
    [InlineData("Monday ", "Monday", "2027-03-08 00:00", "2027-03-08", "2027-03-15")]
    public void An_event_is_dated_with_its_present_run_or_its_next(
        string from, string until, string now, string begin, string end)
    {
        Write("remote/operator/calendar.tsv",
            $"String\tString\tString\tString\nKind\tID\tFrom\tUntil\ntheme\t5\t{from}\t{until}");
        Now = DateTime.SpecifyKind(DateTime.Parse(now), DateTimeKind.Utc);
        var theme = Player().Ask("LOAD_REMOTE_CONFIG", new { })["config"]!["global_events"]!["events"]![0]!;
        Assert.Equal(DateTime.Parse(begin).Ticks, (long)theme["begin_tick"]!);
        Assert.Equal(DateTime.Parse(end).Ticks, (long)theme["end_tick"]!);
    }

    [Theory]
    [InlineData("2027-03-10", "2027-03-01")]
    [InlineData("2027-06-10", "2027-09-01")]
    [InlineData("2027-09-10", "2027-09-01")]
    public void Of_a_package_that_comes_twice_a_year_the_game_hears_one_run(string now, string begin)
    {
        Write("remote/operator/calendar.tsv", "String\tString\tString\tString\nKind\tID\tFrom\tUntil"
            + "\npackage\t252001\t03-01\t04-01\npackage\t252001\t09-01\t10-01");
        Now = DateTime.SpecifyKind(DateTime.Parse(now), DateTimeKind.Utc);
        var packages = Player().Ask("LOAD_REMOTE_CONFIG", new { })["config"]!["event_packages"]!["packages"]!.AsArray();
        Assert.Equal(DateTime.Parse(begin).Ticks, (long)Assert.Single(packages)!["begin_tick"]!);
    }

    [Theory]
    [InlineData("", 0)]
    [InlineData("2027-03-10 14:00", 1804687200000)]
    public void A_maintenance_is_announced_by_its_begin(string begin, long time)
    {
        Write("remote/operator/server_check.json", $$"""{"begin": "{{begin}}"}""");
        Assert.Equal(time, (long)Player().Ask("LOAD_REMOTE_CONFIG", new { })["config"]!["server_check"]!["inspection_time"]!);
    }

    [Theory]
    [InlineData("2027-03-31", "2026-10-01")]
    [InlineData("2027-04-01", "2027-10-01")]
    public void A_theme_stays_in_the_calendar_for_four_months_after_its_end(string now, string begin)
    {
        Write("remote/operator/calendar.tsv",
            "String\tString\tInt32\tString\tString\nKind\tID\tIndex\tFrom\tUntil\ntheme\t3\t10\t10-01\t12-01");
        Now = DateTime.SpecifyKind(DateTime.Parse(now), DateTimeKind.Utc);
        var theme = Player().Ask("LOAD_REMOTE_CONFIG", new { })["config"]!["global_events"]!["events"]![0]!;
        Assert.Equal(DateTime.Parse(begin).Ticks, (long)theme["begin_tick"]!);
    }
}
