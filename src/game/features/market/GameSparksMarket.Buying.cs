using System.Numerics;
using AzureClient;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

// Other players' stalls: the browsed ones, those of a visited town, and the rich friend's.
public partial class GameSparksMarket
{
    /// <summary>Stands for the buyer of a slot that turned out to be gone.</summary>
    const string Somebody = "ERROR";
    const int StandInGoods = 33018;
    const float SlowList = 2;

    /// <summary>A minute before its owner sees it so, lest a purchase arrive too late.</summary>
    bool IsTooOld(ITEM slot) => skipAutoSellingItem && Now - slot.time >= Lifetime - TimeSpan.TicksPerMinute;

    public void Market_List()
    {
        if (!CanAsk()) return;
        var request = Request("LOAD_Market").SetEventAttribute("_auth_token", "")
            .SetEventAttribute("_level", UserHelper.GetRank()).SetEventAttribute("_count", getListSize);
        Ask(request, Dimmed, reply =>
        {
            var others = (reply.GetGSDataList("Market") ?? []).Select(Browsed).Where(stall => stall.auth_token != MyId);
            list = [Me ?? new(), .. others.Take(showListSize)];
            LoadRichTrade();
            GameSparksEvent.onMarketList.OnNext("");
        }, OnTimeout, SlowList);
    }

    TRADER Browsed(AZData record)
    {
        var stall = TRADER.From<ITEM>(record);
        foreach (var slot in stall.list.Where(slot => slot.id > 0))
        {
            bool unknown = !AssetHelper.Valide(slot.id);
            if (unknown) slot.id = StandInGoods;
            if (unknown || !slot.IsSell && IsTooOld(slot)) SellToRichFriend(slot);
        }
        return stall;
    }

    public void OnTimeout() => UIPopupMessageSystem.Set(Localization.Get("378 Notice"), null, Localization.Get("379 Could not reach the server..."),
        UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, Market_List);

    /// <summary>Tells the player what keeps him from buying an offer.</summary>
    public static bool CheckBuyer(ITEM offer)
    {
        string? obstacle = UserHelper.GetRank() < AssetHelper.GetRank(offer.id) ? "286 Your level or rank is too low."
            : !AssetHelper.CheckStorage(offer.id, offer.count) ? "1872 Not enough room in the barn."
            : null;
        if (obstacle != null) Tell(obstacle);
        return obstacle == null && AssetHelper.CheckCurrency(KZMType.Gold, offer.cost);
    }

    static LogEventRequest Purchase(string handler, TRADER stall, ITEM offer, bool? silo)
    {
        var request = Request(handler).SetEventAttribute("_market_id", stall.auth_token)
            .SetEventAttribute("_buyer_id", MyId)
            .SetEventAttribute("_item_index", offer.index);
        if (silo is { } crop) request.SetEventAttribute("_is_silo", crop ? 1 : 0);
        return request.SetEventAttribute("_item_id", offer.id).SetEventAttribute("_item_count", offer.count)
            .SetEventAttribute("_item_cost", offer.cost).Pays();
    }

    /// <param name="answered">Hears the slot as it was sold, or null when it was not to be had.</param>
    void Buy(LogEventRequest purchase, Action<AZData?> answered)
    {
        Begin();
        Ask(purchase, Transparent, reply =>
            answered(reply.GetIntOrDefault("return_code") == 0 ? reply.GetObject("_item") : null));
    }

    bool RefusesAsTooOld(ITEM offer)
    {
        if (!IsTooOld(offer)) return false;
        SellToRichFriend(offer);
        GameSparksEvent.onMarketBuy.OnNext(null!);
        return true;
    }

    public void Market_Buy(int list_index, int slot_index, bool is_silo, ITEM offer, Vector3 position)
    {
        if (!CanAsk() || RefusesAsTooOld(offer)) return;
        var stall = list[list_index];
        Buy(Purchase("MARKET_Buy", stall, offer, is_silo), sold =>
        {
            if (sold == null)
            {
                GameSparksEvent.onMarketBuy.OnNext(null!);
                return;
            }
            offer.TakeBuyer(sold);
            var bought = Slot<ITEM>(sold, offer.index);
            Market_GetItem(bought, position);
            GameSparksEvent.onMarketBuy.OnNext(bought);
            LogEventHelper.Market_Buy(stall.auth_token, stall.name, MyId, MyName, MyClan,
                slot_index, bought.id, bought.count, AssetHelper.GetCount(bought.id), bought.cost, MyGold);
        });
    }

    /// <summary>Books a slot that the player has bought.</summary>
    public static void Market_GetItem(ITEM? slot, Vector3 position)
    {
        if (slot == null || slot.buy != MyId) return;
        GameEvent.Publish(NEWSTAND_BUY, slot.id, slot.count);
        GameEvent.Publish(GOODS_OBTAIN, slot.id, slot.count, position);
        GameEvent.Publish(GOLD_USE, count: slot.cost);
        SoundManager2.Instance.Play("calc_1");
    }

