using System.Text.Json;
using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>
/// The workshops that run inside the work center. Each is either in its list or in a town's layout, never both.
/// </summary>
static class WorkCenter
{
    const string Kind = "work_center";

    sealed record Entry(int id, long index);

    sealed record Move(int id, long index, string town, int position = 0);

    /// <param name="remove">A building that leaves the town for the center.</param>
    /// <param name="add">One that goes the other way.</param>
    sealed record Change(Entry[]? list = null, int? open_slot_count = null, Move? remove = null, Move? add = null);

    [Event("WORK_CENTER", "load")]
    static object Load(Call call) => new { data = Of(call) };

    /// <summary>The caller's center; for a friend's, ask as him.</summary>
    public static JsonObject Of(Call call) => call.Doc(Kind) ?? new()
    {
        ["version"] = 1,
        ["open_slot_count"] = call.Server.Content.Setting("default_slot_count"),
        ["list"] = new JsonArray(),
    };

    [Event("WORK_CENTER", "update")]
    static object Update(Call call, Change data)
    {
        var center = Of(call);
        var inside = center["list"].Deserialize<List<Entry>>(Wire.Options)!;
        int slots = data.open_slot_count ?? Value<int>(center["open_slot_count"]);
        Refused.Unless(slots >= Value<int>(center["open_slot_count"]));
        Refused.Unless(slots <= call.Server.Content.Setting("max_slot_count"));
        Refused.Unless(data.remove == null || data.add == null);

        object? update = data.remove != null ? MoveIn(call, data.remove, inside)
            : data.add != null ? MoveOut(call, data.add, inside)
            : null;
        Refused.Unless(inside.Count <= slots);

        // The game's list only gives the order: an old one must not lose a workshop or bring one back.
        var ordered = (data.list ?? []).Intersect(inside).Union(inside);
        center["list"] = JsonSerializer.SerializeToNode(ordered, Wire.Options);
        center["open_slot_count"] = slots;
        call.Keep(Kind, center);
        return new { update };
    }

    static object MoveIn(Call call, Move move, List<Entry> inside) => ChangeLayout(call, move, copies =>
    {
        Refused.Unless(copies.Remove($"{move.index}"), Refused.Gone);
        inside.Add(new(move.id, move.index));
    });

    static object MoveOut(Call call, Move move, List<Entry> inside) => ChangeLayout(call, move, copies =>
    {
        Refused.Unless(inside.Remove(new(move.id, move.index)), Refused.Gone);
        copies[$"{move.index}"] = move.position;
    });

    /// <summary>Changes where the copies of one kind stand, and answers with what is left of them.</summary>
    static object ChangeLayout(Call call, Move move, Action<JsonObject> change)
    {
        Refused.Unless(move.town is "USER_Town2" or "USER_Town3");
        var town = Part.Load(call, move.town) ?? throw new Refused(Refused.Gone);
        if (town.Data["data"] is not JsonObject layout) town.Data["data"] = layout = [];
        string id = $"{move.id}";
        if (layout[id] is not JsonObject copies) layout[id] = copies = [];
        change(copies);
        if (copies.Count == 0) layout.Remove(id);
        town.Save(call);
        return new { id, data = layout[id], move.town };
    }
}
