using AzureClient;
using Engine;
using static GameSparksPurchase;

namespace TOWN;

/// <summary>
/// The season-off shop: each day three buildings of past themes at a discount. A bought one makes room for the next.
/// </summary>
public class UIPopupStoreMyShop : UIPopupCashCardShop
{
    /// <summary>The themes on sale are so many before the latest.</summary>
    const int OldestTheme = 5, NewestTheme = 3;

    static readonly (int Weight, float Factor, int Percent)[] Discounts =
        [(30, .9f, 10), (25, .8f, 20), (20, .7f, 30), (15, .6f, 40), (10, .5f, 50)];

    protected override UIPopupEventShop.TYPE Tab => UIPopupEventShop.TYPE.MYSHOP;
    protected override MYSHOP Record => Shop.my_shop;
    protected override bool NeedsNewList => Record.IsTimeout() || HasUnknownCard;
    protected override string TimeLeft => Record.RemainTimeToString();
    protected override string PurchaseLog => "시즌오프상점 구매";

    static int Limit => NetEventFirebaseRemoteConfig.MyshopRefreshMaxCount();

    protected override void NoteSeen() => Preferences.Set(MyShopSeen, Record.EndTime());
    protected override void SendPurchase(AZRequestData value, MYSHOP.ITEM bought, Action stored) =>
        Shop.SET_MYSHOP_LOG2(value, stored, Apologise, bought.price, bought.id);

    protected override void Send(AZRequestData value, Action? stored = null, Action? refused = null, int price = 0, int bought = 0) =>
        Shop.SET_MYSHOP_LOG(value, stored, refused, price, bought);

    static List<BuildingData> OnSale()
    {
        var latest = Calendar.GetEvent(Calendar.GetLatestActiveMainEvent())
            ?? Calendar.list.FindLast(theme => theme.index != 0);
        return latest == null ? [] : Candidates([.. Calendar.list
            .Where(theme => latest.index - theme.index is >= NewestTheme and <= OldestTheme)
            .Select(theme => theme.id)]);
    }

    static MYSHOP.ITEM Offer(BuildingData building)
    {
        var rows = new Chances<int>();
        foreach (var (row, discount) in Discounts.Index()) rows.Push(discount.Weight, row);
        var (_, factor, percent) = Discounts[rows.Get()];
        return new() { id = building.id, price = (int)(factor * building.my_shop_cash), discount = percent };
    }

    protected override void Generate()
    {
        Record.list = Draw(OnSale()).ConvertAll(Offer);
        if (Record.list.Count > 0)
            SendNewList(NewList("reset", new AZRequestData().AddObjectList("list", Record.list.ConvertAll(FaceUp))));
    }

    /// <summary>Null when all that is on sale lies on the table already.</summary>
    MYSHOP.ITEM? Replacement(MYSHOP.ITEM slot)
    {
        var others = OnSale().FindAll(building => !Record.list.Exists(listed => listed.id == building.id));
        if (others.Count == 0) return null;
        var next = Offer(CommonUtility.RandomSelect(others));
        next.open = true;
        next.reset = slot.reset + 1;
        return next;
    }

    /// <summary>Where nothing else is on sale the same building stays, and counts against the limit like another.</summary>
    protected override MYSHOP.ITEM Successor(MYSHOP.ITEM bought) => bought.reset + 1 < Limit && OnSale().Count > 0
        ? Replacement(bought) ?? new(Wire(bought)) { reset = bought.reset + 1 } : new(Wire(bought)) { sold_out = true, reset = Limit };

    protected override void FillData(UIWidgetHelper card, int index)
    {
        base.FillData(card, index);
        var slot = Record.list[index];
        var building = BuildingOf(slot.id);
        card.SetText("txt_size", $"{building.x}x{building.y}").SetText("txt_style", Figures.Number(building.town_exp))
            .SetText("txt_discount", $"-{slot.discount}%")
            .SetText("txt_full_price", $"[s]{building.my_shop_cash:N0}[/s]")
            .SetActive("wdg_refresh_enabled", Record.CanRefresh(index))
            .SetActive("wdg_refresh_disabled", !Record.CanRefresh(index));
    }

    protected override void ShowBought(int index)
    {
        FillData(index);
        items[index].Show(faceUp: Record.list[index].sold_out);
    }

    protected override void ShowSuccessor(int index)
    {
        if (Record.list.Get(index) is { sold_out: false }) PlayTurnOverAnimation(index, forceNormal: false);
    }

    public void OnResetItem(SceneObject button)
    {
        int index = IndexOf(button), cost = Record.GetRefreshCost(index);
        if (!Record.CanRefresh(index)) return;
        if (Replacement(Record.list[index]) is not { } next)
        {
            Apologise();
            return;
        }
        Cash.AskToRenew(cost, UnlessOver(() =>
        {
            var slots = Record.list.ConvertAll(Wire);
            slots[index] = Wire(next);
            var stock = new AZRequestData().AddNumber("time", Record.time).AddObjectList("list", slots);
            Send(NewList("reset", stock), () =>
            {
                Cash.Spend(cost, "시즌오프상점 리셋", this);
                PlayTurnOverAnimation(index, forceNormal: true);
            }, Apologise, cost);
        }));
    }
}
