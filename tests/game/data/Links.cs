using Engine;

namespace Game.Tests;

/// <summary>What the start makes of the tables, and how the rest of the game finds rows in them.</summary>
public sealed class Links : IDisposable
{
    readonly SmallContent _content = new();
    public void Dispose() => _content.Dispose();

    [Fact]
    public void Records_know_each_other()
    {
        var all = _content
            .Table("missions", "EventID=3; FrontMission=1", "EventID=1; FrontMission=9", "EventID=2; FrontMission=1")
            .Table("recipes", "ID=33002; Rank=1", "ID=33001; Rank=5").Table("materials", "MaterialID=40001")
            .Table("building_products", "ID=51001; Category=1; Sub_Category=2; Level=4; Product=33001,33002,33009",
                "ID=51002; Category=1; Sub_Category=2; Level=3; Tier=-1")
            .Table("building_services", "ID=52101; Fee+=1,1,1", "ID=52001; Fee+=1,1,1", "ID=52009; Fee+=1,1,1")
            .Table("building_service_upgrades", "Group=2; U_Step=1; ID=52050", "Group=1; U_Step=2; ID=52101", "Group=1; U_Step=1; ID=52001")
            .Table("building_upgrades", "Rank=2; Gold=3; Exp=4", "Rank=1; Gold=1; Exp=2", "Rank=3; Gold=5; Exp=6")
            .Table("building_counts_all", "ID=52001", "ID=1").Table("building_shards", "ID=82001; Building=52001")
            .Table("wheely_shop", "ID=52009", "ID=82001", "ID=40001").Table("nudges", "ID=1; Rank=1,2; Condition=[101,52001]")
            .Table("deco_score_list", "Map=1; Rank=1; Resource=a,b", "Map=0; Rank=2; Resource=a,b", "Map=0; Rank=1; Resource=a,b")
            .File("system/TownMap.xml", """<layout><asset class="TownMap"><items><item id="0"/><item id="1"/><item id="2"/></items></asset></layout>""")
            .File("system/TownGlobalSetting.xml", """<layout><asset class="TownGlobalSetting"><building_data>"""
                + """<items><item main="2"  sub="1"/><item main="3 1" sub="2 2"/></items></building_data></asset></layout>""")
            .Start();

        Assert.Equal([2, 3], all.missions[0].nextMission);
        Assert.Equal([33009, 33002, 33001], all.building_products[0].products);
        Assert.Equal("1 2 3", string.Join("; ", all.building_first_install_ranks.Select(first => $"{first.main} {first.sub} {first.rank}")));
        Assert.Equal([1, 0], new[] { 51001, 52001 }.Select(id => GameDatabaseSearch.Building(id)!.material_index));

        var (first, alone) = (all.building_services[0], all.building_services[1]);
        Assert.Equal((52001, 52101, 52009, 52009), (first.First, first.Last, alone.First, alone.Last));
        Assert.Equal([first, all.building_services[2], null], all.building_service_upgrades.Select(step => step.data));
        Assert.Equal([[1, 2], [4, 6], [9, 12]], all.building_upgrades.Select(rank => rank.max_values.Take(2)));

        Assert.Equal([null, first], all.building_counts_all.Select(limit => limit.data));
        Assert.Equal(all.building_counts_all[1].BUILDING_INSTALL_COUNT, all.nudges[0].states[0].handle);
        Assert.Equal([null, alone, first], all.wheely_shop.Select(offer => offer.building));
        Assert.Equal([33001, 33002, 40001], all.items.Select(item => item.id));
        Assert.Equal([[1, 2], [1], []], all.map_deco_scores.Values.Select(ranks => ranks.Select(rank => rank.rank)));
    }

    [Fact]
    public void Rows_are_found_by_halving()
    {
        _content.Table("recipes", "ID=30010", "ID=30030").Table("materials", "MaterialID=40001").Table("building_specials", "ID=7").Start();
        Cases.Hold((GameDatabaseSearch.RecipeIndex(5), 0), (GameDatabaseSearch.RecipeIndex(30020), 1),
            (GameDatabaseSearch.RecipeIndex(30030), 1), (GameDatabaseSearch.RecipeIndex(99999), 2),
            (GameDatabaseSearch.GuestIndex(1), 0), (GameDatabaseSearch.BuildingSpecial(7), 7), (GameDatabaseSearch.BuildingSpecial(8), 0));
        Assert.Null(GameDatabaseSearch.Recipe(40001));
        Assert.Same(GameDatabaseSearch.Material(40001), GameDatabaseSearch.Item(40001));
    }

