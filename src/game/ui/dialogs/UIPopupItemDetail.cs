using Engine;
using R3;

namespace TOWN;

/// <summary>One kind of goods: how many the player has of how many, where more come from, and the price of the missing ones.</summary>
public partial class UIPopupItemDetail : UIPopup
{
    public ReuseGrid shortcuts = null!;

    int id, count;
    bool _isMission;
    Action? buy_action;
    List<Source> _offered = [];

    int Missing => count - AssetHelper.GetCount(id);

    public static ItemData? Goods(int id) => GameDatabaseSearch.Recipe(id) ?? GameDatabaseSearch.Material(id);

    /// <summary>For goods of which the player needs so many; <paramref name="bought"/> runs when the rest has been bought there.</summary>
    public static void Show(Item need, Action? bought)
    {
        if (Goods(need.id) == null || UIPopupRoot.Activate<UIPopupItemDetail>("town_item_detail") is not { } detail) return;
        detail.Open();
        detail.SetItem(need.id).SetCount(need.count).SetBuyAction(bought).Build(isMission: false);
    }

    // A clan mate may bring what is short while the player looks.
    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.GOODS_OBTAIN).Where(got => Object.Active && got.id == id)
        .Subscribe(_ => SetCount(count).PaintOffer()).AddTo(this);

    public UIPopupItemDetail SetItem(int id)
    {
        this.id = id;
        Widgets.SetAtlasImage("img_item", AssetHelper.GetResource(id)).SetText("txt_name", AssetHelper.GetName(id));
        return this;
    }

    public UIPopupItemDetail SetCount(int count)
    {
        this.count = count;
        Widgets.SetText("txt_count", StringUtility.toPossibleCount3(AssetHelper.GetCount(id), count, need_interval: true));
        return this;
    }

    public UIPopupItemDetail SetBuyAction(Action? action)
    {
        buy_action = action;
        return this;
    }

    /// <summary>For a mission only the sources are shown: bought goods would not count.</summary>
    public void Build(bool isMission)
    {
        var goods = Goods(id);
        _offered = goods == null ? [] : SourcesOf(goods);
        shortcuts.Init(_offered.Count, Paint);
        _isMission = isMission;
        Widgets.SetActive("txt_nowhere", _offered.Count == 0).SetActive("txt_count", !isMission);
        PaintOffer();
    }

    void PaintOffer()
    {
        bool buyable = Goods(id) is { view: true }, offer = buyable && Missing > 0;
        Widgets.SetActive("btn_buy", !_isMission && offer).SetText("txt_price", $"{AssetHelper.GetCash(id) * Missing:N0}")
            .SetActive("txt_desc", !_isMission && !offer)
            .SetText("txt_desc", Localization.Get(buyable ? "1645 You have enough of this." : "1646 This cannot be bought."));
    }

    void Paint(SceneObject row, int index)
    {
        if (_offered[index] == Clan)
        {
            Paint(row, "icon_item_box", Localization.Get("clanchat.ask_clan"), TownGlobalSetting.Instance.clan.min_level_limit, leads: true);
            return;
        }
        var building = GameDatabaseSearch.Building(Maps.StallFor(_offered[index].Building))!;
        Paint(row, building.resource, Localization.Format("1647 Get it at: {0}", building.name), building.level,
            UIWidgetMission.Leads(WayTo(_offered[index])));
    }

    static void Paint(SceneObject row, string icon, string text, int level, bool leads)
    {
        bool locked = UserHelper.GetRank() < level;
        row.Get<Button>()!.Interactive = leads && !locked;
        row.GetWidgetHelper().SetAtlasImage("img_icon", icon).SetText("txt_infor", text)
            .SetActive("img_go", leads && !locked).SetActive("wdg_lock", locked).SetText("txt_rank", level);
    }

    public void OnBuy()
    {
        int missing = Missing, price = AssetHelper.GetCash(id) * missing;
        if (missing < 1 || !AssetHelper.CheckCurrency(KZMType.BlueStone, price)) return;
        Cash.Spend(price, "아이템 바로가기창 즉시구매", id, this);
        GameEvent.Obtain(id, missing);
        buy_action?.Invoke();
        Close();
    }

    public void OnShortcuts(SceneObject button)
    {
        var source = _offered[StringUtility.GetIndex(button.Name)];
        Close();
        if (source == Clan) UIPopupClans_Chatting.OpenForGoods();
        else UIWidgetMission.Follow(WayTo(source));
    }

    public override void OnEnd() => buy_action = null;
}
