using System.Numerics;
using Engine;
using TOWN;

namespace Game.Tests;

/// <summary>Where the people who are only there for the eye may be.</summary>
public sealed class Holidays : IDisposable
{
    const string Island = """
        ground
          1111111111111111111111
          0000000000000000000000
          0000000000000000000000
          ......................
          ......................
          ~~~~~~~~~~~~~~~~~~~~~~
        cover
          ....x......x......x...
          ......^.......^.......
          pppppppppppppppppppppp
          ......................
          ......................
          ......................
        parcels w=2
          ......................
          ......................
          ....................ww
          ....................ww
          ....................ww
          ......................
        """;

    public Holidays() => World.Reset();
    public void Dispose() => World.Reset();

    [Fact]
    public void They_keep_to_open_ground_and_leave_what_is_built()
    {
        var map = new Map("island.map", Island);
        new SceneObject("ground").Add(new Ground { Map = map }).SetWild(2, true);
        var ground = Navigation.Grid = map.MakeNavGrid();
        var crowd = new SceneObject("holidaymakers").Add(new Crowd { Looks = ["a", "b"] });
        crowd.Object.Add(new Holidaymakers { crowd = crowd, dressed = 1, Wanted = 99 });
        Watch(seconds: 20);
        int count = crowd.People.Count;
        Assert.InRange(count, 8, 98);       // as many as there is room for

        for (int x = 3; x < 10; x++) ground[x, 3] = ground[x, 3] with { Walkable = false };
        for (int frame = 0; frame < 240; frame++)       // time to go elsewhere, unseen
        {
            var before = crowd.People.ToArray();
            World.Step();
            Assert.Equal(count, crowd.People.Count);
            foreach (var (was, now) in before.Zip(crowd.People))
                Assert.True(MathF.Min(was.Shown, now.Shown) < .05f && MathF.Max(was.Shown, now.Shown) < .1f || Vector3.Distance(was.Place, now.Place) < .5f, $"{was} became {now}");
        }
        Watch(seconds: 20);

        void Watch(int seconds)
        {
            for (int frame = 0; frame < seconds * 60; frame++)
            {
                World.Step();
                foreach (var person in crowd.People)
                {
                    var place = new Vector2(person.Place.X, person.Place.Z);
                    Assert.True(ground.IsWalkable(place) && map[(int)place.X, (int)place.Y].Parcel != 2, $"somebody is at {place}");
                }
            }
        }
    }

    [Fact]
    public void Nobody_walks_over_a_sunbather()
    {
        var map = new Map("island.map", Island);
        var crowd = Fill(map, wanted: 16);
        for (int frame = 0; frame < 20 * 60; frame++)
        {
            World.Step();
            foreach (var lying in crowd.People.Where(person => person.Posture == Posture.Lying))
                Assert.DoesNotContain(crowd.People, other => other.Posture == Posture.Standing && Vector3.Distance(other.Place, lying.Place) < .5f);
        }
    }

    /// <summary>An island and those who will come to it with the next steps.</summary>
    static Crowd Fill(Map map, int wanted)
    {
        new SceneObject("ground").Add(new Ground { Map = map });
        Navigation.Grid = map.MakeNavGrid();
        var crowd = new SceneObject("holidaymakers").Add(new Crowd { Looks = ["a", "b"] });
        crowd.Object.Add(new Holidaymakers { crowd = crowd, dressed = 1, Wanted = wanted });
        return crowd;
    }

    static string Rows(int count, char tile) => Rows(count, new string(tile, 40));
    static string Rows(int count, string row) => string.Concat(Enumerable.Repeat($"  {row}\n", count));

    [Fact]
    public void Who_finds_no_way_keeps_nobody_else_from_coming()
    {
        // Between the streets lie single flagstones.
        string stones = Rows(1, string.Concat(Enumerable.Repeat("p.", 20))) + Rows(1, 'x');
        string cover = string.Concat(Enumerable.Repeat(Rows(1, 'p') + Rows(1, 'x') + stones + stones, 6));
        var map = new Map("paving.map", $"ground\n{Rows(36, '0')}cover\n{cover}");
        var crowd = Fill(map, wanted: 60);
        for (int frame = 0; frame < 30; frame++) World.Step();
        Assert.Equal(60, crowd.People.Count);
    }

