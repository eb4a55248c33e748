using System.Numerics;
using Engine;
using R3;
using EVENT_DATA = GameSparksPhotoEvent.EVENT_DATA;
using PHOTO_DATA = GameSparksPhotoEvent.PHOTO_DATA;

namespace TOWN;

/// <summary>
/// The page of one photo contest: what the town has for it, the player's own picture, and one of somebody else.
/// </summary>
public partial class UIGamePhotoEvent : UIPopupGameEvents.UIPageItem
{
    const int OthersTab = 0, OwnTab = 1, DefaultTab = -1, GuideNumber = 14;
    const long Minute = TimeSpan.MillisecondsPerMinute, reload_interval = Minute;

    public int data_container_id;
    public UIWidgetHelper my_page = null!, other_page = null!, event_info_page = null!;
    /// <summary>Counts down to the next entry.</summary>
    public UIWidgetEventEnd refresh_end = null!;
    public Vector3 tooltip_offset = new(0, 60, 0);

    [Runtime] public int main_event_id;
    [Runtime] public EventManager.EVENT? main_event;
    [Runtime] public float event_deco_score;
    [Runtime] public TOP_SCORE_BUILDING top_score_building;
    [Runtime] public bool is_inited;

    /// <summary>When a picture of somebody else was last asked for, in epoch milliseconds.</summary>
    long prev_load_time;
    Collection? _theme;
    readonly List<ECS.Building> event_buildings = [];
    /// <summary>The other town, while only that has enough of the theme for a picture.</summary>
    int? _betterTown;

    /// <summary>The finest building of the theme that stands in the town.</summary>
    public readonly record struct TOP_SCORE_BUILDING(int id, int score, Vector3 position);

    static GameSparksPhotoEvent Contests => GameSparksContents.Instance.photo_event;
    static TownGlobalSetting.PHOTO_EVENT Tuning => TownGlobalSetting.Instance.photo_event;
    static long Now => SyncTimeControl.Instance.epoch_now;

    EVENT_DATA? State => Contests.GetEventData(data_container_id, main_event_id);
    PHOTO_DATA? Mine => State?.my_photo_data is { id: not "" } photo && photo.event_id == main_event_id ? photo : null;

    public static string SeenKey(int container) => "PHOTO_EVENT_" + container;
    public static string GetLocalFileID(int container, bool mine) => "PHOTO_EVENT_ID_" + (mine ? "MINE_" : "OTHER_") + container;
    public static string GetLocalVersionID(int container, bool mine) => "PHOTO_EVENT_VER_" + (mine ? "MINE_" : "OTHER_") + container;
    /// <summary>The shown picture has had its time, and there is another one.</summary>
    public static bool IsDue(EVENT_DATA state) => state.has_more && state.load_ts + Tuning.photo_change_interval * Minute < Now;

    /// <summary>What the hub finds this page and one of its tabs by.</summary>
    public string GetPopopPointName(int page) => $"{Object.Name}@{page}";

    public static void Reopen(string page)
    {
        if (UIPopupRoot.Activate<UIPopupGameEvents>("town_game_events") is { } hub) hub.FindAndOpen(page);
    }

    public override void Open(SceneObject root)
    {
        base.Open(root);
        Show(DefaultTab);
    }

    public override void OpenAndSelect(SceneObject root, int index)
    {
        base.Open(root);
        Show(index);
    }

    public override bool IsReplaced => Contests.GetActivedEventForIndex(data_container_id)?.id != main_event_id;

    /// <summary>A request is on its way.</summary>
    public override bool Esc() => Contests.GetState() != GameSparksItem.STATE.RUNNING;

    // The page hears of a sent picture although the hub is closed meanwhile.
    public override void Init()
    {
        if (is_inited) return;
        is_inited = true;
        UIPageCaptureEvent.OnComplete.Where(_ => UIPageCaptureEvent.MainEventID == main_event_id).Subscribe(Register).AddTo(this);
        // A linked face comes later than the name.
        GameEvent.onProfileManagerUpdate.Where(id => Object.ActiveInTree && _drawn?.Photo.id == id).Subscribe(_ => Renew()).AddTo(this);
    }

