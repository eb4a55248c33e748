using Engine;

namespace TOWN;

/// <summary>
/// Sells one item for cash, in a few fixed amounts. It opens over another popup and leaves the HUD alone.
/// </summary>
public class UIPopupBuyItemAmount : UIPopupBase
{
    public UIRepeater list = null!;

    int id;
    List<int> amounts = [];
    Action? @event;
    bool showMainUIOnClose = true;

    /// <param name="amount_type">Which of the settings' lists of amounts.</param>
    /// <param name="event">Runs after a purchase.</param>
    /// <param name="about">What it is good for.</param>
    public void Open(int id, int amount_type, Action? @event = null, bool showMainUIOnClose = true, string about = "")
    {
        this.id = id;
        this.@event = @event;
        this.showMainUIOnClose = showMainUIOnClose;
        amounts = TownGlobalSetting.Instance.buy_amount.amounts[amount_type].list;
        Widgets.SetText("txt_title", AssetHelper.GetName(id)).SetText("txt_about", about);
        list.Show(amounts, (row, amount) => row.SetAtlasImage("img_icon", AssetHelper.GetResource(id))
            .SetText("txt_count", Figures.Count(amount)).SetText("txt_cost", $"{AssetHelper.GetCash(id) * amount:N0}"));
        Begin();
    }

    public void OnBuy(SceneObject row)
    {
        if (id < 1) return;
        int index = row.SiblingIndex;
        var cost = new CostData(KZMType.BlueStone, AssetHelper.GetCash(id) * amounts[index]);
        UIPopupMessageCurrencySystem.Set(Localization.Get("14 Buy items"), AssetHelper.GetResource(id), Localization.Get("15 Pay with cash?"),
            cost, () => Buy(index, cost), showMainUIOnClose);
    }

    void Buy(int index, CostData cost)
    {
        if (id < 1 || !AssetHelper.CheckCurrency(cost)) return;
        GameEvent.Use(cost);
        GameEvent.Obtain(id, amounts[index]);
        SceneTownCurrency.Instance.Add(id, amounts[index]);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUY_ITEM_AMOUNT, id, amounts[index]);
        Cash.Record(cost.count, "광산 산소구매", this).AddNumber("index", index).AddNumber("amount", amounts[index])
            .AddID(id).Send(immediate: true);
        @event?.Invoke();
        Close();
    }

    public override void Esc() => Close();
    public void OnClose() => Close();

    public void Close()
    {
        id = 0;
        @event = null;
        EndOverPage();
    }
}
