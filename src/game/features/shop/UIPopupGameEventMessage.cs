/// <summary>Tells the player that a currency has run short. There is no shop to offer more yet.</summary>
public class UIPopupGameEventMessage
{
    public static void PurchaseCash() => UIToast.Message(Localization.Get("39"));
    public static void PurchaseCoin() => UIToast.Message(Localization.Get("40"));
    public static void PurchaseTip() => UIToast.Message(Localization.Get("1451"));
}
