using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// Lessons that run once, the first time that the player meets a feature.
public partial class Chapter
{
    const int TriggersWithState = 32;

    /// <summary>Each is its bit in the player's record: the order is fixed.</summary>
    public enum TRIGGER
    {
        MAKE_JUICY, STORAGE_LACK, WEEK_MISSION_OPEN, ATTRACTION_OPEN, LANDMARK_OPEN, LABORATORY_OPEN, MARKET_OPEN,
        MINE_OPEN, MINE_USE_ITEM_0, MINE_USE_ITEM_1, MINE_USE_ITEM_2, MINE_UNBROKEN_ATTACK, MINE_LACK_OXYGEN,
        MINE_ITEM_CHECK_0, MINE_ITEM_CHECK_1, MINE_ITEM_CHECK_2, USER_MARKET_OPEN, ROULETTE, WATERFALL,
        BUILDING_SERVICE, AIRPORT_OPEN, AIRPORT_DELIVERY, FISHING_OPEN, POND_OPEN, MAO_SHOP_OPEN, CRUISE_OPEN,
        SCORE_BOARD_OPEN, VIEW_PAGE_OPEN, CLAN_OPEN, CLAN_QUEST_OPEN, CLAN_SHOP_OPEN, FIREWORKS_OPEN, BINGO_OPEN,
        EVENT_ISLAND_OPEN, PRODUCT_MANAGER, SHARD_OPEN, CAVE_OPEN, POT_OPEN, GUEST_LIST_OPEN, HEART_SHIP_OPEN,
        RORA_TOWN_FIRST_VISIT, LINA_SHOP_OPEN,
    }

    /// <summary>The lessons that are not about the popup on the screen.</summary>
    static readonly TRIGGER[] WithoutPopup =
    [
        TRIGGER.MAKE_JUICY, TRIGGER.STORAGE_LACK, TRIGGER.VIEW_PAGE_OPEN, TRIGGER.PRODUCT_MANAGER,
        TRIGGER.RORA_TOWN_FIRST_VISIT,
    ];

    /// <summary>
    /// The player takes something in their course. Whoever is cut off before has them again. What others hand out is his with their first word.
    /// </summary>
    static readonly TRIGGER[] WithGift = [TRIGGER.WATERFALL, TRIGGER.RORA_TOWN_FIRST_VISIT];

    /// <summary>Such a lesson is running.</summary>
    [Runtime] public bool isPlay;

    readonly List<IDisposable> trigger_list = [];
    /// <summary>Lessons that have begun or wait for their turn.</summary>
    readonly HashSet<TRIGGER> _due = [];
    TRIGGER _playing;
    Routine? _lesson;

    /// <summary>A lesson or the story has the screen. Two at once would answer each other's waits.</summary>
    bool IsTaken => isPlay || tutorial || IsBlocking || _explainsTips;

    /// <summary>A scene or a lesson plays, or begins as soon as the screen is free. News can wait for its end.</summary>
    public static bool IsOnStage =>
        Instance != null && (Instance.IsTaken || Instance.current_data != null || Instance._lesson is { Ended: false });

    /// <summary>The HUD has no place on it.</summary>
    public static bool HoldsScreen => Instance != null && (Instance.IsTaken || TownState.Instance.GetValue(Instance.CHAPTER_ADVANCE));

    public void TriggerSetting()
    {
        if (SceneTown.owner) TriggerEventSetting();
    }

