using AzureClient;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;
using static GameSparksMarket;

namespace TOWN;

/// <summary>
/// A stall of the player's own (the template StallPage): its slots, and filling, emptying and adding one.
/// </summary>
public abstract class UIStallPage : UIMarketPage
{
    const int NoSlot = -1;

    public UIRepeater list = null!;
    public UIStallRegister register = null!;
    /// <summary>The window of a slot that is for sale.</summary>
    public SceneObject edit = null!;
    public NAME name_setting = new();

    /// <summary>A window for a name of the stall. Stalls go by their owners' names, so no button leads to it.</summary>
    [Record]
    public class NAME
    {
        public SceneObject main = null!;
        public InputField input = null!;
    }

    /// <summary>The slot that is being filled, and the one whose window is open.</summary>
    protected int select_index, edit_index = NoSlot;
    BuildingWorkNewsStand? work;

    /// <summary>What differs between the stalls.</summary>
    /// <param name="SlotPrice">In cash, of the first slot that is bought; each further one costs as much more.</param>
    /// <param name="Fee">The share of a sale that is withheld.</param>
    protected sealed record Terms(int FirstCapacity, int MostSlots, int SlotPrice, float Fee, string RemovalLog,
        string SlotLog);

    protected abstract Terms Rules { get; }
    protected abstract TRADER? Stall { get; }

    protected abstract void AskToReceive(int index);
    protected abstract void AskToReceiveAll();
    protected abstract void AskToRemove(int index, Action removed);
    protected abstract void AskForSlot(int price, int capacity, Action<LogEventResponse> answered);
    public abstract void OnTradeItemRegister();

    protected List<ITEM> Slots => Stall!.list;
    int NextSlotPrice => Rules.SlotPrice * (Stall!.capacity - Rules.FirstCapacity + 1);

    public int GetGoldAfterTax(int coins) => StallRules.Proceeds(coins, Rules.Fee);

    protected override void Start() => WhileShown(GameEvent.onProfileManagerUpdate, _ => UpdateList());

    public override void Open(BuildingWorkNewsStand? stand)
    {
        work = stand;
        Close();
        if (Stall != null && !Market.IsStale) Show();
        else Market.My_Market(Show);

        void Show()
        {
            foreach (var slot in Slots) Market.BuyRora(slot, Now);
            UpdateList();
            GameEvent.Publish(POPUP_NEWSSTAND_OPEN, count: 1);
        }
    }

    public override void Close()
    {
        OnCloseRegister();
        OnTradeItemRemoveClose();
        OnCloseName();
    }

    public void OnCloseRegister() => register.Close();
    public void OnCloseName() => name_setting.main.Active = false;

    public override bool CloseForemostPanel() => CloseFirstOpen(
        (name_setting.main, OnCloseName), (edit, OnTradeItemRemoveClose), (register.Object, OnCloseRegister));

    protected void UpdateList()
    {
        if (Stall is not { } stall) return;
        int cells = Math.Min(stall.capacity + 1, Rules.MostSlots);
        list.Show(Enumerable.Range(0, cells), Fill);
        Widgets.SetButtonEnable("btn_get_all", stall.IsHaveSellItem)
            .SetText("txt_fee", Localization.Format("market.fee", (int)MathF.Round(Rules.Fee * 100)));
    }

    void Fill(UIWidgetHelper cell, int index)
    {
        var slot = index < Stall!.capacity ? Slots.Get(index, new()) : null;
        cell.Object.Name = $"{index}";
        cell.SetActive("btn_extend", slot == null).SetActive("btn_empty", slot is { id: 0 })
            .SetActive("btn_sell", slot is { id: > 0, IsSell: false })
            .SetActive("btn_sold", slot is { id: > 0, IsSell: true });
        if (slot == null) Part("btn_extend").SetText("txt_price", Figures.Number(NextSlotPrice));
        else if (slot.id == 0) FillEmpty(Part("btn_empty"), slot);
        else if (!slot.IsSell) ShowPrice(ShowGoods(Part("btn_sell"), slot.id, slot.count), slot.cost);
        else ShowPrice(ShowGoods(Part("btn_sold"), slot.id, slot.count), GetGoldAfterTax(slot.cost))
            .SetText("txt_name", NameOf(slot.buy, slot.buyer_name))
            .SetTexture("tex_user", PictureOf(slot.buy, slot.photo, slot.photo_url));

        UIWidgetHelper Part(string name) => cell.GetObject(name)!.GetWidgetHelper();
        UIWidgetHelper ShowPrice(UIWidgetHelper view, int gold) =>
            view.SetText("txt_price", $"{gold:N0}").SetTextEffectColor("txt_price", PriceColour(slot));
    }

