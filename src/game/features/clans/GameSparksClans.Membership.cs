using AzureClient;
using TOWN;
using static GameEvent;

// Who belongs to the clan and who leads it. ClanCreate, ClanUpdate and ClanRemove call back only when the back end has agreed.
public partial class GameSparksClans
{
    const int Agreed = 0, Unknown = -1;

    /// <param name="player">The attribute in which this request names the player.</param>
    static LogEventRequest ClanRequest(string handler, string player, string family = "CLAN_EVENTS") => new LogEventRequest()
        .SetEventKey(family).SetEventAttribute("handler", handler).SetEventAttribute(player, Me);

    static int CodeOf(AZData reply, int missing = Unknown) => reply.GetIntOrDefault("return_code", missing);

    /// <summary>For what the player does: one request at a time, behind a blocked screen. A failure is told, and changes nothing.</summary>
    void Ask(LogEventRequest request, Action<AZData> answered, Action? failed = null) => Ask(request, answered, AtOnce, failed);

    /// <summary>The player's own clan, and after it all that the start needs of the quests.</summary>
    public void LOAD_CLAN_INFO(bool initialize)
    {
        IsTaskCheckable = false;
        if (initialize) clan_info = new();
        Fetch(OwnClanRequest, ReadOwnClan);
    }

    static LogEventRequest OwnClanRequest =>
        ClanRequest("LOAD_ClanInfo", "ID").SetEventAttribute("language", GameDatabaseLanguage.GetCurrentLanguageEnum());

    void ReadOwnClan(AZData reply)
    {
        TakeOver(reply);
        LOAD_CLAN_BOX_STORAGE(load_quest: true, view: false);
        config = new();
        config.SetData(reply.GetObject("task_config"));
        IsTaskCheckable = true;
    }

    /// <summary>The same without what the start needs.</summary>
    public void LOAD_CLAN_INFO2(Action? callback = null)
    {
        IsTaskCheckable = false;
        Fetch(ClanRequest("LOAD_ClanInfo", "ID"), reply =>
        {
            TakeOver(reply);
            IsTaskCheckable = true;
            callback?.Invoke();
        });
    }

    /// <summary>Asks how the player's clan and its members are now.</summary>
    public void Refresh(Action callback) => Refresh(clan_info, config, callback);

    /// <summary>The same for any clan. What is known of it stays until the answer, and nothing waits for that.</summary>
    /// <param name="gone">The last member has left it.</param>
    public void Refresh(CLAN_INFO clan, QUEST_CONFIG rules, Action callback, Action? gone = null)
    {
        if (clan.IsNull || !NetworkHelper.Available()) return;
        bool isMine = clan == clan_info;
        new LogEventRequest().SetEventKey("CLAN_EVENTS").SetEventAttribute("handler", "LOAD_ClanInfo").SetEventAttribute("CLANID", clan.tag).Send(reply =>
        {
            // The player may have left it meanwhile.
            if (reply.HasErrors || isMine && clan != clan_info) return;
            if (reply.ScriptData?.GetObject("data") is not { } now)
            {
                searches.RemoveAll(found => found.tag == clan.tag);
                search_clan_infos.RemoveAll(entry => entry.info == clan);
                history_clan_infos.RemoveAll(entry => entry.info == clan);
                gone?.Invoke();
                return;
            }
            clan.Setting(now);
            rules.SetData(reply.ScriptData.GetObject("task_config"));
            if (isMine)
            {
                clan.LeaderRefresh(leader_board);
                if (leader_board.IsOver) RENEW_CLAN_LEADER_BOARD(callback);
            }
            callback();
        }, NetworkHelper.Patience);
    }

    void TakeOver(AZData reply)
    {
        message_management.IsNew = reply.GetBooleanOrDefault("has_new_message");
        if (CodeOf(reply) == Agreed)
        {
            // An open page follows the record that it has.
            var clan = reply.GetObject("data");
            if (clan != null && IsJoinClan() && clan.GetString("tag") == clan_info.tag) clan_info.Setting(clan);
            else clan_info = new(clan);
            if (IsJoinClan())
            {
                Chat.Join(clan_info.tag);
                Publish(BEHAVIOUR.CLAN_JOIN, count: 1);
            }
            else Chat.StayOut();
        }
        cooltime = new(reply.GetObject("cooltime"));
        request_goods = reply.GetGSDataList("request_goods") ?? request_goods;
        assist_count = reply.GetIntOrDefault("assist_count");
    }

