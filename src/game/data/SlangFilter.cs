/// <summary>Tests what players write against the forbidden words of the current language, or of English where it has none.</summary>
public static class SlangFilter
{
    public enum FILTER_TYPE : byte { COMMON, MESSGE }

    public const GameDatabaseLanguage.E_LANGUAGES DEFAULT_FILTER_LANGUAGE = GameDatabaseLanguage.E_LANGUAGES.LANG_EN;

    /// <summary>
    /// Asks for the language on each call, so a change of language takes effect at once.
    /// </summary>
    public static List<string> GetFilter(FILTER_TYPE type) => GetFilter((GameDatabaseLanguage.E_LANGUAGES)GameDatabaseLanguage.GetCurrentLanguageEnum(), type);

    public static List<string> GetFilter(GameDatabaseLanguage.E_LANGUAGES languages, FILTER_TYPE type)
    {
        var all = type == FILTER_TYPE.MESSGE ? GameDatabase.Instance.slangs_message : GameDatabase.Instance.slangs;
        // English steps in only where the language has no entry; an entry with an empty list
        // forbids nothing.
        return (all.Find(words => words.type == languages) ?? all.Find(words => words.type == DEFAULT_FILTER_LANGUAGE))?.list ?? [];
    }

    /// <summary>
    /// Case counts, and a word is also found inside a longer one: "cat" is in "concatenate", "Cat"
    /// is not. An empty word would be found in every text.
    /// </summary>
    public static bool IsContained(string text, string word) => text.Contains(word, StringComparison.Ordinal);

    public static List<string> GetAllContainedSlangWords(string text, bool isMessage) =>
        [.. GetFilter(isMessage ? FILTER_TYPE.MESSGE : FILTER_TYPE.COMMON).Where(word => IsContained(text, word))];

    public static bool IsContain(string text, bool isMessage) => GetAllContainedSlangWords(text, isMessage).Count > 0;

    /// <summary>The same, and a toast names the first such word.</summary>
    public static bool IsContainWithToastMessage(string text, bool isMessage)
    {
        // The words keep the order of the filter, so the one named is the first in the list, not
        // in the text.
        if (GetAllContainedSlangWords(text, isMessage) is not [var word, ..]) return false;
        UIToast.Message(Localization.Format("491 {0} cannot be used.", $"'{word}'"));
        return true;
    }
}
