using Engine;
using static GameSparksMarket.PRIVATE_ITEM;

namespace TOWN;

/// <summary>The window in which a private offer is addressed: to one player, to all friends, or to the clan.</summary>
public class UIStallAddress : Component
{
    const int FriendsTab = 0, ClanTab = 1;
    const long LongAgo = 31 * TimeSpan.SecondsPerDay;

    /// <summary>The list of players, and the question after one of them has been chosen.</summary>
    public SceneObject players = null!, confirm = null!;
    public ReuseGrid grid = null!;
    public UITabs tabs = null!;

    /// <summary>Kept from one offer to the next.</summary>
    [Runtime] public int type = ToFriends;
    [Runtime] public List<string> select_ids = [];

    GameSparksMarket.ITEM _offer = new();

    /// <param name="last_time">When he was last active, in epoch milliseconds.</param>
    public sealed record PLAYER(string player_id, string player_name, int photo, string photo_url, int rank,
        int town_rank, long last_time)
    {
        public Texture? Picture => UIMarketPage.PictureOf(player_id, photo, photo_url);
    }

    TypedList<PLAYER> Rows =>
        field ??= new(grid, Fill) { Order = all => all.OrderByDescending(player => player.last_time) };
    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    static GameSparksContents Services => GameSparksContents.Instance;
    static bool InClan => Services.clans.IsJoinClan();

    static IEnumerable<PLAYER> Friends => Services.friends.me.friends
        .Where(friend => friend.state == FriendState.Friend && !TownRichFriend.Exists(friend.info.player_id))
        .Select(friend => new PLAYER(friend.info.player_id, friend.info.name, friend.info.photo, friend.info.photo_url,
            friend.info.rank, friend.info.town_rank, friend.last_time));

    static IEnumerable<PLAYER> ClanMates => Services.clans.clan_info.members
        .Where(mate => mate.id != Services.auth.token)
        .Select(mate =>
            new PLAYER(mate.id, mate.name, mate.photo, mate.photo_url, mate.level, mate.town_rank, mate.time));

    /// <summary>Null for somebody who is neither a friend nor of the clan.</summary>
    public static PLAYER? Find(string player_id) =>
        Friends.Concat(ClanMates).FirstOrDefault(player => player.player_id == player_id);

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
        Rows.Show(tab == ClanTab ? ClanMates : Friends);
        OnTradeItemPlayerSelectorClear();
    }

    void Fill(UIWidgetHelper row, PLAYER player)
    {
        long away = Math.Max(0,
            SyncTimeControl.Instance.EpochSeconds - player.last_time / TimeControl.echoTickPerSecond);
        row.Object.Name = player.player_id;
        row.SetPlayer("wdg_player", new(player.player_name, player.rank, player.photo, player.photo_url, player.town_rank))
            .SetActive("img_select", select_ids.Contains(player.player_id))
            .SetText("txt_time", away < LongAgo
                ? Localization.Format("92 {0} ago", StringUtility.toTimeSimpleUtc(away))
                : Localization.Get("90 Over a month ago"));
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
        Choose(player.player_id);
        confirm.Active = true;
        UIMarketPage.ShowGoods(confirm.GetWidgetHelper(), _offer.id, _offer.count)
            .SetText("txt_cost", $"{_offer.cost:N0}")
            .SetText("txt_buyer", player.player_name).SetText("txt_level", player.rank)
            .SetTexture("tex_profile", player.Picture);
    }

    public void OnTradeItemPlayerSelectorConfirm() => OnTradeItemPlayerSelectorClose();

    /// <summary>The choice is kept, and named where the list was.</summary>
    public void OnTradeItemPlayerSelectorClose()
    {
        players.Active = false;
        var buyer = type == ToPlayers && select_ids is [var id, ..] ? Find(id) : null;
        Widgets.SetActive("txt_chosen", buyer != null)
            .SetText("txt_chosen", Localization.Format("market.for_player", buyer?.player_name ?? ""));
    }

    public void OnTradeItemPlayerSelectorConfirmClose() => confirm.Active = false;
}
