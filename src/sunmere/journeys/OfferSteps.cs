using System.Text;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>For shops whose offers are drawn by chance: what they show is read, not foreseen.</summary>
static class OfferSteps
{
    static readonly string[] Telling = ["txt_name", "txt_count", "txt_coin", "txt_price", "txt_clover"];

    const string ClanShop = "town_club_shop2";

    static SceneObject Shown(string path)
    {
        Journey.Until(() => WidgetPath.Find(path) != null, $"{path} is not shown");
        return WidgetPath.Find(path)!;
    }

    static string OffersOf(string path) => string.Join('|', Shown(path).GetAllBelow<Label>()
        .Where(label => Telling.Contains(label.Name)).Select(label => label.Text).Order());

    static string NoteOf(string path) => "offers-" + path.Replace('/', '-');
    static string Noted(string path) =>
        Encoding.UTF8.GetString(Storage.Load(NoteOf(path)) ?? throw new Refusal("nothing has been noted"));

    [Step("note the offers of _")]
    static void Note(string path) => Storage.Save(NoteOf(path), Encoding.UTF8.GetBytes(OffersOf(path)));

    [Step("expect the noted offers of _")]
    static void ExpectSame(string path) =>
        Journey.Until(() => OffersOf(path) == Noted(path), () => $"{OffersOf(path)} instead of {Noted(path)}");

    [Step("expect other offers of _")]
    static void ExpectOthers(string path) =>
        Journey.Until(() => OffersOf(path) is not "" and var shown && shown != Noted(path), "nothing is new");

    [Step("expect no offer twice in _")]
    static void ExpectNoneTwice(string popup)
    {
        var twice = ShelvesOf(popup).Offers.GroupBy(offer => offer.id).Where(same => same.Count() > 1);
        if (twice.Any()) throw new Refusal($"twice there: {string.Join(", ", twice.Select(same => AssetHelper.GetName(same.Key)))}");
    }

    /// <summary>Buys what a cell shows, and expects its price gone from the purse and its goods gained.</summary>
    [Step("buy from shelf place _ of _")]
    static void BuyFromShelf(int place, string popup)
    {
        var (offers, firstName) = ShelvesOf(popup);
        string cell = popup == ClanShop ? NameInClanShop(place) : $"{place + firstName}";
        var offer = offers.ElementAt(place);
        int purse = AssetHelper.GetCount(offer.Currency), held = AssetHelper.GetCount(offer.id);
        Step.Play($"tap {popup}/{cell}/btn_buy");
        Step.Play($"expect text {popup}/wdg_buy/txt_cost \"{offer.price:N0}\"");
        if (!offer.id.IsIDType(KZMType.Building)) Step.Play($"expect {popup}/wdg_buy/txt_desc");
        Step.Play($"shot {popup}-question");
        Step.Play($"tap {popup}/btn_confirm");
        Step.Play($"expect {purse - offer.price} of {offer.Currency}");
        if (offer.id.IsIDType(KZMType.Gacha))
        {
            Step.Play("tap \"Collect\"");
            Step.Play("expect no town_popup_reward");
        }
        else Step.Play($"expect {held + offer.count} of {offer.id}");
    }

    /// <summary>Asks a daily shop for the first offer that the full barn has no room for: others are bought all the same.</summary>
    [Step("ask _ for goods without room")]
    static void AskWithoutRoom(string popup)
    {
        int place = ShelvesOf(popup).Offers.ToList().FindIndex(offer => !offer.IsSoldOut && !AssetHelper.CheckStorage(offer.id));
        if (place < 0) throw new Refusal("there is room for all that it sells");
        Step.Play($"tap {popup}/{place}/btn_buy");
        Step.Play($"tap {popup}/btn_confirm");
    }

    /// <summary>Its shards and its goods are counted apart.</summary>
    static string NameInClanShop(int place) =>
        SceneTown.Instance.FindBuildingWorkClubShop()!.ShownShards is var shards && place < shards ? $"1,{place}" : $"0,{place - shards}";

    static (IEnumerable<ShelfOffer> Offers, int FirstName) ShelvesOf(string popup)
    {
        var town = SceneTown.Instance;
        var market = town.FindBuildingWork<BuildingWorkMarketPlace>(BuildingIds.MarketPlace)!;
        var mao = town.FindBuildingWork<BuildingWorkAlchemyShop>(BuildingIds.AlchemyShop)!;
        return popup switch
        {
            "town_marketplace" => (market.event_list.Concat(market.list), UIPopupMarketPlace.START_NUMBER),
            ClanShop => (town.FindBuildingWorkClubShop()!.Offers, 0),
            "town_alchemy_shop" => (mao.list, UIPopupAlchemyShop.START_NUMBER),
            _ => (town.FindBuildingWork<BuildingWorkLinaShop>(BuildingIds.GoodsShop)!.list, 0),
        };
    }

    /// <summary>The same on the market's page of stalls, where the rich friend's is the first.</summary>
    [Step("buy offer _ of stall _")]
    static void BuyFromStall(int place, int stall)
    {
        Shown($"town_market2/grid_stalls/{stall}");
        var offer = GameSparksContents.Instance.market.GetItem(stall, place)!;
        int gold = AssetHelper.GetCount(KZMType.Gold), held = AssetHelper.GetCount(offer.id);
        Step.Play($"tap grid_stalls/{stall}/grid_offers/{place}/img_buy");
        Step.Play($"expect grid_stalls/{stall}/grid_offers/{place}/img_self_buy");
        Step.Play($"expect {gold - offer.cost} of {(int)KZMType.Gold}");
        Step.Play($"expect {held + offer.count} of {offer.id}");
    }

    [Step("show the card shop _")]
    static void ShowPage(string tab)
    {
        UIPopupEventShop.OpenAt(Enum.Parse<UIPopupEventShop.TYPE>(tab));
        Journey.Seconds(1);
    }

    /// <summary>Else chance may lay nothing but these on the cards.</summary>
    [Step("let the shard shop have no _")]
    static void Withhold(int shard) => GameDatabase.Instance.shard_packages.RemoveAll(package => package.values[0].id == shard);

    /// <summary>The same for a card of the two shops that take cash.</summary>
    [Step("buy card _ of _")]
    static void BuyCard(int place, string page)
    {
        var shop = GameSparksContents.Instance.purchase;
        var slot = (page == "page_myshop" ? shop.my_shop : shop.season_my_shop).list.ElementAtOrDefault(place)
            ?? throw new Refusal("the shop has no such card");
        int cash = AssetHelper.GetCount(KZMType.BlueStone), held = AssetHelper.GetCount(slot.id);
        Step.Play($"tap {page}/card_{place}/wdg_purchase");
        Step.Play("tap btn_ok");
        Step.Play("tap btn_collect");
        Step.Play("wait 1s");
        Step.Play($"expect {cash - slot.price} of {(int)KZMType.BlueStone}");
        Step.Play($"expect {held + 1} of {slot.id}");
    }
}
