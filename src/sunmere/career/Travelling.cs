using TOWN;
using static TOWN.BuildingWorkAirlift;

namespace Sunmere;

/// <summary>The plane, the fishing boat, the cruise ship and the helicopter with its guests: filled, sent and unloaded.</summary>
static class Travelling
{
    const long PadIndex = 53;

    static BuildingWorkAirport2? Airport => SceneTown.Instance.FindBuildingWorkAirport();
    static BuildingWorkFishing? Port => SceneTown.Instance.FindBuildingWorkFishing();
    static BuildingWorkCruise? Ship => SceneTown.Instance.FindBuildingWorkCruise();
    static BuildingWorkHeliport? Pad => SceneTown.Instance.FindBuildingWork<BuildingWorkHeliport>(BuildingIds.Heliport);

    /// <summary>What the helicopter is to fetch a VIP with, or what the one who is staying wishes for. In the other town he remembers it.</summary>
    static List<BuildingWorkBoxes.ITEM> ForVips
    {
        get
        {
            if (USER.User.me.work.Get(PadIndex) is not { } pad) return [];
            if (pad.GetInt("state") == (int)STATE.READY) return (pad.GetDataList("boxs") ?? []).ConvertAll(box => new BuildingWorkBoxes.ITEM().Read(box, "recipe_"));
            if (pad.GetInt("state") != (int)STATE.VIP_READY || pad.GetData("guest") is not { } record) return [];
            var guest = new BuildingWorkHeliport.GUEST();
            guest.Read(record);
            return guest.GetCurrentIndex() is >= 0 and var line ? guest.recipes[line].list : [];
        }
    }

    static IEnumerable<BuildingWorkBoxes.ITEM> Boxes =>
        [
            .. Airport is { state: STATE.READY } plane ? plane.boxs.Take(FullLoad).Select(box => box.recipe) : [],
            .. Ship is { state: BuildingWorkCruise.STATE.WAIT } ship ? ship.Cargo.Select(box => box.item) : [],
            .. ForVips,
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

    /// <summary>A VIP is fetched, welcomed, served and seen off.</summary>
    public static bool Vips()
    {
        if (Pad is not { } pad) return false;
        if (pad.state == STATE.VIP_ARRIVAL)
            return AssetHelper.GetCount(pad.guest.welcome_recipe) > 0 && Collecting.Bubbles.Find(bubble => bubble.Name == "npc_service_request") is { } wish
                && Try.Tap(wish) && Try.Tap("town_npc_order/button_yes");
        bool loaded = pad.state == STATE.READY && pad.IsLoaded, leaves = pad.state == STATE.VIP_REWARD;
        if (!loaded && !leaves && !ForVips.Any(MayFill) || !Try.Tap("Shortcuts/VIP")) return false;
        if (leaves) return Try.Tap("vip_reward_success/BUTTON") || Try.Tap("btn_goodbye");
        return Fill(ForVips) | (pad.state == STATE.READY && pad.IsLoaded && Try.Tap("RIGHT/btn_green"));
    }
}
