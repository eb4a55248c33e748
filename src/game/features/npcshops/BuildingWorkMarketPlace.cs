using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The market place, which sells for hearts. Its offers are drawn here and renewed every few hours.</summary>
public partial class BuildingWorkMarketPlace : BuildingWork
{
    const int RenewalReminder = 5, FewEventSlots = 2;

    public int refresh_hour = 6;

    /// <summary>The next renewal, in ticks of the server's clock; 0 before the first.</summary>
    [Runtime] public long time;
    [Runtime] public List<ITEM> list = [], event_list = [];
    [Runtime] public int slot_count;
    /// <summary>There are offers that the player has not seen.</summary>
    [Runtime] public bool isNew;

    NPCWidget? notice;
    int BUILDING_MARKET_REFRESH;

    public class ITEM : ShelfOffer
    {
        public bool sold_out;

        public override int Currency => (int)KZMType.Heart;
        public override bool IsSoldOut => sold_out;
        public bool IsEmpty => id < 1;
    }

    static long Now => SyncTimeControl.Instance.date_time_now;
    static List<CityMarketInfoData> Slots => GameDatabase.Instance.city_market_info_data;
    static int EventSlots => TownGlobalSetting.Instance.wheely_shop.event_building_count;

    public long TicksLeft => time - Now;
    public bool CanGrow => list.Count < Slots.Count;
    bool IsSelected => SceneTown.objectSelected.Value == building;

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        slot_count = GetStartSlot();
        BUILDING_MARKET_REFRESH = TownState.Instance.GetHandle((int)TownStateID.BUILDING_MARKET_REFRESH, 0);
        GameEvent.onLoadComplete.Subscribe(_ => SelectRecipe()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.POPUP_MARKETPLACE_OPEN).Subscribe(_ => MarkSeen()).AddTo(this);
        Observable.Interval(TimeSpan.FromMinutes(1))
            .Where(_ => time > 0 && TicksLeft < 1 && SceneTown.done && !IsSelected)
            .Subscribe(_ => SelectRecipe()).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        SelectRecipe();
        ChangState();
    }

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddBoolean("IsNew", isNew).AddNumber("Time", time).AddNumber("SlotCount", slot_count)
            .AddString("List", Write(list)).AddString("Event_List", Write(event_list));
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        SetNew(stream.GetBoolean("IsNew") ?? false);
        time = stream.GetLong("Time") ?? 0;
        slot_count = stream.GetInt("SlotCount") ?? GetStartSlot();
        list = TicksLeft < 1 ? [] : Read(stream.GetString("List"));
        event_list = TicksLeft < 1 ? [] : Read(stream.GetString("Event_List"));
    }

    static string Write(List<ITEM> offers) =>
        string.Concat(offers.Select(offer => $"[{offer.id},{offer.count},{offer.price},{offer.sold_out}],"));

    static List<ITEM> Read(string text) => StringUtility.Deserialize(text, fields => new ITEM
    {
        id = int.Parse(fields[0]),
        count = int.Parse(fields[1]),
        price = int.Parse(fields[2]),
        sold_out = bool.Parse(fields[3]),
    });

    public override SceneObject? OpenPopup()
    {
        int friends = GameSparksContents.Instance.friends.me.GetConnectCount();
        int earned = Slots.FindLast(slot => slot.cash < 1 && slot.friend <= friends)?.id ?? 0;
        if (friends > 0 && earned > slot_count) GrowTo(earned);
        if (event_list.Count <= FewEventSlots) SelectRecipe();
        return UIPopupRoot.Instance.Open("town_marketplace", this);
    }

    public static int GetStartSlot() => Slots.FindLast(slot => slot.friend < 1 && slot.cash < 1)?.id ?? 0;
    public CityMarketInfoData GetNextSlotData() => Slots.FindLast(slot => slot.id <= slot_count + 1)!;

    /// <summary>Adds regular slots and fills them.</summary>
    public void GrowTo(int slots)
    {
        slot_count = slots;
        SelectRecipe();
    }

    /// <summary>Renews the offers when that is due, and fills the empty slots.</summary>
    public void SelectRecipe()
    {
        if (!SceneTown.owner) return;
        if (TicksLeft < 1) BeginPeriod();
        while (list.Count < slot_count) list.Add(new());
        while (event_list.Count < EventSlots) event_list.Add(new());
        if (FillSlots()) Save(false);
    }

    void BeginPeriod()
    {
        long period = refresh_hour * TimeSpan.TicksPerHour;
        if (time > 0 && !IsSelected && !UIPopupRoot.Instance.IsOpen("town_marketplace")) SetNew(true);
        // Renewals keep the rhythm of the first, however long the player was away.
        time = time < 1 ? Now + period : time + period * ((Now - time) / period + 1);
        list = [];
        event_list = [];
    }

    void MarkSeen()
    {
        if (!isNew) return;
        SetNew(false);
        Save(false);
    }

    void SetNew(bool unseen)
    {
        isNew = unseen;
        if (!unseen) SceneTownWidget.Instance.Dispose(ref notice);
        else notice = SceneTownWidget.Instance.Add(
            "marketplace_notice", building.Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }

    public void ChangState() => TownState.Instance.SetValue(BUILDING_MARKET_REFRESH, TicksLeft < 1);

    public void SetNotification()
    {
        const int Kind = (int)Option.PUSH_NOTIFICATION.MARKET_OF_WALLY;
        if (SceneTown.owner && Option.Instance.GetPushNotificationEnabled(Kind))
            NativeManager.Instance.CheckAndSendLocalPush(RenewalReminder, TimeControl.Now + TicksLeft);
    }

    protected override void OnQuit() => SetNotification();
    protected override void OnFocus(bool focused) => OnPause(!focused);

    protected override void OnPause(bool paused)
    {
        if (paused) SetNotification();
    }
}
