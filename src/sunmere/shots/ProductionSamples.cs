using TOWN;

namespace Sunmere;

static class ProductionSamples
{
    const int Kitchen = 51003, OrangeJuice = 30001, Bell = 10003;

    [Sample("town_building_celebration")]
    static void Celebration() => UIPopupRoot.Instance.Open("town_building_celebration", BuildingIds.JuiceBar);

    [Sample("town_recipe_unlock")]
    static void Recipe() => UIPopupRoot.Instance.Open("town_recipe_unlock", OrangeJuice);

    [Sample("town_buy_item_amount")]
    static void Bells() =>
        UIPopupRoot.Activate<UIPopupBuyItemAmount>("town_buy_item_amount")!.Open(Bell, amount_type: 1);

    [Sample("town_building_open")]
    static void NewBuildings()
    {
        var popup = UIPopupRoot.Activate<UIPopupBuildingOpen>("town_building_open")!;
        popup.AddBuild(BuildingIds.JuiceBar);
        popup.AddBuild(Kitchen);
        popup.Open();
    }

    [Sample("town_field")]
    static void Crops()
    {
        int[] crops = [33018, 33001, 33002, 33003, 33006, 33007];
        var popup = UIPopupRoot.Activate<UIPopupField>("town_field")!;
        popup.SetList([.. crops.Select((id, i) =>
            new UIPopupField.ITEM(id, i, AssetHelper.GetResource(id), @lock: i > 3))]);
        popup.OpenCrop();
    }
}
