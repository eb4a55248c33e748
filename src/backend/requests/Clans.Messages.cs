namespace Backend;

// What players are told about clans and keep: notices, refusals, departures and invitations.
static partial class Clans
{
    /// <summary>The small things that a player's own game is told: when he left his last clan, when he last read the messages.</summary>
    const string Kept = "clans", Language = "language";
    const int LargestPage = 50, MostMessages = 100, MostReceivers = 50, LongestPost = 60;

    public enum MessageType { Notice, Refusal, Leave, Exile, Invite, LostChairmanship, PromotionStart }

    enum InviteState { Fail = -1, Sent, LowLevel, HasClan, Invited }

    /// <summary>Adds a message for each receiver, and has his game look.</summary>
    static void Write(Call call, IEnumerable<string> receivers, MessageType type, string clan, string? about = null, string message = "")
    {
        about ??= call.Me;
        var grade = Find(call, about)?.Grade ?? Grade.None;
        foreach (string receiver in receivers)
        {
            // The time names the message when it is removed.
            long last = call.Store.Number("SELECT ifnull(max(time), 0) FROM clan_message WHERE player = ?1", receiver);
            call.Store.Run("INSERT INTO clan_message VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7)",
                receiver, Math.Max(call.Now, last + 1), (int)type, clan, about, (int)grade, message);
            call.Store.Run("""
                DELETE FROM clan_message WHERE player = ?1 AND time <=
                    (SELECT time FROM clan_message WHERE player = ?1 ORDER BY time DESC LIMIT 1 OFFSET ?2)
                """, receiver, MostMessages);
            Messages.Push(call, receiver, "CLAN_MESSAGE_ADD", new { });
        }
    }

    /// <summary>Deletes messages and invitations that are no longer so, and has the games of those who had them look.</summary>
    /// <param name="which">Of the columns of "clan_message"; ?1 stands for the key.</param>
    static void Unsay(Call call, string which, string key)
    {
        var gone = call.Store.All($"DELETE FROM clan_message WHERE {which} RETURNING player, time, type",
            row => (Reader: row.GetString(0), Time: row.GetInt64(1), Type: (MessageType)row.GetInt32(2)), key);
        foreach (var his in gone.GroupBy(message => message.Reader))
        {
            var invitations = his.Where(message => message.Type == MessageType.Invite).Select(message => message.Time);
            Messages.Push(call, his.Key, "CLAN_MESSAGE_GONE", new { has_new_message = HasNewMessage(call.As(his.Key)), invitations });
        }
    }

    static bool HasNewMessage(Call call) => call.Store.Number(
        "SELECT count(*) FROM clan_message WHERE player = ?1 AND time > ?2", call.Me, LastLook(call)) > 0;

    static long LastLook(Call call) => (long?)call.Doc(Kept)?["look"] ?? 0;

    static bool IsInvited(Call call, string clan) => call.Store.Number(
        "SELECT count(*) FROM clan_message WHERE player = ?1 AND clan = ?2 AND type = ?3", call.Me, clan, (int)MessageType.Invite) > 0;

    /// <summary>A page of the history, newest first; the offset is the time of the page's oldest. With a type, all of that kind.</summary>
    [Event("CLAN_EVENTS", "LOAD_CLAN_MESSAGE")]
    static object History(Call call, int count = LargestPage, long offset = 0, int? type = null)
    {
        var list = call.Store.All("""
            SELECT type, icon, tag, about, name, grade, time, message FROM clan_message JOIN clan ON tag = clan
            WHERE player = ?1 AND type = ifnull(?2, type) AND (?3 < 1 OR time < ?3) ORDER BY time DESC LIMIT ?4
            """, row => new
        {
            type = row.GetInt32(0),
            icons = System.Text.Json.JsonSerializer.Deserialize<int[]>(row.GetString(1)),
            tag = row.GetString(2),
            Records.ProfileOf(call, row.GetString(3)).name,
            clan_name = row.GetString(4),
            grade = row.GetInt32(5),
            time = row.GetInt64(6),
            message = row.GetString(7),
        }, call.Me, type, offset, Math.Clamp(count, 1, LargestPage));
        long last_view_time = LastLook(call);
        if (type == null && offset < 1) call.Change(Kept, doc => doc["look"] = call.Now);
        return new { list, last_view_time, now = call.Now, offset = list.Count == 0 ? offset : list[^1].time };
    }

    [Event("CLAN_MESSAGE_REMOVE")]
    static void RemoveMessage(Call call, long ts) =>
        call.Store.Run("DELETE FROM clan_message WHERE player = ?1 AND time = ?2", call.Me, ts);

