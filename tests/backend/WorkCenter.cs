using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class WorkCenter : Host
{
    const string Town = "USER_Town2";

    readonly WirePlayer _player;

    public WorkCenter()
    {
        _player = Player();
        _player.Save(WirePlayer.Whole(Town, JsonNode.Parse("""{"data": {"51002": {"7": 100, "8": 200}}}""")!));
    }

    static object In(int index) => new { remove = new { id = 51002, index, town = Town } };
    static object Out(int index) => new { add = new { id = 51002, index, town = Town, position = 300 } };

    JsonNode? Update(object data) => _player.Ask("WORK_CENTER", new { @operator = "update", data })["update"];
    void Refuses(object data) => Assert.NotNull(_player.Error("WORK_CENTER", new { @operator = "update", data }));

    IEnumerable<int> Inside => _player.Ask("WORK_CENTER", new { @operator = "load" })["data"]!["list"]!.AsArray()
        .Select(entry => (int)entry!["index"]!);

    [Fact]
    public void A_workshop_is_in_one_place_however_often_its_move_is_asked_for()
    {
        Update(new { open_slot_count = 2 });
        Assert.Equal("""{"8":200}""", Update(In(7))!["data"]!.ToJsonString());
        Refuses(In(7));
        Assert.Equal([7], Inside);
        Assert.Equal("""{"8":200,"7":300}""", Update(Out(7))!["data"]!.ToJsonString());
        Refuses(Out(7));
        Assert.Empty(Inside);
    }

    [Fact]
    public void A_full_center_leaves_the_workshop_in_its_town()
    {
        Update(In(7));
        Refuses(new { open_slot_count = 3 });
        Refuses(In(8));
        Update(new { open_slot_count = 2 });
        Assert.Null(Update(In(8))!["data"]);
        Assert.Equal([7, 8], Inside);
    }

    [Fact]
    public void A_list_changes_the_order_and_nothing_else()
    {
        Update(new { open_slot_count = 2 });
        Update(In(7));
        Update(In(8));
        Update(new { list = new[] { new { id = 51002, index = 9 }, new { id = 51002, index = 8 } } });
        Assert.Equal([8, 7], Inside);
    }
}
