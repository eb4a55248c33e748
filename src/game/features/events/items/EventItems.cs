using Engine;

namespace TOWN;

/// <summary>What the two lists of event buildings have in common: the themes that run, the ways to their buildings, and a card.</summary>
static class EventItems
{
    /// <summary>Buildings that belong to no theme. They need no entry in the calendar.</summary>
    public const int AnyTheme = 9999;
    const int ShardIds = 30_000, AlchemyShop = 1, HeartShop = 2;

    static EventManager Calendar => EventManager.Instace;
    static GameDatabaseImpl Tables => GameDatabase.Instance;

    public static void RefreshCalendar() =>
        Calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());

    public static List<EventItemData> Of(int theme) => Tables.event_items.FindAll(item => item.event_id == theme);
    public static List<EventItemData> Of(int theme, int type) => Of(theme).FindAll(item => item.type == type);

    /// <summary>The ways to get the buildings of a theme.</summary>
    public static List<int> WaysTo(int theme) =>
        [.. Of(theme).Select(item => item.type).Where(type => type != Collection.END_TYPE).Distinct().Order()];

    /// <summary>The name of a way to get event buildings.</summary>
    public static string NameOf(int type) => Localization.Get(type switch
    {
        1 => "728 Alchemy shop",
        2 => "729 Market place",
        3 => "730 Waterfall boxes",
        4 => "731 Clan shop",
        5 => "732 Package",
        6 => "1543 Event island",
        7 => "1206 Event item",
        11 => "2073 Pass",
        _ => "737 Event",
    });

    /// <summary>The price of a building, or of its pieces, in the shop that the way leads to; null for a way without a price.</summary>
    public static CostData? GetCost(int type, int building, bool pieces)
    {
        if (type == AlchemyShop && Find(Tables.alchemy_shop, row => row.id) is { } alchemy)
            return new(KZMType.DailyCoin, alchemy.price);
        if (type == HeartShop && Find(Tables.wheely_shop, row => row.id) is { } hearts) return new(KZMType.Heart, hearts.heart);
        return null;

        T? Find<T>(List<T> rows, Func<T, int> id) where T : class =>
            rows.Find(row => id(row) == building) ?? (pieces ? rows.Find(row => id(row) == building + ShardIds) : null);
    }

    public static void Paint(UIWidgetHelper card, EventItemData item)
    {
        if (GameDatabaseSearch.Building(item.id) is not { } data) return;
        var shown = GameDatabaseSearch.Building(data.Last) ?? data;
        var whole = GetCost(item.type, data.id, pieces: false);
        var cost = whole ?? GetCost(item.type, data.id, pieces: true);
        card.SetBuilding(shown).SetText("txt_name", data.name).SetLevel(BuildingHelper.GetLevel(shown.id))
            .SetActive("wdg_new_ribbon", item.event_id is > 0 and not AnyTheme)
            .SetActive("wdg_special_ribbon", item.event_id is <= 0 or AnyTheme && BuildingHelper.IsSpecial(data.id))
            .SetActive("wdg_cost", cost != null).SetActive("wdg_service", data is BuildingServiceData);
        if (data is BuildingServiceData service) card.SetText("txt_service_daily_gold", Figures.Number(service.bonus_gold));
        if (cost != null) card.SetPrice("wdg_cost", cost).SetActive("img_shard", whole == null);
    }
}

/// <summary>A popup with cards of event buildings.</summary>
public abstract class EventItemsPopup : UIPopupBase
{
    protected abstract TypedList<EventItemData> Items { get; }

    protected static void PaintWay(UIWidgetHelper tab, int way) =>
        tab.SetText("txt_type", EventItems.NameOf(way)).SetText("txt_type_on", EventItems.NameOf(way));

    public void OnViewBack(SceneObject card) => BuildingCard.Preview(Items.ItemOf(card).id);
    public void OnServiceUpgradeView(SceneObject card) => BuildingCard.ServiceUpgradeView(Items.ItemOf(card).id);
    public void OnDetailTooltipOpen(SceneObject icon) => DetailTooltip.OptionSetting(icon);

    public void Close()
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_EVENT_NEW_ITEM_CLOSE);
        End(true);
    }

    public void OnClose() => Close();
}
