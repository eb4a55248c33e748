using static Backend.Records;

namespace Backend;

// Who belongs to a clan and who leads it. The "return_code" says why nothing has changed.
static partial class Clans
{
    const int Done = 0, LongestWords = 200, MarkNumbers = 4;

    sealed record Form(string _name, string _desc, int _open_type, int _limit_level, int _language, int[] _icon);

    /// <summary>The three forms of an update share one record: whole, the name alone, the mark alone.</summary>
    sealed record Changes(string? _desc = null, int _open_type = 0, int _limit_level = 0, int _language = 0,
        int[]? _icon = null, bool _name_mode = false, string? _name = null, bool _icon_mode = false);

    /// <summary>The caller's clan with what only its members may know.</summary>
    [Event("CLAN_EVENTS", "LOAD_ClanInfo")]
    static object Load(Call call, string? CLANID = null, int? language = null)
    {
        // Who joined while his date stood ahead is no newcomer until that comes.
        call.Store.Run("UPDATE clan_member SET joined = 0 WHERE player = ?1 AND joined > ?2", call.Me, call.Date);
        var mine = Find(call, call.Me);
        string? wanted = CLANID ?? mine?.Clan;
        var data = wanted == null ? null : Shown(call, wanted);
        var task_config = ClanQuests.ConfigOf(call, wanted);
        if (CLANID != null) return new { return_code = data == null ? 1 : Done, data, task_config };
        if (language != null && language != LanguageOf(call)) call.Change(Kept, doc => doc[Language] = language);
        return new
        {
            return_code = Done,
            data,
            task_config,
            cooltime = new
            {
                LEAVE = (long?)call.Doc(Kept)?["leave"] ?? 0,
                NOTICE = mine == null ? 0 : LastNotice(call, mine.Clan),
                REQUEST_GOODS = ClanGoods.LastRequestOf(call),
            },
            request_goods = ClanGoods.RequestsOf(call),
            has_new_message = HasNewMessage(call),
            assist_count = ClanGoods.AssistCountOf(call),
        };
    }

    [Event("CLAN_EVENTS", "CLAN_Create")]
    static object Found(Call call, Form DATAS)
    {
        string name = DATAS._name.Trim();
        Refused.Unless(IsName(name) && IsMark(DATAS._icon) && Enum.IsDefined((Entrance)DATAS._open_type));
        if (Find(call, call.Me) != null) return new { return_code = ClanJoinAnswer.InClan };
        if (IsTaken(call, name)) return new { return_code = ClanAnswer.NameTaken };
        string tag;
        do tag = call.Server.RandomHex(3).ToUpperInvariant();
        while (call.Store.Text("SELECT tag FROM clan WHERE tag = ?1", tag) != null);
        call.Store.Run("""
            INSERT INTO clan (tag, name, words, open_type, limit_level, language, icon, founded)
            VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8)
            """, tag, name, PublicText.Clean(DATAS._desc, LongestWords), DATAS._open_type, DATAS._limit_level,
            DATAS._language, Wire.Write(DATAS._icon), call.Now);
        Enter(call, tag, call.Me, Grade.Master);
        ClanChat.Announce(call, tag, "1013", new { name });
        ClanChat.ShowHelp(call, call.Me);
        Friends.Tell(call, call.Me);
        return new { return_code = Done, clan = Shown(call, tag) };
    }

    static bool IsName(string name) =>
        name.Length is >= TextRules.ShortestClanName and <= TextRules.LongestClanName && name == PublicText.Clean(name, TextRules.LongestClanName);

    static bool IsMark(int[] icon) => icon.Length == MarkNumbers && icon.All(number => number is >= 0 and < 10_000);

    /// <param name="own">The clan that has the name may write it in other capitals.</param>
    static bool IsTaken(Call call, string name, string own = "") => call.Store.Text(
        "SELECT tag FROM clan WHERE name = ?1 AND (tag <> ?2 OR name = ?1 COLLATE BINARY)", name, own) != null;

