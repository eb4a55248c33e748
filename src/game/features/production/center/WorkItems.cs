using Engine;

namespace TOWN.PRODUCT_MANAGER;

/// <summary>How a row's sort buttons unfold.</summary>
[Record]
public class SortConfigs
{
    public float sort_swap_position_duration = .25f;
    public float sort_open_background_duration = .25f, sort_open_background_width = 520;
    public float sort_open_buttons_duration = .15f;
    public Ease sort_open_buttons_curve = Ease.InSine;
}

/// <summary>A building's line in the work center.</summary>
public abstract class WorkItem : Component
{
    /// <summary>Its children are the places of the shelf, or the slots.</summary>
    public SceneObject slot = null!;
    /// <summary>-1 while it shows no building.</summary>
    [Runtime] public long Builiding_Index = -1;

    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();

    protected void ShowBuilding(BuildingWorkFactoryBase work)
    {
        Builiding_Index = work.building.Index;
        Widgets.SetAtlasImage("img_building", work.Data.resource).SetText("txt_name", work.Data.name)
            .SetText("txt_lv", UIPopupFactoryBase.LevelOf(work.Data.id));
    }
}

public class MarketItem : WorkItem
{
    static readonly string[] Parts = ["wdg_box", "wdg_make", "wdg_product_fx", "img_icon", "img_lock"];

    public void Build(BuildingWorkFactory work)
    {
        ShowBuilding(work);
        foreach (var (i, place) in slot.Children.Index())
        {
            string[] shown = work.HasWork(i) ? ["wdg_box", "wdg_make", "img_icon"]
                : work.HasComplete(i) ? ["wdg_product_fx", "img_icon"]
                : i < work.capacity.count ? ["wdg_box"]
                : i == work.capacity.count && i < work.capacity.total ? ["img_lock"]
                : [];
            var widgets = UIPopupFactoryBase.ShowOnly(place, Parts, shown);
            if (shown.Contains("img_icon"))
                widgets.SetAtlasImage("img_icon", AssetHelper.GetResource(work.GetItem(i).id));
        }
    }
}

public class ProductItem : WorkItem
{
    static readonly string[] States = ["wdg_work", "wdg_empty_slot", "wdg_lock"];

    public Widget root_sort = null!;

    static GameSparksWorkCenter Center => GameSparksContents.Instance.work_center;

    public void Build(BuildingWorkProduct4 work)
    {
        ShowBuilding(work);
        bool running = work.entitys.Count > 0;
        UIPopupFactoryBase.ShowOnly(Object, States, "wdg_work")
            .SetWidgetVisible("img_new", Center.IsNewItem(Builiding_Index))
            .SetWidgetVisible("img_order", running).SetWidgetVisible("img_wait", !running);
        if (running) Widgets.SetAtlasImage("img_order_icon", AssetHelper.GetResource(work.list[0].id));
        foreach (var (i, place) in slot.Children.Index())
        {
            int goods = work.complete_list.Get(i);
            var widgets = place.GetWidgetHelper().SetWidgetVisible("wdg_tween", goods > 0);
            if (goods > 0) widgets.SetAtlasImage("img_icon", AssetHelper.GetResource(goods));
        }
    }

    /// <summary>A slot without a workshop.</summary>
    public void Build(bool forSale)
    {
        Builiding_Index = -1;
        UIPopupFactoryBase.ShowOnly(Object, States, forSale ? "wdg_lock" : "wdg_empty_slot")
            .SetPrice("btn_buy", KZMType.BlueStone, Center.GetSlotOpenCost());
    }

    public void ActiveSortButtons(SortConfigs configs, bool animate)
    {
        var background = Widgets.GetSprite("img_sort_bg")!;
        var buttons = Widgets.GetWidget("wdg_container")!;
        root_sort.Alpha = 1;
        buttons.Alpha = 0;
        Tweens.Sequence(Object)
            .Append(Tweens.Number(background.Height, configs.sort_open_background_width,
                configs.sort_open_background_duration, width => background.Width = (int)width).Eased(Ease.Linear))
            .Append(buttons.FadeTo(1, configs.sort_open_buttons_duration).Eased(configs.sort_open_buttons_curve));
        if (!animate) Object.CompleteTweens();
    }

    public void DeactiveSortButtons()
    {
        Object.KillTweens();
        root_sort.Alpha = 0;
    }
}
