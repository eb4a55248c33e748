using System.Collections;
using System.Reflection;
using Common;
using Engine;

public sealed partial class GameDatabaseImpl
{
    static GameDatabaseImpl? _instance;

    static GameDatabaseImpl() => World.Emptied += static () => _instance = null;

    /// <summary>The tables in use, read at first need. Whoever puts others in their place runs <see cref="Initialize"/> on them.</summary>
    public static GameDatabaseImpl Instance
    {
        get => _instance ??= Load();
        set => _instance = value;
    }

    /// <summary>The town ranks of the map that is shown.</summary>
    public List<DecoScoreData> deco_scores => map_deco_scores[TOWN.SceneTown.map_id];

    static readonly FieldInfo[] Fields = typeof(GameDatabaseImpl).GetFields(BindingFlags.Instance | BindingFlags.Public);

    /// <summary>Every table with the list that it fills.</summary>
    internal static readonly List<(RecordTable Table, Func<GameDatabaseImpl, IList> List)> Tables =
    [
        .. from field in Fields
           let table = RecordTable.Of(field)
           where table != null
           select (table, (Func<GameDatabaseImpl, IList>)(database => (IList)field.GetValue(database)!)),
        (new("roulette_buff", typeof(RouletteBuffData)), database => database.roulette_buff.total),
    ];

    /// <summary>The two lines with which the file of a table begins: types and names of its columns.</summary>
    public static string Header(string table) =>
        $"{Tables.SelectMany(one => one.Table.Joined.Append(one.Table.Header)).First(header => header.Name == table)}";

    /// <summary>Reads all tables of a folder, and from JSON what is no table.</summary>
    internal static GameDatabaseImpl Read(TableFolder folder)
    {
        var database = new GameDatabaseImpl();
        foreach (var (table, list) in Tables) table.Read(folder, list(database));
        foreach (var field in Fields)
            if (folder.Find(field.Name + ".json") is { } file)
                folder.Try(() => { field.SetValue(database, JsonRecord.Load(file, field.FieldType, field.GetValue(database))); return file; });
        return database;
    }

    /// <summary>
    /// Reads them for the game. A table with a fault is left out whole, for half a table misleads more than none; in the place of a downloaded one
    /// the game's own serves.
    /// </summary>
    internal static GameDatabaseImpl Load()
    {
        string own = Path.Combine(Resources.Root, "tables");
        HashSet<string> refused = [];
        while (true)
        {
            var folder = new TableFolder(own, name => Resources.Place("tables/" + name) is var file && refused.Contains(file) ? Path.Combine(own, name) : file);
            var database = Read(folder);
            var faults = folder.Faults.DistinctBy(fault => fault.File).ToList();
            var offered = faults.FindAll(fault => Path.GetDirectoryName(fault.File) != own && refused.Add(fault.File));
            foreach (var fault in offered.Count > 0 ? offered : faults)
            {
                string name = Path.GetFileName(fault.File);
                if (offered.Count == 0) Tables.Find(table => table.Table.Name + ".tsv" == name).List?.Invoke(database).Clear();
                Log.Error($"{name} is left out. {fault with { File = name }}");
            }
            // Other tables may have been completed by the rows of those that go, so all are read again.
            if (offered.Count == 0) return database;
        }
    }
}
