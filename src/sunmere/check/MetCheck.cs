using System.Text.RegularExpressions;
using Backend;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// Nothing is built that no player meets: every table that the game reads has a row, every kind of building stands somewhere, every kind of
/// story step has a row, and every event that something waits for is sent. <see cref="Meant"/> names what is as it should be all the same.
/// </summary>
static partial class MetCheck
{
    static readonly (string Why, string[] Names)[] Meant =
    [
        ("Other kinds are built on it.",
        [
            "BuildingWorkFactoryBase", "BuildingWorkField", "BuildingWorkNeighbor", "BuildingWorkProxy", "BuildingWorkRentalService",
            "BuildingWorkRepair", "BuildingWorkServiceBase", "BuildingWorkServiceOrder", "BuildingWorkStorage",
        ]),
        ("It stands around any building while that is built.", ["BuildingWorkInstall", "BuildingWorkComplete"]),
        ("It is only a picture, in shops and guides.", ["50001", "50031"]),
        ("Something newer has taken its place.",
        [
            "BuildingWorkGuild", "BuildingWorkCloverShop", "BuildingWorkProductCore", "BuildingWorkAirport", "BUILDING_REPAIR",
            "building_blueprints", "POPUP_BLUEPRINT_OPEN", "quest",
        ]),
        ("It differs from others by its name alone.",
        [
            "BuildingWorkCulture", "BuildingWorkFishery", "BuildingWorkField2", "BuildingWorkRecipeStorage", "BuildingWorkSushiStorage",
            "BuildingWorkRestaurant", "BuildingWorkSpecial", "BuildingWorkInn", "BuildingWorkMaterialFactory", "BuildingWorkPlay",
            "BuildingWorkSpecialService",
        ]),
        ("Every lesson runs in full.", ["tutorial_skips"]),
        ("Islanders cannot be hired, so none has a workplace.", ["npc_slot"]),
        ("A lesson or the story explains it, so no guide opens by itself.",
        [
            "GUIDE_AIRPORT", "GUIDE_ROOM_SERVICE", "GUIDE_MARKET", "GUIDE_EXCHANGE", "GUIDE_MINE", "GUIDE_DECO", "GUIDE_BROKEN", "GUIDE_BUILDING_SERVICE",
        ]),
        ("The port itself tells that a boat is back.", ["FISHING_COMPLETE"]),
        ("It is named only to be left out.", ["RECORD_UPDATE"]),
        ("By its own rules it would do nothing for the player.",
        [
            "BuildingWorkRecipeResearch", "BuildingWorkLaboratory", "BuildingWorkTavern", "BuildingWorkAreaLock", "BuildingWorkNPCHire",
            "BuildingWorkDuckIsland", "BuildingWorkEventBoard",
        ]),
        ("It seats guests and earns nothing; the hedge maze is the one of its like.", ["BuildingWorkService", "BuildingWorkServiceDecorator"]),
        ("It would be a second door to the goods shop.", ["BuildingWorkTrade", "BuildingWorkMarket"]),
    ];

    /// <summary>Files that name every kind of event without sending any.</summary>
    static readonly string[] Catalogues = ["GameEvent.Behaviour", "MissionHelper", "MissionShortcuts", "Economy", "UIPopupItemDetail"];

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    [Check("met")]
    static IEnumerable<object> Run()
    {
        Layouts.Open();
        Tables.Initialize();
        List<(string Name, string Fault)> unmet =
            [.. EmptyTables(), .. UnusedKinds(), .. UnplacedBuildings(), .. UnsoldPackages(), .. UnusedSteps(), .. UnsentEvents()];
        var named = Meant.SelectMany(entry => entry.Names).ToHashSet();
        return
        [
            .. unmet.Where(one => !named.Contains(one.Name)).Select(one => $"{one.Name}: {one.Fault}"),
            .. named.Where(name => !unmet.Exists(one => one.Name == name))
                .Select(name => $"{name}: a player meets it now, so it need not be named in MetCheck"),
        ];
    }

    // The code that runs for a player: the older forms stand in folders of their own, and the tables' own code reads each of them.
    static string Code => field ??= CodeOf(file => !Path.GetDirectoryName(file)!.Split(Path.DirectorySeparatorChar).Any(folder => folder is "older" or "data"));

    static string CodeOf(Predicate<string> counts) =>
        string.Join('\n', Sources.Code.Where(file => counts(file)).Select(File.ReadAllText));

