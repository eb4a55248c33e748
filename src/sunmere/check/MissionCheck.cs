using System.Text.RegularExpressions;
using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>
/// Every mission, goal and achievement can be found and finished, and every level has a whole bingo board.
/// </summary>
static partial class MissionCheck
{
    static GameDatabaseImpl Tables => GameDatabase.Instance;

    public static IEnumerable<(string Owner, MissionData.SUBJECT Subject)> Subjects =>
    [
        .. Tables.missions.SelectMany(row => row.subjects.Select(one => ($"missions.tsv: {row.id}", one))),
        .. Tables.achievements.SelectMany(row => row.subjects.Select(one => ($"achievements.tsv: {row.id}", one))),
        .. Goals("mission_dailys", Tables.mission_dailys),
        .. Goals("mission_weeklys", Tables.mission_weeklys),
    ];

    static IEnumerable<(string, MissionData.SUBJECT)> Goals(string table, List<DailyMissionData> rows) =>
        rows.SelectMany(row => row.subjects.Select(one => ($"{table}.tsv: {row.id}", (MissionData.SUBJECT)one)));

    [Check("missions")]
    static IEnumerable<object> Run()
    {
        Tables.Initialize();
        return [.. Lost(), .. Deeds(), .. Unsent(), .. Words(), .. Boards()];
    }

    /// <summary>Each "Go" has a way: of goals, of missions that ask for one, of the tasks of clans and events, and of the events' pages.</summary>
    static IEnumerable<string> Lost()
    {
        var always = Tables.missions.Where(row => row.type is MissionData.TYPE.CLAN or MissionData.TYPE.EVENT).SelectMany(row => row.subjects).ToHashSet();
        var shown = Subjects.Where(one => one.Subject.short_cut > 0 || always.Contains(one.Subject))
            .Concat(Sources.InLayouts(ShortcutNamed).Select(place =>
                (Owner: $"{place.File}:{place.Line}", new MissionData.SUBJECT { behaviour = Enum.Parse<GameEvent.BEHAVIOUR>(place.Text) })));
        return shown.Where(one => !MissionShortcuts.Leads(one.Item2)).Select(one => $"{one.Owner}: the shortcut of {one.Item2.behaviour} leads nowhere");
    }

    [GeneratedRegex(@"short_cut_behaviour=""(?<name>\w+)""")]
    private static partial Regex ShortcutNamed { get; }

    /// <summary>Some events are sent for certain things only, and what counts them must name one of these.</summary>
    static IEnumerable<string> Unsent() =>
        from one in Subjects
        where !IsSent(one.Subject)
        select $"{one.Owner}: counts {one.Subject.behaviour}, which nothing sends for {(one.Subject.target > 0 ? $"{one.Subject.target}" : "anything")}";

    static bool IsSent(MissionData.SUBJECT subject) => subject.behaviour switch
    {
        RECIPE_OBTAIN or PRODUCT_OBTAIN or FISH_OBTAIN or MATERIAL_OBTAIN or FIREWORKS_OBTAIN =>
            Tables.items.Exists(item => item.view && (subject.target < 1 || item.id == subject.target) && GameEventReceive.KindObtained(item) == subject.behaviour),
        CHAPTER_NPC_ORDER_RESPONSE => TakesOrders(subject.target),
        DUCK_REWARD_OBTAIN => Islands.All(island => SendsItself(island, subject.behaviour)),
        _ => true,
    };

    /// <summary>Plays what the story notes about its characters up to a character's first errand.</summary>
    static bool TakesOrders(int islander)
    {
        var known = new USER.NPC("check");
        foreach (int first in (int[])[SceneTownNpc.LinaId, SceneTownNpc.GeroldId]) known.SetIndex(first, 1);
        foreach (var row in Tables.chapter.Where(row => row.behaviour == CHAPTER_BEHAVIOUR.NPC_LOCATION)) known.SetIndex(row.target, row.value);
        known.SetOrder(islander, 1);
        return known.GetOrder(islander) == 1;
    }

    /// <summary>The kinds of buildings on the event square, of which each player sees one at a time.</summary>
    static IEnumerable<string> Islands => Tables.event_upgradablebuildings.Select(stage => GameDatabaseSearch.Building(stage.event_building)!)
        .Select(building => BuildingModels.KindOf(building).Get<BuildingWork>()!.GetType().Name).Distinct();

    // By its work or by its window, which are named alike.
    static bool SendsItself(string work, GameEvent.BEHAVIOUR kind) => Sources.Code
        .Where(file => Path.GetFileName(file).Split('.')[0] is var name && (name == work || name == work.Replace("BuildingWork", "UIPopup")))
        .Any(file => File.ReadAllText(file).Contains($"{kind}"));

    static IEnumerable<string> Deeds() =>
        Subjects.DistinctBy(one => one.Subject.behaviour).Where(one => !MetCheck.SentEvents.Contains($"{one.Subject.behaviour}"))
            .Select(one => $"{one.Owner}: nothing publishes {one.Subject.behaviour}");

    static IEnumerable<string> Words() =>
        from same in Subjects.GroupBy(one => one.Subject.title)
        let other = same.FirstOrDefault(one => one.Subject.behaviour != same.First().Subject.behaviour)
        where other.Subject != null
        select $"{other.Owner}: \"{same.Key}\" counts {other.Subject.behaviour}, but {same.First().Subject.behaviour} elsewhere";

    static IEnumerable<string> Boards() =>
        from level in Tables.player_ranks.Select(row => row.rank)
        where BingoDraw.RowsFor(level).Count() != BuildingWorkDaily.Blocks
            || BingoDraw.Rewards(level).Count != BuildingWorkDaily.Lines
        select $"mission_bingo.tsv, reward_bingo.tsv: level {level} does not get nine blocks and six rewards";
}
