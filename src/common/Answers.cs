// Why the back end refuses, in "return_code" or "result". The game chooses by it what the player reads. 0 is always yes, and -1 a
// refusal of which no more is told.

/// <summary>To FRIEND_REQUEST.</summary>
public static class FriendRequestAnswer
{
    public const int Nobody = -1, Sent = 0, AskedAlready = 1, IsFriend = 2, HeAsked = 3, TakesNone = 4;
    public const int HisListFull = 5, HeHasTooMany = 6, MyListFull = 8, IHaveTooMany = 9;
}

/// <summary>To FRIEND_ACCEPT, and "Gone" to whatever else ends a request or a friendship.</summary>
public static class FriendAnswer
{
    public const int Gone = 1, HisListFull = 2, MyListFull = 3;
}

/// <summary>To FRIEND_INVITE: to the friend code of somebody else.</summary>
public static class InviteAnswer
{
    public const int Accepted = 0, MyListFull = 1, HisListFull = 2, IsFriend = 3, Used = 4, Nobody = 5, Myself = 6;
}

/// <summary>In the "STATE" of a search by friend code: why nobody can be asked to be a friend.</summary>
public static class SearchRefusal
{
    public const int None = -1, IsFriend = 0, Myself = 1, Nobody = 2, AskedAlready = 3, HeAsked = 4;
}

/// <summary>To a present for a friend.</summary>
public static class PresentAnswer
{
    public const int NoneLeft = 1, SentAlready = 2;
}

/// <summary>To HELP_ASSIST, where they stand in "error_code", and 0 is a refusal, too.</summary>
public static class HelpError
{
    public const int Gone = 0, SomebodyWasFirst = 1;
}

/// <summary>To HELP_REMOVE.</summary>
public static class HelpAnswer
{
    public const int Ended = 1;
}

/// <summary>To collecting the letters with hearts.</summary>
public static class LetterAnswer
{
    public const int NothingThere = 1;
}

public static class ClanJoinAnswer
{
    public const int Done = 0, NotPossible = 1, InClan = 2, EntranceChanged = 3;
}

/// <summary>To founding a clan, to a change of it, to leaving it, and to what is posted for it.</summary>
public static class ClanAnswer
{
    public const int TooEarly = -2, NameTaken = 1, MasterStays = 1, NoRight = 2;
}

/// <summary>To a new name for a clan.</summary>
public static class ClanNameAnswer
{
    public const int NoRight = 1, Taken = 3;
}

/// <summary>To whatever members do at the clan's board of quests. "Changed" comes with the slot as it is now.</summary>
public static class QuestAnswer
{
    public const int Done = 0, Changed = 1, Forbidden = 3;
}

/// <summary>How a clan stands in the weekly league.</summary>
public static class ClanLeagueAnswer
{
    public const int Running = 0, NotBegun = 1, Ended = 2, NoClan = 3, JoinedTooLate = 4;
}

/// <summary>To taking an offer back, and to a price that the market does not allow.</summary>
public static class StallAnswer
{
    public const int Done = 0, AlreadySold = 1, AlreadyTakenBack = 2, PriceOutOfBounds = 1;
}

/// <summary>To a post on the promotion board, in "rejectcode". "PrizeFirst": the league still owes one.</summary>
public static class PromotionAnswer
{
    public const int Accepted = 0, NotDue = 1, PrizeFirst = 2;
}

/// <summary>To the day's check in an attendance board.</summary>
public static class AttendanceAnswer
{
    public const int Accepted = 0, BoardFinished = 1, CheckedToday = 2;
}

/// <summary>To the name and phrase of a sign-in.</summary>
public static class PassAnswer
{
    public const int Good = 0, Wrong = 1, Locked = 2, Taken = 3, Short = 4;
}

/// <summary>To the question whether an offer can be bought.</summary>
public static class OfferAnswer
{
    public const int Allowed = 0, NotNow = 1;
}

/// <summary>To a purchase, and to its receipt.</summary>
public static class ReceiptAnswer
{
    public const int Accepted = 0, Forged = 1, Used = 2, Declined = 3, NothingThere = -1;
}
