using System.Collections;
using System.Numerics;
using Engine;
using USER;

namespace TOWN;

// The stages 1 to 8: from the ferry's arrival to the first guest who has paid. Each is started by its name.
public partial class Chapter
{
    const int FirstWidgets = 100, SecondWidgets = 101, FirstGuestId = 7;
    /// <summary>The number of the first building that a player ever builds.</summary>
    const long FirstSunbedIndex = 1207;
    const string Shop = "town_shop", Top = "top", Bottom = "bottom";

    static readonly Vector3 LinasEntrance = new(66, 0, 29.2f), LinasPost = new(61.47f, 1, 30.18f);

    [WidgetPaths]
    static class Opening
    {
        public const string
            BuildButton = "center/btn_build",
            Buildings = "town_shop/MENU/0",
            Sunbed = "town_shop/SERVICE/GRID/#52094",
            Decorations = "town_shop/BUILDING_SHOP/tab_1",
            FlowerPot = "town_shop/DECO/GRID/#54108",
            Place = "store/btn_ok",
            Coconut = "town_factory/LIST/#33018/img_working",
            FirstBasket = "town_factory/WORK/0/img_box",
            FinishNow = "town_factory/work_info/img_quick",
            Serve = "town_guest/REQUEST/button_yes";
    }

    static string Text(string key) => GetTutorialScript(key);
    static IEnumerator StageSkipCheck(int stage) => SkipCheck(0, stage);
    static void Completed(string stage) => LogEvent.SendAction("ChapterComplete_" + stage);

    static void UnlockWidget(int id)
    {
        User.me.widget.Add(id);
        CenterPage.ShowWidget();
    }

    static void PostLinaAndGerold()
    {
        UserHelper.GetNpc(map_id: 0).SetIndex(SceneTownNpc.LinaId, 1);
        UserHelper.GetNpc(map_id: 0).SetIndex(SceneTownNpc.GeroldId, 1);
        Cast.Init();
    }

    /// <summary>The ferry comes in, and Lina to meet it.</summary>
    IEnumerator Clean()
    {
        const float OverHerHead = .75f;
        Begin();
        Pages.FastOpen(-1);
        var arrival = TurnOnCutSceneObject(Arrival).Get<Timeline>()!;
        arrival.Play();
        yield return WaitForSecond(arrival.Duration);
        arrival.Stop();
        TurnOffCutSceneObject(Arrival);

        var lina = Cast.Lina;
        lina.WorldPosition = StoryView.OnGround(LinasEntrance);
        LookAtHome();
        Town.camera.SetZoom(StoryView.Distance(StoryView.Usual));
        StoryView.ZoomAtSpeed(StoryView.Close, 5);
        yield return WaitForMoveNpc(lina, 63.5f, 29.2f, speed: 2);
        yield return WaitForMoveNpc(lina, LinasPost.X, LinasPost.Z, speed: 1.5f);
        RotateNpc(lina, 245);
        yield return WaitForDialogue(6000);
        Town.Focus(lina.WorldPosition, OverHerHead);
        yield return WaitForAnyKeyDown("", Text("CLEAN_0"), Bottom);
        Town.Unfocus();
        yield return WaitForDialogue(1);

        UnlockWidget(FirstWidgets);
        PostLinaAndGerold();
        UserHelper.GetTown().isChanged = true;
        Completed("Clean");
        End(false);
    }

    /// <summary>What Grandfather left in the desk.</summary>
    IEnumerator CleanEnd()
    {
        Begin();
        var gift = TownGlobalSetting.Instance.game_reward.lina;
        GiftPopup(gift, Text("CLEANEND_0")).SetComplete(() => LogFirstCash(gift)).Open(false, false);
        Pages.Default();
        yield return null;
        UnlockWidget(SecondWidgets);
        yield return WaitForPopupClose(RewardPopup);
        yield return 2f;
        Completed("CleanEnd");
        End(false);
    }

    void LogFirstCash(List<TownGlobalSetting.GAME_REWARD.ITEM> gift)
    {
        if (gift.Find(item => item.id.IsCurrency(KZMType.BlueStone)) is { } cash) Cash.Gain(cash.count, "첫 튜토리얼 보상", this).Send(immediate: true);
    }

