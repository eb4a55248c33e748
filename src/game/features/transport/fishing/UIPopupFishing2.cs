using System.Text.Json;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The sea chart of the fishing port, with the boats on it and a panel about the chosen ground.</summary>
public class UIPopupFishing2 : UIPopupOfSelection
{
    public UIPopupBuyFishingBoat buy_boats = null!;
    public UIPopupFishingPrepare prepare = null!;
    public UIPopupFishingReward reward = null!;
    public FishingPoint[] points = [];
    public FishingMarker[] boats = [];
    /// <summary>The bubble over the chosen ground, and the harbour with its count of idle boats.</summary>
    public SceneObject selection = null!, port = null!;
    /// <summary>One of the three stands beside the chart.</summary>
    public SceneObject info = null!, empty_point_info = null!, restrict_point_info = null!;
    public UIRepeater rewards = null!;
    public UIBuffMark.CONFIG buff_mark_config = new();

    [Runtime] public BuildingWorkFishing work = null!;
    /// <summary>The chosen ground; 0 for none.</summary>
    [Runtime] public int point_id;

    long _shownSecond;

    static long Now => SyncTimeControl.Instance.date_time_now;

    FishingData? Ground => FishingCatch.Ground(point_id);
    IData? Boat => point_id > 0 ? work.BoatAt(point_id) : null;

    // A favour may run out while the player looks on, and a new day may bring one.
    protected override void Start() => GameEvent.onBuffChange.Where(_ => Running).Subscribe(_ => UpdateInfo(fromZero: false)).AddTo(this);

    public void Open(BuildingWorkFishing work)
    {
        this.work = work;
        point_id = 0;
        prepare.Object.Active = reward.Object.Active = buy_boats.Object.Active = false;
        Widgets.SetText("txt_title", work.building.data!.name);
        Begin();
        Refresh();
        GameEvent.Publish(POPUP_FISHING_OPEN);
    }

    public override void Esc()
    {
        if (buy_boats.Object.Active) buy_boats.OnClose();
        else if (reward.Object.Active) reward.OnClose();
        else if (prepare.Object.Active) prepare.Close();
        else OnClose();
    }

    void Refresh()
    {
        foreach (var point in points) point.Paint(chosen: point.id == point_id);
        ReplaceBoat();
        ShowSelection();
        UpdateInfo();
        UpdatePort();
    }

    void Changed()
    {
        work.Changed();
        Refresh();
    }

    void ReplaceBoat()
    {
        var sailing = work.boats.FindAll(boat => PointOf(boat.Point) != null);
        bool buffed = UIBuffMark.CanActive(buff_mark_config.buff_ids);
        foreach (var (index, marker) in boats.Index())
        {
            marker.Object.Active = index < sailing.Count;
            if (marker.Object.Active) marker.Show(sailing[index], PointOf(sailing[index].Point)!, buffed);
        }
    }

    FishingPoint? PointOf(int id) => Array.Find(points, point => point.id == id);

