using Common;
using Engine;

namespace Game.Tests;

public sealed class TableFiles : IDisposable
{
    readonly SmallContent _content = new();
    public void Dispose() => _content.Dispose();

    [Theory]
    [InlineData("\n"), InlineData("\r\n"), InlineData("\r")]
    public void A_table_reads_the_same_with_any_line_ending(string end)
    {
        var table = new FileTable(string.Join(end, "Int32\tEmpty\tString", "ID\tMemo\tName", "10\tx\t\"a\tb\"", "", "2\t\tsay \"hi\"", "10", "\t\tnobody"));
        Assert.Equal(["2: say \"hi", "10: a\tb", "10: "],
            table.By("ID").SelectMany(rows => rows).Select(row => $"{row.GetInt("ID")}: {row["Name"]}"));
        Assert.Equal((0, "", 5), (table.Rows[0].GetInt("Absent"), table.Rows[0]["Memo"], table.Rows[1].Line));
    }

    [Theory]
    [InlineData("Int32\tText\nID\tName\n", "needs one such as Int32 or String")]
    [InlineData("Int32\tString\nID\tID\n", "two columns ID")]
    [InlineData("Int32", "a line of types and a line of column names")]
    public void What_is_no_table_says_why(string text, string why) =>
        Assert.Contains(why, Assert.Throws<ContentException>(() => new FileTable(text, "x.tsv")).Message);

    /// <summary>One broken cell in each way that a cell can be broken, and what its author is told.</summary>
    [Theory]
    [InlineData("recipes", "ID=30001; MakeTime=3o", "MakeTime: \"3o\" is no whole number")]
    [InlineData("recipes", "ID=30001; BonusReward=[1,33001]", "BonusReward: \"1,33001\" needs 3 values: map_id, id, count")]
    [InlineData("building_obstacles", "ID=58001; Reward=40001,1,2", "Reward: \"40001,1,2\" needs square brackets")]
    [InlineData("building_obstacles", "ID=58001; Reward=[40001,1,2", "lacks a closing bracket")]
    [InlineData("building_services", "ID=52001", "Fee+: An empty text needs 3 values")]
    [InlineData("alchemy_cards", "Type=1; Rate=70; Star=1,2; Rate_Reward=1,2,3,4", "Rate: \"70\" needs 2 values")]
    [InlineData("npcs", "ID=20101; Job=COOK", "\"COOK\" is no KZMJob")]
    [InlineData("mineMapTable", "Depth=1; Block=[1,2,3]", "needs 12 blocks")]
    [InlineData("missions", "EventID=160001; Reward=[10002]", "Reward: \"[10002]\" lacks a piece")]
    public void A_broken_cell_leaves_out_its_table_and_no_other(string table, string row, string why)
    {
        var faults = new List<string>();
        void Hear(LogKind kind, string text, string stack) => faults.Add(text);
        Log.Written += Hear;
        var all = _content.Table(table, row).Table("currencies", "ID=10001").Read();
        Log.Written -= Hear;
        Assert.Contains($"{table}.tsv:3: ", Assert.Single(faults));
        Assert.Contains(why, faults[0]);
        Assert.Single(all.currencies);
        Assert.Equal((0, 0, 0), (all.recipes.Count, all.building_services.Count, all.npcs.Count));
    }

    [Fact]
    public void Settings_come_from_json()
    {
        var all = _content.File("tables/json_data.json",
            "\uFEFF" + """{ "cruise": { "fill_time": 480 }, "mao_pot": { "rate_list": [ { "id": 3, "count": 7 } ] } }""").Read();
        Assert.Equal((480, 0, 7), (all.json_data.cruise.fill_time, all.json_data.cruise.travel_time, all.json_data.mao_pot.rate_list[0].count));

        foreach (var slip in (string[])["{\n \"cruise\": {\n \"fill_tim\": 480 } }", """{ "cruise": { "fill_time": 48000000000 } }"""])
        {
            _content.File("tables/json_data.json", slip).Read();
            Assert.Equal(1, Log.Errors);
        }
    }
}