    [Fact]
    public void Levels_are_found_by_what_they_need()
    {
        _content.Table("player_ranks", "Rank=1; Exp=0", "Rank=2; Exp=100", "Rank=3; Exp=300")
            .Table("playerLevels", "Rank=1; Building=51001; Count=1", "Rank=1; Building=10002; Count=50",
                "Rank=4; Building=51001; Count=2", "Rank=50; Building=51001; Count=4")
            .Table("silo_storage", "Capacity=30; Level=1", "Capacity=50; Level=2").Table("staff_exp", "Rank=2; Exp=10", "Rank=3; Exp=20")
            .Table("market_info_data", "Building=1; SlotNum=1; Rank=1; Cash=0", "Building=1; SlotNum=2; Rank=5; Cash=0",
                "Building=1; SlotNum=3; Rank=10; Cash=20", "Building=1; SlotNum=4; Rank=11; Cash=-1").Start();
        Cases.Hold((GameDatabase.findPlayerRank(-1), 0), (GameDatabase.findPlayerRank(99), 1),
            (GameDatabase.findPlayerRank(100), 2), (GameDatabase.FindExp(9), 300), (GameDatabase.findLevelNextExp(3), 0),
            (GameDatabase.findPlayerLevel(0)!.level, 1), (GameDatabase.findPlayerLevel(60)!.level, 50),
            (GameDatabase.findPlayerLevel(45)?.level ?? 0, 0), (GameDatabase.findBuildingTotalCount(4, 51001), 3),
            (GameDatabase.FindSiloNext(30)!.capacity, 50), (GameDatabase.FindSiloNext(50)!.capacity, 50), (GameDatabase.FindSiloNext(7)!.capacity, 30),
            (GameDatabase.FindMarketSlotCount(1, 1), 2), (GameDatabase.FindMarketSlotCount(1, 10), 3),
            (GameDatabase.FindMarketSlotCount(1, 11), 4), (GameDatabase.FindMarketSlotCount(2, 1), 0), (GameDatabase.FindMarketAddSlotCash(1, 3), 20),
            (GameDatabase.FindStaffLevel(5), 1), (GameDatabase.FindStaffLevel(15), 2));
        Cases.Hold((GameDatabase.findExpAmount(200), .5f), (GameDatabase.findExpAmount(300), 0), (GameDatabase.findExpAmount(1000), 0));
    }

    [Fact]
    public void Records_speak_the_players_language()
    {
        _content.Table("recipes", "ID=30001; Information=1000001", "ID=30002").Table("npcs", "ID=20101; Script=[hello,wave][bye,]")
            .Table("guests_vip", "ID=1; Rank=1,9; Script_Success=7,8")
            .Table("dialogues", "ID=1; Index=1; Behaviour=5; Value=7", "ID=1; Index=2; Behaviour=1; Value=7")
            .Texts("String_Item", "30001\tJuice\t주스", "1000001\tSweet@and cold\t").Texts("String_Others", "7\tThanks\t고마워요").Start();
        var all = GameDatabase.Instance;
        Assert.Equal(["Juice", "Sweet\nand cold", "30002"], [all.recipes[0].name, all.recipes[0].information, all.recipes[1].name]);
        Assert.Equal(["hello", "bye"], all.npcs[0].scripts.Select(line => line.script));

        GameDatabaseLanguage.SetLocalizationLanguage((int)GameDatabaseLanguage.E_LANGUAGES.LANG_KR);
        all.SetLocalize();
        Assert.Equal(["주스", "Sweet\nand cold", "고마워요", "8", "고마워요", "7"],
            [all.recipes[0].name, all.recipes[0].information, .. all.guests_vip[0].success, .. all.dialogues.Select(step => step.value)]);

        GameDatabaseLanguage.SetLocalizationLanguage(15);
        Assert.Equal((1, "English"), (GameDatabaseLanguage.GetCurrentLanguageEnum(), Preferences.Text("Language")));
    }

    [Fact]
    public void Forbidden_words_fall_back_to_english()
    {
        _content.Table("slangs", "Language=LANG_EN; Script=drat", "Language=LANG_EN; Script=heck").Start();
        Preferences.Set("Language", "Thai");
        Assert.Equal(["drat", "heck"], SlangFilter.GetAllContainedSlangWords("whatheckdrat", isMessage: false));
        Assert.False(SlangFilter.IsContain("DRAT", isMessage: false) || SlangFilter.IsContain("drat", isMessage: true));
    }
}
