using AzureClient;
using Engine;
using static GameEvent.BEHAVIOUR;
using CHAT_TYPE = GameSparksClans.CHAT_TYPE;
using CLAN_CHAT = GameSparksClans.CLAN_CHAT;

namespace TOWN;

// What the player does with a single entry: gives goods, answers who wants to join, and answers invitations.
public partial class UIPopupClans_Chatting
{
    static void SayTryAgain() => UIToast.Message(Localization.Get("484 Please try again shortly."));

    public void OnAssist(SceneObject button)
    {
        if (WidgetOf(button) is not { enable: true } widget)
        {
            SayTryAgain();
            return;
        }
        var entry = widget.data;
        if (!Clans.clan_info.IsContainMember(entry.user_id)) return;
        int goods = (int)(entry.data.GetNumber("id") ?? 0);
        if (UIPopupBuyProduct.CheckNonCurrencyUpdate([new(goods, 1)], Give, chatting.UpdateSimple)) Give();

        // He may have been brought one while he was asked.
        void Give() => Assist(widget, goods, -UIPopupBuyProduct.GetCost([new(goods, 1)]));
    }

    void Assist(UIWidgetChatBase widget, int goods, int cost)
    {
        var settings = TownGlobalSetting.Instance.clan;
        widget.enable = false;
        NetBlock.Instance.Show(0, 0, 0);
        new LogEventRequest_CLAN_ASSIST_GOODS().Set_player_id(Me.player_id).Set_target_id(widget.data.user_id)
            .Set_id(widget.data.data.GetNumber("ts") ?? 0).Set_point(settings.assist_reward_value).Set_point_max(settings.assist_reward_count)
            .Set_cost(cost).Set_activity_point(GameDatabaseSearch.Recipe(goods)?.club_activity_point ?? 0)
            .Pays(cost == 0 ? new Item(goods, 1) : new(KZMType.BlueStone, cost))
            .Send(reply =>
            {
                NetBlock.Instance.Hide();
                // Until the changed entry comes, the button stays dead; without a change there is none to wait for.
                bool counted = !reply.HasErrors && reply.ScriptData?.GetNumber("result_code") == 1;
                if (!counted && widget != null) widget.enable = true;
                if (counted) Given(goods, cost, (int)(reply.ScriptData!.GetNumber("point_reward") ?? 0));
                else SayTryAgain();
                chatting.UpdateSimple();
            }, NetworkHelper.Patience);
    }

    void Given(int goods, int cost, int reward)
    {
        RealtimeDatabase.Instance.Hurry();
        // What was bought for this gift has never been in the storage.
        if (cost == 0) GameEvent.Use(goods, 1);
        else Cash.Spend(cost, "클럽채팅 상품 도움", goods, this);
        GameEvent.Publish(CLAN_ASSIST_GOODS, goods, 1);
        Clans.assist_count++;
        Clans.clan_info.AddHelpCount(Me.player_id, 1);
        if (Object.ActiveInTree) HeartUpdate();
        if (reward <= 0) return;
        int hearts = reward * TownGlobalSetting.Instance.clan.assist_reward_value;
        GameEvent.Publish(HEART_OBTAIN, (int)KZMType.Heart, hearts);
        heart.unflown += hearts;
        if (!Object.ActiveInTree || !UIPageChat.open) HeartCloseFunc();
        LogEvent.GetGameLogItem().AddString("type", $"{HEART_OBTAIN}").AddNumber("count", hearts).AddNumber("total", Me.Heart)
            .AddClass(this).AddTimeStamp().Send(immediate: false);
    }

    /// <summary>The entry of somebody who wants to join, if the player may answer it. It takes no second answer meanwhile.</summary>
    UIWidgetChatBase? TakeRequest(SceneObject button)
    {
        if (WidgetOf(button) is not { enable: true } widget) return null;
        if (!Clans.UserManageAble(Clans.clan_info.MyGrade(), Clans.clan_info.GetGrade(widget.data.user_id)))
        {
            UIToast.Message(Localization.Get("1351 You may not do that."));
            return null;
        }
        widget.enable = false;
        Pointer.Renew(button);
        return widget;
    }

    public void OnJoinAccept(SceneObject button)
    {
        // Whoever cannot be taken in yet goes on waiting.
        if (Clans.clan_info.IsFull)
        {
            UIToast.Message(Localization.Get("clanchat.full"));
            return;
        }
        if (TakeRequest(button) is not { } widget) return;
        Clans.ClanInviteAccept(Clans.GetClanTag(), widget.data.user_id, "accept_request", () => RemoveRequest(widget), () =>
        {
            if (widget != null) widget.enable = true;
        });
    }

