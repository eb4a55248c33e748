using Engine;

namespace TOWN;

/// <summary>The buildings of the normal storage: to be placed for nothing, sold, moved or reformed.</summary>
public class UIPopupShopStorageBuilding : UIStorageList<BuildingData>
{
    public UIPopupShopStorageBuilding() => sort = (int)KZMBuildStoreSort.LOW_LEVEL;

    protected override CardList<BuildingData> NewList() => new(grid, search_input, Paint)
    {
        Id = data => data.id,
        Name = data => data.name,
        Value = data => StorageOrders.GetValue((KZMBuildStoreSort)sort, data),
        Rule = SearchRule.Trimmed,
        Nothing = "stored.none",
    };

    protected override IEnumerable<BuildingData> Rows(StoreTab tab) => Shelf.Normal.Buildings.Where(tab.Holds);

    public override bool IsTabAccent() => BadgeBuilder.Check("store_storage");

    public override void SelectCategory(int index)
    {
        base.SelectCategory(index);
        OnShortCut();
    }

    void OnShortCut()
    {
        if (UIPopupShopStorage.short_cuts_special_storage_key != "") return;
        var wanted = list.datas.FirstOrDefault(data => data.id == UIPopupShopStorage.short_cuts_id);
        UIPopupShopStorage.short_cuts_id = 0;
        if (wanted != null) list.SearchFor(wanted.name);
    }

    void Paint(UIWidgetHelper card, BuildingData data) => card.SetBuilding(data).SetOtherMap(data)
        .SetText("txt_storage_count", Figures.Count(Shelf.Normal.Count(data.id)))
        .SetActive("img_accent", list.IsAccent(data.id, UIPopupShopStorage.TakeUnseen(data.id)));

    public void OnInstall(SceneObject card)
    {
        if (Shelf.Normal.Install(list.ItemOf(card))) shop.Close();
    }

    public void OnItemMenuOpen(SceneObject button)
    {
        var data = list.ItemOf(button);
        var place = button.WorldPosition;
        storage.menu.SetSellAction(() => Sell(data)).SetMoveAction(() => Move(data, place))
            .SetReformAction(Shelf.OffersReform(data) ? () => storage.AskToReform(Shelf.Normal, data) : null)
            .Open(button);
    }

    void Sell(BuildingData data) => storage.sell.Open(Shelf.Normal, data, Shelf.Normal.Count(data.id), count =>
    {
        list.Update(Rows(current_tab));
        LogEvent.GetGameLogItem().AddString("type", "BUILDING_SELL").AddID(data.id).AddNumber("count", count)
            .AddNumber("total", Shelf.Normal.Count(data.id)).AddTimeStamp().Send(immediate: false);
    });

    void Move(BuildingData data, System.Numerics.Vector3 from) => storage.move.Open(Shelf.Normal, data.id, _ =>
    {
        list.SearchClean();
        list.Update(Rows(current_tab));
        Shelf.FlyOut(data.id, from, storage.TabOf(UIPopupShopStorage.SpecialTab));
    });
}
