using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>Buildings: those that the mission wants, then workshops, services and decorations.</summary>
static class Constructing
{
    const int MaterialsKept = 7, KeptForTheStory = 15, GoldToSpare = 60_000;
    const float SmallPart = .05f;

    static int Gold => AssetHelper.GetCount(KZMType.Gold);

    /// <summary>What has found no free ground since land was last cleared. Something smaller may still fit.</summary>
    static readonly HashSet<int> TooLarge = [];

    public static bool IsCrowded => TooLarge.Count > 0;

    public static void LookAgain() => TooLarge.Clear();

    /// <summary>The ruin that the story wants repaired.</summary>
    static BuildingWorkRepair? Ruin => Pursuing.Goal is { behaviour: BUILDING_BUILD or BUILDING_COUNT } goal
        ? SceneTown.Instance.FindRepairBuilding(goal.target)?.goWork as BuildingWorkRepair : null;

    public static bool NeedsMaterials => Pursuing.Asks(STORAGE_UPGRADE, LAND_OPEN_COUNT, LAND_OPEN_SORT_COUNT) || Ruin != null;

    public static bool WhatIsWanted()
    {
        if (Ruin is { } site) return Repair(site);
        if (Pursuing.Goal is { behaviour: BUILDING_BUILD or BUILDING_COUNT } goal
            && (SceneTown.Instance.FindBuilding(goal.target) == null || goal.count > 1)) return Buy(goal.target);
        bool plain = Pursuing.Asks(BUILDING_MAIN_COUNT);
        return (plain || Pursuing.Asks(TOWNRANK_UP) || Expanding.LacksRank) && BestDecoration(plain) is { } decoration && Buy(decoration.id);
    }

    /// <summary>What the story will want next is not spent.</summary>
    static int Reserve => Pursuing.Goal switch
    {
        { behaviour: BUILDING_BUILD or BUILDING_COUNT } goal => PriceOf(goal.target),
        { behaviour: LANDMARK_COMPLETE_COUNT } => Venturing.Wanted.Where(need => need.id.IsCurrency(KZMType.Gold)).Sum(need => need.count),
        { behaviour: LAND_OPEN_COUNT or LAND_OPEN_SORT_COUNT } => Expanding.Next?.Data!.material[0].count ?? 0,
        _ => 0,
    };

    /// <summary>What has to be repaired has its price in the row of the ruin.</summary>
    static int PriceOf(int building) =>
        (GameDatabase.Instance.building_systems.Find(ruin => ruin.products.Contains(building)) ?? GameDatabaseSearch.Building(building))?.cost.count ?? 0;

    /// <summary>Repairs and land, for which the story waits, need the same materials.</summary>
    static bool CanSpare(Item need) =>
        AssetHelper.GetCount(need.id) >= need.count
            + (Pursuing.Asks(SERVICE_BUILDING_COUNT) ? 0 : NeedsMaterials ? KeptForTheStory : MaterialsKept);

    /// <summary>A workshop of a new kind, since guests and trips soon ask for what it makes.</summary>
    public static bool Workshop() => NewWorkshop is { } workshop && Buy(workshop.id);

    /// <summary>When no service is left to buy, gold still brings style, and with it guests.</summary>
    public static bool Style() =>
        !IsAtTheTop && Gold - Reserve > GoldToSpare && BestDecoration(cheapest: false) is { } decoration && Buy(decoration.id);

    static bool IsAtTheTop => UserHelper.GetTownRank() >= GameDatabase.Instance.deco_scores[^1].rank;

    static BuildingData? NewWorkshop => GameDatabase.Instance.building_products
        .Find(workshop => workshop.EnableCurrentMap && !TooLarge.Contains(workshop.id)
            && SceneTown.Instance.FindBuilding(workshop.id) == null && new ShopOffer(workshop).Refusal == null);

    /// <summary>Another service building, or a further step of one: whichever earns its price back sooner.</summary>
    public static bool Services()
    {
        int free = Gold - Reserve;
        var fresh = GameDatabase.Instance.building_services.Where(service => service.view && service.EnableCurrentMap).Select(service => new ShopOffer(service))
            .Where(offer => !TooLarge.Contains(offer.Data.id) && offer.Refusal == null && offer.Price.type == KZMType.Gold && offer.Price.count <= free)
            .MinBy(offer => offer.Price.count / (float)Fee(offer.Data));
        var step = SceneTown.Buildings.Select(building => building.goWork).OfType<BuildingWorkServiceBuilding>()
            .Where(service => service.CanUpgrade() && service.Next!.gold <= free && service.Next.materials.TrueForAll(CanSpare))
            .Where(service => service.IsNextLevelInstallable()).MinBy(Payback);
        if (step != null && (Pursuing.Asks(SERVICE_BUILDING_COUNT) || fresh == null || Payback(step) < fresh.Price.count / (float)Fee(fresh.Data)))
            return Try.Tap(step.building) && Try.Tap("town_service_build/btn_upgrade") && Try.Tap("message_currency_system/btn_ok");
        return fresh != null && Buy(fresh.Data.id);

        static int Fee(BuildingData? data) => Math.Max(1, (data as BuildingServiceData)?.fee ?? 0);
        static float Payback(BuildingWorkServiceBuilding service) =>
            service.Next!.gold / (float)Math.Max(1, Fee(service.Next.data) - service.Fee);
    }

    /// <summary>The cheapest of all, or the finest that costs no more than a small part of the gold, or the one with the most style for its price.</summary>
    static BuildingData? BestDecoration(bool cheapest)
    {
        var offered = GameDatabase.Instance.building_decos
            .Where(deco => deco.view && deco.EnableCurrentMap && deco.cost.type == KZMType.Gold && deco.cost.count > 0 && deco.town_exp > 0 && deco.cost.count <= Gold)
            .Where(deco => !TooLarge.Contains(deco.id) && new ShopOffer(deco).Refusal == null).ToList();
        if (cheapest) return offered.MinBy(deco => deco.cost.count);
        return offered.Where(deco => deco.cost.count <= Gold * SmallPart).MaxBy(deco => deco.town_exp)
            ?? offered.MinBy(deco => deco.cost.count / (float)deco.town_exp);
    }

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
        bool bought = Gold < before || offer.Price.count == 0;
        if (!bought) TooLarge.Add(id);
        Try.Tap("store/btn_cancel", patience: .5);
        return bought;
    }
}
