using Engine;

namespace Sunmere;

/// <summary>
/// The clock of all running waits, in the game and in its own back end. It never runs back, so no wait is ever longer than it was: when
/// the machine's clock is set back, this one goes on from where it stood and leads by that much. Long absences use the lead up.
/// What stands in a calendar follows the machine's date (<see cref="Time.UtcDate"/>), which is right again as soon as it is put right.
/// </summary>
static class SteadyClock
{
    const string LatestKey = "clock.latest", LeadKey = "clock.lead";
    /// <summary>Seconds. Each note is a file that goes to the disk, and after a crash the back end's own file knows the time as well.</summary>
    public const int NoteEvery = 60;

    /// <summary>So much of an absence always counts in full: a night's work is never lost to the lead.</summary>
    const long FullAbsence = 12 * TimeSpan.TicksPerHour;

    static readonly Lock Turn = new();
    static Func<DateTime> _machine = static () => DateTime.UtcNow;
    static long _latest, _lead;
    static double _noted;

    /// <summary>From now on <see cref="Time.UtcNow"/> reads this clock, on any thread.</summary>
    public static void Follow(Func<DateTime> machine)
    {
        _machine = machine;
        _latest = Preferences.Long(LatestKey);
        _lead = Preferences.Long(LeadKey);
        Time.Clock = Read;
        World.On(Phase.Cleanup, static () =>
        {
            if (Time.RealNow - _noted >= NoteEvery) Note();
        });
    }

    public static void Note()
    {
        _noted = Time.RealNow;
        lock (Turn)
        {
            Preferences.Set(LatestKey, Read().Ticks);
            Preferences.Set(LeadKey, _lead);
        }
    }

    /// <summary>Goes on from here if it stands earlier.</summary>
    public static void Reach(DateTime time)
    {
        lock (Turn)
        {
            if (time <= Read()) return;
            _lead += time.Ticks - _latest;
            _latest = time.Ticks;
        }
    }

    static DateTime Read()
    {
        lock (Turn)
        {
            long machine = _machine().Ticks;
            long passed = machine + _lead - _latest;
            if (passed < 0) _lead -= passed;
            // Only what is long beside the lead may be a date that is put right. Else each day away would count half, for years after a lead of years.
            else if (passed > Math.Max(FullAbsence, _lead / 2)) _lead -= Math.Min(_lead, passed - FullAbsence);
            _latest = machine + _lead;
            Time.Lead = new(_lead);
            return new(_latest, DateTimeKind.Utc);
        }
    }
}
