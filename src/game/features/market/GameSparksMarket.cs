using AzureClient;
using Engine;
using TOWN;
using USER;

/// <summary>The market between players: the stalls that the game knows, and the price bounds of all goods.</summary>
public partial class GameSparksMarket : GameSparksItem
{
    public const int CAPACITY_START = StallRules.FirstSlots, CAPACITY_TOTAL = StallRules.MostSlots;
    const int Transparent = 0, Dimmed = 1, Refused = -1;

    public int getListSize = 30, showListSize = 10, timeout = 10000;
    /// <summary>Whether what nobody buys in time counts as sold to the rich friend.</summary>
    public bool skipAutoSellingItem = true;

    /// <summary>The own stall, then the rich friend's while it has goods, then the browsed ones.</summary>
    [Runtime] public List<TRADER> list = [];
    [Runtime] public TRADER? @private;
    /// <summary>The stalls of the player whose town is shown.</summary>
    [Runtime] public TRADER? visit, visit_private;
    /// <summary>Ascending by id.</summary>
    [Runtime] public List<PRICE> prices = [];

    /// <summary>What the last reply has handed out, under the back end's names.</summary>
    List<string> _claims = [];

    public TRADER? Me => list.Get(0);

    static GameSparksContents Services => GameSparksContents.Instance;
    static string MyId => Services.auth.token;
    /// <summary>The back end judges the age of a slot by its own clock, so the device's would mislead.</summary>
    public static long Now => SyncTimeControl.Instance.DateTimeUtc;
    static long Lifetime => GlobalPropertiesHelper.GetInt("market_lifeTime", 1) * TimeSpan.TicksPerDay;

    public override void Init()
    {
        base.Init();
        list = [];
        // The host may have newer tables by now.
        prices = [];
    }

    public override void Load() => LOAD_PRICE(() => My_Market(null));

    public void LOAD_PRICE(Action? loaded)
    {
        if (prices.Count > 0) loaded?.Invoke();
        else if (IsOnline()) Ask(Request("LOAD_MARKET_DATA"), Dimmed, reply =>
        {
            var told = reply.GetObject("list");
            prices = [.. GameDatabase.Instance.recipes.Concat<ItemData>(GameDatabase.Instance.materials)
                .Select(goods =>
                    told?.GetObject($"{goods.id}") is { } bounds ? PRICE.From(goods.id, bounds) : PRICE.From(goods))
                .OrderBy(price => price.id)];
            loaded?.Invoke();
        });
    }

    public void My_Market(Action? loaded)
    {
        if (!IsOnline()) return;
        Ask(OwnRequest("LOAD_Market").SetEventAttribute("_count", 1), Dimmed, reply =>
        {
            if (reply.GetIntOrDefault("return_code") == Refused) return;
            @private = reply.GetObject("Market_Private") is { } secret
                ? Aged(TRADER.From<PRIVATE_ITEM>(secret))
                : new() { capacity = TownGlobalSetting.Instance.market.private_capacity_start };
            list = [Aged(TRADER.From<ITEM>(reply.GetObject("Market")!)), .. list.Skip(1)];
            LoadRichTrade();
            IsLoadComplete = true;
            IsStale = false;
            loaded?.Invoke();
        });
    }

    /// <summary>
    /// The own stalls have not been loaded, or a request about them has failed and may have changed them all the same.
    /// </summary>
    public bool IsStale { get; private set; } = true;

    TRADER Aged(TRADER stall)
    {
        foreach (var slot in stall.list) BuyRora(slot, Now);
        return stall;
    }

    /// <summary>Marks a slot that has waited too long as sold to the rich friend.</summary>
    public void BuyRora(ITEM slot, long now)
    {
        if (skipAutoSellingItem && slot is { IsEmpty: false, IsSell: false } && now - slot.time >= Lifetime)
            SellToRichFriend(slot);
    }

    public static void SellToRichFriend(ITEM slot) =>
        slot.SetBuyer(RichFriend.auth_token, NameOf(RichFriend.auth_token, RichFriend.name));

