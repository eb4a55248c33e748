using System.Collections;
using Engine;
using static BuildingIds;
using static MissionData;
using static TOWN.UIWidgetMission;

namespace TOWN;

// The places that have to be searched for.
public static partial class MissionShortcuts
{
    /// <summary>What <c>short_cut</c> says about goods: they are handed over there, instead of made.</summary>
    const int ToGuests = 2, ToAirport = 3, ToCruise = 4;
    const int PhotoEventPage = 2, RoomServiceCategory = 6;
    const int BrokenHarbourStall = 50902, BrokenHillStall = 50941;

    public static Action? ShortcutGoodsObtain(SUBJECT s) => s.short_cut switch
    {
        ToCruise => Show(Cruise) ?? (Maps.Find(Cruise) == null ? Center.OnFriend : null),
        ToAirport => Show(Airport),
        ToGuests => Orders(0),
        _ when GameDatabaseSearch.Recipe(s.target) == null => null,
        _ when IsFish(s.target) => GlideTo(FishingPort) ?? GlideTo(BrokenPortId),
        _ => Maker<BuildingWorkFactory>(s.target) ?? Maker<BuildingWorkProduct4>(s.target) ?? SiteOrTree(s.target),
    };

    static bool IsFish(int recipe) => recipe is >= 35000 and < 36000;

    static string? WhyNoGoods(SUBJECT s) => s.short_cut switch
    {
        ToGuests => "284 No guest to show now.",
        ToAirport => null,
        _ => GameDatabaseSearch.Recipe(s.target) != null ? "673 No building for this here." : null,
    };

    static Action? Maker<TWork>(int recipe) where TWork : BuildingWork
    {
        var makers = With<TWork>()
            .FindAll(one => one.data is BuildingProductData data && data.products.Contains(recipe));
        return WithGoods(makers) is { } maker ? () => Run(Enter(maker, recipe)) : null;
    }

    /// <summary>Exactly this one: another of its kind may have nothing to collect.</summary>
    static IEnumerator Enter(BuildingBase maker, int recipe)
    {
        bool free = Quiet.IsFree;
        yield return WaitForCameraMoveToBuildingIndex(maker.Index);
        // On the way there the player may have turned to something else.
        if (free && !Quiet.IsFree) yield break;
        UIPopupFactoryBase.PointAt(maker, recipe);
        Town.BuildingSelect(maker);
    }

    // A workshop that is still being built, or waits to be unwrapped, has another work.
    static Action? SiteOrTree(int recipe) =>
        With<BuildingWork>().Find(one => one.data is BuildingProductData data && data.products.Contains(recipe)) is { } place
            ? GlideTo(place.ID) : null;

    /// <summary>Whether a map has what <see cref="ShortcutGoodsObtain"/> would lead to.</summary>
    static bool HasGoods(int map, SUBJECT s) => s.short_cut switch
    {
        ToCruise => Stands(map, Cruise),
        ToAirport => Stands(map, Airport),
        ToGuests => HasOrders(map, 0),
        _ when IsFish(s.target) => Stands(map, FishingPort, BrokenPortId),
        _ => Maps.Buildings(map).Any(place => place.Data is BuildingProductData data && data.products.Contains(s.target)),
    };

    /// <summary>A broken one only while the player has no other: he may have repaired that of one town.</summary>
    static Action? Stall(bool sells) => Show(HarbourStall, HillStall) is { } go ? go + (() => UIPopupUserMarket.comes_to_sell = sells)
        : Maps.Find(HarbourStall, HillStall) == null ? Show(BrokenHarbourStall, BrokenHillStall) : null;

    static bool Stands(int map, params int[] ids) => Maps.Buildings(map).Any(place => ids.Contains(place.Data.id));

    /// <summary>A young hill's lobby is closed, and its services may still be to come.</summary>
    static bool HasFeeBox => SceneTown.map_id == Maps.Sunmere
        || Town.FindBuildingWorkResort() is { IsClosed: false } && SceneTownServiceFee.Instance.Daily > 0;

