using System.Numerics;

namespace Engine;

/// <summary>Where one can walk in the present town, and how to get there.</summary>
public static class Navigation
{
    static PathFinder? _finder;

    internal static readonly List<NavAgent> Agents = [];

    /// <summary>The ground of the town, which fills it and changes it as buildings come and go.</summary>
    public static NavGrid Grid
    {
        get;
        set
        {
            (field, _finder) = (value, null);
            value.Changed += Tell;
        }
    } = new(default, 0, 0);

    static void Tell(Vector2 place)
    {
        foreach (var agent in Agents) agent.Renew(place);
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
    public static PathStatus Find(Vector2 from, Vector2 to, List<Vector2> path) => (_finder ??= new(Grid)).Find(from, to, path);

    internal static void Reset() => Grid = new(default, 0, 0);
}