    public override void GetMessages(ScriptMessage message)
    {
        // Whoever has gone may have deleted his account: what he has bought then bears another name.
        string? gone = message.ExtCode switch
        {
            "FRIEND_REMOVE" => message.Data?.GetString("friend"),
            "CLAN_MEMBER_LEAVE" => message.Data?.GetString("ID"),
            _ => null,
        };
        if (gone != null && new[] { Me, @private }.Any(own => own?.list.Exists(slot => slot.buy == gone) == true)) IsStale = true;
        var (stall, announce) = message.ExtCode switch
        {
            "MARKET_Sell" => (Me, GameSparksEvent.onNewsstandItemSell),
            "MARKET_PRIVATE_Sell" => (@private, GameSparksEvent.onPrivateNewsstandItemSell),
            _ => default,
        };
        if (stall == null || !NetworkHelper.Available() || message.Data?.GetObject("item") is not { } sold) return;
        int index = message.Data.GetIntOrDefault("index");
        // A notice may arrive after its slot has been collected, and even filled again.
        if (stall.list.Get(index) is not { IsEmpty: false } slot || slot.time != sold.GetLong("time")) return;
        slot.TakeBuyer(sold);
        announce.OnNext(index);
    }

    public ITEM? GetItem(int list_index, int slot_index) => list.Get(list_index)?.list.Get(slot_index);
    public bool HasCollectableCoinForMarket() => HasGold(Me);
    public bool HasCollectableCoinForPrivateMarket() => HasGold(@private);

    /// <summary>No word comes when an offer has become too old.</summary>
    bool HasGold(TRADER? own) => own != null && Aged(own).IsHaveSellItem;

    public bool HasBuyVisitMarket() =>
        visit?.list.Exists(static slot => slot is { IsEmpty: false, IsSell: false }) == true
            || HasBuyPrivateVisitMarket();

    public bool HasBuyPrivateVisitMarket() => visit_private?.list.Exists(static slot =>
        slot is PRIVATE_ITEM { IsEmpty: false, IsSell: false } offer && offer.HasID(User.me.info.player_id)) == true;

    public static bool CheckPrivateItem(PRIVATE_ITEM? slot, string seller, string buyer) =>
        slot != null && CheckPrivateItem(slot.type, slot, seller, buyer);

    public static bool CheckPrivateItem(int type, PRIVATE_ITEM slot, string seller, string buyer) => type switch
    {
        PRIVATE_ITEM.ToPlayers => slot.HasID(buyer),
        PRIVATE_ITEM.ToFriends => Acquaintance.IsFriend(seller),
        PRIVATE_ITEM.ToClan => Acquaintance.IsClanMate(seller),
        PRIVATE_ITEM.ToFriendsOrClan => Acquaintance.IsClose(seller),
        _ => false,
    };

    /// <summary>
    /// For whoever has booked the gold or the goods of the last reply. What is never booked comes by mail at the next
    /// start.
    /// </summary>
    public void Receipt()
    {
        Services.save.Receipt(_claims);
        _claims = [];
    }

    static LogEventRequest Request(string handler) =>
        new LogEventRequest().SetEventKey("MARKET_EVENTS").SetEventAttribute("handler", handler);

    static LogEventRequest OwnRequest(string handler) => Request(handler).SetEventAttribute("_auth_token", MyId);

    static bool IsOnline()
    {
        if (NetworkHelper.Available()) return true;
        Tell("861 You are offline.");
        return false;
    }

    bool CanAsk() => IsOnline() && IsWait();
    static void Tell(string key) => Notice(Localization.Get(key));

    /// <summary>
    /// Sends a request behind the blocker. Without <paramref name="failed"/>, the player reads that it did not work.
    /// </summary>
    void Ask(LogEventRequest request, int blocker, Action<AZData> answered, Action? failed = null,
        float markAfter = NetWait.Unnoticed)
    {
        state = STATE.RUNNING;
        NetBlockOn(blocker, markAfter);
        request.Send(reply =>
        {
            End();
            NetBlockOff();
            if (reply is { HasErrors: false, ScriptData: { } data })
            {
                _claims = [.. (data.GetGSDataList("_list") ?? [data]).Select(part => part.GetString("claim"))
                    .OfType<string>()];
                answered(data);
            }
            else if (failed != null) failed();
            else Tell("862 This does not work right now.");
        }, timeout);
    }
}