    static bool HasParcel(int map, Predicate<LandData> wanted) => GameDatabase.Instance.lands.Exists(row => row.type == map && row.view && wanted(row)
        && !UserHelper.GetLand(map).IsOpen(row.id) && row.rank <= UserHelper.GetTownRank(map));

    static bool HasOrders(int map, int building_id) =>
        GuestOrder.AllOf(map).Any(order => building_id < 1 || order.BuildingId == building_id);

    /// <summary>One that the player can serve, if there is any.</summary>
    static Action? Orders(int building_id)
    {
        var running = ActionGuestRequest.Instance.doing;
        return OneOf(running.Where(order => AssetHelper.HaveItem(order.order)).Select(order => order.id), building_id)
            ?? OneOf(running.Select(order => order.id), building_id);
    }

    public static Action? ShortcutAdvertisement() =>
        OneOf(ActionGuestAdvertisment.Instance.list.Select(viewer => viewer.slot.work.building.Index), 0);

    static Action? OneOf(IEnumerable<long> instances, int building_id)
    {
        var standing = instances.Select(index => Town.FindBuilding(index)).OfType<BuildingBase>()
            .Where(building => building_id < 1 || building.ID == building_id).ToList();
        return standing.GetRandom() is { } chosen ? LookAt(chosen.Index) : null;
    }

    static Action? BuildingOrShop(SUBJECT s)
    {
        if (GameDatabaseSearch.Building(s.target) is not { } wanted) return null;
        if (!HasMap(wanted.map, SceneTown.map_id))
            return HasMap(wanted.map, Maps.Other) ? () => MoveFor(s, Maps.Other) : null;
        if (BuildingHelper.GetCategory(s.target) == KZMBuilding.DECO) return ShopAt(s.target);
        // A wild tree bears nothing until its land is open, and the shop has tended ones.
        bool isForSale = UIWidgetBuilding.IsSoldOn(SceneTown.map_id, wanted);
        int copies = 0;
        foreach (var building in SceneTown.Buildings)
        {
            bool enough = building.ID == s.target && ++copies >= s.count;
            if (enough || RepairsTo(wanted, building.ID) || !isForSale && RepairsTo(building.data, s.target))
                return GlideTo(building.ID);
        }
        return IsWorkshopOnSite(s.target) ? () => MoveFor(s, Maps.Other) : ShopAt(s.target);

        // It will do for both towns. A second workshop costs cash, if the shops have any.
        static bool IsWorkshopOnSite(int id) => BuildingHelper.GetCategory(id) == KZMBuilding.PRODUCT
            && Maps.Elsewhere.Any(map => Maps.Buildings(map).Any(place => place.Data.id == id && !place.IsBuilt));

        static bool RepairsTo(BuildingData? data, int id) =>
            data is BuildingSystemData system && system.products.Contains(id);
    }

    static Action ShopAt(int id) =>
        GameDatabaseSearch.Building(id) is { } data ? () => UIPopupShop.ShowCardOf(data) : Popup("town_shop");

    /// <summary>What the player has of a theme comes first, then what his shards make of it, then where its buildings are to be had.</summary>
    static Action Decorations(int theme)
    {
        var stored = Collection.ItemsOf(theme).Select(item => GameDatabaseSearch.Building(item.id)).OfType<BuildingData>()
            .Select(Collection.FindStored).FirstOrDefault(found => found != null);
        if (stored is var (shelf, id)) return Shop(shop => shop.GoStored(shelf, id));
        var shards = GameDatabase.Instance.building_shards.Find(kind => kind.event_id == theme && AssetHelper.GetCount(kind.id) >= kind.count);
        return shards != null && UserHelper.GetRank() >= ShardLevel ? Shop(shop => shop.GoShard(shards.id)) : Popup("town_news_item_list_new", 1, theme);
    }

    static Action? ShopTab(int category, int sub) => category is 0 or RoomServiceCategory ? null
        : Shop(shop =>
            shop.SelectBuildingShop().SelectBuildingShopCategory(category).SelectBuildingShopSubCategory(sub));