    static IEnumerable<(string, string)> EmptyTables()
    {
        var lists = typeof(GameDatabaseImpl).GetFields()
            .Where(field => field.FieldType.IsGenericType && field.FieldType.GetGenericTypeDefinition() == typeof(List<>))
            .Select(field => (field.Name, Record: field.FieldType.GenericTypeArguments[0], Rows: (System.Collections.ICollection)field.GetValue(Tables)!))
            .ToList();
        return from list in lists
               where list.Rows.Count == 0
               // A table is also read by its records, where no other table has the like.
               let alone = lists.Count(other => other.Record.IsAssignableTo(list.Record)) == 1
               where Regex.IsMatch(Code, $@"\b(Instance|[Tt]ables|all)\.{list.Name}\b") || alone && Regex.IsMatch(Code, $@"\b{list.Record.Name}\b")
               select (list.Name, "the game reads this table, and it has no row");
    }

    static IEnumerable<(string, string)> UnusedKinds()
    {
        var used = Tables.buildings.Select(BuildingModels.KindOf).Distinct()
            .SelectMany(kind => kind.GetAllBelow<BuildingWork>(inactive: true)).Select(work => work.GetType().Name)
            .Concat(Sources.InLayouts(KindPlaced).Select(kind => kind.Text)).ToHashSet();
        return from type in typeof(BuildingWork).Assembly.GetTypes()
               where !type.IsAbstract && (type.IsAssignableTo(typeof(BuildingWork)) || type.IsSubclassOf(typeof(BuildingSlot)))
               let name = type.Name.Split('`')[0]
               where !used.Contains(name)
               select (name, "no building is of this kind");
    }

    /// <summary>The town's own buildings are not for sale: a scene, a repair, an event or a subscription brings them.</summary>
    static IEnumerable<(string, string)> UnplacedBuildings()
    {
        var events = new EventCalendar(Resources.Root).Runs(new(2027, 1, 1)).Where(run => run.Kind == "island")
            .Select(run => int.Parse(run.Row["ID"])).ToHashSet();
        HashSet<int> placed =
        [
            .. Sources.InLayouts(BuildingPlaced).Select(place => int.Parse(place.Text)),
            .. Tables.event_upgradablebuildings.Where(stage => events.Contains(stage.event_id)).Select(stage => stage.event_building),
            .. Tables.subscribe_packages.SelectMany(package => package.values).Select(item => item.id),
        ];
        placed.UnionWith([.. Tables.building_systems.Where(ruin => placed.Contains(ruin.id)).SelectMany(ruin => ruin.products)]);
        return from building in Tables.building_systems
               where !building.view && !placed.Contains(building.id)
               select ($"{building.id}", $"nothing brings the building '{building.name}' to a town");
    }

    static IEnumerable<(string, string)> UnsoldPackages()
    {
        var sold = new EventCalendar(Resources.Root).Runs(new(2027, 1, 1)).Where(run => run.Kind is "package" or "bundle")
            .SelectMany(run => run.Row["ID"].Split(',')).ToHashSet();
        return from package in Tables.event_packages.Concat(Tables.event_bundle_packages)
               where !sold.Contains($"{package.id}")
               select ($"{package.id}", "no row of calendar.tsv has this package on sale");
    }

    [GeneratedRegex(@"class=""(?:[\w.]+\.)?(?<name>\w+)"" ID=""")]
    private static partial Regex KindPlaced { get; }

    [GeneratedRegex(@"class=""[\w.]+"" ID=""(?<name>\d+)""")]
    private static partial Regex BuildingPlaced { get; }

    static IEnumerable<(string, string)> UnusedSteps() =>
        from step in Enum.GetValues<CHAPTER_BEHAVIOUR>()
        where !Tables.chapter.Exists(row => row.behaviour == step)
        select ($"{step}", "no row of chapter.tsv is of this kind");

    // What merely listens for kinds of events: a subscription, a lesson or a guide, an arm of a switch, a comparison.
    [GeneratedRegex(@"(?:Receive|TriggerSetting)\((?:[^()]|\([^()]*\))*\)|\bcase [^:]*:|\bbehaviour (?:==|is) [^;&|)]*|//.*")]
    private static partial Regex Listening { get; }

    [GeneratedRegex(@"\b[A-Z][A-Z_0-9]+\b")]
    private static partial Regex KindNamed { get; }

    /// <summary>The kinds of events that some code names other than to listen for them.</summary>
    internal static HashSet<string> SentEvents => field ??= KindsIn(Listening.Replace(CodeOf(file => !Catalogues.Any(Path.GetFileName(file).StartsWith)), ""));

    static HashSet<string> KindsIn(string code) => [.. KindNamed.Matches(code).Select(match => match.Value)];

    static IEnumerable<(string, string)> UnsentEvents()
    {
        var awaited = KindsIn(string.Concat(Listening.Matches(Code).Select(match => match.Value).Where(text => !text.StartsWith("//"))));
        return from kind in Enum.GetNames<GameEvent.BEHAVIOUR>()
               where awaited.Contains(kind) && !SentEvents.Contains(kind)
               select (kind, "something waits for this event, and nothing sends it");
    }
}
