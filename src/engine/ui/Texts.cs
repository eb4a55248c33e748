namespace Engine;

/// <summary>
/// The interface's own texts by key. The tables are the .tsv files of content/texts: the first line names the languages ("key",
/// "English", "Korean", ...), the lines below hold a key and its texts. A key without text shows itself. A number may have its words
/// behind it: "862 Something went wrong.".
/// </summary>
public static class Texts
{
    static readonly Dictionary<string, string[]> Rows = [];
    static readonly Dictionary<string, string[]>.AlternateLookup<ReadOnlySpan<char>> RowsByPiece = Rows.GetAlternateLookup<ReadOnlySpan<char>>();
    static readonly List<string> Names = [];
    static readonly List<Fault> Twice = [];
    static string _language = "English";
    static int _column, _edition = -1;

    public static IReadOnlyList<string> Languages
    {
        get
        {
            Read();
            return Names;
        }
    }

    /// <summary>The current language by its name in the tables. Setting it tells every widget "OnLocalize".</summary>
    public static string Language
    {
        get => _language;
        set
        {
            Read();
            if (_language == value) return;
            _language = value;
            _column = Names.IndexOf(value);
            if (_column < 0) Log.Warning($"No texts in {value}: there are {string.Join(", ", Names)}");
            Canvas.TellAll("OnLocalize");
        }
    }

    /// <summary>Keys that stand in two places; the later one counts.</summary>
    public static IReadOnlyList<Fault> Faults
    {
        get
        {
            Read();
            return Twice;
        }
    }

    public static bool Has(string key)
    {
        Read();
        return Find(key) != null;
    }

    public static IEnumerable<string> Keys
    {
        get
        {
            Read();
            return Rows.Keys;
        }
    }

    public static string Get(string key)
    {
        Read();
        if (Find(key) is not { } texts) return key;
        var text = texts.ElementAtOrDefault(Math.Max(0, _column)) ?? "";
        return text != "" ? text : texts.Length > 0 && texts[0] != "" ? texts[0] : key;
    }

    // What follows a number, as in "862 Something went wrong.", is for whoever reads the code.
    static string[]? Find(string key)
    {
        if (Rows.TryGetValue(key, out var texts) || key == "" || !char.IsAsciiDigit(key[0])) return texts;
        int end = key.IndexOf(' ');
        return end > 0 && RowsByPiece.TryGetValue(key.AsSpan(0, end), out texts) ? texts : null;
    }

    static void Read()
    {
        if (_edition == Resources.Edition) return;
        _edition = Resources.Edition;
        Rows.Clear();
        Names.Clear();
        Twice.Clear();
        var places = new Dictionary<string, string>();
        foreach (var file in Resources.FilesIn("texts", ".tsv").SelectMany(Resources.WithOwn))
        {
            var lines = Resources.LinesOf(file);
            if (lines.Length == 0 || !lines[0].StartsWith("key\t")) continue;      // a table of another kind
            var languages = lines[0].Split('\t')[1..];
            foreach (var language in languages) if (!Names.Contains(language)) Names.Add(language);
            foreach (var (index, line) in lines.Index().Skip(1))
            {
                if (line == "" || line[0] == '#') continue;
                var cells = line.Split('\t');
                var texts = new string[Names.Count];
                Rows.GetValueOrDefault(cells[0])?.CopyTo(texts, 0);       // for the languages that a host's file leaves out
                for (int i = 1; i < cells.Length && i <= languages.Length; i++) texts[Names.IndexOf(languages[i - 1])] = cells[i].Replace("\\n", "\n");
                Rows[cells[0]] = texts;
                var name = Markup.Short(file);
                if (!places.TryAdd(cells[0], $"{name}:{index + 1}"))
                    Twice.Add(new(name, index + 1, "", $"the key '{cells[0]}' stands in {places[cells[0]]} already"));
            }
        }
        _column = Names.IndexOf(_language);
    }
}

/// <summary>Sets the text of the label on its object by key, and again whenever the language changes.</summary>
public class Localize : Component
{
    [Authored] string _key = "";

    public string Key
    {
        get => _key;
        set
        {
            _key = value;
            if (Object is not null) OnLocalize();
        }
    }

    protected override void Awake() => OnLocalize();

    protected virtual void OnLocalize()
    {
        if (_key != "" && Get<Label>() is { } label) label.Text = Texts.Get(_key);
    }
}
