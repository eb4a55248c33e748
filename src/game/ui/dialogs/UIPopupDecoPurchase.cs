using Engine;

namespace TOWN;

/// <summary>Offers to pay a price in VIP coins with cash instead. It is for its action to take the cash.</summary>
public class UIPopupDecoPurchase : UIPopup
{
    public Label clover = null!, cash = null!, desc = null!;

    Action? onOk;

    public static UIPopupDecoPurchase OpenPopup() => UIPopupRoot.Activate<UIPopupDecoPurchase>("deco_purchase")!;

    /// <summary>The usual question. <paramref name="pay"/> is given the price in cash, once the player has it.</summary>
    public static void Offer(int vipCoins, Action<CostData> pay)
    {
        var price = new CostData(KZMType.BlueStone, vipCoins * TownGlobalSetting.Instance.town.cash_per_vipcoin);
        OpenPopup().SetTip(vipCoins).SetCash(price.count).SetDesc(Localization.Get("1479 Pay with cash instead?")).SetOnOk(() =>
        {
            if (AssetHelper.CheckCurrency(price)) pay(price);
        }).Open();
    }

    public UIPopupDecoPurchase SetDesc(string text) => Write(desc, text);
    public UIPopupDecoPurchase SetTip(int total) => Write(clover, $"{total:N0}");
    public UIPopupDecoPurchase SetTip(int count, int total) => Write(clover, $"{count:N0}/{total:N0}");
    public UIPopupDecoPurchase SetCash(int count) => Write(cash, $"{count:N0}");

    UIPopupDecoPurchase Write(Label label, string text)
    {
        label.Text = text;
        return this;
    }

    public UIPopupDecoPurchase SetOnOk(Action action)
    {
        onOk = action;
        return this;
    }

    public void OnOk()
    {
        var answer = onOk;
        Close();
        answer?.Invoke();
    }

    public override void Close()
    {
        onOk = null;
        EndOverPage();
    }
}
