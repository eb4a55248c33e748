using System.Collections;
using System.Numerics;
using USER;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkAirlift;

namespace TOWN;

// The stages 14 to 23: the first tip, the way to Coral Hill and its guests, and the reform. Each is started by its name.
public partial class Chapter
{
    const string Heliports = "town_heliport", GuidePopup = "town_guide";

    [WidgetPaths]
    static class Later
    {
        public const string
            Friends = "center/BottomLeft/Friend",
            GoHome = "friend/btn_home",
            MapButton = "top/MAP/Widget_0/btn_map",
            MoveToHill = "town_map_change/img_maps/1/btn_move",
            Box0 = "town_heliport/WORK/REQUEST/box_0/recipe",
            Box1 = "town_heliport/WORK/REQUEST/box_1/recipe",
            Box2 = "town_heliport/WORK/REQUEST/box_2/recipe",
            Fill = "town_heliport/menu/img_board/img_fill",
            SendHelicopter = "town_heliport/WORK/RIGHT/button_scale/btn_green",
            FlightTime = "town_heliport/WAIT/wdg_time",
            FinishFlight = "town_heliport/WAIT/btn_finish",
            PayFlight = "message_currency_system/btn_ok",
            Vip = "center/BottomRight/Quick/VIP",
            Wish0 = "town_heliport/VIP/LIST/box_0/recipe",
            Wish1 = "town_heliport/VIP/LIST/box_1/recipe",
            Wish2 = "town_heliport/VIP/LIST/box_2/recipe",
            Gift = "town_heliport/VIP_REWARD/vip_reward_success/BUTTON",
            Stored = "town_shop/MENU/1",
            ReformTab = "town_shop/STORAGE/rail/tab_4",
            IceCart = "town_shop/STORAGE_REFORM/#52077",
            ChooseIt = "town_shop/REFORM_SELECT/confirm",
            Change = "town_shop/STORAGE_REFORM/REFORM/img_board",
            Reform = "town_shop/STORAGE_REFORM/REFORM/reform_button",
            ReformNow = "town_shop/STORAGE_REFORM/REFORM_POPUP/confirm";
    }

    /// <summary>Between the two windows about tips nothing else of the story begins.</summary>
    bool _explainsTips;

    /// <summary>Until the first tip has been picked up the town is the player's, and the story goes on.</summary>
    IEnumerator WaitForFirstTip()
    {
        CenterPage.ShowWidget();
        bool nobodyAsks = ActionGuestRequest.Instance.doing.Count == 0;
        if (nobodyAsks && Town.FindBuilding(FirstSunbedIndex)?.goWork is BuildingWorkServiceBase sunbed)
            ActionGuestRequest.Instance.Force(sunbed, 0);
        Archive.Instance.GuestEnter(true);
        yield return Until(CLOVER_OBTAIN, (int)KZMType.Clover, 1);
    }

    IEnumerator FirstObtainTip()
    {
        _explainsTips = advance = true;
        try
        {
            yield return StageSkipCheck(FirstTipStage);
            UIPopupRankup2.delay = true;
            PopupOpen("town_popup_tip");
            yield return WaitForPopupClose("town_popup_tip");
            GameEvent.Publish(GUIDE_TIP, 0, 1);
            yield return null;
            yield return WaitForPopupClose(GuidePopup);
            BlockActive(false);
        }
        finally { UIPopupRankup2.delay = _explainsTips = false; }
        current = null;
        Completed("FirestObtainTip");
    }

    /// <summary>To Odette's town and back. A player who finds the way alone has the lesson there instead.</summary>
    IEnumerator RichFriend()
    {
        Begin();
        yield return null;
        yield return WaitForAllPopupClose(1);
        yield return StageSkipCheck(15);
        yield return WaitForDialogue(106);
        Pages.Default();
        yield return WaitForWidgetGuideAfterPopupOpen(Later.Friends, "town_friends", Text("RICHFRIEND_0"), "center");
        phase = 1;
        string card = $"town_friends/#{TownRichFriend.First!.auth_token}/btn_visit";
        yield return WaitForWidgetGuide(card, Text("RICHFRIEND_1"), Bottom);
        // One lesson about the present is enough.
        User.me.tutorial.Trigger |= 1L << (int)TRIGGER.RORA_TOWN_FIRST_VISIT;
        yield return WaitForGameEvent(LOAD_COMPLETE, 0, 1);
        Town.input_update = false;
        yield return TakePresent(Town);
        Pages.Default();
        yield return WaitForWidgetSelect(Later.GoHome, Text("RICHFRIEND_0"), "center");
        yield return WaitForGameEvent(LOAD_COMPLETE, 0, 1);
        GameEvent.Publish(APP_RATE_US_CHECK);
        while (SceneLoader.Instance.run) yield return null;
        Completed("RichFriend");
        End(true);
    }

