using USER;

namespace TOWN;

/// <summary>
/// Tells, on the other map's button, that a building waits there. It reads the building's work record.
/// </summary>
public abstract class BadgeMapWork(string name, int map, long index) : BadgeFlag(name)
{
    protected const int Resort = 0, Cliff = 1;
    /// <summary>The state of a plane, a ship or a helicopter that is on its way.</summary>
    protected const int Away = 2;

    /// <summary>The building's instance index.</summary>
    public long Building => index;

    protected static long Now => Clock.date_time_now;

    protected sealed override bool IsSet =>
        SceneTown.map_id != map && User.me.work.Get(index) is { } work && Waits(work);

    protected abstract bool Waits(IData work);

    protected static bool HasLanded(IData work) =>
        work.GetInt("state") == Away && Now >= work.GetNumber("delivery_time");
}

[BadgeLeaf("map_resort", "map_resort_airport")]
public class BadgeMapResortAirport(string name) : BadgeMapWork(name, Resort, index: 4)
{
    protected override bool Waits(IData work) => HasLanded(work);
}

[BadgeLeaf("map_resort", "map_resort_cruise")]
public class BadgeMapResortCruise(string name) : BadgeMapWork(name, Resort, index: 42)
{
    protected override bool Waits(IData work)
    {
        int minutes = work.GetInt("travel_time") ?? Tables.json_data.cruise.travel_time;
        return work.GetInt("state") == Away && Now >= work.GetNumber("time") + minutes * TimeSpan.TicksPerMinute;
    }
}

[BadgeLeaf("map_resort", "map_resort_fishing")]
public class BadgeMapResortFishing(string name) : BadgeMapWork(name, Resort, index: 13)
{
    protected override bool Waits(IData work) =>
        work.GetDataList("botas")?.Exists(static boat => boat.GetInt("point") >= 1 && Now >= boat.GetNumber("end_time"))
            ?? false;
}

/// <summary>The event island can take one of the materials of its next step.</summary>
[BadgeLeaf("map_resort", "_map_resort_upgradablebuilding")]
public class BadgeMapResortUpgradableBuilding(string name) : BadgeMapWork(name, Resort, EventSquare.Index)
{
    const int Collecting = 0;

    protected override bool Waits(IData work) => (work.GetInt("state") ?? Collecting) == Collecting
        && EventSquare.Stage is { } next && !EventSquare.IsOver
        && next.materials.Exists(static material => AssetHelper.GetCount(material.id) >= material.count);
}

[BadgeLeaf("map_cliff", "map_cliff_heliport")]
public class BadgeMapCliffHeliport(string name) : BadgeMapWork(name, Cliff, index: 53)
{
    protected override bool Waits(IData work) => HasLanded(work);
}

/// <summary>Something of the VIP's first open wish can be served from the barn.</summary>
[BadgeLeaf("map_cliff", "map_cliff_vipguest")]
public class BadgeMapCliffVIPGuest(string name) : BadgeMapWork(name, Cliff, index: 53)
{
    const int GuestStays = 11;
    /// <summary>For each line of wishes.</summary>
    const long Patience = BuildingWorkHeliport.GUEST.WaitHours * TimeSpan.TicksPerHour;

    protected override bool Waits(IData work)
    {
        if (work.GetInt("state") != GuestStays) return false;
        var wish = work.GetData("guest")?.GetDataList("recipe")?.Find(IsDue);
        return wish?.GetDataList("list")?.Exists(CanBeFilled) ?? false;
    }

    static bool IsDue(IData wish) => wish.GetInt("state") is not (1 or 2)
        && (wish.GetNumber("time") is not { } began || began <= Now && Now < began + Patience);

    static bool CanBeFilled(IData box) =>
        box.GetInt("id") is >= 1 and int id && box.GetInt("total") is not 0 and int total
        && (box.GetInt("count") ?? 0) < total && AssetHelper.GetCount(id) >= total;
}
