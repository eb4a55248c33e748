using Engine;
using TOWN;
using static BuildingHelper;

namespace Game.Tests;

public sealed class BuildingRules : SmallTown
{
    sealed class Road : BuildingWorkNeighbor
    {
        public int Joints;
        public override void SetState(int state) => Joints = state;
    }

    static BuildingCountData Limits(int id, int map, params (int Rank, int Count)[] steps) =>
        new() { id = id, map_index = map, list = [.. steps.Select(step => new BuildingCountData.ITEM { rank = step.Rank, count = step.Count })] };

    [Fact]
    public void Limits_go_by_level_for_products_and_by_the_town_rank_of_the_map_for_services()
    {
        Offer(new BuildingData { id = 51001 }, new() { id = 11052001 }, new() { id = 55001 }, new() { id = 59001 });
        Tables.product_counts_all = [Limits(51001, 0, (2, 1), (9, 2))];
        Tables.building_counts_all = [Limits(11052001, 1, (0, 7)), Limits(11052001, 0, (3, 1), (5, 4))];
        Cases.Hold((GetBuildTotal(8, 99, 51001), 1), (GetBuildTotal(9, 0, 51001), 2), (GetBuildTotal(99, 2, 11052001), 0),
            (GetBuildTotal(1, 3, 11052001), 1), (GetBuildTotal(1, 0, 55001), Unlimited), (GetBuildTotal(1, 0, 59001), 1),
            (GetBuildTotal(1, 0, 54999), 0), (GetBuildTotalLast(11052001), 4), (GetLimitNextTownRank(11052001), 3));

        Me.build_limit.SetCount(11052001, 59_999);
        Cases.Hold((GetBuildTotal(1, 0, 11052001), 4), (GetLimitNextTownRank(11052001), 0));
        SceneTown.map_id = 1;
        Assert.Equal(7, GetBuildTotal(1, 0, 11052001));
    }

    [Fact]
    public void Only_what_has_no_ground_but_a_beach_is_kept_from_the_second_map()
    {
        SceneTown.map_id = 1;
        Assert.Equal([false, false, true], new[] { 16, 24, 17 }.Select(area => new BuildingData { area = area }.IsAreaInstallable()));
    }

    [Fact]
    public void Every_step_of_a_service_is_a_copy_and_a_page_counts_none_beyond_the_final_limit()
    {
        List<BuildingServiceUpgradeData> steps = [new() { id = 52001 }, new() { id = 52002 }, new() { id = 52003 }];
        Offer([.. steps.Select(step => new BuildingServiceData { id = step.id, upgrades = steps, store_category = 2, store_sub_category = 1 })]);
        Tables.building_counts_all = [Limits(52001, 0, (0, 2))];
        Service(52002);
        Service(52003);
        Service(52001).construct = new();
        Service(52001).attribute = Selectable.Attribute.None;
        Me.building.SetCount(52001, 4);
        Cases.Hold((GetBuildCount(52001, true), 7), (GetBuildCount(52003, false), 6), (GetBuildCategoryCount(2, 1, true), 2),
            (GetBuildCategoryCount(2, 2, true), 0));

        TOWN.Building Service(int id) => Place(id, building => new TOWN.ECS.BuildingService(building));
    }

    [Fact]
    public void A_category_opens_by_level_or_by_town_rank_or_for_cash()
    {
        Offer(new BuildingData { id = 52001, category = 2, sub_category = 4, cost = new(KZMType.BlueStone, 5) });
        Tables.building_first_install_ranks.AddRange([new() { main = 2, sub = 1, rank = 9 }, new() { main = 2, sub = 2, rank = 9 },
            new() { main = 2, sub = 4, rank = 9 }]);
        Tables.building_first_install_tiers.AddRange([new() { main = 2, sub = 2, rank = 0 }, new() { main = 2, sub = 3, rank = 1 }]);
        Assert.Equal([true, false, true, false, false], Enumerable.Range(1, 5).Select(sub => IsLockCategory(2, sub)));
    }

    [Fact]
    public void A_page_of_the_shop_opens_by_level_or_with_what_a_town_rank_brings()
    {
        var pages = TownGlobalSetting.Instance.shop_category_level_limit;
        (pages.category, pages.limit) = (["2_1", "2_2"], [11, 11]);
        Offer(new BuildingDecoData { id = 54001, view = true, map = 1, tier = 2, store_category = 2, store_sub_category = 1 });
        Cases.Hold((Locked(9, 1), true), (Locked(11, 1), false));
        UserHelper.SetTownRank(2);
        Cases.Hold((Locked(9, 1), false), (Locked(9, 2), true));

        static bool Locked(int level, int page) => IsLockCategory(level, 2, page);
    }

