using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about the ship and the guests.</summary>
static class GuestSteps
{
    /// <summary>Enough for a walk across the town, or a whole stay in a slot.</summary>
    const float Patience = 150;

    static SceneTown Town => SceneTown.Instance;
    static List<NPCGuest> Guests => Town.guest.list;
    static BuildingWorkResortShip Ship => World.FindAny<BuildingWorkResortShip>()!;

    public static IEnumerable<ServiceSlotBase> Slots =>
        Town.build.GetAllBelow<BuildingWorkServiceBase>().SelectMany(work => work.slots);

    [Step("expect guests number _")]
    static void ExpectCount(int count) => Journey.Until(
        () => Guests.Count == count && UserHelper.GetGuest(USER.User.current).Count() == count,
        () => $"there are {Guests.Count}",
        Patience);

    [Step("expect the ship at the pier")]
    static void ExpectMoored() => Journey.Until(
        () => Ship.model.@object!.Active && Ship.path.animator.State.Is("Ship_idle"), "it is not", Patience);

    [Step("expect the ship gone")]
    static void ExpectGone() => Journey.Until(() => !Ship.model.@object!.Active, "it is still in sight", Patience);

    [Step("expect a guest in state _")]
    static void ExpectState(NPCFSMStateType type) => InState(type);

    /// <summary>Sets a case up: one who has nothing else to do stands there, and stays for a while.</summary>
    [Step("have a guest at _")]
    static void Place(Vector2 place)
    {
        var guest = InState(NPCFSMStateType.MOVE);
        guest.movement.Warp(new(place.X, 0, place.Y), reach: 2);
        guest.SetState(new NPCFSMStateIdleOnBeach());
    }

    /// <summary>Where several of a kind stand, each gets one. Who is there already begins his stay anew.</summary>
    [Step("have a guest in _")]
    static void Seat(int id)
    {
        foreach (var service in Services(id))
        {
            if (!service.HasGuest()) service.Batch(Town.guest.Add(default, null, 0).Get<NPCGuest>()!, 0);
            foreach (var slot in service.slots) slot.SetPlayTime(service.GetPlayTime());
        }
    }

    /// <summary>Sets a case up: all slots are free, also those from which somebody was about to go.</summary>
    [Step("have nobody in _")]
    static void Empty(int id) => Services(id).ForEach(service => service.SendGuestsAway());

    static List<BuildingWorkServiceBase> Services(int id) =>
        Town.build.GetAllBelow<BuildingWorkServiceBase>().FindAll(service => service.building.ID == id) is { Count: > 0 } found ? found
            : throw new Refusal($"no {id} stands in the town");

    [Step("expect _ seated in _")]
    static void ExpectSeated(int count, string building)
    {
        Journey.Until(() => Seated() == count, () => $"{Seated()} sit there", Patience);

        int Seated() => Slots.Count(slot => slot.play && Wording.Fits(slot.work.building.data!.name, building));
    }

    /// <summary>Somebody has just set out for it when it is upgraded or stored.</summary>
    [Step("expect who walks to _ to turn round when it is emptied")]
    static void ExpectNoLeap(int id)
    {
        var work = SceneTown.Instance.FindBuildingWork<BuildingWorkServiceBase>(id)!;
        var guest = InState(NPCFSMStateType.MOVE);
        work.SendGuestsAway();
        work.Reserve(guest, 0);
        guest.SetState(new NPCFSMStateGoto(work, 0));
        var place = guest.Object.WorldPosition;
        work.SendGuestsAway();
        if (guest.Object.WorldPosition != place) throw new Refusal($"it has leapt from {place:0.0} to {guest.Object.WorldPosition:0.0}");
    }

    [Step("tap a strolling guest")]
    static void TapStroller()
    {
        Journey.Until(() => Guests.Exists(IsInReach), "nobody strolls where a finger could reach", Patience);
        Hand.Tap(Pixel(Guests.First(IsInReach)));
    }

    [Step("expect a seated guest to speak")]
    static void ExpectSpeech()
    {
        var speakers = ActionGuestScript.Instance.list;
        Journey.Until(() => speakers.Count == 0, "somebody never stops talking");
        Journey.Until(() => speakers.Count > 0, "nobody says a word", Patience);
        LookAt(speakers[0]);
        Journey.Seconds(.4);
    }

    [Step("have the goods of an order")]
    static void HaveGoods()
    {
        Journey.Until(() => GuestOrder.AllOf(SceneTown.map_id).Any(), "nobody orders anything", Patience);
        foreach (var good in GuestOrder.AllOf(SceneTown.map_id).First().Goods) GameEvent.Obtain(good.id, good.count);
    }

    /// <summary>Before the long press has taken effect, somebody steps between the pointer and the building.</summary>
    [Step("hold building _ behind a guest")]
    static void HoldBehind(string name)
    {
        Step.Play($"press building {name}");
        Journey.Seconds(TownSteps.LongPress / 2);
        var guest = Town.guest.Add(default, null, 0).Get<NPCGuest>()!;
        Physics.Cast(Town.PointerRay, out var held, Town.pickMask);
        guest.Object.WorldPosition = held.Point - Town.PointerRay.Direction * 2 - Vector3.UnitY * .6f;
        guest.collider.Enabled = true;
        Journey.Seconds(TownSteps.LongPress / 2);
        Hand.Release();
        guest.movement.Warp(GuestHelper.Somewhere());
        guest.Exit();
    }

    /// <summary>Sets a case up: so many guests have time to be called to a building.</summary>
    [Step("have _ idle guests")]
    static void AwaitIdlers(int count) =>
        Journey.Until(() => Guests.Count(guest => !guest.busy) >= count, "all are busy", Patience);

    [Step("expect guest _ to be free or to order")]
    static void ExpectFree(int id)
    {
        var guest = Town.guest.Find(id)!;
        Journey.Until(() => !guest.busy || guest.HasValue(GuestKey.Order), "the guest is busy with nothing");
    }

    [Step("expect nobody stranded")]
    static void ExpectOrder()
    {
        Journey.Seconds(1);
        if (GuestWatch.Faults().FirstOrDefault() is { } fault) throw new Refusal(fault);
    }

    [Step("expect no islander inside a building")]
    static void ExpectIslandersOutside()
    {
        var inside = SceneTownNpc.Instance.npcs.Find(npc => npc.model.ActiveInTree && Town.grid.IsBuiltOver(npc.model.WorldPosition));
        if (inside != null) throw new Refusal($"{inside.Object.Name} is");
    }

    static NPCGuest InState(NPCFSMStateType type)
    {
        Journey.Until(() => Guests.Exists(Is), "there is none", Patience);
        return Guests.First(Is);

        bool Is(NPCGuest guest) => guest.Current?.Type == type;
    }

    // Looks at each stroller in turn: a palm or a bubble may be in front of it.
    static bool IsInReach(NPCGuest guest)
    {
        if (!guest.collider.Enabled) return false;
        LookAt(guest);
        if (Sight.HitAt(Pixel(guest)) != null) return false;
        var ray = Town.camera.Value.RayAt(Pixel(guest));
        return Physics.Cast(ray, out var hit, Town.pickMask) && hit.Object == guest.Object;
    }

    static void LookAt(NPCGuest guest) =>
        TownSteps.LookAt(new(guest.Object.WorldPosition.X, guest.Object.WorldPosition.Z));

    static Vector2 Pixel(NPCGuest guest) =>
        Town.camera.Value.ToScreen(guest.Object.WorldPosition + Vector3.UnitY * .4f).AsVector2();
}
