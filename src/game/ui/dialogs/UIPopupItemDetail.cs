using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>One kind of goods: how many the player has of how many, where more come from, and the price of the missing ones.</summary>
public class UIPopupItemDetail : UIPopup
{
    /// <summary>A place where goods are got. It is offered when it has them and its popup is part of the game.</summary>
    sealed record Source(int Building, GameEvent.BEHAVIOUR Deed, string? Popup, Func<ItemData, bool> Has, bool OnMainMap = false)
    {
        public MissionData.SUBJECT WayTo(int goods) =>
            new() { behaviour = Deed, target = goods, map = OnMainMap ? 0 : UIWidgetMission.AnyMap, use_map_move = OnMainMap };
    }

    /// <summary>The clan, which is asked in its chat.</summary>
    static readonly Source Clan = new(0, NONE, UIPopupClans_Request.Layout, goods => goods is RecipeData { view: true, club_request: > 0 });

    static readonly Source[] Sources =
    [
        new(50020, GOODS_OBTAIN, "town_fishing", goods => IDHelper.IsFish(goods.id)),
        new(50013, AIRPORT_FILL, "town_airport5", goods => IsMaterial(goods, ItemData.TYPE.NORMAL)),
        new(50018, MINE_BLOCK_BREAK, "town_mine", goods => IsMaterial(goods, ItemData.TYPE.MINE)),
        new(50023, CRUISE_FILL, "town_cruise", goods => IsMaterial(goods, ItemData.TYPE.FIREWORKS)),
        new(50010, NEWSTAND_BUY, "town_market2", goods => goods.trade_max > 0),
        Clan,
        new(50933, RANDOM_BOX_OPEN, "town_random_box", goods => IsMaterial(goods, ItemData.TYPE.NORMAL), OnMainMap: true),
        new(50016, GLOBAL_MARKET_GOODS_BUY, "town_marketplace", goods => goods is RecipeData, OnMainMap: true),
        new(50022, ALCHEMYSHOP_BUY, "town_alchemy_shop", goods => goods.id is >= 34001 and <= 34004 or >= 40304 and <= 40307, OnMainMap: true),
        new(50028, CLUB_SHOP_BUY, "town_club_shop2", goods => IsMaterial(goods, ItemData.TYPE.NORMAL)),
    ];

    public ReuseGrid shortcuts = null!;

    int id, count;
    Action? buy_action;
    List<Source> _offered = [];

    int Missing => count - AssetHelper.GetCount(id);

    public static ItemData? Goods(int id) => GameDatabaseSearch.Recipe(id) ?? GameDatabaseSearch.Material(id);
    static bool IsMaterial(ItemData goods, ItemData.TYPE type) => goods is not RecipeData && goods.type == type;

    /// <summary>For goods of which the player needs so many; <paramref name="bought"/> runs when the rest has been bought there.</summary>
    public static void Show(Item need, Action? bought)
    {
        if (Goods(need.id) == null || UIPopupRoot.Activate<UIPopupItemDetail>("town_item_detail") is not { } detail) return;
        detail.Open();
        detail.SetItem(need.id).SetCount(need.count).SetBuyAction(bought).Build(isMission: false);
    }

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
        _offered = [.. Sources.Where(source => goods != null && source.Has(goods) && UIPopupRoot.Instance.Find(source.Popup!) != null)];
        if (!IDHelper.IsFish(id) && GameDatabaseSearch.Maker(id) is { } maker) _offered.Insert(0, new(maker.id, GOODS_OBTAIN, null, _ => true));
        _offered.RemoveAll(source => source != Clan && GameDatabaseSearch.Building(source.Building) == null);
        shortcuts.Init(_offered.Count, Paint);

        bool buyable = goods is { view: true }, offer = buyable && Missing > 0;
        Widgets.SetActive("txt_nowhere", _offered.Count == 0).SetActive("txt_count", !isMission)
            .SetActive("btn_buy", !isMission && offer).SetText("txt_price", $"{AssetHelper.GetCash(id) * Missing:N0}")
            .SetActive("txt_desc", !isMission && !offer)
            .SetText("txt_desc", Localization.Get(buyable ? "1645 You have enough of this." : "1646 This cannot be bought."));
    }

    void Paint(SceneObject row, int index)
    {
        if (_offered[index] == Clan)
        {
            Paint(row, "icon_item_box", Localization.Get("clanchat.ask_clan"), TownGlobalSetting.Instance.clan.min_level_limit, leads: true);
            return;
        }
        var building = GameDatabaseSearch.Building(_offered[index].Building)!;
        Paint(row, building.resource, Localization.Format("1647 Get it at: {0}", building.name), building.level,
            UIWidgetMission.Leads(WayTo(_offered[index])));
    }

    // To a workshop that the town lacks the way leads through the building shop.
    MissionData.SUBJECT WayTo(Source source)
    {
        var way = source.WayTo(id);
        return source.Popup != null || UIWidgetMission.Leads(way)
            ? way
            : new() { behaviour = BUILDING_BUILD, target = source.Building, count = 1, map = UIWidgetMission.AnyMap };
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
