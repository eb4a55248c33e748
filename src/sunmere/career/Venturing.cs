using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>
/// The mine, the alchemy tent, the lighthouse and the cave: the player goes there when a mission sends him, and to the first two on his own, too.
/// </summary>
static class Venturing
{
    const int FuelWorthTheWay = 30, MostStrokes = 60;

    static bool _hasDug, _hasBrewed;

    static BuildingWorkLandMark? Lighthouse => SceneTown.Buildings.Select(building => building.goWork).OfType<BuildingWorkLandMark>().FirstOrDefault();

    public static IEnumerable<Item> Wanted => Pursuing.Asks(LANDMARK_COMPLETE_COUNT) && Lighthouse is { } work
        ? work.list : [];

    /// <summary>What the lighthouse waits for, and what that is still to be made of.</summary>
    static Dictionary<int, int> Reserved
    {
        get
        {
            var reserved = Wanted.GroupBy(need => need.id).ToDictionary(needs => needs.Key, needs => needs.Sum(need => need.count));
            foreach (var product in GameDatabase.Instance.recipes.Where(recipe => reserved.ContainsKey(recipe.id)).ToList())
                foreach (var part in product.materials)
                    reserved[part.id] = reserved.GetValueOrDefault(part.id) + part.count * Math.Max(0, reserved[product.id] - AssetHelper.GetCount(product.id));
            return reserved;
        }
    }

    public static bool IsForTheMission(int good) => Reserved.ContainsKey(good);

    /// <summary>Whether the lighthouse can do without these goods: guests and boxes wait until it has its own.</summary>
    public static bool CanSpare(IEnumerable<Item> goods)
    {
        var reserved = Reserved;
        return goods.All(good => !reserved.TryGetValue(good.id, out int count) || AssetHelper.GetCount(good.id) - good.count >= count);
    }

    public static bool ForTheMission() => Pursuing.Goal?.behaviour switch
    {
        MINE_DISTANCE => Dig(() => Pursuing.Goal == null),
        ALCHEMY_PLAY => USER.User.me.building.data.Find(building => building.count > 0) is { } stored ? Brew(stored) : PutAway(),
        LANDMARK_COMPLETE_COUNT => Build(),
        TREASURECAVE_SELECT_AREA => Explore(),
        PAGE_CAPTURE_SHARE => Try.Tap("btn_view") && Try.Tap("btn_capture") && Try.Tap("btn_share"),
        FIREWORKS_USE => At(BuildingIds.FireworksTower, "btn_light", "wdg_confirm/btn_ok"),
        GLOBAL_MARKET_GOODS_BUY => At(BuildingIds.MarketPlace, "btn_buy", "btn_confirm"),
        TOWN_VISIT => Visiting.ByGo(Pursuing.Mission!.id),
        _ => false,
    };

    public static bool Mine()
    {
        if (_hasDug || !Player.IsMorning || SceneTown.Instance.FindBuildingWorkMine() is not { } mine || mine.Fuel < FuelWorthTheWay) return false;
        _hasDug = true;
        return Dig(() => false);
    }

    /// <summary>A decoration that lies in the storage. One kind stays there, for the mission that asks for a brew.</summary>
    public static bool Alchemy()
    {
        var stored = USER.User.me.building.data.FindAll(building => building.count > 0 && GameDatabaseSearch.Building(building.id)?.Type == KZMBuilding.DECO);
        if (_hasBrewed || stored.Count < 2) return false;
        _hasBrewed = true;
        return Brew(stored[0]);
    }

    static bool Dig(Func<bool> enough)
    {
        if (SceneTown.Instance.FindBuildingWorkMine() is not { } mine || mine.Fuel < 1 || !Try.Tap(mine.building)) return false;
        var game = GameSteps.Dig;
        var (side, other) = ("arrow_R", "arrow_L");
        for (int strokes = 0; strokes < MostStrokes && mine.Fuel > 0 && !enough(); strokes++)
        {
            for (int wait = 0; game.IsPlay && wait < 20; wait++) Journey.Seconds(.2);
            if (Try.Tap("arrow_D", patience: .5) || Try.Tap(side, patience: .3)) continue;
            // He turns round only where it goes no further, and so comes by every way down.
            (side, other) = (other, side);
            if (!Try.Tap(side, patience: .3)) break;
        }
        return true;
    }

    /// <summary>The plainest decoration, as the pot takes only what lies in the storage.</summary>
    static bool PutAway() =>
        SceneTown.Buildings.Where(building => building.data?.Type == KZMBuilding.DECO).MinBy(building => building.data!.town_exp) is { } plainest
        && Try.Hold(plainest) && Try.Tap("btn_store");

    static bool Brew(USER.Asset stored)
    {
        if (SceneTown.Instance.FindBuildingWorkAlchemy() is not { } tent || !Try.Tap(tent.building)) return false;
        if (!Try.TapInList($"town_alchemy/{stored.id}")) return false;
        Try.Tap("wdg_amount/btn_ok", patience: .7);
        if (!Try.Tap("btn_merge") || !Try.Tap("btn_ok")) return false;
        Journey.Seconds(7);
        return true;
    }

    static bool Build()
    {
        if (Lighthouse is not { } work) return false;
        // Its popup tells what it needs.
        if (work.state.Value == BuildingWorkLandMark.STATE.READY || work.list.Count == 0) return Try.Tap(work.building);
        return work.state.Value == BuildingWorkLandMark.STATE.IDLE && AssetHelper.HaveItem(work.list)
            && Try.Tap(work.building) && Try.Tap("town_landmark/btn_upgrade");
    }

    static bool At(int id, params string[] taps) =>
        SceneTown.Instance.FindBuilding(id) is { } place && Try.Tap(place) && Array.TrueForAll(taps, tap => Try.Tap(tap));

    static bool Explore()
    {
        if (SceneTown.Instance.FindBuilding(BuildingIds.TreasureCave) is not { } cave || !Try.Tap(cave) || !Try.Tap("1/btn_green_1")) return false;
        Journey.Seconds(2);
        return true;
    }
}
