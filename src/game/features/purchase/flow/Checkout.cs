using Engine;
using TOWN;

/// <summary>
/// What is asked before the store is: of the back end, and of the shop record before and after its answer.
/// </summary>
public sealed record OfferCheck(Action<int, Action> Ask, Func<int, bool>? Before = null, Func<int, bool>? After = null)
{
    static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;

    public static OfferCheck None => new((_, allowed) => allowed());
    public static OfferCheck Dated => new(Shop.CHECK_PURCHASE);
    public static OfferCheck Monthly => Dated with { After = Shop.GetPurchasable };
    public static OfferCheck Weekly =>
        new((_, allowed) => Shop.PURCHASE_GET_PACKAGE(allowed), After: Shop.CheckWeeklyItem);
    public static OfferCheck OnlyOne => new(Shop.CHECK_ONLY_ONE);
    public static OfferCheck Unbought => OnlyOne with { Before = Shop.CheckOnlyOneAble };
}

/// <summary>
/// The way of one page or popup from its buy button to the store. It hears the result while that is shown.
/// </summary>
public class Checkout : Component
{
    Action? purchaseCompleteEvent;

    static PurchaseManager Manager => PurchaseManager.instance;

    public static void LogPackage(int id) => LogEvent.GetCachedLogItem("PurchasePackage").AddID(id).Send();

    /// <summary>Tells the player if another purchase is under way.</summary>
    public static bool IsBusy()
    {
        if (!Manager.IsPurchasing()) return false;
        string text = $"{Localization.Get("483 Another purchase is being...")} {Localization.Get("484 Please try again shortly.")}";
        UIPopupMessageSystem.Set(Localization.Get("482 Purchase"), null, text, UIPopupMessageSystem.BUTTON_TYPE.CONFIRM);
        return true;
    }

    /// <param name="bought">Runs when the goods have arrived, if the screen is still there.</param>
    /// <param name="log">Hears the package's id when the store is about to be asked.</param>
    public static void Buy(
        Component screen, PurchaseData? package, OfferCheck check, Action? bought, Action<int>? log = null)
    {
        if (IsBusy()) return;
        if (package == null) UIToast.Message(Localization.Get("437 This offer is not available."));
        else if (Allows(check.Before)) check.Ask(package.id, Confirmed);

        void Confirmed()
        {
            if (screen == null || !screen.Object.ActiveInTree || IsBusy() || !Allows(check.After)) return;
            log?.Invoke(package.id);
            if (Manager.RequestPurchase(package)) screen.Object.GetOrAdd<Checkout>().purchaseCompleteEvent = bought;
        }

        bool Allows(Func<int, bool>? rule)
        {
            if (rule == null || rule(package.id)) return true;
            UIToast.Message(Localization.Get("342 Already bought."));
            return false;
        }
    }

    protected override void OnEnable() => Manager.SetPurchaseHandler(PurchaseComplete);

    protected override void OnDisable()
    {
        Manager.DeletePurchaseHandler(PurchaseComplete);
        purchaseCompleteEvent = null;
    }

    // A failure clears the action too, or the next success would run it for a package that was never bought.
    public void PurchaseComplete(bool success)
    {
        var bought = purchaseCompleteEvent;
        purchaseCompleteEvent = null;
        if (success) bought?.Invoke();
    }
}
