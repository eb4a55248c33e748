using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The older fishing screen, a zone for each ground. For bait, boats and the catch it hands over to the port's sea
/// chart.
/// </summary>
public class UIPopupFishing : UIPopup
{
    public FishingRewardItems rewardItem = null!;
    public FishingBoatApproaching approaching = null!;
    public FishingZone[] fishingZones = [];
    public Label timeLabel = null!;

    public FishingData CurrentData { get; private set; } = null!;

    /// <summary>After any of these the screen's parts look at the port again. They outlive the town, and another may have none.</summary>
    public static Observable<GameEvent> PortChanges =>
        GameEvent.Receive(FISHING_START, FISHING_COMPLETE, BUY_FISHING_BOAT).Where(static _ => Port != null);
    public static BuildingWorkFishing Port => SceneTown.Instance.FindBuildingWorkFishing()!;

    static List<FishingData> Grounds => GameDatabase.Instance.fishing;

    bool IsFishing => fishingZones[Grounds.IndexOf(CurrentData)].isFishing;

    protected override void Start() => PortChanges.Subscribe(_ => SetPrepareButton()).AddTo(this);

    public override void Open()
    {
        if (Port == null)
        {
            Close();
            return;
        }
        approaching.SetPort();
        foreach (var (zone, row) in fishingZones.Zip(Grounds)) zone.Data = row;
        Choose(0, showPopup: false);
        Begin();
    }

    public void OnTouchFishingZone(SceneObject zone) => Choose(StringUtility.GetIndex(zone.Name) - 1, showPopup: true);

    void Choose(int index, bool showPopup)
    {
        CurrentData = Grounds[index];
        SetPrepareButton();
        if (UserHelper.GetRank() < CurrentData.rank) return;
        timeLabel.Text = StringUtility.toTime(CurrentData.time * TimeSpan.TicksPerMinute);
        rewardItem.SetItems(CurrentData);
        foreach (var (place, zone) in fishingZones.Index()) zone.Selected(place == index, showPopup && place == index);
    }

    public void SetPrepareButton() =>
        Widgets.SetButtonEnable("btn_prepare", !IsFishing && UserHelper.GetRank() >= CurrentData.rank);

    public void OnPrepareBoat()
    {
        if (IsFishing) UIPopupFishingCurrent.Show(CurrentData);
        else if (Port.GetRemainingBoatsCount() > 0) Chart(CurrentData).OnPointReady();
        else if (Port.GetCanBuyBoatsCount() > 0) Chart(CurrentData).OnPortSelect();
    }

    /// <summary>Opens the sea chart at a ground.</summary>
    public static UIPopupFishing2 Chart(FishingData ground)
    {
        var chart = Port.OpenPopup()!.Get<UIPopupFishing2>()!;
        chart.SelectPoint(ground.index);
        return chart;
    }
}

/// <summary>The older dialog about the trip to one zone.</summary>
public class UIPopupFishingCurrent : UIPopup
{
    const string Popup = "fishing_infor";

    public FishingRewardItems rewardItems = null!;

    FishingData? _ground;

    FishingData Ground => _ground ?? GameDatabase.Instance.fishing[0];
    long goalTime => UIPopupFishing.Port.ZoneOf(Ground).goalTime;

    public static void Show(FishingData ground)
    {
        var popup = UIPopupRoot.Activate<UIPopupFishingCurrent>(Popup)!;
        popup._ground = ground;
        popup.Open();
    }

    public override void Open()
    {
        if (UIPopupFishing.Port == null)
        {
            Close();
            return;
        }
        rewardItems.SetItems(Ground);
        Widgets.SetCountdown("txt_time", Deadline.DeviceTicks(goalTime, null), wording: FishingZone.Wording);
        Begin();
    }

    /// <summary>It only leads to the catch: the chart takes the cash, for the trip that it knows of.</summary>
    public void OnCompleteFast() => Cash.AskToFinish(TimeControl.Instance.toCash(goalTime - TimeControl.Now), () =>
    {
        Close();
        UIPopupFishing.Chart(Ground).OnPointReward();
    });
}
