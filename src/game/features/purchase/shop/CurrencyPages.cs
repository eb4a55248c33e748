using System.Numerics;
using Engine;
using UI;

namespace TOWN;

/// <summary>A page whose cards each hold an amount of one currency.</summary>
public abstract class UIPopupCurrencyPage : UIPopupEventBase
{
    protected abstract List<PurchaseData> Offers { get; }

    public abstract void OnBuyPackage(SceneObject slot);

    protected abstract void PaintPrice(UIWidgetHelper card, PurchaseData package);
    protected virtual string LabelOf(Item value) => GetLabelName(value.id);

    public override void ViewSetting() => Widgets.Get<UIRepeater>("grid_offers").Show(Offers, (card, package) =>
    {
        card.Object.Name = $"{package.id}";
        card.SetText("txt_name", package.Title).SetAtlasImage("img_package", package.resource)
            .SetListener("btn_buy", () => OnBuyPackage(card.Object));
        foreach (var value in package.values) card.Optional.SetText(LabelOf(value), $"{value.count:N0}");
        PaintPrice(card, package);
    });
}

public class UIPopupShopCash : UIPopupCurrencyPage
{
    protected override List<PurchaseData> Offers => Tables.cash_purchases;

    public override void Open() => ViewSetting();

    public override void OnBuyPackage(SceneObject slot) =>
        Checkout.Buy(this, Offers.OfCard(slot), OfferCheck.None, ViewSetting, Checkout.LogPackage);

    protected override void PaintPrice(UIWidgetHelper card, PurchaseData package) => card
        .SetText("txt_price", package.StorePrice).SetActive("img_currency", false)
        .SetActive("wdg_sell", !Shop.CheckWeeklyItem(package.id));
}

/// <summary>Sells a currency for cash. The back end makes the exchange.</summary>
/// <param name="log">The name under which an exchange is reported.</param>
public abstract class UIPopupExchangePage(KZMType currency, string log) : UIPopupCurrencyPage
{
    List<PurchaseData>? list;

    protected override List<PurchaseData> Offers => (list ?? OfTables).ConvertAll(package => package.AtLevel(UserHelper.GetRank()));
    protected abstract List<PurchaseData> OfServer { get; }
    protected abstract List<PurchaseData> OfTables { get; }

    public override void Open()
    {
        ViewSetting();
        if (list == null) Shop.LOAD_CURRENCY_DATA(OnLoaded);
    }

    void OnLoaded()
    {
        if (this == null) return;
        list = OfServer.Count > 0 ? OfServer : OfTables;
        ViewSetting();
    }

    protected override void PaintPrice(UIWidgetHelper card, PurchaseData package) =>
        card.SetPrice("btn_buy", KZMType.BlueStone, package.price);

    public override void OnBuyPackage(SceneObject slot)
    {
        if (Offers.OfCard(slot) is not { } package || !AssetHelper.CheckCurrency(KZMType.BlueStone, package.price))
            return;
        UIPopupMessageSystem.Set(Localization.Get("229 Buy"), package.resource, Localization.Get("1455 Exchange your cash for this..."),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => Exchange(package),
            cost: new(KZMType.BlueStone, package.price));
    }

    void Exchange(PurchaseData package) => Shop.PURCHASE_CURRENCY(currency, package, (success, cash, balance) =>
    {
        if (success) Exchanged(package, cash, balance);
        else UIPopupMessageSystem.Set(Localization.Get("446 Purchase failed"), null, Localization.Get("1214 This has changed. Please..."),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM, cancel: () => Shop.LOAD_CURRENCY_DATA(OnLoaded));
    });

    void Exchanged(PurchaseData package, int cash, int balance)
    {
        int count = package.values[0].count;
        TakeOver(KZMType.BlueStone, cash, flying: 0);
        TakeOver(currency, balance, flying: count);
        EarnManager.Create(currency, count, 0, new Vector3(UITools.Half, 0), Space.Self);
        LogEvent.GetCachedLogItem(log).AddID(package.id).AddCount(count).Add("value", (double)package.revenue).Send();
        Cash.Log(package.price, log, package.id, this);
        PurchaseManager.Show([new((int)currency, count)], "town_purchase_complete", fast: true);
        if (currency == KZMType.Gold) GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_PURCHASE_GOLD_OBTAIN, count: count);
    }

    /// <param name="flying">What the counter adds by itself when its flight lands.</param>
    static void TakeOver(KZMType type, int balance, int flying)
    {
        SceneTownCurrency.Instance.Add((int)type, balance - AssetHelper.GetCount((int)type) - flying);
        AssetHelper.SetCount((int)type, balance);
    }
}

public class UIPopupShopCoin() : UIPopupExchangePage(KZMType.Gold, "ProvideGold")
{
    protected override List<PurchaseData> OfServer => Shop.currency.gold_packages;
    protected override List<PurchaseData> OfTables => Tables.gold_purchases;
}

public class UIPopupShopClover() : UIPopupExchangePage(KZMType.Clover, "ProvideTip")
{
    protected override List<PurchaseData> OfServer => Shop.currency.tip_purchases;
    protected override List<PurchaseData> OfTables => Tables.tip_purchases;
}

public class UIPopupShopVipCoin() : UIPopupExchangePage(KZMType.VipCoin, "ProvideVipCoin")
{
    protected override List<PurchaseData> OfServer => Shop.currency.vip_packages;
    protected override List<PurchaseData> OfTables => Tables.vip_coin_purchases;

    protected override string LabelOf(Item value) => "txt_vip";
}
