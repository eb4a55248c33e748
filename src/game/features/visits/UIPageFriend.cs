using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The page over another player's town.</summary>
public partial class UIPageFriend : UIPageInput
{
    const float SettleSeconds = .4f;

    /// <summary>The buildings that have a popup for visitors.</summary>
    static readonly int[] Hosts = [
        BuildingIds.Airport, BuildingIds.Cruise, BuildingIds.Heliport, BuildingIds.HarbourStall, BuildingIds.HillStall, BuildingIds.Lobby, BuildingIds.HillLobby,
    ];

    public QUICK quick = new();
    public QUICK2 quick2 = new();
    public HELP help = new();
    public MARKET market = new();
    public MAP map = new();
    public TUTORIAL tutorial = new();
    public UIPageSideMenu side_menu = null!;

    /// <summary>The building to fly to when the other map of its owner stands. The visitor may never come there.</summary>
    (string Owner, int Building) _way;

    public static UIPageFriend Instance => UIPageManager.Instance.pages[1]!.Get<UIPageFriend>()!;

    static GameSparksContents Services => GameSparksContents.Instance;
    static string Owner => User.current.info.player_id;
    static SceneTown Town => SceneTown.Instance;

    protected override void Start()
    {
        GameEvent.onProfileManagerUpdate.Where(_ => !SceneTown.owner && Object.ActiveInTree && SceneTown.done)
            .Subscribe(_ => ShowOtherTowns()).AddTo(this);
        GameEvent.onPostLoadComplete.Where(_ => !SceneTown.owner).Subscribe(_ => OnArrival()).AddTo(this);
        GameEvent.Receive(SOCIAL_AIRPORT_HELP, SOCIAL_CRUISE_HELP, SOCIAL_HELIPORT_HELP, HELP_BUILDING_CHECK, TOWN_TAKE,
                FRIEND_ACCEPT, FRIEND_ACCEPT_MESSAGE, FRIEND_INVITE, FRIEND_INVITE_MESSAGE, FRIEND_REMOVE, FRIEND_REMOVE_MESSAGE, DAY_REFRESH)
            .Subscribe(_ => help.Setting()).AddTo(this);
        // The owner's offers are for friends and clan mates.
        GameEvent.Receive(FRIEND_REMOVE, FRIEND_REMOVE_MESSAGE, CLAN_UPDATE, CLAN_LEAVE, CLAN_KICK_OFF)
            .Where(_ => !SceneTown.owner && !TownRichFriend.Exists(Owner) && !GameSparksVisit.MayTrade(Owner))
            .Subscribe(_ => Services.market.ForgetVisited()).AddTo(this);
        GameEvent.Receive(NEWSTAND_BUY, MARKET_VISIT_PRIVATE_UPDATE).Subscribe(_ => market.Setting()).AddTo(this);
        // It comes each time the visited town has been asked for its boxes.
        GameEvent.Receive(HELP_BUILDING_CHECK).Where(_ => !SceneTown.owner && GameSparksVisit.MayTrade(Owner) && !UIPopupRoot.Instance.IsOpen())
            .Subscribe(_ => Services.market.RenewVisited(Owner)).AddTo(this);
        side_menu.Init();
    }

    void OnArrival()
    {
        InitCamera();
        ShowOtherTowns();
        help.Setting();
        market.Setting();
        var (owner, building) = _way;
        _way = default;
        if (owner == Owner && Town.FindBuilding(building) != null) Town.StartRoutine(FlyOn(building));
    }

    void ShowOtherTowns()
    {
        quick.Setting();
        quick2.Setting();
    }

    public override void Open()
    {
        base.Open();
        if (UIPageChat.open) UIPageManager.Instance.OpenChat(false);
        SceneTownUI.onOpenPopup = OpenPopup;
        View.SetActiveEditCamera(false);
        UIPageView.GoOn();
        // The photo page has an hour and a glow of its own. Those of a town that is being loaded are still to be found out.
        if (SceneLoader.Instance.IsRun()) ApplyLock();
        else Apply();
        quick2.Setting();
        map.Setting();
        help.Setting();
        market.Setting();
    }

    public override void Close()
    {
        if (UIPageChat.open) UIPageManager.Instance.CloseChat(true);
        base.Close();
    }

    public override void Esc()
    {
        if (UIPageChat.open) UIPageManager.Instance.CloseChat(false);
        else if (camera_widget.main.Active) OnCloseOption();
        else OnTownReturn();
    }

    // The camera takes a drag that it does not see for some frames for an interrupted one.
    protected override bool Hold()
    {
        FollowPress();
        return !dragged;
    }

    protected override bool Release()
    {
        if (dragged) return true;
        if (SceneTown.objectSelected.Value != mouse_clicked_object) SceneTown.BuildingLandUnselect();
        if (!temporary_select) Town.Pick(false);
        return true;
    }