    IEnumerator BuildSunbed()
    {
        var spot = new Vector3(56.5f, 1, 25.74f);
        Begin();
        yield return WaitForAllPopupClose(1);
        yield return StageSkipCheck(3);
        yield return WaitForDialogue(4);
        yield return WaitForCameraMoveTo(spot);
        Town.Focus(GetGridPositionByTarget(spot), 0);
        yield return WaitForLines(1001);
        Town.Unfocus();

        yield return OpenBuildingShop("BUILD_SUNBED_0", "BUILD_SUNBED_1");
        yield return BuyAndPlace(Opening.Sunbed, "BUILD_SUNBED_3", "BUILD_SUNBED_4");
        yield return 2f;
        BlockActive(false);
        yield return WaitForAllPopupClose(1);
        BlockActive(true);
        yield return WaitForDialogue(5);
        Completed("Buildsunbed");
        End(true);
    }

    IEnumerator BuildDeco()
    {
        Begin();
        yield return StageSkipCheck(4);
        IsWidgetLock = true;
        yield return WaitForDialogue(34);
        yield return WaitForCameraMoveTo(new(55.5f, 1, 27));

        yield return OpenBuildingShop("BUILD_DECO_0", "BUILD_DECO_1");
        yield return WaitForWidgetSelect(Opening.Decorations, Text("BUILD_DECO_1"), Bottom);
        yield return BuyAndPlace(Opening.FlowerPot, "BUILD_DECO_3", "BUILD_DECO_4");
        yield return UI.Flights.Landing();
        GameEvent.Publish(GameEvent.BEHAVIOUR.GUIDE_LIMITED_BUILDING_FULL, 0, 1);
        yield return WaitForPopupClose("town_guide");
        Town.ExitEditMode();
        awaits_town_rank = true;
        yield return WaitForSecond(2);
        yield return WaitForPopupClose("town_next_styleup");
        awaits_town_rank = IsWidgetLock = false;
        // The close view of these lessons is not one that the player chose for placing.
        UIPageStore.camera_setting.modify = false;
        Completed("BuildDeco");
        End(true);
    }

    IEnumerator OpenBuildingShop(string openText, string chooseText)
    {
        Pages.Default();
        yield return WaitForWidgetGuideAfterPopupOpen(Opening.BuildButton, Shop, Text(openText), Bottom);
        PopupTutorialSetting(true);
        yield return WaitForWidgetSelect(Opening.Buildings, Text(chooseText), Bottom);
    }

    IEnumerator BuyAndPlace(string card, string chooseText, string placeText)
    {
        var shop = Popups.Find(Shop)!.Get<UIPopupShop>()!;
        yield return null;
        yield return null;
        yield return WaitForCardSelect(shop, list: 0, card, Text(chooseText));
        PopupTutorialSetting(false);
        yield return WaitForWidgetSelect(Opening.Place, Text(placeText), Top);
    }

    /// <summary>The list stands still meanwhile.</summary>
    IEnumerator WaitForCardSelect(UIPopupShop shop, int list, string card, string text)
    {
        shop.ActiveDragScrollView(list, false);
        try { yield return WaitForWidgetSelect(card, text, Bottom); }
        finally { shop.ActiveDragScrollView(list, true); }
    }

    // These lines move on at any tap, which must not also reach what lies under them.
    IEnumerator WaitForLines(int script, string anchor = Bottom)
    {
        BlockActive(true);
        yield return WaitForScript2(script, anchor: anchor);
    }

