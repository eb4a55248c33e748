using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>A service building that is open: its sales, what its next step adds, and the start of that upgrade.</summary>
public class UIPopupServiceBuilding : UIPopupOfSelection
{
    const int Gold = (int)KZMType.Gold;

    /// <summary>The lines of style, order bonus, tip chance and daily gold.</summary>
    public SceneObject[] infos = [];

    BuildingWorkServiceBuilding work = null!;

    protected override void Start() =>
        GameEvent.Receive(GOLD_OBTAIN, POPUP_PURCHASE_GOLD_OBTAIN, POPUP_PURCHASE_CASH_OBTAIN)
            .Where(_ => Running).Subscribe(_ => Refresh()).AddTo(this);

    public void Open(BuildingWorkServiceBuilding work)
    {
        this.work = work;
        SoundManager2.Instance.Play(RandomUtility.IsCheck() ? "service_1" : "service_2");
        Refresh();
        GameEvent.Publish(POPUP_BUILDING_SERVICE_OPEN, count: 1);
        Begin();
    }

    static int[] Values(BuildingServiceData data) => [data.town_exp, data.bonus_gold, data.order_bonus_reward.Get(0), data.fee];

    void Refresh()
    {
        var (data, step, next) = (work.Data, work.upgrade_data!, work.Next);
        var better = next == null ? null : GameDatabaseSearch.Building(next.id) as BuildingServiceData;
        Widgets.SetText("txt_title", data.name).SetText("txt_value", Figures.Progress(work.sales, step.sale_count))
            .SetSlider("slider_sales", work.sales, step.sale_count)
            .SetAtlasImage("img_now", data.resource).SetText("txt_now", Stars(step.step))
            .SetActive("img_arrow", better != null).SetActive("wdg_next", better != null).SetActive("txt_best", better == null)
            .SetItemImage("img_next", better?.id ?? 0).SetText("txt_next", Stars(step.step + 1))
            .SetActive("btn_upgrade", work.CanUpgrade())
            .SetText("txt_price", $"{next?.gold:N0}")
            .SetActive("wdg_level_lock", better != null && !work.CanUpgrade()).SetText("txt_level", Figures.Level(step.rank));
        foreach (var (i, value) in Values(data).Index())
        {
            var (unit, gain) = (i is 1 or 2 ? "%" : "", Values(better ?? data)[i] - value);
            infos[i].GetWidgetHelper().SetText("txt_amount", $"{value:N0}{unit}").SetText("txt_gain", gain > 0 ? $"+{gain:N0}{unit}" : "");
        }
    }

    /// <summary>A building's step is told in stars everywhere.</summary>
    public static string Stars(int step) => string.Concat(Enumerable.Repeat("[i:star]", step));

    /// <summary>What an upgrade will take besides its gold.</summary>
    static string Outlook(BuildingServiceUpgradeData step)
    {
        var needs = step.materials.Select(need => $"[i:{AssetHelper.GetResource(need.id)}] {AssetHelper.GetCount(need.id)}/{need.count}");
        return string.Join("    ", needs.Prepend($"[i:clock] {StringUtility.toTime(step.time)}"));
    }

    public void OnPressRewardTooltip(SceneObject obj) => ShowRewardTooltip(obj);

    public static void ShowRewardTooltip(SceneObject obj) =>
        UIWidgetToolTip.Instance.Begin().AddDescription(Localization.Get("upgrade.sales.reward")).End().Show(obj, new(0, 26, 0));

    /// <summary>Begins the count of sales anew.</summary>
    public void OnStartService()
    {
        if (work == null) return;
        work.SetState(BuildingWorkServiceBuilding.STATE.OPEN);
        work.UpdateWidget();
        work.Save(false);
        SoundManager2.Instance.Play("service_3", "service_4");
    }

    public void OnSteps() => UIPopupRoot.Instance.Open("town_service_upgrade_view", work.building.ID);

    public void OnFees() => UIPopupRoot.Instance.Open("town_service_fee");

    public void OnMove() => PickUp(work.building);

    public void OnUpgrade()
    {
        if (!work.CanUpgrade() || work.Next is not { } next || !AssetHelper.CheckCurrency(Gold, next.gold)) return;
        string question = $"{Localization.Get("199 Start this upgrade?")}\n{Outlook(next)}";
        if (work.sales > 0) question += $"\n{Localization.Format("upgrade.sales.anew", Figures.Progress(work.sales, work.GetFullCloseSalesGoal()))}";
        var upgraded = work;
        UIPopupMessageCurrencySystem.Set(Localization.Get("198 Upgrade"), "icon_upgrade", question, new(KZMType.Gold, next.gold), () =>
        {
            OnClose();
            if (upgraded.IsNextLevelInstallable()) BeginUpgrade(upgraded);
            else
            {
                // The question is still to close, and would bring the HUD back.
                RestorePage = false;
                UIPageRelocation.Begin((Building)upgraded.building, next.id, () => BeginUpgrade(upgraded));
            }
        });
    }

