using System.Collections;
using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// The lessons about making things, and about the buildings that play with luck. Most start at the first sight of their popup.
public partial class Chapter
{
    [WidgetPaths]
    static class Production
    {
        public const string
            MakeDrink = "town_product/LIST/#0/Sprite_18",
            FinishDrink = "town_product/WORK_table/0/img_quick_button",
            FirstDrink = "town_product/COMPLETE/#0/wdg_tween/img_icon",
            Steps = "town_landmark/grid_steps",
            StepGoods = "town_landmark/img_materials",
            StepButton = "town_landmark/btn_upgrade",
            Effects = "town_product_laboratory/Sprite_0/EFFECT",
            Workshops = "town_product_laboratory/Sprite_0/BUILD",
            Wheel = "town_roulette/Sprite_back",
            FirstBox = "town_random_box/box_0/green",
            OpenBox = "town_random_box/btn_start",
            OpenAnother = "town_random_box/retry_grid/btn_retry",
            CenterAbout = "town_product_manage/deco/Sprite (1)",
            CenterWorkshops = "town_product_manage/TAB/btn_1",
            CenterFirst = "town_product_manage/MENU/2/#0",
            Shards = "town_shop/STORAGE_SHARD",
            ShardCard = "town_shop/STORAGE_SHARD/#84105",
            FirstArea = "town_cave/Grid/#1",
            EnterArea = "town_cave/Grid/#1/btn_green_0",
            FirstChest = "town_cave/CAVE_REWARD/list/#reward_0";
    }

    /// <summary>Lines about a widget, which stays bright while the rest of the screen is dim.</summary>
    /// <param name="anchor">Where the lines stand; without it, on the other half of the screen.</param>
    IEnumerator ExplainWidget(string path, int script, string? anchor = null)
    {
        if (WidgetPath.Find(path) is { } target)
        {
            black.Show(target, 1f, 1f);
            anchor ??= MiddleOf(target).Y < UITools.Half.Y ? Top : Bottom;
        }
        yield return WaitForLines(script, anchor ?? Bottom);
        black.Hide();
    }

    static string TapHere => Localization.Get("253 Click here");

    /// <summary>Gerold builds the juice bar, and Lina wants the first drink.</summary>
    IEnumerator MakeJuicy()
    {
        const int FirstDrink = 30004;
        yield return null;
        while (IsTaken || !Quiet.IsFree) yield return null;
        TriggerStart(TRIGGER.MAKE_JUICY);
        yield return TriggerSkipCheck(TRIGGER.MAKE_JUICY);
        yield return WaitForCameraMoveToBuilding(BuildingIds.JuiceBar);
        yield return WaitForDialogue(11);
        yield return WaitForSecond(guide_term);

        var window = Popups.Find("town_product")!.Get<UIPopupProduct3>()!;
        BeginFree(FirstDrink);
        PopupTutorialSetting(true);
        window.IsLockCollect = true;
        var bubbles = NPCUI.Instance.canvas;
        try
        {
            Popups.Close();
            Town.tutorialSelectId = BuildingIds.JuiceBar;
            // A guest's bubble before the bar would take the tap, and its popup could not be closed. An unseen one takes none, and unlike
            // one that is switched off it still runs to its end. They come back when the bar is let go.
            bubbles.Alpha = 0;
            yield return WaitForBuildingSelect(BuildingIds.JuiceBar, Text("MAKE_JUICY_0"), Bottom);
            yield return WaitForSecond(guide_term);
            yield return MakeFirstDrink(window, Town.FindBuildingWork<BuildingWorkProduct4>(BuildingIds.JuiceBar)!);
        }
        finally
        {
            window.IsLockCollect = false;
            if (SceneTown.objectSelected.Value == null) bubbles.Alpha = 1;
        }
        yield return WaitForDialogue(14);
        PopupTutorialSetting(false);
        Town.tutorialSelectId = 0;
        EndFree();
        TriggerEnd(TRIGGER.MAKE_JUICY);
    }

