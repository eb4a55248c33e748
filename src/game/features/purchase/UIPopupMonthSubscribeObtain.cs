namespace TOWN;

/// <summary>The popup of a subscription's tree: today's fruit, or the time until the next.</summary>
public class UIPopupMonthSubscribeObtain : UIPopupOfSelection
{
    BuildingWorkCurrencyTree? work;
    long _shownSecond;

    public void Open(BuildingWorkCurrencyTree work)
    {
        this.work = work;
        Refresh();
        Begin();
    }

    bool IsRipe => work != null && work.Package != null && work.IsObtainAble();

    protected override void LateUpdate()
    {
        if (_shownSecond != SyncTimeControl.Calendar.EpochSeconds) Refresh();
    }

    void Refresh()
    {
        _shownSecond = SyncTimeControl.Calendar.EpochSeconds;
        if (work == null || work.Package is not { } package) return;
        WidgetSetting(work, package);
        ButtonSetting(package.fruit_value);
    }

    void WidgetSetting(BuildingWorkCurrencyTree tree, SubscribePurchaseData package)
    {
        bool last = tree.CheckIsLast();
        Widgets.SetText("txt_title", tree.building.data!.name).SetAtlasImage("img_icon", tree.building.data.resource)
            .SetText("txt_desc", GameDatabase.Instance.language[StringUtility.GetID(package.desc[last ? 1 : 0])])
            .SetActive("txt_days", !last).SetText("txt_days", Localization.Format("tree.left", tree.DaysLeft))
            .SetActive("wdg_next", last);
        if (!last || GameDatabaseSearch.Building(package.next) is not { } next) return;
        Widgets.SetAtlasImage("img_next_icon", next.resource).SetText("txt_next_name", next.name)
            .SetImageColor("img_board", ColorPool.Instance.grade.list[next.grade - 1])
            .SetText("txt_rank", next.level).SetLevelBadge(next.level, "img_rank")
            .SetText("txt_deco_score", Figures.Number(next.town_exp));
    }

    void ButtonSetting(Item fruit)
    {
        var clock = SyncTimeControl.Calendar;
        Widgets.SetActive("btn_obtain", IsRipe).SetActive("btn_close", !IsRipe).SetActive("wdg_timer", !IsRipe)
            .SetAtlasImage("img_currency_icon", AssetHelper.GetResource(fruit.id))
            .SetText("txt_currency_count", $"+{fruit.count}")
            .SetText("txt_time", StringUtility.toTime((int)(clock.EpochResetTime - clock.EpochSeconds)));
    }

    public void OnObtain()
    {
        base.OnClose();
        work!.Send();
    }

    /// <summary>A fruit that waits is picked first.</summary>
    public override void OnClose()
    {
        if (!IsRipe) base.OnClose();
    }

    public override void Esc()
    {
        if (IsRipe) OnObtain();
        else OnClose();
    }
}
