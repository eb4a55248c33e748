using Engine;

namespace TOWN;

/// <summary>The steps of a landmark, and what the next one needs.</summary>
public class UIPopupLandMark : UIPopupOfSelection
{
    public UIRepeater steps = null!;
    public ScrollView scroll = null!;
    public UIMaterialList materials = null!;

    BuildingWorkLandMark work = null!;

    public void Open(BuildingWorkLandMark landmark)
    {
        work = landmark;
        Widgets.SetText("txt_title", work.Data!.name);
        BuildSteps();
        BuildNeeds();
        BuildTime();
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_LANDMARK_OPEN, 0, 1);
        Begin();
    }

    void BuildSteps()
    {
        var all = BuildingWorkLandMark.StepsOf(work.Data!).Where(row => row.category == work.Data!.category).ToList();
        steps.Show(all, (cell, row) =>
        {
            cell.Object.Name = $"{row.id}";
            cell.SetText("txt_lv", Localization.Format("landmark.step", row.step)).SetAtlasImage("img_step", row.resource)
                .SetActive("img_reached", row.step <= work.Step).SetActive("img_next", row.step == work.Step + 1)
                .SetActive("img_later", row.step > work.Step + 1).SetImageGray("img_step", row.step > work.Step + 1)
                .SetActive("img_arrow", row != all[^1]);
        });
        scroll.ResetPosition();
        bool changed = work.Step > all[0].step;
        Widgets.SetActive("img_before", changed).SetAtlasImage("img_before", all[0].resource).SetActive("img_becomes", changed);
    }

    void BuildNeeds()
    {
        var next = work.Next;
        bool due = next != null && work.state.Value == BuildingWorkLandMark.STATE.IDLE;
        bool ready = due && work.list.Count > 0 && UserHelper.GetRank() >= next!.level;
        Widgets.SetActive("wdg_upgrade", ready).SetActive("wdg_level_lock", due && !ready)
            .SetText("txt_level", Localization.Format("land.level", next?.level))
            .SetActive("wdg_about", !ready).SetAtlasImage("img_now", work.Data!.resource).SetText("txt_about", work.Data!.Description);
        if (!ready) return;
        Widgets.SetRewards("wdg_rewards", next!.rewards).SetText("txt_style", Figures.Gain(next.town_exp - work.Data!.town_exp));
        var price = work.list.Find(need => need.IsCurrency);
        materials.onChange = () => Widgets.SetImageGray("btn_upgrade", !AssetHelper.HaveItem(work.list));
        materials.Show(work.list.Where(need => !need.IsCurrency));
        Widgets.GetObject("btn_upgrade")!.GetWidgetHelper().SetActive("img_currency", price != null)
            .SetActive("txt_price", price != null).SetAtlasImage("img_currency", AssetHelper.GetResource(price?.id ?? 0))
            .SetText("txt_price", $"{price?.count:N0}");
    }

    void BuildTime()
    {
        Widgets.SetActive("wdg_time", work.Next != null && work.state.Value == BuildingWorkLandMark.STATE.INSTALL)
            .SetText("txt_next", Localization.Format("landmark.upgrade", work.Next?.step));
        Update();
    }

    protected override void Update()
    {
        if (work == null || work.Next == null || work.state.Value != BuildingWorkLandMark.STATE.INSTALL) return;
        long left = work.time - SyncTimeControl.Instance.date_time_now;
        if (left < 0) return;
        Widgets.SetText("txt_time", StringUtility.toTime(left)).SetText("txt_cash", TimeControl.Instance.toCash(left));
    }

    public void OnUpgrade()
    {
        if (work.state.Value != BuildingWorkLandMark.STATE.IDLE || work.Next == null) return;
        if (work.list.Find(need => need.IsCurrency) is { } price && !AssetHelper.CheckCurrency(price.id, price.count)) return;
        if (!materials.Check()) return;
        foreach (var need in work.list) GameEvent.Use(need.id, need.count);
        SoundManager2.Instance.Play("repair_1");
        work.SetInstall();
        BuildNeeds();
        BuildTime();
        OnClose();
    }
}