    [Event("CLAN_EVENTS", "CLAN_Update")]
    static object Update(Call call, Changes DATAS)
    {
        if (DATAS._name_mode) return Rename(call, DATAS._name?.Trim() ?? "");
        if (Mine(call, ToManage) is not { } me) return new { return_code = ClanAnswer.NoRight };
        Refused.Unless(DATAS._icon != null && IsMark(DATAS._icon));
        string mark = Wire.Write(DATAS._icon!);
        bool isNewMark = call.Store.Text("SELECT icon FROM clan WHERE tag = ?1", me.Clan) != mark;
        if (DATAS._icon_mode)
            call.Store.Run("UPDATE clan SET icon = ?2 WHERE tag = ?1", me.Clan, mark);
        else
        {
            Refused.Unless(DATAS._desc != null && Enum.IsDefined((Entrance)DATAS._open_type));
            // What the clan's post says may no longer be true.
            call.Store.Run("""
                UPDATE clan SET words = ?2, open_type = ?3, limit_level = ?4, language = ?5, icon = ?6, pr_end = 0
                WHERE tag = ?1
                """, me.Clan, PublicText.Clean(DATAS._desc, LongestWords), DATAS._open_type, DATAS._limit_level,
                DATAS._language, mark);
        }
        TellChange(call, me.Clan);
        if (isNewMark) TellLooks(call, me.Clan);
        return new { return_code = Done };
    }

    static void TellChange(Call call, string clan) =>
        Tell(call, clan, "CLAN_INFO_UPDATE", new { data = Shown(call, clan) }, except: call.Me);

    /// <summary>Its name and its mark stand beside those of its members, wherever others see these.</summary>
    static void TellLooks(Call call, string clan)
    {
        foreach (var member in MembersOf(call, clan)) Friends.Tell(call, member.Player);
    }

    /// <summary>The price is the designers', not the one sent; the reply always names the balance.</summary>
    static object Rename(Call call, string name)
    {
        int price = call.Server.Content.Setting("change_name_cost");
        long cash = Claims.CashOf(call);
        if (Mine(call, ToRename) is not { } me) return new { return_code = ClanNameAnswer.NoRight, cash };
        if (!IsName(name) || cash < price) return new { return_code = -1, cash };
        if (IsTaken(call, name, me.Clan)) return new { return_code = ClanNameAnswer.Taken, cash };
        call.Store.Run("UPDATE clan SET name = ?2 WHERE tag = ?1", me.Clan, name);
        Claims.Owe(call, KZMType.BlueStone, -price);
        TellChange(call, me.Clan);
        TellLooks(call, me.Clan);
        return new { return_code = Done, cash = cash - price };
    }

    /// <summary>
    /// Without an operator the caller joins an open clan, or asks to be taken in. "accept" takes up an invitation, "accept_request" is a
    /// manager's answer to one who has asked.
    /// </summary>
    [Event("CLAN_EVENTS", "CLAN_Join")]
    static object Join(Call call, string _clan_id, int _open_type = 0, string? _operator = null, string? _member_id = null)
    {
        string joining = _operator == "accept_request" ? _member_id ?? "" : call.Me;
        if (Find(call, joining) is { } member)
        {
            // Who asks again has not heard the answer.
            return member.Clan == _clan_id ? new { return_code = ClanJoinAnswer.Done, clan = Shown(call, _clan_id) } : new { return_code = ClanJoinAnswer.InClan };
        }
        if (_operator != null)
        {
            Refused.Unless(_operator is "accept" or "accept_request");
            bool isWanted = _operator == "accept" ? IsInvited(call, _clan_id)
                : Mine(call, ToManage)?.Clan == _clan_id && HasAsked(call, joining, _clan_id);
            if (!isWanted || !TakeIn(call, _clan_id, joining)) return new { return_code = ClanJoinAnswer.NotPossible };
            if (joining != call.Me) Messages.Push(call, joining, "CLAN_JOIN_REQUEST_ACCEPT", new { });
            return new { return_code = ClanJoinAnswer.Done, clan = Shown(call, _clan_id) };
        }

        var (entrance, least) = call.Store.One("SELECT open_type, limit_level FROM clan WHERE tag = ?1",
            row => ((Entrance?)row.GetInt32(0), row.GetInt32(1)), _clan_id);
        if (entrance == null) return new { return_code = ClanJoinAnswer.NotPossible };
        if ((int)entrance != _open_type) return new { return_code = ClanJoinAnswer.EntranceChanged, _open_type = entrance };
        if (entrance == Entrance.Closed || IsResting(call) || ProfileOf(call, call.Me).rank < least || IsFull(call, _clan_id))
            return new { return_code = ClanJoinAnswer.NotPossible };
        if (entrance == Entrance.OnRequest)
        {
            call.Store.Run("INSERT OR IGNORE INTO clan_request VALUES (?1, ?2, ?3)", call.Me, _clan_id, call.Now);
            ClanChat.AskToJoin(call, _clan_id);
            return new { return_code = ClanJoinAnswer.Done };
        }
        TakeIn(call, _clan_id, call.Me);
        return new { return_code = ClanJoinAnswer.Done, clan = Shown(call, _clan_id) };
    }

