using Engine;
using USER;

namespace TOWN;

/// <summary>
/// An islander's shop (the template ShelfShop): offers on shelves, and the question before one is bought.
/// </summary>
public abstract class UIPopupShelfShop : UIPopupOfSelection
{
    const int OnShelf = 3;

    public ReuseGrid item_grid = null!;
    public BUY buy = new();

    [Record]
    public class BUY
    {
        public SceneObject main = null!;
        [Runtime] public Action? @event;
    }

    TypedList<int> Cells => field ??= new(item_grid, Fill);

    protected abstract IReadOnlyList<ShelfOffer> Offers { get; }
    /// <summary>The name of the first cell; the others count on from it.</summary>
    protected virtual int FirstName => 0;
    protected virtual string NameOf(int place) => $"{FirstName + place}";
    /// <summary>Whether a cell for one more slot follows the offers.</summary>
    protected virtual bool CanGrow => false;

    /// <summary>The building that is offered, or that the offered shards make.</summary>
    public static BuildingData? BuildingOf(int id) =>
        GameDatabaseSearch.Building(id.IsIDType(KZMType.Shard) ? BuildingHelper.GetShardToBuilding(id) : id);

    public override void Esc()
    {
        if (buy.main.Active) CloseQuestion();
        else OnClose();
    }

    public override void Close()
    {
        CloseQuestion();
        base.Close();
    }

    protected int PlaceOf(SceneObject inCell) => Cells.ItemOf(inCell);

    protected virtual void DrawShelves(bool fromTop = false)
    {
        int shelves = (Offers.Count + (CanGrow ? 1 : 0) + OnShelf - 1) / OnShelf;
        var places = Enumerable.Range(0, shelves * OnShelf);
        if (fromTop) Cells.Show(places);
        else Cells.Update(places);
    }

    void Fill(UIWidgetHelper cell, int place)
    {
        var offer = Offers.Get(place) is { id: > 0 } filled ? filled : null;
        cell.Object.Name = NameOf(place);
        cell.SetActive("wdg_normal", offer is { IsSoldOut: false })
            .SetActive("wdg_soldout", offer is { IsSoldOut: true });
        if (offer is { IsSoldOut: false })
            Paint(cell, offer).SetText("txt_name", AssetHelper.GetName(offer.id))
                .SetText("txt_coin", $"{offer.price:N0}");
        FillOwn(cell, place);
    }

    /// <summary>What only this shop's cells have.</summary>
    protected abstract void FillOwn(UIWidgetHelper cell, int place);

    static UIWidgetHelper Paint(UIWidgetHelper view, ShelfOffer offer)
    {
        bool isBuilding = offer.id.IsIDType(KZMType.Building);
        int grade = isBuilding ? AssetHelper.GetGrade(offer.id) : 1;
        int level = isBuilding ? BuildingHelper.GetLevel(offer.id) : 0;
        float size = isBuilding ? 1.25f : 1;
        return view.SetAtlasImage("img_icon", AssetHelper.GetLastResource(offer.id))
            .SetImageWidth("img_icon", size).SetImageHeight("img_icon", size)
            .SetImageColor("img_board", ColorPool.Instance.grade.list.Get(grade - 1, Color.White))
            .SetActive("img_icon_type", offer.id.IsIDType(KZMType.Shard))
            .SetActive("wdg_new_ribbon", BuildingOf(offer.id) is { events.Count: > 0 })
            .SetActive("img_start_level", isBuilding).SetText("txt_start_level", level)
            .SetLevelBadge(level, "img_start_level")
            .SetText("txt_count", Figures.Count(offer.count))
            .SetAtlasImage("img_cost", AssetHelper.GetResource(offer.Currency));
    }

    protected void Ask(ShelfOffer offer, Action purchase)
    {
        buy.@event = purchase;
        buy.main.Active = true;
        var building = offer.id.IsIDType(KZMType.Building) ? GameDatabaseSearch.Building(offer.id) : null;
        var shard = GameDatabaseSearch.BuildingShard(offer.id);
        string use = UseOf(offer.id), held = $"{AssetHelper.GetCount(offer.id)}{(shard == null ? "" : $"/{shard.count}")}";
        var view = Paint(buy.main.GetWidgetHelper(), offer)
            .SetText("txt_title", AssetHelper.GetName(offer.id)).SetText("txt_cost", $"{offer.price:N0}")
            .SetText("txt_held", Localization.Format("shelf.held", held))
            .SetActive("txt_desc", use != "").SetText("txt_desc", use).SetActive("wdg_building", building != null);
        if (building != null)
            view.SetText("txt_value_0", $"{building.x}x{building.y}").SetText("txt_value_1", Figures.Number(building.town_exp));
    }

    static string UseOf(int id) => id switch
    {
        _ when id.IsIDType(KZMType.Shard) => Localization.Get("1537 Collect shards to build it."),
        _ when id.IsIDType(KZMType.Gacha) => $"{Localization.Get("shelf.box")}\n{string.Join("   ", GachaHelper.ContentsOf(id)
            .Select(content => $"[i:{AssetHelper.GetResource(content.item_id)}] {content.count}"))}",
        (int)KZMType.Point => Localization.Get("tip.sandglass"),
        _ => AssetHelper.GetInformation(id),
    };

    protected void Confirm()
    {
        var purchase = buy.@event;
        CloseQuestion();
        purchase?.Invoke();
    }

    protected void CloseQuestion()
    {
        buy.@event = null;
        buy.main.Active = false;
    }

    protected static void HandOver(ShelfOffer offer, SceneObject cell) =>
        GameEvent.Obtain(offer.id, offer.count, UIPosition.Instance.GetLocalPosition(cell));
}
