using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>The page on which a building from the shop or the storage is given its first place.</summary>
public partial class UIPageStore : UIPagePlacing
{
    /// <summary>Tiles from the middle of the view beyond which it follows a new building.</summary>
    const float InView = 5;

    public static readonly CAMERA_SETTING camera_setting = new();
    public static readonly TIME_OF_DAY time_of_day = new();
    /// <summary>What is being placed comes from the storage, out of the tab <see cref="storage_key"/>.</summary>
    public static bool isStorage;
    /// <summary>Empty for the normal storage.</summary>
    public static string storage_key = "";

    public COST cost = new();
    public SceneObject rotate_button = null!;
    /// <summary>Tells where the way back leads; the page for workshops has none.</summary>
    public Sprite? back_icon;
    public Label? end_label;

    Building? current;
    Vector2 last_install_position, last_install_offset;

    /// <summary>The view that one edit page leaves to the next.</summary>
    public class CAMERA_SETTING
    {
        public bool @lock;
        public Vector2 rotate;
        public float zoom;
        public bool hdr;
        /// <summary>A view has been captured.</summary>
        public bool modify;

        public void Capture() => (rotate, zoom, modify) = (View.rotaion.value, View.child.Position.Z, true);

        /// <summary>Brings back the captured view, unless the player has locked the camera.</summary>
        public void Restore()
        {
            if (@lock || !modify) return;
            View.Sleep();
            View.rotaion.value = rotate;
            View.rotaion.dirty = true;
            View.SetZoom(zoom);
        }
    }

    /// <summary>The hour by whose light the player edits, and the day's clock as the page found it.</summary>
    public class TIME_OF_DAY
    {
        public int index = -1;
        public bool old_run;
        public float old_value;
        public readonly int[] hours = [12, 19, 21];

        public void StopClock() =>
            (old_run, old_value, SceneTownTimeOfDay.Instance.run) = (SceneTownTimeOfDay.Instance.run, SceneTownTimeOfDay.value, false);

        /// <summary>Choosing the chosen hour again brings back that of the town.</summary>
        public void Choose(int hour) => index = hour == index ? -1 : hour;

        /// <summary>Sets the town's light, and shows the mark of the chosen hour alone.</summary>
        public void Show(SceneObject[] marks)
        {
            for (int i = 0; i < marks.Length; i++) marks[i].Active = i == index;
            SceneTownTimeOfDay.value = index >= 0 ? hours[index] : old_value;
        }
    }

    protected override Building? Held => current;
    protected override string LogType => "BUILDING_REBUILD";

    public override void Open()
    {
        base.Open();
        BackIconSetting();
        NameEnd("4 Cancel");
        last_install_position = last_install_offset = default;
        if (Selected != null) FindRoom(Selected);
        CheckBuildingSelect();
    }

    public override void Close()
    {
        base.Close();
        current = null;
    }

    /// <summary>A new building begins on a place where it can stand, and in sight.</summary>
    static void FindRoom(Building building)
    {
        RotateByLand(building);
        if (!building.Landable && building.data!.grid_mode && !BuildingHelper.GetLocationByMission(building.ID, out _))
        {
            if (!building.Placement.MoveToVacantTilePos(building)) Say("edit.no_room");
            building.Placement.CheckLandable(building);
        }
        KeepInView(building);
    }

    static void KeepInView(Building building)
    {
        var place = building.Object.WorldPosition;
        if (Vector3.Distance(place, View.root.WorldPosition) > InView) View.MoveTo2(place, .4f);
    }

    /// <summary>Once a copy stands, letting go of the next one cancels nothing.</summary>
    void NameEnd(string key)
    {
        if (end_label != null) end_label.Text = Localization.Get(key);
    }

    public void BackIconSetting() => UIAtlasManager.Instance.Set(back_icon, isStorage ? "icon_storage" : "icon_shop");

    public void CheckBuildingSelect()
    {
        current = Selected;
        if (current == null) return;
        if (TurnsWithLand) RotateByLand(current);
        ShowOverlays(current);
        UpdateCost();
        Refresh();
    }

    protected override void FollowSelection() => CheckBuildingSelect();
    protected override void Moved() => UpdateCost();

    // The town refuses another selection while a new building is in the hand.
    protected override void Tapped()
    {
        if (PressedGround) PutAtPointer();
        else Town.BuildingSelect(mouse_clicked_object, true, true);
    }

    protected override void Rest(Selectable pressed)
    {
        click_after += Time.Step;
        if (click_after <= LongPressSeconds || RefusesLongPress(pressed)) return;
        Town.BuildingSelect(pressed, true, true);
        temporary_select = SceneTown.objectSelected.Value == pressed;
    }

    public override void ButtonSetting()
    {
        if (current == null) return;
        Buttonable(ok_button, current.Landable);
        rotate_button.Active = CanRotate(current);
    }

    public override void OnRotate()
    {
        last_install_position = last_install_offset = default;
        base.OnRotate();
    }

    public override void OnCancel()
    {
        if (!isCurrent()) return;
        if (Selected != null && Selected.OnceLanded) Town.BuildingMoveCancel();
        Leave();
    }

    /// <summary>Puts away what is owned. What is new is only let go: it is not paid for, or has not left the storage.</summary>
    public void OnStorage()
    {
        if (current == null || !isCurrent()) return;
        if (!current.OnceLanded) OnCancel();
        else if (current.goWork != null && !current.goWork.CanStorage())
            Say(HoldsSomething ? "edit.holds" : "879 This building cannot be...");
        else PutAway(current);
    }

    static void PutAway(Building building)
    {
        var data = building.data!;
        if (building.goWork is BuildingWorkServiceBase service) service.SendGuestsAway();
        // The record knows it by the place where it stood.
        Town.BuildingMoveCancel();
        Town.BuildingStorage(data.id, false);
        GameEvent.Publish(GameEvent.BEHAVIOUR.TOWN_EXP_LOSS, count: data.town_exp);
        Town.SendEventBuildCount(data.category, data.sub_category, data.bundle);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_STORAGE, data.id, 1);
        GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SCORE_CALC);
        Leave();
        SoundManager2.Instance.Play("smash_1");
    }

    /// <summary>Back to where the building was chosen. The next choice appears where this one was.</summary>
    public virtual void OnBuild()
    {
        if (!SceneTown.done || !isCurrent()) return;
        var data = current != null ? current.data : null;
        if (current != null) SceneTown.build_position = current.Object.WorldPosition;
        Leave();
        if (!isStorage && data is { store_category: StoreTab.EventCategory }) UIPopupStore.OpenEvents();
        else if (UIPopupRoot.Instance.Open("town_shop") is not { } shop) return;
        else if (isStorage) shop.Send("GoStorage");
        else
        {
            shop.Send("SelectBuildingShop");
            if (data != null) shop.Send("SelectBuildingShopCategory", data.store_category);
            if (data is { store_category: not 1 }) shop.Send("SelectBuildingShopSubCategory", data.store_sub_category);
        }
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_OPEN, count: 1);
    }

    static bool FromNormalStorage => storage_key == "" || storage_key == TownGlobalSetting.Instance.special_building_storage.normal_propertie_id;
    static int Stored(int id) => FromNormalStorage ? User.me.building.GetCount(id) : User.me.building_storage.GetCount(storage_key, id);
}
