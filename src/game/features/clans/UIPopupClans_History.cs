using Engine;
using static GameSparksClans;

namespace TOWN;

/// <summary>What the player has been told about clans: invitations, which he can answer here, refusals, notices and so on.</summary>
public class UIPopupClans_History : UIPopupClans.MENU
{
    public ReuseGrid grid = null!;
    /// <summary>The list; it is hidden while an inviting clan is shown over it.</summary>
    public SceneObject main_obj = null!;

    public override string TitleKey => "clans.news";

    TypedList<CLAN_MESSAGE> Rows => field ??= new(grid, FillData) { Order = all => all.OrderByDescending(message => message.time) };

    public override bool Esc()
    {
        if (main_obj.Active) return true;
        if (Info.Esc()) ViewClanClose();
        return false;
    }

    public override void Open()
    {
        base.Open();
        main_obj.Active = true;
        LOAD_HISTORY();
    }

    public override void Close()
    {
        base.Close();
        if (!main_obj.Active) ShowList();
        // What has come behind the clan that he was looking at, he has not seen.
        if (!clans.message_management.IsNeedHistoryRefresh) clans.message_management.CheckUpdate();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CLAN_MESSAGE_UPDATE);
    }

    /// <summary>Shows what is known until the answer comes: the players and clans in it may be called otherwise by now.</summary>
    public void LOAD_HISTORY()
    {
        clans.LOAD_CLAN_HISTORY(() =>
        {
            Rows.SayWhyEmpty("clanchat.no_news");
            ShowFromTop();
        }, () =>
        {
            Rows.SayWhyEmpty(SocialService.Unreachable);
            Rows.Refresh();
            // What he could not read stays new.
            clans.message_management.IsNeedHistoryRefresh = true;
        }, again: true);
        if (clans.messages.Count > 0) ShowFromTop();
        else Rows.Await();
    }

    /// <summary>A message may have come while the player reads.</summary>
    public void Renew()
    {
        if (main.Active && main_obj.Active && clans.message_management.IsNeedHistoryRefresh)
            clans.RENEW_CLAN_HISTORY(() => Rows.Update(clans.messages, LoadMore));
    }

    void ShowFromTop() => Rows.Show(clans.messages, LoadMore);

    void LoadMore()
    {
        // What the clan is asking for may be the first page, after which the list goes on elsewhere.
        if (!clans.IsWait()) Rows.TryAgain(LoadMore);
        else clans.LOAD_CLAN_HISTORY(() => Rows.Append(clans.messages.Except(Rows.Items), LoadMore), () => Rows.TryAgain(LoadMore));
    }

    void RefreshForRemove() => Rows.Update(clans.messages);

    void FillData(UIWidgetHelper row, CLAN_MESSAGE message)
    {
        bool isInvitation = message.type == MESSAGE_TYPE.INVITE;
        long seconds = (SyncTimeControl.Instance.epoch_now - message.time) / TimeSpan.MillisecondsPerSecond;
        row.SetText("txt_name", message.name).SetText("txt_grade", clans.GetGradeName((GRADE)message.grade))
            .SetClanMark("wdg_clan_mark", message.Icon)
            .SetText("txt_time", Localization.Format("544 {0} ago", StringUtility.toTimeSimpleUtc(Math.Max(60, seconds))))
            .SetActive("img_new", message.time >= clans.message_management.check)
            .SetActive("wdg_invite", isInvitation).SetActive("btn_delete", !isInvitation)
            .SetText("txt_message", TextOf(message));
    }

    static string TextOf(CLAN_MESSAGE message) => message.type switch
    {
        MESSAGE_TYPE.REFUSAL => Localization.Format("1001 {0} refused your request.", message.clan_name, message.name),
        MESSAGE_TYPE.LEAVE => Localization.Format("1002 {1} left {0}.", message.clan_name, message.name),
        MESSAGE_TYPE.EXILE => Localization.Format("1003 {1} was removed from {0}.", message.clan_name, message.name),
        MESSAGE_TYPE.INVITE => TextOfInvitation(message),
        MESSAGE_TYPE.LOST_CHAIRMANSHIP => Localization.Get("1376 You are no longer master."),
        MESSAGE_TYPE.PROMOTION_START => Localization.Format("1489 {0} promoted the clan.", message.name),
        _ => message.message,
    };

    CLAN_MESSAGE Answer(SceneObject button)
    {
        Pointer.Renew(button);
        return Rows.ItemOf(button);
    }

    public void OnInviteAccept(SceneObject button)
    {
        var message = Answer(button);
        clans.ClanInviteAccept(message.tag, GameSparksHelpers.GetPlayerID(), "accept", () =>
        {
            // Whoever is in it has left this page for his clan's.
            if (clans.clan_info.tag != message.tag) clans.MessageRemove(message.time, RefreshForRemove);
        });
    }

    /// <summary>Refuses an invitation, or deletes any other message.</summary>
    public void OnInviteRefusal(SceneObject button)
    {
        var message = Answer(button);
        if (message.type != MESSAGE_TYPE.INVITE) clans.MessageRemove(message.time, RefreshForRemove);
        else clans.MessageRemoveInvite(message.tag, MESSAGE_TYPE.INVITE, LOAD_HISTORY);
    }

    /// <summary>Shows the clan that invites. One that is no more takes its invitation along.</summary>
    public void OnInviteView(SceneObject button)
    {
        var message = Rows.ItemOf(button);
        clans.LOAD_CLAN_INFO_ID(message.tag, () =>
        {
            if (clans.history_clan_infos.Find(known => known.info.tag == message.tag) is not { } clan)
            {
                clans.MessageRemove(message.time, RefreshForRemove);
                return;
            }
            Info.Open();
            Info.SearchOpen(clan.info, clan.config, ViewClanClose);
            main_obj.Active = false;
        }, INFO_LOAD.HISTORY);
    }

    UIPopupClans_Info Info => (UIPopupClans_Info)root.menus[UIPopupClans.InfoMenu];

    public void ViewClanClose()
    {
        ShowList();
        Renew();
    }

    void ShowList()
    {
        Info.Close();
        main_obj.Active = true;
    }
}
