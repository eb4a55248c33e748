using System.Runtime.CompilerServices;
using QelJSON.Convert;
using USER;
using static LogEvent;

/// <summary>Gives happenings the names under which they are reported.</summary>
public static class LogEventHelper
{
    const int AdsWatchedLine = 924, ShopService = 2, ShopDecoration = 4;

    static readonly Dictionary<int, string> RankCodes = new()
    {
        [2] = "hb2rkd",
        [3] = "wq8zjh",
        [4] = "gk3pxa",
        [5] = "tn6wyb",
        [6] = "vd4hmq",
        [7] = "zc7rne",
        [8] = "jx5bto",
        [9] = "ky9wfu",
        [15] = "bh6ndr",
        [18] = "mr3kwt",
        [20] = "cy8jpd",
        [25] = "lw5xhe",
    };

    public static void KPI_Rankup(int rank)
    {
        long days = (TimeControl.GetUtcDate() - User.me.info.CreateTime) / TimeSpan.SecondsPerDay;
        if (rank == 10 && days <= 2) SendAction("kpi_rank_up_10_in_2days", "px2gvs");
        SendAction($"kpi_rank_up_{rank}", RankCodes.GetValueOrDefault(rank, ""));
    }

    public static void KPI_WatchAdvertisement()
    {
        int watched = User.me.achievement.GetValue(AdsWatchedLine), rank = UserHelper.GetRank();
        if (watched >= 3 && rank <= 10) SendAction("kpi_advertisement_3_times_before_10_rank");
        else if (watched >= 10 && rank <= 13) SendAction("kpi_advertisement_10_times_before_13_rank");
    }

    public static void KPI_BonusAdsWatchCount(int count)
    {
        if (count is 5 or 10 or 15 or 20 or 25) SendAction($"kpi_bonus_adv_watch_count_{count}");
    }

    public static void KPI_BuyItemInMyShop(int category)
    {
        if (category == ShopDecoration) SendAction("kpi_buy_deco_in_myshop");
        if (category == ShopService) SendAction("kpi_buy_service_in_myshop");
    }

    public static void KPI_Purchase(object id, string name, double value) =>
        SendPurchaseAction($"kpi_purchase_{id}", name, value);

    public static void KPI_PurchaseRankupPackage(int rank, int index) =>
        SendAction($"kpi_purchase_rank_package_{rank}_{index}");

    public static void KPI_RandomBoxOpen(string name) => SendAction($"kpi_randombox_{name}_open");
    public static void KPI_RandomBoxFree(string name) => SendAction($"kpi_randombox_{name}_free");
    public static void KPI_RandomBoxRetry(string name, int index) => SendAction($"kpi_randombox_{name}_retry_{index}");
    public static void KPI_HotTimeOpen() => SendAction("kpi_hot_time_open");
    public static void KPI_ShopRefresh(string name) => SendAction($"kpi_shop_{name}_refresh");
    public static void KPI_TownPromotion(bool free) => SendAction("kpi_town_promotion" + (free ? "_free" : ""));
    public static void KPI_MileageStore_Cave() => SendAction("kpi_mileagestore_cave");
    public static void KPI_MileageStore_Pot() => SendAction("kpi_mileagestore_pot");
    public static void KPI_Club_Join_Request() => SendAction("kpi_club_join_request");
    public static void KPI_Friend_Request() => SendAction("kpi_friend_request");
    public static void KPI_Cable_Car_Complete(string index) => SendAction($"{index}_cable_cabe_complete");
    public static void KPI_LinaShop_Refresh() => SendAction("kpi_lina_shop_refresh");

    public static void KPI_BuildingShard_CaveOpen(int area) => CaveOpen(area, "");
    public static void KPI_BuildingShard_CaveOpenUsingCash(int area) => CaveOpen(area, "_using_cash");
    public static void KPI_BuildingShard_CaveOpenUsingVipCoin(int area) => CaveOpen(area, "_using_vipcoin");
    public static void KPI_BuildingShard_CaveOpenUsingGold(int area) => CaveOpen(area, "_using_gold");

    static void CaveOpen(int area, string paid) => SendAction($"kpi_buildingshard_cave_open_{area}{paid}");

    public static void Market_Register(
        string register_id, string register_name, string register_club,
        int item_index, int item_id, int item_count, int item_total, int item_price, int register_gold) =>
        Event(nameof(Market_Register)).With(register_id).With(register_name).With(register_club).With(register_gold)
            .With(item_index).With(item_id).With(item_count).With(item_total).With(item_price).Send();

