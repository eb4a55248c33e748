using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>What a work needs (the template Materials). It follows the player's stock by itself, and sells what is missing.</summary>
public class UIMaterialList : Component
{
    /// <summary>Runs whenever the slots have been filled anew.</summary>
    [Runtime] public Action? onChange;
    /// <summary>Which ids have been handed in already. Without it, none.</summary>
    [Runtime] public Func<int, bool>? isSupplied;
    /// <summary>What follows once the cash for a missing need is paid. Without it, the missing pieces go into the barn.</summary>
    [Runtime] public Action<Item>? onBought;
    /// <summary>What the log calls a purchase here.</summary>
    [Runtime] public string purpose = "부족한 상품 구매";
    /// <summary>How the player is asked whether to buy what is missing, and told that something is.</summary>
    [Runtime] public string title = "380 Buy what is missing", question = "381 Pay with cash?", lacking = "439 Something is still missing.";
    /// <summary>The cash for one missing piece of an id.</summary>
    [Runtime] public Func<int, int> cashPerPiece = AssetHelper.GetCash;

    List<Item> needs = [];

    public bool IsComplete => !Lacking.Any();

    List<UIMaterialSlot> Slots => [.. Object.Children.Select(child => child.Get<UIMaterialSlot>()).OfType<UIMaterialSlot>()];
    IEnumerable<UIMaterialSlot> Lacking => Slots.Where(slot => slot.Object.Active && slot.Lacks);

    protected override void Start() => GameEvent.Receive(CASH_OBTAIN, GOLD_OBTAIN, GOODS_OBTAIN, STORAGE_UPDATE)
        .Where(_ => Running).Subscribe(_ => Refresh()).AddTo(this);

    public void Show(IEnumerable<Item> items)
    {
        needs = Item.Merge([.. items]);
        Refresh();
    }

    public void Refresh()
    {
        var slots = Slots.FindAll(slot => slot.Name.StartsWith("material_"));
        if (needs.Count > slots.Count) throw new InvalidDataException($"{needs.Count} materials do not fit into {slots.Count} slots");
        for (int i = 0; i < slots.Count; i++)
        {
            slots[i].Object.Active = i < needs.Count;
            if (i < needs.Count) slots[i].Set(needs[i], IsSupplied(needs[i]), cashPerPiece(needs[i].id), Offer, Refresh);
        }
        onChange?.Invoke();
    }

    /// <summary>True when all is there; else the player is told, and what is missing shakes.</summary>
    public bool Check()
    {
        Refresh();
        if (IsComplete) return true;
        UIToast.Message(Localization.Get(lacking));
        SoundManager2.Instance.Play("error_1");
        foreach (var slot in Lacking) slot.Shake();
        return false;
    }

    /// <summary>Asks and tells with the words of an upgrade.</summary>
    public void AskAsUpgrade(string purpose) =>
        (this.purpose, title, question, lacking) = (purpose, "14 Buy items", "15 Pay with cash?", "163 Not enough materials.");

    /// <summary>Takes the needs from the player.</summary>
    public void Spend()
    {
        foreach (var need in needs.FindAll(need => !IsSupplied(need)))
            GameEvent.Use(need.id, need.count);
    }

    bool IsSupplied(Item need) => isSupplied?.Invoke(need.id) ?? false;

    static int Missing(Item need) => need.count - AssetHelper.GetCount(need.id);

    void Offer(Item need)
    {
        object spender = Object.GetInParents<UIPopupBase>() ?? (object)this;
        Cash.Offer(AssetHelper.GetResource(need.id), () => Missing(need) * cashPerPiece(need.id), purpose, need.id, spender, () => Bought(need), title, question);
    }

    void Bought(Item need)
    {
        int missing = Missing(need);
        if (missing > 0 && onBought != null) onBought(need);
        else if (missing > 0) GameEvent.Obtain(need.id, missing);
        Refresh();
    }
}

/// <summary>One need of a <see cref="UIMaterialList"/>.</summary>
public class UIMaterialSlot : Component
{
    Item? need;
    Action? buy, refresh;

    public bool Lacks { get; private set; }
    public UIWidgetHelper Widgets => Card.GetWidgetHelper();

    SceneObject Card => Object.Find("@card")!;

    public void Set(Item item, bool supplied, int cashPerPiece, Action<Item> offer, Action refresh)
    {
        int held = AssetHelper.GetCount(item.id), level = AssetHelper.GetRank(item.id);
        int price = (item.count - held) * cashPerPiece;
        bool lacks = !supplied && held < item.count, currency = IDHelper.GetType(item.id) == 1, locked = lacks && UserHelper.GetRank() < level;
        string icon = AssetHelper.GetResource(item.id);
        string count = supplied ? Localization.Get("156 Done") : StringUtility.toPossibleCount3(held, item.count, need_interval: true);
        Set(icon, AssetHelper.GetName(item.id), count, lacks, price, () => offer(item));
        need = item;
        this.refresh = refresh;
        Widgets.SetActive("btn_missing", lacks && !locked && !currency).SetActive("wdg_locked", locked).SetText("txt_rank", level);
    }

    /// <summary>A need that is no item, such as a rank.</summary>
    public void Set(string icon, string name, string count, bool lacks, int price, Action buy)
    {
        need = null;
        Lacks = lacks;
        this.buy = buy;
        Widgets.SetAtlasImage("img_icon", icon).SetText("txt_name", name).SetText("txt_count", count)
            .SetActive("img_complete", !lacks).SetActive("btn_missing", lacks).SetText("txt_price", Figures.Number(price));
    }

    public void Shake() => Card.ShakeSideways();

    public void OnBuy() => buy?.Invoke();

    public void OnTooltip()
    {
        if (!Lacks && need != null && UIPopupItemDetail.Goods(need.id) != null) UIWidgetToolTip.Instance.ShowRecipe(need.id, Object);
    }

    /// <summary>Tells where to get what is missing.</summary>
    public void OnItemDetail()
    {
        if (!Lacks || need == null) return;
        if (UIPopupItemDetail.Goods(need.id) == null) AssetHelper.CheckCurrency(need.id, need.count);
        else UIPopupItemDetail.Show(need, refresh);
    }
}