    /// <summary>What a visitor sees of the thing that he has tapped.</summary>
    public SceneObject? OpenPopup(Selectable value)
    {
        if (value is not BuildingBase building || Hosts.Contains(building.ID)) return value.OpenPopup();
        if (building.data?.Type is not (KZMBuilding.DECO or KZMBuilding.SERVICE))
        {
            SceneTown.BuildingLandUnselect();
            return null;
        }
        if (building.goWork is BuildingWorkServiceBase service) service.FillGuest();
        return UIPopupRoot.Instance.Open("town_building_info", building);
    }

    public void OnTownReturn()
    {
        if (!SceneTown.done || User.current.own) return;
        GameSparksVisit.RunTownChangeEvent();
        quick.IsVisitToLikeRanking = false;
        _way = default;
        ResetCamera();
        GameSparksVisit.data.Reset();
        Services.market.visit = null;
        User.current = null;
        SceneTownUI.onOpenPopup = null;
        UIPopupMypageGuestbook.time = 0;
        GameSparksVisit.isReturnToHome = true;
        SceneTownTimeOfDay.Instance.run = false;
        SceneTown.default_page = 0;
        SceneLoader.Instance.LoadTown(User.me.map_state.start_map_id, map_move: false);
    }

    public void OnLeft() => MoveOn(quick.id_left, quick.IsVisitToLikeRanking, quick.IsVisitToClan);
    public void OnRight() => MoveOn(quick.id_right, quick.IsVisitToLikeRanking, quick.IsVisitToClan);

    public void OnQuick2(SceneObject button)
    {
        if (!quick2.list.TryGetValue(button, out string? id)) return;
        if (id == Owner) UIToast.Message(Localization.Get("700 You are already here."));
        else MoveOn(id, state: GameSparksVisit.state);
    }

    void MoveOn(string id, bool favourites = false, bool clan = false,
        GameSparksVisit.STATE state = GameSparksVisit.STATE.NONE)
    {
        BackupCameraValue();
        Services.visit.VISIT_TOWN(id, OnTimeout, favourites, clan, state);
    }

    static void OnTimeout() =>
        NativeManager.Instance.ShowNativePopup(Localization.Get("378 Notice"), Localization.Get("net.no_answer"), Localization.Get("3 OK"));

    /// <summary>The owner's other map, by the same way: a promoted town goes on paying for its rating.</summary>
    public void OnMapMove() => Services.visit.VISIT_TOWN5(Owner, map.next_id, onTimeout: null, quick.IsVisitToLikeRanking, quick.IsVisitToClan,
        GameSparksVisit.state);

    public void OnAirport() => FlyTo(BuildingIds.Airport);
    public void OnCruise() => FlyTo(BuildingIds.Cruise);
    public void OnHeliport() => FlyTo(BuildingIds.Heliport);

    public void OnMarket()
    {
        if (Town.FindBuilding(SceneTown.map_id == Maps.Sunmere ? BuildingIds.HarbourStall : BuildingIds.HillStall) is { } stall) FlyTo(stall.ID);
        else UIToast.Message(Localization.Get("visit.not_built"));
    }

    void FlyTo(int id)
    {
        if (View.tween_moving) return;
        BackupCameraValue();
        Town.StartRoutine(OnSelectBuilding(id));
    }

    IEnumerator OnSelectBuilding(int id)
    {
        if (Town.FindBuilding(id) is not { } building)
        {
            LookOnOtherMap(id);
            yield break;
        }
        var target = Town.GlideTo(building);
        while (View.tween_moving) yield return null;
        // On the way there the visitor may have turned to something else.
        if (!isCurrent() || UIPopupRoot.Instance.IsOpen()) yield break;
        Town.FocusBuild(id, target.Y + SceneTown.MarkerHeight);
        Town.BuildingSelect(id, long_press: false, tutorial_check: false);
    }

    void LookOnOtherMap(int id)
    {
        if (map.next_id == GameSparksVisit.AnyMap)
        {
            UIToast.Message(Localization.Get("visit.not_built"));
            return;
        }
        _way = (Owner, id);
        OnMapMove();
    }

    IEnumerator FlyOn(int id)
    {
        yield return SettleSeconds;
        yield return OnSelectBuilding(id);
    }

    public void OnMypageOpen()
    {
        if (Town.FindBuildingWorkResort() is { } lobby) lobby.OnSelect();
    }

    public void OnMoveTakeItemBuilding()
    {
        if (!View.tween_moving) GameEvent.Publish(MOVE_TAKE_ITEM);
    }

    public void OnPromotion() => UIPopupRoot.Instance.Open("town_show_promotions");
    public void OnViewMode() => UIPageView.Enter();
    public void OnChatting() => UIPageManager.Instance.OpenChat(false);

    public void OnFriendOpen()
    {
        if (!NetworkHelper.Available())
        {
            UIToast.Message(Localization.Get("861 You are offline."));
            return;
        }
        UIPopupRoot.Instance.Open("town_friends");
        BackupCameraValue();
    }
}
