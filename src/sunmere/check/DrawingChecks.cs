using Engine;

namespace Sunmere;

static class DrawingChecks
{
    [Check("models")]
    static IEnumerable<object> Models() => ModelChecker.Check();

    [Check("maps")]
    static IEnumerable<object> Maps() => Map.Names.SelectMany(name => Map.Find(name)?.Faults ?? []);

    [Check("effects")]
    static IEnumerable<object> Effects()
    {
        foreach (var file in Resources.FilesIn("effects", ".xml"))
            Resources.Load<SceneObject>(Path.ChangeExtension(Path.GetRelativePath(Resources.Root, file), null));
        return SceneFiles.Faults;
    }
}
