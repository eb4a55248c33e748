using System.Text.Json;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The shortcuts to the town's special buildings, behind one button of the HUD, in an order that the player can change.</summary>
public class UIWidgetQuickButtons : Component
{
    const int Unlisted = 1_000_000;
    /// <summary>So few keep their order.</summary>
    const int FewButtons = 6;
    const string NoticeKey = "building_upgrade_notice_list";

    /// <summary>The upgrades that the player has looked at, which light no mark any more.</summary>
    public static readonly List<string> building_upgrade_notice_list = [];

    public UIHudGroup group = null!;
    /// <summary>The parent of the buttons.</summary>
    public SceneObject grid = null!;
    public SceneObject edit_button = null!, edit_confirm_button = null!;

    List<QUICK> buttons = [], sorted_buttons = [];
    QUICK? selected_object;
    bool isEdit;

    public bool isOpen => group.IsOpen;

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
        BackKey.Handlers.Insert(0, PassesBackKey);       // before the group's, which folds the card
        group.Folded += OnEditConfirm;
    }

    protected override void OnDestroy() => BackKey.Handlers.Remove(PassesBackKey);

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

    void Batch()
    {
        foreach (var button in buttons)
        {
            button.Object.Active = sorted_buttons.Contains(button);
            button.Object.KillTweens();
            button.focus.Active = selected_object != null && button != selected_object;
            button.SetTweenActive(isEdit);
        }
        for (int i = 0; i < sorted_buttons.Count; i++) sorted_buttons[i].Object.SiblingIndex = i;
        group.Gather();
        group.Stays = isEdit;
        edit_button.Active = sorted_buttons.Count > FewButtons && !isEdit;
        edit_confirm_button.Active = isEdit;
    }

    void Edit(bool editing)
    {
        isEdit = editing;
        selected_object = null;
        Refresh();
    }

    public void OnSlide() => group.OnTap();
    public void OnForceSlideOpen() => group.Unfold();
    public void OnEditEnter() => Edit(true);
    public void OnEditConfirm() => Edit(false);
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
        var (from, to) = (one.Object.Position, other.Object.Position);
        var (p, q) = (sorted_buttons.IndexOf(one), sorted_buttons.IndexOf(other));
        (sorted_buttons[p], sorted_buttons[q], selected_object) = (other, one, null);
        Preferences.Set(OrderKey, string.Join(',', sorted_buttons.Select(button => button.key)));
        Batch();
        (one.Object.Position, other.Object.Position) = (from, to);
        one.Object.MoveLocalTo(to, .5f);
        other.Object.MoveLocalTo(from, .5f);
    }
}
