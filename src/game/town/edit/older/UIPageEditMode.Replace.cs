using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// Exchanging what is in the hand for another building of its bundle. No selection offers it today.
public partial class UIPageEditMode
{
    public ReuseGrid replace_grid = null!;
    public Label replace_label = null!;

    TypedList<BuildingData> Candidates => field ??= new(replace_grid, UpdateReplaceGridItem);

    public void OnBuild()
    {
        if (SceneTown.done && selection.CanReplaceMode()) SetMode(ReplaceMode);
    }

    public void OnReplaceModeCancel() => SetMode(NormalMode);

    void OnModeBeginReplace()
    {
        widgets.build_layer.Active = false;
        Candidates.Show(GameDatabase.Instance.buildings.Where(CanReplace));
        replace_label.Text = Candidates.Items.Count == 0 ? Localization.Get("edit.replace.none") : "";
    }

    void OnModeEndReplace()
    {
        multi_mode = false;
        widgets.build_layer.Active = true;
    }

    // One with another footprint would reach into its neighbours.
    bool CanReplace(BuildingData other) => Held != null && other.view && new ShopOffer(other).Unlocked
        && selection.buildings.TrueForAll(held => held.data is { } data && other.id != data.id
            && other.bundle == data.bundle && other.category == data.category
            && (other.x, other.y, other.grid_mode, other.area) == (data.x, data.y, data.grid_mode, data.area)
            && BuildingHelper.GetLayer(other.category, other.sub_category) == held.TileLayer);

    static void UpdateReplaceGridItem(UIWidgetHelper cell, BuildingData data)
    {
        int stored = User.me.building.GetCount(data.id);
        var price = new ShopOffer(data).Price;
        cell.SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name)
            .SetImageColor("img_background", ColorPool.Instance.grade.list[data.grade - 1])
            .SetActive("wdg_price", stored < 1).SetPrice("wdg_price", price.type, price.count)
            .SetActive("wdg_storage", stored > 0).SetText("txt_storage_count", Figures.Count(stored))
            .SetActive("wdg_style", data.town_exp > 0).SetText("txt_style", Figures.Number(data.town_exp));
    }

    public void OnReplaceModeSelectItem(SceneObject cell)
    {
        if (Held == null) return;
        var data = Candidates.ItemOf(cell);
        var unit = new ShopOffer(data).Price;
        int lacking = Math.Max(0, selection.Count - User.me.building.GetCount(data.id));
        var total = new CostData(unit.type, unit.count * lacking);
        string question = lacking == 0 ? Localization.Get("edit.replace.ask")
            : Localization.Format("edit.replace.pay", AssetHelper.GetName((int)total.type), total.count);
        UIPopupMessageSystem.Set(Localization.Get("edit.replace"), null, question,
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () =>
            {
                if (Held == null || !AssetHelper.CheckCurrency(total)) return;
                if (lacking > 0) GameEvent.Use(total);
                ReplaceBuildingID(data.id);
            });
    }

    /// <summary>The old ones go into storage; stored copies of the new one are used up first.</summary>
    public void ReplaceBuildingID(int id)
    {
        if (Held == null) return;
        ExitGuestOnService();
        if (!selection.Landable()) selection.Back();
        User.me.building.AddCount(id, -Math.Min(selection.Count, User.me.building.GetCount(id)));
        foreach (var (old, count) in selection.buildings.CountBy(building => building.ID))
        {
            GameEvent.Publish(BUILDING_STORAGE, old, count);
            User.me.building.AddCount(old, count);
        }
        int style = -selection.buildings.Sum(building => building.data!.town_exp);
        foreach (var building in selection.buildings) building.Init(id, false);
        style += selection.buildings.Sum(building => building.data!.town_exp);
        GameEvent.Publish(style > 0 ? TOWN_EXP_OBTAIN : TOWN_EXP_LOSS, count: Math.Abs(style));
        GameSparksContents.Instance.item_book.Obtain(id, true);
        PutDown();
        SetMode(NormalMode);
    }
}
