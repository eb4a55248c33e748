using Engine;
using TOWN;
using static KZMEvent;

namespace Game.Tests;

/// <summary>Seasonal events and the chapters of the story.</summary>
public sealed class Seasons : SmallTown
{
    [Fact]
    public void An_event_is_open_while_the_calendar_runs_it_and_its_popup_exists()
    {
        var ui = new SceneObject("ui") { Active = false };
        foreach (string popup in new[] { "town_event_12", "town_event_20", "town_event_25", "town_event_shop", "town_gold_discount_sale" })
            new SceneObject(popup) { Active = false }.SetParent(ui);
        ui.Add<UIPopupRoot>().layers = [ui];
        ui.Active = true;
        foreach (var (id, rank) in new[] { (1, 2), (3, 1), (9, 1), (18, 1) })
            EventManager.Instace.list.Add(new() { id = id, rank = rank, end = Clock.DateTimeUtc + 1 });

        // Without a length of its own a sale lasts six hours.
        NetEventFirebaseRemoteConfig.gold_discount_sale = new();
        var sale = GameSparksContents.Instance.purchase.gold_discount_sale;
        (sale.thresold, sale.time) = (1, Clock.date_time_now - 5 * TimeSpan.TicksPerHour);

        KZMEvent[] always = [DAILY, DAY_BUFF, NOTICE, DAILY_RENEW, EVENT_GAME];
        Assert.Equal([NEWBE, EVENT_20, EVENT_25, GOLD_DISCOUNT_SALE, EVENT_SHOP], Enum.GetValues<KZMEvent>().Except(always).Where(EventHelper.Check));
        Assert.All(always, kind => Assert.True(EventHelper.Check(kind)));
    }

    [Fact]
    public void A_daily_popup_returns_at_midnight()
    {
        long midnight = Clock.date_time_now / TimeSpan.TicksPerDay * TimeSpan.TicksPerDay;
        Preferences.Set("EVENT_5_check_oneday", midnight - 1);
        Preferences.Set("EVENT_27_check_oneday", midnight);
        Preferences.Set("EVENT_ISLAND_check_oneday", midnight);
        Assert.Equal([true, false, true], new[] { EVENT_5, EVENT_27, EVENT_ISLAND }.Select(kind => EventHelper.CheckOneday(kind)));
    }

    [Fact]
    public void The_welcome_week_is_not_offered_for_a_gift_that_holds_nothing()
    {
        Me.info.Rank = 10;
        Tables.special_packages = [new() { id = 240001 }];
        Assert.False(EventHelper.special.Check());
        Tables.special_packages = [new() { id = 240001, values = [new(10001, 2)] }];
        Assert.True(EventHelper.special.Check());
    }

    [Fact]
    public void A_mission_advances_its_own_step_and_that_unlocks_the_building_after_it()
    {
        Tables.chapter =
        [
            new() { id = 10001, behaviour = CHAPTER_BEHAVIOUR.TUTORIAL, target = 7 },
            new() { id = 20003, behaviour = CHAPTER_BEHAVIOUR.BUILDING_REPAIR, target = 50013 },
            new() { id = 20001, behaviour = CHAPTER_BEHAVIOUR.EVENT_TRIGGER, target = 4 },
            new() { id = 20002, behaviour = CHAPTER_BEHAVIOUR.MISSION, target = 7 },
        ];
        ChapterHelper.Build();
        ChapterHelper.Next(20001);
        Assert.False(ChapterHelper.CheckBuilding(50013));
        ChapterHelper.CompleteMission(7);
        Assert.Equal((true, 2, false), (ChapterHelper.CheckBuilding(50013), Me.chapter.GetIndex(20001), Me.chapter.Exists(10001)));
        ChapterHelper.FinishEventChapter(4);
        Assert.Equal(3, Me.chapter.GetIndex(20001));
    }
}
