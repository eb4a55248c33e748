using System.Numerics;
using Engine;
using TOWN;
using USER;

namespace Game.Tests;

/// <summary>
/// Slots, sales and the small mechanisms around guests. Their walking is played in the journey "guests".
/// </summary>
public sealed class Guests : SmallTown
{
    const int Stand = 52001, Gold = 10002, Plank = 40001;

    readonly TOWN.Guest _list = new SceneObject("guest").Add<TOWN.Guest>();

    public Guests()
    {
        var step = new BuildingServiceUpgradeData { id = Stand, step = 1, sale_count = 3 };
        step.rewards = [new() { v0 = Gold, v1 = 50, v2 = 50 }, new() { v0 = Plank, v1 = 1, v2 = 1 }];
        step.bonus_rewards =
            [new() { v0 = Gold, v1 = 7, v2 = 7, v3 = 99 }, new() { v0 = Plank, v1 = 9, v2 = 9, v3 = -1 }];
        Offer(new BuildingServiceData { id = Stand, play_time = 10, upgrades = [step] });
        Start<Archive>();
        Start<SceneTownWidget>();
        SceneTown.Instance.guest = _list;
    }

    BuildingWorkServiceBuilding Build(int slots)
    {
        var building = Place(Stand, placed => new TOWN.ECS.BuildingService(placed));
        var work = building.Object.Add<BuildingWorkServiceBuilding>();
        work.slots = [.. Enumerable.Range(0, slots).Select(_ => building.Object.Add<ServiceSlotBase>())];
        work.Init(building);
        return work;
    }

    NPCGuest Arrive()
    {
        _list.list.Add(new SceneObject("guest").Add(new NPCGuest { ID = _list.Count + 1 }));
        return _list.list[^1];
    }

    [Theory]
    [InlineData(null, null, true), InlineData(GuestKey.Order, "[33018,1]", false)]
    [InlineData(GuestKey.Served, "1", true), InlineData(GuestKey.Served, "0", false)]
    [InlineData(GuestKey.Served, "9000000000000000000", false)]
    public void A_tap_seats_only_guests_who_neither_order_nor_rest(string? key, string? value, bool seated)
    {
        var work = Build(slots: 2);
        Arrive().busy = true;
        var guest = Arrive();
        if (key != null) guest.AddValue(key, value!);
        work.FillGuest();
        Assert.Equal([seated ? guest : null, null], work.slots.Select(slot => slot.guest));
        Assert.Equal(seated ? "0" : "", guest.GetValue(GuestKey.Slot));
    }

    [Fact]
    public void A_tap_seats_nobody_on_a_building_site()
    {
        var work = Build(slots: 1);
        Arrive();
        work.state = BuildingWorkServiceBuilding.STATE.UPGRADE;
        work.FillGuest();
        Assert.Null(work.slots[0].guest);
    }

    [Fact]
    public void Who_leaves_a_building_that_is_shut_in_stands_where_a_way_leads_on()
    {
        new SceneObject("end", new SceneObject("enter", _list.Object)).WorldPosition = new(.5f, 0, .5f);
        Navigation.Grid = new(default, 20, 1);
        for (int x = 0; x < 20; x++) Navigation.Grid[x, 0] = new(Walkable: x != 3);
        Assert.InRange(GuestHelper.GroundNear(new(10.5f, 0, .5f)).X, 0, 3);
    }

    [Fact]
    public void The_time_of_a_busy_guest_stands_still()
    {
        var work = Build(slots: 1);
        var guest = Arrive();
        work.Batch(guest, 0);
        for (int frame = 0; frame < 180; frame++)
        {
            guest.busy = frame is >= 60 and < 120;
            work.slots[0].UpdatePlayTime();
        }
        Assert.Equal(8, work.slots[0].play_time, .01f);
    }

    [Fact]
    public void Sales_stop_at_the_goal_and_its_rewards_survive_saving()
    {
        var work = Build(slots: 1);
        work.Sales(2);
        Assert.False(work.HasReward());
        work.Sales(1);
        work.Sales(1);
        var record = new GameSparksData();
        work.Save(record);
        Assert.Equal(("[10002,57][40001,1]", 3), (record.GetString("close_rewards"), record.GetInt("close_sales")));

        var loaded = Build(slots: 1);
        loaded.Load(record.AddNumber("state", (int)BuildingWorkServiceBuilding.STATE.CLOSE));
        Assert.True(loaded.HasReward());
        Assert.Equal([57, 1], loaded.sale_rewards.Select(reward => reward.count));
    }

