using Engine;
using TOWN;

namespace Sunmere;

static class StorageSteps
{
    /// <summary>As a reward does: a building goes into the storage, shards to the others.</summary>
    [Step("win _ of _")]
    static void Win(int count, int id) => GameEvent.Obtain(id, count);

    /// <summary>Tabs count from 1.</summary>
    [Step("expect _ of _ in special tab _")]
    static void ExpectInTab(int count, int id, int tab)
    {
        var shelf = new Shelf(UIPopupShopStorageSpecial.GetID(tab - 1));
        Journey.Until(() => shelf.Count(id) == count, () => $"it holds {shelf.Count(id)}");
    }

    /// <summary>The names of the first cards of the list that is open, with blanks between them.</summary>
    [Step("expect the cards _")]
    static void ExpectCards(string names)
    {
        Journey.Until(() => $"{Cards()} ".StartsWith($"{names} "), () => $"they are {Cards()}");

        static string Cards() => string.Join(' ', UIPopupRoot.Instance.Object.GetAllBelow<ReuseGrid>()
            .SelectMany(grid => grid.Live.OrderBy(card => card.Key)).Select(card => card.Value.Name));
    }

    [Step("tap _ while holding _")]
    static void TapHolding(string widget, Key key)
    {
        Input.Feed(new(InputKind.KeyDown, Code: (int)key));
        Step.Play($"tap {widget}");
        Input.Feed(new(InputKind.KeyUp, Code: (int)key));
    }

    [Step("unfold the build button")]
    static void UnfoldBuildButton() => World.FindAny<UIWidgetBuilding>()!.OnCategoryOpen();

    [Step("buy _ into the storage")]
    static void BuyIntoStorage(int id) =>
        (World.FindAny<UIPopupStoreBuild>() ?? throw new Refusal("no list of the older store is open")).BuyBuild(id);

    [Step("be offered to combine _")]
    static void OfferToCombine(int shard) => UIPopupRoot.Activate<UIPopupBuildingShard>("town_building_shard")!
        .SetData(GameDatabaseSearch.BuildingShard(shard) ?? throw new Refusal($"there is no shard {shard}")).Open();

    [Step("be asked how many of _ to sell")]
    static void AskHowMany(int id)
    {
        var popup = UIPopupRoot.Activate<UIPopupItemSell>("town_item_sell")!;
        popup.Open(popup.Object, "OnClose", "OnClose", id, AssetHelper.GetCount(id));
    }
}
