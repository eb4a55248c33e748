using System.Text.RegularExpressions;
using Engine;
using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>
/// Every mission, goal and achievement can be found and finished, and every level has a whole bingo board.
/// </summary>
static partial class MissionCheck
{
    /// <summary>
    /// The deeds of features, by the screen that comes with each. Until that is built they are only reported.
    /// </summary>
    static readonly Dictionary<string, GameEvent.BEHAVIOUR[]> DeedsOfScreens = new()
    {
        ["town_guest"] = [SERVICE_START],
        ["town_airport5"] = [AIRPORT_COMPLETE],
        ["town_heliport"] = [HELIPORT_VIP_COMPLETE],
        ["town_fishing"] = [FISHING_START],
        ["town_cruise"] = [CRUISE_FULL_BOX_SEND],
        ["town_mine"] = [MINE_DISTANCE],
        ["town_market2"] = [NEWSTAND_REGISTER, NEWSTAND_BUY],
        ["town_alchemy_shop"] = [ALCHEMY_PLAY, ALCHEMYSHOP_BUY],
        ["town_cave"] = [TREASURECAVE_SELECT_AREA],
        ["town_landmark"] = [LANDMARK_COMPLETE_COUNT],
        ["town_friends"] = [HEART_SEND_TO_FRIEND, HELP_FRIEND_AIRPORT],
        ["town_club_mission"] = [CLUB_MISSION_TASK_COMPLETE],
        ["town_mileage_shard_store"] = [BUILDING_OBTAIN_FROM_SHARD],
    };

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
        return [.. lost, .. Unpublished(awaited: false), .. Boards()];
    }

    [Check("missions-waiting", ByName = true)]
    static IEnumerable<object> Waiting()
    {
        Tables.Initialize();
        return Unpublished(awaited: true);
    }

    static IEnumerable<string> Unpublished(bool awaited)
    {
        var published = Sources.InCode(KindNamed)
            .Where(place => !Catalogues.Any(Path.GetFileName(place.File).StartsWith))
            .Select(place => place.Text).ToHashSet();
        var built = Resources.FilesIn("layouts", ".xml").Select(Path.GetFileNameWithoutExtension).ToHashSet();
        var toCome = DeedsOfScreens.Where(feature => !built.Contains(feature.Key)).SelectMany(feature => feature.Value);
        return Subjects.Where(one => !published.Contains($"{one.Subject.behaviour}"))
            .Where(one => toCome.Contains(one.Subject.behaviour) == awaited)
            .Select(one => $"{one.Owner}: nothing publishes {one.Subject.behaviour}");
    }

    static IEnumerable<string> Boards() =>
        from level in Tables.player_ranks.Select(row => row.rank)
        where BingoDraw.RowsFor(level).Count() != BuildingWorkDaily.Blocks
            || BingoDraw.Rewards(level).Count != BuildingWorkDaily.Lines
        select $"mission_bingo.tsv, reward_bingo.tsv: level {level} does not get nine blocks and six rewards";
}
