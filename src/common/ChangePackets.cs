using System.Text.Json.Nodes;

namespace Common;

/// <summary>
/// Applies the game's change packets {"Time", "Type", "Key", "Hash", "Data"} to the stored parts of a player's record. The game sends a
/// packet again until it is acknowledged, so applying one twice must do no harm.
/// </summary>
public static class ChangePackets
{
    public const int WholePart = 1, Property = 2, ListOperation = 3, ListOperations = 30, KeyedOperation = 4, KeyedOperations = 40;
    /// <summary>Of one packet, and of one request.</summary>
    public const int MostOperations = 1000;
    /// <summary>The "Key" of a packet that changes no part: its "Data" names a claim that the game has booked.</summary>
    public const string ReceiptKey = "RECEIPT";
    /// <summary>So many of the latest list packets are known again when they are repeated.</summary>
    public const int Remembered = 100;
    const int LongestList = 5000;

    /// <summary>The parts of a record.</summary>
    public static readonly IReadOnlySet<string> Keys = new HashSet<string>("""
        Town Work Town2 Land Guest NPC Town3 Land2 Guest2 NPC2 Info Barn Building BuildLimit Map Achievement PlayTime Mission DailyMission Construct
        Tutorial RichFriend Buff Chapter PlayTimeReward ServiceFee Widget BuildingUpgrade Record ServiceLimitRelease Barn2 BuildingStorage Lobby
        Staff WeeklyMission DecoSlots Outbox
        """.Split([' ', '\r', '\n'], StringSplitOptions.RemoveEmptyEntries).Select(name => "USER_" + name));

    /// <param name="part">The part that the packet's "Key" names.</param>
    /// <param name="seen">
    /// Kept with the part from packet to packet. A removal that names only a position would hit the next element when it is repeated, so the
    /// latest list packets without a "Hash" are noted here and applied once.
    /// </param>
    /// <returns>How many elements it had to look through.</returns>
    /// <exception cref="FormatException">The packet has no known form; nothing has changed.</exception>
    public static int Apply(JsonObject part, JsonObject packet, List<string>? seen = null)
    {
        var (type, hash, data) = (Whole(packet["Type"]), Whole(packet["Hash"]), packet["Data"]);
        if (type == WholePart)
        {
            var members = data as JsonObject ?? throw new FormatException("A whole part must be an object.");
            part.Clear();
            foreach (var (name, value) in members) part[name] = value?.DeepClone();
            // What follows the whole part in a repeated batch has just been undone.
            seen?.Clear();
            return 0;
        }
        if (OperationsOf(packet) > MostOperations) throw new FormatException("A packet has too many operations.");
        bool keyed = type is KeyedOperation or KeyedOperations;
        List<Operation> operations = (type, data) switch
        {
            (Property or ListOperation or KeyedOperation, _) => [Operation.Read(data, keyed)],
            (ListOperations or KeyedOperations, JsonArray several) => [.. several.Select(one => Operation.Read(one, keyed))],
            _ => throw new FormatException("A packet has no known type, or its data do not fit the type."),
        };
        if (operations.Exists(operation => operation.Operator != null && part[operation.Property] is JsonArray { Count: > LongestList }))
            throw new FormatException("A list is too long to be changed by its elements.");
        if (type is ListOperation or ListOperations && hash == null && seen != null && IsRepeat(Whole(packet["Time"]), operations, seen)) return 0;
        var lists = new Dictionary<string, ListByIds>();
        foreach (var operation in operations)
        {
            if (operation.Operator == null)
            {
                part[operation.Property] = operation.Value?.DeepClone();
                lists.Remove(operation.Property);
            }
            else if (keyed) ByKey(Member<JsonObject>(part, operation.Property, []), operation);
            else
            {
                if (!lists.TryGetValue(operation.Property, out var list))
                    lists[operation.Property] = list = new(Member<JsonArray>(part, operation.Property, []));
                list.Apply(operation, hash);
            }
        }
        return lists.Values.Sum(list => list.Length);
    }

    public static int OperationsOf(JsonObject packet) => packet["Data"] is JsonArray several ? several.Count : 1;

    static bool IsRepeat(long? time, List<Operation> operations, List<string> seen)
    {
        if (operations.Count == 0) return false;
        var mark = $"{time} {operations.Count} {operations[0].Operator} {operations[0].Index}";
        if (seen.Contains(mark)) return true;
        seen.Add(mark);
        if (seen.Count > Remembered) seen.RemoveAt(0);
        return false;
    }

    static void ByKey(JsonObject map, Operation operation)
    {
        if (operation.Removes) map.Remove(operation.Index);
        else map[operation.Index] = operation.Value?.DeepClone();
    }

    /// <summary>A list whose elements are found by their ids. Reading them is slow, so that is done once for a packet.</summary>
    sealed class ListByIds(JsonArray list)
    {
        readonly List<long?> _ids = [.. list.Select(IdOf)];

        public int Length => _ids.Count;

        // The game's queue merges and re-orders packets, so a position counts only where the element has no id to go by.
        public void Apply(Operation operation, long? hash)
        {
            long? id = IdOf(operation.Value);
            long at = (hash ?? id) is { } known ? _ids.IndexOf(known) : long.Parse(operation.Index);
            bool found = at >= 0 && at < list.Count;
            if (operation.Removes && found)
            {
                list.RemoveAt((int)at);
                _ids.RemoveAt((int)at);
            }
            else if (found) (list[(int)at], _ids[(int)at]) = (operation.Value?.DeepClone(), id);
            else if (!operation.Removes)
            {
                list.Add(operation.Value?.DeepClone());
                _ids.Add(id);
            }
        }
    }

    static T Member<T>(JsonObject part, string name, T empty) where T : JsonNode => part[name] as T ?? (T)(part[name] = empty);
    static long? IdOf(JsonNode? element) => element is JsonObject record ? Whole(record["id"]) : null;
    static long? Whole(JsonNode? node) =>
        node is not JsonValue value ? null : value.TryGetValue(out long wide) ? wide : value.TryGetValue(out int narrow) ? narrow : null;
    static string? Text(JsonNode? node) => node is JsonValue value && value.TryGetValue(out string? text) ? text : null;

    /// <summary>Without an operator it sets the property.</summary>
    sealed record Operation(string? Operator, string Property, string Index, JsonNode? Value)
    {
        public bool Removes => Operator == "remove";

        public static Operation Read(JsonNode? node, bool keyed)
        {
            if (node is not JsonObject data || Text(data["Property"]) is not { } property)
                throw new FormatException("An operation names no property.");
            var (name, value) = (Text(data["Operator"]), data["Value"]);
            var index = Whole(data["Index"])?.ToString() ?? (keyed ? Text(data["Index"]) : null);
            bool sound = name switch
            {
                null => !data.ContainsKey("Operator") && data.ContainsKey("Value"),
                "update" => index != null && value != null,
                _ => name == "remove" && index != null,
            };
            return sound ? new(name, property, index ?? "", value) : throw new FormatException("An operation lacks its operator, index or value.");
        }
    }
}
