using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkTreasureCave;

namespace TOWN;

/// <summary>
/// The areas of the cave with their prices, the wait for an expedition, and the points that every start earns.
/// </summary>
public class UIPopupTreasureCave : UIPopupOfSelection
{
    const int MileageId = 40601, CoinOption = 0, GoldOption = 1, ThingOption = 2, Previews = 10, HighestCommonGrade = 3;

    public SceneObject area = null!, timer = null!, view_reward = null!, npc = null!, mileage = null!;
    public UIRepeater areas = null!;
    public ReuseGrid rewards = null!;
    public Cheer mileage_cheer = null!;
    /// <summary>What the points are for, until the next press.</summary>
    public SceneObject mileage_tooltip = null!;
    public UIPopupTreasureCaveReward cave_reward_popup = null!;

    /// <summary>By area; drawn anew after each start there.</summary>
    readonly Dictionary<int, List<int>> cave_preview_reward = [];
    BuildingWorkTreasureCave? work;
    KZMType cost_type = KZMType.Gold;
    Tweener? tweener;
    long _shownSeconds;

    TypedList<TreasureCaveRewardData> Rewards => field ??= new(rewards, FillReward)
    {
        Order = all => all.OrderByDescending(row => (row.event_id != 0, IsSpecial(row), row.grade)),
    };

    static SyncTimeControl Clock => SyncTimeControl.Instance;
    static int Points => AssetHelper.GetCount(MileageId);
    static int FullGauge => TownGlobalSetting.Instance.shard.mileage_reward_count;
    long Remaining => Math.Max(0, work!.time - Clock.EpochSeconds);
    int QuickPrice => TimeControl.Instance.toCash(Remaining * TimeSpan.TicksPerSecond);

    // Gold is taken again.
    protected override void Start() =>
        GameEvent.Receive(DAY_REFRESH_UTC).Where(_ => work != null && area.Active).Subscribe(_ => ShowAreas()).AddTo(this);

    public void Open(BuildingWorkTreasureCave _work)
    {
        work = _work;
        view_reward.Active = mileage_tooltip.Active = false;
        cave_reward_popup.Init();
        GameEvent.Publish(POPUP_CAVE_OPEN, count: 1);
        OpenState();
        SettleMileage();
        Begin();
    }

    public override void Close()
    {
        work = null;
        base.Close();
    }

    public override void Esc()
    {
        if (view_reward.Active) OnViewRewardClose();
        else if (cave_reward_popup.IsOpen) cave_reward_popup.Close();
        else OnClose();
    }

    void OpenState()
    {
        timer.Active = work!.state == STATE.PLAY;
        npc.Active = work.state == STATE.WAIT;
        if (timer.Active) ShowTimer();
        else ShowAreas();
        if (work.state == STATE.REWARD) OpenRewardPopup();
        // The prices come up anew when the chests go, under the hand that has clicked those away.
        area.Active = !timer.Active && !cave_reward_popup.IsOpen;
    }

    protected override void Update()
    {
        if (Input.AnyDown && !InputControl.IsOn(mileage_tooltip.Parent!)) mileage_tooltip.Active = false;
        if (work == null || !timer.Active) return;
        if (work.state != STATE.PLAY) OpenState();
        else if (Remaining != _shownSeconds) ShowTimer();
    }

    void ShowTimer()
    {
        var row = work!.GetAreaData();
        _shownSeconds = Remaining;
        timer.GetWidgetHelper().SetText("txt_value", StringUtility.toTime((int)Remaining))
            .SetText("txt_name", row?.name)
            .SetAtlasImage("img_scene", row?.resource).SetPrice("btn_quick", KZMType.BlueStone, QuickPrice)
            .SetSlider("slider_way", 1 - Remaining / Math.Max(1f, row?.time ?? 0));
    }

    /// <summary>In the lesson they cost nothing, and no lamp either.</summary>
    public void ShowAreas() => areas.Show(GameDatabase.Instance.treasure_cave_areas
        .Where(row => row.event_id == 0 || EventManager.Instace.CheckActive(row.event_id)), Paint);