    void TriggerEventSetting()
    {
        const int Any = 0, WorkCenterMission = 163065, FirstRichFriend = 1;
        NormalTriggerSetting(BUILDING_BUILD, BuildingIds.JuiceBar, TRIGGER.MAKE_JUICY, "MakeJuicy");
        NormalTriggerSetting(STORAGE_FULL, Any, TRIGGER.STORAGE_LACK, "StorageLack");
        NormalTriggerSetting(POPUP_WEEKLY_MISSION_OPEN, Any, TRIGGER.WEEK_MISSION_OPEN, "WeekMissionOpen");
        NormalTriggerSetting(POPUP_BLUEPRINT_OPEN, Any, TRIGGER.ATTRACTION_OPEN, "AttractionOpen");
        NormalTriggerSetting(POPUP_LANDMARK_OPEN, Any, TRIGGER.LANDMARK_OPEN, "LandmarkOpen");
        NormalTriggerSetting(POPUP_LABORATORY_OPEN, Any, TRIGGER.LABORATORY_OPEN, "LaboratoryOpen");
        NormalTriggerSetting(POPUP_MARKETPLACE_OPEN, Any, TRIGGER.MARKET_OPEN, "MarketOpen");
        NormalTriggerSetting(POPUP_NEWSSTAND_OPEN, Any, TRIGGER.USER_MARKET_OPEN, "UserMarketOpen");
        NormalTriggerSetting(POPUP_DAILY_COIN_ROULETTE_OPEN, Any, TRIGGER.ROULETTE, "Roulette");
        NormalTriggerSetting(POPUP_RANDOM_BOX_OPEN, Any, TRIGGER.WATERFALL, "Waterfall");
        NormalTriggerSetting(POPUP_BUILDING_SERVICE_OPEN, Any, TRIGGER.BUILDING_SERVICE, "BuildingService");
        NormalTriggerSetting(POPUP_AIRPORT_READY_OPEN, Any, TRIGGER.AIRPORT_OPEN, "AirportOpen");
        NormalTriggerSetting(POPUP_FISHING_OPEN, Any, TRIGGER.FISHING_OPEN, "FishingOpen");
        NormalTriggerSetting(POPUP_POND_OPEN, Any, TRIGGER.POND_OPEN, "PondOpen");
        NormalTriggerSetting(POPUP_MAO_SHOP_OPEN, Any, TRIGGER.MAO_SHOP_OPEN, "MaoShopOpen");
        NormalTriggerSetting(POPUP_CRUISE_OPEN, Any, TRIGGER.CRUISE_OPEN, "CruiseOpen");
        NormalTriggerSetting(POPUP_SCORE_BOARD_OPEN, Any, TRIGGER.SCORE_BOARD_OPEN, "ScoreBoardOpen", Trips.WritePost);
        NormalTriggerSetting(PAGE_VIEW_OPEN, Any, TRIGGER.VIEW_PAGE_OPEN, "CapturePageOpen");
        NormalTriggerSetting(POPUP_CLAN_OPEN, Any, TRIGGER.CLAN_OPEN, "ClanOpen");
        NormalTriggerSetting(POPUP_CLAN_QUEST_OPEN, Any, TRIGGER.CLAN_QUEST_OPEN, "ClanQuestOpen", Trips.Quests);
        NormalTriggerSetting(POPUP_CLAN_SHOP_OPEN, Any, TRIGGER.CLAN_SHOP_OPEN, "ClanShopOpen");
        NormalTriggerSetting(POPUP_FIREWORKS_OPEN, Any, TRIGGER.FIREWORKS_OPEN, "FireworksOpen");
        NormalTriggerSetting(POPUP_BINGO_OPEN, Any, TRIGGER.BINGO_OPEN, "BingoOpen");
        NormalTriggerSetting(POPUP_EVENT_ISLAND_OPEN, Any, TRIGGER.EVENT_ISLAND_OPEN, "EventIslandOpen");
        NormalTriggerSetting(MISSION_REWARD, WorkCenterMission, TRIGGER.PRODUCT_MANAGER, "ProductManager");
        NormalTriggerSetting(POPUP_SHARD_OPEN, Any, TRIGGER.SHARD_OPEN, "ShardOpen", Production.Shards);
        NormalTriggerSetting(POPUP_CAVE_OPEN, Any, TRIGGER.CAVE_OPEN, "CaveOpen", Production.FirstArea);
        NormalTriggerSetting(POPUP_POT_OPEN, Any, TRIGGER.POT_OPEN, "PotOpen");
        NormalTriggerSetting(POPUP_GUEST_LIST_OPEN, Any, TRIGGER.GUEST_LIST_OPEN, "GuestListOpen");
        NormalTriggerSetting(POPUP_HEART_SHIP_OPEN, Any, TRIGGER.HEART_SHIP_OPEN, "HeartShipOpen");
        NormalTriggerSetting(TOWN_VISIT, FirstRichFriend, TRIGGER.RORA_TOWN_FIRST_VISIT, "RoraTownVisit");
        NormalTriggerSetting(POPUP_LINA_SHOP_OPEN, Any, TRIGGER.LINA_SHOP_OPEN, "LinaShopOpen");
        NormalTriggerSetting(POPUP_AIRPORT_DELIVERY_OPEN, Any, TRIGGER.AIRPORT_DELIVERY, "AirportDelivery");
        MineTriggerSetting();
    }

    void MineTriggerSetting()
    {
        NormalTriggerSetting(POPUP_MINE_OPEN, 0, TRIGGER.MINE_OPEN, "MineOpen");
        NormalTriggerSetting(MINE_GAME_UNBROKEN_ATTACK, 0, TRIGGER.MINE_UNBROKEN_ATTACK, "MineUnBrokenAttack");
        NormalTriggerSetting(MINE_GAME_LACK_OXYGEN, 0, TRIGGER.MINE_LACK_OXYGEN, "MineLackOxygen");
        trigger_list.Add(GameEvent.Receive(MINE_GAME_USE_ITEM)
            .Subscribe(used => Fire(TRIGGER.MINE_USE_ITEM_0 + used.id, $"MineUseItem{used.id}")).AddTo(this));
        WatchMineTools();
    }

