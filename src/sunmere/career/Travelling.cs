using TOWN;
using static TOWN.BuildingWorkAirlift;

namespace Sunmere;

/// <summary>The plane, the fishing boat and the cruise ship: filled, sent and unloaded.</summary>
static class Travelling
{
    static BuildingWorkAirport2? Airport => SceneTown.Instance.FindBuildingWorkAirport();
    static BuildingWorkFishing? Port => SceneTown.Instance.FindBuildingWorkFishing();
    static BuildingWorkCruise? Ship => SceneTown.Instance.FindBuildingWorkCruise();

    static IEnumerable<BuildingWorkBoxes.ITEM> Boxes =>
        [
            .. Airport is { state: STATE.READY } plane ? plane.boxs.Take(FullLoad).Select(box => box.recipe) : [],
            .. Ship is { state: BuildingWorkCruise.STATE.WAIT } ship ? ship.Cargo.Select(box => box.item) : [],
        ];

    /// <summary>What the boxes still ask for.</summary>
    public static IEnumerable<Item> Wanted => Boxes.Where(box => !box.complete).Select(box => box.Whole);

    public static bool Flights()
    {
        if (Airport is not { } plane) return false;
        bool loadable = plane.state == STATE.READY && (plane.IsLoaded || plane.boxs.Take(FullLoad).Any(box => MayFill(box.recipe)));
        if (!loadable && plane.state is not (STATE.REWARD or STATE.BONUS_REWARD) || !Try.Tap(plane.building)) return false;
        if (!loadable) return Unload(plane.boxs.Length);
        Fill(plane.boxs.Take(FullLoad).Select(box => box.recipe));
        if (plane.IsLoaded) Try.Tap("RIGHT/btn_green");
        return true;
    }

    static bool MayFill(BuildingWorkBoxes.ITEM box) => box.CanBeFilled && Venturing.CanSpare([box.Whole]);

    static bool Fill(IEnumerable<BuildingWorkBoxes.ITEM> boxes)
    {
        bool filled = false;
        foreach (var (place, box) in boxes.Index().ToList())
            if (MayFill(box)) filled |= Try.Tap($"box_{place}/recipe") && Try.Tap("menu/img_fill");
        return filled;
    }

    static bool Unload(int places)
    {
        bool unloaded = false;
        for (int place = 0; place < places; place++) unloaded |= Try.Tap($"reward_{place}", patience: place == 0 ? 3 : .5);
        return unloaded;
    }

    /// <summary>Where the fish lives that lacks most; when none does, the finest of all.</summary>
    static FishingData? BestGround
    {
        get
        {
            var lack = Producing.Lacking();
            return GameDatabase.Instance.fishing.Where(ground => ground.rank <= UserHelper.GetRank())
                .OrderBy(ground => Math.Max(0, lack.GetValueOrDefault(ground.items[0].id))).ThenBy(ground => ground.rank).LastOrDefault();
        }
    }

    public static bool Fishing()
    {
        if (Port is not { } port) return false;
        var back = Producing.BarnHasRoom ? port.boats.FirstOrDefault(boat => boat.IsBack) : null;
        if (back == null && !port.IsSendableBoat() || BestGround is not { } point || !Try.Tap(port.building)) return false;
        if (back != null) return Try.Tap($"point_{back.Point}") && Try.Tap("btn_collect") && Unload(4);
        return Try.Tap($"point_{point.index}") && Try.Tap("wdg_ready/btn_green") && Try.Tap("fishing_setting/green") && Try.Tap("message_system/btn_ok");
    }

    public static bool Cruise()
    {
        if (Ship is not { state: BuildingWorkCruise.STATE.WAIT } ship) return false;
        bool full = ship.Cargo.All(box => box.item.complete);
        if (!full && !ship.Cargo.Any(box => MayFill(box.item)) || !Try.Tap(ship.building)) return false;
        bool filled = Fill(ship.Cargo.Select(box => box.item));
        return ship.Cargo.All(box => box.item.complete) && Try.Tap("btn_send") || filled;
    }
}
