using System.Numerics;
using Backend;
using Common;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// The pictures that the neighbours enter in the photo contests. They are taken in the towns that a visitor sees: in the evening, of the
/// place where the theme's pieces stand.
/// </summary>
static class Album
{
    const int Width = 480, Height = 360, Quality = 74, Months = 12;
    const float Hour = 19.4f, Distance = 21, Pitch = 22;
    /// <summary>Of each place there is one picture from either side, since several neighbours live in the same kind of town.</summary>
    static readonly float[] Turns = [-66, -24];

    static List<IGrouping<string, Row>> Towns => [.. FileTable.LoadCsvTable(Path.Combine(Resources.Root, "neighbours", "neighbours.tsv")).Rows
        .GroupBy(row => row["Town"]).Where(town => town.Key != "odette")];

    [Word("album", "", "takes the neighbours' pictures for the photo contests anew, where they live")]
    static int Run() =>
        Session.RunAnother("journey", Path.Combine(Session.Project, "src", "sunmere", "shots", "album.journey"), "--offscreen");

    [Check("album")]
    static IEnumerable<object> Missing() =>
        from theme in new EventCalendar(Resources.Root).Runs(DateTime.UnixEpoch)
        where theme.Kind == "theme" && theme.Row.GetInt("Index") > 0
        from town in Towns
        from view in Enumerable.Range(0, ContestRules.Views)
        let name = ContestRules.PictureOf(town.Key, theme.Row.GetInt("ID"), view)
        where !File.Exists(FileOf(name))
        select $"{ContestRules.NeighboursPictures}{name}.webp is missing: {Words.Typed("album")} takes it.";

    [Step("fill the album")]
    static void Fill()
    {
        for (int month = 0; month < Months; month++)
        {
            foreach (var town in Towns)
            {
                VisitSteps.VisitNeighbour(town.First().GetInt("ID"));
                Photograph(town.Key);
            }
            Step.Play("skip 730h");
        }
    }

    static void Photograph(string town)
    {
        SceneTownTimeOfDay.Instance.run = false;
        SceneTownTimeOfDay.value = Hour;
        foreach (var theme in Collection.OfThemes())
        {
            if (SceneTown.Instance.FindBuilding(theme.main_item_id) is not { } piece) continue;
            for (int view = 0; view < ContestRules.Views; view++) Take(piece.Object.WorldPosition, Turns[view], ContestRules.PictureOf(town, theme.id, view));
        }
    }

    static string FileOf(string name) => Path.Combine(Resources.Root, ContestRules.NeighboursPictures, name + ".webp");

    static void Take(Vector3 point, float turn, string name)
    {
        // Twice as fine as the picture is kept.
        using var film = new Texture(name, Width * 2, Height * 2);
        var own = SceneTown.Instance.camera.Value;
        var camera = new SceneObject(name).Add(new Camera { Mask = own.Mask, FieldOfView = own.FieldOfView, Near = 4, Far = 300, Target = film });
        camera.Aim(point + Vector3.UnitY, Distance, turn, Pitch);
        ScreenSteps.Shot("album");
        using (var taken = Snapshot.Of(film))
        using (var kept = taken.Scaled(Width, Height)) File.WriteAllBytes(FileOf(name), kept.ToWebp(Quality));
        camera.Object.Destroy();
    }
}
