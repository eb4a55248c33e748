using System.Numerics;
using TOWN;

namespace Sunmere;

/// <summary>Several buildings in the hand, the model viewer, and the ways of editing to which no button leads.</summary>
static class EditSteps
{
    static UIPageEditMode Page => UIPageManager.Instance.current_page as UIPageEditMode
        ?? throw new Refusal("the page for editing is not open");

    [Step("have a block of _ from _ to _")]
    static void HaveBlock(int id, Vector2 low, Vector2 high)
    {
        foreach (var (x, y) in new Footprint(low, high - low + Vector2.One)) FeatureSteps.HaveBuilding(id, new(x, y));
    }

    [Step("pave all free ground with _")]
    static void Pave(int id)
    {
        var (grid, floor) = (SceneTown.Instance.grid, GameDatabaseSearch.Building(id)!);
        int layer = BuildingHelper.GetLayer(floor.category, floor.sub_category);
        foreach (var tile in Enumerable.Range(0, grid.cell_col * grid.cell_row).Select(grid.GetCellXY))
            if (grid.IsVacant(floor.area, layer, 0, 0, tile)) FeatureSteps.HaveBuilding(id, tile + grid.TransformPoint2);
    }

    [Step("frame _ to _")]
    static void Frame(Vector2 corner, Vector2 opposite)
    {
        var half = new Vector2(.5f);
        TownSteps.LookAt((corner + opposite) / 2 + half);
        Hand.Press(TownSteps.Pixel(TownSteps.Ground(corner + half)));
        Hand.Slide(TownSteps.Pixel(TownSteps.Ground(opposite + half)));
    }

    [Step("expect _ in the hand")]
    static void ExpectHeld(int count) =>
        Journey.Until(() => Page.selection.Count == count, () => $"there are {Page.selection.Count}");

    [Step("offer _ as a replacement")]
    static void OfferReplacement(int id)
    {
        GameDatabaseSearch.Building(id)!.bundle = Page.selection.First!.data!.bundle;
        Page.SetMode(UIPageEditMode.ReplaceMode);
    }

    [Step("offer _ of _ as special material")]
    static void OfferSpecialMaterial(int count, int id)
    {
        var dialog = UIPopupRoot.Activate<UIPopupBuyProduct>(UIPopupBuyProduct.Popup)!;
        dialog.Open([new(id, count)], null, null);
        dialog.id = id;
    }

    [Step("let the next step of _ measure _")]
    static void Enlarge(int id, Vector2 size)
    {
        var next = GameDatabaseSearch.Building(BuildingHelper.GetNextServiceBuildingUpgrade(id)!.id)!;
        next.x = (int)size.X;
        next.y = (int)size.Y;
    }

    [Step("let _ cost _ of _")]
    static void Reprice(int id, int count, int currency) =>
        GameDatabaseSearch.Building(id)!.cost = new((KZMType)currency, count);

    [Step("let _ be free")]
    static void MakeFree(int id) => SceneTown.free_object = id;

    [Step("expect _ in slot _")]
    static void ExpectInSlot(int id, int index) =>
        Journey.Until(() => SceneTown.Instance.FindDecoIndex(index)?.ID == id, () => $"{SceneTown.Instance.FindDecoIndex(index)?.ID} stands there");

    [Step("expect _ guests in the viewer")]
    static void ExpectPreviewGuests(int count)
    {
        var viewer = UIBuildingModelViewer.Instance;
        int Seated() => viewer.building!.Object.GetAllBelow<ServiceSlotBase>().Count(slot => slot.play);
        Journey.Until(() => Seated() == count, () => $"there are {Seated()}");
    }
}
