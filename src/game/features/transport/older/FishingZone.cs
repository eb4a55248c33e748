using Engine;
using R3;

namespace TOWN;

/// <summary>One ground of the older fishing screen.</summary>
public class FishingZone : Component
{
    public Sprite zoneImage = null!;
    /// <summary>What marks it as chosen, as open, and as being fished in.</summary>
    public SceneObject itemIcon = null!, line = null!, boat = null!;

    [Runtime] public bool isFishing;

    long goalTime;

    [Runtime]
    public FishingData Data
    {
        get;
        set
        {
            field = value;
            SetZone();
        }
    } = null!;

    public static string Wording(TimeSpan left) => left > TimeSpan.Zero ? StringUtility.toTime(left.Ticks) : "00:00";

    protected override void Start() => UIPopupFishing.PortChanges.Subscribe(change =>
    {
        if (change.behaviour == GameEvent.BEHAVIOUR.FISHING_COMPLETE) isFishing = false;
        SetTime();
    }).AddTo(this);

    public void SetZone()
    {
        line.Active = UserHelper.GetRank() >= Data.rank;
        zoneImage.Grey = !line.Active;
        Object.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(Data.items[0].id))
            .SetImageGray("img_icon", !line.Active);
        SetTime();
    }

    public void SetTime()
    {
        goalTime = UIPopupFishing.Port.ZoneOf(Data).goalTime;
        bool running = TimeControl.Now < goalTime;
        isFishing |= goalTime != 0;
        var widgets = Object.GetWidgetHelper().SetActive("txt_time", running);
        if (running) widgets.SetCountdown("txt_time", Deadline.DeviceTicks(goalTime, null), SetZone, Wording);
        boat.Active = isFishing;
        if (isFishing) itemIcon.Active = false;
    }

    public void Selected(bool active, bool showPopup)
    {
        itemIcon.Active = active && !isFishing;
        if (goalTime == 0 || !isFishing || !showPopup) return;
        if (goalTime < TimeControl.Now) UIPopupFishing.Chart(Data).OnPointReward();
        else UIPopupFishingCurrent.Show(Data);
    }
}

/// <summary>Marks the picture of a boat.</summary>
public class FishingBoat : Component;

/// <summary>The gauges of what can be caught in a zone.</summary>
public class FishingRewardItems : Component
{
    public UIRepeater gauges = null!;

    /// <summary>Each catch with the chance that its gauge moves to.</summary>
    List<Item> _shown = [];

    public void SetItems(FishingData data)
    {
        _shown = data.items.ConvertAll(item => new Item(item.id, item.rate));
        Paint(fromZero: true);
    }

    public void AddItemsRate(bool isAdd, params float[] rates)
    {
        foreach (var (item, rate) in _shown.Zip(rates)) item.count += (int)(isAdd ? rate : -rate);
        Paint(fromZero: false);
    }

    public List<int> GetTotalRate() => _shown.ConvertAll(item => item.count);

    void Paint(bool fromZero) =>
        gauges.Show(_shown, (gauge, item) => FishingCatch.Paint(gauge, item.id, item.count, fromZero));
}

/// <summary>
/// The harbour of the older fishing screen: how many boats are at home, and whether one can be bought.
/// </summary>
public class FishingBoatApproaching : Component
{
    public SceneObject remainingBoatIcon = null!, canBuyBoatsIcon = null!;

    protected override void Start() => UIPopupFishing.PortChanges.Subscribe(_ => SetPort()).AddTo(this);

    public void SetPort()
    {
        int idle = UIPopupFishing.Port.GetRemainingBoatsCount();
        canBuyBoatsIcon.Active = UIPopupFishing.Port.GetCanBuyBoatsCount() > 0;
        remainingBoatIcon.Active = idle > 0;
        remainingBoatIcon.GetWidgetHelper().SetText("txt_possible", idle);
    }
}
