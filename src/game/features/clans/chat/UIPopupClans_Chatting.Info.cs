using Engine;
using CHAT_TYPE = GameSparksClans.CHAT_TYPE;

namespace TOWN;

public partial class UIPopupClans_Chatting
{
    /// <summary>The clan's name over the list, and the bar under it.</summary>
    [Record]
    public class INFO
    {
        /// <summary>The clan's mark, which is filled by name.</summary>
        public SceneObject icon = null!;
        public Label title = null!, waiting_time = null!;
        public Sprite img_input = null!;
        /// <summary>How much of the pause between two requests has passed.</summary>
        public Sprite img_guage = null!;
        /// <summary>The button that asks for goods, and what stands in its place during the pause.</summary>
        public SceneObject btn_request = null!, btn_waiting = null!;
        public Button btn_write = null!;
        public SceneObject screen_no_club = null!, screen_chat = null!, widget_club_info = null!;
        /// <summary>The bar with the field to write in, and the one without.</summary>
        public SceneObject widget_chat = null!, widget_no_club = null!;
        /// <summary>Shines around the button when the player has been led to it.</summary>
        public SceneObject request_light = null!;
        /// <summary>The tint of the button of a message that is shown translated.</summary>
        public Color translated = new(.55f, .9f, .45f);

        /// <summary>Without a clan the list holds invitations, and nobody can write.</summary>
        bool invited;

        public void Setting(ChatList chatting)
        {
            bool inClan = Clans.IsJoinClan();
            invited = !inClan && (!SceneTown.owner || chatting.chattings.Exists(widget => widget.data.type == CHAT_TYPE.INVITE));
            title.Text = inClan ? Clans.clan_info.name : Localization.Get("clanchat.title");
            icon.Parent!.GetWidgetHelper().SetClanMark(icon.Name, inClan ? Clans.clan_info.icon : null);
            widget_club_info.Active = inClan;
            screen_chat.Active = inClan || invited;
            screen_no_club.Active = !inClan && !invited;
            widget_chat.Active = inClan;
            widget_no_club.Active = invited;
            img_input.Grey = !inClan;
            btn_write.ButtonEnable(inClan);
        }

        public void SetChattingButton(bool _cooltime_end)
        {
            if (!invited && btn_write.Interactive != _cooltime_end) btn_write.ButtonEnable(_cooltime_end);
        }

        public void RequestGoods(bool _cooltime_end)
        {
            waiting_time.Text = Localization.Get("706 Next request in");
            btn_waiting.Active = !_cooltime_end;
            btn_request.Active = _cooltime_end;
            request_light.Active = false;
        }

        public void SetCooltime()
        {
            btn_waiting.Active = true;
            btn_request.Active = false;
            var pause = Clans.cooltime;
            waiting_time.Text = pause.help_cooltime is { Length: > 0 } left ? left : "..";
            long start = pause.request_goods, end = pause.GetCooltimEndTime(start, TownGlobalSetting.Instance.clan.recipe_request_cooltime);
            img_guage.Amount = end <= start ? 1 : (SyncTimeControl.Instance.epoch_now - start) / (float)(end - start);
        }
    }

    /// <summary>Opening shows the chat, since the button is under that.</summary>
    static bool leadsToRequest;

    /// <summary>The player needs goods, and is led to the button that asks the clan for them.</summary>
    public static void OpenForGoods()
    {
        SceneTown.BuildingLandUnselect();
        UIPopupRoot.Instance.Close();
        UIPageManager.Instance.Default();
        leadsToRequest = true;
        UIPageManager.Instance.OpenChat(false);
        leadsToRequest = false;
        bool canAsk = Clans.IsJoinClan() && Clans.cooltime.RecipeRequestAble(false);
        UIPageManager.Instance.chat!.GetBelow<UIPopupClans_Chatting>()!.info.request_light.Active = canAsk;
    }
}