    static void BeginUpgrade(BuildingWorkServiceBuilding work)
    {
        int price = work.Next!.gold;
        if (!AssetHelper.CheckCurrency(Gold, price)) return;
        GameEvent.Publish(GOLD_USE, count: price);
        work.SendGuestsAway();
        work.SetState(BuildingWorkServiceBuilding.STATE.UPGRADE);
        GameEvent.Publish(BUILDING_SERVICE_UPGRADE_START, count: 1);
        SoundManager2.Instance.Play("repair_1");
    }
}

/// <summary>The materials that finish the upgrade of a service building.</summary>
public class UIPopupServiceBuildingComplete : UIPopupOfSelection
{
    public UIMaterialList list = null!;

    protected BuildingWorkServiceBuilding work = null!;

    public virtual void Open(BuildingWorkServiceBuilding work)
    {
        this.work = work;
        Widgets.SetText("txt_title", work.Data.name);
        list.onChange = () => Widgets.Optional.SetActive("wdg_light", list.IsComplete)
            .SetImageGray("btn_complete", !list.IsComplete);
        list.AskAsUpgrade("서비스건물 업그레이드 아이템 구매");
        list.Show(work.upgrade_data!.materials);
        Begin();
    }

    public void OnComplete()
    {
        if (!list.Check()) return;
        OnClose();
        work.UpgradeComplete();
    }
}

/// <summary>The same materials while the upgrade runs, with the price of the rest of its time.</summary>
public class UIPopupServiceUpgradeQuickTime : UIPopupServiceBuildingComplete
{
    public UISpeedUp time = null!;

    public override void Open(BuildingWorkServiceBuilding work)
    {
        base.Open(work);
        time.log = cash => Cash.Record(cash, "서비스건물 업그레이드 즉시완료", work)
            .AddString("state", "UPGRADE").AddID(work.building.ID).Send(immediate: true);
        time.Show(work.upgrade_time, work.UpgradeDuration, work.SkipUpgradeTime, OnClose);
    }
}

/// <summary>All steps of a service building.</summary>
public class UIPopupServiceUpgradeView : UIPopup
{
    public ReuseGrid grid = null!;

    public void Open(int id)
    {
        var steps = BuildingHelper.GetServiceBuildingUpgradeList(GameDatabaseSearch.Building(id) is { strengthen: > 0 } ? id % 100_000 : id);
        Widgets.SetText("txt_title", AssetHelper.GetName(id));
        grid.Init(steps.Count, (cell, i) => cell.GetWidgetHelper().SetItemImage("img_icon", steps[i].id)
            .SetText("txt_count", UIPopupServiceBuilding.Stars(i + 1)
                + (i == steps.Count - 1 ? " " + Localization.Get("218 MAX") : "")));
        Begin();
    }
}

/// <summary>The buildings that earn a daily fee, the richest first.</summary>
public class UIPopupServiceFee : UIPopup
{
    public ReuseGrid grid = null!;

    static int Earned(BuildingWorkServiceOrder work) => USER.User.me.service_fee.Find(work.building.Index)?.value ?? 0;

    public override void Open()
    {
        var earners = SceneTownServiceFee.Instance.GetBuildings().Select(one => one.work).Where(work => work != null)
            .OrderByDescending(Earned).ThenByDescending(work => work.Fee).ThenBy(work => work.building.Index).ToList();
        grid.Init(earners.Count, (cell, i) => cell.GetWidgetHelper().SetAtlasImage("img_icon", earners[i].building.data!.resource)
            .SetText("txt_name", earners[i].building.data!.name).SetText("txt_fee", $"{earners[i].Fee:N0} / 24h")
            .SetPlusText("txt_value", Earned(earners[i])));
        Widgets.SetText("txt_all_count", Localization.Format("upgrade.fees.count", earners.Count))
            .SetText("txt_all_fee", $"{earners.Sum(work => work.Fee):N0} / 24h");
        Begin();
    }
}

/// <summary>It has nothing to show.</summary>
public class UIPopupService2 : UIPopupBase;
