using System.Xml;
using System.Xml.Linq;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The XML files that are no screens, built without waking anything, and the drawings.</summary>
static class SceneCheck
{
    static readonly string[] Folders = ["scenes", "system", "building", "ui", "effects", "attractions", "character", "npc", "etc"];

    [Check("scenes")]
    static IEnumerable<object> Scenes()
    {
        foreach (var file in Folders.SelectMany(folder => Resources.FilesIn(folder, ".xml")))
        {
            var path = Path.ChangeExtension(Path.GetRelativePath(Resources.Root, file), null);
            if (Resources.Load<Asset>(path) == null) SceneFiles.Place(path, Scene.Prepare(path));
        }
        return SceneFiles.Faults;
    }

    /// <summary>A tap on a ruin without these words, or without a kind of its own, would do nothing.</summary>
    [Check("ruins")]
    static IEnumerable<object> Ruins()
    {
        foreach (var ruin in GameDatabase.Instance.building_systems.Where(building => building.products.Count > 0))
        {
            var kind = BuildingModels.KindOf(ruin).Get<BuildingWork>();
            if (kind is not (BuildingWorkRepair or BuildingWorkFreeRepair)) yield return $"building/kinds/repairs.xml: nothing there mends {ruin.name} ({ruin.id}).";
            if (kind is BuildingWorkRepair { preview: true } && !GameDatabase.Instance.building_preview.Exists(row => row.id == ruin.id))
                yield return $"tables/building_preview.tsv: there is no row {ruin.id} that tells what {ruin.name} will be.";
        }
    }

    [Check("pictures")]
    static IEnumerable<object> Pictures()
    {
        var faults = new List<Fault>();
        foreach (var file in Resources.FilesIn("icons", ".svg").Concat(Resources.FilesIn("frames", ".svg")))
        {
            try { XDocument.Load(file); }
            catch (XmlException e) { faults.Add(new(Path.GetRelativePath(Resources.Root, file), e.LineNumber, "", e.Message)); }
        }
        return faults.Concat(Aliases());
    }

    /// <summary>Names that stand for two pictures, of which the game would silently show one.</summary>
    static IEnumerable<Fault> Aliases()
    {
        const string File = "icons/aliases.tsv";
        var taken = Resources.FilesIn("icons", ".svg").Concat(Resources.FilesIn("frames", ".svg"))
            .Select(file => Path.GetFileNameWithoutExtension(file)).ToHashSet();
        foreach (var (index, line) in System.IO.File.ReadLines(Path.Combine(Resources.Root, File)).Index())
            foreach (var name in line.Split('\t').Skip(1).Where(name => !taken.Add(name)))
                yield return new(File, index + 1, "", $"'{name}' is already the name of a picture");
    }
}