    IEnumerator Anniversary()
    {
        Begin();
        yield return WaitForCameraMoveTo(new(71.6f, 1, -4.64f));
        yield return null;
        End(false);
    }

    IEnumerator Helipad()
    {
        const long Pad = 99;
        const float Seconds = 3;
        Begin();
        if (Town.FindBuilding(Pad) is { } pad)
        {
            var place = pad.Object.WorldPosition;
            MoveCamera(place.X + 5, place.Z + 4, Seconds);
            yield return Seconds;
            yield return WaitForBuildingIndexSelect(Pad, Localization.Get("258 Click the helipad"), Bottom);
            yield return WaitForWidgetSelect(Trips.Confirm, TapHere, Bottom);
            PopupTutorialSetting(false);
        }
        End(false);
    }

    /// <summary>The first flight to Coral Hill. It ends there.</summary>
    IEnumerator MoveIsland()
    {
        Begin();
        if (Town.FindBuilding(BuildingIds.IslandGate)?.goWork is BuildingWorkIslandGate { helicopter: { } helicopter })
            helicopter.Active = true;
        yield return WaitForLines(1066);
        Pages.FastDefault();
        yield return WaitForWidgetSelect(Later.MapButton);
        yield return WaitForLines(1067);
        yield return WaitForLines(1071);
        PopupTutorialSetting(true);
        yield return WaitForWidgetSelect(Later.MoveToHill);
        yield return WaitForWidgetSelect(Trips.Confirm);
        PopupTutorialSetting(false);
        yield return null;
        // What is given back must be the new town's.
        while (SceneLoader.Instance.run || !SceneTown.done) yield return null;
        End(false);
    }

    IEnumerator LobbyRenewal()
    {
        yield break;
    }

    /// <summary>The length of the one flight that the story sends. It tells the first guest of the story from one whom the player has fetched alone.</summary>
    const int LessonFlightSeconds = 60;

    /// <summary>The heliport works from the first minute on the hill. Whoever has flown, or has called a friend to its boxes, needs no lesson.</summary>
    static bool KnowsHeliport(BuildingWorkHeliport port) => port.state != STATE.READY || port.once_delivery || port.Helps.Any();

    /// <summary>Three boxes are filled and flown for nothing.</summary>
    IEnumerator Heliport()
    {
        if (Town.FindBuildingWork<BuildingWorkHeliport>(BuildingIds.Heliport) is not { } port || KnowsHeliport(port)) yield break;
        Begin();
        PopupTutorialSetting(true);
        yield return WaitForCameraMoveToBuilding(BuildingIds.Heliport);
        yield return WaitForLines(1079);
        yield return WaitForBuildingSelect(BuildingIds.Heliport, "", "");
        yield return null;
        yield return WaitForPopupOpen(Heliports);
        yield return WaitForLines(1080);
        yield return FillBoxes(port, [Later.Box0, Later.Box1, Later.Box2], Later.Fill);
        yield return WaitForLines(1082);
        yield return WaitForWidgetSelect(Later.SendHelicopter);

        StartRoutine(nameof(LoopEvent), (Action)(() =>
        {
            port.delivery_duration = LessonFlightSeconds;
            port.delivery_time = SyncTimeControl.Instance.AddSecond(LessonFlightSeconds);
        }));
        yield return WaitForLines(1083);
        yield return WaitForSecond(1);
        yield return WaitForBuildingSelect(BuildingIds.Heliport, "", "");
        yield return WaitForSecond(1);
        yield return ExplainWidget(Later.FlightTime, 1084);
        yield return WaitForWidgetSelect(Later.FinishFlight);
        yield return WaitForWidgetSelect(Later.PayFlight);
        SceneTown.BuildingLandUnselect();
        StopRoutine(nameof(LoopEvent));
        PopupTutorialSetting(false);
        End(false);
    }

