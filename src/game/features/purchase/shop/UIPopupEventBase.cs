using Engine;

namespace TOWN;

/// <summary>A page of the event shop: a file of content/shop/pages. The shop shows one at a time.</summary>
public class UIPopupEventBase : Component
{
    /// <summary>The counters that stand over it: 0 gold, 1 cash, 2 tips, 3 VIP coins.</summary>
    public int[] view_currency_index = [0, 1];

    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();
    protected static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;
    protected static GameDatabaseImpl Tables => GameDatabase.Instance;
    protected static EventManager Calendar => EventManager.Instace;

    public virtual void Open() { }
    public virtual void Close() { }
    /// <summary>Paints what depends on the day. It runs again at midnight.</summary>
    public virtual void ViewSetting() { }

    /// <summary>The label of a card that shows its amount of a currency; empty for what has none.</summary>
    public static string GetLabelName(KZMType id) => id switch
    {
        KZMType.BlueStone => "txt_cash",
        KZMType.Gold => "txt_coin",
        KZMType.Clover => "txt_clover",
        KZMType.Point => "txt_sand",
        KZMType.DailyCoin => "txt_starfall",
        _ => "",
    };

    public static string GetLabelName(int id) => GetLabelName((KZMType)id);
}

/// <summary>No tab shows this page.</summary>
public class UIPopupShopAds : UIPopupEventBase;

/// <summary>The page of an operator's sale that has no bundles. All of it is in its layout.</summary>
public class UIPopupEventRemoteSales : UIPopupEventBase;
