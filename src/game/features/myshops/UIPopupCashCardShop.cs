using AzureClient;
using Engine;
using static GameSparksPurchase;

namespace TOWN;

/// <summary>What the two card shops share that sell the buildings of themes, or their shards, for cash.</summary>
public abstract class UIPopupCashCardShop : UIPopupCardShop
{
    protected abstract MYSHOP Record { get; }

    protected override IReadOnlyList<Card> Cards =>
        Record.list.ConvertAll(slot => new Card(slot.id, slot.open, slot.sold_out, IsUnique(BuildingOf(slot.id))));

    static bool IsUnique(BuildingData building) => building.category == Service && building.First != building.Last;

    /// <summary>A building may have left the tables since the list was drawn.</summary>
    protected bool HasUnknownCard => Record.list.Exists(slot => UIPopupShelfShop.BuildingOf(slot.id) == null);

    protected override void MarkOpen(int index) => Record.list[index].open = true;

    /// <summary>The buildings of these events that may be offered. Fences, floors, paths and props never are.</summary>
    public static List<BuildingData> Candidates(List<int> events) => [.. Tables.buildings.Where(building =>
        building is { my_shop_cash: > 0 } and not { category: Decoration, sub_category: 2 or 3 or 6 or 10 }
        && building.First == building.id && building.events.Exists(events.Contains))];

    /// <summary>As many as there are cards, each at most once.</summary>
    protected List<BuildingData> Draw(List<BuildingData> candidates)
    {
        candidates.Shuffle();
        return [.. candidates.Take(items.Length)];
    }

    protected static AZData Wire(MYSHOP.ITEM slot) => Wire(slot, slot.open);
    protected static AZData FaceUp(MYSHOP.ITEM slot) => Wire(slot, open: true);

    static AZRequestData Wire(MYSHOP.ITEM slot, bool open) => new AZRequestData()
        .AddNumber("id", slot.id).AddNumber("price", slot.price).AddNumber("discount", slot.discount)
        .AddBoolean("open", open).AddBoolean("sold_out", slot.sold_out).AddNumber("reset", slot.reset);

    protected override void FillData(UIWidgetHelper card, int index)
    {
        var slot = Record.list[index];
        var service = BuildingOf(slot.id) as BuildingServiceData;
        card.SetText("txt_price", $"{slot.price:N0}").SetActive("wdg_service", service is { fee: > 0 });
        if (service != null) card.SetText("txt_service_bonus", $"{service.bonus_gold}%")
            .SetText("txt_service_tip", $"{service.order_bonus_reward.FirstOrDefault()}%")
            .SetText("txt_service_daily_gold", Figures.Number(service.fee));
    }

    public void OnPurchaseItem(SceneObject button)
    {
        if (RenewIfOver()) return;
        int index = IndexOf(button);
        if (Record.list[index] is not { open: true, sold_out: false } slot || !CanPay(slot.price)) return;
        string title = Localization.Get("14 Buy items"), icon = AssetHelper.GetResource(slot.id),
            question = $"{AssetHelper.GetName(slot.id)}\n{Localization.Get("15 Pay with cash?")}";
        var price = new CostData(KZMType.BlueStone, slot.price);
        if (slot.id.IsIDType(KZMType.Shard))
            UIPopupMessageCurrencySystem.SetWithShard(title, icon, question, price, Buy);
        else UIPopupMessageCurrencySystem.Set(title, icon, question, price, Buy);

        void Buy()
        {
            if (!CanPay(slot.price)) return;
            SendPurchase(Operation("buy", index).AddObject("item", Wire(Successor(slot))), slot, () => Book(index, slot));
        }
    }

    static bool CanPay(int cash) => AssetHelper.CheckCurrency(KZMType.BlueStone, cash);

    /// <summary>What lies in a slot once it has been bought from.</summary>
    protected abstract MYSHOP.ITEM Successor(MYSHOP.ITEM bought);
    protected virtual void SendPurchase(AZRequestData value, MYSHOP.ITEM bought, Action stored) =>
        Send(value, stored, Apologise, bought.price, bought.id);
    protected abstract string PurchaseLog { get; }
    /// <summary>While the player looks at what he has bought.</summary>
    protected abstract void ShowBought(int index);
    protected virtual void ShowSuccessor(int index) { }

    void Book(int index, MYSHOP.ITEM bought)
    {
        LogEventHelper.KPI_BuyItemInMyShop(BuildingOf(bought.id).category);
        Cash.Spend(bought.price, PurchaseLog, bought.id, this);
        GameEvent.Obtain(bought.id, 1);
        ShowBought(index);
        UIPopupReward.Popup("town_purchase_complete").SetTitle(Localization.Get("228 Purchased")).Add(bought.id, 1)
            .SetGameEventPublish(false).SetSave(false).SetDelayTimeAfterReward(0)
            .SetComplete(() => ShowSuccessor(index)).Open(true, true);
    }
}
