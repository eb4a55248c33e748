/*
 * Loads the design tables into a fresh database and gathers faults from several passes over files,
 * texts and records. The constructor must run first: it fills the database and, through the
 * folder's Origins, remembers which row each record came from. Check then joins the passes, each
 * of which yields its faults lazily or by rule, and sorts them by file and line. Judge does the
 * work for a single record, using the field finders to reach marked fields and Known to look up
 * ids.
 */
using System.Collections;
using System.Reflection;
using Common;
using Engine;

/// <summary>
/// Reads all design tables and their texts and tells what is wrong with them: what does not parse, what points nowhere, what has no text,
/// picture or model, and what would hold up the game (<see cref="TableRules"/>).
/// </summary>
public sealed class TableChecker
{
    static readonly FieldFinder<IdAttribute> Ids = new(field => field.GetCustomAttribute<IdAttribute>());
    static readonly FieldFinder<IconAttribute> Icons = new(field => field.GetCustomAttribute<IconAttribute>());
    static readonly FieldFinder<ModelAttribute> Models = new(field => field.GetCustomAttribute<ModelAttribute>());
    // The type of a price is an id, not a choice.
    static readonly FieldFinder<Type> Choices = new(field => field.FieldType.IsEnum && field.FieldType != typeof(KZMType) ? field.FieldType : null);

    /// <summary>
    /// Origins compares by reference, so two records with equal contents still keep their own rows.
    /// </summary>
    readonly TableFolder _folder = new(Path.Combine(Resources.Root, "tables")) { Origins = new(ReferenceEqualityComparer.Instance) };
    readonly GameDatabaseImpl _database;
    /// <summary>
    /// The ids of each list by the list's name, filled by Known on first use.
    /// </summary>
    readonly Dictionary<string, HashSet<int>> _known = [];

    TableChecker()
    {
        // The shared instance is replaced before Initialize runs, and it stays replaced whatever
        // faults are found.
        _database = GameDatabaseImpl.Instance = GameDatabaseImpl.Read(_folder);
        _database.Initialize();
    }

    /// <summary>All faults by file and line. The tables are the ones in use afterwards.</summary>
    public static List<Fault> Check()
    {
        var checker = new TableChecker();
        var faults = checker._folder.Faults.Concat(checker.Columns()).Concat(checker.Texts()).Concat(checker.Names())
            .Concat(checker.Records()).Concat(checker.Rules());
        // Ordinal order keeps the report the same under any culture of the machine. Paths are made
        // relative to the root only after sorting.
        return [.. faults.Distinct().OrderBy(fault => fault.File, StringComparer.Ordinal).ThenBy(fault => fault.Line)
            .Select(fault => new Fault(Path.GetRelativePath(Resources.Root, fault.File), fault.Line, "", fault.Text))];
    }

    IEnumerable<TableFault> Columns()
    {
        // Joined tables have files of their own, so their names count as known too.
        var names = GameDatabaseImpl.Tables.SelectMany(one => one.Table.Joined.Select(header => header.Name).Append(one.Table.Name)).ToList();
        foreach (var file in Resources.FilesIn("tables", ".tsv"))
            if (Path.GetFileNameWithoutExtension(file) is var name && !names.Contains(name))
                yield return new(file, 1, $"The game has no list of this name{Fault.Near(name, names)}.");

        foreach (var (table, _) in GameDatabaseImpl.Tables)
        {
            // A table that cannot be opened is passed over here, and its joined tables are still
            // judged.
            if (_folder.Open(table.Name) is { } file) foreach (var fault in table.Judge(file)) yield return fault;
            foreach (var header in table.Joined)
                if (_folder.Open(header.Name) is { } joined) foreach (var fault in header.Judge(joined)) yield return fault;
        }
    }

    // An id has one text, in one of the tables.
    IEnumerable<TableFault> Texts()
    {
        // One dictionary serves all the text tables, so an id repeated in another table is caught
        // like one repeated in the same table.
        var ids = new Dictionary<string, Row>();
        foreach (var name in GameDatabaseImpl.TextTables.Append("TutorialScript"))
            foreach (var row in Resources.File("texts/" + name, ".tsv") is { } file
                ? _folder.Try(() => FileTable.LoadCsvTable(file))?.Rows ?? [] : [])
            {
                // English is required because the game falls back to it where the chosen language
                // has no text.
                if (row["English"] == "") yield return row.Fault("The English text is missing.");
                // The first row stays the owner, so a third use of an id is also reported against
                // the first.
                if (!ids.TryAdd(row["ID"], row))
                    yield return row.Fault($"{row["ID"]} has a text already, in line {ids[row["ID"]].Line} of {Path.GetFileName(ids[row["ID"]].Table.File)}.");
            }
    }

    // Rows that are named by their own id share one space of numbers.
    IEnumerable<TableFault> Names()
    {
        var owners = new Dictionary<int, Row>();
        foreach (var (record, row) in _folder.Origins!)
            foreach (var text in GameDatabaseImpl.Localized.In(record))
            {
                // Only texts looked up by the record's own id matter. Those of inner records, or
                // those that another field points to, may be shared.
                if (text.Mark.Id != "id" || text.Record != record || text.Record.GetType().GetField("id")!.GetValue(record) is not int id) continue;
                // A repeat within the same file passes here; only an id owned by a row of a
                // different file is reported.
                if (!owners.TryAdd(id, row) && owners[id].Table.File != row.Table.File)
                    yield return row.Fault($"{id} is also a row of {Path.GetFileName(owners[id].Table.File)}, and both would show the same text.");
            }
    }

