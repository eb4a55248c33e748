using Engine;

namespace Sunmere;

static class DrawingChecks
{
    [Check("models")]
    static IEnumerable<object> Models() => ModelChecker.Check();

    [Check("maps")]
    static IEnumerable<object> Maps() => Map.Names.SelectMany(name => Map.Find(name)?.Faults ?? []);
}
