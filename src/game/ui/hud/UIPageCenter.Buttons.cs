using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// What the buttons of the page open. On a visit they do nothing.
public partial class UIPageCenter
{
    const int PhotoContestTab = 2;

    public void OnMail() => OpenPopup("town_mails");
    public void OnOption() => OpenPopup("town_option");
    public void OnPlayTimeReward() => OpenPopup("town_play_time_reward");
    public void OnBuff() => OpenPopup("town_burning_event");
    public void OnOpenAttendance() => OpenPopup("town_event_1");
    public void OnTimeSalePackageOpen() => OpenPopup("town_package_time_sale");
    public void OnGameEventOpen() => OpenPopup("town_game_events");
    public void OnPromotion() => UIPopupRoot.Instance.Open("town_show_promotions");
    public void OnFriend() => OpenOnline("town_friends");
    public void OnFriendNews() => OpenOnline("town_friends")?.Get<UIPopupFriends>()!.ShowNews();
    public void OnClan() => OpenOnline("town_club");
    public void OnChatting() => UIPageManager.Instance.OpenChat(false);

    public void OnQuestTodo()
    {
        if (Own) UIPopupMissionList.OpenAtNews();
        Hide(mission_list_tutorial);
    }

    public void OnSideMenu()
    {
        OpenPopup("town_side_menu");
        Hide(side_menu_tutorial);
    }

    public void OnPhotoEventOpen()
    {
        if (!Own || UIPopupRoot.Activate<UIPopupGameEvents>("town_game_events") is not { } hub) return;
        hub.Object.Send("OpenAndSelect", PhotoContestTab);
        if (hub.Object.GetBelow<UIGamePhotoEvent>(inactive: true) is { } contest) contest.OpenMyPhotoPage();
    }

    public void OnMapChangeMode()
    {
        if (!Own) return;
        if (WhyNoSecondMap is { } tooEarly) UIToast.Message(tooEarly);
        else OpenPopup("town_map_change");
    }

    /// <summary>Null from the level on at which the gate can be opened.</summary>
    public static string? WhyNoSecondMap =>
        GameDatabase.Instance.land_open[0].rank is var level && UserHelper.GetRank() < level ? Localization.Format("hud.map_locked", level) : null;

    public void OpenBUffPopup()
    {
        if (SceneTown.Instance.FindBuildingWorkFireworks() is not { } fireworks) Maps.Open(BuildingIds.FireworksTower);
        else if (UserHelper.GetRank() >= fireworks.building.data!.level) OpenPopup("town_firework_buff", fireworks);
    }

    public void OnEditMode()
    {
        if (Own) UIPageManager.Instance.Open("edit_mode");
    }

    public void OnViewMode() => OpenView(null);

    /// <summary>The view in which the picture for an entry of the photo contest is taken.</summary>
    public void OnEventViewMode(object entry) => OpenView(entry);

    void OpenView(object? contestEntry)
    {
        if (!Own) return;
        Hide(view_new_object);
        Hide(view_tutorial);
        GameEvent.Publish(GUIDE_VIEW, count: 1);
        UIPageView.Enter(contestEntry);
    }

    public void OnFocusAirport()
    {
        if (Own) SceneTown.Instance.FocusAirport();
    }

    public void OnFocusMine()
    {
        if (Own) SceneTown.Instance.FocusMine();
    }

    public void OnQuestOpen(SceneObject obj) => UIWidgetMission.OnSelect(StringUtility.GetID(obj.Name));

    public void OnQuest(int id) => UIWidgetMission.OnQuest(id);

    public void OnEventButton(SceneObject button) =>
        OnEventOpen(event_widgets.First(entry => entry.main == button).type);

    /// <summary>The button of an event that has ended meanwhile says so and goes.</summary>
    public void OnEventOpen(KZMEvent kind)
    {
        if (!Own) return;
        if (!EventHelper.Check(kind))
        {
            UIToast.Message(Localization.Get("862 This does not work right now."));
            ShowEventPackageWidget();
        }
        else if (kind == KZMEvent.EVENT_ISLAND) ShowIsland();
        else if (kind == KZMEvent.PROMOTION) OnPromotion();
        else if (kind == KZMEvent.EVENT_SHOP) UIPopupEventShop.OpenAtNews();
        else if (ShopTabOf(kind) is { } tab) UIPopupEventShop.OpenAt(tab);
        else if (PopupOf(kind) is { } popup) OpenPopup(popup);
    }

    static UIPopupEventShop.TYPE? ShopTabOf(KZMEvent kind) => kind switch
    {
        KZMEvent.SHARD => UIPopupEventShop.TYPE.SHARD,
        KZMEvent.SEASON_MYSHOP_SHARD => UIPopupEventShop.TYPE.SEASON_MYSHOP,
        KZMEvent.ANNIVERSARY_PACKAGE => UIPopupEventShop.TYPE.ANNIVERSARY,
        _ => null,
    };

    static string? PopupOf(KZMEvent kind) => kind switch
    {
        KZMEvent.EVENT_26 => "town_event_starfall",
        KZMEvent.EVENT_NOTICE or KZMEvent.EVENT_FACEBOOK or KZMEvent.EVENT_GAME or KZMEvent.EVENT_PHOTO => null,
        KZMEvent.SOCIAL_WARNING => "town_social_warning_message",
        _ when $"{kind}".StartsWith("EVENT_") || $"{kind}".EndsWith("_DISCOUNT_SALE") => $"town_{kind}".ToLowerInvariant(),
        _ => null,
    };

    static void ShowIsland()
    {
        if (SceneTown.Instance.FindBuilding(EventSquare.Index) is { } island) View.MoveTo2(island.Object.WorldPosition, 0);
        Maps.OpenInstance(EventSquare.Index);
    }

    public UIWidgetBuilding GetWidgetBuilding() => build_button.Parent!.Get<UIWidgetBuilding>()!;

    public static void Hide(SceneObject? mark)
    {
        if (mark != null) mark.Active = false;
    }

    static SceneObject? OpenPopup(string name, params ReadOnlySpan<object?> arguments) => Own ? UIPopupRoot.Instance.Open(name, arguments) : null;

    static SceneObject? OpenOnline(string name)
    {
        if (!Own || !SceneTown.done) return null;
        if (NetworkHelper.Available()) return OpenPopup(name);
        UIToast.Message(Localization.Get("861 You are offline."));
        return null;
    }
}
