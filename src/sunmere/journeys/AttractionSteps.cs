using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about the attractions and the staff.</summary>
static class AttractionSteps
{
    const float Patience = 150, Glance = .1f;

    static SceneTown Town => SceneTown.Instance;

    static BuildingWorkServiceBase Attraction(int id) =>
        Town.FindBuildingWork<BuildingWorkServiceBase>(id) ?? throw new Refusal("there is no such attraction");

    static bool IsAtLeisure(ServiceSlotBase slot) => slot.play && !slot.guest!.busy;

    [Step("look at building _ from _")]
    static void Look(int id, int distance)
    {
        var place = Town.FindBuildingWork<BuildingWork>(id)!.Object.WorldPosition;
        Step.Play($"look at {(int)place.X},{(int)place.Z} from {distance}");
    }

    /// <summary>Sets a case up: strollers, or else newcomers, step in as if they had walked there.</summary>
    [Step("have guests enter _")]
    static void Enter(int id)
    {
        var work = Attraction(id);
        while (work.GetEmptySlot() is >= 0 and var slot)
        {
            var guest = Town.guest.list.Find(one => one.Current != null && !one.busy);
            if (guest == null) guest = Town.guest.Add(work.GetDestination(slot), null, 0).Get<NPCGuest>()!;
            work.Reserve(guest, slot);
            guest.Enter(work, slot);
        }
    }

    /// <summary>Refuses when a guest leaves its tiles, or the water if it has a craft, or when nothing moves.</summary>
    [Step("watch attraction _ for _")]
    static void Watch(int id, TimeSpan time)
    {
        var work = Attraction(id);
        var reach = ((Building)work.building).TileSize / 2;
        var seen = new HashSet<Vector3>();
        for (float end = Time.Now + (float)time.TotalSeconds; Time.Now < end; Journey.Seconds(Glance))
            foreach (var slot in work.slots.Where(slot => slot.play))
            {
                var place = slot.guest!.Object.WorldPosition;
                var off = Vector3.Abs(place - work.Object.WorldPosition);
                bool inside = slot is ServiceSlotRental
                    ? Town.grid.Sea.IsWalkable(new(place.X, place.Z))
                    : off.X < reach.X && off.Z < reach.Y;
                if (!inside) throw new Refusal($"the guest of slot {slot.GetIndex()} has got to {place}");
                seen.Add(slot.guest.accessory.GetTransform(NPCItem.PART.HAND_RIGHT).WorldPosition);
            }
        if (seen.Count <= work.slots.Length) throw new Refusal("nobody moves there");
    }

    [Step("expect a guest of _ to play _")]
    static void ExpectMotion(int id, string state) => Journey.Until(
        () => Attraction(id).slots.Any(slot => slot.play && slot.npc!.animator.State.Is(state)),
        "nobody does",
        Patience);

    [Step("expect _ in the town")]
    static void ExpectObject(string name) => Journey.Until(() => World.FindNamed(name) != null, "it is not", Patience);

    /// <summary>Sets a case up: a guest there orders, the goods are in the barn, and the order is opened.</summary>
    [Step("open an order at _")]
    static void Order(int id)
    {
        var work = Attraction(id);
        Journey.Until(() => work.slots.Any(IsAtLeisure), "nobody there is free to order");
        var orders = ActionGuestRequest.Instance;
        int index = Array.FindIndex(work.slots, IsAtLeisure);
        orders.Force(work, index);
        foreach (var good in orders.FindDoing(work.building.Index, index)!.order) GameEvent.Obtain(good.id, good.count);
        orders.OnSelect(work.building.Index, index);
    }

    [Step("expect a sale at _")]
    static void ExpectSale(int id) =>
        Journey.Until(() => Attraction(id) is BuildingWorkServiceBuilding { sales: > 0 }, "it has counted none");

    /// <summary>Those who have no order are let go as when their time is up.</summary>
    [Step("expect the guests of _ to leave in the end")]
    static void ExpectLeaving(int id)
    {
        var slots = Attraction(id).slots;
        Journey.Until(() => slots.Any(IsAtLeisure), "nobody there is free to go", Patience);
        var leaving = slots.Where(IsAtLeisure).ToDictionary(slot => slot, slot => slot.guest);
        foreach (var slot in leaving.Keys) slot.SetPlayTime(Time.Step);
        Journey.Until(() => leaving.All(stay => stay.Key.guest != stay.Value), "somebody stays", Patience);
    }

    [Step("expect _ staff in the town")]
    static void ExpectStaff(int count) => Journey.Until(
        () => World.FindAll<NPCStaff>().Count == count, () => $"there are {World.FindAll<NPCStaff>().Count}");

    [Step("expect staff _ to stroll")]
    static void ExpectStroll(int id)
    {
        var start = Staff(id).Object.WorldPosition;
        Journey.Until(() => Vector3.Distance(start, Staff(id).Object.WorldPosition) > 1, "it stands still", Patience);
    }

    [Step("tap the coin of staff _")]
    static void Collect(int id)
    {
        var staff = Staff(id);
        Journey.Until(() => staff.widget != null, "it shows none");
        // Another bubble may be in front of it for a while.
        Journey.Until(IsInReach, "no finger can reach it", Patience);
        Hand.Tap(Coin());

        Vector2 Coin() => Town.camera.Value.ToScreen(staff.widget!.Object.Find("content")!.WorldPosition).AsVector2();

        bool IsInReach()
        {
            TownSteps.LookAt(new(staff.Object.WorldPosition.X, staff.Object.WorldPosition.Z));
            return Sight.HitAt(Coin()) == staff.widget!.Object;
        }
    }

    [Step("ask staff _ for its earnings")]
    static void Ask(int id) => Staff(id).OnSelect();

    static NPCStaff Staff(int id) =>
        World.FindAll<NPCStaff>().Find(staff => staff.ID == id) ?? throw new Refusal("it is not in the town");
}
