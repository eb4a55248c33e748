using Engine;
using QelJSON.Convert;
using R3;

namespace TOWN;

/// <summary>The lobby, where the services' fees gather. A bubble tells that the box will soon take no more.</summary>
public class BuildingWorkResort : BuildingWork
{
    const float NearlyFull = .8f, LeastCollected = .05f;
    const string SeenPicturesKey = "ProfilePhotoSave";

    /// <summary>The style of the lobby, and whether a new one has yet to be put up.</summary>
    [Runtime] public int resource = 1;
    [Runtime] public bool resource_change;

    NPCWidget? widget;

    /// <summary>The profile pictures that are no longer new to the player.</summary>
    public List<int> check_profile_ids =>
        field ??= JsonConverter.ToObject<List<int>>(Preferences.Text(SeenPicturesKey, "[]")) ?? [];

    public void SaveProfileNew() => Preferences.Set(SeenPicturesKey, JsonConverter.ToJSON(check_profile_ids));

    public override void Load()
    {
        base.Load();
        Observable.Interval(TimeSpan.FromSeconds(10)).Select(_ => 0).Merge(GameEvent.onLoadComplete)
            .Merge(GameEvent.Receive(GameEvent.BEHAVIOUR.SERVICE_FEE_COMPLETE).Select(_ => 0)).Subscribe(_ => CheckFee()).AddTo(this);
    }

    public void CheckBadges() => CheckFee();

    /// <summary>No other style can be unlocked yet, so the model stays.</summary>
    public void UpdateMesh(int id, bool open) => resource = id;

    void CheckFee()
    {
        var box = SceneTownServiceFee.Instance;
        int cap = UserHelper.GetRankData(UserHelper.GetRank()).bonus_limit, gathered = box.Value, daily = 0;
        foreach (var earner in box.GetBuildings()) daily += earner.work != null ? earner.work.Fee : 0;
        TownState.Instance.SetValue((int)TownStateID.SERVICE_FEE_UP_80, 0, gathered >= cap * NearlyFull);
        TownState.Instance.SetValue((int)TownStateID.SERVICE_FEE_FULL, 0, BadgeBuilder.Check("lobby_servicefee"));
        // Fees gather for one day only, so a small town's box stops below the cap.
        if (gathered <= cap * LeastCollected || gathered < Math.Min(cap, daily) * NearlyFull) SceneTownWidget.Instance.Dispose(ref widget);
        else widget = SceneTownWidget.Instance.Add("lobby_fee", building.Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }

    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_lobby");
}