    public void Visit_Market(string player_id, Action? loaded)
    {
        if (!IsOnline()) return;
        Ask(StallsOf(player_id), Dimmed, reply =>
        {
            if (TakeVisited(reply)) loaded?.Invoke();
        });
    }

    /// <summary>The same while the visitor looks around: nothing waits for it.</summary>
    public void RenewVisited(string player_id) => Look(StallsOf(player_id), reply =>
    {
        // What he looks at by now must not change under his hand.
        if (GameSparksVisit.data.id == player_id && !UIPopupRoot.Instance.IsOpen()) TakeVisited(reply);
    });

    static LogEventRequest StallsOf(string player_id) => Request("LOAD_Market").SetEventAttribute("_auth_token", player_id);

    bool TakeVisited(AZData reply)
    {
        if (reply.GetIntOrDefault("return_code") == Refused) return false;
        if (reply.GetObject("Market") is { } open) AddVisit(open);
        if (reply.GetObject("Market_Private") is { } secret) AddVisitPrivate(secret);
        GameEvent.Publish(MARKET_VISIT_PRIVATE_UPDATE, count: 1);
        return true;
    }

    /// <summary>The visitor may not buy here any more.</summary>
    public void ForgetVisited()
    {
        visit = visit_private = null;
        GameEvent.Publish(MARKET_VISIT_PRIVATE_UPDATE, count: 1);
    }

    public void AddVisit(AZData? record) => visit = Visited(record);
    public void AddVisitPrivate(AZData? record) => visit_private = Visited(record);
    TRADER Visited(AZData? record) => record == null ? new() : Aged(TRADER.From<PRIVATE_ITEM>(record));

    /// <param name="answered">Runs when the slot names its buyer, who may be somebody else.</param>
    public void Market_Visit_Buy(int index, Action? answered)
    {
        if (!CanAsk() || visit is not { } stall) return;
        var offer = stall.list[index];
        Buy(Purchase("MARKET_Buy", stall, offer, silo: false), sold =>
        {
            NoteBuyer(offer, sold);
            answered?.Invoke();
            LogEventHelper.Market_Visit_Buy(stall.auth_token, stall.name, MyId, MyName, MyClan,
                index, offer.id, offer.count, AssetHelper.GetCount(offer.id), offer.cost, MyGold);
        });
    }

    public void Market_Private_Visit_Buy(int index, Action? answered)
    {
        if (!CanAsk() || visit_private is not { } stall || RefusesAsTooOld(stall.list[index])) return;
        var offer = stall.list[index];
        Buy(Purchase("MARKET_PRIVATE_BUY", stall, offer, silo: null), sold =>
        {
            NoteBuyer(offer, sold);
            answered?.Invoke();
        });
    }

    public static void NoteBuyer(ITEM offer, AZData? sold)
    {
        if (sold != null) offer.TakeBuyer(sold);
        else offer.SetBuyer(Somebody, Somebody, picture: 1);
    }

    /// <summary>Builds the rich friend's stall from the goods in the player's record.</summary>
    public void LoadRichTrade()
    {
        var part = User.me.rich_friend;
        list.RemoveAll(stall => stall.auth_token == part.player_id);
        var friend = TownRichFriend.Instance?.list.Find(one => one.auth_token == part.player_id);
        if (friend == null || Me == null || part.market.items.Count == 0) return;
        list.Insert(1, new()
        {
            name = NameOf(friend.auth_token, friend.name),
            rank = friend.level,
            auth_token = friend.auth_token,
            capacity = part.market.items.Count,
            list = [.. part.market.items.Select(RichOffer)],
        });
    }

    static ITEM RichOffer(USER.RichFriend.MARKET.ITEM goods, int index)
    {
        var offer = new ITEM
        {
            id = goods.id,
            count = goods.count,
            cost = goods.count * AssetHelper.GetTradeMin(goods.id),
            time = goods.time,
            index = index,
            publish = 1 << (int)ITEM_STATE.FRIEND,
        };
        if (goods.buy != "") offer.SetBuyer(goods.buy, MyName, User.me.info.photo);
        return offer;
    }

    /// <summary>
    /// Her stall is in the player's record alone, so nothing is sent. It is for the caller to book the goods.
    /// </summary>
    public static void BuyFromRichFriend(ITEM offer)
    {
        var part = User.me.rich_friend;
        offer.SetBuyer(MyId, MyName, User.me.info.photo);
        part.market.items.Find(goods => goods.time == offer.time)?.buy = MyId;
        part.isChanged = true;
    }
}