    [Event("CLAN_EVENTS", "CLAN_MESSAGE_REMOVE_TYPE")]
    static object RemoveMessages(Call call, int type, string clan_id)
    {
        call.Store.Run("DELETE FROM clan_message WHERE player = ?1 AND type = ?2 AND clan = ?3", call.Me, type, clan_id);
        // Others may invite him again.
        if (type == (int)MessageType.Invite) Friends.Tell(call, call.Me);
        return new { has_new_message = HasNewMessage(call) };
    }

    /// <summary>A notice to the caller's clan, or invitations into it.</summary>
    [Event("CLAN_EVENTS", "CLAN_MESSAGE_ADD")]
    static object Send(Call call, int type, string message = "", List<string>? receiverIdList = null)
    {
        if (type == (int)MessageType.Invite) return new { invitation_result = Invite(call, receiverIdList ?? []) };
        Refused.Unless(type == (int)MessageType.Notice);
        var me = Require(call, ToManage);
        string text = PublicText.Clean(message, TextRules.LongestClanNotice);
        Refused.Unless(text != "");
        long last = LastNotice(call, me.Clan);
        if (call.Now < last + call.Server.Content.Setting("notice_cooltime") * Calendar.Minute) return new { return_code = ClanAnswer.TooEarly, notice_time = last };
        call.Store.Run("UPDATE clan SET notice_time = ?2 WHERE tag = ?1", me.Clan, call.Now);
        Write(call, MembersOf(call, me.Clan).ConvertAll(member => member.Player), MessageType.Notice, me.Clan, message: text);
        return new { notice_time = call.Now };
    }

    static long LastNotice(Call call, string clan) => call.Store.Number("SELECT notice_time FROM clan WHERE tag = ?1", clan);

    static IEnumerable<object> Invite(Call call, List<string> receivers)
    {
        var me = Require(call, ToInvite);
        Refused.Unless(receivers.Count <= MostReceivers);
        return receivers.ConvertAll(id =>
        {
            var state = StateOf(call, id, me.Clan);
            if (state == InviteState.Sent)
            {
                Write(call, [id], MessageType.Invite, me.Clan);
                Messages.Push(call, id, "CLAN_INVITED", new { });
                Friends.Tell(call, id);
            }
            return new { id, state };
        });
    }

    /// <summary>Whether a player can be invited, as the clan's members see him.</summary>
    static InviteState StateOf(Call call, string player, string clan)
    {
        if (!Players.Exists(call, player)) return InviteState.Fail;
        if (Find(call, player) != null) return InviteState.HasClan;
        long least = call.Store.Number("SELECT limit_level FROM clan WHERE tag = ?1", clan);
        if (Records.ProfileOf(call, player).rank < least) return InviteState.LowLevel;
        return IsInvited(call.As(player), clan) ? InviteState.Invited : InviteState.Sent;
    }

    /// <summary>Whether the caller's clan can invite a player, as its list of friends to invite has it.</summary>
    public static int StateForMine(Call call, string player) => (int)StateOf(call, player, Mine(call)?.Clan ?? "");

    [Event("FRIEND_EVENTS", "LOAD_FRIEND_CLAN")]
    static object StatesOfFriends(Call call)
    {
        var friends = Friends.Of(call, call.Me);
        return new { list = friends.ConvertAll(id => new { id, state = StateForMine(call, id) }), present = Friends.PresentOf(call, friends) };
    }

    /// <summary>A post that recommends the clan for some minutes. Its price is paid by the game.</summary>
    [Event("CLAN_EVENTS", "CLAN_PR")]
    static object Promote(Call call, string @operator, Post data)
    {
        Refused.Unless(@operator == "add");
        var me = Require(call, ToManage);
        string message = PublicText.Clean(data.message, LongestPost);
        Refused.Unless(message != "" && data.message_id >= 0);
        long next_time = call.Store.Number("SELECT next_pr_time FROM clan WHERE tag = ?1", me.Clan);
        if (call.Now < next_time) return new { return_code = ClanAnswer.TooEarly, result = ClanAnswer.TooEarly, next_time };
        next_time = call.Now + call.Server.Content.Setting("duration") * Calendar.Minute;
        call.Store.Run("UPDATE clan SET pr_message = ?2, pr_preset = ?3, pr_end = ?4, next_pr_time = ?4 WHERE tag = ?1",
            me.Clan, message, data.message_id, next_time);
        TellChange(call, me.Clan);
        var others = MatesOf(call, call.Me);
        Write(call, others, MessageType.PromotionStart, me.Clan);
        return new { result = Done, next_time };
    }

    sealed record Post(string message, int message_id = 0);
}
