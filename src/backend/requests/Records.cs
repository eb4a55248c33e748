using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Common;

namespace Backend;

/// <summary>The player's record: his saved parts. What he gives himself is the game's business and is not checked here.</summary>
static class Records
{
    public const string Info = "USER_Info";
    /// <summary>Bytes of all parts together. After years of play they are 100,000; a profile has 500, and is read for every list in which it stands.</summary>
    const int LargestRecord = 1 << 20, LargestProfile = 2 << 10;

    [Migration("records", 1)]
    const string Tables = """
        CREATE TABLE part (player TEXT REFERENCES player ON DELETE CASCADE, key TEXT, data TEXT NOT NULL,
            seen TEXT NOT NULL, PRIMARY KEY (player, key));
        """;

    /// <summary>Gives a new player his starting record.</summary>
    public static void Begin(Call call)
    {
        var record = call.Server.Content.StartingRecord(call.Server.StartingRecord);
        var info = record[Info] ??= new JsonObject();
        (info["player_id"], info["create_time"]) = (call.Me, call.Date / 1000);
        foreach (var (key, data) in record) new Part(key, data!.AsObject(), []).Save(call);
    }

    sealed record Offer(string key, JsonObject value);
    sealed record Offers(List<Offer?> list);

    /// <summary>
    /// The game sends each part as it has it now; that is kept only where nothing is stored yet. A newer one, with parts that are unknown here, stays
    /// out: what it put there would be lost, and its price paid.
    /// </summary>
    [Event("LOAD_USER_3", Longest = LargestRecord)]
    static object Load(Call call, Offers Data)
    {
        Refused.Unless(Data.list.Count <= ChangePackets.Keys.Count
            && Data.list.All(offer => offer != null && ChangePackets.Keys.Contains(offer.key)));
        Claims.MailUnsettled(call);
        Neighbours.Advance(call);
        Messages.DropWaiting(call);
        var parts = Data.list.ConvertAll(offer => LoadOrBegin(call, offer!.key, offer.value));
        return new { result = parts.Select(part => new { PlayerId = call.Me, part.Key, part.Data }), unpaid = Claims.Unpaid(call) };
    }

    /// <summary>A record that has no room left must load all the same.</summary>
    static Part LoadOrBegin(Call call, string key, JsonObject value)
    {
        var part = Part.Load(call, key);
        if (part == null)
        {
            part = new(key, value, []);
            if (part.Fits(call, Wire.Write(value))) part.Save(call);
        }
        Once.BringUpToDate(call, part);
        return part;
    }

    /// <summary>One part alone, for older games. What is owed waits until all are asked for.</summary>
    [Event("LOAD_USER_2", Longest = LargestRecord)]
    static object LoadOne(Call call, string Key, JsonObject Data)
    {
        Refused.Unless(ChangePackets.Keys.Contains(Key));
        var part = LoadOrBegin(call, Key, Data);
        return new { User = new { _id = new Dictionary<string, string> { ["$oid"] = call.Me }, _data = part.Data } };
    }

    /// <summary>A packet that can never be applied is acknowledged too: the game would send it for ever, and nothing after it.</summary>
    [Event("USER_SET", From = Caller.ShutOut, Longest = LargestRecord)]
    static object Set(Call call, JsonElement Data)
    {
        var packets = Data.ValueKind == JsonValueKind.Object ? JsonObject.Create(Data)!["list"] as JsonArray : null;
        Refused.Unless(packets?.All(packet => packet is JsonObject) == true);
        // The game has given this batch up, and sent its packets again together with newer ones.
        Refused.Unless(call.Number > call.Login.LastSave, Refused.Repeated);
        var batch = new Batch();
        var results = new List<Result>();
        // Everybody waits while one request is answered. The game keeps what is put off, and sends it again.
        foreach (var packet in packets!.Cast<JsonObject>().TakeWhile(batch.HasRoomFor))
            results.Add(Value<string>(packet["Key"]) == ChangePackets.ReceiptKey ? Settle(call, packet) : Apply(call, packet, batch));
        bool isProfile = batch.Changed.ContainsKey(Info);
        var looked = isProfile ? LooksOf(call) : default;
        foreach (var part in batch.Changed.Values) part.Save(call);
        if (isProfile && LooksOf(call) != looked) Friends.Tell(call, call.Me);
        if (batch.Dropped is [var first, ..]) call.Server.Report($"The back end dropped {batch.Dropped.Count} changes, such as {first}");
        call.Login.LastSave = call.Number;
        Players.NoteSeen(call);
        return new { time = call.Now, date = call.Date, results };
    }

    /// <summary>What others see of the caller at a glance.</summary>
    static (string Name, int Level, int TownRank, int HillRank, int Photo, string PhotoUrl) LooksOf(Call call)
    {
        var me = ProfileOf(call, call.Me);
        return (me.name, me.rank, me.town_rank, me.town_rank2, me.photo, me.photo_url);
    }

    /// <summary>What one request has done so far.</summary>
    sealed class Batch
    {
        const int MostElements = 200_000;

        int _operations;

        public Dictionary<string, Part> Changed { get; } = [];
        public List<string> Dropped { get; } = [];
        /// <summary>Of the lists that had to be looked through.</summary>
        public int Elements { get; set; }

        public bool HasRoomFor(JsonObject packet)
        {
            _operations += Math.Min(ChangePackets.OperationsOf(packet), ChangePackets.MostOperations);
            return _operations <= ChangePackets.MostOperations && Elements < MostElements;
        }
    }

    sealed record Result(int type, string key, int code = 0);

