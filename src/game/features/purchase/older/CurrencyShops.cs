using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The frame of the first shop for gold and cash. Its offers have moved to the event shop.</summary>
public class UIPopupCurrencyShop : UIPopupBase
{
    public UITabs tab = null!;
    public PANEL gold = new(), cash = new();

    /// <summary>Where the offer that was pressed last stands.</summary>
    [Runtime] public Vector3 selectedPos;

    protected override void Awake() => tab.onSelect = _ => Build();

    /// <param name="default">1 for gold, 2 for cash.</param>
    public void Open(int @default)
    {
        SelectTab(@default - 1);
        Begin();
    }

    public void Open() => Open(1);

    public void SelectTab(int index) => tab.Select(index);

    // Only the cash panel begins with a button that shows the rest.
    void Build()
    {
        gold.Build(first: false);
        cash.Build(first: true);
    }

    public void OnCashAllView() => cash.AllView();
    public void OnGoldAllView() => gold.AllView();

    public void OnBuyGold(SceneObject offer)
    {
        if (Checkout.IsBusy()) return;
        selectedPos = UIPosition.Instance.GetLocalPosition(offer);
        SoundManager2.Instance.Play("pickup_2");
    }

    public void Close() => End(true);
    public override void Esc() => Close();

    public void OnClose()
    {
        if (!PurchaseManager.instance.IsPurchasing()) Close();
    }

    [Record]
    public class PANEL
    {
        public ScrollView scroll = null!;
        /// <summary>The button that shows all offers.</summary>
        public SceneObject open_item = null!;

        public void Build(bool first)
        {
            open_item.Active = first;
            scroll.ResetPosition();
        }

        public void AllView()
        {
            open_item.Active = false;
            scroll.SetDragAmount(1, 0);
        }
    }
}

/// <summary>The frame of the still earlier list of coins and cash, likewise without offers.</summary>
public class UIPopupBuyCurrency : UIPopup
{
    public UITabs tabs = null!;
    /// <summary>With a negative one the popup does not open.</summary>
    public int default_page = -1;

    [Runtime] public Vector3 selectedPos;

    public int page => tabs.Current;

    public override void Open()
    {
        if (default_page < 0)
        {
            Close();
            return;
        }
        SelectTab(default_page);
        Begin();
    }

    public void SelectTab(int index) => tabs.Select(index);
    public void OnBuyCurrency(SceneObject offer) => selectedPos = UIPosition.Instance.GetLocalPosition(offer);

    public static void FillData(SceneObject item, PurchaseData data) =>
        item.GetWidgetHelper().SetText("txt_dollar", VexaPurchase.InWon(data.price));

    public static CurrencyPackageData? FindCurrencyData(List<CurrencyPackageData> list, int id) =>
        list.Find(package => package.id == id);
}
