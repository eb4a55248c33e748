using System.Text.Json;
using System.Text.Json.Nodes;
using System.Xml.Linq;
using Common;

namespace Backend;

/// <summary>What the back end reads of the game's content.</summary>
sealed class Content(string folder)
{
    static readonly JsonDocumentOptions Written = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    readonly Dictionary<string, object> _tables = [];

    XDocument Settings => field ??= XDocument.Load(Path.Combine(folder, "system", "TownGlobalSetting.xml"));

    /// <summary>A number of the town's settings. It must stand in the file: the game's own defaults are not known here.</summary>
    public int Setting(string name) =>
        (int?)Settings.Descendants().Attributes(name).FirstOrDefault() ?? throw new InvalidDataException($"TownGlobalSetting.xml names no {name}.");

    /// <summary>A table as the game has it. A fault in it fails the request: half a price list must not be used.</summary>
    public List<T> Table<T>(string name)
    {
        if (_tables.TryGetValue(name, out var known)) return (List<T>)known;
        var tables = new TableFolder(Path.Combine(folder, "tables"));
        var rows = tables.Read<T>(name);
        if (tables.Faults.Count > 0) throw new InvalidDataException($"{tables.Faults[0]}");
        _tables[name] = rows;
        return rows;
    }

    public EventCalendar EventCalendar => field ??= new(folder);

    /// <summary>The groups of settings by their keys: the game's own, and over them the operator's.</summary>
    public JsonObject RemoteGroups => field ??= ReadGroups("remote", "remote/operator");

    JsonObject ReadGroups(params string[] folders)
    {
        JsonObject groups = [];
        var files = folders.SelectMany(name => Directory.GetFiles(Path.Combine(folder, name), "*.json").Order());
        foreach (string file in files)
            groups[Path.GetFileNameWithoutExtension(file)] = JsonNode.Parse(File.ReadAllText(file));
        return groups;
    }

    /// <summary>The stored parts by their keys.</summary>
    public JsonObject StartingRecord(string name) =>
        JsonNode.Parse(File.ReadAllText(Path.Combine(folder, "players", name + ".json")), documentOptions: Written)!.AsObject();
}
