using TOWN;
using USER;

namespace Sunmere;

/// <summary>Sets up and examines the airport, the heliport and the two ports.</summary>
static class TripSteps
{
    const int Draws = 200;

    static long Now => SyncTimeControl.Instance.date_time_now;
    static SceneTown Town => SceneTown.Instance;
    static BuildingWorkHeliport Pad => Work<BuildingWorkHeliport>(BuildingIds.Heliport);

    static T Work<T>(int id) where T : BuildingWork =>
        Town.FindBuildingWork<T>(id) ?? throw new Refusal($"no {typeof(T).Name} stands in the town as {id}");

    static IEnumerable<BuildingWorkBoxes.ITEM> Orders(BuildingWork work) => work switch
    {
        BuildingWorkAirlift airlift => airlift.boxs.Select(box => box.recipe),
        BuildingWorkCruise cruise => cruise.boxs.Select(box => box.item),
        BuildingWorkAirport older => older.container.SelectMany(slot => slot.requests),
        _ => throw new Refusal("it has no boxes"),
    };

    static IEnumerable<BuildingWorkBoxes.ITEM> Wishes => Pad.guest.recipes.SelectMany(line => line.list);

    [Step("let _ ask for _ of _")]
    static void Ask(int building, int count, int id)
    {
        var work = Work<BuildingWork>(building);
        foreach (var order in Orders(work)) order.Set(id, count);
        work.Save(true);
    }

    [Step("have the first flight still to come")]
    static void ForgetFlights() => User.me.tutorial.Airport = 0;

    /// <summary>Each box pays the same, and the bonus is one piece. A restart forgets it, unless the airport has been saved since.</summary>
    [Step("let the plane bring _ of _ and the bonus _ after _")]
    static void PlaneBrings(int count, int id, int bonus, TimeSpan length)
    {
        var airport = Town.FindBuildingWorkAirport()!;
        foreach (var box in airport.boxs) box.reward.Set(id, count);
        airport.bonus_reward.Set(bonus, 1);
        airport.delivery_duration = (int)length.TotalSeconds;
    }

    [Step("let the VIP wish for _ and pay _ coins a line")]
    static void VipWishes(int id, int coins)
    {
        Pad.guest.welcome_recipe = id;
        foreach (var wish in Wishes) wish.Set(id, 1);
        foreach (var line in Pad.guest.recipes) line.reward.count = coins;
    }

    [Step("let box _ hold only _ of _")]
    static void BoxHolds(int box, int count, int id)
    {
        foreach (var row in GameDatabase.Instance.item_boxs.Where(row => row.id == box))
        {
            row.item_id = id;
            row.count = count;
        }
    }

    [Step("expect the heliport in state _")]
    static void ExpectPad(BuildingWorkAirlift.STATE state) =>
        Journey.Until(() => Pad.state == state, () => $"it is in {Pad.state}");

    [Step("expect the VIP to have left the pad")]
    static void ExpectVipAway() => Journey.Until(
        () => (Pad.vip_guest!.Object.WorldPosition - Pad.Object.WorldPosition).Length() > Pad.building.data!.x,
        () => $"the VIP is at {Pad.vip_guest!.Object.WorldPosition}");

    [Step("let the ship leave in _")]
    static void ShipWaits(TimeSpan left)
    {
        var cruise = Town.FindBuildingWorkCruise()!;
        var waited = TimeSpan.FromMinutes(GameDatabase.Instance.json_data.cruise.fill_time) - left;
        cruise.state = BuildingWorkCruise.STATE.WAIT;
        cruise.time = Now - waited.Ticks;
    }

    [Step("let the ship leave before the next _ is answered")]
    static void ShipLeavesMeanwhile(string request)
    {
        BackendSteps.Answered += Leave;

        void Leave(string key)
        {
            if (key != request) return;
            BackendSteps.Answered -= Leave;
            Town.FindBuildingWorkCruise()!.Depart();
        }
    }

