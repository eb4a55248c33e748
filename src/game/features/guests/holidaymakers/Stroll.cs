using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A soft way that leads back to its beginning: along some tiles on one side and back on the other, so that those who meet pass.
/// Its length is counted in corners, which lie about a tile apart.
/// </summary>
public sealed class Stroll(List<(int X, int Z)> tiles, NavGrid ground, float aside)
{
    readonly Vector2[] _corners = [.. Corners(tiles, ground, aside)];

    public IReadOnlyList<(int X, int Z)> Tiles => tiles;
    public int Length => _corners.Length;

    static IEnumerable<Vector2> Corners(List<(int X, int Z)> tiles, NavGrid ground, float aside)
    {
        for (int i = 0; i < tiles.Count; i++) yield return Corner(i, 1);
        for (int i = tiles.Count - 1; i >= 0; i--) yield return Corner(i, -1);

        Vector2 Corner(int i, int side)
        {
            var way = Middle(Math.Min(i + 1, tiles.Count - 1)) - Middle(Math.Max(i - 1, 0));
            return Middle(i) + Vector2.Normalize(new(way.Y, -way.X)) * aside * side;
        }

        Vector2 Middle(int i) => ground.Middle(tiles[i].X, tiles[i].Z);
    }

    Vector2 this[int corner] => _corners[(corner % Length + Length) % Length];

    /// <summary>Where one is after so many corners, and which way it goes on.</summary>
    public (Vector2 Place, Vector2 Way) At(float done)
    {
        int corner = (int)done;
        float t = done - corner;
        Vector2 before = this[corner - 1], here = this[corner], next = this[corner + 1];
        var place = before * ((1 - t) * (1 - t) / 2) + here * (.5f + t * (1 - t)) + next * (t * t / 2);
        return (place, Vector2.Lerp(here - before, next - here, t));
    }
}
