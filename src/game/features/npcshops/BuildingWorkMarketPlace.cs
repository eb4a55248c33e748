using Engine;
using USER;

namespace TOWN;

/// <summary>The market place, which sells for hearts. Beside its regular slots it has some for events.</summary>
public partial class BuildingWorkMarketPlace : BuildingWorkRenewingShop
{
    const int RenewalReminder = 5, FewEventSlots = 2;

    [Runtime] public List<ITEM> event_list = [];

    public override Terms Shop { get; } = new(
        KZMType.Heart, "town_marketplace", "marketplace_notice",
        GameEvent.BEHAVIOUR.POPUP_MARKETPLACE_OPEN, TownStateID.BUILDING_MARKET_REFRESH);

    static List<CityMarketInfoData> Slots => GameDatabase.Instance.city_market_info_data;
    static int EventSlots => TownGlobalSetting.Instance.wheely_shop.event_building_count;

    public bool CanGrow => list.Count < Slots.Count;

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddString("Event_List", Write(event_list));
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        event_list = Read(stream.GetString("Event_List"));
    }

    public override SceneObject? OpenPopup()
    {
        int friends = GameSparksContents.Instance.friends.me.GetConnectCount();
        int earned = Slots.FindLast(slot => slot.cash < 1 && slot.friend <= friends)?.id ?? 0;
        if (friends > 0 && earned > slot_count) GrowTo(earned);
        if (event_list.Count <= FewEventSlots) SelectRecipe();
        return UIPopupRoot.Instance.Open(Shop.Popup, this);
    }

    public override int GetStartSlot() => Slots.FindLast(slot => slot.friend < 1 && slot.cash < 1)?.id ?? 0;
    public CityMarketInfoData GetNextSlotData() => Slots.FindLast(slot => slot.id <= slot_count + 1)!;

    protected override void BeginPeriod()
    {
        base.BeginPeriod();
        event_list = [];
    }

    public override void SetNotification() => Remind(RenewalReminder, time);
    public override void SetNotification(IData record) => Remind(RenewalReminder, record.GetLong("Time") ?? 0);
}