    public static void Market_Remove(string register_id, string register_name, string register_club, int item_index) =>
        Event(nameof(Market_Remove)).With(register_id).With(register_name).With(register_club).With(item_index).Send();

    public static void Market_Receive(
        string register_id, string register_name, string register_club,
        int item_index, int item_price, int register_gold) =>
        Event(nameof(Market_Receive)).With(register_id).With(register_name).With(register_club)
            .With(register_gold).With(item_index).With(item_price).Send();

    public static void Market_ReceiveAll(
        string register_id, string register_name, string register_club, int item_price, int register_gold) =>
        Event(nameof(Market_ReceiveAll)).With(register_id).With(register_name).With(register_club)
            .With(register_gold).With(item_price).Send();

    public static void Market_Buy(
        string register_id, string register_name, string buyer_id, string buyer_name, string buyer_club,
        int item_index, int item_id, int item_count, int item_total, int item_price, int buyer_gold) =>
        Event(nameof(Market_Buy)).With(register_id).With(register_name)
            .With(buyer_id).With(buyer_name).With(buyer_club).With(buyer_gold)
            .With(item_index).With(item_id).With(item_count).With(item_total).With(item_price).Send();

    public static void Market_Visit_Buy(
        string register_id, string register_name, string buyer_id, string buyer_name, string buyer_club,
        int item_index, int item_id, int item_count, int item_total, int item_price, int buyer_gold) =>
        Event(nameof(Market_Visit_Buy)).With(register_id).With(register_name)
            .With(buyer_id).With(buyer_name).With(buyer_club).With(buyer_gold)
            .With(item_index).With(item_id).With(item_count).With(item_total).With(item_price).Send();

    public static void BuildingShard_Obtain(string player_id, string player_name, int id, int count, int total) =>
        Event(nameof(BuildingShard_Obtain)).With(player_id).With(player_name).With(id).With(count).With(total).Send();

    public static void BuildingShard_Use(string player_id, string player_name, int id, int count, int total) =>
        Event(nameof(BuildingShard_Use)).With(player_id).With(player_name).With(id).With(count).With(total).Send();

    public static void Building_ObtainFromShard(
        string player_id, string player_name, int building_id, int building_count, int building_total,
        int shard_id, int shard_count, int shard_total) =>
        Event(nameof(Building_ObtainFromShard)).With(player_id).With(player_name)
            .With(building_id).With(building_count).With(building_total)
            .With(shard_id).With(shard_count).With(shard_total).Send();

    /// <param name="time">Seconds.</param>
    public static void EventResponseTimeout(string event_name, float time) =>
        SendEvent(Event(nameof(EventResponseTimeout)).With(event_name, "event") with
        {
            value_floats = new() { ["time"] = time },
        });

    public static void PurchaseDuckIslandPass(int event_id) =>
        Event(nameof(PurchaseDuckIslandPass)).With(event_id).Send();

    public static void StorageFull(string player_id, int rank, int barn_rank) =>
        Event(nameof(StorageFull)).With(player_id).With(rank, "player_rank").With(barn_rank, "player_barn_rank").Send();

    public static void LinaShopBuy(string player_id, int rank, int item_type) =>
        Event(nameof(LinaShopBuy)).With(player_id).With(rank, "player_rank").With(item_type).Send();

    static EVENT Event(string name) => new(name);
    static void Send(this EVENT record) => SendEvent(record);

    // A parameter is reported under the name of the argument, unless it is given another.
    static EVENT With(this EVENT record, string value, [CallerArgumentExpression(nameof(value))] string name = "")
    {
        (record.value_strings ??= [])[name] = value;
        return record;
    }

    static EVENT With(this EVENT record, int value, [CallerArgumentExpression(nameof(value))] string name = "")
    {
        (record.value_ints ??= [])[name] = value;
        return record;
    }

    /// <summary>The log of rewards that have been booked, with what the player now has of each; for the caller to send.</summary>
    public static GameLogItem Rewards(List<Item> rewards, object giver)
    {
        var totals = rewards.Select(item => item.id).Distinct().ToDictionary(id => id, AssetHelper.GetCount);
        return GetGameLogItem().AddString("type", "REWARD_OBTAIN").AddString("data", JsonConverter.ToJSON(rewards))
            .AddString("total", JsonConverter.ToJSON(totals)).AddClass(giver);
    }
}
