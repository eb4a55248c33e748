using System.Numerics;

namespace Engine.Tests;

/// <summary>Ways through mazes against a plain search, and walkers who take them.</summary>
public class Walkers
{
    readonly Random _random = new(5);
    readonly List<Vector2> _path = [];

    public Walkers() => World.Reset();

    /// <summary>Tiles of a map: "#" is blocked, a digit is a terrace, "a" are stairs from 0 to 1, "b" from 1 to 2. The last line lies in the south.</summary>
    static NavGrid Map(params string[] rows)
    {
        var grid = new NavGrid(default, rows[0].Length, rows.Length);
        for (int z = 0; z < rows.Length; z++)
            for (int x = 0; x < rows[z].Length; x++)
            {
                char tile = rows[z][x];
                float height = char.IsDigit(tile) ? (tile - '0') / 2f : char.IsLetter(tile) ? (tile - 'a') / 2f + .25f : 0;
                grid[x, rows.Length - 1 - z] = new(tile != '#', height, Stairs: char.IsLetter(tile));
            }
        return grid;
    }

    static float Length(List<Vector2> path) => path.Zip(path.Skip(1), Vector2.Distance).Sum();

    /// <summary>Steps from tile to neighbour, corners only where both sides are free: the length of the shortest way, or none.</summary>
    static float Plain(NavGrid grid, (int X, int Z) from, (int X, int Z) to)
    {
        var best = new Dictionary<(int, int), float> { [from] = 0 };
        var waiting = new PriorityQueue<(int X, int Z), float>([(from, 0)]);
        while (waiting.TryDequeue(out var at, out float far))
        {
            if (at == to) return far;
            if (far > best[at]) continue;
            for (int dz = -1; dz <= 1; dz++)
                for (int dx = -1; dx <= 1; dx++)
                {
                    var next = (X: at.X + dx, Z: at.Z + dz);
                    if (!Free(at, next) || !Free(at, (next.X, at.Z)) || !Free(at, (at.X, next.Z))
                        || !Free((next.X, at.Z), next) || !Free((at.X, next.Z), next)) continue;
                    float length = far + MathF.Sqrt(dx * dx + dz * dz);
                    if (best.TryGetValue(next, out float known) && known <= length) continue;
                    best[next] = length;
                    waiting.Enqueue(next, length);
                }
        }
        return float.PositiveInfinity;

        bool Free((int X, int Z) a, (int X, int Z) b) =>
            grid[a.X, a.Z].Walkable && grid[b.X, b.Z].Walkable && MathF.Abs(grid[a.X, a.Z].Height - grid[b.X, b.Z].Height) <= NavGrid.Step;
    }

    [Fact]
    public void Ways_through_mazes_are_there_when_a_plain_search_finds_one_and_no_longer()
    {
        double ours = 0, plain = 0;
        int found = 0;
        for (int maze = 0; maze < 40; maze++)
        {
            var grid = new NavGrid(default, 30, 25);
            float blocked = .1f + .35f * _random.NextSingle();
            for (int z = 0; z < 25; z++)
                for (int x = 0; x < 30; x++) grid[x, z] = new(_random.NextSingle() > blocked, x > 14 && maze % 3 == 0 ? z / 4f : 0);
            var finder = new PathFinder(grid);
            for (int n = 0; n < 15; n++)
            {
                (int X, int Z) from = (_random.Next(30), _random.Next(25)), to = (_random.Next(30), _random.Next(25));
                if (!grid[from.X, from.Z].Walkable || !grid[to.X, to.Z].Walkable) continue;
                float wanted = Plain(grid, from, to);
                var status = finder.Find(grid.Middle(from.X, from.Z), grid.Middle(to.X, to.Z), _path);
                Assert.Equal(float.IsFinite(wanted), status == PathStatus.Complete);
                Check(grid);
                if (status != PathStatus.Complete) continue;
                Assert.Equal(grid.Middle(to.X, to.Z), _path[^1]);
                Assert.True(Length(_path) <= wanted * 1.02f + .01f, $"{Length(_path)} for {wanted}");
                (ours, plain, found) = (ours + Length(_path), plain + wanted, found + 1);
            }
        }
        Assert.True(found > 150 && ours < .97 * plain, $"{found} ways, {ours} for {plain}");
    }

