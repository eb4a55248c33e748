using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>Walking in a town as large and as full as one can get: 130 x 130 tiles, three terraces, 300 buildings.</summary>
static class PathBench
{
    const int Side = 130, Buildings = 300, Guests = 30;

    [Bench("paths")]
    static void Run()
    {
        Dice.Seed(1);
        Navigation.Grid = Town();
        var path = new List<Vector2>();
        (Vector2 From, Vector2 To)[] crossings = [(new(0), new(Side)), (new(Side, 0), new(0, Side)), (new(Side / 2, Side), new(Side / 2, 0))];
        double slowest = crossings.Max(ends => Bench.Time(600, () => Cross(Near(ends.From), Near(ends.To), path)).Median);
        Bench.Report("paths.across", slowest, "ms", atMost: 1);

        var guests = Enumerable.Range(0, Guests).Select(_ => Guest()).ToList();
        var frame = Bench.Time(6000, () =>
        {
            foreach (var guest in guests) if (guest.RemainingDistance == 0) guest.Destination = Somewhere();
            World.Step();
        });
        Bench.Report("paths.guests", frame.Median, "ms", atMost: .5);
        Bench.Report("paths.guests.slow", frame.Slow, "ms", atMost: .5);
    }

    static void Cross(Vector2 from, Vector2 to, List<Vector2> path)
    {
        if (Navigation.Find(from, to, path) != PathStatus.Complete) throw new Refusal($"There is no way from {from} to {to}.");
    }

    static Vector2 Near(Vector2 place) => Navigation.Grid.Nearest(place, Side, out var found) ? found : place;
    static Vector3 Somewhere() => Near(new(Dice.Range(0f, Side), Dice.Range(0f, Side))) is var at ? new(at.X, 0, at.Y) : default;

    static NavAgent Guest()
    {
        var figure = Model.Make("guest_ben").Object;
        figure.Add(new Animator { Definition = "guest" }).SetFloat("speed", 1);
        var agent = figure.Add(new NavAgent { Speed = 1 });
        agent.Warp(Somewhere());
        return agent;
    }

    // Buildings stand on plots of 6 x 6, so that none closes a street; stairs cross the edges of the terraces in every fourth one.
    static NavGrid Town()
    {
        var grid = new NavGrid(default, Side, Side);
        for (int z = 0; z < Side; z++)
            for (int x = 0; x < Side; x++)
            {
                bool stairs = z % 48 == 47 && x % 24 == 5;
                grid[x, z] = new(Walkable: true, z / 48 + (stairs ? .5f : 0), Stairs: stairs);
            }
        for (int i = 0; i < Buildings; i++)
        {
            var (left, front, size) = (6 * Dice.Range(0, Side / 6) + 1, 6 * Dice.Range(0, Side / 6) + 1, Dice.Range(2, 5));
            for (int k = 0; k < size * size; k++) grid[left + k % size, front + k / size] = default;
        }
        return grid;
    }
}
