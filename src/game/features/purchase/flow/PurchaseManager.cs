using System.Collections;
using System.Numerics;
using Engine;
using TOWN;
using static PurchaseManager.PurchaseState;

/// <summary>
/// The one way to buy something in the store, one purchase at a time. The store gives a receipt, <see
/// cref="CheckUnpaid"/> has it booked, and the goods are handed over here.
/// </summary>
public class PurchaseManager : Singleton<PurchaseManager>
{
    public enum PurchaseState { IDLE, PURCHASING, PURCHASE_SUCCESS, PURCHASE_FAILED, UNPAID, CHECK_SERVER }

    public delegate void PurchaseHandler(bool success);

    /// <summary>The preferences that carry a purchase under way over a restart.</summary>
    public const string VEXA_ANDROID_PURCHASE_DATA = "android_purchase_data",
        VEXA_ANDROID_PURCHASE_SIGNATURE = "android_purchase_signature", VEXA_IOS_PURCHASE_DATA = "ios_purchase_data",
        RECEIPT_DATA = "purchase_data", VEXA_PURCHASE_REWARD_CODE = "vexa_purchase_reward_code",
        PURCHASE_DATA_LAST_TIME = "purchase_data_last_time";

    const float PollSeconds = .3f, BlockSeconds = 30, BackKeyLockSeconds = 40, LongestSave = 3;

    public CheckUnpaid unpaid = null!;
    [Runtime] public PurchaseState purchaseState;

    readonly List<PurchaseHandler> purchaseHandler = [];

    public static PurchaseManager instance => Instance;

    Purchase purchase => Get<Purchase>()!;

    static GameSparksSave Save => GameSparksContents.Instance.save;
    static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;
    static bool IsSignedIn => NetworkHelper.Available() && NetEventManager.Instance.IsCheck();

    public void SetPurchaseHandler(PurchaseHandler handler) => purchaseHandler.Add(handler);

    public void DeletePurchaseHandler(PurchaseHandler handler)
    {
        if (purchaseHandler.LastIndexOf(handler) is >= 0 and var newest) purchaseHandler.RemoveAt(newest);
    }

    public void ExecuteHandler(bool isSuccess)
    {
        foreach (var handler in purchaseHandler.ToArray()) Guard.Run(() => handler(isSuccess));
    }

    public bool IsPurchasing() => purchaseState != IDLE;
    public void InitializePurchasing() => purchase.InitializePurchasing();

    /// <returns>Whether it has begun. Only then will the handlers hear a result for this package.</returns>
    public bool RequestPurchase(PurchaseData? data)
    {
        if (!NetworkHelper.Available() || IsPurchasing() || data == null) return false;
        // A second receipt would take the place of the one that still waits for the back end.
        if (unpaid.HoldsReceipt)
        {
            unpaid.CheckExistReceipt();
            if (IsPurchasing()) Hold();
            return false;
        }
        purchaseState = PURCHASING;
        Hold();
        StartRoutine(SaveThenBuy(data));
        return true;
    }

    IEnumerator SaveThenBuy(PurchaseData data)
    {
        if (Save.HasPurchaseInfo()) yield return Save.Drain(LongestSave);
        if (Save.HasPurchaseInfo())
        {
            Fail(Localization.Get("378 Notice"), Localization.Get("901 Your game is being saved..."));
            yield break;
        }
        unpaid.PurchaseData = data;
        unpaid.SaveRewardCode();
        Preferences.Flush();
        purchase.RequestPurchase(data);
    }

    public void Fail(string title, string message)
    {
        purchaseState = PURCHASE_FAILED;
        Alert(title, message);
    }

    public static void Alert(string title, string message) =>
        NativeManager.Instance.ShowNativePopup(title, message, Localization.Get("3 OK"));

    /// <summary>Keeps pointer and back key from the game while an answer is awaited.</summary>
    public static void Hold()
    {
        LockBackKey(BackKeyLockSeconds);
        if (NetBlock.Instance != null) NetBlock.Instance.Show(type: 1, delay: 0, BlockSeconds);
    }

    public static void Release()
    {
        LockBackKey(1);
        GameSparksItem.NetBlockOff();
    }

    static void LockBackKey(float seconds)
    {
        if (SceneTown.Instance != null) SceneTown.Instance.EscLockTime = Time.Now + seconds;
    }

    protected override void Start() => StartRoutine(CheckState());

    // When the game signs in anew, the back end mails what it has booked: handing it over here too would double it.
    protected override void Update()
    {
        if (purchaseState is not (PURCHASING or PURCHASE_SUCCESS) || NetEventManager.Instance.IsCheck()) return;
        unpaid.StopVerifying();
        Finish(success: false);
    }

