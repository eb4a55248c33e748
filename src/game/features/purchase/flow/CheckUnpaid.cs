using System.Collections;
using AzureClient;
using Engine;
using R3;
using TOWN;
using static PurchaseManager;
using static ReceiptAnswer;
using static TOWN.UIPopupMessageSystem.BUTTON_TYPE;

/// <summary>
/// Keeps the purchase under way and proves it to the back end. A receipt stays in the preferences until it is booked or
/// refused, however long that takes; booked goods that the game does not live to hand over come by mail.
/// </summary>
public partial class CheckUnpaid : Component
{
    public enum PurchasePlatform { VEXA_EDITOR, VEXA_ANDROID, VEXA_IOS }

    const int VERIFY_COUNT = 4;
    const float LongestBooking = 30;

    static readonly string[] Keys =
    [
        RECEIPT_DATA, VEXA_PURCHASE_REWARD_CODE, VEXA_ANDROID_PURCHASE_DATA, VEXA_ANDROID_PURCHASE_SIGNATURE,
        VEXA_IOS_PURCHASE_DATA, PURCHASE_DATA_LAST_TIME,
    ];

    [Runtime] public PurchasePlatform purchasePlatform;

    int current_verify_count;
    /// <summary>The purchase was found again after an interruption, so the player does not expect its goods.</summary>
    bool existReceipt;
    PurchaseData? purchaseData;
    /// <summary>The name under which the back end owes the goods, until it hears that they are saved.</summary>
    string? claim;

    [Runtime]
    public PurchaseData? PurchaseData
    {
        get => purchaseData;
        set
        {
            purchaseData = value;
            SavePurchaseData();
        }
    }

    public bool HoldsReceipt => Preferences.Has(VEXA_IOS_PURCHASE_DATA)
        || Preferences.Has(VEXA_ANDROID_PURCHASE_DATA) && Preferences.Has(VEXA_ANDROID_PURCHASE_SIGNATURE);

    PurchaseManager Manager => Get<PurchaseManager>()!;
    static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;

    protected override void Awake() => SetPurchasePlatform();