    /// <summary>Who has left a clan cannot go on to the next at once, unless that has invited him. A neighbour comes straight from his.</summary>
    static bool IsResting(Call call) => Neighbours.Find(call, call.Me) == null
        && call.Now < ((long?)call.Doc(Kept)?["leave"] ?? 0) + call.Server.Content.Setting("rejoin_cooltime") * Calendar.Minute;

    static bool IsFull(Call call, string clan) =>
        MembersOf(call, clan).Count >= call.Server.Content.Setting("member_limit");

    public static bool HasAsked(Call call, string player, string clan) =>
        call.Store.Number("SELECT count(*) FROM clan_request WHERE player = ?1 AND clan = ?2", player, clan) > 0;

    /// <summary>A manager turns down somebody who has asked. False when he may not, or nobody has.</summary>
    public static bool Refuse(Call call, string player)
    {
        if (Mine(call, ToManage) is not { } me || !HasAsked(call, player, me.Clan)) return false;
        ForgetRequest(call, player, me.Clan);
        Write(call, [player], MessageType.Refusal, me.Clan);
        return true;
    }

    static void ForgetRequest(Call call, string player, string clan)
    {
        call.Store.Run("DELETE FROM clan_request WHERE player = ?1 AND clan = ?2", player, clan);
        ClanChat.EndRequest(call, clan, player);
    }

    /// <summary>False when the clan is full.</summary>
    static bool TakeIn(Call call, string clan, string player)
    {
        if (IsFull(call, clan)) return false;
        Enter(call, clan, player, Grade.Normal);
        var member = Find(call, player)!;
        Tell(call, clan, "CLAN_MEMBER_JOIN", new { member = Shown(call, member) }, except: player);
        ClanChat.Announce(call, clan, "1012", new { ProfileOf(call, player).name }, player);
        ClanChat.ShowHelp(call, player);
        Friends.Tell(call, player);
        return true;
    }

    static void Enter(Call call, string clan, string player, Grade grade)
    {
        ClanQuests.Pack(call, player);
        // If he has been removed from another and not heard of it yet, that would now part him from this one.
        Messages.DropWaiting(call.As(player), "CLAN_KICK_OFF");
        call.Store.Run("INSERT INTO clan_member (player, clan, grade, joined) VALUES (?1, ?2, ?3, ?4)",
            player, clan, (int)grade, call.Date);
        var asked = call.Store.All("SELECT clan FROM clan_request WHERE player = ?1", row => row.GetString(0), player);
        foreach (string other in asked) ForgetRequest(call, player, other);
        call.Store.Run("DELETE FROM clan_message WHERE player = ?1 AND type = ?2", player, (int)MessageType.Invite);
    }

    /// <summary>A master first hands over a clan in which others stay.</summary>
    [Event("CLAN_EVENTS", "CLAN_Leave")]
    static object Leave(Call call)
    {
        // Who has left already asks again because he has not heard the answer.
        if (Find(call, call.Me) is not { } me) return new { return_code = Done, LEAVE = (long?)call.Doc(Kept)?["leave"] ?? 0 };
        if (me.Grade == Grade.Master && MatesOf(call, call.Me).Count > 0) return new { return_code = ClanAnswer.MasterStays };
        ClanChat.Announce(call, me.Clan, "1010", new { ProfileOf(call, call.Me).name });
        Depart(call, me);
        Friends.Tell(call, call.Me);
        Write(call, MembersOf(call, me.Clan).ConvertAll(member => member.Player), MessageType.Leave, me.Clan);
        call.Change(Kept, doc => doc["leave"] = call.Now);
        return new { return_code = Done, LEAVE = call.Now };
    }

