using AzureClient;
using Engine;
using TOWN;
using static PurchaseManager;

/// <summary>What the purchase manager needs of a store.</summary>
public abstract class Purchase : Component
{
    public virtual bool IsInitialized() => false;
    public virtual void InitializePurchasing() { }
    public virtual void RequestPurchase(int currencyID) { }
    public virtual void RequestPurchase(PurchaseData? data) { }
}

/// <summary>Talks to the store: keeps the receipt of what it confirms, and words what it refuses.</summary>
public class VexaPurchase : Purchase
{
    static IslandStore? storeController;

    string androidReceiptData = "", androidReceiptSignature = "";

    static VexaPurchase() => World.Emptied += static () => storeController = null;

    public string AndroidReceiptData => androidReceiptData;
    public string AndroidReceiptSignature => androidReceiptSignature;

    PurchaseManager Manager => Get<PurchaseManager>()!;

    /// <param name="price">In won, for as long as the store names none.</param>
    public static string GetLocalizedPriceByID(string product_id, int price) =>
        storeController != null && IslandStore.Find(product_id) is { } product ? product.LocalizedPrice : InWon(price);

    /// <summary>With the narrow won sign: our fonts lack the wide one.</summary>
    public static string InWon(int price) => $"₩{price:N0}";

    public static void CopyToClipBoard(string text) => Window.Clipboard = text;

    public static void CopySupportAddress()
    {
        if (Addresses.Has(Addresses.Support)) CopyToClipBoard(Addresses.Get(Addresses.Support));
    }

    public override bool IsInitialized() => storeController != null;

    public override void InitializePurchasing()
    {
        if (!NetworkHelper.Available() || IsInitialized()) return;
        if (Packages.All.Any()) OnInitialized(new(this));
        else OnInitializeFailed();
    }

    public static void OnInitialized(IslandStore controller) => storeController = controller;
    public static void OnInitializeFailed() => Alert(Localization.Get("451 Notice"), Localization.Get("457 The store is not ready."));

    public static string Getproduct_idByid(int id) => Packages.Find(id)?.product_id ?? "";

    public override void RequestPurchase(int currencyID) => RequestPurchase(Packages.Find(currencyID) ?? new());

    public override void RequestPurchase(PurchaseData? data)
    {
        if (data == null) return;
        InitializePurchasing();
        string listed = Getproduct_idByid(data.id);
        RequestPurchaseByproduct_id(listed != "" ? listed : data.product_id, data);
    }

    public void RequestPurchaseByproduct_id(string product_id, PurchaseData package)
    {
        if (product_id == "") Manager.Fail(Localization.Get("446 Purchase failed"), $"{Localization.Get("458 Unknown product")}({product_id})");
        else RequestBuyItem(product_id, package);
    }

    public void RequestBuyItem(string product_id, PurchaseData package)
    {
        if (storeController == null) Refuse(product_id, "IapNotInitialized", Localization.Get("457 The store is not ready."));
        else if (IslandStore.Find(product_id) is { } product) storeController.InitiatePurchase(product, package);
        else Refuse(product_id, "NotPurchasingProduct", Localization.Get("787 This product cannot be..."));
    }

    /// <summary>From here on the stored receipt alone carries the purchase.</summary>
    public void ProcessPurchase(string product_id, string receipt)
    {
        if (receipt == "") Refuse(product_id, "NoReceipt", Localization.Get("736 The purchase could not be..."));
        else if (!Keep(receipt)) Refuse(product_id, "IncorrectReceipt", Localization.Get("460 The receipt could not be read."));
        else Manager.purchaseState = PurchaseState.CHECK_SERVER;
    }

    /// <summary>False for a receipt that lacks its text or its signature.</summary>
    public bool Keep(string receipt)
    {
        var payload = new AZRequestData(new AZRequestData(receipt).GetString("Payload"));
        androidReceiptData = payload.GetString("json") ?? "";
        androidReceiptSignature = payload.GetString("signature") ?? "";
        if (androidReceiptData == "" || androidReceiptSignature == "") return false;
        SaveReceiptData();
        return true;
    }

    public void SaveReceiptData()
    {
        Preferences.Set(VEXA_ANDROID_PURCHASE_DATA, androidReceiptData);
        Preferences.Set(VEXA_ANDROID_PURCHASE_SIGNATURE, androidReceiptSignature);
        Preferences.Set(PURCHASE_DATA_LAST_TIME, Time.UtcNow.Ticks);
        Preferences.Flush();
    }

    public void OnPurchaseFailed(IslandStore.Product product, IslandStore.Failure reason)
    {
        Manager.purchaseState = PurchaseState.PURCHASE_FAILED;
        LogFailure(product.Id, $"{reason}");
        bool unexpected = reason is not (IslandStore.Failure.UserCancelled or IslandStore.Failure.PaymentDeclined);
        if (unexpected) CopySupportAddress();
        string text = reason switch
        {
            IslandStore.Failure.UserCancelled => Localization.Get("735 Purchase cancelled."),
            IslandStore.Failure.PaymentDeclined => Localization.Get("store.declined"),
            _ => $"{Localization.Get("736 The purchase could not be...")}\n(err : {reason})",
        };
        UIPopupMessageSystem.Set(Localization.Get("447 Store message"), null, text, UIPopupMessageSystem.BUTTON_TYPE.CONFIRM);
    }

    void Refuse(string product_id, string code, string message)
    {
        Manager.Fail(Localization.Get("446 Purchase failed"), message);
        LogFailure(product_id, code);
    }

    static void LogFailure(string product_id, string code) =>
        LogEvent.GetCachedLogItem("PurchaseFailed").AddID(product_id).Add("code", code).Send();
}
