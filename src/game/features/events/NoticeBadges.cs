using Engine;
using static GameDatabaseLanguage;
using static GameDatabaseLanguage.E_LANGUAGES;

namespace TOWN;

/// <summary>Something on the notice board is newer than its last opening.</summary>
[BadgeLeaf("side_menu", "social_notice")]
public class BadgeSocialNotice(string name) : BadgeFlag(name)
{
    protected override bool IsSet => NetEventFirebaseRemoteConfig.notice is { } board && board.GetGSDataList("notices") is { Count: > 0 }
        && board.GetNumberOrDefault("timestamp") != Preferences.Long("town_notice_timestamp");
}

/// <summary>The account has no mark.</summary>
[BadgeLeaf("option", "account")]
public class BadgeOptionAccount(string name) : Badge(name);

/// <summary>
/// A social page has a newer notice than the one the account has seen. A page has a key for each language that it
/// serves.
/// </summary>
public abstract class BadgeNotice(string name, Func<E_LANGUAGES, string> keyFor) : BadgeFlag(name)
{
    public static string GetFacebook(E_LANGUAGES language) => language == LANG_KR ? "facebook_kr" : "facebook_global";
    public static string GetYoutube(E_LANGUAGES language) => language == LANG_KR ? "youtube_kr" : "youtube_global";
    public static string GetTwitter(E_LANGUAGES language) => language == LANG_JP ? "twitter_jp" : "";
    public static string GetNaverCafe(E_LANGUAGES language) => language == LANG_KR ? "navercafe_kr" : "";
    public static string GetInstagram(E_LANGUAGES language) => "instagram_global";

    protected override bool IsSet => keyFor((E_LANGUAGES)GetCurrentLanguageEnum()) is { Length: > 0 } key
        && NetEventFirebaseRemoteConfig.sns_notice_data?.GetNumber(key) is > 0 and long newest
        && (Services.auth.sns_notice.GetNumber(key) ?? 0) < newest;
}

public class BadgeOptionNoticeFacebook(string name) : BadgeNotice(name, GetFacebook);
public class BadgeOptionNoticeYoutube(string name) : BadgeNotice(name, GetYoutube);
public class BadgeOptionNoticeInstagram(string name) : BadgeNotice(name, GetInstagram);
public class BadgeOptionNoticeTwitter(string name) : BadgeNotice(name, GetTwitter);
public class BadgeOptionNoticeNaverCafe(string name) : BadgeNotice(name, GetNaverCafe);