    [Fact]
    public void Guests_who_play_together_take_the_parts_of_their_number_from_the_middle_of_the_building()
    {
        Content.File("clips/duet.clips", "clip part_1_1 1 loop\nclip part_2_1 1 loop\nclip part_2_2 1 loop\n")
            .File("animators/duet.animator", "clips duet\nstate part_1_1\nstate part_2_1\nstate part_2_2\n");
        Resources.Use(Content.PathOf(""));
        var work = Build(slots: 1);
        work.slots = [Seat(), Seat()];
        work.Init(work.building);
        NPCGuest[] pair = [Arrive(), Arrive()];
        foreach (var guest in pair) guest.animator = guest.Object.Add(new Animator { Definition = "duet" });
        SceneTown.Instance.Enabled = false;       // it would look for a pointer
        SceneTown.done = true;

        work.Batch(pair[1], 1);
        World.Step();
        Assert.True(pair[1].animator.State.Is("part_1_1"));
        Assert.Equal(Vector3.UnitX, pair[1].Object.WorldPosition);

        work.Batch(pair[0], 0);
        Pass(.1);
        Assert.True(pair[0].animator.State.Is("part_2_1") && pair[1].animator.State.Is("part_2_2"));
        Assert.All(pair, guest => Assert.Equal(Vector3.Zero, guest.Object.WorldPosition));

        ServiceSlotBase Seat() => work.Object.Add(
            new ServiceSlotCoop { clip = "part_{0}_{1}", pivot = new("seat") { Position = Vector3.UnitX } });
    }

    [Fact]
    public void The_walls_of_an_arena_push_nothing_while_it_is_carried()
    {
        var building = Place(Stand, placed => new TOWN.ECS.BuildingService(placed));
        var wall = new SceneObject("wall", building.Object).Add<BoxCollider>();
        var arena = building.Object.Add(new BuildingWorkServiceBuildingBumperCar { collider_root = building.Object });
        arena.building = building;
        arena.SetColliders();
        SceneTown.done = true;
        foreach (bool landed in new[] { false, true })
        {
            building.attribute = landed ? Selectable.Attribute.LANDED : default;
            arena.OnTransformChanged();
            Assert.Equal(landed, wall.Enabled);
        }
    }

    [Theory]
    [InlineData(Building.DIRECTION.WEST, -1, 0), InlineData(Building.DIRECTION.NORTH, 0, 1)]
    public void A_balloon_rises_and_drifts_its_way(Building.DIRECTION direction, int x, int z)
    {
        var balloon = new SceneObject("balloon").Add(new Balloon { direction = direction, lantern = new("lantern") });
        Pass(10);
        var flown = balloon.Object.WorldPosition;
        Assert.InRange(flown.X * x + flown.Z * z, 9, 22);
        Assert.InRange(flown.Y, 5, 16);
    }

    [Fact]
    public void Due_jobs_run_in_the_order_of_adding_and_what_they_add_waits_a_pass()
    {
        Start<SceneTownActions>();
        var queue = Start<ActionJobQueue>();
        var done = new List<string>();
        queue.Add(1, () => done.Add("slow"));
        queue.Add(9, () => done.Add("late"));
        queue.Add(.5f, () => queue.Add(0, () => done.Add("second pass")));
        queue.Add(0, () => done.Add("quick"));
        Pass(2);
        queue.DoUpdate(0, 0);
        Assert.Equal(["slow", "quick"], done);
        queue.DoUpdate(0, 0);
        Assert.Equal(["slow", "quick", "second pass"], done);
    }

    [Fact]
    public void No_line_comes_again_before_all_others_of_its_row()
    {
        Tables.guest_etc_scripts = [new() { id = GuestLines.Thanks, scripts = ["a", "a", "a", "a", "b", "c"] }];
        var said = new List<string>();
        for (int i = 0; i < 6; i++)
        {
            said.Add(GuestLines.Pick(GuestLines.Thanks));
            GuestLines.NoteHeard(said[^1]);
            World.Step();
        }
        Assert.Equal(["a", "b", "c"], said[..3].Order());
        Assert.Equal(said[..3], said[3..]);
    }
}
