using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>Land, the barn, and the lobby of a further town.</summary>
static class Expanding
{
    const float Nearly = .9f;

    static List<Land> Parcels =>
        [.. SceneTownGroup.Instance.land.GetComponent<TOWN.ECS.Land>().Select(member => member.land).Where(parcel => parcel != null)];

    /// <summary>The barn and repairs need the same materials, and come first when the story waits for them.</summary>
    static bool IsDue => Pursuing.Asks(LAND_OPEN_COUNT, LAND_OPEN_SORT_COUNT) || Constructing.IsCrowded && !Constructing.NeedsMaterials;

    /// <summary>The parcel to open next: the one that the mission names, once it can be reached, else the cheapest.</summary>
    public static Land? Next => Parcels.Where(parcel => parcel.Data is { view: true } && !parcel.open && !parcel.IsClosed())
        .Where(parcel => parcel.GetState() == Land.STATE.IDLE).MinBy(parcel => IsNamed(parcel) ? 0 : parcel.Data!.material[0].count);

    static bool IsNamed(Land parcel) => Pursuing.Goal is { behaviour: LAND_OPEN_SORT_COUNT } goal && parcel.Data!.sort == goal.target;

    /// <summary>The next parcel waits for a finer town.</summary>
    public static bool LacksRank => IsDue && Next is { } parcel && !Land.HasRank(parcel.Data!);

    public static bool Town() => Lobby() || CableCar() || Clear() || Barn();

    static bool Lobby()
    {
        if (SceneTown.Instance.FindBuildingWorkResort() is not { IsClosed: true } lobby || UIPopupMyPageCustomUpgrade.Opening is not { } needs) return false;
        return AssetHelper.GetCount(KZMType.Gold) >= needs.coin && AssetHelper.HaveItem(needs.materials)
            && Try.Tap(lobby.building) && Try.Tap("btn_start");
    }

    /// <summary>For a mission that asks for the land behind it.</summary>
    static bool CableCar()
    {
        if (Pursuing.Goal is not { behaviour: LAND_OPEN_SORT_COUNT } goal || GameDatabase.Instance.lands.Exists(row => row.sort == goal.target && row.view)) return false;
        if (SceneTown.Buildings.Select(building => building.goWork).OfType<BuildingWorkCableCar>().FirstOrDefault() is not { Data: { } stage } car) return false;
        if (car.state.Value == BuildingWorkCableCar.STATE.READY) return Try.Tap(car.building);
        return car.state.Value == BuildingWorkCableCar.STATE.IDLE && !car.IsClosed() && !car.IsLack() && Land.HasRank(stage)
            && Try.Tap(car.building) && Try.Tap("town_land_open/btn_open");
    }

    static bool Clear()
    {
        if (!IsDue || Parcels.Exists(parcel => parcel.GetState() == Land.STATE.INSTALL)) return false;
        if (Next is not { } parcel || !parcel.IsUnlock(check_material: true)) return false;
        if (!Try.TapGround(parcel.Object.WorldPosition) || !Try.Tap("town_land_open/btn_open")) return false;
        Constructing.LookAgain();
        return true;
    }

    static bool Barn()
    {
        var info = USER.User.me.info;
        if (!Pursuing.Asks(STORAGE_UPGRADE) && USER.User.me.barn.GetCount() < info.GetBarnCapacity() * Nearly) return false;
        if (SceneTown.Instance.FindBuildingWork<BuildingWorkBarn>(BuildingIds.Barn) is not { } barn || barn.GetNext() is not { } next) return false;
        return next.material.TrueForAll(need => AssetHelper.GetCount(need.id) >= need.count)
            && Try.Tap(barn.building) && Try.Tap("btn_upgrade") && Try.Tap("btn_expand");
    }
}