    void ShowSelection()
    {
        var point = PointOf(point_id);
        selection.Active = point != null && Ground != null && !work.IsWorkingOnPoint(point_id);
        if (!selection.Active) return;
        selection.WorldPosition = point!.Object.WorldPosition;
        selection.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(Ground!.items[0].id))
            .SetImageGray("img_icon", point.IsLocked).SetActive("img_lock", point.IsLocked);
    }

    void UpdateInfo(bool fromZero = true)
    {
        var point = PointOf(point_id);
        empty_point_info.Active = point == null;
        restrict_point_info.Active = point != null && point.IsLocked;
        info.Active = point != null && !point.IsLocked;
        if (restrict_point_info.Active)
        {
            restrict_point_info.GetWidgetHelper()
                .SetText("txt_level", StringUtility.ComplexFormat(Localization.Get("220 Opens at level {0}."), point!.Rank).Trim());
        }
        if (!info.Active || Ground is not { } ground) return;
        var bait = Boat?.Bait ?? [];
        rewards.Show(ground.items.Index(), (gauge, place) =>
            FishingCatch.Paint(gauge, place.Item.id, FishingCatch.Chance(ground, place.Index, bait), fromZero));
        info.GetWidgetHelper().SetText("txt_ground", Localization.Get($"fishing.ground.{point_id}"))
            .SetText("txt_length", StringUtility.toTime(FishingCatch.Minutes(ground) * TimeSpan.TicksPerMinute))
            .SetActive("wdg_buff_mark", UIBuffMark.CanActive(buff_mark_config.buff_ids));
        UpdateTrip();
    }

    void UpdateTrip()
    {
        var boat = Boat;
        long left = Math.Max(0, (boat?.EndTime ?? 0) - Now);
        info.GetWidgetHelper().SetActive("wdg_ready", boat == null).SetActive("wdg_work", left > 0)
            .SetActive("wdg_complete", boat != null && left == 0).SetText("txt_time", StringUtility.toTime(left))
            .SetPrice("btn_finish", KZMType.BlueStone, TimeControl.Instance.toCash(left));
    }

    void UpdatePort() => port.GetWidgetHelper()
        .SetText("txt_count", Figures.Count(work.boats.Count(boat => boat.Point == 0))).SetActive("img_badge", work.CanBuyBoat);

    protected override void Update()
    {
        long second = Now / TimeSpan.TicksPerSecond;
        if (work == null || second == _shownSecond) return;
        _shownSecond = second;
        ReplaceBoat();
        if (info.Active) UpdateTrip();
    }

    public void OnPointSelect(FishingPoint point) => SelectPoint(point.id);
    public void OnReturnedSelect(FishingMarker boat) => SelectPoint(boat.point_id);

    public void SelectPoint(int id)
    {
        point_id = id;
        Refresh();
    }

    public void OnPortSelect() => buy_boats.SetComplete(UpdatePort).Open(work);

    public void OnPointReady()
    {
        if (Ground is not { } ground) return;
        if (work.IsSendableBoat()) prepare.SetPoint(ground).SetComplete(Send).Open();
        else if (work.CanBuyBoat) OnPortSelect();
        else UIToast.Message(Localization.Get("382 None left for now."));
    }

    void Send(FishingData ground, List<Item> bait)
    {
        if (work.IdleBoat is not { } boat) return;
        foreach (var item in bait) GameEvent.Use(item.id, item.count);
        if (bait.Count > 0)
        {
            GameEvent.Publish(FISHING_PREPARE_USE_MATERIAL, count: bait.Sum(item => item.count));
            LogEvent.GetGameLogItem().AddString("type", "GOODS_USE")
                .AddString("data", JsonSerializer.Serialize(bait.Select(item => new { item.id, item.count })))
                .AddClass(this).AddTimeStamp().Send(immediate: false);
        }
        if (!IsTutorial) GameEvent.Use(ground.costItemID, ground.costCount);
        boat.SendTo(ground, bait);
        GameEvent.Publish(FISHING_START, ground.index, 1);
        Changed();
    }

    public void OnPointTerminate()
    {
        if (Boat is not { IsOut: true } boat) return;
        int price = TimeControl.Instance.toCash(boat.EndTime - Now);
        Cash.AskToFinish(price, () =>
        {
            if (!boat.IsOut) return;
            Cash.Spend(price, "낚싯배 즉시완료", point_id, this);
            boat.AddNumber("end_time", Now);
            Changed();
        });
    }

    public void OnPointReward()
    {
        if (Boat is not { IsOut: false } boat) return;
        if (boat.Catch.Exists(item => item.GetBoolean("get") != true))
        {
            reward.SetData(boat).SetWork(work).SetComplete(Moor).Open();
            return;
        }
        UIToast.Message(Localization.Get("fishing.empty"));
        Moor();

        void Moor()
        {
            boat.Moor();
            Changed();
        }
    }

    public void OnRewardTooltip(SceneObject gauge)
    {
        if (Ground?.items.ElementAtOrDefault(gauge.SiblingIndex) is not { } item) return;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(item.id)).End()
            .Show(gauge, new(0, 50, 0));
    }
}
