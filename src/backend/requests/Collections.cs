using System.Text.Json.Nodes;

namespace Backend;

/// <summary>What a player gathers outside his record: the book of buildings he has owned, and shards.</summary>
static class Collections
{
    const string Book = "item_book", Shards = "shards";
    const int NoBookYet = 2, LargestBook = 5000;

    [Event("ITEM_BOOK2", "load")]
    static object LoadBook(Call call) => call.Doc(Book) is { } book ? new { result = 0, list = book["list"] } : new { result = NoBookYet };

    [Event("ITEM_BOOK2", "set")]
    static void SetBook(Call call, int[] data)
    {
        Refused.Unless(data.Distinct().Count() <= LargestBook, Refused.TooLarge);
        call.Keep(Book, new() { ["list"] = new JsonArray([.. data.Distinct().Select(id => (JsonNode)id)]) });
    }

    [Event("ITEM_BOOK2", "add")]
    static void AddToBook(Call call, int[] data) => SetBook(call, [.. call.Doc(Book)?["list"]!.AsArray().GetValues<int>() ?? [], .. data]);

    [Event("BUILDING_SHARD", "load")]
    static object LoadShards(Call call) => new
    {
        result = 0,
        batch = Once.LastBatch(call),
        list = (call.Doc(Shards) ?? [])
            .Select(shard => new { id = int.Parse(shard.Key), count = shard.Value, isNew = false }),
    };

    /// <param name="data">Gains and losses by shard.</param>
    [Event("BUILDING_SHARD", "changeCountList")]
    static void ChangeShards(Call call, Dictionary<int, int> data) => call.Change(Shards, shards =>
    {
        foreach (var (id, change) in data)
            shards[$"{id}"] = Math.Clamp(((long?)shards[$"{id}"] ?? 0) + change, 0, int.MaxValue);
    });

    [Event("BUILDING_SHARD", "clear")]
    static void ClearShards(Call call) => call.Keep(Shards, []);
}
