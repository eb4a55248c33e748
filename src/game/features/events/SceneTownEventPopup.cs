using System.Collections;
using Engine;
using R3;
using USER;
using static KZMEvent;

namespace TOWN;

/// <summary>
/// Shows the popups of events one after the other, each once the player has closed the last. Of what opens with the town, unasked, rewards
/// come always, and of all news one window a day: that which has not greeted the player for the longest time.
/// </summary>
public class SceneTownEventPopup : Component
{
    const float NoticeDelay = 1.3f, WaySeconds = 4;
    const int NoticeLevel = 4;
    const string Gifts = "retention_reward";
    const string GiftsGreeted = "gifts_greeted", NewsGreeted = "news_greeted";

    /// <summary>Where it is noted when the day's gift and some news last greeted the player.</summary>
    public static readonly string[] Greetings = [GiftsGreeted, NewsGreeted];
    /// <summary>Noted instead of a day, it keeps a greeting away for good.</summary>
    public const long Always = int.MaxValue;

    static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;
    static SyncTimeControl Clock => SyncTimeControl.Calendar;
    static long Today => Clock.date_time_now / TimeSpan.TicksPerDay;
    /// <summary>Another one from each midnight on that brings a gift: the game's for the first week's board, that of UTC for the fortnight's.</summary>
    static long GiftDay => Today + Clock.DateTimeUtc / TimeSpan.TicksPerDay;

    static bool HasGreeted(string greeting, long day) => Preferences.Long(greeting) is var last && (last == day || last == Always);

    /// <summary>The windows that open one after the other.</summary>
    static Routine? _windows;

    /// <summary>One of them is open, or the next one is about to be.</summary>
    public static bool IsShowing => _windows is { Ended: false };

