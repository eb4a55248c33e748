using Common;
using Engine;

/// <summary>The languages of the game and the texts of its tables in the one that the player chose.</summary>
public static class GameDatabaseLanguage
{
    public enum E_LANGUAGES
    {
        LANG_KR, LANG_EN, LANG_CN, LANG_JP, LANG_DE, LANG_FR, LANG_TW, LANG_RU, LANG_TH, LANG_ES, LANG_PT, LANG_VN, LANG_ID, LANG_IT, LANG_AR, MAX,
    }

    public const E_LANGUAGES DEFAULT_LANGUAGE = E_LANGUAGES.LANG_EN;

    /// <summary>The columns of the language tables; the preference "Language" holds one of them.</summary>
    public static readonly string[] LANGUAGES_STR =
        ["Korean", "English", "China", "Japan", "Germany", "France", "Taiwan", "Russian", "Thai", "Spanish",
            "Portuguese", "Vietnamese", "Indonesian", "Italy", "Arabic"];

    /// <summary>Each language in its own words.</summary>
    public static readonly string[] LANGUAGES_LOCAL_NAME =
        ["한국어", "English", "汉语", "日本語", "Deutsch", "Français", "漢語", "русский", "ภาษาไทย", "Española", "Português",
            "tiếng Việt", "bahasa Indonesia", "Italiano", "عربي"];

    /// <summary>For a machine that has no letters for their own words.</summary>
    public static readonly string[] LANGUAGES_ENGLISH_NAME =
        ["Korean", "English", "Chinese", "Japanese", "German", "French", "Chinese (Taiwan)", "Russian", "Thai", "Spanish",
            "Portuguese", "Vietnamese", "Indonesian", "Italian", "Arabic"];

    public static readonly string[] LANGUAGES_ISO = ["ko", "en", "zh-CN", "ja", "de", "fr", "zh-TW", "ru", "th", "es", "pt", "vi", "id", "it", "ar"];

    static string Default => LANGUAGES_STR[(int)DEFAULT_LANGUAGE];

    /// <summary>The language that the player's machine speaks, or English.</summary>
    public static string GetDefaultLanguageString() =>
        Array.IndexOf(LANGUAGES_ISO, Device.Language) is >= 0 and var known ? LANGUAGES_STR[known] : Default;

    /// <summary>The position of the player's language. Before one is chosen, it is the one that the interface speaks.</summary>
    public static int GetCurrentLanguageEnum() =>
        Array.IndexOf(LANGUAGES_STR, Preferences.Text("Language", Texts.Language)) is >= 0 and var known ? known : (int)DEFAULT_LANGUAGE;

    /// <summary>For the interface at once; the records of the tables follow with <see cref="GameDatabaseImpl.SetLocalize"/>.</summary>
    public static void SetLocalizationLanguage(int language)
    {
        var name = language >= 0 && language < LANGUAGES_STR.Length ? LANGUAGES_STR[language] : Default;
        Preferences.Set("Language", name);
        Texts.Language = name;
    }

    // English stands in where a text is not translated yet, then the game's own, then any language. What has none is meant to be empty.
    static string Text(Row row, string own)
    {
        string text = row.GetStringAutoReplace(LANGUAGES_STR[GetCurrentLanguageEnum()]);
        if (text == "") text = row.GetStringAutoReplace(Default);
        if (text != "" || Array.Find(LANGUAGES_STR, language => row[language] != "") is not { } other) return text;
        return own != "" ? own : row.GetStringAutoReplace(other);
    }

    /// <summary>A host's table is read after the game's own, whose texts the list holds then.</summary>
    public static void LoadItem(FileTable text, Dictionary<int, string> list)
    {
        foreach (var rows in text.By("ID"))
        {
            int id = rows[0].GetInt("ID");
            list[id] = Text(rows[0], list.GetValueOrDefault(id, ""));
        }
    }

    public static void LoadTutorialScript(FileTable text, List<TutorialScriptData> list)
    {
        foreach (var rows in text.By("ID"))
        {
            var line = list.Find(one => one.id == rows[0]["ID"]);
            if (line == null) list.Add(line = new() { id = rows[0]["ID"] });
            line.script = Text(rows[0], line.script);
        }
    }
}
