using Engine;

namespace Sunmere;

static class MotionCheck
{
    [Check("motion")]
    static IEnumerable<object> Run() => MotionFiles.Faults;
}
