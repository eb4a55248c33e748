using AzureClient;
using R3;
using USER;
using static GameSparksEvent;
using static StallAnswer;

// The player's own two stalls. Gold that is collected, and goods that are taken back, are booked by the stall's page.
public partial class GameSparksMarket
{
    const int Failed = 0, Version = 1;
    const int ToFriend = 1, ToClanMate = 2;

    /// <summary>The toasts for the codes of a removal.</summary>
    static readonly Dictionary<int, string> RemovalNotices = new()
    {
        [Refused] = "862 This does not work right now.",
        [Done] = "368 Done.",
        [AlreadySold] = "703 Already sold.",
        [AlreadyTakenBack] = "871 Already taken back.",
    };

    static string MyName => UserHelper.GetName();
    static string MyClan => Services.clans.GetClanTag();
    static int MyGold => AssetHelper.GetCount(KZMType.Gold);

    void AskOwn(LogEventRequest request, Action<AZData> answered, Action? failed = null, int blocker = Transparent)
    {
        if (CanAsk()) Ask(request, blocker, answered, () =>
        {
            IsStale = true;
            if (failed != null) failed();
            else Tell("862 This does not work right now.");
        });
    }

    static LogEventRequest SlotRequest(string handler, int index) =>
        OwnRequest(handler).SetEventAttribute("_index", index);

    static LogEventRequest Registration(string handler, ITEM offer, int index) => OwnRequest(handler)
        .SetEventAttribute("_id", offer.id).SetEventAttribute("_count", offer.count)
        .SetEventAttribute("_cost", offer.cost)
        .SetEventAttribute("_time", offer.time).SetEventAttribute("_index", index);

    public void Market_Register(ITEM offer, int index)
    {
        var request = Registration("MARKET_Register", offer, index).SetEventAttribute("_publish", offer.publish);
        Register(request, Dimmed, offer, onNewsstandItemRegisterFail, () =>
        {
            Me!.list[index].Fill(offer);
            Archive.Instance.Flush();
            onNewsstandItemRegisterSuccess.OnNext(index);
            LogEventHelper.Market_Register(
                MyId, MyName, MyClan, index, offer.id, offer.count, AssetHelper.GetCount(offer.id), offer.cost, MyGold);
        });
    }

    public void Market_Private_Register(PRIVATE_ITEM offer, int index)
    {
        var request = Registration("MARKET_PRIVATE_REGISTER", offer, index)
            .SetEventAttribute("_type", offer.type).SetEventAttribute("_player_ids", offer.player_ids);
        Register(request, Transparent, offer, onPrivateNewsstandItemRegisterFail, () =>
        {
            @private!.list[index].Fill(offer);
            onPrivateNewsstandItemRegisterSuccess.OnNext(index);
            int addressee = offer.player_ids.Exists(Acquaintance.IsClanMate) ? ToClanMate : ToFriend;
            GameEvent.Publish(GameEvent.BEHAVIOUR.MARKET_PRIVATE_REGISTER, addressee, 1);
        });
    }

    void Register(LogEventRequest request, int blocker, ITEM offer, Subject<int> refused, Action accepted) =>
        AskOwn(request.SetEventAttribute("_version", Version).Pays(), reply =>
        {
            switch (reply.GetIntOrDefault("result", Refused))
            {
                case Done:
                    offer.time = reply.GetLong("time") ?? offer.time;
                    TakeFromBarn(offer, reply.GetIntOrDefault("count", -1));
                    accepted();
                    break;
                case PriceOutOfBounds:
                    prices = [.. prices.Where(price => price.id != offer.id)
                        .Append(PRICE.From(offer.id, reply.GetObject("item"))).OrderBy(price => price.id)];
                    refused.OnNext(PriceOutOfBounds);
                    break;
                case Refused:
                    IsStale = true;
                    Tell("862 This does not work right now.");
                    break;
            }
        }, () => refused.OnNext(Failed), blocker);

    /// <param name="left">The stock as the back end has it; below 0 when it has not told.</param>
    static void TakeFromBarn(ITEM offer, int left)
    {
        if (left < 0) AssetHelper.AddCount(offer.id, -offer.count);
        else AssetHelper.SetCount(offer.id, left);
    }

    public void Market_Remove(int index, Action? removed) =>
        ChangeSlot(SlotRequest("MARKET_Remove", index).Pays(), reply =>
        {
            Me!.list[index].From(reply.GetObject("item")!);
            removed?.Invoke();
            LogEventHelper.Market_Remove(MyId, MyName, MyClan, index);
        });

    public void Market_Private_Remove(int index, int cool_time, Action? removed) =>
        ChangeSlot(SlotRequest("MARKET_PRIVATE_REMOVE", index).SetEventAttribute("_cool_time", cool_time).Pays(), reply =>
        {
            @private!.list[index].From(reply.GetObject("item")!);
            removed?.Invoke();
        });

