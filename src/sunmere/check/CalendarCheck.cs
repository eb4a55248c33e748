using Backend;
using Engine;
using TOWN;

namespace Sunmere;

static class CalendarCheck
{
    /// <summary>Theme missions and the photo contest need two themes at once, in leap years too; the square has room for one island; and every season comes.</summary>
    [Check("calendar")]
    static IEnumerable<object> Run()
    {
        var calendar = new EventCalendar(Resources.Root);
        for (var day = new DateTime(2027, 1, 1); day.Year < 2030; day = day.AddDays(1))
        {
            var today = calendar.Runs(day).FindAll(run => run.Begin <= day && day < run.End);
            int themes = today.Count(run => run.Kind == "theme" && run.Row.GetInt("Index") > 0);
            if (today.Count(run => run.Kind == "island") > 1) return [$"remote/operator/calendar.tsv: on {day:yyyy-MM-dd} more than one island is open."];
            if (themes < 2) return [$"remote/operator/calendar.tsv: on {day:yyyy-MM-dd} fewer than two themes run."];
        }
        var dated = calendar.Runs(new(2027, 1, 1));
        return [.. Seasons([.. dated.Where(run => run.Kind == "theme").Select(IdOf)]), .. Lacking(dated)];
    }

    static int IdOf(EventCalendar.Run run) => int.Parse(run.Row["ID"].Split(',')[0]);

    /// <summary>A season's window opens by a button, while its event runs. Past seasons have neither.</summary>
    static IEnumerable<string> Seasons(HashSet<int> dated)
    {
        Layouts.Open();
        string buttons = string.Concat(Resources.FilesIn("hud", ".xml").Select(File.ReadAllText));
        foreach (var season in Enum.GetValues<KZMEvent>())
        {
            int id = EventHelper.GetEventID(season);
            bool hasWindow = Layouts.Find($"town_{season}".ToLowerInvariant())?.Get<UIPopupSeasonalEvent>() != null;
            bool hasButton = buttons.Contains($"event=\"{season}\"");
            if (hasWindow && hasButton && id == 0) yield return $"EventHelper.GetEventID: it names no event for the season {season}, whose button never shows.";
            if (id > 0 && !hasWindow) yield return $"layouts/purchase: the season {season} has no window, and its button never shows.";
            if (id > 0 && !hasButton) yield return $"hud/specials: no button opens the window of the season {season}.";
            if (id > 0 && !dated.Contains(id)) yield return $"remote/operator/calendar.tsv: the event {id} of the season {season} never runs.";
        }
    }

    /// <summary>What a theme or an island consists of besides its dates. Nobody would miss it before the day on which it begins.</summary>
    static IEnumerable<string> Lacking(List<EventCalendar.Run> dated)
    {
        var all = GameDatabase.Instance;
        all.Initialize();
        string offers = File.ReadAllText(Path.Combine(Resources.Root, "remote", "operator", "offers.json"));
        (string Kind, string Part, Predicate<int> Has)[] parts =
        [
            ("theme", "name in events.tsv", id => all.events.Exists(row => row.id == id)),
            ("theme", "group in theme_achievements.tsv", id => all.theme_achievements.Exists(row => row.id == id)),
            ("theme", "prize in achievements.tsv", id => all.theme_achievements.Find(row => row.id == id) is not { } theme
                || all.achievements.Exists(row => row.id / BadgeAchievementGroup.Size == theme.group_id && EventMissionGroups.IsFinal(row.id))),
            ("theme", "buildings in event_items.tsv", id => all.event_items.Exists(row => row.event_id == id)),
            ("theme", "pieces in event_recipes.tsv", id => all.event_recipes.Exists(row => row.event_id == id)),
            ("theme", "picture in icons/banners", id => Atlas.Main.Has($"banner_{id}")),
            ("island", "name in events.tsv", id => all.events.Exists(row => row.id == id)),
            ("island", "stages in event_upgradablebuildings.tsv", id => all.event_upgradablebuildings.Exists(row => row.event_id == id)),
            ("island", "kind in building/kinds/islands.xml for one of its buildings", id => all.event_upgradablebuildings.Where(row => row.event_id == id)
                .All(row => GameDatabaseSearch.Building(row.event_building) is { } stage && BuildingModels.KindOf(stage).Get<EventSquareWork>() != null)),
            ("island", "materials in event_recipes.tsv", id => all.event_recipes.Exists(row => row.event_id == id)),
            ("sale", "details in offers.json", id => offers.Contains($"\"{id}\"")),
            ("anniversary", "details in offers.json", id => offers.Contains($"\"{id}\"")),
        ];
        return from run in dated.DistinctBy(run => (run.Kind, run.Row["ID"]))
               where run.Kind != "theme" || run.Row.GetInt("Index") > 0
               from part in parts
               where part.Kind == run.Kind && !part.Has(IdOf(run))
               select $"remote/operator/calendar.tsv: the {run.Kind} {IdOf(run)} ({run.Row["Name"]}) has no {part.Part}.";
    }

    /// <summary>What marks the HUD's "Events" must be found behind it, and each button there has its own page.</summary>
    [Check("marks")]
    static IEnumerable<object> Marks()
    {
        // These missions have no rows of ours.
        const string ForHosts = "game_event_960";
        BadgeBuilder.Init();
        var files = Resources.FilesIn("events/buttons", ".xml").ToList();
        string buttons = string.Concat(files.Select(File.ReadAllText));
        var alone = files.Concat(Resources.FilesIn("events/pages", ".xml")).GroupBy(file => Path.GetFileName(file)).Where(pair => pair.Count() < 2);
        return
        [
            .. from mark in BadgeBuilder.Find("game_event")!.childs
               where mark.name != ForHosts && !buttons.Contains($"badge_id=\"{mark.name}\"")
               select $"events/buttons: \"Events\" is marked for '{mark.name}', and no button there shows it.",
            .. alone.Select(file => $"events: {file.Key} stands only in one of buttons and pages, and all behind it would open the wrong page."),
        ];
    }
}
