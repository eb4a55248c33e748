using TOWN;

namespace Sunmere;

/// <summary>Ways into the parts of production that no row of the tables and no button leads to.</summary>
static class OlderProductionSteps
{
    static BuildingBase Standing(int id) => SceneTown.Instance.FindBuilding(id)!;
    static IEnumerable<int> Numbers(string text) => text.Split(' ').Select(int.Parse);

    static NPCWidget Bubble(string name, int id, Action<NPCWidget>? onClick = null) =>
        SceneTownWidget.Instance.Add(name, Standing(id).Object, Standing(id).goWork!.mark, onClick)!;

    /// <summary>As a workshop's saved record could have it.</summary>
    [Step("let the shelf of _ have _ places")]
    static void ShortShelf(int id, int places)
    {
        var workshop = (BuildingWorkProduct4)Standing(id).goWork!;
        workshop.complete_capacity.count = places;
        workshop.ClearShelf();
    }

    [Step("let a visitor take _ from _")]
    static void TakeItem(int goods, int id) =>
        ((BuildingTakeItem)Bubble("take_item", id, _ => GameEvent.Obtain(goods, 1)))
            .SetIcon(AssetHelper.GetResource(goods));

    /// <summary>A click on one of its goods takes them, and lets them drop.</summary>
    [Step("show _ in the older balloon of _")]
    static void OlderBalloon(string goods, int id)
    {
        var balloon = (BuildingProductComplete)Bubble("product_complete_older", id);
        var drops = balloon.Get<BuildingConsumptionItem>()!;
        drops.StartRoutine(drops._Play());
        foreach (int one in Numbers(goods))
            balloon.Add(one, () =>
            {
                GameEvent.Obtain(one, 1);
                drops.Add(one, 1);
            });
        balloon.UpdatePanel();
        balloon.End();
    }

    [Step("expect order _ to sort the buildings as _")]
    static void ExpectSorted(UIBuildingSort.BuildSortType order, string ids)
    {
        var sorter = UIPopupRoot.Instance.Find("town_building_sort")!.Get<UIBuildingSort>()!;
        var works = Numbers(ids).Order().Select(id => Standing(id).goWork!).ToList();
        sorter.SetList(works);
        sorter.RefreshChange(order);
        string sorted = string.Join(' ', works.Select(work => work.building.ID));
        if (sorted != ids) throw new Refusal($"they come as {sorted}");
    }
}
