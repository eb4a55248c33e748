using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// Every service building has the seats that its row promises, an upgrade takes none away, and every motion that is asked of a guest exists.
/// </summary>
static class SeatCheck
{
    const string Plans = "system/ServiceSeats.xml";

    [Check("seats")]
    static IEnumerable<object> Run()
    {
        var tables = GameDatabase.Instance;
        var seats = ServiceSeats.Instance!;
        var figure = Characters.Make(tables.guests[0].resource, null);
        var animator = figure.Get<Animator>()!;
        var served = tables.building_services.Where(service => service.slot_total > 0);
        foreach (var fault in served.SelectMany(service => Faults(service, seats))) yield return fault;
        foreach (var fault in LostSeats(tables)) yield return fault;
        foreach (var pastime in seats.pastimes)
        {
            if (!animator.Has(pastime.clip))
                yield return $"{Plans}: {pastime.name}: there is no motion {pastime.clip}.";
            foreach (var item in new[] { pastime.cloth, pastime.hand, pastime.face })
                if (figure.Get<NPCItem>()!.Get(item) == null)
                    yield return $"{Plans}: {pastime.name}: guests have no {item}.";
        }
        var motions = tables.guest_scripts.Concat(tables.building_scripts).SelectMany(script => script.values)
            .Select(action => action.motion).Distinct();
        foreach (var motion in motions.Where(motion => motion != "" && !animator.Has(motion)))
            yield return $"tables: a guest's script names the motion {motion}, which guest.animator lacks.";
        figure.DestroyNow();
    }

    static IEnumerable<string> LostSeats(GameDatabaseImpl tables)
    {
        var served = tables.building_services.ToDictionary(service => service.id);
        foreach (var steps in tables.building_service_upgrades.GroupBy(step => step.group))
        {
            BuildingServiceData? before = null;
            foreach (var step in steps.Where(step => served.ContainsKey(step.id)).OrderBy(step => step.step))
            {
                var now = served[step.id];
                if (before?.slot_total > now.slot_total)
                    yield return $"tables/building_services.tsv: {now.id} has {now.slot_total} seats, and the step before it {before.slot_total}.";
                before = now;
            }
        }
    }

    static IEnumerable<string> Faults(BuildingServiceData service, ServiceSeats seats)
    {
        if (seats.PlanOf(service.resource) is not { } plan)
        {
            yield return $"{Plans}: nothing says what guests do in {service.resource}.";
            yield break;
        }
        var spots = ModelShape.Find(service.resource)?.Spots.Select(spot => spot.Name).ToList() ?? [];
        int count = spots.Count(name => name.StartsWith("SEAT_"));
        var fittings = plan.fittings == "" ? null : ServiceSeats.FittingsOf(plan);
        int fitted = fittings != null ? fittings.GetAllBelow<ServiceSlotBase>(inactive: true).Count : 0;
        int berths = spots.Count(name => name.StartsWith("BERTH_"));
        if (count + (berths > 0 ? Math.Min(berths, fitted) : fitted) != service.slot_total || !spots.Contains("DOOR"))
            yield return $"models/{service.resource}.model: it needs a DOOR and exactly {service.slot_total} slots.";
        if (Enumerable.Range(0, count).Any(seat => seats.PastimeOf(plan, seat) == null))
            yield return $"{Plans}: {service.resource} names a pastime that does not exist.";
    }
}