    [Step("let the ship be on voyage _")]
    static void Voyage(int id) => Town.FindBuildingWorkCruise()!.id = id;

    /// <summary>
    /// Its first catch comes in exactly this count, and no other. A count of 0 leaves the nets empty.
    /// </summary>
    [Step("let ground _ give _ fish")]
    static void GroundGives(int point, int count)
    {
        var catches = FishingCatch.Ground(point)!.items;
        foreach (var item in catches) item.rate = -FishingCatch.Certain;
        if (count == 0) return;
        catches[0].rate = FishingCatch.Certain;
        catches[0].count = catches[0].count_max = count;
    }

    /// <summary>To the minute. Of the fishing boats it is the last.</summary>
    [Step("expect _ to be back in _")]
    static void ExpectReturn(int building, TimeSpan left)
    {
        TimeSpan Left() => TimeSpan.FromTicks(Work<BuildingWork>(building) switch
        {
            BuildingWorkAirlift airlift => airlift.delivery_time,
            BuildingWorkCruise { state: BuildingWorkCruise.STATE.TRAVEL } cruise => cruise.GetEndTime(),
            BuildingWorkFishing port => port.boats.Max(boat => boat.EndTime),
            _ => throw new Refusal("it is not away"),
        } - Now);
        Journey.Until(() => (Left() - left).Duration() < TimeSpan.FromMinutes(1), () => $"it is back in {Left()}");
    }

    /// <summary>Leaves the player at the highest level.</summary>
    [Step("expect _ to ask only for what each level can get")]
    static void ExpectFairOrders(int building)
    {
        var work = Work<BuildingWorkBoxes>(building);
        var economy = new Economy(GameDatabase.Instance);
        for (int level = work.building.data!.level; level <= GameDatabase.Instance.player_ranks[^1].rank; level++)
        {
            User.me.info.Rank = level;
            // The plane's goods are drawn one flight ahead.
            Draw();
            HashSet<int> asked = [];
            for (int draw = 0; draw < Draws; draw++) asked.UnionWith(Draw());
            if (asked.Where(goods => !economy.IsWithinReach(goods, level)).ToList() is [var unfair, ..])
                throw new Refusal($"at level {level} it asks for {unfair}");
            if (asked.Count <= BuildingWorkCruise.Kinds)
                throw new Refusal($"at level {level} it always asks for the same");
        }

        IEnumerable<int> Draw()
        {
            if (work is BuildingWorkAirlift airlift) airlift.SelectRecipe();
            else ((BuildingWorkCruise)work).SelectCruise();
            var goods = Orders(work).Select(order => order.total > 0 ? order.id : 0);
            if (building != BuildingIds.Heliport) return goods;
            return [.. goods, .. Wishes.Select(wish => wish.id), Pad.guest.welcome_recipe];
        }
    }

    /// <summary>Another window gets the keyboard, and then the game again.</summary>
    [Step("expect to be notified of _ when looking away")]
    static void ExpectNotification(int id)
    {
        Engine.World.Focus(false);
        Journey.Until(() => Engine.Notifications.Scheduled.Any(notice => notice.Id == id), "it is not scheduled");
        Engine.World.Focus(true);
    }

    [Step("let container _ be full for a trip of _")]
    static void FillContainer(int index, TimeSpan trip)
    {
        var airport = Work<BuildingWorkAirport>(BuildingIds.Airport);
        foreach (var box in airport.container[index].requests) box.Fill();
        airport.container[index].delivery = (int)trip.TotalSeconds;
        airport.PopupRefresh();
    }

    /// <summary>Gives the building the model and the behaviour of another resource.</summary>
    [Step("let _ be built as _")]
    static void Rebuild(int id, string resource)
    {
        var building = Work<BuildingWork>(id).building;
        building.data!.resource = resource;
        building.goWork!.Object.DestroyNow();
        building.goWork = BuildingModels.Make(building.data, building.Object).Get<BuildingWork>()!;
        building.goWork.Init(building);
        building.goWork.Load();
    }
}
