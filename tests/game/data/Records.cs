using Common;
using static KZMType;

namespace Game.Tests;

/// <summary>The tables whose cells mean more, or something else, than their columns let expect.</summary>
public sealed class Records : IDisposable
{
    readonly SmallContent _content = new();
    public void Dispose() => _content.Dispose();

    [Fact]
    public void Buildings_have_masks_prices_and_defaults()
    {
        var all = _content
            .Table("building_events",
                "ID=50001; Area=0,1,0,0,0,1; Direction=1,1,0,0; Day=Day,NIGHT; Map=0,1,x; Gold=100; Cash=5; Bundle=0",
                "ID=11055002; Area=0,0,1; Direction=0,0,0,0,1; Day=all,noon; Gold=100; Reform_Cost=10004,20; Edge=1; Sell=4; Next_Cost=[10001,5][10002,7]",
                "ID=53001; Tip=3; Reform_Cost=10001,50; Bundle=7; Y=2",
                "ID=58001; Gold=100; Reform_Cost=10004")
            .Table("building_services",
                "ID=52001; Category=2; Y=3; Area=0,0,0,0,0,1; Fee+=10002,5,1; SlotMax=2; Attribute=0,12; RecipeAttribute=3&5,0,12; Event=7,7")
            .Table("building_decos", "ID=54001; Event=7; MakeCash=9").Table("building_obstacles", "ID=58002; Reward=[58101,30,2]")
            .Table("building_source", "ID=54001; Values=1,0,1").Start();
        var built = all.building_events.ToDictionary(building => building.id);
        var (a, b, c, d) = (built[50001], built[11055002], built[53001], built[58001]);
        Cases.Hold(((a.area, a.direction, a.day, a.map), (9, 10, (byte)5, 3)), ((b.area, b.direction, b.day, b.map), (16, 1, (byte)7, 0)));
        Cases.Hold(((a.cost.type, a.cost.count), (BlueStone, 5)), ((b.cost.type, b.cost.count), (Heart, 20)),
            ((c.cost.type, c.cost.count), (Clover, 3)), ((d.cost.type, d.cost.count), (Gold, 100)),
            ((b.sell.type, b.sell.count), (Clover, 4)), ((b.next_costs[1].type, b.next_costs[1].count), (Gold, 7)));
        Cases.Hold(((a.Type, a.Reform, a.bundle), (KZMBuilding.BASE, 0, 50001)),
            ((b.Type, b.Reform, b.bundle), (KZMBuilding.DECO, 1, 11055002)), ((c.Type, c.Reform, c.bundle), (KZMBuilding.SERVICE, 0, 7)));
        Assert.Equal((true, false, true, false, 5), (a.grid_mode, b.grid_mode, b.restrict_move, a.restrict_move, a.quality));

        var service = all.building_services[0];
        Assert.Equal((16, 0, 2, 12), (service.y, service.quality, service.slot_start, service.attributes.Single()));
        Assert.True(service.recipe_attributes is [var wish, _] && wish.Contains(3) && wish.Contains(5) && !wish.Contains(12));
        Assert.Equal((58101, 30, 2),
            (all.building_obstacles[0].reward[0].id, all.building_obstacles[0].reward[0].rate, all.building_obstacles[0].reward[0].count));
        Assert.Equal([true, false, true], all.building_decos[0].sources);
        Assert.Null(service.sources);
        Assert.Equal([54001, 52001], Assert.Single(all.item_books).items);
    }

    [Fact]
    public void Limits_rise_with_the_rank()
    {
        var limits = _content.Table("building_counts_all", "ID=52001; 0=0; 1=2; 2=2; 3=5; 4=3; Map=0", "ID=52001; Map=1; 15=1").Read().building_counts_all;
        Assert.Equal(["1 2 2", "3 5 3"], limits[0].list.Select(rise => $"{rise.rank} {rise.count} {rise.offset}"));
        Assert.Equal((1, 15), (limits[1].map_index, limits[1].list.Single().rank));
    }

    [Theory]
    [InlineData("1,1,1,1", -1), InlineData("0,1,0,0", 3), InlineData("0,0,0,1", 0), InlineData("0,0,1,1", 2), InlineData("", 0)]
    public void Lands_face_one_way(string cell, int facing) => Assert.Equal(facing, _content.Table("lands", $"ID=1; Direction={cell}").Read().lands[0].direction);