    /// <summary>
    /// One that is cleared and waits for the player, or is being cleared, before any other. Parcels are numbered by their price, so the first
    /// of the others is the one that he can afford. The way to one behind closed land begins with the parcel before that.
    /// </summary>
    static Action? Parcel(Predicate<Land> wanted)
    {
        var parcels = SceneTownGroup.Instance.land.GetComponent<ECS.Land>().Select(member => member.land).Where(parcel => parcel != null).ToList();
        var aims = parcels.FindAll(wanted);
        bool isBehind = aims.Count > 0 && aims.TrueForAll(IsBehind);
        for (int step = 0; step < parcels.Count && aims.TrueForAll(IsBehind); step++)
            aims = parcels.FindAll(parcel => aims.Exists(aim => aim.pre_open_land.Contains(parcel.ID)));
        var next = aims.Where(parcel => IsBegun(parcel) || parcel.IsUnlock(check_material: false))
            .OrderByDescending(parcel => IsBegun(parcel) ? parcel.GetState() : Land.STATE.IDLE).ThenBy(parcel => parcel.ID).FirstOrDefault();
        return next == null ? null : () =>
        {
            Town.FocusGround(next.ID);
            Run(WaitForCameraMoveTo(Town.focus.WorldPosition));
            if (isBehind) UIToast.Message(Localization.Get("396 Open a neighbouring area..."));
        };

        static bool IsBehind(Land parcel) => !parcel.open && parcel.IsClosed();
        static bool IsBegun(Land parcel) => parcel.GetState() is Land.STATE.INSTALL or Land.STATE.READY;
    }

    /// <summary>Land that is not for sale comes with a cable car.</summary>
    static Action? CableCarTo(int sort) => Show(With<BuildingWorkCableCar>().Find(station => GameDatabase.Instance.lands
        .Exists(row => row.sort == sort && row.id == ((BuildingWorkCableCar)station.goWork!).free_open_land_id)));

    static Action? Workplace(int npc_id) =>
        GameDatabase.FindNpc(npc_id) is { } npc
        && GameDatabase.Instance.npc_slot.Find(slot => slot.id == (int)npc.job) is { } place
            ? GlideTo(place.building) : null;

    static Action? Islander(int npc_id)
    {
        if (SceneTownNpc.Instance.FindShown(npc_id) is not { } figure) return null;
        return () =>
        {
            Run(WaitForCameraMoveTo(figure.WorldPosition));
            SceneTownNpc.Instance.npcs.Find(npc => npc.ID == npc_id)?.PointAtWish();
        };
    }

    static Action? VipGuest()
    {
        if (Town.FindBuildingWork<BuildingWorkHeliport>(Heliport) is not { } heliport) return null;
        // While the helicopter lands there is nothing to open yet, but something to see.
        if (heliport.vip_guest == null) return Show(heliport.building) + Select(Heliport, tutorial_check: false);
        return (() => heliport.npc_selected = true) + Select(Heliport);
    }

    static void ShowIsland()
    {
        if (Town.FindBuilding(EventSquare.Index) is { } island) Town.camera.MoveTo2(island.Object.WorldPosition, 0);
        Maps.OpenInstance(EventSquare.Index);
    }

    static void OpenFriends(int tab, bool finger = false)
    {
        Center.OnFriend();
        if (UIPopupRoot.Instance.Find("town_friends") is not { Active: true } popup) return;
        var friends = popup.Get<UIPopupFriends>()!;
        if (finger) friends.FingerOn();
        friends.SelectTab(tab);
    }

    /// <summary>Straight to Pearl Bay, since no other town counts.</summary>
    static void VisitOdette()
    {
        if (TownRichFriend.First is { } odette) GameSparksContents.Instance.visit.VISIT_TOWN(odette.auth_token);
    }

    static void OpenPhotoEvent()
    {
        if (UIPopupRoot.Instance.Find("town_game_events") is not { } events) return;
        events.Active = true;
        events.Send("OpenAndSelect", PhotoEventPage);
        if (events.GetBelow<UIGamePhotoEvent>() is { } page) page.OpenMyPhotoPage();
    }
}
