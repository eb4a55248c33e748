using AzureClient;

/// <summary>
/// Our stand-in for a platform's store. It asks Buy or Cancel and takes no money. Its till stands in the back end,
/// which alone can write a receipt. Every purchase ends in exactly one call of the listener.
/// </summary>
public sealed class IslandStore(VexaPurchase listener)
{
    public enum Failure
    {
        PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid, UserCancelled,
        PaymentDeclined, DuplicateTransaction, Unknown,
    }

    public sealed record Product(string Id, int Won, float Dollars)
    {
        public string LocalizedPrice => Localization.Format("store.price", Dollars, Won);
    }

    /// <summary>
    /// Packages of one price share a product; the first of them names that price. The host may offer newer tables after the store has opened.
    /// </summary>
    public static Product? Find(string id) =>
        id != "" && Packages.All.FirstOrDefault(package => package.product_id == id) is { price: > 0 } first ? new(id, first.price, first.revenue) : null;

    public void InitiatePurchase(Product product, PurchaseData package)
    {
        PurchaseManager.Release();
        UIPopupRoot.Activate<UIPopupStoreCounter>("store_counter")!.Open(package, product.LocalizedPrice, buy =>
        {
            if (buy) Pay(product, package);
            else listener.OnPurchaseFailed(product, Failure.UserCancelled);
        });
    }

    void Pay(Product product, PurchaseData package)
    {
        PurchaseManager.Hold();
        GameSparksHelpers.Request("STORE_PAY").SetEventAttribute("product", product.Id)
            .SetEventAttribute("package", package.id)
            .SetEventAttribute("shown", package.values.ConvertAll<AZData>(item => new AZRequestData().AddNumber("id", item.id).AddNumber("count", item.count)))
            .Send(reply =>
            {
                if (reply.HasErrors) listener.OnPurchaseFailed(product, Failure.PurchasingUnavailable);
                else if (reply.ScriptData?.GetInt("result") == ReceiptAnswer.Declined) listener.OnPurchaseFailed(product, Failure.PaymentDeclined);
                else if (ReceiptIn(reply) is { } receipt) listener.ProcessPurchase(product.Id, receipt);
                else listener.OnPurchaseFailed(product, Failure.ProductUnavailable);
            }, NetworkHelper.Patience);
    }

    /// <summary>
    /// Asks for a receipt that never reached the game. Without an answer the question can be asked again.
    /// </summary>
    /// <param name="answered">Hears the receipt, or null when there is none.</param>
    public static void FindUnfinished(Action<string?> answered) =>
        GameSparksHelpers.Request("STORE_UNFINISHED").Send(reply =>
        {
            if (!reply.HasErrors) answered(ReceiptIn(reply));
        }, NetworkHelper.Patience);

    static string? ReceiptIn(LogEventResponse reply)
    {
        if (reply.ScriptData is not { } till || till.GetInt("result") != 0) return null;
        var payload = new AZRequestData()
            .AddString("json", till.GetString("json")).AddString("signature", till.GetString("signature"));
        return new AZRequestData().AddString("Payload", payload.JSON).JSON;
    }
}

/// <summary>The store's own question. Whatever takes it off the screen, but Buy, means Cancel.</summary>
public class UIPopupStoreCounter : UIPopupBase
{
    const float CentsPerDollar = 100;
    /// <summary>As the packages are priced.</summary>
    const int WonPerDollar = 1300;

    Action<bool>? answer;

    public void Open(PurchaseData package, string price, Action<bool> answer)
    {
        Widgets.SetAtlasImage("img_package", package.resource).SetText("txt_package", package.Title)
            .SetText("txt_price", price).SetRewards("wdg_rewards", package.values).SetText("txt_purse", "");
        this.answer = answer;
        GameSparksHelpers.Request("STORE_PURSE").Send(reply =>
        {
            if (!reply.HasErrors && this != null && reply.ScriptData?.GetInt("cents") is { } cents)
                Widgets.SetText("txt_purse",
                    Localization.Format(cents < VoucherRules.Most ? "store.purse" : "store.purse.full", Price(cents), Price(VoucherRules.AWeek)));
        }, NetworkHelper.Patience);
    }

    static string Price(int cents) =>
        Localization.Format("store.price", cents / CentsPerDollar, (int)(cents / CentsPerDollar) * WonPerDollar);

    public void OnOk() => Leave(buy: true);
    public void OnClose() => Leave(buy: false);
    public override void Esc() => OnClose();

    protected override void OnDisable()
    {
        if (!Object.Active) Leave(buy: false);
    }

    void Leave(bool buy)
    {
        var tell = answer;
        answer = null;
        Object.Active = false;
        tell?.Invoke(buy);
    }
}
