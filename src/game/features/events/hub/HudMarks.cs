using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The mark on the HUD's button of the hub. It is looked at when the HUD opens, and when the records or the day are new.</summary>
public class UIWidgetGameEvents : Component
{
    public Widget badge = null!;

    protected override void Start() => GameEvent.onPageCenterOpen
        .Merge(GameEvent.onPostLoadComplete).Merge(GameEvent.Receive(DAY_REFRESH, DAY_REFRESH_UTC).Select(_ => 0)).Subscribe(_ => CheckBadge()).AddTo(this);

    public void CheckBadge() => badge.Alpha = BadgeBuilder.Check("game_event") ? 1 : 0;
}

/// <summary>A button of the HUD with the picture of the theme that began last. It opens the list of the theme's buildings.</summary>
public class UIEventPopupButton : Component
{
    const int IconType = 7;

    /// <summary>The way to get buildings with which the list opens.</summary>
    public int index = 1;
    public Sprite icon = null!;

    Widget widget = null!;

    protected override void Awake()
    {
        widget = Get<Widget>()!;
        GameEvent.Receive(POPUP_EVENT_NEW_ITEM_CLOSE).Where(_ => Object.ActiveInTree).Subscribe(_ => Appear()).AddTo(this);
    }

    protected override void OnEnable() => Appear();
    protected override void OnDisable() => widget.Alpha = 0;

    void Appear()
    {
        Refresh();
        widget.Alpha = 1;
    }

    public void Refresh()
    {
        icon.Alpha = 0;
        var calendar = EventManager.Instace;
        calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        int theme = calendar.GetLatestActiveEvent();
        if (theme < 0 || GameDatabase.Instance.event_items.Find(item => item.event_id == theme && item.type == IconType) is not { } shown)
            return;
        icon.Alpha = 1;
        UIAtlasManager.Instance.Set(icon, AssetHelper.GetLastResource(shown.id));
    }

    public void OnOpenPopup()
    {
        UIPopupRoot.Instance.Open("town_news_item_list_new", index);
        widget.Alpha = 0;
    }
}