    /// <summary>The first guest comes by ship, and lies down on the one sunbed.</summary>
    IEnumerator Guest()
    {
        Begin();
        while (Popups.IsOpen(SceneTownDialogue.Popup) || Popups.IsOpen("town_rankup")) yield return null;
        Pages.Open(-1);
        yield return WaitForFadeIn(FadeSeconds);
        if (Town.guest.Count == 0) yield return ShipComesIn();
        else StartRoutine(WaitForFadeOut(FadeSeconds));

        Cast.Stop();
        var lina = Cast.Lina;
        var visitor = Cast.Guest3;
        SetNpcPositionAndRotation(lina, 60.8f, 0, 30.18f, 236.7903f, "idle");
        yield return WalkUpThePier(visitor);
        RotateNpc(lina, 190);
        yield return WaitForDialogue(6);
        PopupOpen(NamePopup);
        yield return WaitForPopupClose(NamePopup);
        yield return WaitForDialogue(36);
        BlockActive(true);
        yield return CheckIn(visitor);
        Completed("Guest");
        End(false);
    }

    IEnumerator ShipComesIn()
    {
        var ship = World.FindAny<BuildingWorkResortShip>()!;
        ship.path.animator.Play("Ship_Enter", .5f);
        ship.model.Show();
        ship.model.Move();
        ship.model.PlaySound();
        Town.camera.SetZoom(StoryView.Distance(StoryView.Usual));
        yield return null;
        StartRoutine(WaitForFadeOut(FadeSeconds));
        yield return WaitForCameraFllow(ship.path.@object, () => !ship.path.animator.State.Is("Ship_idle"));
        ship.model.Idle();
        ship.model.StopSound();
    }

    static IEnumerator WalkUpThePier(SceneObject visitor)
    {
        const float Seconds = 5, ChangeSeconds = 1 / 3f;
        var end = Town.guest.Object.Find("enter/end_tutorial")!.WorldPosition;
        visitor.WorldPosition = Town.guest.EnterStart.WorldPosition;
        var walking = Walk(visitor, end.X, end.Z, Seconds, "carrier");
        StoryView.ZoomIn(StoryView.Close, Seconds);
        yield return WaitForCameraFllow(visitor, () => walking.Playing);
        SceneTownNpc.PlayMotion(visitor, "change");
        SceneTownFX.Instance.Add(visitor, "Tornado_Straight", "etc");
        yield return ChangeSeconds;
        SceneTownNpc.PlayMotion(visitor, "idle");
        SceneTownFX.Instance.Remove(visitor);
    }

    /// <summary>A real guest takes the figure's place.</summary>
    static IEnumerator CheckIn(SceneObject visitor)
    {
        const float Pace = 1.5f, Reach = 2;
        var guest = Town.guest.Enter(visitor.WorldPosition, null, FirstGuestId).Get<NPCGuest>()!;
        guest.movement.Warp(visitor.WorldPosition, Reach);
        guest.Object.WorldRotation = visitor.WorldRotation;
        Cast.Init();
        BuildingWorkServiceBase? service;
        while ((service = FreeService()) == null) yield return null;
        int slot = service.GetEmptySlot();
        service.Reserve(guest, slot);
        guest.SetState(new NPCFSMStateGoto(service, slot, Pace));
        yield return WaitForCameraFllow(guest.Object, () => !service.slots[slot].play);
        ActionGuestRequest.Instance.Force(service, slot);
    }

    static BuildingWorkServiceBase? FreeService()
    {
        foreach (var member in SceneTownGroup.Instance.service_order.GetComponent<ECS.BuildingWorkServiceOrder>())
            if (member.work.GetEmptySlot() >= 0) return member.work;
        return null;
    }

    /// <summary>Gerold shows how a coconut is made.</summary>
    IEnumerator RecipeOrder()
    {
        Begin();
        yield return StageSkipCheck(6);
        yield return WaitForCameraMoveTo(new(58, 1, 26.74f));
        yield return WaitForDialogue(7);
        var gerold = Cast.Gerold;
        SetNpcPositionAndRotation(gerold, 70.25f, 0, 47.38f, 51.14144f, "hammer");
        yield return WaitForCameraMoveTo(new(70.25f, 1, 47.38f), 7.5f, isForce: true);
        yield return WaitForAnyKeyDown("", Text("RECIPE_ORDER_0"), Bottom);
        SetNpcPositionAndRotation(gerold, 70.25f, 0, 47.38f, 236.1918f, "suprise_once");
        yield return WaitForDialogue(8);
        yield return WaitForCameraMoveToBuilding(BuildingIds.HarvestWorkshop);

        Town.tutorialSelectId = BuildingIds.HarvestWorkshop;
        PopupTutorialSetting(true);
        Popups.Close();
        yield return WaitForBuildingSelect(BuildingIds.HarvestWorkshop, Text("RECIPE_ORDER_1"), Bottom);
        yield return WaitForSecond(guide_term);
        yield return MakeCoconuts();
        SceneTown.BuildingLandUnselect();
        PopupTutorialSetting(false);
        Completed("Recipeorder");
        End(true);
    }

