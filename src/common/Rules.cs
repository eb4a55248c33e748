using System.Globalization;
using System.Text;

// What game and back end must agree on stands here once. What designers tune stands in content/ instead, for both sides, too.

/// <summary>The public stall. The private one's figures are settings: "private_..." in content/system/TownGlobalSetting.xml.</summary>
public static class StallRules
{
    /// <summary>The share of a sale that is withheld.</summary>
    public const float Fee = .1f;
    public const int FirstSlots = 4, MostSlots = 8;
    /// <summary>In cash, of the first bought slot; each further one costs as much more.</summary>
    public const int SlotPrice = 3;

    /// <summary>Of both stalls: pieces in a slot, and players whom an offer can name.</summary>
    public const int MostInSlot = 10, MostNamed = 5;
    /// <summary>In cash, for taking an offer back.</summary>
    public const int RemovalFee = 1;

    /// <summary>What the seller gets. In single precision, so that both sides round alike.</summary>
    public static int Proceeds(int price, float fee) => Math.Max(1, (int)((1 - fee) * price));
}

/// <summary>Texts that players write, in letters.</summary>
public static class TextRules
{
    public const int ShortestName = 2, LongestName = 10;
    public const int ShortestClanName = 2, LongestClanName = 12, LongestClanNotice = 100;
    /// <summary>Of an entry in a guest book, or a reply to one; and the replies to one entry.</summary>
    public const int LongestEntry = 60, MostReplies = 20;
    /// <summary>In place of the number of a preset sentence.</summary>
    public const int FreeText = -1;

    /// <summary>The rich friend's, in all languages and as older records have it: a player would pass for her.</summary>
    static readonly string[] TakenNames = ["Odette", "오데트", "로이드"];

    public static bool IsTaken(string name) => TakenNames.Contains(name, StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// What of a text can be seen, on one line: without marks that show nothing, or that have no letter to stand on. What makes one emoji of several stays.
    /// </summary>
    public static string Seen(string text)
    {
        const char Joiner = '\u200d';
        var seen = new StringBuilder();
        var last = new Rune(' ');
        bool joins = false;
        foreach (var rune in text.EnumerateRunes())
        {
            if (rune.Value == Joiner) joins = Rune.IsSymbol(last);
            if (IsHidden(rune)) continue;
            var next = IsBlank(rune) ? new(' ') : rune;
            if (last.Value == ' ' && Rune.GetUnicodeCategory(next) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark) continue;
            if (joins && Rune.IsSymbol(next)) seen.Append(Joiner);
            seen.Append(next.ToString());
            (last, joins) = (next, false);
        }
        return seen.ToString().Trim();
    }

    // With what stands for a picture in a copied text, the selectors of variants, what keeps marks apart, and the room left for more of these.
    static bool IsHidden(Rune rune) =>
        !Rune.IsWhiteSpace(rune) && Rune.GetUnicodeCategory(rune) is UnicodeCategory.Format or UnicodeCategory.Control
        || rune.Value is 0x34f or 0x2065 or >= 0xfe00 and <= 0xfe0f or >= 0xfff0 and <= 0xfffc or >= 0xe0000 and <= 0xe0fff;

    // With the fillers of Korean and the empty cell of Braille, which count as letters.
    static bool IsBlank(Rune rune) =>
        Rune.IsWhiteSpace(rune) || rune.Value is 0x115f or 0x1160 or 0x2800 or 0x3164 or 0xffa0;
}

/// <summary>What lasts from one date to another, in any measure.</summary>
public static class DateRules
{
    /// <summary>Whether it goes on. If it begins farther ahead than it lasts, a date that stood wrong has noted it, and it is over.</summary>
    public static bool IsOn(long begin, long end, long now) => Math.Abs(now - begin) < end - begin;
}

public static class FriendRules
{
    /// <summary>Requests that nobody has answered yet.</summary>
    public const int MostOpenRequests = 10;
    public const int MostFollowed = 30;
    /// <summary>Presents that a player sends in a day, and that he is shown at a time.</summary>
    public const int PresentsADay = 30, PresentsListed = 50;
    /// <summary>A town gets one to five stars.</summary>
    public const int MostStars = 5;

    /// <summary>Whether a promotion is free again so many days after the last free one.</summary>
    public static bool IsPromotionFree(long lastDay, long today, long days) => !DateRules.IsOn(lastDay, lastDay + days, today);
}

/// <summary>The weekly leagues: the first places of a group rise, the last ones fall.</summary>
public static class LeagueRules
{
    /// <summary>The rows of the tables with which the players' league and that of the clans begin.</summary>
    public const int LowestTier = 100, LowestClanTier = 1;
    /// <summary>How many rise, and how many fall; of a smaller group nobody does.</summary>
    public const int Moving = 3, FewestToMove = 6;
    /// <summary>Clans that fall from the highest tier, into which nobody rises from above.</summary>
    public const int ClansFallingFromTop = 5;
    public const int OnPodium = 3;
    /// <summary>Town ranks that share a list of the town ranking.</summary>
    public const int TownRanksInGroup = 10;

    /// <summary>1 for a place that rises, -1 for one that falls.</summary>
    public static int MoveOf(int rank, int count, int falling = Moving) =>
        count < FewestToMove ? 0 : rank <= Moving ? 1 : rank > count - falling ? -1 : 0;
}

public static class AttendanceRules
{
    /// <summary>The board that never ends.</summary>
    public const int DaysOfBoard = 14;
    /// <summary>The daily board, which begins again on the day after its last: the rows of its table.</summary>
    public const int DaysOfDailyBoard = 10;
    /// <summary>So long after his return a player can check into the board of seven days that greets him.</summary>
    public const int DaysOfReturn = 10;
    /// <summary>The board of an anniversary, and the cash of its last day.</summary>
    public const int DaysOfAnniversary = 7, LastAnniversaryCash = 300;
}

/// <summary>The photo contests.</summary>
public static class ContestRules
{
    /// <summary>Contests of the running themes that are open side by side, each with an album of its own.</summary>
    public const int Containers = 2;

    /// <summary>Where the contest of a theme with this index in the calendar is kept.</summary>
    public static int ContainerOf(int index) => (index + 1) % Containers;

    /// <summary>The pictures that "./play album" takes of the neighbours' towns: of each town and theme so many.</summary>
    public const string NeighboursPictures = "neighbours/pictures/";
    public const int Views = 2;
    public static string PictureOf(string town, int theme, int view) => $"{town}-{theme}-{view}";
}

/// <summary>The vouchers with which the stand-in store is paid, in cents. As any card they have a limit.</summary>
public static class VoucherRules
{
    public const int AWeek = 500, Most = 5000;
}

/// <summary>Letters that no player has written.</summary>
public static class PostOffice
{
    /// <summary>The profile photo that they show, and the person who hands over a reward.</summary>
    public const int Photo = 1001, Sender = 20101;
    /// <summary>The row of the letters' table that she reads out.</summary>
    public const int Greeting = 10002;
}
