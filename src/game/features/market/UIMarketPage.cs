using Engine;
using R3;

namespace TOWN;

/// <summary>A page of the market's window.</summary>
public abstract class UIMarketPage : Component
{
    protected static GameSparksMarket Market => GameSparksContents.Instance.market;
    protected static TownGlobalSetting.MARKET Setting => TownGlobalSetting.Instance.market;
    protected static string MyId => GameSparksContents.Instance.auth.token;

    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();
    protected bool IsShown => Object.ActiveInTree;

    public abstract void Open(BuildingWorkNewsStand? stand);
    public virtual void Close() { }

    /// <summary>For the back key. False when nothing lies over the page.</summary>
    public virtual bool CloseForemostPanel() => false;

    protected static bool CloseFirstOpen(params ReadOnlySpan<(SceneObject Panel, Action Close)> panels)
    {
        foreach (var (panel, close) in panels)
        {
            if (!panel.Active) continue;
            close();
            return true;
        }
        return false;
    }

    /// <summary>What happens while the page is hidden, it finds out when it is opened.</summary>
    protected void WhileShown<T>(Observable<T> happening, Action<T> handle) =>
        happening.Where(_ => IsShown).Subscribe(handle).AddTo(this);

    protected static void Tell(string key) => UIToast.Message(Localization.Get(key));

    /// <summary>Cells are named by their number; their buttons are their children.</summary>
    protected static int NumberOf(SceneObject button) => StringUtility.GetID(button.Parent!.Name);

    public static Texture? PictureOf(string player_id, int photo, string photo_url) =>
        player_id == GameSparksMarket.RichFriend.auth_token
            ? GameSparksMarket.RichFriend.profile
            : ProfileManager.Instance.Get(player_id, photo, photo_url);

    public static UIWidgetHelper ShowGoods(UIWidgetHelper view, int id, int count) => view
        .SetAtlasImage("img_icon", AssetHelper.GetResource(id)).SetText("txt_count", Figures.Count(count))
        .SetText("txt_name", AssetHelper.GetName(id));

    /// <summary>From cheap to dear, within the bounds of the goods.</summary>
    public static Color PriceColour(int id, int unitPrice)
    {
        int min = AssetHelper.GetTradeMin(id), max = AssetHelper.GetTradeMax(id);
        return ColorPool.Instance.new_stand.At(Math.Clamp(MathUtility.Dive(unitPrice - min, max - min), 0, 1));
    }

    protected static Color PriceColour(GameSparksMarket.ITEM slot) =>
        PriceColour(slot.id, slot.count == 0 ? 0 : slot.cost / slot.count);
}

/// <summary>The wait until stalls may be loaded again, and the buttons for it.</summary>
public class UIMarketRefresh : Component
{
    public UIWidgetEventEnd event_end = null!;
    /// <summary>For cash while the wait runs, where that is offered; and for nothing after it.</summary>
    public SceneObject? button;
    public SceneObject button2 = null!;

    /// <param name="time">The end of the wait, in ticks of the server's clock.</param>
    public void Show(long time, int seconds)
    {
        var end = Deadline.ServerTicks(time, TimeSpan.FromSeconds(seconds));
        ShowWaiting(true);
        event_end.SetByEndTimeString(true, "", Localization.Get("904 Renews in"));
        event_end.Object.GetWidgetHelper().SetCountdown("txt_time", end, () => ShowWaiting(false));
    }

    void ShowWaiting(bool waiting)
    {
        event_end.Object.Active = waiting;
        if (button != null) button.Active = waiting;
        button2.Active = !waiting;
    }
}
