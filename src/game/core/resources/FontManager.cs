using Engine;

/// <summary>Points the two fonts that all labels are written in at those of the player's language.</summary>
public class FontManager : Singleton<FontManager>
{
    /// <summary>Fonts by their names in content/fonts/fonts.tsv.</summary>
    [Record]
    public class FONT
    {
        public GameDatabaseLanguage.E_LANGUAGES languages;
        public string main = "title", system = "text";
    }

    public FONT[] fonts = [];
    /// <summary>For languages that have no fonts of their own.</summary>
    public FONT @default = new();
    public string main_reference = "title", system_reference = "text";

    protected override void Begin() => Localize();

    public FONT GetFont() => Array.Find(fonts, font => (int)font.languages == GameDatabaseLanguage.GetCurrentLanguageEnum()) ?? @default;

    /// <summary>To be called whenever the language has changed.</summary>
    public void Localize()
    {
        var font = GetFont();
        Fonts.Point(main_reference, font.main);
        Fonts.Point(system_reference, font.system);
    }
}
