using AzureClient;
using Engine;
using static GameSparksEvent;
using static GameSparksMarket;

namespace TOWN;

/// <summary>The player's public stall. During its lesson it sends nothing.</summary>
public class UIPopupNewsStand : UIStallPage
{
    protected override Terms Rules { get; } =
        new(CAPACITY_START, CAPACITY_TOTAL, StallRules.SlotPrice, StallRules.Fee, "거래소 판매등록 삭제", "거래소 판매슬롯 확장");

    protected override TRADER? Stall => Market.Me;

    protected override void Awake()
    {
        WhileShown(onNewsstandItemRegisterSuccess, OnEventNewsstandItemRegister);
        WhileShown(onNewsstandItemRegisterFail, OnEventNewsstandItemRegisterFail);
        WhileShown(onNewsstandCoinReceive, sale => OnEventNewsstandCoinReceive(sale[0], sale[1]));
        WhileShown(onNewsstandCoinReceives, OnEventNewsstandCoinReceive);
        WhileShown(onNewsstandItemSell, OnEventNewsstandItemSell);
    }

    public override void OnTradeItemRegister()
    {
        if (!CheckChoice()) return;
        var offer = register.Offer<ITEM>();
        if (!register.isTutorial)
        {
            Market.Market_Register(offer, select_index);
            return;
        }
        Slots[select_index].Fill(offer);
        GameEvent.Use(offer.id, offer.count);
        OnEventNewsstandItemRegister(select_index);
    }

    public override void OnTradeItemReceive(SceneObject button)
    {
        if (!register.isTutorial)
        {
            base.OnTradeItemReceive(button);
            return;
        }
        int cost = Slots[0].cost;
        Slots[0].Fill(new());
        OnEventNewsstandCoinReceive(cost, 0);
    }

    protected override void OnCollected(int proceeds) =>
        GameEvent.Publish(GameEvent.BEHAVIOUR.NEWSSTAND_RECEIVE, count: proceeds);
    protected override void AskToReceive(int index) => Market.Market_Receive(index);
    protected override void AskToRemove(int index, Action removed) => Market.Market_Remove(index, removed);

    protected override void AskToReceiveAll()
    {
        if (!register.isTutorial) Market.Market_Receive_All();
    }

    protected override void AskForSlot(int price, int capacity, Action<LogEventResponse> answered) =>
        Market.Market_Capacity_Buy(price, capacity, answered);
}