    IEnumerator MakeCoconuts()
    {
        var factory = Town.FindBuildingWork<BuildingWorkFactory>(BuildingIds.HarvestWorkshop)!;
        var window = Popups.Find(UIPopupFactory.Layout)!.Get<UIPopupFactory>()!;
        var coconut = window.list.list[0];
        var basket = window.work.GetItem(0)!;
        window.IsLockCollect = true;
        BlockActive(true);
        while (window.IsLockSelectRecipe) yield return null;

        StartRoutine(nameof(LoopEvent), (Action)(() => KeepFromFinishing(factory)));
        yield return WaitForLines(1003);
        yield return WaitForSelect(Opening.Coconut, Text("RECIPE_ORDER_2"), Bottom);
        window.OnRegister(coconut);
        yield return WaitForLines(1004);
        yield return WaitForSelect(Opening.FirstBasket, Text("RECIPE_ORDER_3"), Bottom);
        window.OnWorkInfo(basket);
        // While the machine slept, it may have filled by itself.
        if (factory.HasWork(0)) yield return WaitForSelect(Opening.FinishNow, Text("RECIPE_ORDER_4"), Bottom);
        StopRoutine(nameof(LoopEvent));
        window.OnCollectByCash();
        yield return WaitForSelect(Opening.FirstBasket, Text("RECIPE_ORDER_5"), Bottom);
        window.IsLockCollect = false;
        window.OnCollect(basket);

        yield return WaitForLines(1120);
        yield return WaitForSelect(Opening.Coconut, Text("RECIPE_ORDER_2"), Bottom);
        window.OnRegister(coconut);
        yield return WaitForSecond(.5f);
        yield return WaitForSelect(Opening.Coconut, Text("RECIPE_ORDER_6"), Bottom);
        window.OnRegister(coconut);
        yield return WaitForLines(1005);
    }

    // A slow reader must still find the first basket at work.
    static void KeepFromFinishing(BuildingWorkFactory factory)
    {
        if (!factory.HasWork(0)) return;
        var job = factory.GetItem(0);
        job.time = SyncTimeControl.Instance.EpochSeconds + factory.GetDuration(job.data);
    }

    /// <summary>The guest gets the coconut, and others may come.</summary>
    IEnumerator GuestService()
    {
        Begin();
        yield return StageSkipCheck(7);
        if (ActionGuestRequest.Instance.doing is [{ id: FirstSunbedIndex }, ..])
        {
            Town.camera.SetZoom(StoryView.Distance(StoryView.Close));
            yield return WaitForCameraMoveToBuildingIndex(FirstSunbedIndex);
            yield return WaitForDialogue(9);
            yield return WaitForGuestSelect(0, Text("GUEST_SERVICE_0"), Bottom);
            yield return WaitForWidgetSelect(Opening.Serve);
            ShowTopBar();
            yield return WaitForSecond(3);
            yield return WaitForCameraMoveTo(LinasPost);
            yield return WaitForDialogue(10);
        }
        else ShowTopBar();
        Pages.Default();
        Cast.Init();
        Archive.Instance.GuestEnter(true);
        Completed("GuestService");
        End(true);
    }

    static void ShowTopBar() => Pages.OpenTop();

    IEnumerator Restaurant()
    {
        Begin();
        yield return StageSkipCheck(8);
        yield return WaitForCameraMoveTo(LinasPost);
        yield return WaitForDialogue(15);
        Completed("Restaurant");
        End(false);
    }
}