    [Fact]
    public void Further_copies_cost_more()
    {
        var product = new BuildingProductData
        {
            id = 51001,
            cost = new(KZMType.Gold, 50),
            extend_costs = [new(KZMType.BlueStone, 5), new(KZMType.BlueStone, 9)]
        };
        var upgraded = new BuildingServiceData { id = 52002, cost = new(KZMType.Gold, 3), upgrades = [new() { id = 52001 }] };
        Offer(product, upgraded, new BuildingServiceData { id = 52001, cost = new(KZMType.Gold, 1000) });
        Tables.service_cost = [new() { id = 52001, list = [new() { count = 0, value = 1 }, new() { count = 3, value = 1.25f }] }];
        Assert.Equal([50, 5, 9, 9], new[] { 0, 1, 2, 9 }.Select(owned => GetBuildCost(51001, owned)!.count));
        Cases.Hold<int?>((GetBuildCost(52001, 2)?.count, 1000), (GetBuildCost(52001, 3)?.count, 1250), (GetBuildCost(upgraded, 3)?.count, 3),
            (GetBuildCost(52002, 3)?.count, null), (GetBuildCost(51999, 0)?.count, int.MaxValue));
    }

    [Fact]
    public void An_order_repeats_no_recipe_and_ends_at_the_third_seafood()
    {
        List<RecipeData> recipes = [.. Enumerable.Range(30001, 3).Select(id => new RecipeData { id = id, player_rank = 1, attribute = new(21, 29) })];
        recipes.Add(new() { id = 30009, player_rank = 6, attribute = new(21) });
        var line = new GuestOrderData.ITEM { attributes = new(21, 22), max_rank = 5, count = 2 };
        Tables.guest_orders = [new() { max_rank = 9, items = [line, line, line] }, new() { map = 1, max_rank = 9, items = [line] }];
        for (int round = 0; round < 20; round++)
        {
            string told = "";
            SetServiceRecipeList(9, recipes, order => told += order.DistinctBy(item => item.id).Sum(item => item.count), () => told += "short ");
            SetServiceRecipeList(10, recipes, _ => told += "no pattern");
            Assert.Equal("short 4", told);
        }
    }

    [Fact]
    public void The_oldest_layout_is_brought_up_to_date_once()
    {
        Offer(new BuildingData { id = 54500, town_exp = 10 }, new() { id = 51001, town_exp = 3 });
        Tables.deco_scores.AddRange([new() { rank = 1 }, new() { rank = 2, exp = 23 }, new() { rank = 3, exp = 24 }]);
        Me.town.Deserialize("""
            {"version": 1, "buildings": [{"index": 12, "id": 54500, "xy": 517, "z": 2}, {"index": 1300, "id": 54500, "xy": 40, "z": 0},
            {"index": 7, "id": 51001, "xy": 300, "z": 1}, {"index": 7, "id": 51001, "xy": 9, "z": 0}, {"index": 8, "id": 54022, "xy": 1, "z": 0}]}
            """);
        CheckVersion(Me);
        CheckVersion(Me);
        Assert.Equal("""{"version":1,"instance_id":1301,"data":{"51001":{"7":3001},"54500":[400,5172]}}""", Me.town2.Serialize());
        Assert.Equal((8, 1, 23, 2, true), (Me.town.version, Me.building.GetCount(54022), Me.info.TownExp, Me.info.TownRank, Me.town2.isChanged));
    }

    [Theory]
    [InlineData(1280, 720, 160, 0)]
    [InlineData(960, 1080, 0, 180)]
    public void A_contest_picture_keeps_its_form_in_a_narrow_window(int width, int height, float left, float bottom)
    {
        Screen.Resize(width, height);
        var frame = GetPhotoFrame(new(4, 3));
        Screen.Resize(1280, 720);
        Assert.Equal(new(left, bottom, left + 960, bottom + 720), frame);
    }

    [Fact]
    public void A_road_joins_the_roads_beside_it_but_no_wall_and_none_that_is_being_removed()
    {
        Offer(new BuildingData { id = 54001, category = 4, sub_category = 3 }, new() { id = 54002, category = 4, sub_category = 6 });
        Road[] pieces = [Piece(54001, 5, 5), Piece(54001, 4, 5), Piece(54001, 5, 4), Piece(54002, 6, 5)];
        CheckBuildingNeighborByPosition();
        Assert.Equal([9, 4, 2, 0], pieces.Select(piece => piece.Joints));
        pieces[1].demolish = true;
        CheckBuildingNeighborByPosition();
        Assert.Equal(8, pieces[0].Joints);

        Road Piece(int id, int x, int y)
        {
            var road = new SceneObject("road").Add<Road>();
            Place(id, building => new TOWN.ECS.BuildingWorkNeighbor(building, road)).tilePos = new(x, y);
            return road;
        }
    }
}
