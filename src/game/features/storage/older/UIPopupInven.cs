using Engine;
using USER;

namespace TOWN;

/// <summary>A grid of slots, one of which may be chosen. Only the slots in view exist.</summary>
public abstract class UIPopupBaseInven : Component
{
    const int None = -1;

    public ReuseGrid grid = null!;

    int _selected = None;

    protected abstract void Sort();
    protected abstract int GetCount();
    protected abstract void Slot(int index, SceneObject slot);
    protected abstract void Select(int index, SceneObject slot, bool selected);
    protected virtual void SelectComplete() { }

    protected override void OnEnable() => Initialize();

    public void Initialize()
    {
        _selected = None;
        Sort();
        grid.Init(GetCount(), (slot, index) =>
        {
            Slot(index, slot);
            Select(index, slot, index == _selected);
        });
    }

    public void Refresh() => grid.SetCount(GetCount());
    public void Clear() => grid.SetCount(0);
    public void ResetPosition() => grid.BringIntoView(0);

    public int GetIndex(SceneObject slot) =>
        grid.Live.Where(live => live.Value == slot).Select(live => live.Key).FirstOrDefault(None);

    public void OnSelect(SceneObject slot)
    {
        _selected = GetIndex(slot);
        Refresh();
        SelectComplete();
    }
}

/// <summary>The player's crew or his goods, by id.</summary>
public class UIInvenAssets : UIPopupBaseInven
{
    public UIPopupInven.MODE mode;

    List<Item> _held = [];

    IEnumerable<Item> Held => mode == UIPopupInven.MODE.CREW
        ? GameDatabase.Instance.npcs.Where(npc => AssetHelper.GetCount(npc.id) > 0).Select(npc => new Item(npc.id, 1))
        : User.me.barn.data.Concat(User.me.barn2.data).Select(asset => new Item(asset.id, asset.count));

    protected override void Sort() => _held = [.. Held.OrderBy(item => item.id)];
    protected override int GetCount() => _held.Count;
    protected override void Slot(int index, SceneObject slot) =>
        slot.GetWidgetHelper().SetItem(_held[index].id, _held[index].count);

    protected override void Select(int index, SceneObject slot, bool selected) =>
        slot.GetWidgetHelper().SetImageVisible("img_select", selected);
}

/// <summary>The inventory in its first form: a tab for the crew and one for goods.</summary>
public class UIPopupInven : UIPopup
{
    public enum MODE { CREW, ITEM }

    public UITabs tab_list = null!;

    public MODE mode => (MODE)tab_list.Current;

    public override void Open()
    {
        SelectTab((int)MODE.CREW);
        Begin();
    }

    public void SelectTab(int index) => tab_list.Show(index);
}

/// <summary>
/// Asks how many of a good to sell. Its buttons send a message to the caller, who sells and closes it.
/// </summary>
public class UIPopupItemSell : UIPopup
{
    public Slider slider = null!;
    public ButtonMessage btnClose = null!, btnApply = null!;

    int count, price;

    public int id { get; private set; }
    public int sell { get; private set; }

    public void Open(SceneObject target, string methodOk, string methodCancel, int id, int count)
    {
        this.id = id;
        this.count = count;
        price = GameDatabaseSearch.Material(id) is { price: > 0 } material ? material.price : AssetHelper.GetCoin(id);
        btnClose.Target = btnApply.Target = target;
        btnClose.Method = methodCancel;
        btnApply.Method = methodOk;
        Widgets.SetAtlasImage("img_item", AssetHelper.GetResource(id)).SetText("txt_have_count", Figures.Number(count));
        Choose(0);
        Begin();
    }

    public void OnSellCountUp() => Choose(sell + 1);
    public void OnSellCountDown() => Choose(sell - 1);
    public void OnSliderChange() => ShowCounts((int)(count * slider.Value));

    void Choose(int wanted)
    {
        ShowCounts(Math.Clamp(wanted, 0, count));
        slider.Set(sell < 1 ? 0 : sell / (float)count, notify: false);
    }

    void ShowCounts(int chosen)
    {
        sell = chosen;
        Widgets.SetText("txt_sell_count", Figures.Number(sell)).SetText("txt_sell_cost", $"{price * sell:N0}");
    }
}