    /// <summary>
    /// The first guest gets the first line of wishes; the other lines are let off. A guest whom the player has fetched alone, or has begun to
    /// serve, keeps all wishes, and there is no lesson.
    /// </summary>
    IEnumerator VipGuest()
    {
        var overThePad = new Vector3(90, 1.75f, 9.77f);
        if (Town.FindBuildingWork<BuildingWorkHeliport>(BuildingIds.Heliport) is not { delivery_duration: LessonFlightSeconds } port
            || port.guest.recipes.Exists(static line => line.list.Exists(static wish => wish.complete))) yield break;
        Begin();
        PopupTutorialSetting(true);
        yield return MeetGuest(port);
        yield return GrantWishes(port);
        yield return WaitForCameraMoveTo(GetGridPositionByTarget(overThePad));
        yield return WaitForBuildingSelect(BuildingIds.Heliport, "", "");
        yield return WaitForSecond(3);
        yield return WaitForWidgetSelect(Later.Gift);
        yield return WaitForPopupClose(RewardPopup);
        yield return WaitForLines(1095);
        PopupTutorialSetting(false);
        End(false);
    }

    IEnumerator MeetGuest(BuildingWorkHeliport port)
    {
        port.state = STATE.VIP_COMING;
        if (port.guest.recipes.Count == 0) port.SelectRecipe();
        foreach (var line in port.guest.recipes) line.state = BuildingWorkHeliport.GUEST.STATE.WAIT;
        while (port.state == STATE.VIP_COMING || port.vip_guest == null) yield return null;
        yield return WaitForCameraMoveToBuilding(BuildingIds.Heliport);
        yield return WaitForLines(1086);
        port.MoveState(STATE.VIP_READY);
        StartRoutine(nameof(LoopEvent), (Action)(() => port.guest.BeginLines(0)));
    }

    IEnumerator GrantWishes(BuildingWorkHeliport port)
    {
        Pages.Default();
        CenterPage.Object.GetBelow<UIWidgetQuickButtons>()!.OnForceSlideOpen();
        yield return WaitForWidgetSelect(Later.Vip);
        yield return WaitForLines(1087);
        foreach (string wish in (string[])[Later.Wish0, Later.Wish1, Later.Wish2])
        {
            yield return WaitForWidgetSelect(wish);
            yield return WaitForWidgetSelect(Later.Fill);
        }
        StopRoutine(nameof(LoopEvent));
        SceneTown.BuildingLandUnselect();
        yield return WaitForPopupClose(RewardPopup);
        foreach (var (i, line) in port.guest.recipes.Index())
            line.state = i == 0 ? BuildingWorkHeliport.GUEST.STATE.SUCCESS : BuildingWorkHeliport.GUEST.STATE.FAIL;
        port.MoveState(STATE.VIP_REWARD);
    }

    /// <summary>An ice cart is given, and rebuilt for nothing.</summary>
    IEnumerator BuildingReform()
    {
        const int IceCart = 52077;
        Begin();
        Pages.Default();
        var shop = Popups.Find(Shop)!.Get<UIPopupShop>()!;
        yield return WaitForWidgetGuideAfterPopupOpen(Opening.BuildButton, Shop, "", "");
        PopupTutorialSetting(true);
        User.me.building.AddCount(IceCart, 1);
        yield return WaitForWidgetSelect(Later.Stored);
        yield return WaitForLines(1096);
        UIPopupShopStorageReform.force_first_id = IceCart;
        yield return WaitForWidgetSelect(Later.ReformTab, Text("REFORM_OPEN_1"), Top);
        yield return WaitForLines(1129);
        yield return WaitForCardSelect(shop, list: 1, Later.IceCart, Text("REFORM_OPEN_2"));
        yield return WaitForWidgetSelect(Later.ChooseIt);
        yield return WaitForLines(1126, Top);
        yield return ExplainWidget(Later.Change, 1127, Top);
        yield return WaitForLines(1128, Top);
        yield return WaitForWidgetSelect(Later.Reform, Text("REFORM_OPEN_3"), Top);
        yield return WaitForWidgetSelect(Later.ReformNow);
        yield return WaitForSecond(2.5f);
        yield return WaitForLines(1098);
        PopupTutorialSetting(false);
        End(false);
    }

    IEnumerator VipCoinGuide()
    {
        const int VipCoins = 25;
        Begin();
        Popups.Open(GuidePopup, VipCoins);
        yield return WaitForPopupClose(GuidePopup);
        End(false);
    }
}