    [Fact]
    public void Ranks_know_what_lies_between_them()
    {
        var all = _content
            .Table("deco_score_list", "Map=1; Rank=1; Add_Guest=3; Resource=a,b", "Map=0; Rank=2; Exp=100; Add_Guest=8; Resource=a,b",
                "Map=0; Rank=1; Add_Guest=5; Resource=back,front")
            .Table("player_ranks", "Rank=3; Exp=300; BonusLimit=7", "Rank=1; Exp=0; BonusLimit=1000", "Rank=2; Exp=100")
            .Table("alchemy_ranks", "Rank=1; Exp=0; Currency=1,2; Currency_Pot=1,2", "Rank=2; Exp=100; Currency=1,2; Currency_Pot=1,2",
                "Rank=3; Exp=250; Currency=1,2; Currency_Pot=1,2")
            .Read();
        Assert.Equal(["0 1 100 0", "0 2 0 3", "1 1 0 0"], all.deco_score_list.Select(rank => $"{rank.map} {rank.rank} {rank.exp_total} {rank.guest_offset}"));
        Assert.Equal("front", all.deco_score_list[0].front_resource);
        Assert.Equal(["100 300", "200 0", "0 2"], all.player_ranks.Select(rank => $"{rank.exp_total} {rank.calc_bonus_limit}"));
        Assert.Equal([100, 150, 0], all.alchemy_ranks.Select(rank => rank.exp_max));
    }

    [Fact]
    public void Rows_of_a_key_make_one_record()
    {
        var all = _content
            .Table("scripts", "ID=5; Index=3; Script=103", "ID=5; Index=1; Script=101", "ID=4; Index=1")
            .Table("gachas", "ID=2; Goods=33001; Count=1; Rate=5", "ID=1; Goods=33002", "ID=2; Goods=33003")
            .Table("star_challenges", "ID=2; ChallengeTitle=gold; Ranking=1,1; Reward=[10001,5]", "ID=2; ChallengeTitle=x; Ranking=2,10", "ID=1; Ranking=1,9")
            .Table("attendance_daily", "ID=1; Reward=10001,cash,300", "ID=1; Reward=10002,coin,5")
            .Table("attendance_renew_rewards", "Rank=5; Reward=30001,2,30002", "Rank=1; Reward=30001,2,30002,5", "Rank=5; Reward=")
            .Table("mission_dailys", "EventID=1; Index=1; Complete=2; Reward=[10001,5]; Subject=[900,icon,2,34,54001,3,0,10001,5,0,0,1,0,1]",
                "EventID=1; Index=2; Subject=[901,icon,1,SERVICE_START,0,3,0,0,0,33001,2,1,0,999]")
            .Table("slangs", "Language=LANG_EN; Script=drat", "Language=0; Script=이런", "Language=LANG_EN; Script=heck").Read();
        Assert.Equal([[0], [101, 103]], all.scripts.Select(script => script.list.Select(line => line.script_id)));
        Assert.Equal([[33002], [33001, 33003]], all.gachas.Select(gacha => gacha.materials.Select(material => material.item)));
        Assert.Equal(("gold", 2, 10, 5), (all.star_challenges[1].challenge_title, all.star_challenges[1].grades.Count,
            all.star_challenges[1].grades[1].end, all.star_challenges[1].grades[0].rewards[0].count));
        Assert.Equal((300, "coin"), (all.attendance_daily[0].rewards[0].count, all.attendance_daily[0].rewards[1].resource));
        Assert.Equal([[2], [1, 0]], all.attendance_renew_rewards.Select(rank => rank.rewards.Select(day => day.items.Count)));
        Assert.Equal(["1 34 10001", "2 3 33001"],
            all.mission_dailys.Single().subjects.Select(subject => $"{subject.id} {(int)subject.behaviour} {subject.reward.Single().id}"));
        Assert.Equal(["drat", "heck"], all.slangs.Find(words => words.type == GameDatabaseLanguage.E_LANGUAGES.LANG_EN)!.list);
    }

