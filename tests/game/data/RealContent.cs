using Engine;

namespace Game.Tests;

/// <summary>The tables that the game ships with.</summary>
public sealed class RealContent : IDisposable
{
    public RealContent() => World.Reset();
    public void Dispose() => World.Reset();

    [Fact]
    public void Tables_and_texts_have_no_fault()
    {
        // A missing picture or model stops nothing; ./play check names them.
        var faults = TableChecker.Check().Select(fault => $"{fault}").ToList();
        faults.RemoveAll(fault => fault.Contains("no picture") || fault.Contains("no model"));
        Assert.True(faults is [], string.Join('\n', faults));
    }

    /// <summary>Or a slip of the host would empty the towns of all his players.</summary>
    [Fact]
    public void In_the_place_of_a_downloaded_table_with_a_fault_the_games_own_serves()
    {
        const string Table = "tables/building_services.tsv", Other = "tables/recipes.tsv", Names = "texts/String_Item.tsv";
        var (all, goods, filling) = (GameDatabase.Instance.building_services.Count, GameDatabase.Instance.recipes.Count, GameDatabase.Instance.json_data.cruise.fill_time);
        var offered = Directory.CreateTempSubdirectory("sunmere");
        offered.CreateSubdirectory("tables");
        offered.CreateSubdirectory("texts");
        File.WriteAllText(Path.Combine(offered.FullName, Table), File.ReadAllText(Path.Combine(Resources.Root, Table)).Replace("\t300\t", "\tcheap\t"));
        // A spreadsheet has saved them with commas.
        foreach (var saved in (string[])[Other, "tables/building_source.tsv"])
            File.WriteAllText(Path.Combine(offered.FullName, saved), File.ReadAllText(Path.Combine(Resources.Root, saved)).Replace('\t', ','));
        File.WriteAllText(Path.Combine(offered.FullName, Names), File.ReadAllText(Path.Combine(Resources.Root, Names)).Replace("\n52094\t", "\n5209A\t"));
        File.WriteAllText(Path.Combine(offered.FullName, "tables/json_data.json"), "{");
        // A column that he has misnamed is none: all would be free.
        const string Decos = "tables/building_decos.tsv";
        File.WriteAllText(Path.Combine(offered.FullName, Decos), File.ReadAllText(Path.Combine(Resources.Root, Decos)).Replace("\tGold\t", "\tGolds\t"));
        // One that is newer than his table is not missed.
        File.WriteAllText(Path.Combine(offered.FullName, "tables/materials.tsv"), "Int32\tString\nMaterialID\tGold\n40001\t77");
        // He has written in one language, also what is new, and in none what is to be empty.
        File.WriteAllText(Path.Combine(offered.FullName, "texts/String_Guests.tsv"),
            "Int32\tString\nID\tKorean\n2010001\t아직 안 가요.\n2010002\t\n2019999\t또 왔어요.");
        File.WriteAllText(Path.Combine(offered.FullName, "texts/TutorialScript.tsv"), "String\tString\nID\tEnglish\nINTORO_0\tRain.");
        File.WriteAllText(Path.Combine(offered.FullName, "texts/String_Others.tsv"), "Int32\tString\nID\tEnglisch\n1\tBoat");
        try
        {
            Resources.Lay(offered.FullName);
            World.Reset();
            var found = GameDatabase.Instance;
            Assert.Equal((all, goods, filling), (found.building_services.Count, found.recipes.Count, found.json_data.cruise.fill_time));
            found.Initialize();
            Assert.Equal("Sunbed", GameDatabaseSearch.Building(52094)!.name);
            Assert.NotNull(GameDatabaseSearch.Building(52094)!.sources);
            Assert.Equal(("My towel and I are staying.", "", "또 왔어요."), (found.language[2010001], found.language[2010002], found.language[2019999]));
            Assert.Equal("Fishing boat", found.language[1]);
            Assert.Equal("Rain.", Assert.Single(found.tutorial_scripts, line => line.id == "INTORO_0").script);
            Assert.Contains(found.tutorial_scripts, line => line.id == "INTORO_1");
            Assert.Equal(40001, Assert.Single(found.materials).id);
            Assert.Contains(found.building_decos, one => one.cost is { type: KZMType.Gold, count: > 0 });
            Assert.Equal(7, Log.Errors);
        }
        finally
        {
            Resources.Use(Resources.Root);
            offered.Delete(true);
        }
    }

    static Economy Started()
    {
        GameDatabase.Instance.Initialize();
        return new(GameDatabase.Instance);
    }

    [Fact]
    public void The_economy_holds() => Assert.Empty(Started().Faults());

    static readonly Dictionary<string, Action<GameDatabaseImpl>> Mistakes = new()
    {
        ["Level 26 brings nothing new"] = _ => GameDatabaseSearch.Building(52024)!.level = 27,
        ["before its ingredient Wheat"] = _ => GameDatabaseSearch.Recipe(33003)!.player_rank = 9,
        ["Rope is needed"] = all => all.building_obstacles.RemoveAll(obstacle => obstacle.id == 58004),
        ["Tip can be earned without limit: buy Driftwood chair, sell it"] = _ => GameDatabaseSearch.Building(54045)!.sell.count = 21,
        ["Gold can be earned without limit: buy Sand path, sell it, win Gold from box 2"] = _ => GameDatabaseSearch.Building(54004)!.sell.count = 1,
    };

    public static TheoryData<string> Complaints => [.. Mistakes.Keys];

    [Theory, MemberData(nameof(Complaints))]
    public void A_mistake_in_the_economy_is_named(string complaint)
    {
        var economy = Started();
        Mistakes[complaint](GameDatabase.Instance);
        Assert.Contains(economy.Faults(), fault => fault.Contains(complaint));
    }
}
