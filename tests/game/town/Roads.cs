using System.Numerics;
using Engine;
using TOWN;
using TOWN.PATHFINDER;

namespace Game.Tests;

/// <summary>The grid's own path finder, and the mesh of a network of roads.</summary>
public class Roads
{
    /// <summary>A map drawn from south to north: '#' is closed, a digit is a height.</summary>
    static Pathfinder On(params string[] rows)
    {
        var finder = new Pathfinder { Map = new Node[rows[0].Length, rows.Length] };
        for (int y = 0, id = 0; y < rows.Length; y++)
            for (int x = 0; x < rows[y].Length; x++, id++)
                finder.Map[x, y] = new(x, y, char.IsDigit(rows[y][x]) ? (rows[y][x] - '0') * .5f : 0, id, x + .5f, y + .5f, rows[y][x] != '#');
        finder.SetListsSize(finder.Map.Length);
        return finder;
    }

    static string Walk(Pathfinder finder, float x, float z, bool diagonal = false, float from = .5f)
    {
        string way = "";
        finder.FindPath(new(from, 0, from), new(x, 0, z), diagonal, points => way = string.Join(' ', points.Select(p => $"{(int)p.X}{(int)p.Z}")));
        return way;
    }

    [Fact]
    public void Ways_lead_around_walls_and_down_but_not_up_steps() => Cases.Hold(
        (Walk(On("...", ".#.", "..."), 2.5f, .5f), "10 20"),
        (Walk(On("..", ".."), 1.5f, 1.5f, diagonal: true), "11"),
        (Walk(On(".#.", ".#.", "..."), 2.5f, .5f), "01 02 12 22 21 20"),
        (Walk(On("..", "#.", "#."), 1.5f, 2.5f, from: .9f), "11 12"),      // it begins right beside the second point
        (Walk(On(".1."), 2.5f, .5f), ""),
        (Walk(On("21."), 2.5f, .5f), "10 20"),
        (Walk(On(".#.", ".##", ".#."), 2.5f, .5f), ""),
        (Walk(On(".....", "..###", "..###", "..###"), 3.5f, 2.5f), "10 20 30"),       // beside the closed end
        (Walk(On(".."), 9, 9), ""));

    [Fact]
    public void A_road_takes_a_piece_or_two_for_its_neighbours()
    {
        World.Reset();
        var road = new SceneObject("road").Add(new Road { grid = new SceneObject("grid").Add<Grid>() });
        (int, int) Added(int mask)
        {
            var (vertices, corners) = (road._vertices.Count, road._triangles.Count);
            road.AddQuad(default, mask);
            return (road._vertices.Count - vertices, road._triangles.Count - corners);
        }
        Cases.Hold((Added(0), (0, 0)), (Added(5), (8, 12)), (Added(6), (4, 6)), (Added(15), (4, 6)), (Added(16), (0, 0)));
        Assert.Equal(new Vector2(0, 2 / 6f), road._texcoords[8]);       // the piece of mask 6
    }
}
