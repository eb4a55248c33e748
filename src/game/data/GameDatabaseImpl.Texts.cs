using Common;
using Engine;

public sealed partial class GameDatabaseImpl
{
    /// <summary>Gives all records their texts in the player's language. What has no text shows its id.</summary>
    public void SetLocalize()
    {
        language.Clear();
        foreach (var name in new[] { "String_Item", "String_Mission", "String_Others" }) ReadText(name, table => GameDatabaseLanguage.LoadItem(table, language));
        ReadText("TutorialScript", table => GameDatabaseLanguage.LoadTutorialScript(table, tutorial_scripts));

        foreach (var (_, list) in Tables)
            foreach (var record in list(this))
                foreach (var (holder, field, mark) in MarkedFields<LocalizedAttribute>.In(record))
                {
                    var id = holder.GetType().GetField(mark.Id)!.GetValue(holder);
                    if (id is List<int> several) field.SetValue(holder, several.ConvertAll(Text));
                    // Without an id the text stands in the table itself.
                    else if (id is int one and not 0) field.SetValue(holder, Text(one));
                }
    }

    static void ReadText(string name, Action<FileTable> read)
    {
        if (Resources.File("texts/" + name, ".tsv") is not { } file) return;
        try { read(FileTable.Load(file)); }
        catch (ContentException e) { Log.Error(e.Message); }
    }

    string Text(int id) => language.GetValueOrDefault(id) ?? $"{id}";
}
