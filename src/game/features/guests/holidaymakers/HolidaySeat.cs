using Engine;

namespace TOWN;

/// <summary>A bench or sunbed, or the seat of a service building for as long as no guest wants it.</summary>
public sealed record HolidaySeat(SceneObject Spot, bool Lies, bool Undressed, ServiceSlotBase? Slot)
{
    public bool Free => Spot != null && Spot.ActiveInTree && (Slot == null || Slot.npc == null);

    /// <summary>Null where more is done than to sit or to lie.</summary>
    public static HolidaySeat? Of(BuildingWorkServiceBase work, int slot)
    {
        if (work.Get<Model>() is not { } model || ServiceSeats.Instance!.PlanOf(model.Src) is not { seats.Length: > 0 } plan) return null;
        if (ServiceSeats.Instance.PastimeOf(plan, slot) is not { } pastime) return null;
        bool lies = pastime.clip.StartsWith("lie_");
        bool sits = pastime.clip is "seat_rest" or "seat_drink" or "seat_eat" or "seat_read" or "seat_lounge" or "seat_soak";
        return lies || sits ? new(work.slots[slot]._transform, lies, pastime.cloth == NPCItem.NAME.SWIM_SUIT, work.slots[slot]) : null;
    }
}