    void Paint(UIWidgetHelper card, TreasureCaveAreaData row)
    {
        card.Name = $"{row.id}";
        card.SetAtlasImage("img_icon", row.resource).SetText("txt_name", row.name)
            .SetActive("wdg_time", row.time >= 1).SetText("txt_time", StringUtility.toTime(row.time))
            .SetActive("img_disable", work!.IsGoldUsed(row.id)).SetCountdown("txt_again", Deadline.EndOfUtcDay);
        foreach (var (i, price) in row.price.Index())
            card.SetPrice($"btn_green_{i}", price.id, IsTutorial ? 0 : price.count);
        bool hasThing = !IsTutorial && HasThing(row);
        card.SetActive($"btn_green_{ThingOption}", hasThing).SetActive($"btn_green_{CoinOption}", !hasThing);
        var (fewest, most) = IsTutorial ? (1, 1) : (row.reward_count[0], row.reward_count[1]);
        card.SetText("txt_chests", $"x{Figures.Range(fewest, most)}");
        if (!cave_preview_reward.TryGetValue(row.id, out var shown))
            shown = cave_preview_reward[row.id] = DrawPreview(row.id);
        card.Get<UIRepeater>("grid_preview").Show(shown, (cell, id) =>
        {
            cell.Name = $"{id}";
            cell.SetAtlasImage("img_find", AssetHelper.GetLastResource(id)).SetActive("img_piece", PrizeBuildings.IsShard(id));
        });
    }

    /// <summary>Whoever has a lamp pays with it instead of coins.</summary>
    static bool HasThing(TreasureCaveAreaData row) => row.price.Count > ThingOption && AssetHelper.HaveItem([row.price[ThingOption]]);

    /// <summary>The rare finds come first.</summary>
    static List<int> DrawPreview(int area)
    {
        var pool = CaveRolls.Pool(area);
        pool.Shuffle();
        var ids = pool.OrderBy(row => row.grade <= HighestCommonGrade).Select(row => row.reward_id).Distinct()
            .Take(Previews).ToList();
        ids.Shuffle();
        return ids;
    }

    public void OnSelectArea(SceneObject obj, SceneObject cost_index_obj)
    {
        if (work == null || work.state != STATE.WAIT) return;
        int id = StringUtility.GetID(obj.Name), index = StringUtility.GetIndex(cost_index_obj.Name);
        if (index == GoldOption && work.IsGoldUsed(id)) UIToast.Message(Localization.Get("2071 Gold was already used here..."));
        else SelectArea(GameDatabase.Instance.treasure_cave_areas.Find(row => row.id == id)!, index);
    }

    void SelectArea(TreasureCaveAreaData row, int index)
    {
        if (index == ThingOption && !HasThing(row)) return;
        var price = new CostData((KZMType)row.price[index].id, row.price[index].count);
        if (IsTutorial || AssetHelper.CheckCurrency(price)) PlayWork(row, price, row.price[0].count);
        else if (price.type == KZMType.VipCoin)
            UIPopupDecoPurchase.Offer(price.count, cash => PlayWork(row, cash, price.count));
    }

    void PlayWork(TreasureCaveAreaData row, CostData cost, int points)
    {
        if (work == null || work.state != STATE.WAIT) return;
        StopRoutines();
        StartRoutine(_FillMileage(Points, Points + points));
        GameEvent.Obtain(MileageId, points);
        cost_type = cost.type;
        cave_preview_reward.Remove(row.id);
        if (!IsTutorial) Pay(row.id, cost);
        GameEvent.Publish(TREASURECAVE_SELECT_AREA, row.id, 1);
        work.area_id = row.id;
        work.time = Clock.EpochSeconds + row.time;
        work.send_count++;
        work.last_start_time = SyncTimeControl.Calendar.EpochSeconds;
        work.Enter(STATE.PLAY);
        LogEvent.SendAction("cave_use");
        SoundManager2.Instance.Play("cave_start");
        OpenState();
    }

    void Pay(int area, CostData cost)
    {
        GameEvent.Use(cost);
        if (cost.type == KZMType.BlueStone)
        {
            Cash.Record(cost.count, "보물 동굴", this).Send(immediate: true);
            return;
        }
        if (cost.type != KZMType.Gold && cost.type != KZMType.VipCoin) return;
        bool vip = cost.type == KZMType.VipCoin;
        LogEvent.GetGameLogItem().AddString("type", vip ? "VIP_COIN_USE" : "GOLD_USE").AddNumber("count", cost.count)
            .AddNumber("total", vip ? User.me.info.VipCoin : User.me.info.Coin).AddClass(this).AddTimeStamp()
            .Send(immediate: false);
        if (vip) return;
        work!.last_gold_times.RemoveAll(last => last.id == area);
        work.last_gold_times.Add(new(area, DayCount.UtcDay * TimeControl.echoTickPerDay));
    }

