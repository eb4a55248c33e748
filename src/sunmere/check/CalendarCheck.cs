using Backend;
using Engine;
using TOWN;

namespace Sunmere;

static class CalendarCheck
{
    /// <summary>Theme missions and the photo contest need two themes at once, in leap years too; and every season comes.</summary>
    [Check("calendar")]
    static IEnumerable<object> Run()
    {
        var calendar = new EventCalendar(Resources.Root);
        for (var day = new DateTime(2027, 1, 1); day.Year < 2030; day = day.AddDays(1))
        {
            int themes = calendar.Runs(day).Count(run => run.Kind == "theme" && run.Row.GetInt("Index") > 0 && run.Begin <= day && day < run.End);
            if (themes < 2) return [$"remote/operator/calendar.tsv: on {day:yyyy-MM-dd} fewer than two themes run."];
        }
        var dated = calendar.Runs(new(2027, 1, 1)).Where(run => run.Kind == "theme").Select(run => int.Parse(run.Row["ID"])).ToHashSet();
        return from season in Enum.GetValues<KZMEvent>()
               let id = EventHelper.GetEventID(season)
               where id > 0 && !dated.Contains(id)
               select $"remote/operator/calendar.tsv: the season {season} has a window, and its event {id} never runs.";
    }

    /// <summary>What marks the HUD's "Events" must be found behind it.</summary>
    [Check("marks")]
    static IEnumerable<object> Marks()
    {
        // These missions have no rows of ours.
        const string ForHosts = "game_event_960";
        BadgeBuilder.Init();
        string buttons = string.Concat(Directory.GetFiles(Path.Combine(Resources.Root, "events", "buttons")).Select(File.ReadAllText));
        return from mark in BadgeBuilder.Find("game_event")!.childs
               where mark.name != ForHosts && !buttons.Contains($"badge_id=\"{mark.name}\"")
               select $"events/buttons: \"Events\" is marked for '{mark.name}', and no button there shows it.";
    }
}
