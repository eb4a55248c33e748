using System.Collections;
using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// The lessons about trips, and about the island's neighbours.
public partial class Chapter
{
    [WidgetPaths]
    static class Trips
    {
        public const string
            PlaneBox0 = "town_airport5/WORK/REQUEST/box_0/recipe",
            PlaneBox1 = "town_airport5/WORK/REQUEST/box_1/recipe",
            PlaneBox2 = "town_airport5/WORK/REQUEST/box_2/recipe",
            FillPlane = "town_airport5/menu/img_board/img_fill",
            SendPlane = "town_airport5/WORK/RIGHT/button_scale/btn_green",
            PlaneTime = "town_airport5/WAIT/wdg_time",
            PlaneNext = "town_airport5/WAIT/reserves",
            Ground = "town_fishing/stage_1/point_1",
            PrepareBoat = "town_fishing/info/wdg_ready/btn_green",
            SendBoat = "town_fishing/fishing_setting/green",
            Confirm = "message_system/BUTTON_TYPE_1/btn_ok",
            ShipHold = "town_cruise/WORK/wdg_hold",
            ShipTime = "town_cruise/WORK/RIGHT/Widget_time",
            ShipBonus = "town_cruise/WORK/RIGHT/Widget_bonus",
            Gauge = "town_resort_social/slider_stars",
            WritePost = "town_resort_social/btn_promotion",
            Phrases = "town_make_promotion/btn_macro",
            FirstPhrase = "town_make_promotion/phrases/#0",
            SendPost = "town_make_promotion/btn_post",
            Quests = "town_club_mission/page_mission",
            Scrolls = "town_club_mission/btn_storage",
            Orders = "town_guest_list/Sprite_1/list/Widget_0",
            OrderGoods = "town_guest_list/#1/Sprite_1",
            ServeOrder = "town_guest_list/#1/button_yes",
            Maps = "town_guest_list/top_list";
    }

    IEnumerator AirportOpen()
    {
        TriggerStart(TRIGGER.AIRPORT_OPEN);
        yield return TriggerSkipCheck(TRIGGER.AIRPORT_OPEN);
        PopupTutorialSetting(true);
        Popups.Find("town_airport5")!.Send("OpenState");
        yield return WaitForLines(1023);
        yield return FillBoxes(Town.FindBuildingWorkAirport()!, [Trips.PlaneBox0, Trips.PlaneBox1, Trips.PlaneBox2], Trips.FillPlane,
            Text("AIRPORT_OPEN_0"), Text("AIRPORT_OPEN_1"));
        yield return WaitForWidgetSelect(Trips.SendPlane, Text("AIRPORT_OPEN_2"), Top);
        PopupTutorialSetting(false);
        GameEvent.Publish(APP_RATE_US_CHECK);
        TriggerEnd(TRIGGER.AIRPORT_OPEN);
    }

    /// <summary>Those that the player has not filled already.</summary>
    IEnumerator FillBoxes(BuildingWorkAirlift work, string[] boxes, string fill, string chooseText = "", string fillText = "")
    {
        foreach (var (index, box) in boxes.Index())
        {
            if (work.Order(index).complete) continue;
            yield return WaitForWidgetSelect(box, chooseText, Bottom);
            yield return WaitForWidgetSelect(fill, fillText, Bottom);
        }
    }

    /// <summary>The plane is in the air.</summary>
    IEnumerator AirportDelivery()
    {
        TriggerStart(TRIGGER.AIRPORT_DELIVERY);
        yield return TriggerSkipCheck(TRIGGER.AIRPORT_DELIVERY);
        yield return WaitForLines(1028);
        yield return ExplainWidget(Trips.PlaneTime, 1029);
        yield return ExplainWidget(Trips.PlaneNext, 1030, Top);
        TriggerEnd(TRIGGER.AIRPORT_DELIVERY);
    }

    IEnumerator FishingOpen()
    {
        TriggerStart(TRIGGER.FISHING_OPEN);
        yield return TriggerSkipCheck(TRIGGER.FISHING_OPEN);
        PopupTutorialSetting(true);
        yield return WaitForLines(1031);
        yield return WaitForWidgetSelect(Trips.Ground, Text("FISHING_OPEN_0"), Bottom);
        yield return WaitForWidgetSelect(Trips.PrepareBoat, Text("FISHING_OPEN_0"), "center");
        yield return WaitForSecond(.3f);
        yield return WaitForWidgetSelect(Trips.SendBoat, Text("FISHING_OPEN_0"), Top);
        yield return WaitForWidgetSelect(Trips.Confirm, Text("FISHING_OPEN_0"), Bottom);
        yield return WaitForLines(1033);
        PopupTutorialSetting(false);
        GameEvent.Publish(APP_RATE_US_CHECK);
        TriggerEnd(TRIGGER.FISHING_OPEN);
    }

