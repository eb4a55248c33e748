using Engine;

namespace TOWN;

/// <summary>The shop for currencies and packages. It knows which tab is wanted; it has no screen yet.</summary>
public class UIPopupEventShop : UIPopup
{
    public enum TYPE
    {
        MYSHOP, RANKUP, MONTHLY, WEEKLY, CASH, GOLD, TIP, MONTH_SUBSCRIBE, SHARD, PASS, SPECIAL, SEASON_MYSHOP,
        ANNIVERSARY, DUCK_BUILDING, THEME_BUILDING, VIP, EVENT, REMOTE, BUNDLE_EVENT, NONE,
    }

    /// <summary>The tab of the next opening.</summary>
    [Runtime] public TYPE type = TYPE.NONE;

    /// <summary>False when the game has no such shop.</summary>
    public static bool OpenAt(TYPE tab)
    {
        if (UIPopupRoot.Activate<UIPopupEventShop>("town_event_shop") is not { } shop) return false;
        shop.SetType(tab).Open();
        return true;
    }

    public UIPopupEventShop SetType(TYPE type)
    {
        this.type = type;
        return this;
    }
}
