using Engine;
using static GameSparksMarket.PRIVATE_ITEM;

namespace TOWN;

/// <summary>The window in which a private offer is addressed: to one player, to all friends, or to the clan.</summary>
public class UIStallAddress : Component
{
    const int FriendsTab = 0, ClanTab = 1;

    /// <summary>The list of players, and the question after one of them has been chosen.</summary>
    public SceneObject players = null!, confirm = null!;
    public ReuseGrid grid = null!;
    public UITabs tabs = null!;

    /// <summary>Kept from one offer to the next.</summary>
    [Runtime] public int type = ToFriends;
    [Runtime] public List<string> select_ids = [];

    GameSparksMarket.ITEM _offer = new();

    TypedList<Acquaintance> Rows => field ??= new(grid, Fill) { Order = all => all.OrderByDescending(player => player.Time) };
    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    static bool InClan => GameSparksContents.Instance.clans.IsJoinClan();

    /// <summary>Null for somebody who is neither a friend nor of the clan.</summary>
    public static Acquaintance? Find(string player_id) => Acquaintance.IsClose(player_id) ? Acquaintance.Find(player_id) : null;

    public void Open(GameSparksMarket.ITEM offer)
    {
        _offer = offer;
        Object.Active = true;
        SetType(type);
    }

    public void OnTradeItemTypeSelectorClose()
    {
        OnTradeItemPlayerSelectorConfirmClose();
        players.Active = false;
        Object.Active = false;
    }

    public void OnTradeItemTypeSelectorSelectItem(SceneObject button)
    {
        int chosen = StringUtility.GetIndex(button.Name);
        // Whoever has named a buyer must not offer his goods to all friends for that.
        if (chosen == ToClan && !InClan) UIToast.Message(Localization.Get("975 You are not in a clan."));
        else SetType(chosen);
    }

    void SetType(int chosen)
    {
        type = chosen == ToClan && !InClan ? ToFriends : chosen;
        for (int kind = ToPlayers; kind <= ToClan; kind++)
            Widgets.SetActive($"img_select_{kind}", kind == type)
                .SetActive($"img_lock_{kind}", kind == ToClan && !InClan);
        if (type == ToPlayers) OpenPlayers();
        else OnTradeItemPlayerSelectorClose();
    }

    void OpenPlayers()
    {
        players.Active = true;
        tabs.onSelect = SelectTab;
        tabs.SetLock(ClanTab, InClan ? null : Localization.Get("975 You are not in a clan."));
        tabs.Select(tabs.Current == ClanTab && InClan ? ClanTab : FriendsTab);
    }

    void SelectTab(int tab)
    {
        Rows.Show(tab == ClanTab ? Acquaintance.ClanMates : Acquaintance.Friends.Where(friend => !TownRichFriend.Exists(friend.Id)));
        OnTradeItemPlayerSelectorClear();
    }

    void Fill(UIWidgetHelper row, Acquaintance player)
    {
        var who = player.Info;
        row.Object.Name = player.Id;
        row.SetPlayer("wdg_player", new(who.name, who.rank, who.photo, who.photo_url, who.town_rank))
            .SetActive("img_select", select_ids.Contains(player.Id)).SetText("txt_time", Acquaintance.Ago("92 {0} ago", player.Time));
    }

    void Choose(params List<string> ids)
    {
        select_ids = ids;
        Rows.Refresh();
        players.GetWidgetHelper().SetText("txt_counter", Figures.Progress(ids.Count, StallRules.MostNamed))
            .SetButtonEnable("btn_keep", ids.Count > 0);
    }

    public void OnTradeItemPlayerSelectorClear() => Choose();

    public void OnTradeItemPlayerSelectorSelectItem(SceneObject row)
    {
        var player = Rows.ItemOf(row);
        Choose(player.Id);
        confirm.Active = true;
        UIMarketPage.ShowGoods(confirm.GetWidgetHelper(), _offer.id, _offer.count)
            .SetText("txt_cost", $"{_offer.cost:N0}")
            .SetText("txt_buyer", player.Info.name).SetText("txt_level", player.Info.rank)
            .SetPhoto("tex_profile", player.Info);
    }

    public void OnTradeItemPlayerSelectorConfirm() => OnTradeItemPlayerSelectorClose();

    /// <summary>The choice is kept, and named where the list was.</summary>
    public void OnTradeItemPlayerSelectorClose()
    {
        players.Active = false;
        var buyer = type == ToPlayers && select_ids is [var id, ..] ? Find(id) : null;
        Widgets.SetActive("txt_chosen", buyer != null)
            .SetText("txt_chosen", Localization.Format("market.for_player", buyer?.Info.name ?? ""));
    }

    public void OnTradeItemPlayerSelectorConfirmClose() => confirm.Active = false;
}
