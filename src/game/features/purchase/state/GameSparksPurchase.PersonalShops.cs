using AzureClient;
using Engine;
using TOWN;

// The three shops whose cards are drawn for this player alone. Their times are epoch milliseconds.
public partial class GameSparksPurchase
{
    /// <summary>Preferences that hold the end of the stock which the player has seen.</summary>
    public const string MyShopSeen = "open_myshop_event_package", SeasonShopSeen = "open_season_myshop_event_package",
        ShardShopSeen = "open_shard_event_package";

    const long Day = TimeControl.echoTickPerDay, Hour = TimeControl.echoTickPerHour,
        Minute = TimeControl.echoTickPerMinute, Second = TimeControl.echoTickPerSecond;

    [Runtime] public MYSHOP my_shop = new(), season_my_shop = new();
    [Runtime] public SHARD shard = new();

    static GameSparksPurchase Service => GameSparksContents.Instance.purchase;

    void ReadPersonalShops(AZData record)
    {
        my_shop.Read(record.GetObject("MyShop"));
        foreach (var slot in my_shop.list)
            slot.sold_out &= slot.reset >= NetEventFirebaseRemoteConfig.MyshopRefreshMaxCount();
        season_my_shop.Read(record.GetObject("SeasonMyShop"));
        foreach (var slot in season_my_shop.list) slot.sold_out &= slot.reset < 1;
        shard.Read(record.GetObject("Shardshop"));
    }

    public void SET_MYSHOP_LOG(AZData value, Action? onSuccess = null, Action? onFail = null, int price = 0, int bought = 0) =>
        ChangeShop("SET_MYSHOP_LOG", value, my_shop.Read, NoteMyShopSeen, onSuccess, onFail, price, bought);

    public void SET_MYSHOP_LOG2(AZData value, Action? onSuccess = null, Action? onFail = null, int price = 0, int bought = 0) =>
        ChangeShop("SET_MYSHOP_LOG2", value, my_shop.Read, NoteMyShopSeen, onSuccess, onFail, price, bought);

    public void SET_SEASON_MYSHOP_LOG(AZData value, Action? onSuccess = null, Action? onFail = null, int price = 0, int bought = 0) =>
        ChangeShop("SET_SEASON_MYSHOP_LOG", value, season_my_shop.Read, NoteSeasonShopSeen, onSuccess, onFail, price, bought);

    public void SET_SHARDSHOP_LOG(AZData value, Action? onSuccess = null, Action? onFail = null, int price = 0, int bought = 0) =>
        ChangeShop("SET_SHARDSHOP_LOG", value, shard.Read, NoteShardShopSeen, onSuccess, onFail, price, bought);

    void NoteMyShopSeen() => Preferences.Set(MyShopSeen, my_shop.EndTime());
    void NoteSeasonShopSeen() => Preferences.Set(SeasonShopSeen, season_my_shop.EndShardTime());
    void NoteShardShopSeen() => Preferences.Set(ShardShopSeen, shard.EndTime());

    // The codes -1 and -2 refuse; 1 and 2 agree without a new stock.
    void ChangeShop(string handler, AZData value, Action<AZData> read, Action seen, Action? onSuccess, Action? onFail, int price, int bought)
    {
        var request = Request(handler).SetEventAttribute("player_id", Me).SetEventAttribute("value", value);
        if (price > 0) request.Pays(KZMType.BlueStone, price);
        if (bought > 0) request.Gets(new Item(bought, 1));
        SendBlocking(request, spinnerAfter: 1, reply =>
        {
            if (reply.HasErrors)
            {
                if (onFail != null) onFail();
                else Notice(Localization.Get("862 This does not work right now."));
                return;
            }
            int code = reply.ScriptData?.GetInt("return_code") ?? -1;
            bool refused = code is -1 or -2;
            if (!refused && code is not (1 or 2) && reply.ScriptData!.GetObject("data") is { } stock) read(stock);
            seen();
            (refused ? onFail : onSuccess)?.Invoke();
        });
    }

    /// <summary>The daily shop, and the season shop with the members that say "shard".</summary>
    public class MYSHOP
    {
        public List<ITEM> list = [];
        /// <summary>When the stock was drawn.</summary>
        public long time;
        /// <summary>The new stocks that have been paid for since then.</summary>
        public int shard_refresh_count;
        /// <summary>Before this no advertisement is offered for a new stock.</summary>
        public long shard_adv_cool_time;