    IEnumerator MakeFirstDrink(UIPopupProduct3 window, BuildingWorkProduct4 bar)
    {
        while (window.IsLockSelectRecipe) yield return null;
        StartRoutine(nameof(LoopEvent), (Action)bar.HoldFirstJob);
        yield return WaitForLines(1007);
        yield return WaitForSelect(Production.MakeDrink, Text("MAKE_JUICY_1"), "center");
        window.OnRegister(window.list.list[0]);
        yield return WaitForSecond(guide_term);
        yield return WaitForLines(1008);
        yield return WaitForSecond(guide_term);
        yield return WaitForSelect(Production.FinishDrink, Text("MAKE_JUICY_3"), Bottom);
        StopRoutine(nameof(LoopEvent));
        window.OnQuickComplete();
        yield return WaitForSelect(Production.FirstDrink, Text("MAKE_JUICY_4"), Bottom);
        window.IsLockCollect = false;
        window.OnCollect(window.complete.GetItem(0)!);
    }

    IEnumerator LandmarkOpen()
    {
        const float ScrollSeconds = 3;
        TriggerStart(TRIGGER.LANDMARK_OPEN);
        yield return TriggerSkipCheck(TRIGGER.LANDMARK_OPEN);
        yield return WaitForLines(40006);
        if (WidgetPath.Find(Production.Steps) is { } steps) black.Show(steps, 1f, 1f);
        desc.Show(Text("LANDMARK_OPEN_0"), Bottom);
        BlockActive(true);
        var scroll = Popups.Find("town_landmark")!.Get<UIPopupLandMark>()!.scroll;
        for (float passed = 0; passed < ScrollSeconds; passed += Time.Delta)
        {
            scroll.SetDragAmount(passed / ScrollSeconds, 0);
            yield return null;
        }
        black.Hide();
        desc.Hide();
        yield return WaitForLines(40007);
        yield return WaitForAnyKeyDown(Production.StepGoods, Text("LANDMARK_OPEN_1"), Top);
        yield return WaitForAnyKeyDown(Production.StepButton, Text("LANDMARK_OPEN_2"), Top);
        yield return WaitForLines(40008);
        TriggerEnd(TRIGGER.LANDMARK_OPEN);
    }

    IEnumerator LaboratoryOpen()
    {
        TriggerStart(TRIGGER.LABORATORY_OPEN);
        yield return TriggerSkipCheck(TRIGGER.LABORATORY_OPEN);
        yield return WaitForLines(40012);
        yield return WaitForTap(Production.Effects, "LABORATORY_OPEN_0");
        yield return WaitForTap(Production.Effects, "LABORATORY_OPEN_1");
        yield return WaitForLines(40013);
        yield return WaitForTap(Production.Workshops, "LABORATORY_OPEN_2");
        yield return WaitForTap(Production.Workshops, "LABORATORY_OPEN_3");
        yield return WaitForLines(40014);
        TriggerEnd(TRIGGER.LABORATORY_OPEN);

        IEnumerator WaitForTap(string path, string text)
        {
            yield return WaitForSecond(guide_term);
            yield return WaitForAnyKeyDown(path, Text(text), Bottom);
        }
    }

    IEnumerator Roulette()
    {
        TriggerStart(TRIGGER.ROULETTE);
        yield return TriggerSkipCheck(TRIGGER.ROULETTE);
        yield return WaitForLines(1014, "center");
        yield return ExplainWidget(Production.Wheel, 1015, "center");
        yield return WaitForLines(1016, "center");
        TriggerEnd(TRIGGER.ROULETTE);
    }

    /// <summary>One box is opened for nothing, and one more pick is shown.</summary>
    IEnumerator Waterfall()
    {
        TriggerStart(TRIGGER.WATERFALL);
        yield return TriggerSkipCheck(TRIGGER.WATERFALL);
        PopupTutorialSetting(true);
        Popups.Find("town_random_box")!.Get<UIPopupRandomBox>()!.OnRefreshBox();
        yield return WaitForLines(1017);
        yield return WaitForWidgetSelect(Production.FirstBox, Text("WATERFALL_0"), "center");
        yield return WaitForSecond(3);
        yield return WaitForWidgetSelect(Production.OpenBox, Text("WATERFALL_0"), "center");
        yield return WaitForSecond(3);
        yield return WaitForGameEvent(RANDOM_BOX_GET_REWARD, 0, 1);
        Learned(TRIGGER.WATERFALL);
        yield return WaitForSecond(4);
        yield return WaitForLines(1018);
        yield return WaitForWidgetSelect(Production.OpenAnother, Text("WATERFALL_0"), "center");
        yield return WaitForGameEvent(RANDOM_BOX_GET_REWARD, 0, 1);
        PopupTutorialSetting(false);
        yield return WaitForSecond(1);
        yield return WaitForLines(1019);
        TriggerEnd(TRIGGER.WATERFALL);
    }

