using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>Land and the barn.</summary>
static class Expanding
{
    const int BarnId = 50006;
    const float Nearly = .9f;

    public static bool Town() => Land() || Barn();

    static bool Land()
    {
        bool asked = Pursuing.Asks(LAND_OPEN_COUNT, LAND_OPEN_SORT_COUNT);
        if (!asked && !Constructing.IsCrowded) return false;
        var parcels = SceneTownGroup.Instance.land.GetComponent<TOWN.ECS.Land>().Select(member => member.land).Where(parcel => parcel != null).ToList();
        if (parcels.Exists(parcel => parcel.GetState() == TOWN.Land.STATE.INSTALL)) return false;
        var next = parcels.Where(parcel => parcel.IsUnlock(check_material: true)).MinBy(parcel => Wanted(parcel) ? 0 : parcel.ID);
        return next != null && Try.TapGround(next.Object.WorldPosition) && Try.Tap("town_land_open/btn_open");

        static bool Wanted(Land parcel) => Pursuing.Goal is { behaviour: LAND_OPEN_SORT_COUNT } goal && parcel.Data!.sort == goal.target;
    }

    static bool Barn()
    {
        var info = USER.User.me.info;
        if (!Pursuing.Asks(STORAGE_UPGRADE) && USER.User.me.barn.GetCount() < info.GetBarnCapacity() * Nearly) return false;
        if (SceneTown.Instance.FindBuildingWork<BuildingWorkBarn>(BarnId) is not { } barn || barn.GetNext() is not { } next) return false;
        return next.material.TrueForAll(need => AssetHelper.GetCount(need.id) >= need.count)
            && Try.Tap(barn.building) && Try.Tap("btn_upgrade") && Try.Tap("btn_expand");
    }
}
