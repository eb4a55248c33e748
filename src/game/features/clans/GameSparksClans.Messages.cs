using AzureClient;
using Engine;
using static GameEvent;

// What the player is told about clans, and what he tells his own.
public partial class GameSparksClans
{
    const int HistoryPage = 10, LeaderPush = 19;

    [Runtime] public MESSAGE_MANAGEMENT message_management = new();
    /// <summary>The history, page by page.</summary>
    [Runtime] public List<CLAN_MESSAGE> messages = [];
    [Runtime] public List<CLAN_MESSAGE> invite_message = [];
    [Runtime] public List<FRIEND_INVITE> friend_invite_datas = [];
    [Runtime] public PROMOTION promotion = null!;
    [Runtime] public bool HISTORY_END;
    /// <summary>Where the next page begins; 0 before the first.</summary>
    [Runtime] public long HISTORY_OFFSET;
    /// <summary>The states of friends may be asked for again from then on; ticks of the server's clock.</summary>
    [Runtime] public long invite_data_load_cooltime;
    [Runtime] public List<string> EVENT_MESSAGES = [];
    /// <summary>Epoch milliseconds of the next leader board. Nothing tells it yet, so that reminder is never left.</summary>
    [Runtime] public long use_push_leader_ranker_time;

    public class CLAN_MESSAGE
    {
        public MESSAGE_TYPE type;
        public int icon_0, icon_1, icon_2, icon_color, grade;
        public string tag = "", name = "", clan_name = "", message = "";
        /// <summary>Epoch milliseconds; no two messages have the same.</summary>
        public long time;

        public List<int> Icon => [icon_0, icon_1, icon_2, icon_color];

        public CLAN_MESSAGE() { }
        public CLAN_MESSAGE(AZData record) => Setting(record);

        public void Setting(AZData record)
        {
            type = (MESSAGE_TYPE)(record.GetInt("new_type") ?? record.GetIntOrDefault("type"));
            if (!Enum.IsDefined(type)) type = MESSAGE_TYPE.NOTICE;
            if (record.GetIntList("icons") is [var style, var symbol, var pattern, var color, ..])
            {
                icon_0 = style;
                icon_1 = symbol;
                icon_2 = pattern;
                icon_color = color;
            }
            tag = record.GetString("tag") ?? "";
            name = record.GetString("name") ?? "";
            clan_name = record.GetString("clan_name") ?? "";
            grade = record.GetIntOrDefault("grade");
            time = record.GetLongOrDefault("time");
            message = record.GetString("message") ?? "";
        }
    }

    /// <summary>Whether a friend can be invited.</summary>
    public class FRIEND_INVITE(AZData record)
    {
        public string id = record.GetString("id") ?? "";
        public INVITE_TYPE type = (INVITE_TYPE)record.GetIntOrDefault("state");
    }

    public class MESSAGE_MANAGEMENT
    {
        /// <summary>When the player last looked at the history, and when its first page was loaded; epoch milliseconds.</summary>
        public long check, current;
        /// <summary>There is a message that he has not seen.</summary>
        public bool IsNew;
        public bool IsNeedHistoryRefresh;

        /// <summary>The player has closed the history.</summary>
        public void CheckUpdate()
        {
            IsNew = false;
            check = current;
        }
    }

    public class PROMOTION(GameSparksClans clan)
    {
        public GameSparksClans clan = clan;

        public long NextPrTime => clan.clan_info.next_pr_time;
        public bool CanSend => NextPrTime < SyncTimeControl.Instance.epoch_now;
    }

    public void EventMessagesSetting() => EVENT_MESSAGES =
    [
        "CLAN_MEMBER_JOIN", "CLAN_MEMBER_LEAVE", "CLAN_KICK_OFF", "CLAN_MESSAGE_ADD", "CLAN_MESSAGE_GONE", "CLAN_MEMBER_GRADE_UPDATED", "CLAN_INFO_UPDATE",
        "CLAN_ASSIST_GOODS", "CLAN_JOIN_REQUEST_ACCEPT", "CLAN_INVITED",
    ];

