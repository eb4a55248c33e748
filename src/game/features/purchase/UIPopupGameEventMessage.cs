/// <summary>Tells the player that a currency has run short. No shop offers more of it.</summary>
public static class UIPopupGameEventMessage
{
    public static void PurchaseCash() => UIToast.Message(Localization.Get("shop.short.cash"));
    public static void PurchaseCoin() => UIToast.Message(Localization.Get("shop.short.gold"));
    public static void PurchaseTip() => UIToast.Message(Localization.Get("shop.short.tip"));
}
