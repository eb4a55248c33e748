using System.Numerics;
using Engine;
using TOWN;

namespace Game.Tests;

/// <summary>Where buildings may stand. Parcel 1 is open from the start, parcel 2 is not.</summary>
public sealed class Tiles : SmallTown
{
    const int Sand = (int)KZMArea.SAND, Grass = (int)KZMArea.GRASS;

    internal const string Island = """
        origin -10 -16
        ground
          000000
          000000
          000000
          ......
        cover
          x.....
          ......
          ......
          ......
        kinds s=1 g=2
          gggggg
          gggggg
          gggggg
          ssssss
        parcels a=1 b=2
          aaaabb
          aaaabb
          aaaabb
          aaaabb
        """;

    readonly Grid _grid;
    readonly GridEdge _edges;

    public Tiles()
    {
        _grid = new SceneObject("grid").Add<Grid>();
        _grid.Use(new("island.map", Island));
        _edges = _grid.Object.Add(new GridEdge { grid = _grid });
    }

    Building Stand(float x, float y, float width = 1, float depth = 1, bool landed = true, int layer = 0)
    {
        var building = new SceneObject("building").Add<Building>();
        (building.ID, building.data, building.Landed) = (54001, new() { area = Sand | Grass }, landed);
        (building.tilePos, building.tileSize) = (new(x, y), new(width, depth));
        _grid.OccupySet(layer, building);
        return building;
    }

    [Theory]
    [InlineData(1, 1, Grass, true)]
    [InlineData(1, 0, Grass, false)]            // half on sand
    [InlineData(1, 0, Grass | Sand, true)]
    [InlineData(3, 1, Grass, false)]            // half on closed land
    [InlineData(0, 2, Grass, false)]            // on scenery
    [InlineData(1, 3, Grass, false)]            // over the map's edge
    [InlineData(-1, 1, Grass, false)]
    public void Every_tile_of_a_footprint_must_fit(int x, int y, int kinds, bool fits) =>
        Assert.Equal(fits, _grid.IsVacant(kinds, 0, 0, 0, new(x, y), new(2, 2)));

    [Fact]
    public void A_parcel_is_free_once_it_is_open()
    {
        Assert.False(_grid.IsVacant(Grass, 0, 0, 0, new(4, 1)));
        Me.land.Open(2, true);
        Assert.True(_grid.IsVacant(Grass, 0, 0, 0, new(4, 1)));
    }

    [Fact]
    public void A_building_blocks_others_of_its_layer_and_walkers_until_it_is_lifted()
    {
        var hut = Stand(1, 1, 2, 1);
        Assert.True(_grid.IsVacant(hut));
        Assert.False(_grid.IsVacant(Grass, 0, 0, 0, new(2, 1)));
        Assert.True(_grid.IsVacant(Grass, 1, 0, 0, new(2, 1)));
        Assert.False(Navigation.Grid[2, 1].Walkable);

        Stand(2, 1, landed: false);
        Assert.Same(hut, _grid.GetBuilding(0, new Vector2(2, 1)));

        hut.Landed = false;
        _grid.OccupySet(0, hut);
        Assert.True(_grid.IsVacant(Grass, 0, 0, 0, new(2, 1)) && Navigation.Grid[2, 1].Walkable);
    }

    [Theory]
    [InlineData(3, true, -9.5f)]
    [InlineData(1, false, -12)]
    public void A_walker_finds_the_ground_within_reach(float reach, bool found, float x)
    {
        Assert.Equal(found, NavMeshHelper.GetPosition(out var point, new(-12, 0, -14.5f), reach));
        Assert.InRange(point.X, x - .6f, x + .6f);
    }

    [Fact]
    public void The_nearest_vacant_place_is_taken_and_the_western_of_two()
    {
        Stand(2, 1);
        var next = Stand(2, 1, landed: false);
        Assert.True(_grid.MoveToVacantTilePos(Grass, 0, next));
        Assert.Equal(new(1, 1), next.tilePos);
        Assert.Equal((-8.5f, -14.5f), (next.Object.Position.X, next.Object.Position.Z));
        Assert.False(_grid.MoveToVacantTilePos((int)KZMArea.WATER, 0, next));
    }

    [Theory]
    [InlineData(0, 0, 3, 1)]                    // away from its one neighbour
    [InlineData(0, 1, 2, 2)]                    // by the last step
    [InlineData(-1, 0, 3, 1)]                   // that step is blocked
    public void A_row_goes_on(int stepX, int stepY, int x, int y)
    {
        Stand(1, 1);
        var next = Stand(2, 1, landed: false);
        Assert.True(_grid.MoveToSameTypeContinueTilePos(Grass, 0, next, new(stepX, stepY)));
        Assert.Equal(new(x, y), next.tilePos);
    }

    [Theory]
    [InlineData(3.2f, 2.2f, 3, 2.5f)]           // a tie goes to the left side
    [InlineData(3.9f, 2.3f, 4, 2.5f)]
    [InlineData(3.4f, 2.1f, 3.5f, 2)]
    [InlineData(3.4f, 2.8f, 3.5f, 3)]
    [InlineData(5.9f, 3.5f, 6, 3.5f)]           // the far side of the last tile
    public void A_point_snaps_to_a_side_whose_number_leads_back_to_it(float x, float z, float sideX, float sideY)
    {
        var side = _edges.SanpEdge(new(x, 0, z));
        Assert.Equal(new(sideX, sideY), side);
        Assert.Equal(side, _edges.GetCellXY(_edges.GetIndex(side)));
    }

    [Fact]
    public void A_stretch_is_as_far_as_its_nearest_point()
    {
        Vector2 a = new(1, 1), b = new(4, 1);
        Cases.Hold((GridEdge.SqDistancePtSegment(a, b, new(2, 3)), 4), (GridEdge.SqDistancePtSegment(a, b, new(0, 0)), 2),
            (GridEdge.SqDistancePtSegment(a, b, new(6, 1)), 4), (GridEdge.SqDistancePtSegment(a, a, new(1, 4)), 9));
    }

    [Fact]
    public void A_fence_covers_its_sides_only()
    {
        var fence = Stand(1.5f, 2, 3, 1, layer: 2);
        _edges.OccupySet(fence);
        Vector2[] sides = [new(.5f, 2), new(1.5f, 2), new(3.5f, 2), new(4.5f, 2), new(2, 2.5f)];
        Assert.Equal([true, false, false, true, true], sides.Select(_edges.IsVacant));
        fence.Landed = false;
        _edges.OccupySet(fence);
        Assert.All(sides, side => Assert.True(_edges.IsVacant(side)));
    }
}
