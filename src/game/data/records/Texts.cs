using Common;

public class TutorialScriptData
{
    public string id = "", script = "";
}

namespace TOWN
{
    /// <summary>Words of one language, a row for each.</summary>
    [Table("Language")]
    public class Strings
    {
        [Column("Language")] public GameDatabaseLanguage.E_LANGUAGES type;
        [Rows, Column("Script")] public List<string> list = [];

        public Strings() { }
        public Strings(GameDatabaseLanguage.E_LANGUAGES type, List<string> list) => (this.type, this.list) = (type, list);
    }
}
