using System.Reflection;
using Common;
using Engine;

public sealed partial class GameDatabaseImpl
{
    internal static readonly string[] TextTables = ["String_Guests", "String_Item", "String_Mission", "String_Others"];
    internal static readonly FieldFinder<LocalizedAttribute> Localized = new(field => field.GetCustomAttribute<LocalizedAttribute>());

    /// <summary>Gives all records their texts in the player's language. What has no text shows its id.</summary>
    public void SetLocalize()
    {
        language.Clear();
        tutorial_scripts.Clear();
        foreach (var name in TextTables) ReadText(name, table => GameDatabaseLanguage.LoadItem(table, language));
        ReadText("TutorialScript", table => GameDatabaseLanguage.LoadTutorialScript(table, tutorial_scripts));

        foreach (var (_, list) in Tables)
            foreach (var record in list(this))
                foreach (var text in Localized.In(record))
                {
                    var id = text.Record.GetType().GetField(text.Mark.Id)!.GetValue(text.Record);
                    if (id is List<int> several) text.Field.SetValue(text.Record, several.ConvertAll(Text));
                    // Without an id the text stands in the table itself.
                    else if (id is int one and not 0) text.Field.SetValue(text.Record, Text(one));
                }
    }

    static void ReadText(string name, Action<FileTable> read)
    {
        if (Resources.File("texts/" + name, ".tsv") is not { } found) return;
        // What a host's file leaves out, be it a language, is the game's own.
        foreach (var file in Resources.WithOwn(found))
        {
            try
            {
                var table = FileTable.LoadCsvTable(file);
                // With its language misnamed, all would be nameless.
                if (!GameDatabaseLanguage.LANGUAGES_STR.Any(table.Has))
                    throw new ContentException(new(file, 2, "There is no column of a language, such as English; cells are parted by tabs."));
                read(table);
            }
            catch (Exception e) when (e is ContentException or IOException or UnauthorizedAccessException) { Log.Error(e.Message); }
        }
    }

    string Text(int id) => language.GetValueOrDefault(id) ?? $"{id}";
}
