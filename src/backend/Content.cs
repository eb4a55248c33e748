using System.Text.Json;
using System.Text.Json.Nodes;
using System.Xml.Linq;
using Common;

namespace Backend;

/// <summary>What the back end reads of the game's content.</summary>
/// <param name="newer">The folder of the tables that it offers for download, by which its players play.</param>
/// <param name="report">Hears of a newer table that cannot be used.</param>
sealed class Content(string folder, string? newer, Action<string> report)
{
    static readonly JsonDocumentOptions Written = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    readonly Dictionary<(string, Type), object> _tables = [];
    readonly Dictionary<string, JsonObject> _towns = [];

    XDocument Town => field ??= XDocument.Load(Path.Combine(folder, "system", "TownGlobalSetting.xml"));

    /// <summary>A number of the town's settings. It must stand in the file: the game's own defaults are not known here.</summary>
    public int Setting(string name) => (int)SettingNamed(name);
    public float Fraction(string name) => (float)SettingNamed(name);
    public IEnumerable<XElement> SettingList(string name) => Town.Descendants(name).Elements();

    /// <summary>What the element of this name grants.</summary>
    public Mail.Reward Reward(string name)
    {
        var reward = Town.Descendants(name).FirstOrDefault() ?? throw new InvalidDataException($"TownGlobalSetting.xml names no {name}.");
        return new((int)Enum.Parse<KZMType>((string)reward.Attribute("type")!), (int)reward.Attribute("count")!);
    }

    XAttribute SettingNamed(string name) => Town.Descendants().Attributes(name).FirstOrDefault()
        ?? throw new InvalidDataException($"TownGlobalSetting.xml names no {name}.");

    /// <summary>A table as the game has it. Without a faultless one the request fails: half a price list must not be used.</summary>
    public List<T> Table<T>(string name)
    {
        if (_tables.TryGetValue((name, typeof(T)), out var known)) return (List<T>)known;
        var rows = Read<T>("tables", name);
        _tables[(name, typeof(T))] = rows;
        return rows;
    }

    List<T> Read<T>(string room, string name)
    {
        string own = Path.Combine(folder, room);
        var tables = new TableFolder(own, file => new[] { newer, folder }.OfType<string>()
            .Select(one => Path.Combine(one, room, file)).FirstOrDefault(File.Exists) ?? Path.Combine(own, file));
        var rows = tables.Read<T>(name);
        if (tables.Faults.Count == 0) return rows;
        // The games play by the shipped one then, too.
        var shipped = new TableFolder(own);
        rows = shipped.Read<T>(name);
        if (shipped.Faults.Count > 0) throw new InvalidDataException($"{shipped.Faults[0]}");
        report($"The game's own {name} serves in the place of the newer one. {tables.Faults[0]}");
        return rows;
    }

    /// <summary>By their ids, in the order of the table.</summary>
    public OrderedDictionary<string, Neighbour> Neighbours =>
        field ??= new(Read<Neighbour>("neighbours", "neighbours").Select(row => KeyValuePair.Create(row.Id, row)));

    public List<ChatLine> ChatLines => field ??= Read<ChatLine>("neighbours", "lines");
    public List<ChatLine> ClanNotices => field ??= Read<ChatLine>("neighbours", "notices");
    public List<Clans.NeighboursClan> NeighboursClans => field ??= Read<Clans.NeighboursClan>("neighbours", "clans");

    /// <summary>The stored parts of a neighbour's town by their keys, read when it is first visited.</summary>
    public JsonObject NeighbourTown(string name) =>
        _towns.GetValueOrDefault(name) ?? (_towns[name] = ReadParts(Path.Combine("neighbours", "towns", name)));

    public required OperatorSettings Settings { get; init; }
    public EventCalendar EventCalendar => Settings.Calendar;
    public JsonObject RemoteGroups => Settings.Groups;

    /// <summary>The stored parts by their keys.</summary>
    public JsonObject StartingRecord(string name) => ReadParts(Path.Combine("players", name));

    /// <summary>What stands among the tables without being one.</summary>
    public JsonObject TableRecord(string name) => ReadParts(Path.Combine("tables", name));

    JsonObject ReadParts(string file) =>
        JsonNode.Parse(File.ReadAllText(Path.Combine(folder, file + ".json")), documentOptions: Written)!.AsObject();
}
