using System.Text.Json;
using System.Text.Json.Nodes;
using System.Xml.Linq;
using Common;

namespace Backend;

/// <summary>What the back end reads of the game's content.</summary>
sealed class Content(string folder)
{
    static readonly JsonDocumentOptions Written = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    XDocument Settings => field ??= XDocument.Load(Path.Combine(folder, "system", "TownGlobalSetting.xml"));

    /// <summary>A number of the town's settings. It must stand in the file: the game's own defaults are not known here.</summary>
    public int Setting(string name) =>
        (int?)Settings.Descendants().Attributes(name).FirstOrDefault() ?? throw new InvalidDataException($"TownGlobalSetting.xml names no {name}.");

    /// <summary>The buildings that subscriptions bring, and the cash that each bears a day.</summary>
    public List<(int Building, int Cash)> CashTrees => field ??=
    [
        .. from row in FileTable.LoadCsvTable(Path.Combine(folder, "tables", "subscribe_packages.tsv")).Rows
           let fruit = row["Fruit_Value"].Split(',')
           where fruit[0] == "10001"
           select (int.Parse(row["Value"].TrimStart('[').Split(',')[0]), int.Parse(fruit[1])),
    ];

    public EventCalendar EventCalendar => field ??= new(folder);

    /// <summary>The groups of settings by their keys: the game's own, and over them the operator's.</summary>
    public JsonObject RemoteGroups => field ??= ReadGroups("remote", "remote/operator");

    JsonObject ReadGroups(params string[] folders)
    {
        JsonObject groups = [];
        foreach (string file in folders.SelectMany(name => Directory.GetFiles(Path.Combine(folder, name), "*.json").Order()))
            groups[Path.GetFileNameWithoutExtension(file)] = JsonNode.Parse(File.ReadAllText(file));
        return groups;
    }

    /// <summary>The stored parts by their keys.</summary>
    public JsonObject StartingRecord(string name) =>
        JsonNode.Parse(File.ReadAllText(Path.Combine(folder, "players", name + ".json")), documentOptions: Written)!.AsObject();
}
