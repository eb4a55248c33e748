using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Centering : Host
{
    const string Town = "USER_Town2";

    readonly WirePlayer _player;

    public Centering()
    {
        Write("system/TownGlobalSetting.xml", """<asset><work_center default_slot_count="1" max_slot_count="2"/></asset>""");
        _player = Player();
        var Data = JsonNode.Parse("""{"data": {"51002": {"7": 100, "8": 200}}}""");
        _player.Ask("USER_SET", new { Data = new { list = new[] { new { Type = 1, Key = Town, Data } } } });
    }

    JsonNode? Update(object data) => _player.Ask("WORK_CENTER", new { @operator = "update", data })["update"];
    JsonNode? MoveIn(int index) => Update(new { remove = new { id = 51002, index, town = Town } });
    JsonNode? MoveOut(int index) => Update(new { add = new { id = 51002, index, town = Town, position = 300 } });

    IEnumerable<int> Inside => _player.Ask("WORK_CENTER", new { @operator = "load" })["data"]!["list"]!.AsArray()
        .Select(entry => (int)entry!["index"]!);

    [Fact]
    public void A_workshop_is_in_one_place_however_often_its_move_is_asked_for()
    {
        Update(new { open_slot_count = 2 });
        Assert.Equal("""{"8":200}""", MoveIn(7)!["data"]!.ToJsonString());
        Assert.Null(MoveIn(7));
        Assert.Equal([7], Inside);
        Assert.Equal("""{"8":200,"7":300}""", MoveOut(7)!["data"]!.ToJsonString());
        Assert.Null(MoveOut(7));
        Assert.Empty(Inside);
    }

    [Fact]
    public void A_full_center_leaves_the_workshop_in_its_town()
    {
        MoveIn(7);
        Update(new { open_slot_count = 3 });
        Assert.Null(MoveIn(8));
        Update(new { open_slot_count = 2 });
        Assert.Null(MoveIn(8)!["data"]);
        Assert.Equal([7, 8], Inside);
    }

    [Fact]
    public void A_list_changes_the_order_and_nothing_else()
    {
        Update(new { open_slot_count = 2 });
        MoveIn(7);
        MoveIn(8);
        Update(new { list = new[] { new { id = 51002, index = 9 }, new { id = 51002, index = 8 } } });
        Assert.Equal([8, 7], Inside);
    }
}