    public override void GetMessages(ScriptMessage message)
    {
        string code = message.ExtCode ?? "";
        var data = message.Data ?? new();
        if (quest_events.TryGetValue(code, out var handler))
        {
            handler(data);
            return;
        }
        if (!EVENT_MESSAGES.Contains(code)) return;
        switch (code)
        {
            case "CLAN_MEMBER_JOIN":
                if (data.GetObject("member") is { } member) clan_info.AddMember(member);
                Publish(BEHAVIOUR.CLAN_UPDATE, count: 1);
                break;
            case "CLAN_MEMBER_LEAVE":
                RemoveMember(data.GetString("ID") ?? "");
                Publish(BEHAVIOUR.CLAN_UPDATE, count: 1);
                break;
            case "CLAN_KICK_OFF":
                KickedOff();
                break;
            case "CLAN_MESSAGE_ADD" or "CLAN_MESSAGE_GONE":
                message_management.IsNeedHistoryRefresh = true;
                SetNews(data.GetBooleanOrDefault("has_new_message", code == "CLAN_MESSAGE_ADD"));
                if (data.GetLongList("invitations") is { } gone) ForgetInvitations(invitation => gone.Contains(invitation.time));
                break;
            case "CLAN_MEMBER_GRADE_UPDATED":
                foreach (var changed in data.GetGSDataList("list") ?? [])
                    SetGrade(changed.GetString("id") ?? "", (GRADE)changed.GetIntOrDefault("grade", (int)GRADE.NORMAL));
                Publish(BEHAVIOUR.CLAN_UPDATE, count: 1);
                break;
            case "CLAN_INFO_UPDATE":
                if (IsJoinClan() && data.GetObject("data") is { } info) clan_info.InfoSetting(info);
                Publish(BEHAVIOUR.CLAN_UPDATE, count: 1);
                break;
            case "CLAN_ASSIST_GOODS":
                Assisted(data);
                break;
            case "CLAN_JOIN_REQUEST_ACCEPT":
                LearnClan();
                break;
            case "CLAN_INVITED":
                HEAR_CLAN_INVITE();
                break;
        }
    }

    public static string TextOfInvitation(CLAN_MESSAGE invitation)
    {
        string text = Localization.Format("1004 {1} invites you to {0}.", invitation.clan_name, invitation.name);
        return Services.clans.own_task.IsRunning ? $"{text} {Localization.Get("clans.task_ends")}" : text;
    }

    void SetNews(bool isNew)
    {
        message_management.IsNew = isNew;
        Publish(BEHAVIOUR.CLAN_MESSAGE_UPDATE, count: 1);
    }

    void KickedOff()
    {
        Chat.Leave();
        clan_info = new();
        FriendInviteDataReset();
        Publish(BEHAVIOUR.CLAN_KICK_OFF, count: 1);
        ForgetClan();
    }

    void Assisted(AZData request)
    {
        int known = request_goods.FindIndex(own => own.GetLongOrDefault("ts", -1) == request.GetLongOrDefault("ts"));
        if (known >= 0) request_goods[known] = request;
        else request_goods.Add(request);
        onAssistGoods.OnNext(true);
    }

    /// <summary>One more page of the history. After its end nothing happens.</summary>
    /// <param name="again">The first page instead. Until it is here, what is held stays, and goes on where it ended.</param>
    public void LOAD_CLAN_HISTORY(Action? callback, Action? failed = null, bool again = false)
    {
        bool isFirst = again || HISTORY_OFFSET < 1;
        if (!isFirst && HISTORY_END) return;
        var request = ClanRequest("LOAD_CLAN_MESSAGE", "playerID").SetEventAttribute("count", HistoryPage)
            .SetEventAttribute("offset", isFirst ? 0 : HISTORY_OFFSET);
        AskInTurn(request, reply =>
        {
            var page = reply.GetGSDataList("list") ?? [];
            if (isFirst)
            {
                message_management.IsNeedHistoryRefresh = false;
                messages = [];
            }
            messages.AddRange(page.Select(record => new CLAN_MESSAGE(record)));
            HISTORY_END = page.Count == 0;
            if (isFirst)
            {
                message_management.check = reply.GetLongOrDefault("last_view_time");
                message_management.current = reply.GetLongOrDefault("now");
            }
            HISTORY_OFFSET = reply.GetLongOrDefault("offset");
            callback?.Invoke();
        }, AtOnce, failed);
    }

    /// <summary>Puts what has come since before the pages that the player is reading. What was new to him stays so.</summary>
    public void RENEW_CLAN_HISTORY(Action callback)
    {
        if (!IsWait()) return;
        var (read, check, offset, end) = (messages, message_management.check, HISTORY_OFFSET, HISTORY_END);
        LOAD_CLAN_HISTORY(() =>
        {
            // After more than a page of news there would be a gap.
            if (messages.Count > 0 && read.Exists(message => message.time >= messages[^1].time))
            {
                messages.AddRange(read.FindAll(message => message.time < messages[^1].time));
                (message_management.check, HISTORY_OFFSET, HISTORY_END) = (check, offset, end);
            }
            callback();
        }, again: true);
    }

    static LogEventRequest InvitationsRequest => ClanRequest("LOAD_CLAN_MESSAGE", "playerID").SetEventAttribute("type", (int)MESSAGE_TYPE.INVITE);

    /// <param name="isWaitedFor">By a player, behind a dimmed screen.</param>
    public void LOAD_CLAN_INVITE(Action? callback, bool isWaitedFor = true)
    {
        if (isWaitedFor) Ask(InvitationsRequest, reply => ReadInvitations(reply, callback));
        else Look(InvitationsRequest, reply => ReadInvitations(reply, callback));
    }

