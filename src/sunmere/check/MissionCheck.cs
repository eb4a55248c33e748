using System.Text.RegularExpressions;
using TOWN;

namespace Sunmere;

/// <summary>
/// Every mission, goal and achievement can be found and finished, and every level has a whole bingo board.
/// </summary>
static partial class MissionCheck
{
    /// <summary>Files that name every kind without sending any.</summary>
    static readonly string[] Catalogues =
        ["GameEvent.Behaviour", "MissionHelper", "MissionShortcuts", "Economy", "UIPopupItemDetail"];

    // A kind on a line that does not merely listen for it.
    [GeneratedRegex(@"(?<!(Receive\(|case |behaviour (==|is)).*)\b(?<name>[A-Z][A-Z_]{3,})\b")]
    private static partial Regex KindNamed { get; }

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    static IEnumerable<(string Owner, MissionData.SUBJECT Subject)> Subjects =>
    [
        .. Tables.missions.SelectMany(row => row.subjects.Select(one => ($"missions.tsv: {row.id}", one))),
        .. Tables.achievements.SelectMany(row => row.subjects.Select(one => ($"achievements.tsv: {row.id}", one))),
        .. Tables.mission_dailys.SelectMany(row =>
            row.subjects.Select(one => ($"mission_dailys.tsv: {row.id}", (MissionData.SUBJECT)one))),
    ];

    [Check("missions")]
    static IEnumerable<object> Run()
    {
        Tables.Initialize();
        var lost = Subjects.Where(one => one.Subject.short_cut > 0 && !MissionShortcuts.Leads(one.Subject))
            .Select(one => $"{one.Owner}: the shortcut of {one.Subject.behaviour} leads nowhere");
        return [.. lost, .. Deeds(), .. Boards()];
    }

    static IEnumerable<string> Deeds()
    {
        var published = Sources.InCode(KindNamed)
            .Where(place => !Catalogues.Any(Path.GetFileName(place.File).StartsWith))
            .Select(place => place.Text).ToHashSet();
        return Subjects.DistinctBy(one => one.Subject.behaviour).Where(one => !published.Contains($"{one.Subject.behaviour}"))
            .Select(one => $"{one.Owner}: nothing publishes {one.Subject.behaviour}");
    }

    static IEnumerable<string> Boards() =>
        from level in Tables.player_ranks.Select(row => row.rank)
        where BingoDraw.RowsFor(level).Count() != BuildingWorkDaily.Blocks
            || BingoDraw.Rewards(level).Count != BuildingWorkDaily.Lines
        select $"mission_bingo.tsv, reward_bingo.tsv: level {level} does not get nine blocks and six rewards";
}
