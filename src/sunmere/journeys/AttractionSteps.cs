using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about the attractions and the staff.</summary>
static class AttractionSteps
{
    const float Patience = 150, Glance = .1f;
    const int PicturesInAStrip = 3;
    /// <summary>A rower sits a little off the middle of the craft, and may lean over the shore by as much.</summary>
    const float Shore = .5f;

    static readonly TimeSpan ShortWhile = TimeSpan.FromSeconds(2);

    static SceneTown Town => SceneTown.Instance;
    static int Gold => AssetHelper.GetCount(KZMType.Gold);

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
        for (double end = Time.Now + time.TotalSeconds; Time.Now < end; Journey.Seconds(Glance))
            foreach (var slot in work.slots.Where(slot => slot.play))
            {
                var place = slot.guest!.Object.WorldPosition;
                var off = Vector3.Abs(place - work.Object.WorldPosition);
                bool inside = slot is ServiceSlotRental
                    ? Town.grid.Sea.Nearest(new(place.X, place.Z), Shore, out _)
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

    /// <summary>Pictures NAME-1 to NAME-3, two seconds apart.</summary>
    [Step("film attraction _ as _")]
    static void Film(int id, string name)
    {
        for (int picture = 1; picture <= PicturesInAStrip; picture++)
        {
            Watch(id, ShortWhile);
            Step.Play($"shot {name}-{picture}");
        }
    }

    /// <summary>A guest there orders goods that are in the barn; serving it pays, and counts as a sale.</summary>
    [Step("serve an order at _")]
    static void Serve(int id)
    {
        var work = (BuildingWorkServiceBuilding)Attraction(id);
        Journey.Until(() => work.slots.Any(IsAtLeisure), "nobody there is free to order");
        var orders = ActionGuestRequest.Instance;
        int index = Array.FindIndex(work.slots, IsAtLeisure);
        orders.Force(work, index);
        foreach (var good in orders.FindDoing(work.building.Index, index)!.order) GameEvent.Obtain(good.id, good.count);
        orders.OnSelect(work.building.Index, index);
        int gold = Gold, sales = work.sales;
        Step.Play("tap \"Serve\"");
        Journey.Until(() => work.sales > sales, "it has counted no sale");
        Journey.Until(() => Gold > gold, "the guest has not paid");
        // The bubble of a neighbour returns to its guest.
        Journey.Seconds(.5f);
    }

    [Step("move attraction _ to _ while it is used")]
    static void Move(int id, Vector2 place)
    {
        Step.Play($"hold building {id}");
        Step.Play($"drop {place.X},{place.Y}");
        Step.Play("tap btn_finish");
        Watch(id, ShortWhile);
        Step.Play("expect nobody stranded");
    }

    [Step("store attraction _ while it is used")]
    static void Store(int id)
    {
        Enter(id);
        Journey.Seconds(1);
        Step.Play($"hold building {id}");
        Step.Play("tap btn_store");
        Step.Play("tap message/btn_ok");
        Step.Play("tap btn_finish");
        Step.Play($"expect no building {id}");
        Step.Play("expect nobody stranded");
    }

    /// <summary>Sets a case up: the story has come as far as the first guests.</summary>
    [Step("have the ship bring guests")]
    static void OpenTheResort() => USER.Archive.Instance.GuestEnter(true);

    /// <summary>The maze does not count: guests do not go there by themselves.</summary>
    [Step("expect every attraction to be used within _")]
    static void ExpectVisitors(TimeSpan time)
    {
        var unused = Town.build.GetAllBelow<BuildingWorkServiceBuilding>();
        Journey.Until(
            () =>
            {
                unused.RemoveAll(work => work.slots.Any(slot => slot.play));
                return unused.Count == 0;
            },
            () => "nobody came to " + string.Join(", ", unused.Select(work => work.building.data!.name)),
            (float)time.TotalSeconds);
    }

    /// <summary>It is filled up, and those who have no order are let go as when their time is up.</summary>
    [Step("expect the guests of _ to leave in the end")]
    static void ExpectLeaving(int id)
    {
        Enter(id);
        var slots = Attraction(id).slots;
        Journey.Until(() => slots.Any(IsAtLeisure), "nobody there is free to go", Patience);
        var leaving = slots.Where(IsAtLeisure).ToDictionary(slot => slot, slot => slot.guest);
        foreach (var slot in leaving.Keys) slot.SetPlayTime(Time.Step);
        // Who began to order in that very frame, or to offer something, would wait for the player.
        SceneTownActions.Instance.play = false;
        Journey.Frames(1);
        SceneTownActions.Instance.play = true;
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
