using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>
/// Counts, gives and takes whatever the player can own, by its id. It changes the record and nothing else: whoever wants fly-outs, missions
/// and the HUD to follow calls <see cref="GameEvent.Obtain(int, int, System.Numerics.Vector3)"/> or <see cref="GameEvent.Use(int, int)"/> instead.
/// </summary>
public static partial class AssetHelper
{
    /// <param name="Lack">Tells the player that there is too little; null when the currency is never short.</param>
    sealed record Currency(Func<Info, int> Get, Action<Info, int> Set,
        GameEvent.BEHAVIOUR Obtain, GameEvent.BEHAVIOUR Use, GameEvent.BEHAVIOUR Update, Action? Lack);

    static readonly Dictionary<KZMType, Currency> Currencies = new()
    {
        [KZMType.Exp] = new(me => me.Exp, (me, n) => me.Exp = n, EXP_OBTAIN, NONE, EXP_UPDATE, null),
        [KZMType.BlueStone] = new(me => me.Cash, (me, n) => me.Cash = n, CASH_OBTAIN, CASH_USE, CASH_UPDATE, UIPopupGameEventMessage.PurchaseCash),
        [KZMType.Gold] = new(me => me.Coin, (me, n) => me.Coin = n, GOLD_OBTAIN, GOLD_USE, GOLD_UPDATE, UIPopupGameEventMessage.PurchaseCoin),
        [KZMType.Bell] = new(me => me.Bell, (me, n) => me.Bell = n, BELL_OBTAIN, BELL_USE, BELL_UPDATE, Toast("850 Not enough fuel.")),
        [KZMType.Heart] = new(me => me.Heart, (me, n) => me.Heart = n, HEART_OBTAIN, HEART_USE, HEART_UPDATE, Toast("486 Not enough hearts.")),
        [KZMType.Clover] = new(me => me.Clover, (me, n) => me.Clover = n, CLOVER_OBTAIN, CLOVER_USE, CLOVER_UPDATE,
            UIPopupGameEventMessage.PurchaseTip),
        [KZMType.Point] = new(me => me.Point, (me, n) => me.Point = n, POINT_OBTAIN, POINT_USE, NONE, Toast("849 Not enough sandglasses.")),
        [KZMType.DailyCoin] = new(me => me.DailyCoin, (me, n) => me.DailyCoin = n, DAILY_COIN_OBTAIN, DAILY_COIN_USE, DAILY_COIN_UPDATE,
            Toast("709 Not enough daily coins.")),
        [KZMType.TownExp] = new(_ => UserHelper.GetTownExp(), (_, n) => UserHelper.SetTownExp(n), NONE, NONE, NONE, null),
        [KZMType.ClubCoin] = new(me => me.ClubCoin, (me, n) => me.ClubCoin = n, CLUB_COIN_OBTAIN, CLUB_COIN_USE, NONE,
            Toast("1205 Not enough clan coins.")),
        [KZMType.VipCoin] = new(me => me.VipCoin, (me, n) => me.VipCoin = n, VIP_COIN_OBTAIN, VIP_COIN_USE, VIP_COIN_UPDATE, () => { }),
    };

    static Action Toast(string key) => () => UIToast.Message(Localization.Get(key));
    static KZMType TypeOf(int id) => (KZMType)IDHelper.GetType(id);
    static Currency? CurrencyOf(int id) => Currencies.TryGetValue((KZMType)id, out var currency) ? currency : null;
    static GameSparksBuildingShard Shards => GameSparksContents.Instance.building_shard;

    /// <summary>A count after a gain or a loss: never below 0, and never so large that it turns over.</summary>
    public static int Sum(int count, int change) => (int)Math.Clamp((long)count + change, 0, int.MaxValue);

    public static Inventory GetInventory(ItemData? record) => record is { storage: false } ? User.me.barn2 : User.me.barn;