    public void Market_Private_Clear_Cooltime(int index, int time, int price, Action? cleared) =>
        ChangeSlot(SlotRequest("MARKET_PRIVATE_CLEAR_COOLTIME", index).SetEventAttribute("_time", time)
            .Pays(KZMType.BlueStone, price), _ =>
        {
            @private!.list[index] = new PRIVATE_ITEM { index = index };
            cleared?.Invoke();
        });

    /// <summary>
    /// Whether the last removal has handed its goods back: they may have been taken back on another machine.
    /// </summary>
    public bool HasHandedOut => _claims.Count > 0;

    void ChangeSlot(LogEventRequest request, Action<AZData> changed) => AskOwn(request, reply =>
    {
        int code = reply.GetIntOrDefault("return_code", Refused);
        if (RemovalNotices.TryGetValue(code, out string? notice)) Tell(notice);
        if (code >= 0) changed(reply);
    });

    public void Market_Receive(int index) => AskOwn(SlotRequest("MARKET_Receive", index), reply =>
    {
        int coins = reply.GetIntOrDefault("_coin"), slot = reply.GetIntOrDefault("_index");
        Me!.list[slot] = new() { index = slot };
        onNewsstandCoinReceive.OnNext(new() { [0] = coins, [1] = slot });
        LogEventHelper.Market_Receive(MyId, MyName, MyClan, slot, coins, MyGold);
    });

    public void Market_Private_Receive(int index, int cool_time) =>
        AskOwn(SlotRequest("MARKET_PRIVATE_RECEIVE", index).SetEventAttribute("_cool_time", cool_time), reply =>
        {
            int slot = reply.GetIntOrDefault("_index");
            @private!.list[slot] = Slot<PRIVATE_ITEM>(reply.GetObject("_item") ?? new(), slot);
            onPrivateNewsstandCoinReceive.OnNext(new() { [0] = reply.GetIntOrDefault("_coin"), [1] = slot });
        });

    public void Market_Receive_All() => AskOwn(OwnRequest("MARKET_Receive_All"), reply =>
    {
        if (CoinsBySlot(reply) is not { } coins) return;
        foreach (int slot in coins.Keys) Me!.list[slot] = new() { index = slot };
        onNewsstandCoinReceives.OnNext(coins);
        LogEventHelper.Market_ReceiveAll(MyId, MyName, MyClan, coins.Values.Sum(), MyGold);
    });

    public void Market_Private_Receive_All(int cool_time) =>
        AskOwn(new LogEventRequest().SetEventKey("MARKET_PRIVATE_RECEIVE_ALL")
        .SetEventAttribute("_auth_token", MyId).SetEventAttribute("_cool_time", cool_time), reply =>
        {
            if (CoinsBySlot(reply) is not { } coins) return;
            foreach (int slot in coins.Keys)
                @private!.list[slot] = new PRIVATE_ITEM { index = slot, time = reply.GetLong("_time") ?? 0 };
            onPrivateNewsstandCoinReceives.OnNext(coins);
        });

    static Dictionary<int, int>? CoinsBySlot(AZData reply)
    {
        if (reply.GetGSDataList("_list") is not { } sales) return null;
        Dictionary<int, int> coins = [];
        foreach (var sale in sales)
            if (sale.GetInt("_index") is >= 0 and int slot) coins[slot] = sale.GetIntOrDefault("_coin");
        return coins;
    }

    /// <summary>The back end takes the cash. The action hears every reply without an error.</summary>
    public void Market_Capacity_Buy(int cash, int capacity, Action<LogEventResponse> answered) =>
        BuySlot("MARKET_Capacity_Buy", cash, capacity, answered);

    public void Market_Private_Capacity_Buy(int cash, int capacity, Action<LogEventResponse> answered) =>
        BuySlot("MARKET_PRIVATE_CAPACITY_BUY", cash, capacity, answered);

    public void Market_Capacity_Buy(int cash, int capacity) =>
        Market_Capacity_Buy(cash, capacity, reply => AddSlot(reply, cash, Me!, onNewsstandAddSlot));

    public void Market_Private_Capacity_Buy(int cash, int capacity) =>
        Market_Private_Capacity_Buy(cash, capacity, reply =>
            AddSlot(reply, cash, @private!, onPrivateNewsstandAddSlot));

    void BuySlot(string handler, int cash, int capacity, Action<LogEventResponse> answered)
    {
        var request = OwnRequest(handler).SetEventAttribute("_cash", cash).SetEventAttribute("_new_capacity", capacity);
        if (CanAsk()) ServerPayment.Ask(request, answered, answered);
    }

    void AddSlot(LogEventResponse reply, int cash, TRADER stall, Subject<int> announce)
    {
        if (reply.ScriptData?.GetInt("result_capacity") is not { } capacity)
        {
            Tell("862 This does not work right now.");
            return;
        }
        GameEvent.Use(KZMType.BlueStone, cash);
        Cash.Record(cash, "Market_Capacity_Buy", this).AddID($"{capacity}").Send(immediate: true);
        stall.capacity = capacity;
        announce.OnNext(capacity);
    }
}
