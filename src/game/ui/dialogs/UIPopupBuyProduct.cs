using Engine;
using R3;
using TOWN;

/// <summary>Offers to pay cash for the goods that an action lacks. It adds nothing to the storage: the action simply goes ahead.</summary>
public class UIPopupBuyProduct : UIPopupBase
{
    public const string Popup = "town_buy_product";

    public ReuseGrid grid = null!;
    /// <summary>The offer of special materials that it shows while a building is placed; else 0.</summary>
    [Runtime] public int id;
    /// <summary>The price in cash.</summary>
    [Runtime] public int value;

    /// <summary>All that is needed, and what of it is short.</summary>
    List<Item> needed = [], items = [];
    bool currency_update = true;
    Action? onBuy, onEachBuy;

    public List<Item> Lacking => items.ConvertAll(item => new Item(item.id, Missing(item)));

    /// <summary>True when the player has everything; else the dialog opens, and runs <paramref name="onOk"/> once the rest is paid for.</summary>
    public static bool Check(IReadOnlyList<Item> list, Action? onOk, Action? onEachBuy = null) => Check(list, onOk, onEachBuy, charge: true);

    /// <summary>The same, but <paramref name="onOk"/> takes the cash itself.</summary>
    public static bool CheckNonCurrencyUpdate(IReadOnlyList<Item> list, Action? onOk, Action? onEachBuy = null) =>
        Check(list, onOk, onEachBuy, charge: false);

    static bool Check(IReadOnlyList<Item> list, Action? onOk, Action? onEachBuy, bool charge)
    {
        if (Short(list).Count == 0) return true;
        UIPopupRoot.Activate<UIPopupBuyProduct>(Popup)?.SetCurrencyUpdate(charge).Open(list, onOk, onEachBuy);
        return false;
    }

    // Goods that are listed twice are needed twice.
    static List<Item> Short(IReadOnlyList<Item> list) => Item.Merge(list).FindAll(item => Missing(item) > 0);
    static int Missing(Item item) => item.count - AssetHelper.GetCount(item.id);

    /// <summary>The cash for all that is missing, as a negative number; so are the counts added to <paramref name="lacks"/>.</summary>
    public static int GetCost(IReadOnlyList<Item> list, List<KeyValuePair<int, int>>? lacks = null)
    {
        var missing = Short(list);
        lacks?.AddRange(missing.Select(item => KeyValuePair.Create(item.id, -Missing(item))));
        return -missing.Sum(item => Missing(item) * AssetHelper.GetCash(item.id));
    }

    /// <summary>What the player gives for goods of which he may not have enough: all that he has, and cash for the others.</summary>
    public static List<Item> PriceOf(Item goods)
    {
        int cash = -GetCost([goods]);
        return cash == 0 ? [goods] : [new(goods.id, AssetHelper.GetCount(goods.id)), new(KZMType.BlueStone, cash)];
    }

    public UIPopupBuyProduct SetCurrencyUpdate(bool value)
    {
        currency_update = value;
        return this;
    }

    // A clan mate or a friend may bring what is short while the player thinks.
    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.GOODS_OBTAIN).Where(_ => Object.Active && id == 0)
        .Subscribe(_ => Paint()).AddTo(this);

    public void Open(IReadOnlyList<Item> list, Action? onOk, Action? onEachBuy)
    {
        (needed, onBuy, this.onEachBuy) = ([.. list], onOk, onEachBuy);
        Paint();
        Begin();
    }

    void Paint()
    {
        (items, value) = (Short(needed), -GetCost(needed));
        Widgets.SetText("txt_price", $"{value:N0}");
        grid.Margin = MathF.Max(8, (grid.Scroll.Panel.Width - items.Count * grid.Cell.X) / 2);      // a few stand in the middle
        grid.Init(items.Count, (row, i) => row.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(items[i].id))
            .SetText("txt_name", AssetHelper.GetName(items[i].id)).SetText("txt_count", Missing(items[i])));
    }

    public void OnBuy()
    {
        if (id != 0 && UIPageManager.Instance.current_page is UIPagePlacing page)
        {
            page.OnBuySpecialMaterial();
            return;
        }
        if (!Object.Active || !AssetHelper.CheckCurrency(KZMType.BlueStone, value)) return;
        var (price, charge, action) = (value, currency_update, onBuy);
        Close();
        if (charge && price > 0) Cash.Spend(price, "부족한 상품 구매", 0, this);
        action?.Invoke();
    }

    public void Close()
    {
        id = 0;
        onBuy = null;
        onEachBuy = null;
        currency_update = true;
        EndOverPage();
    }

    public override void Esc() => Close();
    public void OnClose() => Close();

    public void OnClose(bool unSelect)
    {
        if (unSelect) SceneTown.BuildingLandUnselect();
        Close();
    }

    Item ItemOf(SceneObject row) => items[StringUtility.GetIndex(row.Name)];

    public void OnShowTooltip(SceneObject row) => UIWidgetToolTip.Instance.ShowRecipe(ItemOf(row).id, row);

    public void OnItemDetailOpen(SceneObject row) => UIPopupItemDetail.Show(ItemOf(row), () =>
    {
        var refresh = onEachBuy;
        Close();
        refresh?.Invoke();
    });
}