    // Looks at the way in small steps, with no thought of tiles in a row.
    void Check(NavGrid grid)
    {
        for (int i = 1; i < _path.Count; i++)
            for (float part = 0; part <= 1; part += .05f)
            {
                var at = Vector2.Lerp(_path[i - 1], _path[i], part);
                for (int k = 0; k < 8; k++)
                {
                    var beside = at + .28f * new Vector2(MathF.Cos(k * .785f), MathF.Sin(k * .785f));
                    Assert.True(grid.IsWalkable(beside), $"{at} is too near to {beside}");
                }
            }
    }

    [Theory]
    [InlineData("1,1 6,1", "....... ..###.. ..###.. .......", "Complete")]
    [InlineData("1,1 6,1", "...#... ...#... ...#...", "Partial")]             // ends at the wall
    [InlineData("0,0 4,0", "00112", "Partial")]                                // terraces without stairs
    [InlineData("0,0 4,0", "0a1b2", "Complete")]
    [InlineData("0,0 1,0", ".##", "Complete")]                                 // beside a counter
    [InlineData("1,0 0,0", ".##", "Invalid")]
    public void Ways_tell_how_far_they_lead(string ends, string rows, string status)
    {
        var grid = Map(rows.Split(' '));
        var at = ends.Split(' ').Select(e => e.Split(',')).Select(e => grid.Middle(int.Parse(e[0]), int.Parse(e[1]))).ToArray();
        Assert.Equal(status, new PathFinder(grid).Find(at[0], at[1], _path).ToString());
    }

    [Fact]
    public void The_nearest_ground_is_found_within_reach_only()
    {
        Navigation.Grid = Map("4######", "#######", "######.");
        Assert.True(Navigation.Nearest(new(2.5f, 9, 2.5f), 2, out var found));
        Assert.Equal(new Vector3(.7f, 2, 2.5f), found);
        Assert.False(Navigation.Nearest(new(3.5f, 9, .5f), .5f, out found));
        Assert.Equal(new Vector3(3.5f, 9, .5f), found);
    }

    static NavAgent Walker(float x, float z) =>
        new SceneObject("walker") { Position = new(x, 0, z) }.Add(new NavAgent { Speed = .8f, AngularSpeed = 360 });

    static int Walk(NavAgent walker, int most = 5000)
    {
        int frames = 0;
        while (walker.RemainingDistance > 0 && frames < most)
        {
            World.Step();
            frames++;
        }
        return frames;
    }

    [Fact]
    public void A_walker_arrives_turns_and_climbs()
    {
        Navigation.Grid = Map("..###2", "..###b", "..###1", "....a1");
        var walker = Walker(.5f, 2.5f);
        walker.Destination = new(5.4f, 0, 3.5f);
        World.Step();
        Assert.Equal(.8f, walker.Velocity.Length(), .001f);
        Assert.InRange(Walk(walker), 680, 740);
        Assert.Equal(new Vector3(5.4f, 1, 3.5f), walker.Object.Position);
        Assert.True(Vector3.Distance(Vector3.UnitZ, walker.Object.Forward) < .2f);
        World.Step();
        Assert.Equal(default, walker.Velocity);
        walker.Enabled = false;
        walker.Destination = new(.5f, 0, .5f);
        Assert.Equal((false, 0f), (walker.OnGround, walker.RemainingDistance));
    }

    [Fact]
    public void Stairs_rise_on_their_own_tile()
    {
        var grid = Map("00a11", "00a11");
        Assert.Equal([0, 0, .25f, .5f, .5f], new[] { 1.9f, 2, 2.5f, 3, 3.1f }.Select(x => grid.HeightAt(new(x, .9f))));
    }

    [Fact]
    public void Who_set_out_together_do_not_walk_as_one()
    {
        Navigation.Grid = Map("............");
        var (first, second) = (Walker(.5f, .5f), Walker(.5f, .5f));
        (first.Priority, first.Destination, second.Destination) = (1, new(11, 0, .5f), new(11, 0, .5f));
        for (int frames = 0; frames < 300; frames++) World.Step();
        Assert.True(Vector3.Distance(first.Object.Position, second.Object.Position) > .3f);
        Walk(second);
        Assert.Equal(11, second.Object.Position.X);
    }

