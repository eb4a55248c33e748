using Engine;
using R3;
using USER;
using static GameSparksMarket;

namespace TOWN;

/// <summary>
/// The window in which goods of the barn get a count, a price and an audience (the template StallRegister).
/// </summary>
public class UIStallRegister : Component
{
    public const int LessonGoods = 33018;
    const int Slices = 10, MiddleSlice = 5, Dish = 21, Product = 22;
    const long Everybody = 1 << (int)ITEM_STATE.OPEN;

    public ReuseGrid grid = null!;
    public UITabs toggles = null!;
    /// <summary>The kind of goods that each tab shows.</summary>
    public int[] tab_kinds = [];
    public Slider slice_bar = null!;
    /// <summary>In the order of the bits; a private stall has none.</summary>
    public SceneObject[] publish_list = [];

    [Runtime] public bool isTutorial;
    /// <summary>0 while nothing is chosen.</summary>
    [Runtime] public int item_id;
    [Runtime] public int item_count, item_price;
    [Runtime] public long publish;

    int item_count_max, item_price_min, item_price_max, slice_value;
    /// <summary>The kind of goods that is listed.</summary>
    int _kind;

    TypedList<Item> Cells => field ??= new(grid, Fill);
    UIWidgetHelper Chosen => Object.GetWidgetHelper().GetObject("wdg_chosen")!.GetWidgetHelper();

    // A clan mate may send goods while the player chooses.
    protected override void Start() => GameEvent.onStorageUpdate.Where(_ => Running).Subscribe(_ => Renew()).AddTo(this);

    public void Open()
    {
        Object.Active = true;
        toggles.onSelect = tab => RegisterSelectTab(tab_kinds[tab]);
        toggles.Select(0);
    }

    public void Close() => Object.Active = false;

    /// <summary>What has been chosen, as a slot of either stall.</summary>
    public T Offer<T>() where T : ITEM, new() =>
        new() { id = item_id, count = item_count, cost = item_count * item_price, time = Now, publish = publish };

    /// <summary>The barn's goods, and of the materials those that have a price. The mine's finds are sold at the mine.</summary>
    public static IEnumerable<USER.Asset> Sellable => User.me.barn.data
        .Concat(User.me.barn2.data.Where(stock => GameDatabaseSearch.Material(stock.id) is { type: ItemData.TYPE.NORMAL, price: > 0 }))
        .Where(stock => stock.count > 0);

    void RegisterSelectTab(int kind)
    {
        _kind = kind;
        Cells.Show(Listed);
        SelectFirst();
    }

    IEnumerable<Item> Listed => Sellable.Where(stock => IsOfKind(stock.id, _kind))
        .OrderByDescending(stock => isTutorial && stock.id == LessonGoods).ThenByDescending(stock => stock.count)
        .ThenByDescending(stock => AssetHelper.CheckAttribute(stock.id, Dish))
        .ThenByDescending(stock => AssetHelper.CheckAttribute(stock.id, Product))
        .Select(stock => new Item(stock.id, stock.count));

    void SelectFirst() => Select(Cells.Items.Get(0)?.id ?? 0);

    /// <summary>The barn has changed. What he has chosen stays so, and new goods come last: none may move away under the pointer.</summary>
    void Renew()
    {
        var shown = Cells.Items.Select(stock => stock.id).ToList();
        Cells.Update(Listed.OrderBy(stock => shown.IndexOf(stock.id) is >= 0 and var place ? place : int.MaxValue));
        if (item_id == 0) SelectFirst();
        else
        {
            item_count_max = MostOf(AssetHelper.GetCount(item_id));
            SetCount(item_count);
        }
    }

    static bool IsOfKind(int id, int kind) => (kind, IDHelper.GetShelf(id)) is
        (0, _) or (1, 33) or (2 or 3, 30 or 31) or (4, 32) or (5 or 6, 34 or 40);

    void Fill(UIWidgetHelper cell, Item stock)
    {
        cell.Object.Name = $"{stock.id}";
        cell.SetItem(stock.id, stock.count).SetImageVisible("img_select", stock.id == item_id);
    }

    public void OnStorageItemClick(SceneObject cell) => Select(Cells.ItemOf(cell).id);