    static void Depart(Call call, Member member)
    {
        if (Neighbours.Find(call, member.Player) == null)
        {
            ClanQuests.MailGoalReward(call.As(member.Player), member);
            ClanLeague.MailPrizes(call.As(member.Player), member);
        }
        ClanQuests.Release(call, member);
        ClanChat.DropWishes(call, member.Clan, member.Player);
        call.Store.Run("DELETE FROM clan_member WHERE player = ?1", member.Player);
        Tell(call, member.Clan, "CLAN_MEMBER_LEAVE", new { ID = member.Player });
        if (MembersOf(call, member.Clan).Count > 0) return;
        ClanChat.Close(call, member.Clan);
        Unsay(call, "clan = ?1", member.Clan);
        call.Store.Run("DELETE FROM clan WHERE tag = ?1", member.Clan);
    }

    /// <summary>What the caller had earned with a clan in which he is no longer.</summary>
    public static void MailEarnings(Call call, IEnumerable<Item> rewards)
    {
        const int FromClan = 10032;
        foreach (var item in rewards) Mail.Send(call, call.Me, new(item.id, item.count, messageID: FromClan));
    }

    [Event("CLAN_EVENTS", "CLAN_KICK_OFF")]
    static object Expel(Call call, string memberId)
    {
        const int NoRight = 1, Gone = 2;
        if (Mine(call, ToManage) is not { } me) return new { return_code = NoRight };
        if (Find(call, memberId) is not { } member || member.Clan != me.Clan) return new { return_code = Gone };
        if (memberId == call.Me || !me.MayManage(member)) return new { return_code = NoRight };
        Depart(call, member);
        Friends.Tell(call, memberId);
        Messages.Push(call, memberId, "CLAN_KICK_OFF", new { });
        Write(call, [memberId], MessageType.Exile, me.Clan, about: memberId);
        return new { return_code = Done };
    }

    /// <summary>Whoever makes another the master becomes his deputy.</summary>
    [Event("CLAN_EVENTS", "CLAN_CHANGE_GRADE")]
    static object ChangeGrade(Call call, string memberId, int targetGrade)
    {
        const int NoRight = 1, Gone = 2;
        var grade = (Grade)targetGrade;
        Refused.Unless(Enum.IsDefined(grade) && grade != Grade.None);
        if (Mine(call, ToManage) is not { } me) return new { return_code = NoRight };
        if (Find(call, memberId) is not { } member || member.Clan != me.Clan) return new { return_code = Gone };
        bool mayGive = me.Grade == Grade.Master || grade < Grade.SemiMaster;
        if (memberId == call.Me || !me.MayManage(member) || !mayGive) return new { return_code = NoRight };

        List<Member> changed = [member with { Grade = grade }];
        if (grade == Grade.Master) changed.Add(me with { Grade = Grade.SemiMaster });
        foreach (var one in changed)
            call.Store.Run("UPDATE clan_member SET grade = ?2 WHERE player = ?1", one.Player, (int)one.Grade);
        var list = changed.ConvertAll(one => new { id = one.Player, grade = one.Grade });
        Tell(call, me.Clan, "CLAN_MEMBER_GRADE_UPDATED", new { list }, except: call.Me);
        var (mine, his) = (ProfileOf(call, call.Me).name, ProfileOf(call, memberId).name);
        if (grade == Grade.Master) Write(call, [call.Me], MessageType.LostChairmanship, me.Clan, about: memberId);
        if (grade == Grade.Master)
            ClanChat.Announce(call, me.Clan, "1009", new { name = mine, player = call.Me, grade, type = 1, new_master_name = his }, about: memberId);
        else ClanChat.Announce(call, me.Clan, "1009", new { name = his, player = memberId, grade, type = 0 });
        return new { return_code = Done };
    }

    /// <summary>Before an account is deleted. A clan that it leads passes to the highest of the others; to a neighbour only when no player is left.</summary>
    public static void TakeLeave(Call call)
    {
        Unsay(call, "about = ?1", call.Me);
        if (Find(call, call.Me) is not { } me) return;
        var heir = MembersOf(call, me.Clan).Where(member => member.Player != call.Me)
            .MaxBy(member => (IsPlayed: Neighbours.Find(call, member.Player) == null, member.Grade));
        if (me.Grade == Grade.Master && heir != null) ChangeGrade(call, heir.Player, (int)Grade.Master);
        Depart(call, Find(call, call.Me)!);
    }
}