    [Fact]
    public void Only_who_passes_a_new_building_looks_for_another_way()
    {
        Navigation.Grid = Map([.. Enumerable.Repeat(new string('.', 12), 12)]);
        var (through, far, under) = (Walker(.5f, 5.5f), Walker(.5f, .5f), Walker(4.5f, 5.5f));
        foreach (var walker in (NavAgent[])[through, far, under]) walker.Destination = walker.Object.Position + new Vector3(7, 0, 0);
        var resting = Walker(5.5f, 4.5f);
        resting.Stopped = true;
        World.Step();
        for (int i = 0; i < 9; i++) Navigation.Grid[4 + i % 3, 4 + i / 3] = default;
        World.Step();
        Assert.Equal((true, false, true), (through.Stale, far.Stale, under.Stale));
        Assert.True(under.OnGround);
        Assert.True(resting.OnGround);
        while (through.RemainingDistance > 0)
        {
            World.Step();
            Assert.True(through.OnGround);
        }
        Assert.Equal(7.5f, through.Object.Position.X, .001f);
        through.Destination = new(.5f, 0, .5f);
        Assert.False(through.Stale);
    }

    [Fact]
    public void Craft_that_meet_go_round_each_other_and_arrive()
    {
        Navigation.Grid = Map([.. Enumerable.Repeat(new string('.', 12), 12)]);
        var (east, west) = (Walker(1.5f, 5.5f), Walker(9.5f, 5.5f));
        east.KeepsClear = west.KeepsClear = true;
        (east.Destination, west.Destination) = (west.Object.Position, east.Object.Position);
        float nearest = 8;
        for (int frames = 0; east.RemainingDistance + west.RemainingDistance > 0 && frames < 5000; frames++)
        {
            World.Step();
            nearest = MathF.Min(nearest, Vector3.Distance(east.Object.Position, west.Object.Position));
        }
        Assert.True(nearest > .8f);
        Assert.Equal((9.5f, 1.5f), (east.Object.Position.X, west.Object.Position.X));
    }

    [Fact]
    public void Craft_that_give_way_stay_on_the_water()
    {
        Navigation.Grid = Map([.. Enumerable.Repeat("......####....", 3), .. Enumerable.Repeat(new string('.', 14), 6)]);
        var (ahead, behind) = (Walker(2, 5.5f), Walker(1, 5.5f));
        ahead.KeepsClear = behind.KeepsClear = true;
        ahead.Destination = behind.Destination = new(12.5f, 0, 5.5f);
        while (ahead.RemainingDistance > 0)
        {
            World.Step();
            Assert.True(behind.OnGround);
        }
    }

    [Fact]
    public void Craft_without_room_to_give_way_fall_behind()
    {
        Navigation.Grid = Map("............");
        var (ahead, behind) = (Walker(.6f, .5f), Walker(.5f, .5f));
        ahead.KeepsClear = behind.KeepsClear = true;
        ahead.Destination = behind.Destination = new(11, 0, .5f);
        for (int frames = 0; frames < 300; frames++) World.Step();
        Assert.True(Vector3.Distance(ahead.Object.Position, behind.Object.Position) > 1);
        Walk(behind);
        Assert.Equal(11, behind.Object.Position.X);
    }

    /// <summary>A town of blocks with streets between them, closed parcels and walls with gates.</summary>
    NavGrid Town()
    {
        var grid = new NavGrid(default, 130, 130);
        for (int z = 0; z < 130; z++) for (int x = 0; x < 130; x++) grid[x, z] = new(z % 26 != 25 || x % 40 == z % 27);
        for (int n = 0; n < 300; n++)
        {
            var (x, z, size) = (_random.Next(2, 122), _random.Next(2, 122), _random.Next(2, 6));
            for (int i = 0; i < size * size; i++) if ((z + i / size) % 26 is > 1 and < 24) grid[x + i % size, z + i / size] = default;
        }
        return grid;
    }

    [Fact]
    public void Thirty_walkers_allocate_nothing()
    {
        var grid = Navigation.Grid = Town();
        Vector2 Somewhere() => grid.Nearest(new(_random.Next(130), _random.Next(130)), 99, out var at) ? at : default;
        var walkers = Enumerable.Range(0, 30).Select(i => Somewhere() is var at ? Walker(at.X, at.Y) : null!).ToList();
        foreach (var walker in walkers) walker.Destination = Somewhere() is var to ? new(to.X, 0, to.Y) : default;
        for (int i = 0; i < 500; i++) World.Step();
        Assert.Equal(0, Memory.Taken(() =>
        {
            for (int i = 0; i < 60; i++) World.Step();
        }));
        Assert.True(walkers.Count(w => w.RemainingDistance > 0) > 10);
    }
}