    [Fact]
    public void Some_cells_have_an_order_of_their_own()
    {
        var all = _content
            .Table("recipes", "ID=33002; rSushi1=0; rSushi2=33005; Count2=2; rSushi3=33001; Count3=1; BonusReward=[1,33001,2][2,33005,1]")
            .Table("missions", "EventID=160001; RewardGold=0; RewardExp=50; Reward=[30001,2]; Map=0,1; Subject=[900,1,36,52094,2,0,icon,3,2,1,icon2,999,0]",
                "EventID=160002; Subject=[901,1,36,52094,2,0,icon,3]")
            .Table("achievements", "EventID=90100; OverlapID=[0][101,0,102]")
            .Table("guest_orders", "ID=1; Attribute0=0,-1; Attribute1=5,7; Count1=3; Attribute3=9")
            .Table("airports", "Rank=1; Status=[1,2][5,9]; Material=[30001,50,2,4]")
            .Table("fishing", "Number=1; Pay=10002,5; Reward=[30001,1,3,5000]; ExtraRate=[40001,10,20][40002]")
            .Table("cruise_normal", "ID=2005; Box=9,3; Status1=1,2,3; Status2=1,2,3; Status3=1,2,3; RewardPoint=3,6; "
                + "Reward1=[10001,1]; Reward2=[10001,2]; Reward3=[10001,3]")
            .Table("watchs", "Rank=1; 0=10001,1; 1=10001,2; 2=10001,3; 3=10001,4; 4=10001,5; 5=10001,6; 6=10001,7; Bonus=[30001,5,1,3,8,20]")
            .Table("crews", "ID=1; RentalCostType=10005; RentalCost=[30,50]; RewardType=10002; RewardCount=[100][200,300]")
            .Table("roulette_buff", "ID=73001; Grade=2; Reward=[73002,1,3]")
            .Table("mineMapTable", "Depth=1; Block=[1,2,3,4,5,6,7,8,9,10,11,12,13][1,2,3,4,5,6,7,8,9,10,11,12]")
            .Table("dialogues", "ID=1; Index=2; Behaviour=CAMERA_MOVE; Value=10,5", "ID=1; Index=1; Behaviour=5; Value=1203")
            .Table("nudges", "ID=1; Rank=5", "ID=2; Rank=5,20").Table("service_cost", "ID=52001; Increment_00=1; Increment_10=2.5")
            .Table("minigame_sidescrolling_mission", "EventID=1; Subject=[Swim far,2,1,0,500,icon_swim]").Read();

        Assert.Equal(["33005 2", "33001 1"], all.recipes[0].materials.Select(material => $"{material.id} {material.count}"));
        Assert.Equal((1, null), (all.recipes[0].GetBonusReward(2)!.count, all.recipes[0].GetBonusReward(3)));
        Assert.Equal(["10000 50", "30001 2"], all.missions[0].rewards.Select(reward => $"{reward.id} {reward.count}"));
        Assert.Equal((3, 52094, 999, true),
            (all.missions[0].map, all.missions[0].subjects[0].target, all.missions[0].subjects[0].map, all.missions[0].subjects[0].quick));
        Assert.True(all.missions[1].subjects is [{ title_id: 901, short_cut: 3, icon2: "", map: 0, quick: false }]);
        Assert.Equal(["101", "102"], all.achievements[0].overlapID);
        Assert.True(all.guest_orders[0].items is [{ count: 3 } item] && item.attributes.Contains(7));
        Assert.Equal((5, 9, 5), (all.airports[0].status.min, all.airports[0].status.max, all.airports[0].materials[0].max));
        Assert.Equal((3, 5000, 2, 0), (all.fishing[0].items[0].count_max, all.fishing[0].items[0].rate,
            all.fishing[0].extraRates[0].list.Count, all.fishing[0].extraRates[1].list.Count));
        Assert.Equal((2, 9, 2, 2), (all.cruise_normal[0].Type, all.cruise_normal[0].box_count,
            all.cruise_normal[0].rewards.Count, all.cruise_normal[0].rewards[1].list[0].count));
        Assert.Equal((7, 5, 1, 8), (all.watchs[0].list[6].count, all.watchs[0].bonus[0].rate, all.watchs[0].bonus[0].min, all.watchs[0].bonus[0].max));
        Assert.Equal([30, 50, 100, 200, 300], all.crews[0].rental.Select(price => price.count).Concat(all.crews[0].reward.Select(reward => reward.count)));
        Assert.Equal((73002, 3), (all.roulette_buff[2][0].buff_id, all.roulette_buff[2][0].count));
        Assert.Equal([12, 24], all.mineMapTable.Select(row => row.depth.Count));
        Assert.Equal([" 1203", "10,5 0"], all.dialogues.Select(step => $"{(step.value_id > 0 ? "" : step.value)} {step.value_id}"));
        Assert.Equal([(0, 1), (5, 20)], all.nudges.Select(nudge => (nudge.rank.min, nudge.rank.max)));
        Assert.Equal((11, 10, 2.5f), (all.service_cost[0].list.Count, all.service_cost[0].list[10].count, all.service_cost[0].list[10].value));
        Assert.Equal(500, all.minigame_sidescrolling_mission[0].goal);
    }

