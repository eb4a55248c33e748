using System.Numerics;
using Engine;
using MazeGenerator;
using TOWN;
using static TOWN.ServiceSlotBumperCar;

namespace Game.Tests;

/// <summary>The rules of the attractions that a journey cannot see.</summary>
public class Attractions
{
    public Attractions() => World.Reset();

    static Collider Wall(float x) => new SceneObject("wall") { Position = Vector3.UnitX * x }
        .Add(new BoxCollider { Role = ColliderRole.Solid });

    [Fact]
    public void A_driver_pushes_free_only_from_what_it_has_just_turned_away_from()
    {
        var body = new SceneObject("car").Add<Rigidbody>();
        var driver = new BumperDriver();
        driver.TakeTheWheel(body);
        var script = new BehaviourTree(driver.Behaviour(brakes: true));
        Collider east = Wall(1), west = Wall(-1);

        Assert.Equal(STATE.COLLISION, Bump(west));
        RunUntil(STATE.ROTATE);
        Assert.False(driver.Bump(west));
        RunUntil(STATE.MOVE);
        Assert.InRange(MathF.Abs(body.Spin), 3, 4);
        Assert.Equal(STATE.COLLISION, Bump(east));
        RunUntil(STATE.MOVE);
        Assert.Equal(STATE.STUCK_JAMMING, Bump(east));
        Assert.Equal(-2.5f, body.Velocity.X, .01f);
        RunUntil(STATE.MOVE);
        Assert.Equal(STATE.COLLISION, Bump(east));

        STATE Bump(Collider wall)
        {
            Assert.True(driver.Bump(wall));
            return driver.state;
        }

        void RunUntil(STATE state)
        {
            for (int frame = 0; frame < 200 && driver.state != state; frame++)
            {
                World.Step();
                script.Tick();
            }
            Assert.Equal(state, driver.state);
        }
    }

    [Fact]
    public void A_car_without_walls_is_fetched_back()
    {
        var car = new SceneObject("car");
        car.Add<Rigidbody>();
        car.Add(new ServiceBumperCarPlayer { guest_animator = car.Add<Animator>(), driver = { steer = 0 } });
        var distances = Enumerable.Range(0, 300).Select(_ =>
        {
            World.Step();
            return car.Position.Z;
        }).ToList();
        Assert.InRange(distances.Max(), 4.9f, 5.1f);
        Assert.Contains(distances.Zip(distances.Skip(1)), step => step.Second < step.First - 4);
    }

    [Fact]
    public void A_car_drives_on_only_when_its_building_has_been_put_down()
    {
        var arena = new SceneObject("arena").Add<Building>();
        var car = new SceneObject("car", arena.Object);
        car.Add<Rigidbody>();
        car.Add(new ServiceBumperCarPlayer { guest_animator = car.Add<Animator>() });
        Assert.Equal(0, Drive());
        arena.Landed = true;
        Assert.InRange(Drive(), .5f, 5);

        float Drive()
        {
            for (int frame = 0; frame < 60; frame++) World.Step();
            return car.Position.Length();
        }
    }

    [Fact]
    public void Only_free_places_of_a_pool_are_handed_out()
    {
        ServiceNode[] places = [.. Enumerable.Range(0, 3).Select(_ => new SceneObject().Add<ServiceNode>())];
        places[0].nexts = [places[1], places[2]];
        var pool = new SceneObject().Add(new ServiceNodes { nodes = places });
        var swimmer = new SceneObject().Add<ServiceSlotSwim>();
        pool.Use(0, swimmer);
        pool.Use(1, swimmer);
        Assert.All(Enumerable.Range(0, 20), _ => Assert.Equal((2, 2), (pool.SelectNode(), pool.SelectNextNode(0))));
        pool.Use(2, swimmer);
        Assert.Equal([-1, -1, -1], new[] { pool.SelectNode(), pool.SelectNextNode(0), pool.SelectNextNode(-1) });
    }

    [Theory, InlineData(8, 8), InlineData(3, 7), InlineData(5, 1)]
    public void Each_maze_has_one_way_to_every_tile(int rows, int columns)
    {
        var template = new SceneObject("tile");
        SceneObject Hedge() => new SceneObject("wall", template).Add<Model>().Object;
        var tile = new Tile { leftWall = Hedge(), upperWall = Hedge(), rightWall = Hedge(), lowerWall = Hedge() };
        var maze = new SceneObject().Add(new Generator { tile = template.Add(tile), row = rows, col = columns });
        maze.GenerateMaze();

        List<Tile> reached = [maze.Start!];
        for (int i = 0; i < reached.Count; i++) reached.AddRange([.. Beyond(reached[i]).Except(reached)]);
        Assert.Equal(rows * columns, reached.Count);
        Assert.Equal(2 * (rows * columns - 1), maze.matrix.Sum(each => Beyond(each).Count()));
        Assert.All(maze.matrix, each => Assert.All(Beyond(each),
            next => Assert.Equal(1, Vector3.Distance(each.Object.Position, next.Object.Position))));

        static IEnumerable<Tile> Beyond(Tile from) => Enumerable.Range(0, Tile.Directions)
            .Where(side => from.IsOpen(side, true)).Select(side => from.GetNeighbour(side, true)!);
    }
}
