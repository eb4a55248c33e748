using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The page on which the decoration of a fixed slot is exchanged for another of that slot's list.</summary>
public class UIPageDecoMode : UIPageBase
{
    const string Page = "deco_mode";

    public static UIPageDecoMode Instance =>
        UIPageManager.Instance.pages.First(page => page != null && page.Name == Page)!.Get<UIPageDecoMode>()!;

    public ReuseGrid grid = null!;
    [Runtime] public int select_id;

    /// <summary>What stands in the slot, and the choice that is shown in its place.</summary>
    Deco? current, temp;

    TypedList<BuildingData> Choices => field ??= new(grid, Paint);

    public void Open(Deco deco)
    {
        if (deco == temp) return;
        if (current != null) current.Show(true);
        UIPageManager.Instance.Open(Page);
        SceneTown.Instance.camera.ShowAbovePopup(deco.Object.WorldPosition);
        current = deco;
        deco.Show(false);
        var ids = deco.data?.list ?? [];
        Choices.Show(ids.Select(GameDatabaseSearch.Building).TakeWhile(data => data != null)!);
        if (ids.Count > 0) Choose(ids.Contains(deco.ID) ? deco.ID : ids[0]);
    }

    void Paint(UIWidgetHelper item, BuildingData data) => item.SetAtlasImage("img_icon", data.resource)
        .SetText("txt_name", data.name).SetPrice("wdg_price", data.cost.type, data.cost.count)
        .SetActive("img_select", data.id == select_id);

    public void OnSelect(SceneObject item) => Choose(Choices.ItemOf(item).id);

    void Choose(int id)
    {
        select_id = id;
        LoadBuild(id);
        Choices.Refresh();
    }

    public void LoadBuild(int id)
    {
        RemovePreview();
        if (current == null) return;
        var place = new SceneObject("", SceneTown.Instance.Object) { Tag = current.Object.Tag };
        place.WorldPosition = current.Object.WorldPosition;
        place.WorldRotation = current.Object.WorldRotation;
        temp = Deco.Place(place, id, current.Index, current.rank);
    }

    void RemovePreview()
    {
        if (temp != null) temp.Object.Destroy();
        temp = null;
    }

    public void OnTooltip(SceneObject item)
    {
        var data = Choices.ItemOf(item);
        if (GameDatabase.FindBungalowDecoBuff(data.id) is not { } buff) return;
        var tip = UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(data.name);
        if (buff.gold > 0) tip.AddLine().AddBuff(Localization.Get("edit.slot.gold"), $"+{buff.gold / 100f}%");
        if (buff.exp > 0) tip.AddLine().AddBuff(Localization.Get("edit.slot.exp"), $"+{buff.exp / 100f}%");
        if (buff.clover > 0) tip.AddLine().AddBuff(Localization.Get("edit.slot.clover"), Figures.Gain(buff.clover));
        tip.End().Show(item, new(50, 110, 0));
    }

    /// <summary>What has been paid for is not given up without a question.</summary>
    public void OnApply()
    {
        if (current == null || temp == null || select_id == current.ID)
        {
            OnClose();
            return;
        }
        var chosen = GameDatabaseSearch.Building(select_id)!;
        var price = chosen.cost;
        if (!AssetHelper.CheckCurrency(price)) return;
        if (GameDatabaseSearch.Building(current.ID) is not { cost.count: > 0 } old) Buy(price);
        else UIPopupRoot.Activate<UIPopupMessage>("message")!.Open(Localization.Get("451 Notice"),
            $"{Localization.Format("edit.slot.replace", old.name, chosen.name)}\n[i:{AssetHelper.GetResource((int)price.type)}] {price.count:N0}", () => Buy(price), true);
    }

    void Buy(CostData price)
    {
        // The page may have closed under the question.
        if (current == null || temp == null || !AssetHelper.CheckCurrency(price)) return;
        GameEvent.Use(price);
        USER.User.me.deco_slots.Set(current.Index, select_id);
        GameEvent.Publish(DECO_BUILD, select_id, 1);
        Exchange(current, temp);
        OnClose();
    }

    void Exchange(Deco old, Deco chosen)
    {
        var town = SceneTown.Instance;
        SceneTown.BuildingLandUnselect();
        chosen.Object.SetParent(town.deco, keepWorld: true);
        old.Object.DestroyNow();
        temp = null;
        GameEvent.Publish(DECO_COUNT, count: USER.User.me.deco_slots.GetDecoCount());
        town.deco.GetAllBelow<Deco>().ForEach(deco => deco.Open());
    }

    public override void Esc() => OnClose();

    public void OnClose() => UIPageManager.Instance.Default();

    public override void Close()
    {
        base.Close();
        // What stays selected keeps the town's bubbles hidden.
        if (SceneTown.objectSelected.Value == current) SceneTown.BuildingLandUnselect();
        if (current != null) current.Show(true);
        current = null;
        RemovePreview();
    }
}

/// <summary>Pages that do only what every page does.</summary>
public class UIPageBuild : UIPageBase;

public class UIPageTileEditMode : UIPageBase;
