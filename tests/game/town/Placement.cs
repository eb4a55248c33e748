using System.Numerics;
using Engine;
using TOWN;
using USER;
using static TOWN.Building.DIRECTION;

namespace Game.Tests;

/// <summary>Lifting, turning and putting down, and what a behaviour saves.</summary>
public sealed class Placement : SmallTown
{
    const int House = 52001, Fence = 54002;

    readonly Grid _grid;

    public Placement()
    {
        _grid = new SceneObject("grid").Add<Grid>();
        _grid.Use(new("island.map", Tiles.Island));
        (SceneTown.Instance.grid, SceneTown.Instance.grid_edge) = (_grid, _grid.Object.Add(new GridEdge { grid = _grid }));
        Offer(new BuildingData { id = House, x = 2, y = 1, area = 3, direction = 4 | 8, grid_mode = true },
            new BuildingData { id = Fence, x = 2, y = 1, area = 3 });
    }

    static Building InHand(int id, float x, float y)
    {
        var building = new SceneObject("building").Add<Building>();
        building.Init(id, false);
        building.Placement.MoveTile(building, x, y, false);
        return building;
    }

    static Building Standing(int id, float x, float y)
    {
        var building = InHand(id, x, y);
        building.Placement.Land(building, true, false);
        Assert.True(building.Landed);
        return building;
    }

    [Fact]
    public void From_a_bad_place_it_goes_home_and_a_new_one_stays_in_hand()
    {
        var house = Standing(House, 1, 1);
        house.Placement.Land(house, false, false).NextDirection(house).MoveTile(house, 5, 1, false).Land(house, true, false);
        Assert.Equal((true, new Vector2(1, 1), SOUTH), (house.Landed, house.tilePos, house.direction));
        Assert.Same(house, _grid.GetBuilding(0, new Vector2(2, 1)));

        var fresh = InHand(House, 2, 1);
        fresh.Placement.Land(fresh, true, false);
        Assert.False(fresh.Landed);
    }

    [Fact]
    public void What_the_record_puts_on_closed_land_stands_there()
    {
        var house = new SceneObject("building").Add<Building>();
        house.Load(House, 1207, _grid.GetIndex(4, 1), (int)SOUTH);
        house.Init(House, true);
        Assert.Same(house, _grid.GetBuilding(0, new Vector2(5, 1)));
    }

    [Fact]
    public void It_turns_only_the_ways_that_its_row_allows()
    {
        var house = InHand(House, 1, 1);
        house.Placement.NextDirection(house);
        Assert.Equal((WEST, new Vector2(1, 2)), (house.direction, house.TileSize));
        house.Placement.NextDirection(house);
        Assert.Equal(SOUTH, house.direction);
    }

    [Theory]
    [InlineData(2, 1.5f, false)]        // through the house
    [InlineData(1, 1.5f, true)]         // along its wall
    [InlineData(1.5f, 2, true)]
    [InlineData(4, 1.5f, true)]         // on the border of closed land
    [InlineData(5, 1.5f, false)]
    public void A_fence_runs_around_a_house(float x, float y, bool fits)
    {
        Standing(House, 1, 1);
        Assert.Equal(fits, InHand(Fence, x, y).Landable);
    }

    [Fact]
    public void No_house_covers_a_fence()
    {
        Standing(Fence, 2, 1.5f);
        Assert.False(InHand(House, 1, 1).Landable);
        Assert.True(InHand(House, 2, 1).Landable);
    }

    sealed class Counter : BuildingWork
    {
        public int saves;

        public override bool IsSerialize() => true;
        public override void Save(IData stream) => stream.AddNumber("saves", ++saves);
    }

    [Fact]
    public void The_changes_of_a_frame_are_written_once_before_a_save_and_not_after_demolition()
    {
        Start<Archive>();
        var house = Standing(House, 1, 1);
        var work = house.Object.Add<Counter>();
        work.Init(house);
        for (int change = 0; change < 3; change++) work.Save(false);
        Assert.Equal(0, work.saves);
        Archive.Instance.Scan();
        Pass(.1);
        Assert.Equal(1, Me.work.Get(house.Index)!.GetInt("saves"));

        work.Save(false);
        work.OnDemolish();
        Pass(.1);
        Assert.False(Me.work.Exists(house.Index));
    }
}
