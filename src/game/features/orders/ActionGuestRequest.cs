using System.Collections.ObjectModel;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// Lets seated guests order goods, and keeps the orders of the shown town with their bubbles. The orders themselves are
/// in the player's record (<see cref="GuestOrder"/>), for every open map.
/// </summary>
public partial class ActionGuestRequest : ActionBase
{
    const float SecondsToLeave = 5;
    const int MinutesOfRest = 1;

    public static ActionGuestRequest Instance { get; private set; } = null!;

    public readonly ObservableCollection<ITEM> doing = [];

    bool play;
    int GUEST_ORDER, GUEST_ORDER_CHECK;

    public override int Priority => 1;

    /// <summary>A running order.</summary>
    public class ITEM
    {
        /// <summary>The instance index of the building.</summary>
        public long id;
        public int slot, guest;
        public NPCServiceRequest? widget;
        /// <summary>The player has all of it.</summary>
        public bool check;
        public List<Item> order = [];

        public List<Item> Order => order;
        public GuestOrder Saved => new(SceneTown.map_id, guest, id, order);
        public ServiceSlotBase? Seat => BuildingHelper.FindServiceSlot(id, slot);

        public void Clear() => order = [];

        public void UpdateRecipe()
        {
            if (widget != null) check = widget.Show(order);
        }

        public void RemoveWidget()
        {
            widget = null;
            if (Seat != null) SceneTownWidget.Instance.Remove(Seat.Object);
        }

        /// <summary>Adds what it pays before buffs and tips.</summary>
        public void GetReward(User user, BuildingServiceData data, ref int exp, ref int gold, ref int bell)
        {
            var reward = OrderReward.Of(user, order, data);
            exp += reward.Exp;
            gold += reward.Gold;
            bell += reward.Bell;
        }
    }

    protected override void Awake()
    {
        Instance = this;
        if (SceneTownActions.Instance != null) SceneTownActions.Instance.Register(this);
    }

