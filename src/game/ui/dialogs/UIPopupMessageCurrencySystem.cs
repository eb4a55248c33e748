using Engine;

namespace TOWN;

/// <summary>Asks whether a price should be paid. Paying is up to the OK action.</summary>
public class UIPopupMessageCurrencySystem : UIPopupBase
{
    const string Plain = "message_currency_system";

    Action? ok, adv;
    bool showMainUIOnClose = true;
    TypingPause _typing;

    public static SceneObject? Set(string title, string? icon, string desc, CostData cost, Action? ok, bool showMainUIOnClose = true) =>
        Show(Plain, title, icon, desc, cost, ok, null, showMainUIOnClose);

    /// <summary>With a second way: watching an advert instead of paying.</summary>
    public static SceneObject? SetWithAdv(string title, string? icon, string desc, CostData cost, Action? ok, Action? adv,
        bool showMainUIOnClose = true) =>
        Show(Plain + "_with_adv", title, icon, desc, cost, ok, adv, showMainUIOnClose);

    public static SceneObject? SetWithShard(string title, string? icon, string desc, CostData cost, Action? ok, bool showMainUIOnClose = true) =>
        Show(Plain + "_with_shard", title, icon, desc, cost, ok, null, showMainUIOnClose);

    static SceneObject? Show(string name, string title, string? icon, string desc, CostData cost, Action? ok, Action? adv, bool showMainUIOnClose)
    {
        if (UIPopupRoot.Activate<UIPopupMessageCurrencySystem>(name) is not { } dialog) return null;
        dialog.Open(title, icon, desc, cost, ok);
        dialog.adv = adv;
        dialog.showMainUIOnClose = showMainUIOnClose;
        return dialog.Object;
    }

    public void Open(string title, string? icon, string desc, CostData cost, Action? ok)
    {
        Widgets.SetText("txt_title", title).SetText("txt_desc", desc).SetAtlasImage("img_icon", icon)
            .SetAtlasImage("img_currency", AssetHelper.GetResource((int)cost.type))
            .SetText("txt_price", cost.count < 1 ? Localization.Get("23 Free") : $"{cost.count:N0}");
        this.ok = ok;
        _typing.Begin();
        Begin();
    }

    public void OnOk() => Leave(ok);

    public void OnAdv() => RewardAdvertisement.ShowExtraReward(() => Leave(adv), Close);

    public void OnClose() => Close();
    public override void Esc() => Close();
    public void Close() => Leave(null);

    // It is shut and empty before the answer runs: that counts once, and may ask the next question.
    void Leave(Action? answer)
    {
        if (!Object.Active) return;
        Object.Active = false;
        _typing.End();
        answer?.Invoke();
        if (!Object.Active) End(showMainUIOnClose);
    }

    protected override void OnDisable() => ok = adv = null;
}