    public void OnQuickTime()
    {
        if (work == null || work.state != STATE.PLAY) return;
        long now = Clock.EpochSeconds;
        int price = QuickPrice;
        Cash.AskToFinish(price, () =>
        {
            // The expedition may have come back while the question stood.
            if (work == null || work.state != STATE.PLAY) return;
            GameEvent.Use(KZMType.BlueStone, price);
            work.time = now;
            work.Enter(STATE.REWARD);
            Cash.Record(price, nameof(OnQuickTime), this).Send(immediate: true);
        });
    }

    void OpenRewardPopup()
    {
        if (work!.GetAreaData() is { } row)
        {
            LogOpening(row.id);
            UIPanelNotification.Instance.Stop();
            cave_reward_popup.Init().SetAreaId(row.id).SetOnClosed(OpenState);
            foreach (var find in CaveRolls.SelectMainReward(row))
                cave_reward_popup.AddReward(find.Id, find.Count, find.Grade, find.IsSpecial);
            if (CaveRolls.SelectBonusReward(row) is { } bonus) cave_reward_popup.AddRewardBonus(bonus.Id, bonus.Count);
            cave_reward_popup.Open();
        }
        work.Enter(STATE.WAIT);
    }

    void LogOpening(int id)
    {
        LogEventHelper.KPI_BuildingShard_CaveOpen(id);
        if (cost_type == KZMType.VipCoin) LogEventHelper.KPI_BuildingShard_CaveOpenUsingVipCoin(id);
        else if (cost_type == KZMType.BlueStone) LogEventHelper.KPI_BuildingShard_CaveOpenUsingCash(id);
        else if (cost_type == KZMType.Gold) LogEventHelper.KPI_BuildingShard_CaveOpenUsingGold(id);
    }

    void ShowMileage(long points) =>
        mileage.GetWidgetHelper().SetSlider("slider_mileage", Math.Min(1, points / (float)FullGauge))
        .SetText("txt_value", $"{points} / {FullGauge}").SetImageGray("img_reward", points < FullGauge)
        .SetActive("img_effect", points >= FullGauge);

    /// <summary>The gauge rises when the finds have been seen.</summary>
    IEnumerator _FillMileage(int prev, int next)
    {
        while (!cave_reward_popup.IsOpen) yield return null;
        while (cave_reward_popup.IsOpen) yield return null;
        mileage_cheer.Play();
        tweener = Tweens.Count(prev, next, 1, ShowMileage).For(Object).OnFinished(() => ShowMileage(Points));
    }

    /// <summary>Nothing is left to rise: the gauge shows all points that there are.</summary>
    void SettleMileage()
    {
        StopRoutines();
        tweener?.Kill();
        ShowMileage(Points);
    }

    public void OnMileageReward()
    {
        if (Points < FullGauge)
        {
            mileage_tooltip.Active = !mileage_tooltip.Active;
            Pointer.Renew(mileage_tooltip.Parent!);
            return;
        }
        var offers = GameDatabase.Instance.treasure_cave_rewards.Where(row => row.event_id != 0 && row.IsEventActive)
            .Select(row => new UIPopupMileageShardStore.DATA(row.reward_id, row.event_id));
        UIPopupMileageShardStore.Popup().SetType(UIPopupMileageShardStore.TYPE.CAVE).SetList([.. offers])
            .SetPurchaseEvent(SettleMileage).Open();
    }

    public void OnViewRewardOpen(SceneObject obj)
    {
        view_reward.Active = true;
        Rewards.Show(CaveRolls.Pool(StringUtility.GetID(obj.Name)));
    }

    public void OnViewRewardClose()
    {
        view_reward.Active = false;
        ShowAreas();
    }

    static bool IsSpecial(TreasureCaveRewardData row) => BuildingHelper.IsSpecial(PrizeBuildings.Of(row.reward_id));

    static void FillReward(UIWidgetHelper cell, TreasureCaveRewardData row)
    {
        cell.Name = $"{row.reward_id}";
        cell.SetAtlasImage("img_icon", AssetHelper.GetLastResource(row.reward_id))
            .SetText("txt_name", AssetHelper.GetName(row.reward_id))
            .SetActive("img_shard", PrizeBuildings.IsShard(row.reward_id))
            .SetActive("wdg_event", row.event_id != 0)
            .SetActive("wdg_special_ribbon", row.event_id == 0 && IsSpecial(row));
    }

    public void OnRewardTooltip(SceneObject obj) => UIWidgetToolTip.Instance.Begin()
        .AddTitleOnCenter(AssetHelper.GetName(StringUtility.GetID(obj.Name))).End().Show(obj, new(0, 30, 0));

    public void OnRewardPreview(SceneObject obj) => PrizeBuildings.Preview(StringUtility.GetID(obj.Name));
}