    protected override void Start()
    {
        GameEvent.onOpenEventPopup.Subscribe(request =>
        {
            _windows?.Stop();
            _windows = StartRoutine(StartOpenPopup(request));
        }).AddTo(this);
        // Whoever lets a window lead him somewhere is not to meet the next one on the way. The gift comes when he is there.
        Broker.Receive<MissionData.SUBJECT>().Subscribe(_ =>
        {
            _windows?.Stop();
            AwaitGift(rest: WaySeconds);
        }).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ =>
        {
            EventHelper.special.ActiveAfterCheck();
            // The windows of the game's start bring it too, but open neither for a beginner nor on the way home from another town.
            if (UserHelper.GetRank() < Chapter.StartPopupsLevel || Chapter.Instance.initialize) AwaitGift();
        }).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(_ => EventHelper.special.ActiveAfterCheck()).AddTo(this);
    }

    // The game may have stood open behind another window since the reminder was set.
    protected override void OnFocus(bool focused)
    {
        if (focused) AwaitGift();
    }

    void AwaitGift(float rest = 0)
    {
        StopRoutine(nameof(GiveOnceFree));
        if (TownReminders.WaitingGift != null) StartRoutine(nameof(GiveOnceFree), rest);
    }

    IEnumerator GiveOnceFree(float rest)
    {
        yield return rest;
        while (!Quiet.MayOpen || IsShowing) yield return null;
        if (TownReminders.WaitingGift != null) GiveRetentionReward();
    }

    public IEnumerator StartOpenPopup(GameEvent.EVENT_POPUP request)
    {
        var due = (request.types ?? []).Where(kind => IsDue(kind, request.check_reward)).ToList();
        foreach (var kind in due)
        {
            if (request.check_reward && !Pays(kind)) continue;
            if (kind == EVENT_GAME) Preferences.Set(GiftsGreeted, GiftDay);
            if (OpenPopup(kind) is not { } popup) continue;
            yield return WaitForClose(popup);
            // It may have led him to a picture or to a building that he places.
            if (Quiet.IsFree) continue;
            AwaitGift();
            yield break;
        }
        if (!request.check_reward || HasGreeted(NewsGreeted, Today)) yield break;
        var news = GreetTheme() ?? due.Where(kind => !Pays(kind) && MayGreet(kind))
            .OrderBy(kind => Preferences.Long(GreetedKey(kind))).Select(Greet).FirstOrDefault(popup => popup != null);
        if (news == null) yield break;
        Preferences.Set(NewsGreeted, Today);
        yield return WaitForClose(news);
    }

    SceneObject? Greet(KZMEvent kind)
    {
        Preferences.Set(GreetedKey(kind), Today);
        return OpenPopup(kind);
    }

    /// <summary>There is something to be collected behind it today.</summary>
    static bool Pays(KZMEvent kind) => kind switch
    {
        EVENT_GAME => !HasGreeted(GiftsGreeted, GiftDay) && (BadgeBuilder.Check("attendance_new") || BadgeBuilder.Check("attendance_renew")),
        EVENT_ISLAND => EventSquare.IsOver,
        NEWBE or DAILY_RENEW or RETURN or RETENTION_REWARD => true,
        _ => false,
    };

    static IEnumerator WaitForClose(SceneObject? popup)
    {
        if (popup == null) yield break;
        // A new level may be celebrated as soon as the player has closed it, and comes first.
        do yield return null;
        while (popup != null && popup.Active || UIPopupRoot.Instance.IsOpen());
    }

    /// <summary>A theme that the player has not seen yet is told of first.</summary>
    static SceneObject? GreetTheme()
    {
        const string Theme = "theme_greeted";
        EventManager.Instace.SetActive(Clock.DateTimeUtc, UserHelper.GetRank());
        int theme = EventManager.Instace.GetLatestActiveMainEvent();
        if (theme < 0 || Preferences.Int(Theme) == theme) return null;
        Preferences.Set(Theme, theme);
        return Open("town_open_event");
    }

    bool IsDue(KZMEvent kind, bool check_reward) =>
        CheckEvent(kind) && CheckOneday(kind) && !(check_reward && CheckEventReward(kind));

    public bool CheckEvent(KZMEvent kind) => EventHelper.Check(kind);
    public bool CheckOneday(KZMEvent kind) => EventHelper.CheckOneday(kind);
    public bool CheckEventReward(KZMEvent kind) => EventHelper.CheckReward(kind);
    public int GetTotalRewardCount(KZMEvent kind) => kind is DAILY or NEWBE or EVENT_1 ? EventHelper.GetTotalRewardCount(kind) : 0;

    static string GreetedKey(KZMEvent kind) => $"{kind}_greeted";

    static bool MayGreet(KZMEvent kind) => kind switch
    {
        EVENT_GAME => false,
        EVENT_SHOP => BadgeBuilder.Check("event_shop"),
        _ => true,
    };

    /// <returns>The popup that has been opened; null when there is none.</returns>
    public SceneObject? OpenPopup(KZMEvent kind)
    {
        switch (kind)
        {
            case NEWBE: return BadgeBuilder.Check("attendance_new") ? Open("town_game_events", "OpenAndSelect", 0) : null;
            case DAILY_RENEW: return BadgeBuilder.Check("attendance_renew") ? Open("town_game_events", "OpenAndSelect", 1) : null;
            case EVENT_GAME: return Open("town_game_events");
            case RETURN: return Open("town_check_user", "Open", kind);
            case DAILY: return Open("town_check_daily2");
            case PLAY_TIME: return Open("town_play_time_reward");
            case DAY_BUFF: return Open("town_burning_event");
            case TIME_SALE_PKG: return Shop.CheckTimeSalePackage() ? Open("town_package_time_sale") : null;
            case EVENT_NOTICE: return Open("town_event_notice", "Open", kind);
            case SOCIAL_WARNING: return Open("town_social_warning_message");
            case EVENT_26: return Open("town_event_starfall");
            case EVENT_ISLAND: return OpenIsland();
            case RETENTION_REWARD: return GiveRetentionReward();
            case EVENT_FACEBOOK: return Open("town_event_facebook");
            case NOTICE:
                if (UserHelper.GetRank() > NoticeLevel) Tweens.After(NoticeDelay, OpenNoticePopup).For(Object);
                return null;
            case EVENT_SHOP: return UIPopupEventShop.OpenAtNews();
            case EVENT_WEEKLY or >= EVENT_1 and <= EVENT_27 when $"{kind}".StartsWith("EVENT_"):
                return Open($"town_{kind}".ToLowerInvariant());
            default: return null;
        }
    }

    static SceneObject? Open(string name, string message = "Open", params ReadOnlySpan<object?> arguments)
    {
        if (UIPopupRoot.Instance.Find(name) is not { } popup) return null;
        popup.Active = true;
        popup.Send(message, arguments);
        return popup;
    }

    // After the event, its settlement; during it, the announcement, once a day.
    static SceneObject? OpenIsland()
    {
        if (EventSquare.Stage == null) return null;
        if (EventSquare.IsOver) return Open("town_event_reward");
        return EventHelper.CheckOneday(EVENT_ISLAND, Clock.date_time_now) ? Open("town_event_1st", "Open", true) : null;
    }

    /// <summary>The gift that a reminder has promised for this hour.</summary>
    SceneObject? GiveRetentionReward()
    {
        if (TownReminders.WaitingGift is not { } gift)
        {
            Preferences.Delete(Gifts);
            return null;
        }
        // The record remembers what was taken, and is saved together with the gift. Preferences reach the disk at another time.
        User.me.play_time.SetTakenGift(gift.GetNumberOrDefault("start"));
        int id = gift.GetIntOrDefault("id"), count = gift.GetIntOrDefault("count");
        return UIPopupReward.Popup().SetTitle(Localization.Get("1591 Thanks for coming back")).Add(id, count).SetComplete(() =>
        {
            GameEvent.Publish(GameEvent.BEHAVIOUR.APP_RATE_US_CHECK);
            if (MissionRewards.IsCash(id)) MissionRewards.LogCash("접속 푸쉬 보상", count, this);
        }).Open(false).Object;
    }

    /// <summary>The notice board, once a day.</summary>
    public void OpenNoticePopup()
    {
        if (new DateTime(Preferences.Long($"{NOTICE}")).Date != Time.LocalNow.Date) Open("town_notice");
    }
}
