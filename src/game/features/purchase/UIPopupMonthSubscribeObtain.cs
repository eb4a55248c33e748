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

    protected override void LateUpdate()
    {
        if (_shownSecond != SyncTimeControl.Instance.EpochSeconds) Refresh();
    }

    void Refresh()
    {
        var clock = SyncTimeControl.Instance;
        _shownSecond = clock.EpochSeconds;
        if (work == null || work.Package is not { } package) return;
        bool last = work.CheckIsLast(), ripe = work.IsObtainAble();
        Widgets.SetText("txt_title", work.building.data!.name).SetAtlasImage("img_icon", work.building.data.resource)
            .SetText("txt_desc", GameDatabase.Instance.language[StringUtility.GetID(package.desc[last ? 1 : 0])])
            .SetActive("txt_days", !last).SetText("txt_days", Localization.Format("tree.left", work.DaysLeft))
            .SetActive("wdg_next", last).SetAtlasImage("img_next_icon", AssetHelper.GetResource(package.next))
            .SetText("txt_next_name", AssetHelper.GetName(package.next))
            .SetActive("btn_obtain", ripe).SetAtlasImage("img_currency_icon", AssetHelper.GetResource(package.fruit_value.id))
            .SetText("txt_currency_count", package.fruit_value.count)
            .SetActive("wdg_timer", !ripe).SetText("txt_time", StringUtility.toTime((int)(clock.EpochResetTime - clock.EpochSeconds)));
    }

    public void OnObtain()
    {
        OnClose();
        work!.Send();
    }
}