    void Select(int id)
    {
        int owned = id == 0 ? 0 : AssetHelper.GetCount(id);
        item_id = id;
        item_count_max = MostOf(owned);
        item_price_min = AssetHelper.GetTradeMin(id);
        item_price_max = AssetHelper.GetTradeMax(id);
        slice_value = MiddleSlice;
        SetPublish(Everybody);
        SetCount(isTutorial ? 1 : owned <= StallRules.MostInSlot ? owned : owned / 2);
        Cells.Refresh();
    }

    static int MostOf(int owned) => Math.Clamp(owned, 1, StallRules.MostInSlot);

    public void OnTradeItemCountUp() => SetCount(item_count + 1);
    public void OnTradeItemCountDown() => SetCount(item_count - 1);
    public void OnTradeItemCountToMax() => SetCount(item_count_max);
    public void OnTradeItemCountToMin() => SetCount(1);
    public void OnTradeItemCountToMid() => SetCount((1 + item_count_max) / 2);

    void SetCount(int count)
    {
        item_count = Math.Clamp(count, 1, item_count_max);
        bool chosen = item_id > 0;
        if (chosen) UIMarketPage.ShowGoods(Chosen, item_id, item_count);
        else Chosen.SetText("txt_name", "").SetText("txt_count", "");
        Chosen.SetImageVisible("img_icon", chosen).SetButtonEnable("btn_count_mid", item_count_max > 1)
            .SetButtonEnable("btn_count_plus", item_count < item_count_max)
            .SetButtonEnable("btn_count_max", item_count < item_count_max)
            .SetButtonEnable("btn_count_minus", item_count > 1).SetButtonEnable("btn_count_min", item_count > 1);
        SetPriceSlice(slice_value);
    }

    public void OnTradeItemPriceUp() => SetPriceSlice(slice_value + 1);
    public void OnTradeItemPriceDown() => SetPriceSlice(slice_value - 1);
    public void OnTradeItemPriceToMax() => SetPriceSlice(Slices);
    public void OnTradeItemPriceToMid() => SetPriceSlice(MiddleSlice);
    public void OnTradeItemPriceToMin() => SetPriceSlice(0);
    public void OnTradeItemPriceSelectSlice() => SetPriceSlice((int)MathF.Round(slice_bar.Value * Slices));

    void SetPriceSlice(int slice)
    {
        slice_value = Math.Clamp(slice, 0, Slices);
        item_price = item_price_min + slice_value * ((item_price_max - item_price_min) / Slices);
        bool priced = item_price_max > 0, canRise = priced && slice_value < Slices, canFall = priced && slice_value > 0;
        Chosen.SetText("txt_price", item_id > 0 ? $"{item_price * item_count:N0}" : "")
            .SetTextEffectColor("txt_price", UIMarketPage.PriceColour(item_id, item_price))
            .SetButtonEnable("btn_price_plus", canRise).SetButtonEnable("btn_price_max", canRise)
            .SetButtonEnable("btn_price_minus", canFall).SetButtonEnable("btn_price_min", canFall)
            .SetButtonEnable("btn_price_mid", priced && slice_value != MiddleSlice);
        slice_bar.Set(slice_value / (float)Slices, notify: false);
    }

    /// <summary>An offer is for everybody, or for friends and the clan in any combination; never for nobody.</summary>
    public void OnTradeItemPublish(SceneObject toggle)
    {
        long bit = 1L << StringUtility.GetIndex(toggle.Name);
        if (WhyNobody(bit) is { } reason)
        {
            UIToast.Message(Localization.Get(reason));
            return;
        }
        long chosen = (publish & (bit == Everybody ? Everybody : ~Everybody)) ^ bit;
        SetPublish(chosen == 0 ? Everybody : chosen);
    }

    static string? WhyNobody(long audience) => audience switch
    {
        1 << (int)ITEM_STATE.FRIEND when GameSparksContents.Instance.friends.me.GetOnlineFriendCount() < 1 => "market.no_friends",
        1 << (int)ITEM_STATE.CLUB when !GameSparksContents.Instance.clans.IsJoinClan() => "975 You are not in a clan.",
        _ => null,
    };

    void SetPublish(long bits)
    {
        publish = bits;
        foreach (var (bit, toggle) in publish_list.Index())
            toggle.FindDeep("img_check")!.Active = (bits >> bit & 1) != 0;
    }
}