    protected virtual void FillEmpty(UIWidgetHelper cell, ITEM slot) { }

    public void OnEmptyItemClick(SceneObject button)
    {
        select_index = NumberOf(button);
        if (!UIStallRegister.Sellable.Any()) Tell("713 No goods in the barn.");
        else if (Slots.Get(select_index) is { } slot) BeginFilling(slot);
    }

    protected virtual void BeginFilling(ITEM slot) => register.Open();

    protected bool CheckChoice()
    {
        if (register.item_id < 1) Tell("891 Choose goods first.");
        return register.item_id > 0;
    }

    protected void OnEventNewsstandItemRegister(int index)
    {
        GameEvent.Publish(NEWSTAND_REGISTER, Slots[index].id, Slots[index].count);
        OnCloseRegister();
        UpdateList();
        GameEvent.Publish(STORAGE_UPDATE);
    }

    /// <param name="code">1 when the price was out of its bounds, 0 when the request has failed.</param>
    protected void OnEventNewsstandItemRegisterFail(int code)
    {
        Tell(code == 1 ? "1434 The price range has changed." : "1317 Could not put it up for sale.");
        OnCloseRegister();
    }

    public void OnEventNewsstandItemSell(int index)
    {
        if (index == edit_index) OnTradeItemRemoveClose();
        UpdateList();
    }

    public virtual void OnTradeItemReceive(SceneObject button) => AskToReceive(NumberOf(button));
    public void OnTradeItemReceiveAll() => AskToReceiveAll();

    protected void OnEventNewsstandCoinReceive(int coins, int index) =>
        OnEventNewsstandCoinReceive(new() { [index] = coins });

    protected void OnEventNewsstandCoinReceive(Dictionary<int, int> coinsBySlot)
    {
        foreach (var (index, coins) in coinsBySlot)
        {
            int proceeds = GetGoldAfterTax(coins);
            GameEvent.Publish(GOLD_OBTAIN, count: proceeds, position: PlaceOf(index));
            OnCollected(proceeds);
        }
        Market.Receipt();
        UpdateList();
        if (work != null) work.ChangeState();
    }

    protected virtual void OnCollected(int proceeds) { }

    System.Numerics.Vector3 PlaceOf(int index) => UIPosition.Instance.GetLocalPosition(list.Object.Children[index]);

    public void OnTradeItemRemoveOpen(SceneObject button)
    {
        edit_index = NumberOf(button);
        edit.Active = true;
        FillEdit(edit.GetWidgetHelper(), Slots[edit_index]);
    }

    protected virtual void FillEdit(UIWidgetHelper view, ITEM slot) =>
        ShowGoods(view, slot.id, slot.count).SetText("txt_cost", $"{slot.cost:N0}");

    public void OnTradeItemRemoveClose()
    {
        edit_index = NoSlot;
        edit.Active = false;
    }

    public void OnTradeItemRemove()
    {
        if (edit_index == NoSlot || !AssetHelper.CheckCurrency(KZMType.BlueStone, StallRules.RemovalFee)) return;
        int index = edit_index;
        var goods = new Item(Slots[index].id, Slots[index].count);
        AskToRemove(index, () =>
        {
            if (IsShown) OnEventNewsstandRemove(index, goods);
        });
    }

    void OnEventNewsstandRemove(int index, Item goods)
    {
        OnTradeItemRemoveClose();
        UpdateList();
        if (!Market.HasHandedOut) return;
        Cash.Spend(StallRules.RemovalFee, Rules.RemovalLog, Slots[index].id, this);
        // Not as goods obtained: a mission would count them once more.
        AssetHelper.AddCount(goods.id, goods.count);
        GameEvent.Publish(STORAGE_UPDATE);
        Market.Receipt();
    }

    public void OnAddSlot()
    {
        int price = NextSlotPrice, capacity = Stall!.capacity + 1;
        Cash.AskToAddSlot(price, () => AskForSlot(price, capacity, reply =>
        {
            if (reply.ScriptData.GetIntOrDefault("return_code", -1) != 0)
            {
                Tell("862 This does not work right now.");
                return;
            }
            Stall!.capacity = reply.ScriptData.GetIntOrDefault("result_capacity", capacity);
            UpdateList();
            Cash.Log(price, Rules.SlotLog, Stall.capacity, this);
            ServerPayment.BookCash(reply);
        }));
    }
}