    IEnumerator CheckState()
    {
        object pause = PollSeconds;
        while (true)
        {
            switch (purchaseState)
            {
                case PURCHASE_SUCCESS or PURCHASE_FAILED:
                    Guard.Run(() => Finish(purchaseState == PURCHASE_SUCCESS));
                    break;
                case UNPAID:
                    purchaseState = PURCHASING;
                    unpaid.VerifyReceipt();
                    break;
                case CHECK_SERVER:
                    yield return 1f;
                    while (!IsSignedIn || !SceneTown.done) yield return null;
                    purchaseState = UNPAID;
                    break;
            }
            yield return pause;
        }
    }

    void Finish(bool success)
    {
        purchaseState = IDLE;
        Release();
        ExecuteHandler(success && Pay());
    }

    /// <summary>Reports and hands over the keeper's package. False when there is none.</summary>
    public bool Pay()
    {
        if (unpaid.PurchaseData is not { } data)
        {
            Alert(Localization.Get("446 Purchase failed"), $"{Localization.Get("448 It could not be completed")}. {Localization.Get("452 No money was taken. Please...")}");
            return false;
        }
        LogEventHelper.KPI_Purchase(data.package, data.product_id, data.revenue);
        int levelPack = GameDatabase.Instance.start_packages.FindIndex(package => package.id == data.id);
        if (levelPack >= 0) LogEventHelper.KPI_PurchaseRankupPackage(UserHelper.GetRank(), levelPack);
        ProvideItem();
        unpaid.Delivered();
        return true;
    }

    public void ProvideItem()
    {
        if (unpaid.PurchaseData is not { } data) return;
        if (data.values.Count > 0 && data.mail) AnnounceMail(data);
        else if (data.values.Count > 0) Give(data);
        NoteBought(data.id);
    }

    static void AnnounceMail(PurchaseData data)
    {
        Show(data.values, "town_purchase_complete_mail");
        GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC);
    }

    void Give(PurchaseData data)
    {
        foreach (var item in data.values) GameEvent.Obtain(item.id, item.count, new Vector3(UITools.Half, 0));
        Show(data.values, "town_purchase_complete");
        if (data.values.Find(item => item.id.IsCurrency(KZMType.BlueStone)) is not { count: var cash }) return;
        LogEvent.GetCachedLogItem("ProvideItem").AddID(data.id).AddCount(cash).Add("value", (double)data.price).Send();
        Cash.Gain(cash, "현금 패키지 : " + data.package, this).AddID(data.id).Send(immediate: true);
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_PURCHASE_CASH_OBTAIN, count: cash);
    }

    /// <summary>Shows goods that the player has already.</summary>
    public static void Show(IEnumerable<Item> goods, string dialog, bool fast = false) =>
        UIPopupReward.Popup(dialog).SetTitle(Localization.Get("228 Purchased")).AddList(goods)
            .SetGameEventPublish(false).SetSave(false).SetDelayTimeAfterReward(0).Open(_isView: true, fast);

    // Not left to the page that sold it: that may be closed by now.
    static void NoteBought(int id)
    {
        switch (PackageRules.KindOf(id))
        {
            // Cash stays on sale: what has been bought this week only bears a mark.
            case PackageKind.DailyGift or PackageKind.Dated or PackageKind.Cash:
                Shop.SET_PURCHASE_LOG(id);
                break;
            // A host's bundle says by itself whether it is sold once.
            case PackageKind.Once when Packages.RemoteBundle(id) is not { once: false }:
                Shop.SET_ONLY_ONE(id);
                break;
            case PackageKind.HotTime:
                Shop.SET_HOT_TIME(Shop.GetHotTimePackageID(), 0, complete: true);
                break;
            case PackageKind.GoldSale:
                Shop.gold_discount_sale.list.AddOnce(id);
                Shop.SET_GOLD_DISCOUNT_SALE();
                break;
            case PackageKind.TipSale:
                Shop.tip_discount_sale.list.AddOnce(id);
                Shop.SET_TIP_DISCOUNT_SALE();
                break;
            case PackageKind.StarSale:
                Shop.star_discount_sale.list.AddOnce(id);
                Shop.SET_STAR_DISCOUNT_SALE();
                break;
            case PackageKind.Subscription:
                Shop.PURCHASE_MONTH_SUBSCRIBE(id);
                Preferences.Delete(UIPopupMonthSubscribePackage.Seen);
                break;
            case PackageKind.Plain when GameDatabase.Instance.pass_packages.Find(pass => pass.id == id) is { } pass:
                UIPopupShopPass.Begin(pass.event_id, pass.values);
                break;
            case PackageKind.Plain when Packages.RemoteBundle(id) is { once: true }:
                Shop.SET_ONLY_ONE(id);
                break;
        }
    }
}
