using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>The bar of counters beside a page. It stays active while hidden, so that they go on counting.</summary>
public class UIPageTop : UIPageBase
{
    const int HeliportChapter = 950001, HeliportStep = 2;

    public Widget panel = null!, icon = null!;
    /// <summary>
    /// On the map's button: the mark for work that waits on the other map, and the sign of the heliport.
    /// </summary>
    public SceneObject badge = null!, heliport = null!;
    public SceneObject map_button = null!;
    public Sprite map_icon = null!;
    public SceneObject currency_detail = null!;
    public Callbacks open_event = new();

    public UIPageTop() => inactive_on_close = false;

    protected override void Start()
    {
        RefreshMapIcon();
        GameEvent.onLoadComplete.Subscribe(_ => RefreshMapIcon()).AddTo(this);
        // The plane of the other island may land while this one is looked at.
        Observable.Interval(TimeSpan.FromSeconds(.5)).Where(_ => SceneTown.done).Subscribe(_ => ShowBadge()).AddTo(this);
    }

    public override void Open()
    {
        base.Open();
        open_event.Run();
        // Nobody leaves the map with a building in the hand.
        map_button.Active = UIPageManager.Instance.Current == 0;
        ShowBadge();
        ShowHeliport();
    }

    /// <summary>What it has opened goes with it. The purse would take the next Escape from the window that has come up.</summary>
    public override void Close()
    {
        base.Close();
        OnCloseCurrenctDetail();
        if (UIWidgetToggleViewer.Instance != null) UIWidgetToggleViewer.Instance.Close();
    }

    void ShowBadge() => badge.Active = BadgeBuilder.Check("map");
    public void ShowHeliport() => heliport.Active = USER.User.me.chapter.GetIndex(HeliportChapter) > HeliportStep;
    public void RefreshMapIcon() => UIAtlasManager.Instance.Set(map_icon, "icon_map" + SceneTown.map_id);
    public void OnOpenCurrenctDetail() => currency_detail.Active = !currency_detail.Active;
    public void OnCloseCurrenctDetail() => currency_detail.Active = false;
    public void Show(bool shown) => panel.Alpha = shown ? 1 : 0;
    public void ShowRank(bool shown) => icon.Alpha = shown ? 1 : 0;
}

/// <summary>The chat beside the town. Fading hides it for a while; only <see cref="Close"/> means that the player has shut it.</summary>
public class UIPageChat : UIPageBase
{
    public static bool open;

    public SceneObject main = null!;

    public override void Open() => Slide(true);
    public override void Close() => Slide(false);
    public void FadeIn() => base.Open();
    public void FadeOut() => base.Close();

    void Slide(bool shown)
    {
        open = shown;
        if (shown) FadeIn();
        else FadeOut();
        TweenPosition.Begin(main, fade_time, shown ? Vector3.Zero : new(-500, 0, 0));
        if (main.Active) main.Send(shown ? "Open" : "Close");
    }
}

/// <summary>A page at the side of the town. It gives way as soon as the player picks something there.</summary>
public class UIPageResort : UIPageBase
{
    public override void Open()
    {
        TweenAlpha.Begin(Object, 0, 1);
        SceneTown.BuildingLandUnselect();
    }

    public void OnClose() => UIPageManager.Instance.Default();

    protected override void Update()
    {
        if (isCurrent() && SceneTown.objectSelected.Value != null) OnClose();
    }
}

/// <summary>A side page with a panel for each of its tabs, which are named with their numbers.</summary>
public class UIPageRight : UIPageResort
{
    public SceneObject[] popup = [];
    public Toggle[] tabs = [];

    TabbedPages Pages => field ??= new(popup, tabs);

    public override void Open()
    {
        base.Open();
        SelectTab(0);
    }

    public override void Close()
    {
        Pages.Close();
        base.Close();
    }

    public void SelectTab(int index) => Pages.Select(index);
    public void OnSelectTab(Toggle toggle) => Pages.Follow(toggle);
}

/// <summary>Folds the side menu of a page; all pages fold together.</summary>
public class UIPageSideMenu : Component
{
    public static bool open;

    public SceneObject on_icon = null!, off_icon = null!, menu = null!;

    protected override void OnEnable() => Refresh();

    public void Init() => Refresh();
    public void Refresh() => (on_icon.Active, menu.Active, off_icon.Active) = (open, open, !open);

    public void Go()
    {
        open = !open;
        Refresh();
    }
}