    /// <summary>Null for what no inventory holds.</summary>
    static Inventory? InventoryOf(KZMType type, int id) => type switch
    {
        KZMType.Recipe => GameDatabaseSearch.Recipe(id) is { } recipe ? GetInventory(recipe) : null,
        KZMType.Material => GameDatabaseSearch.Material(id) switch
        {
            { type: ItemData.TYPE.NORMAL or ItemData.TYPE.TICKET or ItemData.TYPE.FIREWORKS } material => GetInventory(material),
            { type: ItemData.TYPE.MINE or ItemData.TYPE.MILEAGE } => User.me.barn2,
            _ => null,
        },
        KZMType.Building => User.me.building,
        KZMType.Buff => User.me.barn2,
        _ => null,
    };

    /// <summary>Whether a count of it can be given to the player. A box is opened first.</summary>
    public static bool IsKept(int id) => Row(id) != null && TypeOf(id) switch
    {
        KZMType.Gacha => true,
        KZMType.Currency or KZMType.Shard or KZMType.Scroll => GetBehaviour(id, obtain: true) != NONE,
        var type => InventoryOf(type, id) != null,
    };

    public static int GetCount(KZMType currency) => GetCount((int)currency);

    public static int GetCount(int id) => TypeOf(id) switch
    {
        KZMType.Currency => CurrencyOf(id)?.Get(User.me.info) ?? 0,
        KZMType.NPC => UserHelper.GetNpc().Find(id) == null ? 0 : 1,
        KZMType.Lobby => User.me.lobby.Find(id) == null ? 0 : 1,
        KZMType.Shard => Shards.GetCount(id),
        var type => InventoryOf(type, id)?.GetCount(id) ?? 0,
    };

    /// <summary>Setting the experience leaves the level alone. Buildings cannot be set.</summary>
    public static void SetCount(int id, int count)
    {
        switch (TypeOf(id))
        {
            case KZMType.Currency:
                CurrencyOf(id)?.Set(User.me.info, count);
                break;
            case KZMType.Recipe or KZMType.Material:
            case KZMType.Buff when GameDatabaseSearch.Buff(id) != null:
                InventoryOf(TypeOf(id), id)?.SetCount(id, count);
                break;
            case KZMType.Shard when GameDatabaseSearch.BuildingShard(id) != null:
                Shards.AddCount(id, count - Shards.GetCount(id));
                break;
        }
    }

    /// <summary>A negative count takes.</summary>
    public static void AddCount(int id, int count) => AddCount(IDHelper.GetType(id), id, count);
    public static void AddCount(KZMType currency, int count) => AddCount((int)currency, count);

    public static void AddCount(int type, int id, int count)
    {
        switch ((KZMType)type)
        {
            case KZMType.Currency when id == (int)KZMType.Exp:
                UserHelper.AddExp(count, User.me.info);
                break;
            case KZMType.Currency:
                SetCount(id, Sum(GetCount(id), count));
                break;
            case KZMType.Shard:
                Shards.AddCount(id, count);
                if (count > 0) ShardNotify(id);
                break;
            case KZMType.Scroll:
                GameSparksContents.Instance.clans.ADD_BOX(id, count, null);
                break;
            default:
                if (InventoryOf((KZMType)type, id) is { } inventory) inventory.AddCount(id, count);
                else Log.Error($"Nothing keeps {id}, of which {count} are to be added.");
                break;
        }
    }

    /// <summary>Whether the player can pay. If not, the player is told so or offered more.</summary>
    public static bool CheckCurrency(int type, int count)
    {
        if (CurrencyOf(type) is not { Lack: { } tell } || GetCount(type) >= count) return true;
        tell();
        return false;
    }

    public static bool CheckCurrency(KZMType type, int count) => CheckCurrency((int)type, count);
    public static bool CheckCurrency(CostData cost) => CheckCurrency(cost.type, cost.count);

    public static bool HaveItem(IEnumerable<KeyValuePair<int, int>> items) => items.All(item => GetCount(item.Key) >= item.Value);
    public static bool HaveItem(IEnumerable<Item> items) => items.All(item => GetCount(item.id) >= item.count);

