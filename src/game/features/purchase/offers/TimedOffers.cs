using Engine;

namespace TOWN;

/// <summary>A popup that sells packages as cards until a tick of the server's clock.</summary>
public abstract class UIPopupTimedOffer : UIPopup
{
    public UIWidgetEventEnd event_end = null!;

    protected List<PurchaseData> datas = [];

    protected static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;
    protected static List<PurchaseData> TimeSales => GameDatabase.Instance.time_sale_packages;

    protected static void LogTimeSale(int id) =>
        LogEvent.GetCachedLogItem("PurchaseCash").AddID(id).Add("isTimeSale", true).Send();
}

/// <summary>The day's offer, which lasts an hour.</summary>
public class UIPopupTimeSalePackage : UIPopupTimedOffer
{
    public override void Open()
    {
        Init();
        Begin();
    }

    public void Init()
    {
        datas = Shop.RushPackage is { } package ? [package] : [];
        Widgets.ShowOffers(datas, OnPurchase);
        event_end.CountDown(SyncTimeControl.MomentOf(Shop.time_rush.time), Close);
    }

    public void OnPurchase(SceneObject card)
    {
        int index = Shop.time_rush.index;
        var check = new OfferCheck((_, allowed) => Shop.CHECK_TIMESALE(allowed));
        Checkout.Buy(this, datas.OfCard(card), check, Close, _ => LogTimeSale(index));
    }
}

/// <summary>Two packages with a material that the player is just short of, of which one can be had.</summary>
public class UIPopupHotTimeSale : UIPopupTimedOffer
{
    public override void Open()
    {
        Init();
        Begin();
    }

    public void Init()
    {
        datas.Clear();
        for (int slot = 0; slot < PackageRules.HotTimeSlots; slot++)
        {
            var bonus = new Item(Shop.GetHotTimeItemID(), PackageRules.HotTimeBonus(slot));
            if (TimeSales.Find(row => row.id == Shop.GetHotTimePackageID() + slot) is { } package)
                datas.Add(package.WithGoods([.. package.values, bonus]));
        }
        Widgets.ShowOffers(datas, OnPurchase);
        event_end.CountDown(Shop.GetHotTimePopupOpenCloseTime(), Close);
    }

    public void OnPurchase(SceneObject card) =>
        Checkout.Buy(this, datas.OfCard(card), new((_, allowed) => Shop.CHECK_HOT_TIME(allowed)), Close, LogTimeSale);
}

/// <summary>The packages of the tier that a discount sale was opened for, each sold once.</summary>
public abstract class UIPopupDiscountSale(DiscountSale sale) : UIPopupTimedOffer
{
    public override void Open()
    {
        if (sale.Settings is not { } settings)
        {
            Close();
            return;
        }
        var tiers = settings.GetGSDataList("list") ?? [];
        datas =
        [
            .. tiers.Where(tier => tier.GetInt("thresold") == sale.Record.thresold)
                .SelectMany(tier => TimeSales.Where(package => package.id == tier.GetInt("id")))
                .OrderBy(package => package.revenue).Select(package => package.AtLevel(UserHelper.GetRank())),
        ];
        ViewSetting();
        event_end.CountDown(sale.EndTime);
        Begin();
    }

    bool IsUnsold(int id) => !sale.Record.list.Contains(id);

    public void ViewSetting() => Widgets.ShowOffers(datas, OnBuyPackage, IsUnsold);

    public void OnBuyPackage(SceneObject card)
    {
        var check = new OfferCheck((_, allowed) => Shop.Reload(sale.Record, allowed), IsUnsold, IsUnsold);
        Checkout.Buy(this, datas.OfCard(card), check, ViewSetting, Checkout.LogPackage);
    }
}

public class UIPopupGoldDiscountSale() : UIPopupDiscountSale(DiscountSale.Gold);
public class UIPopupTipDiscountSale() : UIPopupDiscountSale(DiscountSale.Tip);
public class UIPopupStarDiscountSale() : UIPopupDiscountSale(DiscountSale.Star);

/// <summary>Tells once of the week of the special offer, and leads to its tab.</summary>
public class UIPopupSpecialEventInformation : UIPopup
{
    const float TooltipHeight = 50;

    static readonly string[] RewardNames = ["1636 Building", "685 Cash"];

    public UIWidgetEventEnd event_end = null!;

    public override void Open()
    {
        event_end.ShowEnd(EventHelper.special.GetEndTime() - TimeControl.HOUR_9);
        Begin();
    }

    public void OnViewPackage()
    {
        Close();
        UIPopupEventShop.OpenAt(UIPopupEventShop.TYPE.SPECIAL);
    }

    public void OnRewardTooltip(SceneObject reward)
    {
        var tip = UIWidgetToolTip.Instance.Begin();
        if (RewardNames.ElementAtOrDefault(StringUtility.GetIndex(reward.Name)) is { } key)
            tip.AddTitleOnCenter(Localization.Get(key));
        tip.End().Show(reward, new(0, TooltipHeight, 0));
    }
}
