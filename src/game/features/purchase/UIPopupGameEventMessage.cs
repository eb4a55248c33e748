using Engine;
using TOWN;

/// <summary>
/// Says on the popup "message" that a currency has run short. OK leads to the tab of the shop that sells it.
/// </summary>
public class UIPopupGameEventMessage : Component
{
    sealed record Shortage(KZMType Currency, string Text, string Tag, UIPopupEventShop.TYPE Tab);

    static readonly Shortage[] Shortages =
    [
        new(KZMType.BlueStone, "39 Not enough cash. Visit the...", "buy_cash", UIPopupEventShop.TYPE.CASH),
        new(KZMType.Gold, "40 Not enough gold. Visit the...", "buy_coin", UIPopupEventShop.TYPE.GOLD),
        new(KZMType.Clover, "1451 Not enough tips. Visit the...", "buy_tip", UIPopupEventShop.TYPE.TIP),
    ];

    public Sprite icon = null!;

    [Runtime] public string event_tag = "";
    [Runtime] public int id, count;

    Shortage? Pending => Array.Find(Shortages, shortage => shortage.Tag == event_tag);

    public static void PurchaseCash() => PurchaseCurrency(KZMType.BlueStone);
    public static void PurchaseCoin() => PurchaseCurrency(KZMType.Gold);
    public static void PurchaseTip() => PurchaseCurrency(KZMType.Clover);
    public static void PurchaseCurrency(int id) => PurchaseCurrency((KZMType)id);

    public static void PurchaseCurrency(KZMType id)
    {
        if (Array.Find(Shortages, shortage => shortage.Currency == id) is { } lack)
            Set(Localization.Get(lack.Text), lack.Tag, 0, 0, okcancel: true);
    }

    public static void Set(string title, string tag, int id, int count, bool okcancel)
    {
        if (UIPopupRoot.Instance == null || UIPopupRoot.Instance.Get("message") == null) return;
        UIPopupRoot.Activate<UIPopupGameEventMessage>("message")?.Open(title, tag, id, count, okcancel);
    }

    public void Open(string title, string tag, int id, int count, bool okcancel)
    {
        var tab = Array.Find(Shortages, shortage => shortage.Tag == tag)?.Tab ?? UIPopupEventShop.TYPE.NONE;
        Get<UIPopupMessage>()!.Open(title, () => UIPopupEventShop.OpenAt(tab), okcancel);
        event_tag = tag;
        this.id = id;
        this.count = count;
        icon.Object.Active = Pending != null;
        if (Pending is { } lack) UIAtlasManager.Instance.Set(icon, AssetHelper.GetResource((int)lack.Currency), false);
    }

    public void Clear()
    {
        event_tag = "";
        id = count = 0;
        icon.Object.Active = false;
    }

    protected override void OnDisable() => Clear();
}