    /// <summary>The same while the player is busy in his town, and has not asked for it.</summary>
    public void HEAR_CLAN_INVITE() => this.Insist(heard =>
        LOAD_CLAN_INVITE(heard + (static () => Publish(BEHAVIOUR.CLAN_INVITED, count: 1)), isWaitedFor: false));

    void ReadInvitations(AZData reply, Action? callback)
    {
        invite_message = [.. (reply.GetGSDataList("list") ?? []).Select(record => new CLAN_MESSAGE(record))];
        Chat.SetChattingCount();
        callback?.Invoke();
    }

    void ForgetInvitations(Predicate<CLAN_MESSAGE> gone)
    {
        invite_message.RemoveAll(gone);
        Chat.SetChattingCount();
        // The chat may be showing it.
        Publish(BEHAVIOUR.CLAN_JOIN_REFUSE);
    }

    /// <summary>Whether each friend can be invited; asked for at most once a minute.</summary>
    public void LOAD_FRIEND_CLAN(Action? callback, Action failed)
    {
        if (SyncTimeControl.Instance.date_time_now < invite_data_load_cooltime)
        {
            callback?.Invoke();
            return;
        }
        AskInTurn(ClanRequest("LOAD_FRIEND_CLAN", "playerID", "FRIEND_EVENTS"), reply =>
        {
            invite_data_load_cooltime = SyncTimeControl.Instance.AddMinute(1);
            friend_invite_datas = [.. (reply.GetGSDataList("list") ?? []).Select(record => new FRIEND_INVITE(record))];
            reply.GetGSDataList("present")?.ForEach(Services.friends.me.Refresh);
            callback?.Invoke();
        }, AtOnce, failed);
    }

    public INVITE_TYPE GetFriendInviteType(string id) =>
        friend_invite_datas.Find(friend => friend.id == id)?.type ?? INVITE_TYPE.FAIL;

    public void FriendInviteDataReset()
    {
        friend_invite_datas.Clear();
        invite_data_load_cooltime = 0;
    }

    public void SendNoticeMessage(string text, Action? callback)
    {
        if (!IsJoinClan()) return;
        var request = ClanRequest("CLAN_MESSAGE_ADD", "senderID").SetEventAttribute("type", (int)MESSAGE_TYPE.NOTICE)
            .SetEventAttribute("message", text);
        Ask(request, reply =>
        {
            cooltime.notice = reply.GetNumberOrDefault("notice_time");
            if (CodeOf(reply, missing: Agreed) != Agreed)
            {
                // Another who leads the clan has just written one.
                cooltime.NoticeAble(toast: true);
                return;
            }
            Publish(BEHAVIOUR.MESSAGE_SYNC);
            callback?.Invoke();
        });
    }

    public void MessageRemove(long time, Action? callback)
    {
        if (messages.Find(message => message.time == time) is not { } removed) return;
        var request = new LogEventRequest().SetEventKey("CLAN_MESSAGE_REMOVE").SetEventAttribute("playerID", Me);
        Ask(request.SetEventAttribute("ts", time), _ =>
        {
            messages.Remove(removed);
            callback?.Invoke();
        });
    }

    /// <summary>Removes all messages of one kind from one clan.</summary>
    public void MessageRemoveInvite(string tag, MESSAGE_TYPE type, Action? callback, Action? failed = null) => Ask(
        ClanRequest("CLAN_MESSAGE_REMOVE_TYPE", "player_id").SetEventAttribute("type", (int)type).SetEventAttribute("clan_id", tag),
        reply =>
        {
            if (type == MESSAGE_TYPE.INVITE) ForgetInvitations(invitation => invitation.tag == tag);
            SetNews(reply.GetBooleanOrDefault("has_new_message"));
            callback?.Invoke();
        }, failed);

    /// <param name="life_time">In minutes.</param>
    /// <param name="callback">Hears the back end's result, and takes the price if it is 0; -1 when there was none.</param>
    public void SendClanPromotion(string message, int sentense_id, int life_time, CostData price, Action<int> callback)
    {
        var post = new AZRequestData().AddString("message", message).AddNumber("message_id", sentense_id).AddNumber("time", life_time);
        var request = ClanRequest("CLAN_PR", "player_id").SetEventAttribute("operator", "add").SetEventAttribute("data", post);
        Ask(request.Pays(price.type, price.count), reply =>
        {
            if (reply.GetNumber("next_time") is { } next) clan_info.next_pr_time = next;
            callback(reply.GetIntOrDefault("result", Unknown));
            Publish(BEHAVIOUR.MESSAGE_SYNC);
        }, () => callback(Unknown));
    }

    /// <summary>Leaves a reminder of the next leader board.</summary>
    public void SetNotification()
    {
        const long Week = 7 * TimeControl.echoTickPerDay, Later = 10_800;
        if (!IsLoadComplete || use_push_leader_ranker_time < 1) return;
        long due = use_push_leader_ranker_time;
        if (due <= SyncTimeControl.Instance.epoch_now) due += Week;
        TOWN.TownReminders.Set(LeaderPush, TimeControl.toDateTime(due + Later));
    }
}
