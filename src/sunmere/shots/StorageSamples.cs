using TOWN;
using USER;

namespace Sunmere;

static class StorageSamples
{
    const int Kinds = 12, ReformWidget = 108;

    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static UIPopupShopStorage Storage => Shop.storage_panel;
    static UIPopupShop Shop => UIPopupRoot.Instance.Find("town_shop")!.Get<UIPopupShop>()!;

    [Sample("town_shop:menu")]
    static void Menu()
    {
        User.me.widget.Add(ReformWidget);
        foreach (var (index, data) in Tables.buildings.Where(data => data.next > 0).Take(Kinds).Index())
            User.me.building.AddCount(data.id, 1 + index);
        UIPopupRoot.Instance.Open("town_shop");
    }

    [Sample("town_shop:stored")]
    static void Stored()
    {
        Menu();
        Shop.GoStorage();
    }

    [Sample("town_shop:shards")]
    static void Shards()
    {
        foreach (var (index, shard) in Tables.building_shards.Take(Kinds).Index())
            GameSparksContents.Instance.building_shard.AddCountLocal(shard.id, 2 + index * 3);
        Menu();
        Shop.GoShard();
    }

    [Sample("town_shop:special")]
    static void Special()
    {
        Stored();
        foreach (var data in Shelf.Normal.Buildings.Take(4).ToList()) Shelf.Normal.MoveAll(data.id, Shelf.Special[0]);
        Storage.SelectCategory(UIPopupShopStorage.SpecialTab);
    }

    [Sample("town_shop:reform")]
    static void Reform()
    {
        Stored();
        Storage.AskToReform(Shelf.Normal, Shelf.Normal.Buildings.Last());
        Storage.reform_select.OnConfirm();
    }
}