    protected override void Start()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.LOAD_COMPLETE).Subscribe(_ => CheckExistReceipt()).AddTo(this);
        GameEvent.onReconnectComplete.Subscribe(_ => CheckExistReceipt()).AddTo(this);
    }

    public void SetPurchasePlatform() => purchasePlatform = PurchasePlatform.VEXA_ANDROID;

    /// <summary>Only its id: the goods of a purchase are never taken from a file that anybody can edit.</summary>
    public void SavePurchaseData()
    {
        if (purchaseData != null) Preferences.Set(RECEIPT_DATA, purchaseData.id);
    }

    public void LoadPurchaseData()
    {
        int id = Preferences.Int(RECEIPT_DATA);
        purchaseData = id == 0 ? null : PackageOf(id);
    }

    /// <summary>A package that is no longer on offer is still delivered, so it needs no more than its id.</summary>
    static PurchaseData PackageOf(int id) => Packages.Find(id) ?? new() { id = id };

    public void DeletePurchaseData()
    {
        current_verify_count = 0;
        foreach (string key in Keys) Preferences.Delete(key);
        Preferences.Flush();
    }

    public void SaveRewardCode() => Preferences.Set(VEXA_PURCHASE_REWARD_CODE, GetRewardCode());

    /// <summary>
    /// What the game believes it has sold. It travels with the receipt; the back end goes by its tables.
    /// </summary>
    public string GetRewardCode()
    {
        if (purchaseData == null) return "";
        var code = new AZRequestData().AddString("playerID", GameSparksHelpers.GetPlayerID())
            .AddString("Mail", purchaseData.mail ? "true" : "false");
        foreach (var item in purchaseData.values) code.AddString($"{item.id}", $"{item.count}");
        return code.JSON;
    }

    /// <summary>Takes up a purchase that was interrupted.</summary>
    public void CheckExistReceipt()
    {
        if (Manager.IsPurchasing() || !USER.User.current.own) return;
        if (HoldsReceipt) Resume();
        else if (Preferences.Has(RECEIPT_DATA) || Shop.unfinished_order) IslandStore.FindUnfinished(OnUnfinished);
    }

    void OnUnfinished(string? receipt)
    {
        if (Manager.IsPurchasing()) return;
        Shop.unfinished_order = false;
        if (receipt != null && Get<VexaPurchase>()!.Keep(receipt)) Resume();
        else DeletePurchaseData();
    }

    void Resume()
    {
        existReceipt = true;
        LoadPurchaseData();
        Manager.purchaseState = PurchaseState.CHECK_SERVER;
    }

    public void VerifyReceipt()
    {
        if (current_verify_count++ >= VERIFY_COUNT) AskToRetry();
        else if (purchasePlatform == PurchasePlatform.VEXA_IOS)
            VerifyVexaPurchaseIOS(Preferences.Text(VEXA_IOS_PURCHASE_DATA));
        else if (purchasePlatform == PurchasePlatform.VEXA_ANDROID)
            VerifyVexaPurchaseAndroid(
                Preferences.Text(VEXA_ANDROID_PURCHASE_DATA), Preferences.Text(VEXA_ANDROID_PURCHASE_SIGNATURE));
    }

    /// <summary>What is under way is forgotten. The receipt stays.</summary>
    public void StopVerifying()
    {
        StopRoutines();
        current_verify_count = 0;
        claim = null;
    }

    // The shop is free again meanwhile: the receipt is taken up at the next chance.
    void AskToRetry()
    {
        current_verify_count = 0;
        Manager.purchaseState = PurchaseState.PURCHASE_FAILED;
        string text = $"{Localization.Get("379 Could not reach the server...")}\n{Localization.Get("store.kept")}";
        UIPopupMessageSystem.Set(Localization.Get("378 Notice"), null, text, CONFIRM_AND_CANCEL, () => StartRoutine(Retry()));
    }

    IEnumerator Retry()
    {
        while (Manager.purchaseState == PurchaseState.PURCHASE_FAILED) yield return null;
        CheckExistReceipt();
    }

    public void VerifyVexaPurchaseAndroid(string receiptData, string signature)
    {
        if (receiptData == "" || signature == "") FailForEmptyReceipt();
        else StartRoutine(Validate(Validation(receiptData).SetEventAttribute("Signature", signature)));
    }

    public void VerifyVexaPurchaseIOS(string receiptData)
    {
        if (receiptData == "") FailForEmptyReceipt();
        else StartRoutine(Validate(Validation(receiptData).SetEventAttribute("PurchasePrice", 1)));
    }

    // It can never be booked, and would stand in the way of every later purchase.
    void FailForEmptyReceipt()
    {
        FailedReceipt();
        Alert(Localization.Get("446 Purchase failed"), $"{Localization.Get("459 The receipt is empty.")}\n{Localization.Get("452 No money was taken. Please...")}");
    }

    LogEventRequest Validation(string receipt) => GameSparksHelpers.Request("LOCAL_ORDER")
        .SetEventAttribute("ReceiptJson", receipt)
        .SetEventAttribute("CustomTags", Preferences.Text(VEXA_PURCHASE_REWARD_CODE, GetRewardCode()));

    IEnumerator Validate(LogEventRequest request)
    {
        LogEventResponse? reply = null;
        request.Send(answer => reply = answer, NetworkHelper.Patience);
        while (reply == null) yield return null;
        int? result = reply.ScriptData?.GetInt("result");
        if (reply.HasErrors) VerifyReceipt();
        else if (result == Accepted) yield return _BuyVirtualGoodResponse(reply.ScriptData!.GetString("orderId") ?? "");
        else if (result == Used) UsedReceipt();
        else Reject();
    }

    IEnumerator _BuyVirtualGoodResponse(string order)
    {
        double deadline = Time.Now + LongestBooking;
        while (true)
        {
            LogEventResponse? reply = null;
            GameSparksHelpers.Request("BuyVirtualGoodResponse").SetEventAttribute("orderId", order)
                .Send(answer => reply = answer, NetworkHelper.Patience);
            while (reply == null) yield return null;
            int result = reply.ScriptData?.GetInt("result") ?? NothingThere;
            // An error is no refusal: the order may well have been booked.
            if (reply.HasErrors) VerifyReceipt();
            else if (result == Accepted) Booked(order, reply.ScriptData!);
            else if (result == NothingThere) Reject();
            else if (Time.Now < deadline) continue;
            else AskToRetry();
            yield break;
        }
    }

    void Booked(string order, AZData booking)
    {
        var goods = booking.GetGSDataList("goods") ?? [];
        // The receipt may be of an earlier package than the one that was asked for last.
        purchaseData = PackageOf(booking.GetIntOrDefault("package"))
            .WithGoods(goods.Select(item => new Item(item.GetIntOrDefault("id"), item.GetIntOrDefault("count"))));
        claim = "order " + order;
        Shop.last_purchase_time = booking.GetNumberOrDefault("last_purchase_time");
        if (booking.GetObject("TimeRush") is { } rush) Shop.time_rush = new(rush);
        InterstitialAdvertisement.next_ad_time = booking.GetNumberOrDefault("next_ad_time");
        InterstitialAdvertisement.is_purchaser = booking.GetBooleanOrDefault("is_purchaser", true);
        Succeed();
    }

    void Succeed()
    {
        if (existReceipt) ProvideItem();
        else Manager.purchaseState = PurchaseState.PURCHASE_SUCCESS;
        GameEvent.Publish(GameEvent.BEHAVIOUR.IN_APP_PURCHASE, count: 1);
        existReceipt = false;
        DeletePurchaseData();
    }

    /// <summary>Says why goods are about to arrive. They do however the message is closed.</summary>
    public void ProvideItem()
    {
        Release();
        var message = UIPopupMessageSystem.Set(Localization.Get("450 Purchase restored"), null,
            Localization.Get("456 Your earlier purchase is..."), CONFIRM);
        StartRoutine(SucceedAfter(message));
    }

    IEnumerator SucceedAfter(SceneObject? message)
    {
        while (message != null && message.Active) yield return null;
        Manager.purchaseState = PurchaseState.PURCHASE_SUCCESS;
    }

    /// <summary>The goods are in the player's record. The back end hears so together with the save.</summary>
    public void Delivered()
    {
        if (claim != null) GameSparksContents.Instance.save.Receipt([claim]);
        claim = null;
        purchaseData = null;
        Preferences.Delete(RECEIPT_DATA);
    }

    void Reject()
    {
        FailedReceipt();
        VexaPurchase.CopySupportAddress();
        Alert(Localization.Get("446 Purchase failed"), $"{Localization.Get("store.refused")}\n{Localization.Get("452 No money was taken. Please...")}");
    }

    public void FailedReceipt()
    {
        DeletePurchaseData();
        existReceipt = false;
        Manager.purchaseState = PurchaseState.PURCHASE_FAILED;
    }

    /// <summary>It was booked while the game was away, and its goods have gone by mail.</summary>
    public void UsedReceipt()
    {
        FailedReceipt();
        UIToast.Message(Localization.Get("store.mailed"));
    }
}