    static Result Settle(Call call, JsonObject receipt)
    {
        Claims.Settle(call, Value<string>(receipt["Data"]) ?? "");
        return new(0, ChangePackets.ReceiptKey);
    }

    static Result Apply(Call call, JsonObject packet, Batch batch)
    {
        var result = new Result(Value<int>(packet["Type"]),
            Value<string>(packet["Key"]) is { } known && ChangePackets.Keys.Contains(known) ? known : "");
        try
        {
            if (result.key == "") throw new FormatException("It names no part of the record.");
            bool whole = result.type == ChangePackets.WholePart;
            var part = batch.Changed.GetValueOrDefault(result.key) ?? (whole ? null : Part.Load(call, result.key)) ?? new(result.key, [], []);
            batch.Elements += ChangePackets.Apply(part.Data, packet, part.Seen);
            batch.Changed[part.Key] = part;
        }
        catch (FormatException e) { batch.Dropped.Add($"one of type {result.type} to \"{result.key}\". {e.Message}"); }
        return result;
    }

    /// <summary>With "cash" it is the paid form; the price is the designers', not the one sent.</summary>
    [Event("USER_CHANGE_NAME")]
    static object Rename(Call call, string name, long? cash = null)
    {
        var info = Part.Load(call, Info)!;
        long balance = Value<long>(info.Data["cash"]), price = cash == null ? 0 : call.Server.Content.Setting("nickname_change_cost");
        name = name.Trim();
        if (name.Length < TextRules.ShortestName || name != PublicText.Clean(name, TextRules.LongestName) || TextRules.IsTaken(name) || balance < price)
            return new { _return_code = -1, return_code = -1, cash = balance };
        ChatTree.Rename(call, ProfileOf(call, call.Me).name, name, about: call.Me);
        info.Data["name"] = name;
        info.Data["cash"] = balance - price;
        info.Save(call);
        // He has done so before the order has reached him.
        if (!HouseRules.IsNameBanned(call, call.Me, name)) Messages.DropWaiting(call, HostDesk.TakeAnotherName);
        Friends.Tell(call, call.Me);
        return new { _return_code = 0, return_code = 0, cash = balance - price };
    }

    public static int LevelOf(Call call) => Math.Max(1, Value<int>(Part.Load(call, Info)?.Data["rank"]));

    /// <summary>What others may know of a player: never his balances.</summary>
    public static Profile ProfileOf(Call call, string player)
    {
        var info = Part.Load(call, Info, player)!.Data;
        string name = NameIn(info);
        if (HouseRules.IsNameBanned(call, player, name)) name = HouseRules.HiddenName;
        return new(player, name, Math.Max(1, Value<int>(info["rank"])), Value<int>(info["photo"]))
        {
            gender = Value<int>(info["gender"]),
            exp = Value<int>(info["exp"]),
            town_rank = Value<int>(info["town_rank"]),
            town_exp = Value<int>(info["town_exp"]),
            town_rank2 = Value<int>(info["town_rank2"]),
            town_exp2 = Value<int>(info["town_exp2"]),
            create_time = Value<uint>(info["create_time"]),
            // Any other address would have the viewer's game call on a machine of this player's choice.
            photo_url = Value<string>(info["photo_url"]) is { } url && Passes.IsPicture(url) ? url : "",
        };
    }

    /// <summary>As he has written it, also when the host has banned it.</summary>
    public static string NameOf(Call call, string player) => NameIn(Part.Load(call, Info, player)!.Data);

    static string NameIn(JsonObject info) => PublicText.Clean(Value<string>(info["name"]), TextRules.LongestName);

    public sealed record Profile(string player_id, string name, int rank, int photo)
    {
        public int gender { get; init; }
        public int exp { get; init; }
        public int town_rank { get; init; }
        public int town_exp { get; init; }
        public int town_rank2 { get; init; }
        public int town_exp2 { get; init; }
        public long create_time { get; init; }
        public string photo_url { get; init; } = "";
    }

    /// <summary>A part is whatever the game wrote: a member of another kind reads as missing.</summary>
    public static T? Value<T>(JsonNode? node) => node is JsonValue value && value.TryGetValue(out T? read) ? read : default;

    /// <param name="Seen">See <see cref="ChangePackets.Apply"/>.</param>
    public sealed record Part(string Key, JsonObject Data, List<string> Seen)
    {
        public static Part? Load(Call call, string key, string? player = null) => call.Store.One(
            "SELECT data, seen FROM part WHERE player = ?1 AND key = ?2",
            row => new Part(key, Wire.ReadStored(row.GetString(0)), [.. row.GetString(1).Split('\n', StringSplitOptions.RemoveEmptyEntries)]),
            player ?? call.Me, key) ?? OfNeighbour(call, key, player ?? call.Me);

        static Part? OfNeighbour(Call call, string key, string player) =>
            Neighbours.Find(call, player)?.Part(call, key) is { } data ? new(key, data, []) : null;

        public bool Fits(Call call, string json)
        {
            int size = Encoding.UTF8.GetByteCount(json);
            long others = call.Store.Number("SELECT ifnull(sum(octet_length(data)), 0) FROM part WHERE player = ?1 AND key <> ?2", call.Me, Key);
            return size + others <= LargestRecord && (Key != Info || size <= LargestProfile);
        }

        public Part Save(Call call)
        {
            var json = Wire.Write(Data);
            Refused.Unless(Fits(call, json), Refused.TooLarge);
            call.Store.Run("INSERT INTO part VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET data = ?3, seen = ?4",
                call.Me, Key, json, string.Join('\n', Seen));
            return this;
        }
    }
}