        public long EndTime() => (time / Day + 1) * Day;
        public long EndShardTime() => time + TownGlobalSetting.Instance.my_shard_shop.build_change_interval * Hour;
        public bool IsTimeout() => time / Day != Clock.epoch_now / Day;
        public bool ShardIsTimeout() => !DateRules.IsOn(time, EndShardTime(), Clock.epoch_now);

        public int GetRefreshCost(int index) => NetEventFirebaseRemoteConfig.MyshopRefreshBaseCost()
            + (list.ElementAtOrDefault(index)?.reset ?? 0) * NetEventFirebaseRemoteConfig.MyshopRefreshIncreaseCost();

        public bool CanRefresh(int index) => list.ElementAtOrDefault(index) is { open: true, sold_out: true } slot
            && slot.reset < NetEventFirebaseRemoteConfig.MyshopRefreshMaxCount();

        public bool CanShardRefresh(int index) =>
            list.ElementAtOrDefault(index) is { open: true, sold_out: true, reset: > 0 };

        public string RemainTimeToString() => (Service.my_shop.EndTime() - Clock.epoch_now) switch
        {
            < 1 => "",
            >= Day and var left => left / Day + Localization.Get("58 d"),
            >= Hour and var left => left / Hour + Localization.Get("24 h"),
            >= Minute and var left => left / Minute + Localization.Get("18 m"),
            _ => Localization.Format("59 {0}", 1),
        };

        public string RemainShardTimeToString() =>
            StringUtility.ShardMyShoptoTime(SecondsUntil(Service.season_my_shop.EndShardTime()));

        public void Read(AZData? stock)
        {
            var slots = stock?.GetGSDataList("list");
            var dated = slots != null ? stock : null;
            list = slots?.ConvertAll(slot => new ITEM(slot)) ?? [];
            time = dated.GetNumberOrDefault("time");
            shard_refresh_count = dated.GetIntOrDefault("shard_refresh_count");
            shard_adv_cool_time = dated.GetNumberOrDefault("shard_adv_cool_time");
        }

        public class ITEM(AZData? data = null)
        {
            public int id = data.GetIntOrDefault("id");
            /// <summary>In cash, after the discount.</summary>
            public int price = data.GetIntOrDefault("price");
            public int discount = data.GetIntOrDefault("discount");
            /// <summary>The card lies face up.</summary>
            public bool open = data.GetBooleanOrDefault("open");
            public bool sold_out = data.GetBooleanOrDefault("sold_out");
            /// <summary>
            /// How often the slot has been filled again; in the season shop, how often it can be bought.
            /// </summary>
            public int reset = data.GetIntOrDefault("reset");
        }
    }

    public class SHARD
    {
        const int HoursOfStock = 3;

        public List<ITEM> list = [];
        /// <summary>When the stock was drawn.</summary>
        public long time;

        public long EndTime() => time + HoursOfStock * Hour;
        public bool IsTimeout() => !DateRules.IsOn(time, EndTime(), Clock.epoch_now);
        public bool HasError() => list.Exists(slot => GameDatabaseSearch.BuildingShard(slot.id) == null);
        /// <summary>A shard that is sold is never replaced.</summary>
        public bool CanRefresh(int index) => false;
        public string RemainTimeToString() => StringUtility.toTime(SecondsUntil(Service.shard.EndTime()));

        public void Read(AZData? stock)
        {
            var slots = stock?.GetGSDataList("list");
            list = slots?.ConvertAll(slot => new ITEM(slot)) ?? [];
            time = slots != null ? stock.GetNumberOrDefault("time") : 0;
        }

        public class ITEM(AZData? data = null)
        {
            public int id = data.GetIntOrDefault("id");
            public bool open = data.GetBooleanOrDefault("open");
            public bool sold_out = data.GetBooleanOrDefault("sold_out");
            public int event_id = data.GetIntOrDefault("event_id");
            public int type = data.GetIntOrDefault("type");
        }
    }

    static int SecondsUntil(long end) => (int)(Math.Max(0, end - Clock.epoch_now) / Second);
}
