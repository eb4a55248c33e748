using System.Numerics;

namespace Engine;

/// <summary>Where one can walk in the present town, and how to get there.</summary>
public static class Navigation
{
    internal static readonly List<NavAgent> Agents = [];

    /// <summary>The ground of the town, which fills it and changes it as buildings come and go.</summary>
    public static NavGrid Grid { get; set => field = Watch(value); } = new(default, 0, 0);

    /// <summary>From now on the agents on this grid look for other ways when it changes.</summary>
    public static NavGrid Watch(NavGrid grid)
    {
        grid.Changed += place =>
        {
            foreach (var agent in Agents)
                if (agent.Grid == grid) agent.Renew(place);
        };
        return grid;
    }

    /// <summary>The nearest place to walk on within a distance over the ground; else false, and the place that was given.</summary>
    public static bool Nearest(Vector3 place, float reach, out Vector3 found)
    {
        found = place;
        if (!Grid.Nearest(new(place.X, place.Z), reach, out var at)) return false;
        found = new(at.X, Grid.HeightAt(at), at.Y);
        return true;
    }

    /// <summary>Fills the list with the corners of the way over the ground (x, z).</summary>
    public static PathStatus Find(Vector2 from, Vector2 to, List<Vector2> path) => Grid.Finder.Find(from, to, path);

    internal static void Reset() => Grid = new(default, 0, 0);
}