    protected override void Start()
    {
        GUEST_ORDER = TownState.Instance.GetHandle(TownStateID.GUEST_ORDER);
        GUEST_ORDER_CHECK = TownState.Instance.GetHandle(TownStateID.GUEST_ORDER_CHECK);
        GameEvent.onLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => Begin()).AddTo(this);
        GuestEvent.onExitService.Where(_ => play).Subscribe(left => ForgetOrder(left.guest!)).AddTo(this);
        GameEvent.onStorageUpdate.Where(_ => SceneTown.owner).Subscribe(_ => UpdateRecipe()).AddTo(this);
    }

    void Begin()
    {
        ChangeState();
        play = true;
    }

    static void ForgetOrder(NPCGuest? guest)
    {
        if (guest == null) return;
        guest.RemoveValue(GuestKey.Order);
        guest.RemoveValue(GuestKey.Served);
    }

    public ITEM? FindDoing(long id, int slot) => doing.Find(item => item.id == id && item.slot == slot);
    public ITEM? FindByGuest(int guest) => doing.Find(item => item.guest == guest);

    public void UpdateRecipe()
    {
        foreach (var item in doing) item.UpdateRecipe();
        ChangeState();
    }

    public void ChangeState()
    {
        TownState.Instance.SetValue(GUEST_ORDER, doing.Count > 0);
        TownState.Instance.SetValue(GUEST_ORDER_CHECK, doing.Exists(item => item.check));
    }

    public void OnSelect(long id, int slot)
    {
        if (FindDoing(id, slot) is not { } item) return;
        UIPopupRoot.Instance.Open(UIPopupGuest.PopupName, (long)item.guest);
        GameEvent.Publish(GameEvent.BEHAVIOUR.GUEST_SELECT, count: 1);
    }

    /// <summary>The story has the guest in this slot order at once.</summary>
    public void Force(BuildingWorkServiceBase? work, int slot)
    {
        if (work == null || work.building == null || work.slots.Get(slot) is not { guest: { } guest }) return;
        if (FindByGuest(guest.ID) != null) return;
        var goods = GenerateOrder();
        Place(work, slot, guest, goods.Count > 0 ? goods : [new(FallbackGood, 1)]);
        CountPrescribedOrder();
        ChangeState();
    }

    void Place(BuildingWorkServiceBase work, int slot, NPCGuest guest, List<Item> goods)
    {
        guest.AddValue(GuestKey.Order, GuestOrder.Write(goods));
        guest.RemoveValue(GuestKey.Served);
        guest.busy = true;
        new GuestOrder(SceneTown.map_id, guest.ID, work.building.Index, goods).Save(slot);
        AddDoing(work, slot, goods);
    }

    void AddDoing(BuildingWorkServiceBase work, int slot, List<Item> goods)
    {
        if (work.slots.Get(slot) is not { guest: { } guest } seat) return;
        var item = new ITEM { id = work.building.Index, slot = slot, guest = guest.ID, order = goods };
        var bubble = SceneTownWidget.Instance.Add(
            "service_request", seat.Object, seat._transform, _ => OnSelect(item.id, slot));
        if (bubble is NPCServiceRequest widget)
        {
            widget.id = item.id;
            widget.slot = slot;
            item.widget = widget;
        }
        item.UpdateRecipe();
        doing.Add(item);
    }

    /// <summary>The order has been paid for.</summary>
    public void MoveToDone(long id, int slot)
    {
        if (!play || FindDoing(id, slot) is not { } item) return;
        End(item);
        var seat = item.Seat;
        if (seat == null || seat.guest == null) return;
        var guest = seat.guest;
        guest.RemoveValue("GuestOrder_Doing_KickTime");
        var setting = TownGlobalSetting.Instance.service;
        if (UserHelper.GetRank() < setting.guest_exit_after_completing_orders_from_rank) return;
        seat.SetPlayTime(SecondsToLeave);
        guest.AddValue(GuestKey.Served, $"{TimeControl.Instance.AddMinute(MinutesOfRest)}");
    }

    /// <summary>The order is off, without pay.</summary>
    public void RemoveDoing(long id, int slot)
    {
        if (play && FindDoing(id, slot) is { } item) End(item);
    }

    void End(ITEM item)
    {
        item.RemoveWidget();
        if (SceneTown.Instance.guest.Find(item.guest) is { } guest)
        {
            ForgetOrder(guest);
            guest.busy = false;
        }
        Archive.Instance.GuestRemoveEvent(item.guest);
        doing.Remove(item);
        ChangeState();
    }

    public override bool ExitGuest(NPCGuest guest)
    {
        if (FindByGuest(guest.ID) is not { } item) return false;
        RemoveDoing(item.id, item.slot);
        return true;
    }

    public override bool BatchGuest(NPCGuest guest)
    {
        var saved = UserHelper.GetGuest(User.current).events.Find(pending => pending.id == guest.ID);
        if (saved == null || GuestOrder.Of(saved, SceneTown.map_id) is not { } order) return false;
        if (!int.TryParse(saved.data.GetString(GuestKey.Slot), out int slot)) return false;
        if (FindOrderBuilding(order.BuildingIndex) is not { } work) return false;
        // An order made while the map was not shown may name a building that is a site just now.
        if (!work.CheckOrderable() || work.slots.Get(slot) is not { npc: null }) return false;
        foreach (string key in (ReadOnlySpan<string>)[GuestKey.Order, GuestKey.Building, GuestKey.Slot])
            guest.AddValue(key, saved.data.GetString(key)!);
        work.Batch(guest, slot);
        guest.busy = true;
        if (SceneTown.owner) AddDoing(work, slot, order.Goods);
        return true;
    }

    static BuildingWorkServiceOrder? FindOrderBuilding(long index)
    {
        foreach (var member in SceneTownGroup.Instance.service_order.GetComponent<ECS.BuildingWorkServiceOrder>())
            if (member.work != null && member.work.building.Index == index) return member.work;
        return null;
    }
}