    /// <summary>Another clan, which then stands in the lists of clans that were looked at.</summary>
    public void LOAD_CLAN_INFO_ID(string tag, Action? callback, INFO_LOAD from)
    {
        var looked_at = from == INFO_LOAD.SEARCH ? search_clan_infos : history_clan_infos;
        looked_at.RemoveAll(entry => entry.IsOld);
        if (looked_at.Exists(entry => entry.info.tag == tag))
        {
            callback?.Invoke();
            return;
        }
        var request = new LogEventRequest().SetEventKey("CLAN_EVENTS").SetEventAttribute("handler", "LOAD_ClanInfo");
        Ask(request.SetEventAttribute("CLANID", tag), reply =>
        {
            if (CodeOf(reply) == Agreed)
            {
                var entry = new CACHE_CLAN_INFO(new(reply.GetObject("data")), new());
                entry.config.SetData(reply.GetObject("task_config"));
                looked_at.Add(entry);
            }
            callback?.Invoke();
        });
    }

    /// <summary>A player below the level of the clans hears when they open.</summary>
    public static bool CheckLevel()
    {
        bool isOpen = UserHelper.GetRank() >= Rules.min_level_limit;
        if (!isOpen) UIToast.Message(Localization.Format("mypage.clans_at", Rules.min_level_limit));
        return isOpen;
    }

    static AZRequestData Form(string desc, int type, int limit_level, int language, List<int> icon) => new AZRequestData()
        .AddString("_desc", desc).AddNumber("_open_type", type).AddNumber("_limit_level", limit_level)
        .AddNumber("_language", language).AddNumberList("_icon", icon);

    public void ClanCreate(string name, string desc, int type, int limit_level, int language, List<int> icon, Action? callback)
    {
        var form = Form(desc, type, limit_level, language, icon).AddString("_name", name);
        var request = ClanRequest("CLAN_Create", "PLAYER_ID").SetEventAttribute("DATAS", form);
        Ask(request.Pays(KZMType.Gold, Rules.create_cost), reply =>
        {
            int code = CodeOf(reply);
            if (code != Agreed)
            {
                if (code == ClanJoinAnswer.InClan) AlreadyInClan(Me);
                else Say("clans.name_taken");
                return;
            }
            Enter(reply.GetObject("clan"));
            callback?.Invoke();
        });
    }

    public void ClanUpdate(string desc, int type, int limit_level, int language, List<int> icon, Action? callback)
    {
        if (!IsJoinClan()) return;
        var form = Form(desc, type, limit_level, language, icon).AddString("ID", clan_info.tag);
        Ask(ClanRequest("CLAN_Update", "PLAYER_ID").SetEventAttribute("DATAS", form), reply =>
        {
            switch (CodeOf(reply))
            {
                case Agreed:
                    clan_info.desc = desc;
                    clan_info.open = type;
                    clan_info.limit_level = limit_level;
                    clan_info.language = language;
                    clan_info.icon = icon;
                    callback?.Invoke();
                    Publish(BEHAVIOUR.CLAN_UPDATE, count: 1);
                    break;
                case ClanAnswer.NoRight:
                    Say("1351 You may not do that.");
                    break;
                case 1 or Unknown:
                    Say("862 This does not work right now.");
                    break;
            }
        });
    }

    /// <summary>The back end charges the price. The callback reads the reply, which names the balance also when the name is refused.</summary>
    public void ChangeClanName(string name, int cash, Action<LogEventResponse> callback)
    {
        if (!IsJoinClan()) return;
        var form = new AZRequestData().AddString("ID", clan_info.tag).AddBoolean("_name_mode", true).AddString("_name", name)
            .AddNumber("_cost", TownGlobalSetting.Instance.clan.change_name_cost).AddNumber("_cash", cash);
        ServerPayment.Ask(ClanRequest("CLAN_Update", "PLAYER_ID").SetEventAttribute("DATAS", form), callback, callback);
    }

    /// <summary>The player leaves his clan.</summary>
    public void ClanRemove(Action? callback)
    {
        if (!IsJoinClan()) return;
        var request = ClanRequest("CLAN_Leave", "_member_id").SetEventAttribute("_clan_id", clan_info.tag)
            .SetEventAttribute("_lock_time", TownGlobalSetting.Instance.clan.task_give_up_cooltime);
        Ask(request, reply =>
        {
            switch (CodeOf(reply, missing: Agreed))
            {
                case Agreed:
                    Chat.Leave();
                    clan_info = new();
                    cooltime.leave = reply.GetNumberOrDefault("LEAVE");
                    Publish(BEHAVIOUR.CLAN_LEAVE, count: 1);
                    FriendInviteDataReset();
                    ForgetClan();
                    callback?.Invoke();
                    break;
                case ClanAnswer.MasterStays or Unknown:
                    Say(clan_info.MyGrade() == GRADE.MASTER ? "clans.master_stays" : "863 Not possible now.");
                    break;
            }
        });
    }

