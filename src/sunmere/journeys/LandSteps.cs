using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about parcels, maps, what washes up, the fee box and the town's hour.</summary>
static class LandSteps
{
    static Land Parcel(int id) => SceneTown.Instance.FindGround(id) ?? throw new Refusal($"the map has no parcel {id}");
    static int Obstacles => SceneTownGroup.Instance.obstacle.GetComponent<TOWN.ECS.BuildingWorkObstacle>().Length;

    /// <summary>Only an open parcel may be tame.</summary>
    [Step("expect parcel _ is _")]
    static void ExpectParcel(int id, Land.STATE state) => Journey.Until(
        () => Parcel(id).GetState() == state && Ground.Current!.IsWild(id) == (state != Land.STATE.OPEN),
        () => $"it is {Parcel(id).GetState()} and {(Ground.Current!.IsWild(id) ? "wild" : "tame")}");

    [Step("have parcel _ open")]
    static void OpenParcel(int id) => UserHelper.GetLand().Open(id, true);

    [Step("expect _ obstacles")]
    static void ExpectObstacles(int count) => Journey.Until(() => Obstacles == count, () => $"there are {Obstacles}");

    [Step("have map _ open")]
    static void OpenMap(int id) => USER.User.me.map_state.Open(USER.User.me.map_state.FindMapState(id).id, true);

    [Step("let no mission lead to map _")]
    static void OfferMap(int map) => TownMap.Instance!.items[map].missions.Clear();

    [Step("expect map _")]
    static void ExpectMap(int id)
    {
        Journey.Until(() => SceneTown.map_id == id, () => $"map {SceneTown.map_id} is shown");
        TownSteps.WaitForTown();
    }

    [Step("expect fees of _")]
    static void ExpectFees(int gold) =>
        Journey.Until(() => SceneTownServiceFee.Instance.Value == gold, () => $"they are {SceneTownServiceFee.Instance.Value}");

    [Step("have hour _")]
    static void HaveHour(float hour) => SceneTownTimeOfDay.value = hour;

    /// <summary>Waits for it, and wants the light to agree, unless a preview has set the clock.</summary>
    [Step("expect hour _")]
    static void ExpectHour(int hour) => Journey.Until(
        () => (int)SceneTownTimeOfDay.value == hour && (PreviewClock.IsSet || Light.Now == Daylight.At(SceneTownTimeOfDay.value)),
        () => $"it is {SceneTownTimeOfDay.value:0.0}");
}