    [Fact]
    public void Who_catches_up_with_a_stroller_waits_until_that_one_has_gone_on()
    {
        const int ASecond = 60, Walking = 0;
        var map = new Map("street.map", $"ground\n{Rows(5, '0')}cover\n{Rows(2, 'x')}{Rows(1, 'p')}{Rows(2, 'x')}");
        var crowd = Fill(map, wanted: 8);
        var since = new int[8];
        int hops = 0, together = 0;
        for (int frame = 0; frame < 600 * ASecond; frame++)
        {
            var before = crowd.People.ToArray();
            World.Step();
            foreach (var (i, (was, now)) in before.Zip(crowd.People).Index())
            {
                together += crowd.People.Count(other => Vector3.Distance(other.Place, now.Place) < .2f
                    && MathF.Cos(float.DegreesToRadians(other.Turn - now.Turn)) > .5f) - 1;
                if (was.Act == now.Act) continue;
                if (now.Act == Walking) Assert.InRange(frame - since[i], 0, 20 * ASecond);
                else if (frame - since[i] < ASecond / 5) hops++;
                since[i] = frame;
            }
        }
        Assert.InRange(hops, 0, 20);
        Assert.InRange(together, 0, 20 * ASecond);

        // A town may be open for weeks. They go on taking steps.
        Time.Stride = 1_000_000 / Time.Step;
        World.Step();
        Time.Stride = 1;
        float moment = crowd.People[0].Moment;
        for (int frame = 0; frame < ASecond; frame++) World.Step();
        Assert.Equal(moment + 1, crowd.People[0].Moment, .01f);
    }

    [Theory, InlineData(7, 3), InlineData(9, 7), InlineData(10, 9), InlineData(4, 11)]
    public void On_a_small_beach_nobody_lies_down_on_another(int width, int depth)
    {
        string cover = Rows(30, "ppppxppppppxppppppxppppppxppppppxppppppx") + Rows(depth, new string('.', width).PadRight(40, 'x')) + Rows(2, '.');
        var map = new Map("beach.map", $"ground\n{Rows(30 + depth, '.')}{Rows(2, '~')}cover\n{cover}");
        var crowd = Fill(map, wanted: 200);
        for (int frame = 0; frame < 30; frame++) World.Step();
        var lying = crowd.People.Where(person => person.Posture == Posture.Lying).Select(person => map.TileAt(person.Place)).ToList();
        Assert.NotEmpty(lying);
        Assert.Equal(lying.Distinct(), lying);
    }

    [Fact]
    public void Who_has_to_move_lies_down_on_nobody()
    {
        var map = new Map("beach.map", $"ground\n{Rows(18, '.')}{Rows(2, '~')}cover\n{Rows(1, 'p')}{Rows(19, '.')}");
        var crowd = Fill(map, wanted: 90);
        var ground = Navigation.Grid!;
        for (int i = 0; i < 32; i++) ground[3 + i % 8 * 5, 6 + i / 8 * 4] = default;
        for (int built = 0; built < 12; built++)
        {
            for (int frame = 0; frame < 180; frame++) World.Step();
            var lying = crowd.People.Where(person => person.Posture == Posture.Lying).Select(person => map.TileAt(person.Place)).ToList();
            Assert.Equal(lying.Distinct(), lying);
            foreach (var (x, z) in lying) ground[x, z] = default;
        }
    }

    [Fact]
    public void They_leave_their_seats_to_guests()
    {
        var map = new Map("island.map", Island);
        new SceneObject("ground").Add(new Ground { Map = map });
        var ground = Navigation.Grid = map.MakeNavGrid();
        var garden = Model.Make("building_52006").Object.Add(new BuildingWorkServiceBase { open = true });
        garden.Object.Position = new(10, 0, 3);
        ServiceSeats.Instance!.Furnish(garden);
        var wrapped = Model.Make("building_52006").Object.Add(new BuildingWorkServiceBuilding { open = true, state = BuildingWorkServiceBuilding.STATE.UPGRADE_COMPLETE });
        wrapped.Object.Position = new(3, 0, 3);
        ServiceSeats.Instance.Furnish(wrapped);
        var crowd = new SceneObject("holidaymakers").Add(new Crowd { Looks = ["a", "b"] });
        var holidaymakers = crowd.Object.Add(new Holidaymakers { crowd = crowd, dressed = 1, Wanted = 3 });
        var guest = new SceneObject("guest").Add<NPCGuest>();
        // One who wants to sit takes the seat from which the guest got up, time and again.
        for (int round = 0; round < 4; round++)
        {
            var sitter = Assert.Single(SeatedAfter(seconds: 3));
            foreach (var slot in garden.slots) slot.npc = Vector3.Distance(slot._transform.WorldPosition, sitter.Place) < .1f ? guest : null;
        }
        Assert.Single(SeatedAfter(seconds: 3));
        holidaymakers.Wanted = 8;
        Assert.Single(SeatedAfter(seconds: 3));
        // Also who finds no other place makes room.
        for (int x = 0; x < map.Width; x++) ground[x, 3] = ground[x, 3] with { Walkable = false };
        foreach (var slot in garden.slots) slot.npc = guest;
        Assert.Empty(SeatedAfter(seconds: 4));

        List<Extra> SeatedAfter(int seconds)
        {
            for (int frame = 0; frame < seconds * 60; frame++) World.Step();
            return crowd.People.FindAll(person => person.Posture == Posture.Carried && person.Shown > 0);
        }
    }
}