    public void OnJoinRefuse(SceneObject button)
    {
        if (TakeRequest(button) is { } widget) RemoveRequest(widget);
    }

    void RemoveRequest(UIWidgetChatBase widget)
    {
        var entry = widget.data;
        chatting.Remove(entry.timestamp);
        Store.RemoveMessage(entry.id, entry.user_name, entry.user_id, Clans.GetClanTag(), (int)entry.member_status, widget.label.Text, entry.timestamp,
            (int)entry.type, failed: () =>
            {
                // He still waits for an answer.
                if (this == null || !Store.list.Contains(entry)) return;
                SocialService.Say("net.no_answer");
                chatting.Insert(entry, TemplateOf(entry), FillData);
            });
    }

    void LoadInvitations() => Clans.LOAD_CLAN_INVITE(CheckInviteMessage);

    /// <summary>Shows each invitation as an entry. They are not in the store: no chat is theirs.</summary>
    void CheckInviteMessage()
    {
        if (this == null || Clans.IsJoinClan()) return;
        // One may have been withdrawn meanwhile, or its clan renamed.
        var shown = chatting.chattings.FindAll(widget => widget.data.type == CHAT_TYPE.INVITE).ConvertAll(widget => widget.data);
        shown.RemoveAll(entry => Clans.invite_message.Exists(invitation =>
            invitation.time == entry.timestamp && entry.data.GetString("message") == GameSparksClans.TextOfInvitation(invitation)));
        shown.ForEach(entry => chatting.Remove(entry.timestamp));
        foreach (var invitation in Clans.invite_message)
        {
            if (chatting.chattings.Exists(widget => widget.data.type == CHAT_TYPE.INVITE && widget.data.timestamp == invitation.time)) continue;
            var entry = new CLAN_CHAT
            {
                user_name = Me.Name,
                user_id = Me.player_id,
                member_status = GameSparksClans.GRADE.NONE,
                type = CHAT_TYPE.INVITE,
                timestamp = invitation.time,
                clubid = invitation.tag,
                data = new AZRequestData().AddString("message", GameSparksClans.TextOfInvitation(invitation)),
            };
            chatting.Insert(entry, TemplateOf(entry), FillData);
        }
        if (IsRead) Store.NoteRead();
        info.Setting(chatting);
    }

    void ShowInvitationsAgain()
    {
        chatting.Clear();
        CheckInviteMessage();
        info.Setting(chatting);
    }

    public void OnInviteAccept(SceneObject button)
    {
        if (WidgetOf(button) is not { enable: true } widget) return;
        string clan = widget.data.clubid;
        widget.enable = false;
        chatting.Clear();
        Clans.ClanInviteAccept(clan, Me.player_id, "accept", () =>
            Clans.MessageRemoveInvite(clan, GameSparksClans.MESSAGE_TYPE.INVITE, () => info.Setting(chatting)), ShowInvitationsAgain);
    }

    public void OnInviteRefuse(SceneObject button)
    {
        if (WidgetOf(button) is not { enable: true } widget)
        {
            SayTryAgain();
            return;
        }
        widget.enable = false;
        // Without an answer it stands as before.
        Clans.MessageRemoveInvite(widget.data.clubid, GameSparksClans.MESSAGE_TYPE.INVITE, ShowInvitationsAgain, ShowInvitationsAgain);
    }

    public void OnInviteSee(SceneObject button)
    {
        if (WidgetOf(button) is not { enable: true } widget) return;
        string clan = widget.data.clubid;
        Clans.LOAD_CLAN_INFO_ID(clan, () =>
        {
            if (Clans.search_clan_infos.Exists(known => known.info.tag == clan)) ShowClan(clan);
            else Clans.MessageRemoveInvite(clan, GameSparksClans.MESSAGE_TYPE.INVITE, () =>
            {
                UIToast.Message(Localization.Get("982 Clan not found."));
                ShowInvitationsAgain();
            });
        }, GameSparksClans.INFO_LOAD.SEARCH);
    }

    static void ShowClan(string clan)
    {
        const int Search = 2;
        var popup = UIPopupRoot.Instance.Open("town_club");
        if (popup == null) return;
        popup.Send("SelectTab", Search);
        popup.Send("ShortcutsViewInfo", clan);
    }
}