    /// <summary>The ship waits while it is explained.</summary>
    IEnumerator CruiseOpen()
    {
        TriggerStart(TRIGGER.CRUISE_OPEN);
        yield return TriggerSkipCheck(TRIGGER.CRUISE_OPEN);
        var ship = SceneTownGroup.Instance.GetCruise();
        if (ship != null) StartRoutine(nameof(LoopEvent), (Action)(() => ship.time = SyncTimeControl.Instance.date_time_now));
        yield return ExplainWidget(Trips.ShipHold, 1036);
        yield return ExplainWidget(Trips.ShipTime, 1037);
        yield return ExplainWidget(Trips.ShipBonus, 1038, Top);
        StopRoutine(nameof(LoopEvent));
        if (ship != null) ship.Save(true);
        TriggerEnd(TRIGGER.CRUISE_OPEN);
    }

    /// <summary>The first post, with a phrase that is there already.</summary>
    IEnumerator ScoreBoardOpen()
    {
        TriggerStart(TRIGGER.SCORE_BOARD_OPEN);
        yield return TriggerSkipCheck(TRIGGER.SCORE_BOARD_OPEN);
        if (GameSparksContents.Instance.promotion.AvailableFree)
        {
            PopupTutorialSetting(true);
            yield return WaitForLines(1039);
            yield return ExplainWidget(Trips.Gauge, 1040);
            PopupTutorialSetting(false);
            yield return WaitForWidgetSelect(Trips.WritePost, TapHere, "center");
            yield return WaitForLines(1042);
            yield return WaitForWidgetSelect(Trips.Phrases, TapHere, Bottom);
            yield return WaitForWidgetSelect(Trips.FirstPhrase, TapHere, Bottom);
            yield return WaitForWidgetSelect(Trips.SendPost, TapHere, Bottom);
            yield return WaitForLines(1043);
        }
        else yield return 1f;
        TriggerEnd(TRIGGER.SCORE_BOARD_OPEN);
    }

    IEnumerator CapturePageOpen()
    {
        yield return .2f;
        while (IsTaken || Popups.IsOpen()) yield return null;
        yield return Explain(TRIGGER.VIEW_PAGE_OPEN, 1044, controlsPage: false, anchor: "center");
    }

    /// <summary>The first scroll is a gift. When it cannot be given, the lesson goes on without it.</summary>
    IEnumerator ClanQuestOpen()
    {
        const int Scroll = 99000;
        const float LongestReply = 10;
        TriggerStart(TRIGGER.CLAN_QUEST_OPEN);
        bool given = false;
        GameSparksContents.Instance.clans.ADD_BOX(Scroll, 1, () => given = true);
        yield return TriggerSkipCheck(TRIGGER.CLAN_QUEST_OPEN);
        yield return WaitForLines(1049);
        for (float waited = 0; !given && waited < LongestReply; waited += Time.Delta) yield return null;
        if (given) yield return ShowGift(Scroll, 1);
        yield return WaitForLines(1050);
        yield return WaitForWidgetSelect(Trips.Scrolls, TapHere, Bottom);
        TriggerEnd(TRIGGER.CLAN_QUEST_OPEN);
    }

    IEnumerator GuestListOpen()
    {
        TriggerStart(TRIGGER.GUEST_LIST_OPEN);
        yield return WaitForLines(1121);
        yield return ExplainWidget(Trips.Orders, 1122);
        yield return ExplainWidget(Trips.OrderGoods, 1123);
        yield return ExplainWidget(Trips.ServeOrder, 1124);
        yield return ExplainWidget(Trips.Maps, 1125);
        TriggerEnd(TRIGGER.GUEST_LIST_OPEN);
    }

    /// <summary>Odette's first present.</summary>
    IEnumerator RoraTownVisit()
    {
        const int KnowsTheWay = 11;
        TriggerStart(TRIGGER.RORA_TOWN_FIRST_VISIT);
        if (UserHelper.GetRank() < KnowsTheWay)
        {
            var town = Town;
            yield return TakePresent(town);
            var page = Pages.pages[1]!.Get<UIPageFriend>()!.tutorial;
            TriggerEnd(TRIGGER.RORA_TOWN_FIRST_VISIT);
            if (town == null) yield break;
            page.RoraTutorialOn();
            yield return WaitForGameEvent(LOAD_COMPLETE, 0, 1);
            page.RoraTutorialOff();
        }
        else TriggerEnd(TRIGGER.RORA_TOWN_FIRST_VISIT);
    }

    IEnumerator TakePresent(SceneTown town)
    {
        var present = town.Get<SceneTownTakeItem>()!;
        present.SetTutorialItem();
        yield return .4f;
        if (present.Place is not { } bubble || present.Picture == null) yield break;
        yield return WaitForCameraMoveTo(new(45.1f, 1, 35.03f), speed: 4, isForce: true);
        yield return WaitForDialogue(108);
        yield return WaitForCameraMoveTo(GetGridPositionByTarget(bubble));
        yield return WaitForDialogue(109);
        // Whoever has come by himself may also leave without it.
        if (!tutorial) Pages.Default();
        finger.Show(present.Picture, 120, 120);
        UIEventSystem.IsOverUI = false;
        var taken = new SUBJECT { behaviour = TOWN_TAKE, count = 1 };
        subjects.Add(taken);
        while (taken.value < 1 && town != null) yield return null;
        Learned(TRIGGER.RORA_TOWN_FIRST_VISIT);
        subjects.Remove(taken);
        finger.Hide();
        UIEventSystem.IsOverUI = true;
        phase = 0;
        if (town != null) yield return WaitForDialogue(110);
    }
}
