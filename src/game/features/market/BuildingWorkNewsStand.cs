using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using static GameSparksEvent;

namespace TOWN;

/// <summary>
/// The stall. A bubble tells that gold waits in it or, in a visited town, that it has something to buy.
/// </summary>
public class BuildingWorkNewsStand : BuildingWork
{
    const int RichFriendReminder = 25, CountOfOldRecords = 6;
    const long ReminderDelay = 30 * TimeSpan.TicksPerMinute;
    static readonly TimeSpan Glance = TimeSpan.FromSeconds(20);

    public int count = GameSparksMarket.CAPACITY_START, total = GameSparksMarket.CAPACITY_TOTAL;

    int BUILDING_NEWSTAND_SOLDOUT;
    NPCWidget? widget, widget2;

    /// <summary>Something is sold at one of the two own stalls, or its gold is collected.</summary>
    public static readonly Observable<R3.Unit> MoneyChanges = Observable.Merge(
        Observable.Merge(onNewsstandItemSell, onPrivateNewsstandItemSell).AsUnitObservable(),
        Observable.Merge(onNewsstandCoinReceive, onNewsstandCoinReceives, onPrivateNewsstandCoinReceive, onPrivateNewsstandCoinReceives)
            .AsUnitObservable());

    static GameSparksMarket Market => GameSparksContents.Instance.market;

    /// <summary>A player of a clan trades in other towns only with friends and with his clan.</summary>
    static bool IsStranger => GameSparksContents.Instance.clans.IsJoinClan()
        && !Acquaintance.IsClose(GameSparksVisit.data.id);

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        BUILDING_NEWSTAND_SOLDOUT = TownState.Instance.GetHandle(TownStateID.BUILDING_NEWSTAND_SOLDOUT);
        onNewsstandItemSell.Subscribe(_ =>
        {
            ChangeState();
            UpdateWidget();
        }).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        if (!SceneTown.owner) return;
        User.me.map_state.AddShare(building.Index);
        ChangeState();
        UpdateSellWidget();
        // Now and then also without a change: what nobody buys in a day counts as sold.
        MoneyChanges.Merge(Observable.Interval(Glance).AsUnitObservable()).Subscribe(_ => UpdateSellWidget()).AddTo(this);
        // Whoever turns to another building is no longer on his way here.
        SceneTown.objectSelected.Where(static chosen => chosen != null && chosen is not BuildingBase { goWork: BuildingWorkNewsStand })
            .Subscribe(static _ => UIPopupUserMarket.comes_to_sell = null).AddTo(this);
    }

    public override void Visit()
    {
        base.Load();
        base.Visit();
        // Whoever visits others is no longer on his way to his own stall.
        UIPopupUserMarket.comes_to_sell = null;
        UpdateWidget();
        GameEvent.Receive(NEWSTAND_BUY, MARKET_VISIT_PRIVATE_UPDATE).Subscribe(_ => UpdateWidget()).AddTo(this);
    }

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddNumber("Count", count);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        count = stream.GetInt("Count") ?? CountOfOldRecords;
        UpdateWidget();
    }

    public void Extend(int slots)
    {
        if (slots >= total) return;
        count = slots;
        Save(false);
    }

    public override void Select()
    {
        base.Select();
        if (SceneTown.owner || !IsStranger) return;
        UIToast.Message(Localization.Get("market.closed"));
        SceneTown.BuildingLandUnselect();
    }

    public override bool HasCompletedWork() => IsBelowLevel(building);
    public override void CompletedWork() => TellLevel(building);

    public static bool IsBelowLevel(BuildingBase building) => UserHelper.GetRank() < building.data!.level;
    public static void TellLevel(BuildingBase building) =>
        UIToast.Message(Localization.Format("220 Opens at level {0}.", building.data!.level).Trim());

    public override SceneObject? OpenPopup()
    {
        if (NetworkHelper.Available()) return UIPopupRoot.Instance.Open("town_market2", this);
        UIPopupUserMarket.comes_to_sell = null;
        UIToast.Message(Localization.Get("market.signed_out"));
        SceneTown.BuildingLandUnselect();
        return null;
    }

    public void ChangeState() =>
        TownState.Instance.SetValue(BUILDING_NEWSTAND_SOLDOUT, Market.HasCollectableCoinForMarket());

    /// <summary>Takes the player to the goods shop. Below its level he stays where he is; from the other map it is a way that asks first.</summary>
    public static void GoShop()
    {
        var shop = SceneTown.Instance.FindBuilding(BuildingIds.GoodsShop);
        if (shop == null)
        {
            if (!Maps.Open(BuildingIds.GoodsShop)) UIToast.Message(Localization.Get("market.shop_away"));
            return;
        }
        if (IsBelowLevel(shop))
        {
            TellLevel(shop);
            return;
        }
        SceneTown.BuildingLandUnselect();
        UIPopupRoot.Instance.Open("town_market");
        GameEvent.Publish(SHOP_FROM_NEWSSTAND, count: 1);
    }

    public void UpdateSellWidget() => ShowBubble(ref widget2, "sell_market",
        SceneTown.owner && (Market.HasCollectableCoinForMarket() || Market.HasCollectableCoinForPrivateMarket()));

    // The last visit's private stall is still known at home.
    public void UpdateWidget() =>
        ShowBubble(ref widget, "request_market", !SceneTown.owner && !IsStranger && Market.HasBuyVisitMarket());

    void ShowBubble(ref NPCWidget? bubble, string name, bool shown)
    {
        if (!shown) SceneTownWidget.Instance.Dispose(ref bubble);
        else bubble = SceneTownWidget.Instance.Add(name, building.Object, mark, _ =>
            SceneTown.Instance.BuildingSelect(building));
    }

    public override void SetNotification(IData record) => SetNotification();

    public override void SetNotification()
    {
        long renewal = Math.Max(User.me.rich_friend.market.time, SyncTimeControl.Instance.date_time_now);
        Remind(RichFriendReminder, renewal + ReminderDelay);
    }

    public static void ClearNotification() => NativeManager.Instance.CancelLocalPush(RichFriendReminder);
}
