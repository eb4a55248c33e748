using Engine;
using static GameEvent.BEHAVIOUR;
using ITEM = TOWN.BuildingWorkRenewingShop.ITEM;

namespace TOWN;

/// <summary>The shelves of the market place: the event slots, then the regular ones.</summary>
public class UIPopupMarketPlace : UIPopupRenewingShop<BuildingWorkMarketPlace>
{
    const int EventMonth = 9, EventDay = 29;

    /// <summary>For a layout that names the last day of the autumn fair.</summary>
    public Label? event_time;

    protected override IReadOnlyList<ITEM> Offers => [.. Work.event_list, .. Work.list];
    protected override bool CanGrow => Work.CanGrow;
    protected override (string Statistic, string Log) Renewal => ("wheely", "윌리상점 리셋");

    public override void Open(BuildingWorkMarketPlace shop)
    {
        if (event_time != null) event_time.Text = StringUtility.GetEventTimeLabel(EventMonth, EventDay);
        base.Open(shop);
    }

    protected override void Pay(int price) => GameEvent.Publish(HEART_USE, count: price);
    protected override void TellBought(ITEM offer) => GameEvent.Publish(GLOBAL_MARKET_GOODS_BUY, count: 1);

    protected override void FillOwn(UIWidgetHelper cell, int place)
    {
        bool adds = CanGrow && place == Offers.Count;
        cell.SetActive("btn_plus", adds);
        if (!adds) return;
        var next = Work.GetNextSlotData();
        cell.SetActive("wdg_cash", next.cash > 0).SetText("txt_cash", next.cash)
            .SetActive("wdg_friend", next.friend > 0)
            .SetText("txt_friend", Localization.Format("shelf.friends", next.friend));
    }

    public void OnAdd()
    {
        var next = Work.GetNextSlotData();
        if (next.friend > 0)
        {
            UIToast.Message(Localization.Format("525 Opens when you have {0}...", next.friend));
            return;
        }
        Cash.AskToAddSlot(next.cash, () =>
        {
            if (next.cash > 0) Cash.Spend(next.cash, "윌리상점 슬롯 확장", next.id, this);
            Work.GrowTo(Work.slot_count + 1);
            DrawShelves();
            Work.Save(false);
        });
    }
}
