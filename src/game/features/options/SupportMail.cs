using Engine;
using Xml;

namespace TOWN.OPTION;

public static class Helper
{
    public static string EscapeURL(string text) => Uri.EscapeDataString(text);

    public static string Language => GameDatabaseLanguage.LANGUAGES_STR[GameDatabaseLanguage.GetCurrentLanguageEnum()];

    public static void OpenFAQ() => Addresses.Open(Addresses.Site, Language switch
    {
        "Korean" => "/f-q",
        "France" => "/f-qe",
        "Japan" => "/f-jp",
        "Spanish" => "/f-es",
        _ => "/f-qen",
    });

    /// <summary>Hands the player's mail program a question of one kind, begun from its template.</summary>
    public static void SendQuestion(int kind)
    {
        string mailbox = Addresses.Get(Addresses.Support);
        Addresses.Show(MailAddress(mailbox, kind), mailbox);
    }

    public static string MailAddress(string mailbox, int kind)
    {
        XmlLoader.LoadXml("String_Support", out var items);
        var fitting = items.FindAll(item => item.attributes.GetValueOrDefault("type") == $"{kind}"
            && item.attributes.GetValueOrDefault("language") == Language);
        string? Template(string key) => fitting.Find(item => item.key == key && item.value != "")?.value;

        var auth = GameSparksContents.Instance.auth;
        string subject = EscapeURL(Template("TITLE") ?? Localization.Get("725 Question"));
        string body = EscapeURL(string.Format(Template("BODY") ?? Localization.Get("726 What happened? --- Please...").Replace('@', '\n'),
            Device.Version, USER.User.me.info.Name, auth.private_tag, auth.user_name, Device.SystemName, Device.Model,
            Language));
        return Language == "Korean"
            ? $"mailto:{mailbox}?subject={subject}&body={body}"
            : $"mailto:{mailbox}?subject=[{Language}]{subject}&body={body}&cc={mailbox}";
    }
}