    [Fact]
    public void A_master_has_the_number_of_his_character()
    {
        _content.File("tables/masters.tsv", "Int32\tString\nNpcID\tResource\n7\tchef\n");
        var folder = new TableFolder(_content.PathOf("tables"));
        Assert.True(folder.Read<MasterData>("masters") is [{ id: 7, resource: "chef", name: "", scripts: [] }] && folder.Faults.Count == 0);
    }

    [Fact]
    public void A_course_is_read_step_by_step()
    {
        static PointFishStageData Course(string columns, params string[] rows) =>
            PointFishStageData.Load(7, new(string.Join('\n', [columns.StartsWith("Index\tPoint3\tBend") ? "Int32\tString\tInt32" : "Int32", columns, .. rows])));

        var course = Course("Index\tPoint3\tBend", "2\t\t3", "0\t\t0", "1\t2/0/7\t");
        Assert.Equal([new(0, 0), new(0, 0), new(2, 3), new(2, 3)], course.bends);
        Assert.Equal([new(2, -2, 1, 0), new(7, -2, 1, 2)], course.datas);
        Assert.Equal([new(0, 0), new(4, 0), new(4, 0)], Course("Index", "4").bends);
    }

    [Fact]
    public void Two_more_tables_complete_the_world_map()
    {
        var cells = _content.Table("worldmaps", "Index=0; 3=101", "Index=1; 0=102").Read().worldmaps;
        var table = new FileTable("Int32\tInt32\tInt32\nIndex\t0\t3\n1\t5\t6\n0\t7\t8");
        WorldMapData.LoadWorldMapGroup(cells, table);
        WorldMapData.LoadWorldMapNext(cells, table);
        Assert.Equal(["0 3 101 8 8", "1 0 102 5 5"],
            cells.Where(cell => cell.id > 0).Select(cell => $"{cell.y} {cell.x} {cell.id} {cell.group} {cell.next}"));
    }

    [Fact]
    public void Tables_that_the_game_does_not_keep_can_be_read()
    {
        _content.File("tables/boards.tsv", "Int32\tString\tString\tString\nID\tReward\tStart\tEnd\n1\t10001,cash,3\t2026,3,1\t2026,3,15\n1\t10002,coin,5\n")
            .File("tables/exps.tsv", "Int32\tString\tInt32\tInt32\nID\tName\tExp\tCost\n7\tPotion\t50\t9\n");
        var folder = new TableFolder(_content.PathOf("tables"));
        var board = folder.Read<DatedAttendanceData>("boards").Single();
        var potion = folder.Read<ExpItemData>("exps").Single();
        Assert.Empty(folder.Faults);
        Assert.Equal((new DateTime(2026, 3, 1), new DateTime(2026, 3, 15), 2), (Local(board.start), Local(board.end), board.rewards.Count));
        Assert.Equal(("Potion", 50, 9), (potion.name, potion.value, potion.price));

        static DateTime Local(long seconds) => DateTimeOffset.FromUnixTimeSeconds(seconds).LocalDateTime;
    }

    [Fact]
    public void Shared_rewards_name_their_own_task()
    {
        var tasks = _content.Table("tasks", "ID=1; Reward_ID=9", "ID=2; Reward_ID=9")
            .Table("task_rewards", "ID=9; No=5", "ID=8; No=6", "ID=9; No=4").Read().tasks;
        Assert.Equal([(1, 5), (1, 4), (2, 5), (2, 4)], tasks.SelectMany(task => task.reward).Select(reward => (reward.id, reward.index)));
    }

    [Fact]
    public void The_slot_machine_wants_exactly_its_combination()
    {
        bool Wins(int[] combination, params int[] reels) => new SlotMachineData { id = [.. combination] }.isSuccess([.. reels]);
        Cases.Hold((Wins([3, 3], 3, 3, 5), true), (Wins([3, 3], 3, 3, 3), false), (Wins([7], 7, 1, 2), true),
            (Wins([7], 7, 7, 2), false), (Wins([7], 1, 7, 2), false));
    }

    [Fact]
    public void Linear_functions_round_halves_to_even_and_cap_their_uses()
    {
        var steps = new Linear2FuncData { intercept = 10, classSlope = 2.5f, likeSlope = 1 };
        var high = new Linear2FuncData { intercept = 120 };
        var low = new Linear2FuncData { intercept = -5 };
        Cases.Hold((steps.Calculate(2, 1), 12), (steps.Calculate(4, 1), 18), (steps.CalculateGemEnchantCost(1, 2), 12),
            (high.CalculateNPCRare(1, 1, 50), -10), (low.CalculateNPCRare(1, 1, 50), 50), (low.CalculateReputationRewardCoin(1, 1), 0));
    }
}
