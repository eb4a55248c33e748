using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>Steps about figures and music.</summary>
static class MotionSteps
{
    const float LongWalk = 90;

    [Step("watch _ from _")]
    static void Watch(Vector2 place, float distance) =>
        World.FindAny<Camera>()!.Aim(new(place.X, Navigation.Grid.HeightAt(place), place.Y), distance, yaw: -45);

    [Step("expect _ figures in state _")]
    static void ExpectState(int count, string state) =>
        Journey.Until(() => Figures(animator => animator.State.Is(state)) == count, () => $"{Figures(a => a.State.Is(state))} are", LongWalk);

    /// <summary>At least so many at once, between two terraces and with their legs moving.</summary>
    [Step("expect _ figures on stairs")]
    static void ExpectStairs(int count) => Journey.Until(() => Figures(Climbs) >= count, "they take no stairs", LongWalk);

    [Step("expect music _")]
    static void ExpectMusic(string name)
    {
        var source = BGMManager.Instance.source;
        Journey.Until(() => source is { Playing: true, Volume: > 0 } && source.Clip!.Name.StartsWith(name), () => $"the music is '{source.Clip}'");
    }

    static int Figures(Predicate<Animator> wanted) => World.FindAll<Animator>().FindAll(wanted).Count;

    static bool Climbs(Animator figure)
    {
        var (map, at) = (Ground.Current!.Map!, figure.Object.WorldPosition);
        var (x, z) = map.TileAt(at);
        return map[x, z].Stairs && Math.Abs(at.Y - map.Height(x, z)) < .1f && Math.Abs(figure.Object.FindDeep("LEG_L")!.Rotation.X) > .1f;
    }
}