    /// <summary>What the clan had is no longer the player's. His own board is read when he opens it.</summary>
    void ForgetClan()
    {
        own_task.Lose();
        quest = new();
        _goalUnanswered = null;     // it comes by mail
        ForgetLists();
        Services.clans_league.LeaveSetting();
    }

    /// <summary>The player is in a clan that his game does not know yet.</summary>
    void LearnClan()
    {
        LOAD_CLAN_INFO(initialize: true);
        ForgetLists();
        Services.clans_league.LOAD_CLAN_QUEST_LEAGUE(null);
    }

    /// <summary>He may have been taken in, and not heard so. Unless he tries again, the game asks by itself in a while: his own clicks go first.</summary>
    void LearnClanLater()
    {
        IsTaskCheckable = false;
        _again.Note();
    }

    static LogEventRequest Managing(string handler, string target) => new LogEventRequest().SetEventKey("CLAN_EVENTS")
        .SetEventAttribute("handler", handler).SetEventAttribute("clanId", Services.clans.clan_info.tag)
        .SetEventAttribute("managerId", Me).SetEventAttribute("memberId", target);

    public void KickUser(string target, Action<int>? callback)
    {
        if (!IsJoinClan()) return;
        var request = Managing("CLAN_KICK_OFF", target)
            .SetEventAttribute("lock_time", TownGlobalSetting.Instance.clan.task_give_up_cooltime);
        Ask(request, reply =>
        {
            if (CodeOf(reply) == Agreed) RemoveMember(target);
            else Say("862 This does not work right now.");
            callback?.Invoke(CodeOf(reply));
        });
    }

    void RemoveMember(string id)
    {
        clan_info.RemoveMember(id);
        // Whoever has left leads no longer.
        leader_board.rank_time = 0;
    }

    /// <summary>Whoever makes another the master becomes his deputy.</summary>
    public void GradeChange(string target, GRADE grade, Action<int>? callback)
    {
        if (!IsJoinClan()) return;
        Ask(Managing("CLAN_CHANGE_GRADE", target).SetEventAttribute("targetGrade", (int)grade), reply =>
        {
            if (CodeOf(reply) == Agreed)
            {
                SetGrade(target, grade);
                if (grade == GRADE.MASTER) SetGrade(Me, GRADE.SEMI_MASTER);
            }
            else Say("862 This does not work right now.");
            callback?.Invoke(CodeOf(reply));
        });
    }

    void SetGrade(string member, GRADE grade)
    {
        clan_info.ChangeGrade(member, grade);
        Chat.Repaint(member);
    }

    static LogEventRequest Joining(string tag, string member) => new LogEventRequest().SetEventKey("CLAN_EVENTS")
        .SetEventAttribute("handler", "CLAN_Join").SetEventAttribute("_member_id", member).SetEventAttribute("_clan_id", tag);

    /// <summary>Joins an open clan at once, and asks the others.</summary>
    /// <param name="type">How the clan is entered, as far as the player knows.</param>
    public void ClanJoinRequest(string tag, int type, Action<int>? callback) =>
        Ask(Joining(tag, Me).SetEventAttribute("_open_type", type), reply =>
        {
            LogEventHelper.KPI_Club_Join_Request();
            int code = CodeOf(reply);
            if (code is ClanJoinAnswer.NotPossible or ClanJoinAnswer.EntranceChanged) Say("955 You cannot join this clan.");
            if (code == ClanJoinAnswer.InClan) AlreadyInClan(Me);
            if (code == ClanJoinAnswer.EntranceChanged)
            {
                foreach (var entry in search_clan_infos.Concat(history_clan_infos).Where(entry => entry.info.tag == tag))
                    entry.info.open = reply.GetIntOrDefault("_open_type", (int)OPEN_TYPE.CLOSE);
            }
            if (code == Agreed)
            {
                cooltime.NoteRequest();
                if (type == (int)OPEN_TYPE.OPEN)
                {
                    if (reply.GetObject("clan") is { } clan) Enter(clan);
                    Publish(BEHAVIOUR.MESSAGE_SYNC);
                }
            }
            if (code is Agreed or ClanJoinAnswer.EntranceChanged) callback?.Invoke(code);
        }, LearnClanLater);

    void AlreadyInClan(string player)
    {
        Say("956 Already in a clan.");
        // The answer that took him in has been lost.
        if (player == Me && !IsJoinClan()) LearnClan();
    }

