using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>Buildings: those that the mission wants, then whatever is new and can be paid.</summary>
static class Constructing
{
    const int Decorations = 4;

    static int Gold => AssetHelper.GetCount((int)KZMType.Gold);

    /// <summary>The last attempts found no free ground.</summary>
    public static bool IsCrowded { get; private set; }

    public static bool WhatIsWanted()
    {
        if (Pursuing.Goal is { behaviour: BUILDING_BUILD or BUILDING_COUNT } goal)
        {
            if (SceneTown.Instance.FindRepairBuilding(goal.target) is { goWork: BuildingWorkRepair site }) return Repair(site);
            if (SceneTown.Instance.FindBuilding(goal.target) == null || goal.count > 1) return Buy(goal.target);
        }
        if (Pursuing.Asks(BUILDING_MAIN_COUNT, TOWNRANK_UP) && BestDecoration() is { } decoration) return Buy(decoration.id);
        return false;
    }

    static BuildingData? BestDecoration() => GameDatabase.Instance.building_decos
        .Where(deco => deco.view && deco.cost.type == KZMType.Gold && deco.town_exp > 0 && new ShopOffer(deco).Refusal == null)
        .Where(deco => deco.cost.count <= Gold).MinBy(deco => (float)deco.cost.count / deco.town_exp);

    static bool Repair(BuildingWorkRepair site)
    {
        var data = site.Data;
        if (site.time > 0 || !site.Available || UserHelper.GetRank() < data.level || data.cost.count > Gold) return false;
        return AssetHelper.HaveItem(data.materials) && Try.Tap(site.building) && Try.Tap("town_repair/btn_repair");
    }

    static bool Buy(int id)
    {
        if (GameDatabaseSearch.Building(id) is not { } data) return false;
        var offer = new ShopOffer(data);
        if (offer.Refusal != null || offer.Price.type != KZMType.Gold || offer.Price.count > Gold) return false;
        string tab = data.store_category switch { 4 or 7 => "DECO", 1 => "PRODUCT", _ => "SERVICE" };
        bool picked = Try.Tap("btn_build") && Try.Tap("town_shop/MENU/0")
            && Try.Tap($"town_shop/wdg_tabs/tab_{Array.IndexOf(["SERVICE", "DECO", "PRODUCT"], tab)}")
            && Try.Type($"{tab}/input_search", data.name) && Try.Tap($"town_shop/{tab}/{id}");
        if (!picked) return false;
        Journey.Seconds(.5);
        int before = Gold;
        Try.Tap("store/btn_ok");
        IsCrowded = Gold == before && offer.Price.count > 0;
        Try.Tap("store/btn_cancel", patience: .5);
        return !IsCrowded;
    }
}