    /// <summary>
    /// Whether there is room for so many more. A full barn refuses even goods that would go to the second, but no material that would.
    /// </summary>
    public static bool CheckStorage(int id, int count = 1)
    {
        var type = TypeOf(id);
        bool needsRoom = type == KZMType.Recipe || type == KZMType.Material && InventoryOf(type, id) == User.me.barn;
        return !needsRoom || User.me.barn.GetCount() + count <= User.me.info.GetBarnCapacity();
    }

    /// <summary>The same for something that is about to be taken: see <see cref="CheckBarn"/>.</summary>
    public static bool CheckRoom(int id) => CheckStorage(id) || CheckBarn();

    /// <summary>Whether so many more go into the barn. If not, the player is told so, and shown where he makes room.</summary>
    public static bool CheckBarn(int count = 1)
    {
        if (User.me.barn.GetCount() + count <= User.me.info.GetBarnCapacity()) return true;
        UIToast.Message(Localization.Get("374 The barn is full."));
        GameEvent.Publish(STORAGE_FULL, count: 1);
        return false;
    }

    /// <summary>Announces the building when its shards are complete.</summary>
    public static void ShardNotify(int id)
    {
        if (GameDatabaseSearch.BuildingShard(id) is { } shard && GetCount(id) >= shard.count) UIPanelNotification.Instance.RegisterShard(id);
    }

    /// <summary>The event that gives or takes the asset.</summary>
    public static GameEvent.BEHAVIOUR GetBehaviour(int id, bool obtain)
    {
        var (gain, loss) = TypeOf(id) switch
        {
            KZMType.Currency when CurrencyOf(id) is { } currency => (currency.Obtain, currency.Use),
            KZMType.Recipe or KZMType.Material or KZMType.Crop => (GOODS_OBTAIN, GOODS_USE),
            KZMType.Building => (BUILD_OBTAIN, NONE),
            KZMType.Buff => (BUFF_TICKET_OBTAIN, BUFF_TICKET_USE),
            KZMType.Shard => (BUILDING_SHARD_OBTAIN, BUILDING_SHARD_USE),
            KZMType.Scroll => (SCROLL_OBTAIN, NONE),
            _ => (NONE, NONE),
        };
        return obtain ? gain : loss;
    }

    /// <summary>The event that says that the asset's count has changed.</summary>
    public static GameEvent.BEHAVIOUR GetCurrencyUpdateBehaviour(int id) => IsGoods(id) ? STORAGE_UPDATE : CurrencyOf(id)?.Update ?? NONE;

    /// <summary>Draws from an item box, 0 when nothing in it suits the player. Any other id stands for itself.</summary>
    public static int SelectID(int player_rank, int id, List<int>? except_list = null)
    {
        if (TypeOf(id) != KZMType.Gacha) return id;
        var chances = new Chances<int>();
        foreach (var row in GameDatabase.Instance.item_boxs)
            if (row.id == id && except_list?.Contains(row.item_id) != true && Suits(row.item_id, player_rank)) chances.Push(row.rate, row.item_id);
        return chances.Get();
    }

    static bool Suits(int id, int player_rank) => TypeOf(id) switch
    {
        KZMType.Recipe => GameDatabaseSearch.Recipe(id) is { view: true } recipe && recipe.player_rank <= player_rank,
        KZMType.Material => GameDatabaseSearch.Material(id) is { view: true },
        KZMType.Shard => GameDatabaseSearch.BuildingShard(id) is not { } shard
            || TOWN.EventManager.Instace.CheckEvent(shard.event_id, SyncTimeControl.Calendar.DateTimeUtc, player_rank),
        _ => true,
    };

    /// <summary>Takes the player to where the goods are made.</summary>
    public static void QuickRecipe(int recipe) => TOWN.UIWidgetMission.Follow(TOWN.UIWidgetMission.WayToGoods(recipe));
}
