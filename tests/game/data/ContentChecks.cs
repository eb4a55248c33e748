namespace Game.Tests;

/// <summary>A small sound content; each case breaks one thing in it and hears about exactly that.</summary>
public sealed class ContentChecks : IDisposable
{
    const string Picture = "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'/>";

    readonly SmallContent _content = new SmallContent()
        .Table("player_ranks", "Rank=1; Exp=0", "Rank=2; Exp=10")
        .Table("guests", "ID=1; Resource=girl; Rank=1,2")
        .Table("guest_orders", "ID=1; MinRank=1; MaxRank=2; Attribute0=21; MinRecipeRank0=1; MaxRecipeRank0=5; Count0=1")
        .Table("guest_controls", "ID=1; Rank=1").Table("mission_dailys", "EventID=1; Rank=1").Table("tipLoadings", "Tip=Tap; Rank=1")
        .Table("recipes", "ID=30001; Resource=juice; Rank=1; View=1; Status=10; MakeCash=10; Attribute=21; rSushi1=33001; Count1=2",
            "ID=33001; Resource=juice; Status=10; MakeCash=10")
        .Table("gachas", "ID=60001; Goods=30001; Count=1; Rate=100")
        .Table("item_boxs", "ID=61001; Reward=30001; Rate=70", "ID=61001; Reward=33001; Rate=30")
        .Texts("String_Item", "30001\tJuice", "33001\tOrange", "61001\tBox")
        .File("character/girl.xml", "<object/>").File("icons/juice.svg", Picture);

    public void Dispose() => _content.Dispose();

    List<string> Faults()
    {
        _content.Read();
        return [.. TableChecker.Check().Select(fault => fault.ToString())];
    }

    [Fact]
    public void Sound_content_has_no_fault() => Assert.Empty(Faults());

    [Theory]
    [InlineData("recipes", "\t33001\t2", "\t33x\t2", "tables/recipes.tsv:3: rSushi1: \"33x\" is no whole number.")]
    [InlineData("recipes", "\t33001\t2", "\t33009\t2", "tables/recipes.tsv:3: rSushi: there is no 33009.")]
    [InlineData("recipes", "\tjuice\t", "\tjuce\t", "tables/recipes.tsv:3: Resource: there is no picture juce (did you mean 'juice'?).")]
    [InlineData("recipes", "\nID\t", "\nId\t", "tables/recipes.tsv:2: The column ID is missing.")]
    [InlineData("recipes", "\n33001\t", "\n30001\t", "tables/recipes.tsv:4: There is a row ID 30001 before this one, and only the first counts.")]
    [InlineData("guests", "girl", "boy", "tables/guests.tsv:3: Resource: there is no model character/boy.")]
    [InlineData("guests", "1,2", "1,1", "tables/guests.tsv:1: No guest of grade 0 comes at level 2.")]
    [InlineData("gachas", "100", "0", "tables/gachas.tsv:3: Nothing can be drawn here: no weight is above 0.")]
    [InlineData("item_boxs", "\t30\t", "\t0\t", "tables/item_boxs.tsv:4: What has a rate of 0 is never drawn.")]
    [InlineData("player_ranks", "\n2\t", "\n3\t", "tables/player_ranks.tsv:1: There is no row for level 2.")]
    [InlineData("guest_orders", "\t21\t", "\t29\t",
        "tables/guest_orders.tsv:3: No goods of level 1 to 5 have one of these attributes, and the guest would search for ever.")]
    [InlineData("../texts/String_Item", "33001", "33002", "tables/recipes.tsv:4: There is no text 33001 for the name.")]
    [InlineData("../texts/String_Item", "33001", "30001", "texts/String_Item.tsv:4: 30001 has a text already, in line 3 of String_Item.tsv.")]
    public void A_broken_cell_is_named(string table, string cell, string broken, string fault)
    {
        var file = _content.PathOf($"tables/{table}.tsv");
        var text = File.ReadAllText(file);
        Assert.Contains(cell, text);
        File.WriteAllText(file, text.Replace(cell, broken));
        Assert.Contains(fault, Faults());
    }

    [Fact]
    public void Two_records_on_one_text_are_named()
    {
        _content.Table("currencies", "ID=30001; Resource=juice");
        Assert.Contains(Faults(), fault => fault.Contains("30001 is also a row of"));
    }
}