    public override void PreInitialization()
    {
        FindTargets();
        Contests.LOAD_MY_DATA(main_event_id, data_container_id, _ => BadgeBuilder.Check("game_event"), net_block: false);
    }

    void FindTargets()
    {
        if (Contests.GetActivedEventForIndex(data_container_id) is not { } found) return;
        main_event = found;
        main_event_id = found.id;
        _theme = Collection.OfThemes().FirstOrDefault(theme => theme.id == found.id);
    }

    public override void RefreshActiveEventEnd()
    {
        if (event_end != null) event_end.Object.Active = main_event != null;
    }

    public override void RefreshTime()
    {
        time_refreshed_time = Now;
        if (event_end != null && main_event != null) event_end.SetByEndTime(false, main_event.end, Localization.Get("903 Ends in"));
        RefreshJoinButton();
    }

    void Show(int tab)
    {
        Init();
        FindTargets();
        RefreshActiveEventEnd();
        ShowTab(null);
        CountScore();
        DrawPanel();
        if (State != null) OpenTab(tab);
        else Contests.LOAD_MY_DATA(main_event_id, data_container_id, state =>
        {
            if (!Object.ActiveInTree) return;
            RefreshTime();
            if (state != null) OpenTab(tab);
            else UIToast.Message(Localization.Get("net.no_answer"));
        }, net_block: true);
        Preferences.Set(SeenKey(data_container_id), main_event_id);
    }

    void OpenTab(int tab)
    {
        bool others = tab == OthersTab || tab != OwnTab && State?.my_photo_data != null;
        if (others) OpenPhotoPage();
        else OpenMyPhotoPage();
    }

    void CountScore()
    {
        event_deco_score = 0;
        top_score_building = default;
        BuildingHelper.GetEventBuildings(main_event_id, event_buildings);
        foreach (var entry in event_buildings)
        {
            var building = entry.script;
            if (building == null || building.data is not { } data) continue;
            event_deco_score += BuildingHelper.GetPhotoEventScore(data);
            if (top_score_building.score < data.town_exp) top_score_building = new(building.ID, data.town_exp, building.Object.WorldPosition);
        }
        _betterTown = null;
        if (event_deco_score >= Tuning.min_score_for_join) return;
        foreach (int map in Maps.Elsewhere)
        {
            float score = BuildingHelper.GetTownEventScore(main_event_id, map);
            if (score < Tuning.min_score_for_join) continue;
            _betterTown = map;
            event_deco_score = score;
        }
    }

    void DrawPanel()
    {
        if (_theme is { } theme)
            event_info_page.SetText("txt_name", theme.name).SetAtlasImage("img_icon", theme.Icon).SetText("txt_count", $"{theme.Have}/{theme.Total}")
                .SetText("txt_month", GameDatabase.Instance.language[theme.month]);
        event_info_page.SetImageFill("img_score_bar", Math.Clamp(event_deco_score / Tuning.min_score_for_join, 0, 1))
            .SetText("txt_score_bar", Figures.Progress((int)event_deco_score, (int)Tuning.min_score_for_join));
        RefreshTime();
    }

    long NextEntry => State?.my_photo_data is { } mine ? mine.ts + Tuning.photo_register_interval * Minute : 0;

    void RefreshJoinButton()
    {
        bool allowed = NextEntry < Now, rewarded = Contests.HasEventJoinReward(data_container_id, main_event_id);
        event_info_page.SetImageGray("img_button", !allowed || event_deco_score < Tuning.min_score_for_join)
            .SetActive("txt_button_label", allowed).SetActive("txt_button_sent", !allowed);
        DrawReward(event_info_page, rewarded ? Tuning.event_join_reward : null);
        refresh_end.Object.Active = !allowed;
        if (!allowed) refresh_end.SetByEndTimeString(true, StringUtility.toTime((int)((NextEntry - Now) / 1000)), Localization.Get("photo.next"));
    }

