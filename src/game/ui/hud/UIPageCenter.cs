using System.Numerics;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using Widget = Engine.Widget;

namespace TOWN;

/// <summary>The page over the player's own town: it turns a press into a tap, a drag or a long press, and shows what has been unlocked.</summary>
public partial class UIPageCenter : UIPageInput
{
    const float GaugeFrom = .15f;
    public const int ViewModeLevel = 7;

    /// <summary>Widgets that the story unlocks.</summary>
    [Record]
    public class WIDGET
    {
        public int Index;
        public Widget[] widgets = [];
    }

    [Record]
    public class LEVEL_WIDGET
    {
        public int level;
        public Widget[] widgets = [];
    }

    /// <summary>A button that is there while its event runs.</summary>
    [Record]
    public class EVENT
    {
        public KZMEvent type;
        public SceneObject main = null!;
    }

    /// <summary>The ring that fills around a held pointer.</summary>
    [Record]
    public class LONGPRESS
    {
        public SceneObject main = null!;
        public Sprite slider = null!;

        public void Show(Vector3 pixel, float amount)
        {
            main.Active = true;
            main.WorldPosition = UIPosition.Instance.pivot.ToWorld(UITools.GetPosition(pixel));
            slider.Amount = amount;
        }

        public void Hide()
        {
            if (main != null) main.Active = false;
        }
    }

    // Filled by the UIHudGate of each widget.
    public List<WIDGET> widgets = [];
    public List<LEVEL_WIDGET> level_widgets = [];
    public List<EVENT> event_widgets = [];
    public UIWidgetQuickButtons quick = null!;
    public LONGPRESS long_press = new();
    public BUFF buff = new();
    /// <summary>The pointers that a reminder shows over the buttons; pressing the button hides them.</summary>
    public SceneObject? build_tutorial, store_tutorial, side_menu_tutorial, mission_list_tutorial, view_tutorial;
    /// <summary>The button of the day's offer.</summary>
    public SceneObject? time_sale;
    public SceneObject build_button = null!, view_new_object = null!;

    readonly List<RayHit> _hits = [];

    static bool Own => User.current.own;
    static Selectable? Selection => SceneTown.objectSelected.Value;

    protected override void Awake()
    {
        foreach (var gate in Object.GetAllBelow<UIHudGate>(inactive: true)) gate.EnterInto(this);
        GameEvent.Receive(RANK_UP).Subscribe(up => OnLevel(up.id)).AddTo(this);
        GameEvent.Receive(BUFF_ACTIVE, BUFF_DEACTIVE, BUFF_UPDATE).Subscribe(_ => CloseBuffUI()).AddTo(this);
        GameEvent.Receive(CENTER_WIDGET_ACTIVE).Subscribe(_ => ShowWidget()).AddTo(this);
        GameEvent.Receive(CENTER_EVENT_WIDGET_ACTIVE).Subscribe(_ => ShowEventPackageWidget()).AddTo(this);
        GameEvent.onLoadComplete.Merge(GameEvent.onPostLoadComplete).Subscribe(_ => ShowEventPackageWidget())
            .AddTo(this);
    }

    void OnLevel(int level)
    {
        ShowLevelWidget(level);
        if (level == ViewModeLevel) view_new_object.Active = true;
    }

    public override void Open()
    {
        base.Open();
        if (UIPageChat.open) UIPageManager.Instance.OpenChat(false);
        if (SceneTown.Instance != null)
        {
            // The view stays as the player has turned it, and a glide that code has begun goes on.
            if (!View.tween_moving) View.Sleep();
            View.SetActiveEditCamera(false);
        }
        SceneTownUI.onOpenPopup = null;
        ShowWidget();
        ShowLevelWidget(UserHelper.GetRank());
        ShowEventPackageWidget();
        CloseBuffUI();
        GameEvent.onPageCenterOpen.OnNext(0);
    }

    public override void Close()
    {
        if (UIPageChat.open) UIPageManager.Instance.CloseChat(true);
        long_press.Hide();
        CloseBuffUI();
        base.Close();
    }

    public override void Esc()
    {
        if (UIPageChat.open) UIPageManager.Instance.CloseChat(false);
        else UIPopupMessageSystem.Set(Localization.Get("698 Quit"), null, Localization.Get("465 Leave the island for now?..."),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL,
            Window.Close);
    }

    public void ShowWidget()
    {
        foreach (var group in widgets) Show(group.widgets, User.me.widget.Exists(group.Index));
    }

    public void ShowLevelWidget(int level)
    {
        foreach (var group in level_widgets) Show(group.widgets, level >= group.level);
    }

    static void Show(Widget[] group, bool shown)
    {
        foreach (var widget in group) widget.Alpha = shown ? 1 : 0;
    }

    public void ShowEventPackageWidget()
    {
        foreach (var button in event_widgets) button.main.Active = EventHelper.Check(button.type);
        // Asking opens the day's offer, which should not run out behind a loading screen.
        if (time_sale != null)
            time_sale.Active = Own && SceneTown.done && GameSparksContents.Instance.purchase.CheckTimeSalePackage();
    }

    public override void Reset()
    {
        in_touch = false;
        dragged = false;
        temporary_select = false;
        click_after = 0;
        long_press.Hide();
    }

    public override bool Tick(bool point_on_ui)
    {
        if (Own || !isCurrent()) return base.Tick(point_on_ui);
        UIPageManager.Instance.Default();
        return false;
    }

    protected override bool Press()
    {
        if (Selection != null) SceneTown.BuildingLandUnselect();
        var town = SceneTown.Instance;
        mouse_clicked_object = town.tutorialSelectId < 1 ? Raycast(town.PointerRay, pickMask, out _) : TutorialTarget(town);
        return true;
    }

    // It may stand behind something else.
    Selectable? TutorialTarget(SceneTown town)
    {
        _hits.Clear();
        Physics.CastAll(town.PointerRay, _hits, pickMask);
        return _hits.Select(hit => town.BuildingFromObject(hit.Object)).FirstOrDefault(hit => hit is BuildingBase && hit.ID == town.tutorialSelectId);
    }

    protected override bool Hold()
    {
        if (FollowPress())
        {
            long_press.Hide();
            if (Selection != null) SceneTown.BuildingLandUnselect();
            return false;
        }
        if (dragged || temporary_select || !Own || mouse_clicked_object == null) return false;
        click_after += Time.Step;
        if (click_after > LongPressSeconds) return PickUp(mouse_clicked_object);
        if (click_after > GaugeFrom && mouse_clicked_object.LongPress) long_press.Show(InputControl.GetPosition(), click_after / LongPressSeconds);
        return false;
    }

    bool PickUp(Selectable pressed)
    {
        long_press.Hide();
        if (RefusesLongPress(pressed)) return true;
        SceneTown.Instance.Pick(true);
        if (Selection != pressed) return true;
        temporary_select = true;
        return false;
    }

    protected override bool Release()
    {
        if (dragged)
        {
            if (Selection == null) return false;
            SceneTown.BuildingLandUnselect();
            return true;
        }
        if (Selection != null && Selection != mouse_clicked_object) SceneTown.BuildingLandUnselect();
        if (!temporary_select && Own) SceneTown.Instance.Pick(false);
        return true;
    }
}
