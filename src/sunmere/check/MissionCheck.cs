using TOWN;

namespace Sunmere;

/// <summary>
/// Every mission, goal and achievement can be found and finished, and every level has a whole bingo board.
/// </summary>
static class MissionCheck
{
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
        return [.. lost, .. Deeds(), .. Words(), .. Boards()];
    }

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