    IEnumerator FireworksOpen()
    {
        const int Ticket = 40501, Tickets = 10;
        TriggerStart(TRIGGER.FIREWORKS_OPEN);
        GameEvent.Publish(GOODS_OBTAIN, Ticket, Tickets);
        yield return TriggerSkipCheck(TRIGGER.FIREWORKS_OPEN);
        yield return WaitForLines(1052);
        yield return ShowGift(Ticket, Tickets);
        yield return WaitForLines(1053);
        TriggerEnd(TRIGGER.FIREWORKS_OPEN);
    }

    /// <summary>Shows what has been given already. Ends with the blocker on.</summary>
    IEnumerator ShowGift(int id, int count)
    {
        UIPopupReward.Popup(RewardPopup).SetTitle(Localization.Get("404 Gift waiting")).Add(id, count).Open(true, false);
        yield return WaitForPopupClose(RewardPopup);
    }

    IEnumerator ProductManager()
    {
        const int WorkCenter = 50033;
        TriggerStart(TRIGGER.PRODUCT_MANAGER);
        yield return TriggerSkipCheck(TRIGGER.PRODUCT_MANAGER);
        yield return null;
        // The reward may be collected on the other map, where nobody could select the work center.
        if (Town.FindBuilding(WorkCenter) == null)
        {
            TriggerEnd(TRIGGER.PRODUCT_MANAGER);
            yield break;
        }
        Pages.Open(-1);
        PopupTutorialSetting(true);
        yield return WaitForCameraMoveToBuilding(WorkCenter);
        // The harvest workshop reaches into the light, and its window cannot be closed during a lesson.
        Town.tutorialSelectId = WorkCenter;
        yield return WaitForBuildingSelect(WorkCenter, Localization.Get("259 Click the work centre"), Bottom);
        yield return WaitForLines(1062);
        yield return WaitForPopupOpen("town_product_manage");
        yield return ExplainWidget(Production.CenterAbout, 1063);
        yield return WaitForWidgetSelect(Production.CenterWorkshops);
        yield return WaitForLines(1064);
        yield return null;
        yield return WaitForWidgetFInd(Production.CenterFirst);
        yield return ExplainWidget(Production.CenterFirst, 1065);
        PopupTutorialSetting(false);
        TriggerEnd(TRIGGER.PRODUCT_MANAGER);
        Pages.Open(-1);
    }

    IEnumerator ShardOpen()
    {
        const int Shard = 84105, Gift = 10;
        TriggerStart(TRIGGER.SHARD_OPEN);
        GameSparksContents.Instance.building_shard.AddCount(Shard, Gift);
        yield return TriggerSkipCheck(TRIGGER.SHARD_OPEN);
        yield return WaitForLines(1115);
        var shop = Popups.Find(Shop)!.Get<UIPopupShop>()!;
        shop.tutorial_resource_icons.Active = true;
        yield return WaitForSecond(3);
        yield return WaitForLines(1116);
        shop.tutorial_resource_icons.Active = false;
        // Among many shards its card would lie below the edge of the list.
        shop.GoShard(Shard);
        PopupTutorialSetting(true);
        yield return ExplainWidget(Production.ShardCard, 1117);
        yield return WaitForCardSelect(shop, list: 1, Production.ShardCard, TapHere);
        // The set may have been complete.
        yield return WaitForPopupClose(RewardPopup);
        yield return WaitForLines(1118);
        PopupTutorialSetting(false);
        TriggerEnd(TRIGGER.SHARD_OPEN);
    }

    IEnumerator CaveOpen()
    {
        TriggerStart(TRIGGER.CAVE_OPEN);
        yield return TriggerSkipCheck(TRIGGER.CAVE_OPEN);
        PopupTutorialSetting(true);
        var cave = Popups.Find("town_cave")!.Get<UIPopupTreasureCave>()!;
        cave.ShowAreas();
        yield return WaitForLines(1110);
        yield return ExplainWidget(Production.FirstArea, 1111);
        yield return WaitForLines(1112);
        yield return WaitForWidgetSelect(Production.EnterArea, TapHere, "center");
        PopupTutorialSetting(false);
        yield return WaitForLines(1113);
        yield return WaitForWidgetSelect(Production.FirstChest, TapHere, Bottom);
        BlockActive(false);
        yield return null;
        while (!cave.cave_reward_popup.CanClose) yield return null;
        yield return WaitForLines(1114);
        TriggerEnd(TRIGGER.CAVE_OPEN);
    }
}