    void Enter(AZData? clan)
    {
        clan_info = new(clan);
        IsTaskCheckable = true;
        // What was known before says nothing here.
        quest = new();
        purpose = null;
        message_management.IsNew = false;
        LOAD_CLAN_PURPOSE();
        Publish(BEHAVIOUR.CLAN_JOIN, count: 1);
        ForgetLists();
        Services.clans_league.LOAD_CLAN_QUEST_LEAGUE(null);
    }

    /// <summary>Somebody else has come into the player's clan. Its board, and his own task on it, are as before.</summary>
    void Welcome(AZData clan)
    {
        clan_info.Setting(clan);
        clan_info.LeaderRefresh(leader_board);
        Publish(BEHAVIOUR.CLAN_JOIN, count: 1);
    }

    /// <summary>"accept" takes up an invitation; "accept_request" is a manager's answer to one who has asked.</summary>
    /// <param name="refused">Runs when <paramref name="callback"/> does not: the invitation or request stands as before.</param>
    public void ClanInviteAccept(string tag, string id, string @operator, Action? callback, Action? refused = null) =>
        Ask(Joining(tag, id).SetEventAttribute("_operator", @operator), reply =>
        {
            int code = CodeOf(reply);
            if (code is Unknown or ClanJoinAnswer.NotPossible) Say("955 You cannot join this clan.");
            if (code == ClanJoinAnswer.InClan) AlreadyInClan(id);
            if (code == Agreed)
            {
                if (reply.GetObject("clan") is { } clan)
                {
                    if (@operator == "accept") Enter(clan);
                    else Welcome(clan);
                }
                message_management.IsNeedHistoryRefresh = true;
                Publish(BEHAVIOUR.CLAN_MESSAGE_UPDATE, count: 1);
                Publish(BEHAVIOUR.MESSAGE_SYNC);
            }
            if (code is Agreed or Unknown || code == ClanJoinAnswer.InClan && @operator == "accept_request") callback?.Invoke();
            else refused?.Invoke();
        }, () =>
        {
            refused?.Invoke();
            if (@operator == "accept") LearnClanLater();
        });

    public void ClanInvite(string id, Action? callback) => Invite(id, callback, type => NoteFriend(id, type));

    /// <summary>Invites somebody who may be no friend.</summary>
    /// <param name="answered">Hears how he stands now; <see cref="INVITE_TYPE.ALREADY_INVITE"/> also when the invitation has just gone out.</param>
    public void ClanInvite(string id, Action<INVITE_TYPE> answered) => Invite(id, null, type =>
    {
        NoteFriend(id, type);
        answered(type);
        return true;
    });

    /// <summary>How a player stands to invitations by now. False when he is not on the list of friends to invite.</summary>
    public bool NoteFriend(string id, INVITE_TYPE type)
    {
        if (!search.IsNull && search.GetID() == id) search.type = type;
        if (friend_invite_datas.Find(friend => friend.id == id) is not { } friend) return false;
        friend.type = type;
        return true;
    }

    /// <summary>Invites the player who was found by his code.</summary>
    public void ClanInviteForSearch(Action? callback)
    {
        if (!search.IsNull) Invite(search.GetID(), callback, type =>
        {
            search.type = type;
            return true;
        });
    }

    /// <param name="note">Keeps how the player now stands; false when he is not shown.</param>
    void Invite(string id, Action? callback, Func<INVITE_TYPE, bool> note)
    {
        if (clan_info.IsFull)
        {
            Say("clanchat.full");
            return;
        }
        var request = ClanRequest("CLAN_MESSAGE_ADD", "senderID").SetEventAttribute("receiverIdList", [id])
            .SetEventAttribute("type", (int)MESSAGE_TYPE.INVITE);
        Ask(request, reply =>
        {
            var result = reply.GetGSDataList("invitation_result")?.Find(one => one.GetString("id") == id);
            if (result != null)
            {
                var state = (INVITE_TYPE)result.GetIntOrDefault("state", (int)INVITE_TYPE.FAIL);
                bool isSent = state == INVITE_TYPE.ABLE;
                if (note(isSent ? INVITE_TYPE.ALREADY_INVITE : state)) Say(isSent ? "963 Invitation sent." : state switch
                {
                    INVITE_TYPE.LOW_LEVEL => "964 Level too low.",
                    INVITE_TYPE.HAS_CLAN => "965 Has a clan already.",
                    INVITE_TYPE.ALREADY_INVITE => "966 Already invited.",
                    _ when id == Me => "247 This is your own code.",
                    _ => "553 Not found.",
                });
            }
            callback?.Invoke();
        });
    }
}