    /// <summary>The plus tells a gift on a button from a price.</summary>
    public static void DrawReward(UIWidgetHelper widgets, CostData? reward)
    {
        bool shown = reward is { type: not 0, count: > 0 };
        widgets.SetActive("wdg_reward", shown);
        if (shown) widgets.SetAtlasImage("img_reward_currency", AssetHelper.GetResource((int)reward!.type)).SetText("txt_reward_count", $"+{reward.count}");
    }

    /// <summary>Goes to the view in which the picture is framed.</summary>
    public void OnTakePhoto()
    {
        string? refusal = NextEntry >= Now ? "705 Not yet." : event_deco_score < Tuning.min_score_for_join ? "1730 Place more event..." : null;
        if (refusal != null)
        {
            UIToast.Message(Localization.Get(refusal));
            return;
        }
        if (_betterTown is { } town)
        {
            Maps.AskToGo(town);
            return;
        }
        if (top_score_building.id != 0 && top_score_building.position != default) SceneTown.Instance.camera.MoveTo2(top_score_building.position, 0);
        ClosePopup();
        UIPageManager.Instance.Object.GetBelow<UIPageCenter>(inactive: true)!.OnEventViewMode(new UIPageCaptureEvent.CAPTURE_DATA(
            main_event_id, data_container_id, GetLocalFileID(data_container_id, mine: true), GetPopopPointName(OwnTab)));
    }

    void Register(List<int>? tags)
    {
        if (tags == null)
        {
            Reopen(GetPopopPointName(OwnTab));
            return;
        }
        // The next contest may take the page before the answer comes.
        int contest = main_event_id;
        bool rewarded = Contests.HasEventJoinReward(data_container_id, contest);
        Contests.REGISTER_PHOTO(contest, data_container_id, tags, entered =>
        {
            if (entered != null)
            {
                Reopen(GetPopopPointName(OwnTab));
                GameEvent.Publish(GameEvent.BEHAVIOUR.PHOTO_EVENT_JOIN, count: 1);
                if (rewarded) PayEntry(contest);
                return;
            }
            UIToast.Message(Localization.Get("net.no_answer"));
            // Only the answer may have been lost.
            Contests.LOAD_MY_DATA(main_event_id, data_container_id, _ => Reopen(GetPopopPointName(OwnTab)), net_block: true);
        });
    }

    void PayEntry(int contest)
    {
        var reward = Tuning.event_join_reward;
        Pay(reward);
        GameSparksPhotoEvent.ReceiptEntry(contest);
        if (MissionRewards.IsCash((int)reward.type)) Cash.Gain(reward.count, "사진찍기이벤트 첫참여보상", this).AddString("id", "").Send(immediate: true);
    }

    static void Pay(CostData reward)
    {
        GameEvent.Obtain((int)reward.type, reward.count);
        UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).Add(reward.type, reward.count).Open(true);
    }

    public void ViewCollection()
    {
        ClosePopup();
        if (UIPopupRoot.Activate<UIPopupShop>("town_shop") is not { } shop) return;
        shop.Open();
        shop.GoItemBook(main_event_id);
    }

    public void OnGuide()
    {
        UIWidgetEventMainBuildingIcon.SetEventID(main_event_id);
        UIPopupRoot.Instance.Open("town_guide_popup", GuideNumber);
    }

    public void OnTooltipForCount(SceneObject counter)
    {
        string? text = counter.Name.Trim().Split('_') switch
        {
            [_, .., "score"] => "1719 Likes",
            [_, .., "visit"] => "977 Visits",
            [_, .., "view"] => "1803 Views",
            _ => null,
        };
        if (text != null) UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get(text)).End().Show(counter, tooltip_offset);
    }
}

/// <summary>The button of a photo contest has the name of its theme.</summary>
public class UIGamePhotoEventButton : UIGamEventButton
{
    public int data_container_id;

    public override void Init()
    {
        base.Init();
        if (GameSparksContents.Instance.photo_event.GetActivedEventForIndex(data_container_id) is not { } contest) return;
        string name = Collection.OfThemes().FirstOrDefault(theme => theme.id == contest.id)?.name ?? "";
        Widgets.SetText("txt_name", name).SetText("txt_name2", name);
    }
}
