using System.Numerics;
using System.Text.Json;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The strip of shortcuts to the town's special buildings: six at first, all when unfolded, in an order that the player can change.</summary>
public class UIWidgetQuickButtons : Component
{
    const int First = 6, Unlisted = 1_000_000;
    const float StepX = 80, StepY = 112;
    /// <summary>What stands at the right of the strip, and at the left of its higher rows.</summary>
    const float RightCorner = 362, Missions = 290;
    const float MenuMargin = 42, MenuGap = 18;
    const string NoticeKey = "building_upgrade_notice_list";

    /// <summary>The upgrades that the player has looked at, which light no mark any more.</summary>
    public static readonly List<string> building_upgrade_notice_list = [];

    /// <summary>The parent of the buttons, and that of the controls at the strip's end.</summary>
    public SceneObject grid = null!, controls = null!;
    public SceneObject open_button = null!, edit_button = null!, edit_confirm_button = null!;
    public Sprite open_arrow = null!;
    /// <summary>The parent of the buttons in the lower left corner, which the strip's lowest row leaves room for.</summary>
    public SceneObject menu = null!;

    List<QUICK> buttons = [], sorted_buttons = [];
    QUICK? selected_object;
    bool isEdit;

    public bool isOpen { get; private set; }

    static string OrderKey => $"QUICKSLOT_{SceneTown.map_id}";

    public static bool HasBuildingUpgradeNotice(string value) => building_upgrade_notice_list.Contains(value);
    public static void AddBuildingUpgradeNoticeList(string value) => building_upgrade_notice_list.AddOnce(value);
    public static void SaveBuildingUpgradeNoticeList() => Preferences.Set(NoticeKey, JsonSerializer.Serialize(building_upgrade_notice_list));

    public static void LoadBuildingUpgradeNoticeList()
    {
        building_upgrade_notice_list.Clear();
        building_upgrade_notice_list.AddRange(JsonSerializer.Deserialize<List<string>>(Preferences.Text(NoticeKey, "[]")) ?? []);
    }

    public static string GetFactoryBuildingSaveValue(BuildingData data) => $"{data.id}_{USER.User.me.building_upgrade.GetUpgrade(data.id)?.GetIndex()}";

    public static string GetServiceBuildingSaveValue(BuildingWorkServiceBuilding work) =>
        $"{work.building.Index}_{work.upgrade_data?.step}_{(int)work.state - 1}";

    protected override void Awake()
    {
        LoadBuildingUpgradeNoticeList();
        buttons = grid.GetAllBelow<QUICK>(inactive: true);
        GameEvent.Receive(RANK_UP, BUILDING_COMPLETE).Subscribe(_ => Refresh()).AddTo(this);
        GameEvent.Receive(GOODS_OBTAIN, GOODS_USE, GOLD_USE, POPUP_BUILDING_UPGRADE_CLOSE).Subscribe(_ => SetNotice()).AddTo(this);
        GameEvent.Receive(FISHING_COMPLETE, HELIPORT_STATE_CHANGE, GUEST_REQUEST_ADD, GUEST_KICK).DelayFrame(1)
            .Subscribe(_ => Watch()).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ => Refresh()).AddTo(this);
        GameEvent.onPageCenterOpen.Subscribe(_ => OnEditConfirm()).AddTo(this);
        Observable.Interval(TimeSpan.FromSeconds(.5)).Subscribe(_ => Watch()).AddTo(this);
        BackKey.Handlers.Add(PassesBackKey);
        Screen.Resized += Batch;
    }

    protected override void OnDestroy()
    {
        BackKey.Handlers.Remove(PassesBackKey);
        Screen.Resized -= Batch;
    }

    bool PassesBackKey()
    {
        if (!isEdit) return true;
        OnEditConfirm();
        return false;
    }

    void Watch()
    {
        if (isEdit || !SceneTown.done) return;
        foreach (var button in sorted_buttons) button.Watch();
    }

    void SetNotice()
    {
        foreach (var button in sorted_buttons) button.notice.Active = !isEdit && button.NeedsPlayer();
    }

    void Refresh()
    {
        var order = StringUtility.ConvertToIntArray(Preferences.Text(OrderKey));
        sorted_buttons = [.. buttons.Where(button => SceneTown.Instance != null && SceneTown.owner && button.Find())
            .OrderBy(button => order.IndexOf(button.key) is >= 0 and var place ? place : button.key + Unlisted)];
        Batch();
        SetNotice();
    }

    // Also for the buttons that are still locked.
    float MenuWidth => MenuMargin + menu.Children.Sum(button => button.Get<Widget>()!.Width + MenuGap);

    // A narrow window has room for six only in two rows.
    static int RoomBeside(float left) => Math.Clamp((int)((UITools.Width - RightCorner - left) / StepX), 1, First);

    Vector3 PlaceOf(int index)
    {
        int lowest = RoomBeside(MenuWidth), higher = RoomBeside(Missions);
        var (column, row) = index < lowest ? (index, 0) : ((index - lowest) % higher, 1 + (index - lowest) / higher);
        return new(-StepX * column, StepY * row, 0);
    }

    void Batch()
    {
        foreach (var button in buttons)
        {
            int index = sorted_buttons.IndexOf(button);
            button.Object.Active = index >= 0 && (isOpen || index < First);
            button.Object.KillTweens();
            button.Object.Position = PlaceOf(Math.Max(0, index));
            button.focus.Active = selected_object != null && button != selected_object;
            button.SetTweenActive(isEdit);
        }
        bool more = sorted_buttons.Count > First;
        controls.Position = new(-StepX * RoomBeside(MenuWidth) + 20, 0, 0);
        open_button.Active = more && !isEdit;
        edit_button.Active = more && !isEdit && isOpen;
        edit_confirm_button.Active = isEdit;
        open_arrow.Object.Angles = new(0, 0, isOpen ? -90 : 90);
    }

    void SetState(bool open, bool editing)
    {
        isOpen = open;
        isEdit = editing;
        selected_object = null;
        Refresh();
    }

    public void OnSlide() => SetState(!isOpen, false);
    public void OnForceSlideOpen() => SetState(true, false);
    public void OnEditEnter() => SetState(true, true);
    public void OnEditConfirm() => SetState(isOpen, false);
    /// <summary>Each swap has been saved already.</summary>
    public void OnEditCancel() => OnEditConfirm();

    /// <summary>While the order is being changed, two taps swap their buttons.</summary>
    public void OnSelect(QUICK button)
    {
        if (!isEdit) button.Act();
        else if (selected_object != null) Swap(selected_object, button);
        else Pick(button);
    }

    void Pick(QUICK button)
    {
        selected_object = button;
        Batch();
    }

    void Swap(QUICK one, QUICK other)
    {
        var (p, q) = (sorted_buttons.IndexOf(one), sorted_buttons.IndexOf(other));
        (sorted_buttons[p], sorted_buttons[q], selected_object) = (other, one, null);
        Preferences.Set(OrderKey, string.Join(',', sorted_buttons.Select(button => button.key)));
        Batch();
        (one.Object.Position, other.Object.Position) = (PlaceOf(p), PlaceOf(q));
        one.Object.MoveLocalTo(PlaceOf(q), .5f);
        other.Object.MoveLocalTo(PlaceOf(p), .5f);
    }
}
