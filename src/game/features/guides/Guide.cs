using System.Collections;
using Engine;
using R3;
using UI;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>Opens a page of help the first time that the player meets its subject.</summary>
public class Guide : Component
{
    public const string Popup = "town_guide", PagedPopup = "town_guide_popup";
    public const int LevelGuide = 1, ViewGuide = 16;

    /// <summary>Each is its bit in the player's record: the order is fixed.</summary>
    public enum OPTION
    {
        NONE = -1, LEVEL, AIRPORT, ROOM_SERVICE, MARKET, EXCHANGE, MINE, DECO, BROKEN, ANIMAL, LIMITED_BUILDING_FULL,
        BUILDING_SERVICE, GUIDE, BUILDING, VIEW,
    }

    public record ITEM(GameEvent.BEHAVIOUR behaviour, OPTION option, int popup);

    public readonly List<ITEM> list = [];

    /// <summary>Those that are due, and wait for a good moment.</summary>
    readonly HashSet<ITEM> _coming = [];

    protected override void Start()
    {
        TriggerSetting(GUIDE_LEVEL, OPTION.LEVEL, LevelGuide);
        TriggerSetting(GUIDE_AIRPORT, OPTION.AIRPORT, 2);
        TriggerSetting(GUIDE_ROOM_SERVICE, OPTION.ROOM_SERVICE, 3);
        TriggerSetting(GUIDE_MARKET, OPTION.MARKET, 4);
        TriggerSetting(GUIDE_EXCHANGE, OPTION.EXCHANGE, 5);
        TriggerSetting(GUIDE_MINE, OPTION.MINE, 6);
        TriggerSetting(GUIDE_DECO, OPTION.DECO, 7);
        TriggerSetting(GUIDE_BROKEN, OPTION.BROKEN, 8);
        TriggerSetting(GUIDE_ANIMAL, OPTION.ANIMAL, 9);
        TriggerSetting(GUIDE_LIMITED_BUILDING_FULL, OPTION.LIMITED_BUILDING_FULL, 10);
        TriggerSetting(GUIDE_BUILDING_SERVICE, OPTION.BUILDING_SERVICE, 11);
        TriggerSetting(GUIDE_TIP, OPTION.GUIDE, 12);
        TriggerSetting(GUIDE_BUILDING, OPTION.BUILDING, 26);
        TriggerSetting(GUIDE_VIEW, OPTION.VIEW, ViewGuide);
        GameEvent.Receive().Subscribe(Notice).AddTo(this);
    }

    static long BitOf(OPTION option) => 1L << (int)option;

    public static bool IsCompleteGuide(OPTION option) => User.me.tutorial.CheckGuide(BitOf(option));

    public void TriggerSetting(GameEvent.BEHAVIOUR behaviour, OPTION option, int popup)
    {
        if (!IsCompleteGuide(option)) list.Add(new(behaviour, option, popup));
    }

    void Notice(GameEvent happened)
    {
        foreach (var item in list)
        {
            if (item.behaviour != happened.behaviour || IsCompleteGuide(item.option)) continue;
            // A script that has asked for the guide waits for it already.
            if (Chapter.IsBlocking || !Flights.UnderWay) Open(item);
            else if (_coming.Add(item)) StartRoutine(OpenAfterLanding(item));
        }
    }

    // Whoever leaves the town before a guide has opened gets it at the next occasion.
    static void Open(ITEM item)
    {
        if (IsCompleteGuide(item.option)) return;
        User.me.tutorial.Guide |= BitOf(item.option);
        PopupOpen(item.popup);
    }

    static IEnumerator OpenAfterLanding(ITEM item)
    {
        yield return Flights.Landing();
        // Meanwhile a lesson may have begun. And a window would take a building out of the player's hand, or end the view that he frames.
        while (UIPopupRoot.Instance.IsOpen() || Chapter.IsOnStage || !SceneTown.done || SceneTown.Instance.EditMode
            || UIPageView.IsInUse && item.option != OPTION.VIEW) yield return null;
        Open(item);
    }

    /// <summary>The guide of the view leads back to the view.</summary>
    public static void PopupOpen(int id)
    {
        if (UIPopupRoot.Activate<UIPopupGuide>(Popup) is not { } popup) return;
        if (id == ViewGuide) popup.Open(id, false, () => UIPageManager.Instance.Open("view"));
        else popup.Open(id);
    }
}

/// <summary>The question mark of a screen (the template GuideButton).</summary>
public class UIGuideButton : Component
{
    public int guide;
    /// <summary>The id is one of the guides with pages.</summary>
    public bool paged;

    public void OnGuide()
    {
        if (paged) UIPopupRoot.Instance.Open(Guide.PagedPopup, guide);
        else Guide.PopupOpen(guide);
    }
}