    IEnumerable<TableFault> Records() => _folder.Origins!.SelectMany(origin => Judge(origin.Key).Select(origin.Value.Fault));

    IEnumerable<string> Judge(object record)
    {
        // The mark names the neighbouring field that holds the number of the text, and it is read
        // from the object that bears the field, which may be an inner record. The number 0 asks
        // for no text.
        foreach (var text in GameDatabaseImpl.Localized.In(record))
            foreach (int id in Numbers(text.Record.GetType().GetField(text.Mark.Id)!.GetValue(text.Record)))
                if (id != 0 && !_database.language.ContainsKey(id)) yield return $"There is no text {id} for the {text.Field.Name}.";

        // As rows of their own, items are grades with a weight.
        if (record is not Item)
            foreach (var found in Ids.In(record))
                foreach (int id in Numbers(found.Value))
                    if (id > 0 && found.Mark.Lists.Length > 0 && !found.Mark.Lists.Any(list => Known(list).Contains(id)))
                        yield return $"{Column(found.Outer)}: there is no {id}"
                            + (found.Mark is AssetAttribute ? "." : $" in {string.Join(" or ", found.Mark.Lists)}.");

        // Being in a list is not enough for an asset: AssetHelper must also accept the id as
        // something kept.
        foreach (var found in Ids.In(record).Where(found => record is not Item && found.Mark is AssetAttribute))
            foreach (int id in Numbers(found.Value).Where(id => id > 0 && !AssetHelper.IsKept(id)))
                yield return $"{Column(found.Outer)}: {id} is nothing that a player can have.";

        foreach (var found in Icons.In(record))
            foreach (var name in Words(found.Value).Select(name => found.Mark.Prefix + name))
                if (!Atlas.Main.Has(name) && !ModelShape.Exists(name))      // a model is its own picture
                    yield return $"{Column(found.Outer)}: there is no picture {name}{Fault.Near(name, Atlas.Main.Names)}.";

        // A model may be an XML file under its full name or a shape under the last part of it: for
        // "a/b" the shape sought is "b".
        foreach (var found in Models.In(record))
            foreach (var name in Words(found.Value).Select(name => found.Mark.Prefix + name))
                if (Resources.File(name, ".xml") == null && !ModelShape.Exists(Path.GetFileName(name)))
                    yield return $"{Column(found.Outer)}: there is no model {name}.";

        // The mark is the enum type itself. The value 0 passes even where the enum has no member
        // for it.
        foreach (var found in Choices.In(record))
            if (Convert.ToInt32(found.Value) != 0 && !Enum.IsDefined(found.Mark, found.Value!))
                yield return $"{Column(found.Outer)}: {found.Value} is no {found.Mark.Name}.";
    }

    /// <summary>
    /// Flattens whatever an id field holds into numbers. Text must be tested before IEnumerable, or
    /// "12" would be taken apart into characters. Text that is no number gives nothing, lists are
    /// followed to any depth, and any other object must have a public field "id".
    /// </summary>
    static IEnumerable<int> Numbers(object? value) => value switch
    {
        int number => [number],
        KZMType type => [(int)type],
        string text => int.TryParse(text, out int number) ? [number] : [],
        IEnumerable list => list.Cast<object>().SelectMany(Numbers),
        null => [],
        _ => [(int)value.GetType().GetField("id")!.GetValue(value)!],
    };

    /// <summary>
    /// A string is no sequence of strings, so a single name is wrapped into a list. Null becomes
    /// empty text and is dropped, so a prefix is never looked up alone.
    /// </summary>
    static IEnumerable<string> Words(object? value) => (value as IEnumerable<string> ?? [$"{value}"]).Where(name => name != "");

    // The column that fills a field, as its record or the field itself says.
    static string Column(FieldInfo field)
    {
        // The field's own mark wins; otherwise one on its class that names the field, alone or
        // among its comma-separated pieces.
        var mark = field.GetCustomAttribute<ColumnAttribute>() ?? field.ReflectedType!.GetCustomAttributes<ColumnAttribute>()
            .FirstOrDefault(mark => mark.Field == field.Name || mark.Pieces.Split(',').Contains(field.Name));
        // A trailing # is cut from the column's name, and without a usable name the field's own is
        // shown.
        return mark?.Names[0].TrimEnd('#') is { Length: > 0 } name ? name : field.Name;
    }

    /// <summary>
    /// The name must be that of a public field or property of GameDatabaseImpl; any other ends in
    /// an exception.
    /// </summary>
    HashSet<int> Known(string list)
    {
        if (_known.TryGetValue(list, out var known)) return known;
        var owner = typeof(GameDatabaseImpl);
        var value = owner.GetField(list)?.GetValue(_database) ?? owner.GetProperty(list)!.GetValue(_database);
        // For a dictionary of texts the ids are its keys.
        return _known[list] = value is Dictionary<int, string> texts ? [.. texts.Keys] : [.. Numbers(value)];
    }

    /// <summary>
    /// A broken rule is reported at the row its record came from. Without a record, or with one
    /// that no row made, it goes to the first line of the table.
    /// </summary>
    IEnumerable<TableFault> Rules() => TableRules.Judge(_database).Select(broken =>
        broken.Record != null && _folder.Origins!.TryGetValue(broken.Record, out var row)
            ? row.Fault(broken.Text) : new(_folder.File(broken.Table + ".tsv"), 1, broken.Text));
}