    // The player comes home often, and one watcher of each kind is enough.
    void WatchMineTools()
    {
        foreach (string watcher in (string[])["MineItemCheck", "MineItemCheck2"])
        {
            StopRoutine(watcher);
            AlwaysTriggerSetting(watcher);
        }
    }

    /// <summary>
    /// Has the script of this name started by the first such event. It counts as shown from its start, or from its gift on if that comes later.
    /// </summary>
    /// <param name="_page">Of a popup with several pages: a widget on the one that the lesson is about.</param>
    public void NormalTriggerSetting(GameEvent.BEHAVIOUR _behaviour, int _id, TRIGGER _option, string _trigger_name, string? _page = null)
    {
        if (!IsCompleteNormalTrigger(_option))
            trigger_list.Add(GameEvent.Receive(_behaviour)
                .Where(happened => (_id == 0 || happened.id == _id) && Town != null
                    && (SceneTown.owner || _behaviour == TOWN_VISIT))
                .Subscribe(_ => Fire(_option, _trigger_name, _page)).AddTo(this));
        TriggerTutorialChangState();
    }

    void Fire(TRIGGER trigger, string script, string? page = null)
    {
        if (!IsCompleteNormalTrigger(trigger) && _due.Add(trigger))
        {
            Pages.CloseChat(false);
            StartRoutine(PlayInTurn(trigger, script, page));
        }
        TriggerTutorialChangState();
    }

    /// <summary>
    /// A lesson that falls due during another, or during the story, begins after it, and one about a page when that is shown and nothing lies
    /// over it. If the popup that it is about has been closed by then, it waits for the next time.
    /// </summary>
    IEnumerator PlayInTurn(TRIGGER trigger, string script, string? page)
    {
        if (IsTaken || page != null)
        {
            yield return null;
            var subject = page != null ? Popups.Find(page[..page.IndexOf('/')]) : SubjectOf(trigger);
            while (IsTaken || page != null && !IsUncovered(page) && subject != null && subject.Active) yield return null;
            if (subject != null && !subject.Active)
            {
                _due.Remove(trigger);
                yield break;
            }
        }
        if (!WithGift.Contains(trigger)) Learned(trigger);
        _lesson = StartRoutine(script);
        yield return Attend(_lesson);
        bool cutShort = isPlay && _playing == trigger;
        // A gift that could not be taken is offered again after the next start.
        if (!cutShort || !WithGift.Contains(trigger)) Learned(trigger);
        if (!cutShort) yield break;
        Abandon();
        TriggerEnd(trigger);
    }

    static SceneObject? SubjectOf(TRIGGER trigger) =>
        !WithoutPopup.Contains(trigger) && Popups.GetOpenList() is { } popup ? popup.Object : null;

    /// <summary>The lesson does not come again.</summary>
    void Learned(TRIGGER trigger)
    {
        _due.Remove(trigger);
        if (IsCompleteNormalTrigger(trigger)) return;
        User.me.tutorial.Trigger |= 1L << (int)trigger;
        TriggerTutorialChangState();
    }

    public void TriggerClear()
    {
        trigger_list.ForEach(subscription => subscription.Dispose());
        trigger_list.Clear();
    }

    public void AlwaysTriggerSetting(string _trigger_name) => StartRoutine(_trigger_name);

    public static bool IsCompleteNormalTrigger(TRIGGER _option) => (User.me.tutorial.trigger >> (int)_option & 1) != 0;

    /// <summary>Tells the hints which lessons have been shown.</summary>
    public static void TriggerTutorialChangState()
    {
        for (int number = 0; number < TriggersWithState; number++)
        {
            bool shown = IsCompleteNormalTrigger((TRIGGER)number);
            TownState.Instance.SetValue(TownStateID.TUTORIAL_TRIGGER_1, shown, about: number);
            TownState.Instance.SetValue(TownStateID.TUTORIAL_TRIGGER_2, !shown, about: number);
        }
    }

    /// <summary>Unlike <see cref="Begin"/> it leaves popups, HUD, town actions and saving as they are.</summary>
    public void TriggerStart(TRIGGER trigger)
    {
        StopNudge();
        Town.ExitEditMode();
        LockTown(true);
        Town.camera.control_update = false;
        isPlay = advance = true;
        _playing = trigger;
        BlockActive(true);
        GameEvent.Publish(TRIGGER_TUTORIAL_START, (int)trigger);
    }

    public void TriggerEnd(TRIGGER trigger)
    {
        ResumeNudge();
        LockTown(false);
        Town.camera.control_update = true;
        isPlay = false;
        BlockActive(false);
        PlaySound("good_1");
        GameEvent.Publish(TRIGGER_TUTORIAL_END, (int)trigger);
    }

    /// <summary>How much an event counts for a subject of its kind.</summary>
    public static int CompareEvent(MissionData.SUBJECT subject, GameEvent @event) =>
        subject.target < 1 || subject.target == @event.id ? @event.count : 0;
}
