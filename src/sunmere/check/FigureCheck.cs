using System.Globalization;
using System.Text.RegularExpressions;
using Common;
using Engine;

namespace Sunmere;

/// <summary>
/// A number that the text of a mission, a goal, an achievement or a bonus names is the one that its table counts or gives, in each
/// language.
/// </summary>
static partial class FigureCheck
{
    // "1,000", but not the place of a number that the game puts in: "{0}%".
    [GeneratedRegex(@"(?<!\{)\d[\d,]*")]
    private static partial Regex Figure { get; }

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    /// <summary>Texts with the numbers of which they may name one. "Reach level 12" counts a single event whose target is 12.</summary>
    static IEnumerable<(int Text, int[] Numbers)> Told =>
    [
        .. MissionCheck.Subjects.Select(one => (one.Subject.title_id, NumbersOf(one.Subject))),
        .. Tables.buffs.Select(buff => (buff.desc_id, (int[])[buff.value])),
    ];

    // The player sees what the barn holds, and nowhere its level.
    static int[] NumbersOf(MissionData.SUBJECT goal) => goal.behaviour == GameEvent.BEHAVIOUR.STORAGE_UPGRADE
        ? [Tables.barn_storage.Find(step => step.level == goal.target)?.capacity ?? 0]
        : [goal.count, goal.target];

    [Check("figures")]
    static IEnumerable<object> Run()
    {
        Tables.Initialize();
        var texts = Resources.FilesIn("texts", ".tsv").Where(file => Path.GetFileName(file).StartsWith("String_"))
            .SelectMany(file => FileTable.LoadCsvTable(file).Rows).ToLookup(row => row.GetInt("ID"));
        return from told in Told
               from row in texts[told.Text]
               from text in row.Cells.Skip(1)
               let named = Figure.Matches(text).Select(figure => int.Parse(figure.Value, NumberStyles.AllowThousands, CultureInfo.InvariantCulture))
               where named.Any() && !named.Intersect(told.Numbers).Any()
               select row.Fault($"\"{text}\" does not name {told.Numbers[0]}, the number in its table");
    }
}
