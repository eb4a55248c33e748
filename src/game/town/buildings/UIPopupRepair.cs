namespace TOWN;

/// <summary>Shows what a damaged building will be, and takes the price of its repair.</summary>
public class UIPopupRepair : UIPopupBase
{
    public UIMaterialList materials = null!;

    BuildingWorkRepair work = null!;

    public void Open(BuildingWorkRepair repair)
    {
        work = repair;
        var (data, mended) = (repair.Data, GameDatabaseSearch.Building(repair.Data.products[0])!);
        bool locked = UserHelper.GetRank() < data.level;
        Widgets.SetText("txt_title", data.name).SetAtlasImage("img_before", data.resource).SetAtlasImage("img_after", mended.resource)
            .SetText("txt_mended", mended.name).SetText("txt_desc", GameDatabase.Instance.language[1_000_000 + mended.id])
            .SetText("txt_time", StringUtility.toTime(data.time))
            .SetActive("btn_repair", !locked).SetActive("wdg_level_lock", locked).SetText("txt_level", Localization.Format("land.level", data.level));
        Widgets.GetObject("btn_repair")!.GetWidgetHelper()
            .SetAtlasImage("img_currency", AssetHelper.GetResource((int)data.cost.type)).SetText("txt_price", $"{data.cost.count:N0}");
        materials.Show(data.materials);
        Begin();
    }

    public void OnOk()
    {
        var cost = work.Data.cost;
        if (work.time > 0 || !materials.Check() || !AssetHelper.CheckCurrency(cost)) return;
        GameEvent.Publish(AssetHelper.GetBehaviour((int)cost.type, false), (int)cost.type, cost.count);
        materials.Spend();
        SoundManager2.Instance.Play("repair_1");
        work.Build();
        OnClose();
    }

    public void OnClose() => SceneTown.BuildingLandUnselect();
    public void Close() => End();
}

/// <summary>Tells of a building that the player cannot use yet: what it is for, and from which level.</summary>
public class UIPopupContentPreview : UIPopupBase
{
    const int NoLevel = 999;

    int mission;

    public void Open(int id)
    {
        if (GameDatabaseSearch.Building(id) is not BuildingSystemData data || GameDatabase.Instance.building_preview.Find(row => row.id == id) is not { } preview)
        {
            OnClose();
            return;
        }
        int level = (GameDatabaseSearch.Building(data.products.FirstOrDefault()) ?? data).level;
        var host = GameDatabase.Instance.npcs.Find(npc => npc.id == preview.npc);
        mission = preview.mission;
        Widgets.SetText("txt_title", data.name).SetText("txt_desc", preview.script).SetAtlasImage("img_building", preview.resource)
            .SetText("txt_npc", host?.name).SetAtlasImage("img_npc", host == null ? null : $"icon_cha_{host.resource}")
            .SetActive("wdg_level_lock", level < NoLevel && UserHelper.GetRank() < level).SetText("txt_level", Localization.Format("land.level", level))
            .SetActive("btn_mission", USER.User.me.mission.Find(mission) != null && UIFeatureButton.Exists("town_story_mission2"));
        Begin();
    }

    public void OnMissionCheck()
    {
        OnClose();
        UIPageManager.Instance.Object.GetBelow<UIPageCenter>()!.OnQuest(mission);
    }

    public void OnClose()
    {
        SceneTown.BuildingLandUnselect();
        Close();
    }

    public override void Esc() => OnClose();
    public void Close() => End();
}
