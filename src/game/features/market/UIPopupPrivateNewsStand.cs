using AzureClient;
using static GameSparksEvent;
using static GameSparksMarket;

namespace TOWN;

/// <summary>
/// The player's private stall. Each offer is addressed to somebody, and a slot rests after it has been emptied.
/// </summary>
public class UIPopupPrivateNewsStand : UIStallPage
{
    public UIStallAddress address = null!;

    protected override Terms Rules => new(Setting.private_capacity_start, Setting.private_capacity_total,
        Setting.private_capacity_extend_cash, Setting.private_fee, "비밀거래소 아이템 삭제", "비밀거래소 슬롯 확장");

    protected override TRADER? Stall => Market.@private;

    static long RestLeft(ITEM slot) => slot.time - SyncTimeControl.Instance.epoch_now;

    protected override void Awake()
    {
        WhileShown(onPrivateNewsstandItemRegisterSuccess, OnEventNewsstandItemRegister);
        WhileShown(onPrivateNewsstandItemRegisterFail, OnEventNewsstandItemRegisterFail);
        WhileShown(onPrivateNewsstandCoinReceive, sale => OnEventNewsstandCoinReceive(sale[0], sale[1]));
        WhileShown(onPrivateNewsstandCoinReceives, OnEventNewsstandCoinReceive);
        WhileShown(onPrivateNewsstandItemSell, OnEventNewsstandItemSell);
    }

    public override void Close()
    {
        address.OnTradeItemTypeSelectorClose();
        base.Close();
    }

    public override bool CloseForemostPanel() => CloseFirstOpen(
        (address.confirm, address.OnTradeItemPlayerSelectorConfirmClose),
        (address.players, address.OnTradeItemPlayerSelectorClose),
        (address.Object, address.OnTradeItemTypeSelectorClose)) || base.CloseForemostPanel();

    protected override void FillEmpty(UIWidgetHelper cell, ITEM slot)
    {
        ShowResting(RestLeft(slot) > 0);
        if (RestLeft(slot) > 0)
            cell.SetCountdown("txt_wait_time", Deadline.EpochMilliseconds(slot.time, null), () => ShowResting(false));

        void ShowResting(bool resting) => cell.SetActive("wdg_wait", resting).SetActive("wdg_free", !resting);
    }

    protected override void BeginFilling(ITEM slot)
    {
        if (RestLeft(slot) <= 0)
        {
            register.Open();
            return;
        }
        int price = (int)Math.Max(1, RestLeft(slot) / TimeControl.echoTickPerHour);
        Cash.AskToFinish(price, () =>
        {
            // The rest may have ended while the question stood.
            if (RestLeft(slot) <= 0) register.Open();
            else Market.Market_Private_Clear_Cooltime(select_index, 0, price, () =>
            {
                Cash.Spend(price, "비밀거래소 쿨타임 즉시완료", this);
                UpdateList();
            });
        });
    }

    public void OnTradeItemTypeSelectorOpen()
    {
        if (CheckChoice()) address.Open(register.Offer<ITEM>());
    }

    public override void OnTradeItemRegister()
    {
        if (address.type == PRIVATE_ITEM.ToPlayers && address.select_ids.Count == 0)
        {
            Tell("1362 Choose a buyer.");
            return;
        }
        var offer = register.Offer<PRIVATE_ITEM>();
        offer.type = address.type;
        offer.player_ids = offer.type == PRIVATE_ITEM.ToPlayers ? [.. address.select_ids] : [];
        address.OnTradeItemTypeSelectorClose();
        if (CheckChoice()) Market.Market_Private_Register(offer, select_index);
    }

    protected override void FillEdit(UIWidgetHelper view, ITEM slot)
    {
        base.FillEdit(view, slot);
        var offer = (PRIVATE_ITEM)slot;
        var clans = GameSparksContents.Instance.clans;
        var buyers = offer.player_ids.Select(UIStallAddress.Find).OfType<Acquaintance>().ToList();
        bool toPlayers = offer.type == PRIVATE_ITEM.ToPlayers && buyers.Count > 0;
        bool toFriends = offer.type is PRIVATE_ITEM.ToFriends or PRIVATE_ITEM.ToFriendsOrClan;
        bool toClan = offer.type == PRIVATE_ITEM.ToClan && clans.IsJoinClan();
        view.SetActive("wdg_type_0", toPlayers).SetActive("wdg_type_1", toFriends).SetActive("wdg_type_2", toClan)
            .SetActive("txt_type_exception", !toPlayers && !toFriends && !toClan);
        if (toClan) view.SetClanMark("wdg_clan_mark", clans.clan_info.icon);
        view.Get<UIRepeater>("wdg_type_0").Show(buyers, (cell, buyer) => cell
            .SetText("txt_buyer", buyer.Info.name).SetPhoto("tex_photo", buyer.Info));
    }

    protected override void AskToReceive(int index) =>
        Market.Market_Private_Receive(index, Setting.private_receive_cool_time);
    protected override void AskToReceiveAll() => Market.Market_Private_Receive_All(Setting.private_receive_cool_time);

    protected override void AskToRemove(int index, Action removed) =>
        Market.Market_Private_Remove(index, Setting.private_register_cancel_cool_time, removed);

    protected override void AskForSlot(int price, int capacity, Action<LogEventResponse> answered) =>
        Market.Market_Private_Capacity_Buy(price, capacity, answered);
}
